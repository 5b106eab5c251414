#pragma once

#include <filesystem>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/base/Json.h"

namespace Harrowen {

/// Converts objects to JSON text and back.
class JsonSerializer {
public:
    explicit JsonSerializer(Engine::JsonOptions settings = {}) : settings(settings) {}

    template <class T>
    std::string SerializeObject(const T& object) const {
        return Engine::ToJsonText(object, settings);
    }
    /// Throws Engine::JsonError if the text can't be converted to T.
    template <class T>
    T DeserializeObject(std::string_view text) const {
        return Engine::FromJson<T>(text, settings);
    }

private:
    Engine::JsonOptions settings;
};

class InvalidFilePersistencyParametersException : public std::invalid_argument {
public:
    using std::invalid_argument::invalid_argument;
};

/// Stores an object in a file, or one object in each of several named files in a folder. Only the current user can read
/// the files. A failed or interrupted Write leaves the old object intact. Errors of the file system throw
/// std::system_error.
class FilePersistency {
public:
    /// Throws InvalidFilePersistencyParametersException if the path is empty or contains a null character.
    explicit FilePersistency(std::string filepath, JsonSerializer serializer = JsonSerializer());

    /// Null if the file doesn't exist. If it is damaged, keeps a copy with the extension ".damaged" and throws
    /// Engine::JsonError, so that the caller can start with a new object without losing the old data.
    template <class T>
    std::optional<T> Read() const {
        return ReadInternal<T>(filepath);
    }
    /// Throws std::invalid_argument if the name leads out of the folder.
    template <class T>
    std::optional<T> Read(std::string_view name) const {
        return ReadInternal<T>(GetFullPath(name));
    }

    template <class T>
    void Write(const T& object) const {
        WriteInternal(filepath, serializer.SerializeObject(object));
    }
    template <class T>
    void Write(std::string_view name, const T& object) const {
        WriteInternal(GetFullPath(name), serializer.SerializeObject(object));
    }

    /// Does nothing if the file doesn't exist or is a folder.
    void Delete() const;

    static bool IsValid(std::string_view filepath);

private:
    std::string GetFullPath(std::string_view name) const;
    template <class T>
    std::optional<T> ReadInternal(const std::string& path) const {
        std::optional<std::string> text = ReadText(path);
        if (!text) return std::nullopt;
        try {
            return serializer.DeserializeObject<T>(*text);
        } catch (const Engine::JsonError&) {
            KeepDamaged(path);
            // The message has no details, because they might quote secrets from the file.
            throw Engine::JsonError(path + " is damaged");
        }
    }
    static std::optional<std::string> ReadText(const std::string& path);
    static void WriteInternal(const std::string& path, const std::string& text);
    static void KeepDamaged(const std::string& path);

    std::string filepath;
    JsonSerializer serializer;
};

}  // namespace Harrowen
