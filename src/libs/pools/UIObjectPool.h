#pragma once

#include <functional>
#include <vector>

#include "engine/world/Entity.h"

namespace Stratolance::Utils {

/// The rows of a list in the UI: components of type T below a common parent. If more rows are needed, the template is
/// copied. Rows are hidden if they aren't needed, but never destroyed.
template <class T>
class UIObjectPool {
public:
    /// Uses the active rows that already exist below `parent`. `instantiated` is called once for every row, including
    /// these.
    UIObjectPool(Engine::Entity& original, Engine::Entity& parent, std::function<void(T&)> instantiated = {})
        : original(&original), parent(&parent), instantiated(std::move(instantiated)) {
        for (T* component : parent.template GetAllInChildren<T>()) Add(component);
    }

    const std::vector<Engine::Ref<T>>& GetComponents() const { return components; }
    void SetNumberOfActiveComponents(int count) {
        while (int(components.size()) < count) Add(original->Clone(parent.Get()).template Get<T>());
        for (int i = 0; i < int(components.size()); ++i) components[size_t(i)]->Owner().SetActive(i < count);
    }

private:
    void Add(T* component) {
        components.push_back(component);
        if (instantiated) instantiated(*component);
    }

    Engine::Ref<Engine::Entity> original, parent;
    std::function<void(T&)> instantiated;
    std::vector<Engine::Ref<T>> components;
};

}  // namespace Stratolance::Utils
