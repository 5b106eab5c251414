#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

namespace Engine {

/// What is known of a font's file before anybody opens it.
struct FontFile {
    std::filesystem::path path;
    /// Without folder and ending.
    std::string name;
    std::string family;
    /// All names of its family, in every language.
    std::vector<std::string> familyNames;
    /// From 100, thin, over 400, regular, and 700, bold, to 900.
    int weight = 400;
    /// In hundredths of the usual width.
    int width = 100;
    bool italic = false;
    std::shared_ptr<const void> letters;

    bool Has(char32_t letter) const;
};
using FontFiles = std::vector<std::shared_ptr<const FontFile>>;

/// Those installed on the system, ordered by path. The list is read once.
const FontFiles& InstalledFonts();
/// Those in a folder and below it, ordered by path.
FontFiles FontsIn(const std::filesystem::path& folder);
/// Null when the file holds no font that can be used.
std::shared_ptr<const FontFile> ReadFontFile(const std::filesystem::path& path);

}  // namespace Engine
