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
struct TextHash {
    using is_transparent = void;
    size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};
template <class Key>
struct KeyHash : std::hash<Key> {};
template <>
struct KeyHash<std::string> : TextHash {};
}  // namespace Detail

/// A map that keeps the order of insertion; overwriting a value keeps its place. Removing is linear. As in a vector,
/// adding a key moves the values.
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
        places.clear();
    }

    template <class K>
    iterator find(const K& key) {
        auto place = places.find(key);
        return place == places.end() ? entries.end() : entries.begin() + ptrdiff_t(place->second);
    }
    template <class K>
    const_iterator find(const K& key) const {
        auto place = places.find(key);
        return place == places.end() ? entries.end() : entries.begin() + ptrdiff_t(place->second);
    }
    template <class K>
    bool contains(const K& key) const {
        return places.find(key) != places.end();
    }
    /// Null when the key is not there.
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
    template <class K>
    const Value& at(const K& key) const {
        if (auto value = Find(key)) return *value;
        throw std::out_of_range("OrderedMap: no such key");
    }
    Value& operator[](const Key& key) {
        if (auto value = Find(key)) return *value;
        places.emplace(key, entries.size());
        return entries.emplace_back(key, Value()).second;
    }
    template <class K>
    bool erase(const K& key) {
        auto place = places.find(key);
        if (place == places.end()) return false;
        size_t index = place->second;
        places.erase(place);
        entries.erase(entries.begin() + ptrdiff_t(index));
        for (auto& [other, at] : places) at -= at > index;
        return true;
    }

    friend bool operator==(const OrderedMap& a, const OrderedMap& b) { return a.entries == b.entries; }

private:
    std::vector<value_type> entries;
    std::unordered_map<Key, size_t, Detail::KeyHash<Key>, std::equal_to<>> places;
};

}  // namespace Engine
