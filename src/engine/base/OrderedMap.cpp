/*
 * Keeps the index of each text key for OrderedMap, which looks a key up before it adds or removes
 * one.
 */
#include "engine/base/OrderedMap.h"

namespace Engine::Detail {

using TextPlaces = KeyPlaces<std::string>;

TextPlaces::KeyPlaces() = default;
TextPlaces::KeyPlaces(const KeyPlaces& other) = default;
TextPlaces::KeyPlaces(KeyPlaces&& other) noexcept = default;
TextPlaces& TextPlaces::operator=(const KeyPlaces& other) = default;
TextPlaces& TextPlaces::operator=(KeyPlaces&& other) noexcept = default;
TextPlaces::~KeyPlaces() = default;

const size_t* TextPlaces::Find(std::string_view key) const {
    auto found = places.find(key);
    return found == places.end() ? nullptr : &found->second;
}

void TextPlaces::Add(const std::string& key, size_t place) {
    places.emplace(key, place);
}

void TextPlaces::Remove(std::string_view key, size_t place) {
    // The key must be present, as erasing end() is undefined.
    places.erase(places.find(key));
    // The comparison counts as 1 or 0: removing place 1 turns 0, 2, 3 into 0, 1, 2.
    for (auto& [other, at] : places) at -= at > place;
}

void TextPlaces::Clear() {
    places.clear();
}

}  // namespace Engine::Detail
