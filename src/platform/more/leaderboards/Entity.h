#pragma once

#include <compare>
#include <optional>

#include "engine/base/Json.h"

namespace Harrowen::Platform::Leaderboards {

/// An entry of a leaderboard. The id may belong to a player, a clan or anything else. T is the type of the additional
/// data that the service stores with the entry; void if there is none. Entries are ordered by their ids.
template <class T = void>
struct Entity;

template <>
struct Entity<void> {
    std::string id;
    int64_t score = 0;
    int32_t rank = 0;
    void Describe(Engine::Fields& fields) { fields("publicID", id)("score", score)("rank", rank); }
    friend bool operator==(const Entity&, const Entity&) = default;
    friend std::weak_ordering operator<=>(const Entity& a, const Entity& b) { return a.id <=> b.id; }
};

template <class T>
struct Entity : Entity<void> {
    std::optional<T> metadata;
    void Describe(Engine::Fields& fields) {
        Entity<void>::Describe(fields);
        fields("metadata", metadata);
    }
    friend bool operator==(const Entity&, const Entity&) = default;
};

/// An entry as the service and the cache store it.
using StoredEntity = Entity<Engine::Json>;

}  // namespace Harrowen::Platform::Leaderboards
