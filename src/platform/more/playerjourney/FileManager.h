#pragma once

#include "engine/base/TypeName.h"
#include "libs/persistence/FilePersistency.h"
#include "platform/core/logging/PlatformLogger.h"

namespace Harrowen::Platform::Journeys {

/// Stores a record in a file between runs. Errors of the file system are only logged.
template <class T>
class FileManager {
public:
    FileManager(std::filesystem::path path, PlatformLogger logger)
        : path(std::move(path)), file(this->path.string()), logger(std::move(logger)) {}

    /// Null if the file is missing or can't be read.
    std::optional<T> LoadFile() const {
        try {
            return file.Read<T>();
        } catch (const std::exception& error) {
            logger.LogDebug(Engine::ExceptionText(error));
            return std::nullopt;
        }
    }
    /// Deletes the file if the record is empty.
    void SaveFile(const T& record) const {
        try {
            if (record.IsEmpty()) return file.Delete();
            std::filesystem::create_directories(path.parent_path());
            file.Write(record);
        } catch (const std::exception& error) {
            logger.LogError("Failed to save: " + Engine::ExceptionText(error));
        }
    }

private:
    const std::filesystem::path path;
    const FilePersistency file;
    const PlatformLogger logger;
};

}  // namespace Harrowen::Platform::Journeys
