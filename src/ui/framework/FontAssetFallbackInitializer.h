#pragma once

#include <filesystem>
#include <optional>
#include <string_view>

namespace Stratolance {

/// Lets texts find letters that the game's own fonts lack, such as Chinese ones, in fonts of the operating system. They
/// are searched after the fallbacks that were set before.
class FontAssetFallbackInitializer {
public:
    /// Once, at the start of the program.
    static void GenerateAndApplyGenericFontFallbacks();
    /// Adds every installed font whose path contains the name, in any case. False when there is none. The spacing is
    /// added to the width of each letter, in hundredths of the font size.
    static bool GenerateAndApplyGenericFontFallback(std::string_view fontName,
                                                    std::optional<float> normalFontSpacing = {});
    static void AddFontToFallbackByPath(const std::filesystem::path& fontPath,
                                        std::optional<float> normalFontSpacing = {});
};

}  // namespace Stratolance
