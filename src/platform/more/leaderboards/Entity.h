#pragma once

#include <optional>

#include "engine/base/Json.h"

namespace Harrowen::Platform::Leaderboards {

/// An entry of a leaderboard. The id may belong to a player, a clan or anything else. T is the type of the additional
/// data that the service stores with the entry; void if there is none.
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

/// An entry as the service and the cache store it.
using StoredEntity = Entity<Engine::Json>;

}  // namespace Harrowen::Platform::Leaderboards
