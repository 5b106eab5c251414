#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Json.h"

namespace Stratolance {

/// Names that content files and code must agree on, such as the types of rewards.
using KnownNames = std::vector<std::string_view>;

/// Returns an error message that lists the known names.
std::string UnknownName(std::string_view name, const KnownNames& known);

/// Returns the first element of each pair in a table.
template <class Table>
KnownNames NamesIn(const Table& table) {
    KnownNames names;
    for (auto& [name, value] : table) names.push_back(name);
    return names;
}
/// Returns what a table of pairs contains for the name. Empty if it doesn't contain the name.
template <class Name, class Value, size_t Size>
std::optional<Value> FindIn(const std::pair<Name, Value> (&table)[Size], std::string_view name) {
    for (auto& [known, value] : table) {
        if (known == name) return value;
    }
    return std::nullopt;
}

/// Throws a JsonError if the name isn't known. The part is the one that has the wrong name, and the path leads to it.
void RequireKnownName(std::string_view name, const KnownNames& known, const Engine::Json& part,
                      const std::string& path);

// The following forms are for Fields::As. All is a function that returns the known names. In the game's own files, any
// other name is an error. Names from a server are accepted, because it may be newer than the game.

/// A text that is one of the known names.
template <KnownNames (*All)()>
struct KnownName {
    static void Read(const Engine::Json& json, std::string& name, Engine::JsonReader& reader) {
        reader.Read(json, name);
        if (reader.Options().strict) RequireKnownName(name, All(), json, reader.Path());
    }
    static Engine::Json Write(const std::string& name, const Engine::JsonWriter& writer) { return writer.Write(name); }
};

/// A map whose keys are known names.
template <KnownNames (*All)()>
struct KnownKeys {
    template <class Map>
    static void Read(const Engine::Json& json, Map& map, Engine::JsonReader& reader) {
        reader.Read(json, map);
        if (!reader.Options().strict) return;
        for (const auto& [name, value] : json.items()) RequireKnownName(name, All(), value, reader.Path());
    }
    template <class Map>
    static Engine::Json Write(const Map& map, const Engine::JsonWriter& writer) {
        return writer.Write(map);
    }
};

}  // namespace Stratolance
