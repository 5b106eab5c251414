#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

/// One font file, opened when first used.
class Font {
public:
    virtual ~Font() = default;

    /// Of the file, without folder and ending: "Inter-Bold".
    const std::string& Name() const { return name; }
    const std::filesystem::path& Path() const { return path; }
    /// Added to the width of every letter, in hundredths of the size.
    float Spacing() const { return spacing; }
    void SetSpacing(float value) { spacing = value; }

protected:
    Font(std::string name, std::filesystem::path path) : name(std::move(name)), path(std::move(path)) {}

private:
    std::string name;
    std::filesystem::path path;
    float spacing = 0;
};

/// The fonts of a world: those that come with the content (ui/fonts) and those installed on the system.
class Fonts {
public:
    virtual ~Fonts() = default;
    static Fonts& Current();

    /// Files of the fonts installed on the system, in a fixed order, and the names under which their families are
    /// known.
    virtual const std::vector<std::filesystem::path>& InstalledPaths() const = 0;
    virtual std::vector<std::string> InstalledNames() const = 0;

    /// By file name, "Inter-Bold"; null when there is none.
    virtual std::shared_ptr<Font> Find(std::string_view name) = 0;
    /// Null when the file holds no font.
    virtual std::shared_ptr<Font> Load(const std::filesystem::path& path) = 0;

    /// Searched in order for letters that a text's own font lacks. After these, any installed font that has the letter
    /// is taken.
    virtual const std::vector<std::shared_ptr<Font>>& Fallbacks() const = 0;
    virtual void SetFallbacks(std::vector<std::shared_ptr<Font>> fonts) = 0;
    void AddFallback(std::shared_ptr<Font> font) {
        auto fonts = Fallbacks();
        fonts.push_back(std::move(font));
        SetFallbacks(std::move(fonts));
    }

    /// Of the player, such as "zh-TW": languages that share letters write some of them differently.
    virtual const std::string& Language() const = 0;
    virtual void SetLanguage(std::string_view culture) = 0;
};

}  // namespace Engine
