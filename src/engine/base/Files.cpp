#include "engine/base/Files.h"

#include <cerrno>
#include <system_error>

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

namespace Engine {
namespace {

[[noreturn]] void Fail(const char* what, const std::filesystem::path& path) {
    throw std::system_error(errno, std::generic_category(), std::string(what) + " " + path.string());
}

class Descriptor {
public:
    explicit Descriptor(int number) : number(number) {}
    Descriptor(const Descriptor&) = delete;
    ~Descriptor() {
        if (number >= 0) ::close(number);
    }
    explicit operator bool() const { return number >= 0; }
    operator int() const { return number; }

private:
    int number;
};

bool WriteAll(int file, std::string_view content) {
    while (!content.empty()) {
        ssize_t written = ::write(file, content.data(), content.size());
        if (written < 0 && errno == EINTR) continue;
        if (written < 0) return false;
        content.remove_prefix(size_t(written));
    }
    return true;
}

/// Locks the temporary file. Returns false if another writer holds it, or has just renamed it to its final name.
bool TakeOver(int file, const std::string& name) {
    if (::flock(file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) return false;
    struct stat mine{}, there{};
    return ::fstat(file, &mine) == 0 && ::stat(name.c_str(), &there) == 0 && mine.st_ino == there.st_ino;
}

/// Sets the permissions of a file. Also succeeds on drives that give all files the same owner and permissions, such as
/// partitions shared with Windows.
bool SetPermissions(int file, unsigned permissions, const std::string& name) {
    if (::fchmod(file, permissions) == 0 || errno == EOPNOTSUPP) return true;
    if (errno != EPERM) return false;
    // If somebody else has laid a file of their own there, they could read what is written to it. On other drives, a
    // new file shows this: it has another owner.
    const std::string sample = name + ".owner";
    ::unlink(sample.c_str());
    const Descriptor created(::open(sample.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, PrivateFile));
    struct stat given{}, own{};
    const bool isOwn =
        created && ::fstat(file, &given) == 0 && ::fstat(created, &own) == 0 && given.st_uid == own.st_uid;
    if (created) ::unlink(sample.c_str());
    errno = EPERM;
    return isOwn;
}

}  // namespace

std::optional<std::string> ReadFile(const std::filesystem::path& path) {
    Descriptor file(::open(path.c_str(), O_RDONLY | O_CLOEXEC));
    if (!file) {
        if (errno == ENOENT || errno == ENOTDIR) return std::nullopt;
        Fail("can't open", path);
    }
    std::string content;
    struct stat status{};
    if (::fstat(file, &status) == 0 && status.st_size > 0) content.resize(size_t(status.st_size));
    size_t length = 0;
    for (;;) {
        if (length == content.size()) content.resize(length + 4096);
        ssize_t count = ::read(file, content.data() + length, content.size() - length);
        if (count < 0 && errno == EINTR) continue;
        if (count < 0) Fail("can't read", path);
        if (count == 0) break;
        length += size_t(count);
    }
    content.resize(length);
    return content;
}

void RemoveLink(const std::filesystem::path& path) {
    std::error_code ignored;
    if (std::filesystem::is_symlink(path, ignored)) std::filesystem::remove(path, ignored);
}

// Temporary files always get the same names. So the next writer reuses and removes what a killed one left behind.
FileReplacement::FileReplacement(std::filesystem::path target, unsigned permissions) : path(std::move(target)) {
    for (int number = 1; file < 0; ++number) {
        temporary = path.string() + ".new" + (number > 1 ? std::to_string(number) : "");
        file = ::open(temporary.c_str(), O_WRONLY | O_CREAT | O_NOFOLLOW | O_CLOEXEC, PrivateFile);
        if (file < 0) Engine::Fail("can't write", path);
        if (!TakeOver(file, temporary)) ::close(std::exchange(file, -1));
    }
    if (!SetPermissions(file, permissions, temporary) || ::ftruncate(file, 0) != 0) Fail();
}

FileReplacement::~FileReplacement() {
    if (file < 0) return;
    ::unlink(temporary.c_str());
    ::close(file);
}

void FileReplacement::Fail() {
    int error = errno;
    ::unlink(temporary.c_str());
    ::close(std::exchange(file, -1));
    errno = error;
    Engine::Fail("can't write", path);
}

void FileReplacement::Write(std::string_view piece) {
    if (!WriteAll(file, piece)) Fail();
}

void FileReplacement::Commit() {
    if (::fsync(file) != 0 || ::rename(temporary.c_str(), path.c_str()) != 0) Fail();
    ::close(std::exchange(file, -1));
    std::filesystem::path folder = path.parent_path();
    Descriptor directory(::open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
    if (directory) ::fsync(directory);
}

void ReplaceFile(const std::filesystem::path& path, std::string_view content, unsigned permissions) {
    FileReplacement replacement(path, permissions);
    replacement.Write(content);
    replacement.Commit();
}

}  // namespace Engine
