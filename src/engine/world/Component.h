#pragma once

#include <string>

#include "engine/base/Describe.h"
#include "engine/world/Ref.h"
#include "engine/world/Routine.h"

namespace Engine {

class Entity;
class Scene;
class World;

namespace Detail {
enum Hook : uint8_t { FixedStepHook = 1, FrameHook = 2, LateFrameHook = 4 };
/// Gives the engine's own code access to the private members of components and entities.
struct ComponentAccess;
}  // namespace Detail
struct ComponentType;

/// A part of an entity that gives it behaviour. Created by Entity::Add. Override the hooks (On…) that the component
/// needs; the others cost nothing.
///
/// When an entity is switched on or off, OnEnable or OnDisable runs before that call returns, first for the parent,
/// then for its children. If an entity has never been active, its components can already be used, but their OnCreate
/// hasn't run yet.
class Component : public Object {
public:
    ~Component() override;

    Entity& Owner() const { return *owner; }
    World& GetWorld() const;
    Scene& GetScene() const;
    const std::string& Name() const;
    const ComponentType& Type() const { return *type; }

    /// Returns what SetEnabled set, even if the entity is inactive.
    bool Enabled() const { return enabled; }
    void SetEnabled(bool value);
    bool IsActiveAndEnabled() const { return acting; }

    /// Lists the fields that content files fill and the inspector shows.
    virtual void Describe(Fields&) {}

    /// Runs once, when the entity becomes active for the first time, before OnEnable. Also runs if the component is
    /// disabled. If it throws, the component is disabled.
    virtual void OnCreate() {}
    virtual void OnEnable() {}
    /// Runs once, before the component's first fixed step or frame.
    virtual void OnStart() {}
    /// Runs in every fixed step, before the physics.
    virtual void OnFixedStep() {}
    /// Runs once per frame.
    virtual void OnFrame() {}
    /// Runs once per frame, after OnFrame of all components, routines and tweens.
    virtual void OnLateFrame() {}
    virtual void OnDisable() {}
    /// Runs when the component is destroyed, if OnCreate has run.
    virtual void OnDestroy() {}
    /// Called after the entity was given another parent or scene.
    virtual void OnParentChanged() {}
    /// Called after a child of the entity was added, removed, moved among its siblings, or switched on or off.
    virtual void OnChildrenChanged() {}
    /// Receives the messages of Entity::SendMessage and Device::SendMessage.
    virtual void OnMessage(std::string_view name, const Json& argument) { (void)name, (void)argument; }

    /// Starts a routine and runs it until it first waits. The routine ends when this component is destroyed or its
    /// entity becomes inactive; disabling only the component doesn't end it. If the entity is inactive, logs a warning
    /// and returns an empty handle.
    RoutineHandle StartRoutine(Routine routine);
    void StopRoutine(RoutineHandle& routine);
    void StopAllRoutines();

    /// Returns the entity's first component that is a T; null if there is none.
    template <class T>
    T* Get() const;

private:
    friend struct Detail::ComponentAccess;

    Entity* owner = nullptr;
    RoutineList routines;
    const ComponentType* type = nullptr;
    /// Index of the component in each of the world's four ActingLists; -1 if it isn't in that list.
    int32_t places[4] = {-1, -1, -1, -1};
    bool enabled = true;
    bool created = false;
    bool started = false;
    bool acting = false;
};

}  // namespace Engine
