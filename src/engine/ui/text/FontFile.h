#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

namespace Engine {

/// Properties of a font file, known without opening the font.
struct FontFile {
    std::filesystem::path path;
    /// File name without folder and extension.
    std::string name;
    std::string family;
    /// Names of the font's family in all languages.
    std::vector<std::string> familyNames;
    /// From 100 (thin) to 900 (black); 400 is regular, 700 is bold.
    int weight = 400;
    /// Width of the letters in percent; 100 is normal.
    int width = 100;
    bool italic = false;
    /// True if the letters are coloured pictures of a fixed size, such as emojis, and not shapes.
    bool hasPictures = false;
    /// The letters that the font contains, for Has.
    std::shared_ptr<const void> letters;

    bool Has(char32_t letter) const;
};
using FontFiles = std::vector<std::shared_ptr<const FontFile>>;

/// Returns the fonts installed on the system, sorted by path. Reads the list only once.
const FontFiles& InstalledFonts();
/// Returns the fonts in a folder and its subfolders, sorted by path.
FontFiles FontsIn(const std::filesystem::path& folder);
/// Returns null if the file isn't a usable font.
std::shared_ptr<const FontFile> ReadFontFile(const std::filesystem::path& path);

}  // namespace Engine
