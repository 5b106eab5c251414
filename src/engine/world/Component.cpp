/*
 * Runs the life of components, from attaching to destroying, and calls the hooks that belong to
 * its steps. Changes of the enabled flag and of the entity's activity meet in SetActing, which
 * adds a component to the world's lists or removes it and calls OnEnable or OnDisable. The usual
 * order is OnCreate, OnEnable, OnStart, OnDisable, OnDestroy. Hooks run through Call, so an
 * exception is logged and doesn't reach the caller.
 */
#include "engine/world/Component.h"

#include "engine/world/Parts.h"

namespace Engine {

using Detail::ComponentAccess;

Component::~Component() = default;

World& Component::GetWorld() const {
    return owner->GetWorld();
}
Scene& Component::GetScene() const {
    return owner->GetScene();
}
const std::string& Component::Name() const {
    return owner->Name();
}

void Component::SetEnabled(bool value) {
    if (enabled == value) return;
    enabled = value;
    // Before OnCreate only the flag changes, and Activate looks at it later.
    if (created) ComponentAccess::SetActing(*this, enabled && owner->ActiveInHierarchy());
}

RoutineHandle Component::StartRoutine(Routine routine) {
    // The entity must be active, but the component may be disabled. Disabling it doesn't stop its
    // routines either, while Deactivate does.
    if (!owner->ActiveInHierarchy()) {
        Log(LogLevel::Warning, "A routine of " + type->name + " was not started: " + owner->Path() + " is inactive");
        return {};
    }
    return routines.Start(std::move(routine));
}

void Component::StopRoutine(RoutineHandle& routine) {
    routine.Stop();
}
void Component::StopAllRoutines() {
    routines.StopAll();
}

namespace Detail {
namespace {
/// Calls a hook. Returns false and logs the exception if it throws.
template <class Hook>
bool Call(Component& component, const char* name, Hook hook) {
    try {
        hook();
        return true;
    } catch (...) {
        LogCurrentException(std::string("in ") + name + " of " + component.Type().name + " at " +
                            component.Owner().Path());
        return false;
    }
}
}  // namespace

Component& ComponentAccess::Attach(Entity& entity, std::unique_ptr<Component> component, const ComponentType& type) {
    // Refers to the object itself, so it stays valid when the pointer moves into the list.
    Component& added = *component;
    added.owner = &entity;
    added.type = &type;
    entity.components.push_back(std::move(component));
    if (entity.active) Activate(added);
    return added;
}

void ComponentAccess::Activate(Component& component) {
    if (!component.created) {
        // Set first, so that another activation from within OnCreate doesn't call the hook again.
        component.created = true;
        if (!Call(component, "OnCreate", [&] { component.OnCreate(); })) component.enabled = false;
    }
    // OnCreate may have deactivated or destroyed the entity.
    if (component.enabled && component.owner->active && component.Alive()) SetActing(component, true);
}

void ComponentAccess::Deactivate(Component& component) {
    SetActing(component, false);
    component.routines.StopAll();
}

void ComponentAccess::SetActing(Component& component, bool acting) {
    if (component.acting == acting) return;
    // Set before the hooks run, so that a hook that switches the component again finds the new
    // state.
    component.acting = acting;
    WorldParts& parts = Parts(component.GetWorld());
    uint8_t hooks = component.type->hooks;
    if (acting) {
        // A component that is disabled before its OnStart leaves this list and is added again when
        // it next becomes acting.
        if (!component.started) parts.starting.Add(component);
        if (hooks & FixedStepHook) parts.fixedStep.Add(component);
        if (hooks & FrameHook) parts.frame.Add(component);
        if (hooks & LateFrameHook) parts.lateFrame.Add(component);
        Call(component, "OnEnable", [&] { component.OnEnable(); });
    } else {
        parts.starting.Remove(component);
        parts.fixedStep.Remove(component);
        parts.frame.Remove(component);
        parts.lateFrame.Remove(component);
        Call(component, "OnDisable", [&] { component.OnDisable(); });
    }
}

void ComponentAccess::Start(Component& component) {
    if (component.started) return;
    component.started = true;
    Call(component, "OnStart", [&] { component.OnStart(); });
}

void ComponentAccess::Destroy(Component& component) {
    if (!component.Alive()) return;
    const EndOfOwner nothingReachesIt;
    Entity& entity = *component.owner;
    Deactivate(component);
    // A component whose entity was never active had no OnCreate, so it gets no OnDestroy.
    if (component.created) Call(component, "OnDestroy", [&] { component.OnDestroy(); });
    component.EndLife();
    auto at = std::find_if(entity.components.begin(), entity.components.end(),
                           [&](auto& one) { return one.get() == &component; });
    if (at == entity.components.end()) return;
    // The object isn't deleted here, since one of its own methods may still be running.
    Parts(entity.GetWorld()).deadComponents.push_back(std::move(*at));
    entity.components.erase(at);
}

}  // namespace Detail
}  // namespace Engine
