#include "engine/base/Files.h"

#include <cerrno>
#include <system_error>

#include <fcntl.h>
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
    bool Close() { return ::close(std::exchange(number, -1)) == 0; }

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

}  // namespace

std::optional<std::string> ReadFile(const std::filesystem::path& path) {
    Descriptor file(::open(path.c_str(), O_RDONLY | O_CLOEXEC));
    if (!file) {
        if (errno == ENOENT || errno == ENOTDIR) return std::nullopt;
        Fail("can't open", path);
    }
    std::string content;
    struct stat status {};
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

void ReplaceFile(const std::filesystem::path& path, std::string_view content, unsigned permissions) {
    std::string temporary = path.string() + ".XXXXXX";
    Descriptor file(::mkostemp(temporary.data(), O_CLOEXEC));
    if (!file) Fail("can't write", path);
    bool done = ::fchmod(file, permissions) == 0 && WriteAll(file, content) && ::fsync(file) == 0 && file.Close() &&
                ::rename(temporary.c_str(), path.c_str()) == 0;
    if (!done) {
        int error = errno;
        ::unlink(temporary.c_str());
        errno = error;
        Fail("can't write", path);
    }
    std::filesystem::path folder = path.parent_path();
    Descriptor directory(::open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
    if (directory) ::fsync(directory);
}

}  // namespace Engine
