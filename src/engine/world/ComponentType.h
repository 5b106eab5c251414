#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeindex>
#include <vector>

#include "engine/base/TypeName.h"
#include "engine/world/Component.h"

namespace Engine {

/// Describes a class of components, so that content files can create them by name.
struct ComponentType {
    std::string name;
    std::type_index cppType;
    /// Bits of Detail::Hook: the per-frame hooks that the class overrides.
    uint8_t hooks;
    std::unique_ptr<Component> (*make)();

    /// Returns the component type with this class name; null if none is registered.
    static const ComponentType* Find(std::string_view name);
    static const ComponentType* Find(std::type_index type);
    static std::vector<const ComponentType*> All();
};

namespace Detail {
// If T doesn't override a hook, &T::OnFrame still has the type of Component's own member. If T overrides it as a
// private function, the expression is invalid here, which also fails the requirement.
template <class T>
constexpr uint8_t HooksOf() {
    uint8_t hooks = 0;
    if constexpr (!requires { requires std::is_same_v<decltype(&T::OnFixedStep), void (Component::*)()>; })
        hooks |= FixedStepHook;
    if constexpr (!requires { requires std::is_same_v<decltype(&T::OnFrame), void (Component::*)()>; })
        hooks |= FrameHook;
    if constexpr (!requires { requires std::is_same_v<decltype(&T::OnLateFrame), void (Component::*)()>; })
        hooks |= LateFrameHook;
    return hooks;
}
/// Registers a component type. Returns the existing record if it is already registered.
const ComponentType& AddComponentType(const std::type_info& type, uint8_t hooks, std::unique_ptr<Component> (*make)());
}  // namespace Detail

/// Returns the record of component type T. The first call registers it under its class name.
template <class T>
const ComponentType& ComponentTypeOf() {
    // Don't use make_unique<T> here: a separate unique_ptr type for every component would slow down compilation.
    static const ComponentType& type =
        Detail::AddComponentType(typeid(T), Detail::HooksOf<T>(), [] { return std::unique_ptr<Component>(new T()); });
    return type;
}

/// Registers components, so that content files can name them as soon as the library is loaded. Write in the class's
/// .cpp file:
///     static const Engine::RegisterComponents<LapTimerView, LapTimerController> registered;
template <class... T>
struct RegisterComponents {
    RegisterComponents() { (ComponentTypeOf<T>(), ...); }
};

}  // namespace Engine
