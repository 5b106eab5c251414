#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "libs/localization/Language.h"

namespace Dravo {

/// Prepares texts of scripts that text widgets don't bring into order themselves: Arabic.
class LocalizationSupport {
public:
    using ProcessorFunction = std::function<std::string(std::string_view)>;

    /// Switched off, all texts go to the widgets as they are.
    static bool Enabled();
    static void SetEnabled(bool value);

    static bool NeedsSupport(Language language);
    static bool IsRightToLeft(Language language) { return !IsLeftToRightLanguage(language); }

    /// Letters get the shapes that they have beside their neighbours. For a widget that writes from right to left
    /// (forRTL) they stand in the order of reading, otherwise in the order in which they are seen from left to right.
    /// Placeholders, tags and texts in [brackets] stay as they are, and so do line breaks.
    static std::string ApplyLanguageSupport(std::string_view text, Language language, bool forRTL);
    static std::string ProcessWithSpecialCharacters(std::string_view text, const ProcessorFunction& processor,
                                                    bool forRTL);
};

}  // namespace Dravo
