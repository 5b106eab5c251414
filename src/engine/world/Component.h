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
/// The engine's own door to the state of components and entities.
struct ComponentAccess;
}  // namespace Detail
struct ComponentType;

/// A part of an entity; made with Entity::Add. Override the hooks that it needs: only these are ever visited.
///
/// Activating and deactivating run their hooks at once, children after their parent. A component of an entity that was
/// never active can already be used, though OnCreate has not run.
class Component : public Object {
public:
    ~Component() override;

    Entity& Owner() const { return *owner; }
    World& GetWorld() const;
    Scene& GetScene() const;
    const std::string& Name() const;
    const ComponentType& Type() const { return *type; }

    /// Whether it would act if its entity were active.
    bool Enabled() const { return enabled; }
    void SetEnabled(bool value);
    bool IsActiveAndEnabled() const { return acting; }

    /// Lists the fields that content files fill and the inspector shows.
    virtual void Describe(Fields&) {}

    /// Once, when the entity is first active, before OnEnable; also when the component itself is disabled. If it
    /// throws, the component is half made and stays disabled.
    virtual void OnCreate() {}
    virtual void OnEnable() {}
    /// Once, before its first fixed step or frame.
    virtual void OnStart() {}
    virtual void OnFixedStep() {}
    virtual void OnFrame() {}
    virtual void OnLateFrame() {}
    virtual void OnDisable() {}
    /// Only if OnCreate has run.
    virtual void OnDestroy() {}
    /// The entity has another parent.
    virtual void OnParentChanged() {}
    /// A child was added, removed, moved among its siblings, or switched on or off.
    virtual void OnChildrenChanged() {}
    /// A message by name, sent to an object tree or from the device's side.
    virtual void OnMessage(std::string_view name, const Json& argument) { (void)name, (void)argument; }

    /// The first stage runs inside this call. The routine ends with this component or when its entity is switched off,
    /// not when only the component is disabled.
    RoutineHandle StartRoutine(Routine routine);
    void StopRoutine(RoutineHandle& routine);
    void StopAllRoutines();

    template <class T>
    T* Get() const;

private:
    friend struct Detail::ComponentAccess;

    Entity* owner = nullptr;
    RoutineList routines;
    const ComponentType* type = nullptr;
    /// Where it stands in the world's lists of waiting and acting components; -1 when it doesn't.
    int32_t places[4] = {-1, -1, -1, -1};
    bool enabled = true;
    bool created = false;
    bool started = false;
    bool acting = false;
};

}  // namespace Engine
