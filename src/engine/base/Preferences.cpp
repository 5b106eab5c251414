/*
 * Keeps typed values in a map and mirrors them in one JSON file. The constructor reads the file
 * once; after that, getters and setters work on the map alone until Save, which the destructor
 * also calls, writes it back. The flag changed links the two sides: Set, Delete and DeleteAll
 * raise it, and Save returns at once while it is false.
 */
#include "engine/base/Preferences.h"

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"

namespace Engine {

Preferences::Preferences(std::filesystem::path path) : file(std::move(path)) {
    try {
        Load();
    } catch (const std::exception& error) {
        Log(LogLevel::Error, "Can't read the preferences, so they start empty: " + file.string() + ": " + error.what());
        // Load may have stored some values before it threw, and half of a damaged file must not
        // survive.
        values.clear();
        std::error_code ignored;
        // Moves the file out of the way of the next Save. The error code keeps a failed rename
        // from throwing out of the constructor.
        std::filesystem::rename(file, file.string() + ".damaged", ignored);
    }
}

Preferences::~Preferences() {
    Save();
}

// The type of a value follows from how JSON writes it: an integer, a number with a decimal point, or text.
void Preferences::Load() {
    auto text = ReadFile(file);
    if (!text) return;
    Json document = ParseJson(*text);
    // The constructor catches this, as it does an error in a single value below, so one bad value
    // gives up the whole file.
    if (!document.is_object()) throw JsonError("expected an object");
    for (auto& [key, value] : document.items()) {
        if (value.is_string()) {
            values[key] = value.get<std::string>();
        } else if (value.is_number_float()) {
            values[key] = value.get<float>();
        } else if (!value.is_null()) {  // floats that aren't finite are written as null
            values[key] = FromJson<int>(value);
        }
    }
}

bool Preferences::Save() {
    if (!changed) return true;
    // Worlds that don't store anything use a device such as /dev/null as their folder.
    std::error_code unknown;
    if (std::filesystem::is_character_file(file.parent_path(), unknown)) return true;
    Json document = Json::object();
    for (auto& [key, value] : values) {
        document.push_back({key, std::visit([](auto& v) { return ToJson(v); }, value)});
    }
    try {
        std::filesystem::create_directories(file.parent_path());
        ReplaceFile(file, IndentedJsonText(document), PrivateFile);
    } catch (const std::exception& error) {
        Log(LogLevel::Error, std::string("Can't save the preferences: ") + error.what());
        return false;
    }
    changed = false;
    return true;
}

template <class T>
const T* Preferences::Get(std::string_view key) const {
    auto found = values.find(key);
    // get_if returns null if the value has another type, so the getters treat that like a missing
    // key.
    return found == values.end() ? nullptr : std::get_if<T>(&found->second);
}

void Preferences::Set(std::string_view key, Value value) {
    auto found = values.find(key);
    if (found == values.end()) {
        values.emplace(key, std::move(value));
    } else if (found->second != value) {
        found->second = std::move(value);
    } else {
        return;
    }
    changed = true;
}

bool Preferences::Has(std::string_view key) const {
    return values.contains(key);
}
int Preferences::GetInt(std::string_view key, int fallback) const {
    auto value = Get<int>(key);
    return value ? *value : fallback;
}
float Preferences::GetFloat(std::string_view key, float fallback) const {
    auto value = Get<float>(key);
    return value ? *value : fallback;
}
std::string Preferences::GetString(std::string_view key, std::string_view fallback) const {
    auto value = Get<std::string>(key);
    return value ? *value : std::string(fallback);
}
void Preferences::SetInt(std::string_view key, int value) {
    Set(key, value);
}
void Preferences::SetFloat(std::string_view key, float value) {
    Set(key, value);
}
void Preferences::SetString(std::string_view key, std::string_view value) {
    Set(key, std::string(value));
}

void Preferences::Delete(std::string_view key) {
    auto found = values.find(key);
    if (found == values.end()) return;
    values.erase(found);
    changed = true;
}

void Preferences::DeleteAll() {
    // Keeps an earlier unsaved change, for example when Delete has just removed the last key.
    changed = changed || !values.empty();
    values.clear();
}

}  // namespace Engine
