#pragma once

#include <filesystem>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/base/Json.h"

namespace Harrowen {

/// Objects as JSON text.
class JsonSerializer {
public:
    explicit JsonSerializer(Engine::JsonOptions settings = {}) : settings(settings) {}

    template <class T>
    std::string SerializeObject(const T& object) const {
        return Engine::ToJsonText(object, settings);
    }
    /// Throws Engine::JsonError for text that holds no T.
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

/// Keeps one object in a file, or one in each of the named files of a folder, readable for their owner only. Whatever
/// happens during a Write, the file holds the old or the new object. Failures of the file system throw
/// std::system_error.
class FilePersistency {
public:
    /// Throws InvalidFilePersistencyParametersException for an empty path, or one that no file can have.
    explicit FilePersistency(std::string filepath, JsonSerializer serializer = JsonSerializer());

    /// None when there is no such file. Throws Engine::JsonError for a damaged one and keeps a copy of it beside it, so
    /// that it is not lost when the caller writes anew.
    template <class T>
    std::optional<T> Read() const {
        return ReadInternal<T>(filepath);
    }
    /// Throws std::invalid_argument for a name that leads out of the folder.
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

    /// Does nothing when there is no such file, or when it is a folder.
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
            throw Engine::JsonError(path + " is damaged");  // no more: it may hold secrets
        }
    }
    static std::optional<std::string> ReadText(const std::string& path);
    static void WriteInternal(const std::string& path, const std::string& text);
    static void KeepDamaged(const std::string& path);

    std::string filepath;
    JsonSerializer serializer;
};

}  // namespace Harrowen
