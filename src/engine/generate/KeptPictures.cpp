#include "engine/generate/KeptPictures.h"

#include <chrono>
#include <cstring>
#include <filesystem>

#include "engine/base/Crypto.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/world/World.h"

namespace Engine {
namespace {

/// Others are painted as fast as they are read.
constexpr auto LongToPaint = std::chrono::milliseconds(30);

/// Before the pixels in a file.
struct PictureSize {
    int32_t width = 0, height = 0;
};

/// When the program was linked: after every library that holds code that paints.
const std::string& VersionOfPainter() {
    static const std::string version = [] {
        std::error_code unknown;
        const auto built = std::filesystem::last_write_time("/proc/self/exe", unknown);
        return std::to_string(unknown ? 0 : built.time_since_epoch().count());
    }();
    return version;
}

/// Without pixels when there is none.
Picture ReadKept(const std::filesystem::path& path) {
    const auto file = ReadFile(path);
    PictureSize size;
    if (!file || file->size() < sizeof size) return {};
    std::memcpy(&size, file->data(), sizeof size);
    const size_t bytes = size_t(uint32_t(size.width)) * uint32_t(size.height) * sizeof(uint32_t);
    if (size.width <= 0 || size.height <= 0 || file->size() != sizeof size + bytes) return {};
    Picture picture(size.width, size.height);
    std::memcpy(picture.pixels.data(), file->data() + sizeof size, bytes);
    return picture;
}

void Write(const std::filesystem::path& path, const Picture& picture) {
    const PictureSize size{picture.width, picture.height};
    FileReplacement file(path);
    file.Write({reinterpret_cast<const char*>(&size), sizeof size});
    file.Write({reinterpret_cast<const char*>(picture.pixels.data()), picture.Bytes().size()});
    file.Commit();
}

}  // namespace

KeptPictures::KeptPictures() {
    const std::filesystem::path& data = World::Current().Options().data;
    if (data.empty()) return;
    folder = data / "pictures" / VersionOfPainter();
    std::error_code failed;
    if (std::filesystem::exists(folder, failed)) return;
    // What another version painted goes, but players may have pictures of their own there.
    for (auto& entry : std::filesystem::directory_iterator(folder.parent_path(), failed)) {
        const bool isVersion = entry.path().filename().string().find_first_not_of("-0123456789") == std::string::npos;
        if (isVersion && entry.is_directory(failed)) std::filesystem::remove_all(entry.path(), failed);
    }
    std::filesystem::create_directories(folder, failed);
}

Picture KeptPictures::Get(std::string_view source, const std::function<Picture()>& paint) const {
    if (folder.empty()) return paint();
    const auto path = folder / Hex(Sha1(source));
    try {
        if (Picture kept = ReadKept(path); !kept.pixels.empty()) return kept;
    } catch (const std::exception& error) {
        Log(LogLevel::Warning, std::string("Can't read a picture: ") + error.what());
    }
    const auto start = std::chrono::steady_clock::now();
    Picture picture = paint();
    if (std::chrono::steady_clock::now() - start < LongToPaint) return picture;
    try {
        Write(path, picture);
    } catch (const std::exception& error) {
        Log(LogLevel::Warning, std::string("A picture will have to be painted again: ") + error.what());
    }
    return picture;
}

}  // namespace Engine
