#pragma once

#include <filesystem>
#include <optional>
#include <string_view>

namespace Stratolance {

/// Adds fonts of the operating system as fallbacks for letters that the game's fonts lack, such as Chinese ones.
/// Fallbacks that were added earlier are searched first.
class FontAssetFallbackInitializer {
public:
    /// Call it once, when the program starts.
    static void GenerateAndApplyGenericFontFallbacks();
    /// Adds all installed fonts whose path contains the name, ignoring case. Returns false if there are none. The
    /// spacing is added to the width of each letter, in hundredths of the font size.
    static bool GenerateAndApplyGenericFontFallback(std::string_view fontName,
                                                    std::optional<float> normalFontSpacing = {});
    static void AddFontToFallbackByPath(const std::filesystem::path& fontPath,
                                        std::optional<float> normalFontSpacing = {});
};

}  // namespace Stratolance
