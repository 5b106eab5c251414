#pragma once

#include <initializer_list>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

namespace Engine {

namespace Detail {
/// Maps each key of an OrderedMap to its index.
template <class Key>
class KeyPlaces {
public:
    /// Returns null if the map doesn't have the key.
    const size_t* Find(const Key& key) const {
        auto found = places.find(key);
        return found == places.end() ? nullptr : &found->second;
    }
    void Add(const Key& key, size_t place) { places.emplace(key, place); }
    /// Removes a key and decreases the index of all keys behind it.
    void Remove(const Key& key, size_t place) {
        places.erase(key);
        for (auto& [other, at] : places) at -= at > place;
    }
    void Clear() { places.clear(); }

private:
    std::unordered_map<Key, size_t> places;
};

struct TextHash {
    using is_transparent = void;
    size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};
/// Most maps have text as their key. This is compiled once, in OrderedMap.cpp, instead of in every file that uses such
/// a map.
template <>
class KeyPlaces<std::string> {
public:
    KeyPlaces();
    KeyPlaces(const KeyPlaces& other);
    KeyPlaces(KeyPlaces&& other) noexcept;
    KeyPlaces& operator=(const KeyPlaces& other);
    KeyPlaces& operator=(KeyPlaces&& other) noexcept;
    ~KeyPlaces();

    const size_t* Find(std::string_view key) const;
    void Add(const std::string& key, size_t place);
    void Remove(std::string_view key, size_t place);
    void Clear();

private:
    std::unordered_map<std::string, size_t, TextHash, std::equal_to<>> places;
};
}  // namespace Detail

/// A map that keeps the order in which keys were added. Overwriting a value keeps its position. Lookups take constant
/// time, removing a key linear time. Adding a key invalidates pointers and iterators, as in a vector.
template <class Key, class Value>
class OrderedMap {
public:
    using key_type = Key;
    using mapped_type = Value;
    using value_type = std::pair<Key, Value>;
    using iterator = typename std::vector<value_type>::iterator;
    using const_iterator = typename std::vector<value_type>::const_iterator;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<value_type> values) {
        for (auto& [key, value] : values) (*this)[key] = value;
    }

    iterator begin() { return entries.begin(); }
    iterator end() { return entries.end(); }
    const_iterator begin() const { return entries.begin(); }
    const_iterator end() const { return entries.end(); }
    size_t size() const { return entries.size(); }
    bool empty() const { return entries.empty(); }
    void clear() {
        entries.clear();
        places.Clear();
    }

    template <class K>
    iterator find(const K& key) {
        const size_t* place = places.Find(key);
        return place ? entries.begin() + ptrdiff_t(*place) : entries.end();
    }
    template <class K>
    const_iterator find(const K& key) const {
        const size_t* place = places.Find(key);
        return place ? entries.begin() + ptrdiff_t(*place) : entries.end();
    }
    template <class K>
    bool contains(const K& key) const {
        return places.Find(key) != nullptr;
    }
    /// Returns null if the map doesn't have the key.
    template <class K>
    Value* Find(const K& key) {
        auto found = find(key);
        return found == end() ? nullptr : &found->second;
    }
    template <class K>
    const Value* Find(const K& key) const {
        auto found = find(key);
        return found == end() ? nullptr : &found->second;
    }
    /// Throws std::out_of_range if the map doesn't have the key.
    template <class K>
    const Value& at(const K& key) const {
        if (auto value = Find(key)) return *value;
        throw std::out_of_range("OrderedMap: no such key");
    }
    Value& operator[](const Key& key) {
        if (auto value = Find(key)) return *value;
        places.Add(key, entries.size());
        return entries.emplace_back(key, Value()).second;
    }
    template <class K>
    bool erase(const K& key) {
        const size_t* place = places.Find(key);
        if (!place) return false;
        const size_t index = *place;
        places.Remove(key, index);
        entries.erase(entries.begin() + ptrdiff_t(index));
        return true;
    }

    friend bool operator==(const OrderedMap& a, const OrderedMap& b) { return a.entries == b.entries; }

private:
    std::vector<value_type> entries;
    Detail::KeyPlaces<Key> places;
};

}  // namespace Engine
