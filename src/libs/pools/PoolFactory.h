#pragma once

#include "engine/world/Entity.h"
#include "libs/pools/ObjectPool.h"

namespace Stratolance::Framework::Pool {

/// A component that its pool shows and hides by enabling its canvas, instead of activating its entity.
class IPooledUiCanvas {
public:
    virtual ~IPooledUiCanvas() = default;
    virtual Engine::Component& Canvas() const = 0;
};

/// Creates pools whose elements are copies of a template. Each pool starts with maxSize hidden copies. They are
/// children of `parent` unless that is null.
class PoolFactory {
public:
    /// T is Engine::Entity or a component. For a component, its whole entity is copied.
    template <class T>
    static ObjectPool<Engine::Ref<T>> TemplatePool(T& original, int maxSize, Engine::Entity* parent = nullptr) {
        return Make(original, maxSize, parent, [](T& element, bool shown) { EntityOf(element).SetActive(shown); });
    }
    /// T must be a component that implements IPooledUiCanvas.
    template <class T>
    static ObjectPool<Engine::Ref<T>> UiCanvasTemplatePool(T& original, int maxSize, Engine::Entity* parent = nullptr) {
        return Make(original, maxSize, parent, [](T& element, bool shown) { element.Canvas().SetEnabled(shown); });
    }

private:
    static Engine::Entity& EntityOf(Engine::Entity& entity) { return entity; }
    static Engine::Entity& EntityOf(Engine::Component& component) { return component.Owner(); }
    /// Clones the entity and gives the copy a unique name.
    static Engine::Entity& Copy(const Engine::Entity& original, Engine::Entity* parent);

    template <class T, class Show>
    static ObjectPool<Engine::Ref<T>> Make(T& original, int maxSize, Engine::Entity* parent, Show show) {
        using Element = Engine::Ref<T>;
        PoolingStrategy<Element> strategy;
        strategy.create = [original = Element(&original), parent = Engine::Ref<Engine::Entity>(parent), show] {
            Engine::Entity& copy = Copy(EntityOf(*original), parent.Get());
            Element element;
            if constexpr (std::is_same_v<T, Engine::Entity>) {
                element = &copy;
            } else {
                element = copy.Get<T>();
            }
            show(*element, false);
            return element;
        };
        strategy.onGet = [show](Element& element) { show(*element, true); };
        // An element that is in use may have been destroyed with its scene.
        strategy.onRelease = [show](Element& element) {
            if (element) show(*element, false);
        };
        strategy.destroy = [](Element& element) {
            if (element) EntityOf(*element).Destroy();
        };
        return {std::move(strategy), maxSize, maxSize};
    }
};

}  // namespace Stratolance::Framework::Pool
