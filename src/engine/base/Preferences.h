#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <variant>

namespace Engine {

/// Stores small values by key in a file, so that they outlive the program. If a value was stored with another type, the
/// getters return the fallback. Changes are written by Save, and by the destructor.
class Preferences {
public:
    /// Loads the values. If the file can't be read, it is renamed to end in ".damaged", and the preferences start
    /// empty.
    explicit Preferences(std::filesystem::path file);
    ~Preferences();
    Preferences(const Preferences&) = delete;
    Preferences& operator=(const Preferences&) = delete;

    bool Has(std::string_view key) const;
    int GetInt(std::string_view key, int fallback = 0) const;
    float GetFloat(std::string_view key, float fallback = 0) const;
    std::string GetString(std::string_view key, std::string_view fallback = {}) const;
    void SetInt(std::string_view key, int value);
    void SetFloat(std::string_view key, float value);
    void SetString(std::string_view key, std::string_view value);
    void Delete(std::string_view key);
    void DeleteAll();

    /// Writes all changes to the disk. Returns true if they are stored safely, even if the computer crashes afterwards.
    /// Returns false and logs the reason if writing failed; the next call tries again.
    bool Save();

private:
    using Value = std::variant<int, float, std::string>;
    void Load();
    void Set(std::string_view key, Value value);
    template <class T>
    const T* Get(std::string_view key) const;

    std::filesystem::path file;
    std::map<std::string, Value, std::less<>> values;
    bool changed = false;
};

}  // namespace Engine
