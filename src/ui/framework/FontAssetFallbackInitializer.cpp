/*
 * Searches the operating system's font files by name and appends each match that loads to the
 * engine's fallback fonts. The order of the searches sets the priority, so the Noto fonts are
 * consulted before Arial. What was found is logged along the way.
 */
#include "ui/framework/FontAssetFallbackInitializer.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/ui/text/Font.h"

namespace Stratolance {
namespace {
void List(const std::string& title, const std::vector<std::string>& names) {
    Engine::Log(Engine::LogLevel::Info, title + Engine::Join(names, ", "));
}

std::vector<std::string> Paths(const Engine::Fonts& fonts) {
    std::vector<std::string> paths;
    for (const std::filesystem::path& path : fonts.InstalledPaths()) {
        // Skips repeated paths, so that a file listed twice is loaded and added only once.
        if (std::find(paths.begin(), paths.end(), path.string()) == paths.end()) paths.push_back(path.string());
    }
    return paths;
}

std::vector<std::string> Matching(std::vector<std::string> names, std::string_view part) {
    std::erase_if(names, [&](const std::string& name) { return Engine::FindIgnoringCase(name, part) == name.npos; });
    return names;
}
}  // namespace

void FontAssetFallbackInitializer::GenerateAndApplyGenericFontFallbacks() {
    List("[ALL OS INSTALLED FONTS:] ", Paths(Engine::Fonts::Current()));
    // Plain NotoSans is tried only when no path contains NotoSansCJK. The spacing of -3 narrows
    // letters by 3% of the font size, for example by 1.2 at size 40.
    if (!GenerateAndApplyGenericFontFallback("NotoSansCJK", -3)) GenerateAndApplyGenericFontFallback("NotoSans");
    GenerateAndApplyGenericFontFallback("Arial");
}

bool FontAssetFallbackInitializer::GenerateAndApplyGenericFontFallback(std::string_view fontName,
                                                                       std::optional<float> normalFontSpacing) {
    if (Engine::Trim(fontName).empty()) return false;
    const Engine::Fonts& fonts = Engine::Fonts::Current();
    std::vector<std::string> paths = Matching(Paths(fonts), fontName);
    List("[" + std::string(fontName) + " AVALIABLE FONTS]: ", paths);
    List("[" + std::string(fontName) + " AVALIABLE FONT NAMES]: ", Matching(fonts.InstalledNames(), fontName));
    for (const std::string& path : paths) AddFontToFallbackByPath(path, normalFontSpacing);
    // True means that paths matched, even if none of the files could be loaded.
    return !paths.empty();
}

void FontAssetFallbackInitializer::AddFontToFallbackByPath(const std::filesystem::path& fontPath,
                                                           std::optional<float> normalFontSpacing) {
    Engine::Fonts& fonts = Engine::Fonts::Current();
    std::shared_ptr<Engine::Font> font = fonts.Load(fontPath);
    if (!font) return Engine::Log(Engine::LogLevel::Error, "[Could not load font]: " + fontPath.string());
    // The spacing must be set before the next line moves the pointer away.
    if (normalFontSpacing) font->SetSpacing(*normalFontSpacing);
    fonts.AddFallback(std::move(font));
}

}  // namespace Stratolance
