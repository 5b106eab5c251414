/*
 * Saves a picture in the player's downloads folder under a name made from its address. The folder
 * comes from the environment, then from the desktop's settings, then falls back to Downloads in
 * the home folder. SaveDownload creates it if needed and tries numbered names until WriteNew finds
 * a free one; other failures are thrown as exceptions.
 */
#include "libs/html/ui/SavedPictures.h"

#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <system_error>
#include <vector>

#include <fmt/format.h>

#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/net/WebAddress.h"

namespace Html {
namespace {

namespace files = std::filesystem;

/// Reads the downloads folder from the settings of the player's desktop, where it is a line such as
/// XDG_DOWNLOAD_DIR="$HOME/Descargas".
std::string ReadDownloadsFolder(const files::path& home) {
    constexpr std::string_view Key = "XDG_DOWNLOAD_DIR=\"", Home = "$HOME/";
    const char* configuration = std::getenv("XDG_CONFIG_HOME");
    const files::path folder = configuration && *configuration == '/' ? files::path(configuration) : home / ".config";
    // The added line break lets the search below require the key at the beginning of a line, even
    // the first, so lines that are commented out don't match.
    const std::string text = "\n" + Engine::ReadFile(folder / "user-dirs.dirs").value_or("");
    size_t begin = text.find("\n" + std::string(Key));
    if (begin == text.npos) return {};
    begin += 1 + Key.size();
    const std::string value = text.substr(begin, text.find_first_of("\"\n", begin) - begin);
    return value.starts_with(Home) ? (home / value.substr(Home.size())).string() : value;
}

files::path DownloadsFolder() {
    const char* home = std::getenv("HOME");
    const files::path own = home ? home : "/tmp";
    const char* told = std::getenv("XDG_DOWNLOAD_DIR");
    const std::string folder = told && *told ? told : ReadDownloadsFolder(own);
    // An empty or relative folder is not used, since it would depend on the working directory.
    return folder.starts_with('/') ? files::path(folder) : own / "Downloads";
}

struct Name {
    std::string stem, extension;
};

Name NameFor(const std::string& picture, std::string_view address) {
    constexpr size_t Longest = 100;
    constexpr std::string_view Forbidden = "/\\:*?\"<>|";
    std::string name;
    if (!Engine::StartsWithIgnoringCase(address, "data:")) {
        address = address.substr(0, address.find_first_of("?#"));
        // Unescaping comes after the cut at the last slash, so an escaped slash stays in the name
        // and becomes an underscore below. The address "pics/cat.JPG?w=90" gives "cat.JPG".
        name = Engine::ValidUtf8(Engine::UnescapeUrl(address.substr(address.rfind('/') + 1)));
    }
    for (char& c : name) {
        const auto code = static_cast<unsigned char>(c);
        if (code < ' ' || code == 127 || Forbidden.find(c) != Forbidden.npos) c = '_';
    }
    name.erase(0, name.find_first_not_of(". "));  // a dot at the beginning would hide the file
    // The content decides the extension, not the address. A JPEG named "cat.JPG" keeps its own
    // spelling, while a PNG named "cat.jpg" becomes "cat.jpg.png".
    std::vector<std::string_view> extensions{".png"};
    if (picture.starts_with("GIF8")) extensions = {".gif"};
    if (picture.starts_with("\xFF\xD8")) extensions = {".jpg", ".jpeg"};
    std::string extension(extensions[0]);
    for (std::string_view usual : extensions) {
        if (!Engine::ToLower(name).ends_with(usual)) continue;
        extension = name.substr(name.size() - usual.size());
        name.resize(name.size() - usual.size());
        break;
    }
    // The cut counts bytes and may split a character, so the text is made valid again.
    if (name.size() > Longest) name = Engine::ValidUtf8(name.substr(0, Longest));
    return {name.empty() ? "image" : name, extension};
}

/// Returns false if the file already exists.
bool WriteNew(const files::path& path, const std::string& content) {
    // With "x", opening fails if the file exists, so nothing is overwritten even if another
    // program creates it at the same moment.
    std::FILE* file = std::fopen(path.c_str(), "wxe");
    if (!file && errno == EEXIST) return false;
    bool written = file && std::fwrite(content.data(), 1, content.size(), file) == content.size();
    // Buffered data may be written only on closing, so a full disk can show up here.
    if (file) written &= std::fclose(file) == 0;
    if (written) return true;
    // The reason is kept before the incomplete file is removed, because that may change errno.
    const std::error_code reason(errno, std::generic_category());
    std::error_code ignored;
    if (file) files::remove(path, ignored);
    throw std::system_error(reason, path.string());
}

}  // namespace

files::path SaveDownload(const std::string& picture, std::string_view address) {
    const files::path folder = DownloadsFolder();
    files::create_directories(folder);
    const auto [stem, extension] = NameFor(picture, address);
    files::path path = folder / (stem + extension);
    // The second picture called "cat.png" becomes "cat (2).png".
    for (int copy = 2; !WriteNew(path, picture); ++copy) {
        path = folder / fmt::format("{} ({}){}", stem, copy, extension);
    }
    return path;
}

}  // namespace Html
