#pragma once

#include <algorithm>
#include <vector>

#include "engine/world/World.h"

namespace Stratolance::Match {

/// All active components of one type, in the order of registration. Faster than searching the scene in every frame.
template <class T>
class ObjectManager {
public:
    explicit ObjectManager(Engine::World& world) : objects(world.FindAll<T>()) {}

    /// Returns the manager of the current world.
    static ObjectManager& Instance() { return *instance; }

    const std::vector<T*>& Objects() const { return objects; }
    void Register(T& object) {
        if (std::find(objects.begin(), objects.end(), &object) == objects.end()) objects.push_back(&object);
    }
    void Unregister(T& object) { std::erase(objects, &object); }

private:
    inline static const Engine::WorldLocal<ObjectManager> instance;

    std::vector<T*> objects;
};

}  // namespace Stratolance::Match
