#pragma once

#include <concepts>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include <google/protobuf/message.h>

/// What messages can do besides reading and setting their fields, which follow the library: field playerXp of a schema
/// has player_xp() and set_player_xp(). Use these instead of the library's own parsing, merging and JSON: they keep the
/// keys of maps unique and in order, and leave no message half filled.
namespace Protocol {

using google::protobuf::Message;

// Maps

/// A map field: entries with key() and value(), in the order in which their keys were first put.
template <class Entry>
using Map = google::protobuf::RepeatedPtrField<Entry>;

/// The entry under a key, null when there is none.
template <class Entry, class Key>
const Entry* Find(const Map<Entry>& map, const Key& key) {
    for (const Entry& entry : map) {
        if (entry.key() == key) return &entry;
    }
    return nullptr;
}
template <class Entry, class Key>
Entry* Find(Map<Entry>& map, const Key& key) {
    return const_cast<Entry*>(Find(std::as_const(map), key));
}

template <class Entry, class Key>
bool Contains(const Map<Entry>& map, const Key& key) {
    return Find(map, key) != nullptr;
}

/// The value under a key; 0, an empty text or an empty message when there is none.
template <class Entry, class Key>
decltype(auto) ValueOf(const Map<Entry>& map, const Key& key) {
    const Entry* entry = Find(map, key);
    return (entry ? *entry : Entry::default_instance()).value();
}

/// The entry under a key, added when there is none.
template <class Entry, class Key>
Entry& At(Map<Entry>& map, const Key& key) {
    if (Entry* entry = Find(map, key)) return *entry;
    Entry& entry = *map.Add();
    if constexpr (std::integral<Key>) {
        entry.set_key(key);
    } else {
        *entry.mutable_key() = key;
    }
    if constexpr (std::derived_from<std::decay_t<decltype(entry.value())>, Message>) entry.mutable_value();
    return entry;
}

/// Replacing a value keeps its place.
template <class Entry, class Key, class Value>
void Set(Map<Entry>& map, const Key& key, Value&& value) {
    if constexpr (requires(Entry entry) { *entry.mutable_value() = std::forward<Value>(value); }) {
        *At(map, key).mutable_value() = std::forward<Value>(value);
    } else {
        At(map, key).set_value(value);
    }
}

template <class Entry, class Key>
bool Erase(Map<Entry>& map, const Key& key) {
    for (auto entry = map.begin(); entry != map.end(); ++entry) {
        if (entry->key() != key) continue;
        map.erase(entry);
        return true;
    }
    return false;
}

// Binary form

std::string Encode(const Message& message);

/// Merges encoded fields into a message. Malformed bytes give false and change nothing.
bool Decode(std::string_view bytes, Message& into);

template <std::derived_from<Message> Type>
std::optional<Type> Decode(std::string_view bytes) {
    Type message;
    if (!Decode(bytes, message)) return std::nullopt;
    return message;
}

// JSON form

/// For logs: without fields at their default.
std::string ToText(const Message& message);

/// For peers that speak JSON: with every field but absent messages.
std::string ToJson(const Message& message);

enum class UnknownMembers { Refuse, Ignore };
/// Merges JSON into a message. Malformed text and unknown members give false and change nothing.
bool FromJson(std::string_view json, Message& into, UnknownMembers unknown = UnknownMembers::Refuse);

// Whole messages

/// Numbers and texts that are set, and the entries of maps, replace those of the target; lists are appended.
void Merge(const Message& from, Message& into);

std::unique_ptr<Message> Clone(const Message& message);

/// Same type and same content, with fields that the type doesn't know. The order of map entries doesn't count, NaN
/// equals itself and 0 differs from -0.
bool Equal(const Message& a, const Message& b);

/// Equal messages have the same hash.
size_t Hash(const Message& message);

}  // namespace Protocol
