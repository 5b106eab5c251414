#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "libs/localization/Language.h"

namespace Dravo {

/// Prepares texts for widgets that can't arrange the script's letters themselves. Only Arabic needs this.
class LocalizationSupport {
public:
    using ProcessorFunction = std::function<std::string(std::string_view)>;

    /// If disabled, texts are passed to the widgets unchanged.
    static bool Enabled();
    static void SetEnabled(bool value);

    static bool NeedsSupport(Language language);
    static bool IsRightToLeft(Language language) { return !IsLeftToRightLanguage(language); }

    /// Gives letters the shape that fits their neighbours. Widgets that support right-to-left text (forRTL) get the
    /// letters in reading order, other widgets in visual order from left to right. Placeholders, tags, texts in
    /// [brackets] and line breaks stay unchanged.
    static std::string ApplyLanguageSupport(std::string_view text, Language language, bool forRTL);
    static std::string ProcessWithSpecialCharacters(std::string_view text, const ProcessorFunction& processor,
                                                    bool forRTL);
};

}  // namespace Dravo
