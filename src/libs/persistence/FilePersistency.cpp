/*
 * Does the file work behind the read and write templates of FilePersistency. Paths are checked
 * once in the constructor and names on each use, before either reaches the file system.
 */
#include "libs/persistence/FilePersistency.h"

#include "engine/base/Files.h"
#include "engine/base/Format.h"

namespace Harrowen {

FilePersistency::FilePersistency(std::string path, JsonSerializer serializer)
    : filepath(std::move(path)), serializer(serializer) {
    // Checks the member, because `path` has already been moved from.
    if (IsValid(filepath)) return;
    throw InvalidFilePersistencyParametersException(
        Engine::Format("Error trying to create new FilePersistency with parameters: filepath: `{0}`, serializer: `{1}`",
                       filepath, "JsonSerializer"));
}

bool FilePersistency::IsValid(std::string_view path) {
    return !path.empty() && path.find('\0') == path.npos;
}

std::string FilePersistency::GetFullPath(std::string_view name) const {
    // Normalizing reveals names that climb out: "a/../../b" becomes "../b" and is refused, while
    // "a/../b" becomes "b" and passes.
    std::filesystem::path inside = std::filesystem::path(name).lexically_normal();
    if (!IsValid(name) || inside.is_absolute() || *inside.begin() == "..") {
        throw std::invalid_argument("no file of " + filepath + ": " + std::string(name));
    }
    return filepath + "/" + std::string(name);
}

void FilePersistency::Delete() const {
    // Without this check, remove would delete an empty folder.
    if (!std::filesystem::is_directory(filepath)) std::filesystem::remove(filepath);
}

std::optional<std::string> FilePersistency::ReadText(const std::string& path) {
    if (std::filesystem::is_directory(path)) return std::nullopt;
    return Engine::ReadFile(path);
}

void FilePersistency::WriteInternal(const std::string& path, const std::string& text) {
    Engine::ReplaceFile(path, text, Engine::PrivateFile);
}

void FilePersistency::KeepDamaged(const std::string& path) {
    std::error_code ignored;
    Engine::RemoveLink(path + ".damaged");
    // A failed copy is ignored, so that ReadInternal still reports the damage as a JsonError.
    std::filesystem::copy_file(path, path + ".damaged", std::filesystem::copy_options::overwrite_existing, ignored);
}

}  // namespace Harrowen
