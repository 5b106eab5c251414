#pragma once

#include <optional>

#include "engine/base/Json.h"

namespace Harrowen::Platform::Leaderboards {

/// A place in a leaderboard, of a player, a clan or whatever has an id; with the data of type T that the service keeps
/// beside it.
template <class T = void>
struct Entity;

template <>
struct Entity<void> {
    std::string id;
    int64_t score = 0;
    int32_t rank = 0;
    void Describe(Engine::Fields& fields) { fields("publicID", id)("score", score)("rank", rank); }
};

template <class T>
struct Entity : Entity<void> {
    std::optional<T> metadata;
    void Describe(Engine::Fields& fields) {
        Entity<void>::Describe(fields);
        fields("metadata", metadata);
    }
};

/// As the service and the cache know it.
using StoredEntity = Entity<Engine::Json>;

}  // namespace Harrowen::Platform::Leaderboards
