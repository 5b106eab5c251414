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

/// What content files and the world need to know of a component class.
struct ComponentType {
    std::string name;
    std::type_index cppType;
    uint8_t hooks;
    std::unique_ptr<Component> (*make)();

    /// The type registered under this name; null when there is none.
    static const ComponentType* Find(std::string_view name);
    static const ComponentType* Find(std::type_index type);
    static std::vector<const ComponentType*> All();
};

namespace Detail {
// A hook that T does not override is still Component's own. Overriding it in a private section makes it unreachable
// here, which also counts as overridden.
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
const ComponentType& AddComponentType(const std::type_info& type, uint8_t hooks, std::unique_ptr<Component> (*make)());
}  // namespace Detail

/// The type record of T, registered under its class name at first use.
template <class T>
const ComponentType& ComponentTypeOf() {
    // Not make_unique<T>: a unique_ptr for every component type takes long to compile.
    static const ComponentType& type =
        Detail::AddComponentType(typeid(T), Detail::HooksOf<T>(), [] { return std::unique_ptr<Component>(new T()); });
    return type;
}

/// Lets content files name the components, from the moment the library is loaded. In the class's .cpp file:
///     static const Engine::RegisterComponents<LapTimerView, LapTimerController> registered;
template <class... T>
struct RegisterComponents {
    RegisterComponents() { (ComponentTypeOf<T>(), ...); }
};

}  // namespace Engine
