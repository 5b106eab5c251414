#pragma once

#include <deque>
#include <memory>
#include <type_traits>
#include <vector>

#include "engine/world/World.h"

namespace Stratolance::Match {

/// Reuses objects instead of freeing them; the one returned last is handed out first. Each world has one pool per type.
/// Users share ownership of the pool, so that it lives as long as their objects.
template <class T>
class Pool {
public:
    static std::shared_ptr<Pool> OfWorld() {
        struct Shared {
            std::shared_ptr<Pool> pool = std::make_shared<Pool>();
        };
        static Engine::WorldLocal<Shared> shared;
        return shared->pool;
    }

    T* Get() {
        if (free.empty()) return &all.emplace_back();
        T* object = free.back();
        free.pop_back();
        return object;
    }
    void Return(T* object) { free.push_back(object); }

private:
    std::deque<T> all;
    std::vector<T*> free;
};

}  // namespace Stratolance::Match
