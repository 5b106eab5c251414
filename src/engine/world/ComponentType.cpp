/*
 * Keeps one process-wide record for each registered component class and finds it by class name or
 * C++ type. AddComponentType fills the registry, for example while a library's static
 * RegisterComponents objects are constructed, and the Find functions and All read it. One mutex
 * guards the containers; the returned records are read without it.
 */
#include "engine/world/ComponentType.h"

#include <deque>
#include <mutex>
#include <unordered_map>

namespace Engine {
namespace {
// All worlds share the registry: types don't change once the libraries are loaded.
struct Registry {
    std::mutex lock;
    // A deque, because emplace_back leaves earlier records where they are: both maps and the
    // references in ComponentTypeOf point to them, and the keys of byName view their name strings.
    std::deque<ComponentType> types;
    std::unordered_map<std::string_view, const ComponentType*> byName;
    std::unordered_map<std::type_index, const ComponentType*> byType;
};
Registry& TheRegistry() {
    // Constructed on first use, so static objects in other source files can register types in
    // whatever order they are initialized.
    static Registry registry;
    return registry;
}
}  // namespace

namespace Detail {
const ComponentType& AddComponentType(const std::type_info& type, uint8_t hooks, std::unique_ptr<Component> (*make)()) {
    Registry& registry = TheRegistry();
    std::lock_guard guard(registry.lock);
    if (auto known = registry.byType.find(type); known != registry.byType.end()) return *known->second;
    const ComponentType& added = registry.types.emplace_back(ComponentType{TypeName(type), type, hooks, make});
    registry.byType[added.cppType] = &added;
    // If two classes share a name, emplace keeps the first one.
    registry.byName.emplace(added.name, &added);
    return added;
}
}  // namespace Detail

const ComponentType* ComponentType::Find(std::string_view name) {
    Registry& registry = TheRegistry();
    std::lock_guard guard(registry.lock);
    auto found = registry.byName.find(name);
    return found == registry.byName.end() ? nullptr : found->second;
}

const ComponentType* ComponentType::Find(std::type_index type) {
    Registry& registry = TheRegistry();
    std::lock_guard guard(registry.lock);
    auto found = registry.byType.find(type);
    return found == registry.byType.end() ? nullptr : found->second;
}

std::vector<const ComponentType*> ComponentType::All() {
    Registry& registry = TheRegistry();
    std::lock_guard guard(registry.lock);
    std::vector<const ComponentType*> all;
    for (auto& type : registry.types) all.push_back(&type);
    return all;
}

}  // namespace Engine
