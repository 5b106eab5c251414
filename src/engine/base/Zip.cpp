/*
 * Packs a folder into a ZIP archive and unpacks one into memory, using libzip. ZipFolder collects
 * the files in an archive held in memory, closes it to produce the bytes, reads these back with
 * ContentOf and only then replaces the target file. ReadZip works directly on the caller's bytes.
 * Both depend on exact ownership of libzip's reference-counted sources, which pass to the archive
 * when a call succeeds and stay with the caller when it fails.
 */
#include "engine/base/Zip.h"

#include <memory>
#include <optional>
#include <stdexcept>
#include <string>

#include <zip.h>

#include "engine/base/Files.h"

namespace Engine {
namespace {

struct Discard {
    void operator()(zip_t* archive) const { zip_discard(archive); }
};
struct FreeSource {
    void operator()(zip_source_t* source) const { zip_source_free(source); }
};

// Returns nothing if the source can't be opened or gives fewer bytes than its stated size. A read
// error gives -1, which fails the same comparison.
std::optional<std::string> ContentOf(zip_source_t* source) {
    zip_stat_t status;
    if (zip_source_stat(source, &status) != 0 || zip_source_open(source) != 0) return std::nullopt;
    std::string content(size_t(status.size), '\0');
    const zip_int64_t length = zip_source_read(source, content.data(), content.size());
    zip_source_close(source);
    return length == zip_int64_t(content.size()) ? std::optional(std::move(content)) : std::nullopt;
}

}  // namespace

void ZipFolder(const std::filesystem::path& folder, const std::filesystem::path& archive) {
    auto fail = [&](const char* why) {
        throw std::runtime_error("can't write " + archive.string() + ": " + (why ? why : "out of memory"));
    };
    // The archive is built in memory, because the library would leave half a file behind if the program ended
    // meanwhile.
    std::unique_ptr<zip_source_t, FreeSource> memory(zip_source_buffer_create(nullptr, 0, 0, nullptr));
    if (!memory) fail(nullptr);
    std::unique_ptr<zip_t, Discard> zip(zip_open_from_source(memory.get(), ZIP_TRUNCATE, nullptr));
    if (!zip) fail(nullptr);
    // Without the second reference, the buffer would be gone after zip_close, before ContentOf
    // could read it.
    zip_source_keep(memory.get());  // the archive frees one reference when it closes
    for (auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (!entry.is_regular_file()) continue;
        std::string name = entry.path().lexically_relative(folder).generic_string();
        zip_source_t* source = zip_source_file(zip.get(), entry.path().c_str(), 0, -1);
        if (!source || zip_file_add(zip.get(), name.c_str(), source, ZIP_FL_ENC_UTF_8) < 0) {
            // A source belongs to the archive only once it was added, so after a failure it must
            // be freed here.
            zip_source_free(source);
            fail(zip_strerror(zip.get()));
        }
    }
    if (zip_get_num_entries(zip.get(), 0) == 0) {  // the library writes nothing for an empty archive
        std::string empty(22, '\0');
        return ReplaceFile(archive, empty.replace(0, 4, "PK\5\6"));
    }
    // The library reads the added files only now, so an unreadable file can still make this fail.
    // After a failure the archive remains open, and the unique_ptr discards it.
    if (zip_close(zip.get()) != 0) fail(zip_strerror(zip.get()));
    // A successful zip_close has already freed the archive; discarding it as well would free it
    // twice.
    zip.release();
    const std::optional<std::string> content = ContentOf(memory.get());
    if (!content) fail("the archive can't be read back");
    ReplaceFile(archive, *content);
}

std::map<std::string, std::string> ReadZip(std::string_view archive, size_t mostBytes) {
    std::unique_ptr<zip_source_t, FreeSource> memory(
        zip_source_buffer_create(archive.data(), archive.size(), 0, nullptr));
    std::unique_ptr<zip_t, Discard> zip(memory ? zip_open_from_source(memory.get(), ZIP_RDONLY, nullptr) : nullptr);
    if (!zip) throw std::runtime_error("not a ZIP archive");
    memory.release();  // the archive owns it now
    std::map<std::string, std::string> files;
    const zip_int64_t count = zip_get_num_entries(zip.get(), 0);
    for (zip_uint64_t i = 0; i < zip_uint64_t(count); ++i) {
        zip_stat_t status;
        // The stated size is checked before any memory is reserved for it. As mostBytes shrinks
        // with each file, the limit holds for the total: with 100 allowed, a file of 60 leaves 40,
        // and a second one of 50 is refused. The subtraction can't wrap around.
        if (zip_stat_index(zip.get(), i, 0, &status) != 0 || status.size > mostBytes) {
            throw std::runtime_error("the ZIP archive is damaged or too large");
        }
        mostBytes -= size_t(status.size);
        std::string content(size_t(status.size), '\0');
        const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file(zip_fopen_index(zip.get(), i, 0), zip_fclose);
        if (!file || zip_fread(file.get(), content.data(), content.size()) != zip_int64_t(content.size())) {
            throw std::runtime_error("the ZIP archive is damaged");
        }
        // If a name occurs twice, emplace keeps the first file.
        files.emplace(status.name, std::move(content));
    }
    return files;
}

}  // namespace Engine
