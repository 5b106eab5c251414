#pragma once

#include <concepts>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include <google/protobuf/message.h>

/// Functions for protocol messages. Fields are read and written with the library's accessors: a field named playerXp in
/// the schema has player_xp() and set_player_xp(). For everything else, use the functions below instead of the
/// library's own parsing, merging and JSON. They keep the keys of maps unique and in order, and never leave a message
/// half filled.
namespace Protocol {

using google::protobuf::Message;

// Maps

/// A map field: a list of entries with key() and value(), in the order in which the keys were added.
template <class Entry>
using Map = google::protobuf::RepeatedPtrField<Entry>;

/// Returns the entry with this key; null if there is none.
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

/// Returns the value of this key. If there is none, returns 0, an empty text or an empty message.
template <class Entry, class Key>
decltype(auto) ValueOf(const Map<Entry>& map, const Key& key) {
    const Entry* entry = Find(map, key);
    return (entry ? *entry : Entry::default_instance()).value();
}

/// Returns the entry with this key. Adds one if there is none.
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

/// Sets the value of a key. An existing entry keeps its position.
template <class Entry, class Key, class Value>
void Set(Map<Entry>& map, const Key& key, Value&& value) {
    if constexpr (requires(Entry entry) { *entry.mutable_value() = std::forward<Value>(value); }) {
        *At(map, key).mutable_value() = std::forward<Value>(value);
    } else {
        At(map, key).set_value(value);
    }
}

/// Removes an entry. Returns false if there is none with this key.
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

/// Merges encoded fields into a message. If the bytes are malformed, returns false and doesn't change the message.
bool Decode(std::string_view bytes, Message& into);

/// Decodes a message. Empty if the bytes are malformed.
template <std::derived_from<Message> Type>
std::optional<Type> Decode(std::string_view bytes) {
    Type message;
    if (!Decode(bytes, message)) return std::nullopt;
    return message;
}

// JSON form

/// Returns the message as JSON for the log, without fields that have their default value.
std::string ToText(const Message& message);

/// Returns the message as JSON for other programs. Contains all fields except messages that aren't set.
std::string ToJson(const Message& message);

enum class UnknownMembers { Refuse, Ignore };
/// Merges JSON into a message. If the text is malformed or contains unknown members, returns false and doesn't change
/// the message. Pass Ignore to accept unknown members.
bool FromJson(std::string_view json, Message& into, UnknownMembers unknown = UnknownMembers::Refuse);

// Whole messages

/// Merges `from` into `into`. Values that are set in `from`, and the entries of its maps, replace those of `into`.
/// Lists are appended.
void Merge(const Message& from, Message& into);

std::unique_ptr<Message> Clone(const Message& message);

/// Returns true if both messages have the same type and content, including fields that the type doesn't define. The
/// order of map entries doesn't matter. NaN equals itself, but 0 differs from -0.
bool Equal(const Message& a, const Message& b);

/// Returns a hash of the content. Messages for which Equal is true have the same hash.
size_t Hash(const Message& message);

}  // namespace Protocol
