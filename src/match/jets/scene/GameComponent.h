#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "engine/base/TypeName.h"
#include "engine/world/Entity.h"
#include "engine/world/World.h"
#include "libs/logging/Logger.h"

namespace Stratolance::Match {

/// The components of one kind that a world has now, in order of creation. Enabling and disabling change nothing.
template <class T>
class ComponentsContainer {
public:
    /// Null, and an error in the log, when there is none.
    static T* First() {
        const std::vector<T*>& all = *components;
        if (!all.empty()) return all.front();
        Logger::LogError("No component found for type " + Engine::TypeName(typeid(T)));
        return nullptr;
    }
    /// For loops that neither create nor destroy components of this kind.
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

/// Base of components that the match finds by their kind:
///     class TeamComponent : public GameComponent<TeamComponent> { … };
/// One that overrides these hooks calls them too.
template <class T>
class GameComponent : public Engine::Component {
public:
    void OnCreate() override { ComponentsContainer<T>::AddComponent(static_cast<T&>(*this)); }
    void OnDestroy() override { ComponentsContainer<T>::RemoveComponent(static_cast<T&>(*this)); }
};

}  // namespace Stratolance::Match
