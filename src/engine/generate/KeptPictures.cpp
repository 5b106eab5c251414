#include "engine/generate/KeptPictures.h"

#include <sys/resource.h>
#include <sys/stat.h>

#include <atomic>
#include <chrono>
#include <cstring>
#include <filesystem>
#include <future>
#include <map>
#include <mutex>
#include <thread>

#include "engine/base/Crypto.h"
#include "engine/base/Files.h"
#include "engine/base/KeptFiles.h"
#include "engine/base/Log.h"
#include "engine/world/World.h"

namespace Engine {
namespace {

/// Pictures that are painted faster aren't cached, because reading them takes as long. Several threads may paint one,
/// so this is much less than the processor time that the cache saves.
constexpr auto LongToPaint = std::chrono::milliseconds(10);

/// Header of a picture's file. The pixels follow.
struct PictureSize {
    int32_t width = 0, height = 0;
};

/// Returns when the program was linked or installed on this computer. That is after every library with painting code
/// was built, so it changes whenever pictures might. The time of the last write doesn't: Flatpak and Nix, for example,
/// set the same one for all files.
const std::string& VersionOfPainter() {
    static const std::string version = [] {
        struct stat program{};
        ::stat("/proc/self/exe", &program);
        return std::to_string(program.st_ctim.tv_sec) + "-" + std::to_string(program.st_ctim.tv_nsec);
    }();
    return version;
}

/// Returns a cached picture; without pixels if there is none.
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

/// Deletes pictures that another version has painted. Leaves all other files alone, because players may keep pictures
/// of their own here, even in folders named by a date.
void ForgetOtherVersions(const std::filesystem::path& pictures) {
    constexpr size_t DigitsOfSha1 = 40;
    std::error_code failed;
    if (std::filesystem::is_symlink(pictures, failed)) return;
    for (auto& entry : std::filesystem::directory_iterator(pictures, failed)) {
        if (entry.path().filename().string().find_first_not_of("-0123456789") != std::string::npos) continue;
        const auto painted = FindKeptFiles(entry.path(), DigitsOfSha1);
        for (const std::filesystem::path& file : painted) std::filesystem::remove(file, failed);
        // Fails if the folder contains other files.
        if (!painted.empty()) std::filesystem::remove(entry.path(), failed);
    }
}

void Write(const std::filesystem::path& path, const Picture& picture) {
    const PictureSize size{picture.width, picture.height};
    FileReplacement file(path);
    file.Write({reinterpret_cast<const char*>(&size), sizeof size});
    file.Write({reinterpret_cast<const char*>(picture.pixels.data()), picture.Bytes().size()});
    file.Commit();
}

}  // namespace

/// The pictures that PaintAhead is painting. Each world has one such object.
struct KeptPictures::Ahead {
    struct Work {
        /// Set by the thread that paints the picture: the one that Add started, or the caller of Get if it comes first.
        std::atomic_flag begun;
        std::promise<Picture> painted;
    };

    /// Calls run(work) on a new thread, unless the picture is being painted already.
    template <class Run>
    void Add(std::string_view source, Run run) {
        std::lock_guard guard(lock);
        const auto [place, isNew] = works.emplace(source, nullptr);
        if (!isNew) return;
        place->second = std::make_shared<Work>();
        threads.emplace_back([run = std::move(run), work = place->second, &world = World::Current()] {
            const World::Use use(world);
            // A lower priority leaves the processor to what the player sees.
            ::setpriority(PRIO_PROCESS, 0, 5);
            run(*work);
        });
    }
    std::shared_ptr<Work> Take(std::string_view source) {
        std::lock_guard guard(lock);
        const auto found = works.find(source);
        return found == works.end() ? nullptr : works.extract(found).mapped();
    }

    std::mutex lock;
    std::map<std::string, std::shared_ptr<Work>, std::less<>> works;
    std::vector<std::jthread> threads;

    static std::shared_ptr<Ahead> OfCurrentWorld() {
        struct Shared {
            std::shared_ptr<Ahead> ahead = std::make_shared<Ahead>();
            ~Shared() { ahead->threads.clear(); }
        };
        static WorldLocal<Shared> shared;
        return shared->ahead;
    }
};

KeptPictures::KeptPictures() : ahead(Ahead::OfCurrentWorld()) {
    const std::filesystem::path& data = World::Current().Options().data;
    if (data.empty()) return;
    folder = data / "pictures" / VersionOfPainter();
    std::error_code failed;
    if (std::filesystem::exists(folder, failed)) return;
    ForgetOtherVersions(folder.parent_path());
    std::filesystem::create_directories(folder, failed);
}

std::filesystem::path KeptPictures::FileOf(std::string_view source) const {
    return folder / Hex(Sha1(source));
}

Picture KeptPictures::Get(std::string_view source, const std::function<Picture()>& paint) const {
    if (const auto work = ahead->Take(source); work && work->begun.test_and_set()) {
        return work->painted.get_future().get();
    }
    Made made = Make(source, paint);
    if (made.worthKeeping) Keep(source, made.picture);
    return std::move(made.picture);
}

void KeptPictures::PaintAhead(std::string_view source, std::function<Picture()> paint) const {
    if (!World::Current().Options().realTime) return;
    ahead->Add(source, [kept = *this, source = std::string(source), paint = std::move(paint)](Ahead::Work& work) {
        if (work.begun.test_and_set()) return;
        Made made;
        try {
            made = kept.Make(source, paint);
            work.painted.set_value(made.picture);
        } catch (...) {
            work.painted.set_exception(std::current_exception());
        }
        // Stored after the result is set, so that nobody waits for the disk.
        if (made.worthKeeping) kept.Keep(source, made.picture);
    });
}

KeptPictures::Made KeptPictures::Make(std::string_view source, const std::function<Picture()>& paint) const {
    if (folder.empty()) return {paint()};
    try {
        if (Picture kept = ReadKept(FileOf(source)); !kept.pixels.empty()) return {std::move(kept)};
    } catch (const std::exception& error) {
        Log(LogLevel::Warning, std::string("Can't read a cached picture: ") + error.what());
    }
    const auto start = std::chrono::steady_clock::now();
    Picture picture = paint();
    return {std::move(picture), std::chrono::steady_clock::now() - start >= LongToPaint};
}

void KeptPictures::Keep(std::string_view source, const Picture& picture) const {
    if (!HasRoomToKeep(folder)) return;
    try {
        Write(FileOf(source), picture);
    } catch (const std::exception& error) {
        Log(LogLevel::Warning, std::string("Can't cache a picture: ") + error.what());
    }
}

}  // namespace Engine
