#include "engine/base/Zip.h"

#include <memory>
#include <stdexcept>
#include <string>

#include <zip.h>

#include "engine/base/Files.h"

namespace Engine {
namespace {

struct Discard {
    void operator()(zip_t* archive) const { zip_discard(archive); }
};

[[noreturn]] void Fail(const std::filesystem::path& archive, const char* why) {
    throw std::runtime_error("can't write " + archive.string() + ": " + why);
}

}  // namespace

void ZipFolder(const std::filesystem::path& folder, const std::filesystem::path& archive) {
    int error = 0;
    std::unique_ptr<zip_t, Discard> zip(zip_open(archive.c_str(), ZIP_CREATE | ZIP_TRUNCATE, &error));
    if (!zip) {
        zip_error_t details;
        zip_error_init_with_code(&details, error);
        std::string why = zip_error_strerror(&details);
        zip_error_fini(&details);
        Fail(archive, why.c_str());
    }
    for (auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (!entry.is_regular_file()) continue;
        std::string name = entry.path().lexically_relative(folder).generic_string();
        zip_source_t* source = zip_source_file(zip.get(), entry.path().c_str(), 0, -1);
        if (!source || zip_file_add(zip.get(), name.c_str(), source, ZIP_FL_ENC_UTF_8) < 0) {
            zip_source_free(source);
            Fail(archive, zip_strerror(zip.get()));
        }
    }
    if (zip_get_num_entries(zip.get(), 0) == 0) {  // for which the library writes no file
        std::string empty(22, '\0');
        return ReplaceFile(archive, empty.replace(0, 4, "PK\5\6"));
    }
    if (zip_close(zip.get()) != 0) Fail(archive, zip_strerror(zip.get()));
    zip.release();
}

}  // namespace Engine
