#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "engine/base/TypeName.h"
#include "engine/world/Entity.h"
#include "engine/world/World.h"
#include "libs/logging/Logger.h"

namespace Stratolance::Match {

/// All components of one type in the current world, in order of creation. Contains disabled ones, too.
template <class T>
class ComponentsContainer {
public:
    /// Returns the oldest component. If there is none, logs an error and returns null.
    static T* First() {
        const std::vector<T*>& all = *components;
        if (!all.empty()) return all.front();
        Logger::LogError("No component found for type " + Engine::TypeName(typeid(T)));
        return nullptr;
    }
    /// Don't create or destroy components of this type while looping over the list.
    static const std::vector<T*>& ListIterator() { return *components; }

    static void AddComponent(T& component) { components->push_back(&component); }
    static bool RemoveComponent(T& component) {
        auto place = std::find(components->begin(), components->end(), &component);
        if (place == components->end()) return false;
        components->erase(place);
        return true;
    }

private:
    static inline Engine::WorldLocal<std::vector<T*>> components;
};

/// Base of components that the match finds by their type:
///     class TeamComponent : public GameComponent<TeamComponent> { … };
/// Derived classes that override OnCreate or OnDestroy must call the base's function.
template <class T>
class GameComponent : public Engine::Component {
public:
    void OnCreate() override { ComponentsContainer<T>::AddComponent(static_cast<T&>(*this)); }
    void OnDestroy() override { ComponentsContainer<T>::RemoveComponent(static_cast<T&>(*this)); }
};

}  // namespace Stratolance::Match
