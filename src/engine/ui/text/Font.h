#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

/// A font file, which is opened at its first use.
class Font {
public:
    virtual ~Font() = default;

    /// File name without folder and extension, such as "Inter-Bold".
    const std::string& Name() const { return name; }
    const std::filesystem::path& Path() const { return path; }
    /// Added to the width of every letter, in hundredths of the font size.
    float Spacing() const { return spacing; }
    void SetSpacing(float value) { spacing = value; }

protected:
    Font(std::string name, std::filesystem::path path) : name(std::move(name)), path(std::move(path)) {}

private:
    std::string name;
    std::filesystem::path path;
    float spacing = 0;
};

/// The fonts that a world can use: those in the content folder ui/fonts and those installed on the system.
class Fonts {
public:
    virtual ~Fonts() = default;
    static Fonts& Current();

    /// Paths of the fonts installed on the system, in a fixed order.
    virtual const std::vector<std::filesystem::path>& InstalledPaths() const = 0;
    /// Names of the font families installed on the system.
    virtual std::vector<std::string> InstalledNames() const = 0;

    /// Finds a font by its file name without extension, such as "Inter-Bold". Null if there is none.
    virtual std::shared_ptr<Font> Find(std::string_view name) = 0;
    /// Returns null if the file isn't a usable font.
    virtual std::shared_ptr<Font> Load(const std::filesystem::path& path) = 0;

    /// Fonts that are searched, in this order, for letters that a text's own font lacks. If none of them has a letter,
    /// any installed font with that letter is used.
    virtual const std::vector<std::shared_ptr<Font>>& Fallbacks() const = 0;
    virtual void SetFallbacks(std::vector<std::shared_ptr<Font>> fonts) = 0;
    void AddFallback(std::shared_ptr<Font> font) {
        auto fonts = Fallbacks();
        fonts.push_back(std::move(font));
        SetFallbacks(std::move(fonts));
    }

    /// The player's language, such as "zh-TW". It matters because some languages write the same letters differently.
    virtual const std::string& Language() const = 0;
    virtual void SetLanguage(std::string_view culture) = 0;
};

}  // namespace Engine
