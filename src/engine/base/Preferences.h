#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <variant>

namespace Engine {

/// Small values by key that outlive the program, in one file. A value read with another type than it was stored with
/// counts as missing. Changes reach the disk with Save, or at the latest when the object ends.
class Preferences {
public:
    /// An unreadable file is set aside with the ending ".damaged".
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
    void DeleteBeginningWith(std::string_view prefix);
    void DeleteAll();

    /// Once it returns true, nothing that happens can lose the values. Otherwise the log says why, and the next call
    /// tries again.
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
