#pragma once
// Include this only in .cpp files that use ICU.

#include <algorithm>
#include <string>
#include <string_view>

#include <unicode/locid.h>

namespace Engine {

/// Returns ICU's locale for a culture such as "pt-BR" or "pt_BR". An empty or invalid name gives the root locale.
inline icu::Locale LocaleOf(std::string_view culture) {
    std::string tag(culture);
    std::replace(tag.begin(), tag.end(), '_', '-');
    UErrorCode status = U_ZERO_ERROR;
    icu::Locale locale = icu::Locale::forLanguageTag(tag, status);
    return U_FAILURE(status) || locale.isBogus() ? icu::Locale::getRoot() : locale;
}

}  // namespace Engine
