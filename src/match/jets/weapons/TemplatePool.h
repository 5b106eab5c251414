#pragma once

#include <string>

#include "engine/world/EntityLoader.h"
#include "libs/pools/ObjectPool.h"

namespace Stratolance::Match {

/// Inactive copies of a content template, created before they are needed. T is a component of the copies.
template <class T>
class TemplatePool {
public:
    TemplatePool() = default;
    /// Creates the copies below owner, so that none outlives its match. onCreate is called once for each copy.
    template <class OnCreate>
    TemplatePool(Engine::Entity& owner, const std::string& path, int size, OnCreate onCreate)
        : pool(Strategy(owner, path, std::move(onCreate)), size, size) {}

    /// Returns an inactive copy, so that it can be set up first.
    T& Get() { return *pool.Get(); }
    void Release(T& element) { pool.Release(&element); }
    void Clear() { pool.Clear(); }

private:
    using Element = Engine::Ref<T>;

    template <class OnCreate>
    static Framework::Pool::PoolingStrategy<Element> Strategy(Engine::Entity& owner, const std::string& path,
                                                              OnCreate onCreate) {
        return {.create =
                    [&owner, path, onCreate] {
                        Engine::Entity& copy = Engine::MakeFromTemplate(path, &owner);
                        copy.SetActive(false);
                        Element element = copy.Get<T>();
                        if (!element) throw std::runtime_error(path + " is no template for this pool");
                        onCreate(*element);
                        return element;
                    },
                .onGet = {},
                // Copies that are in use may have been destroyed with their scene.
                .onRelease =
                    [](Element& element) {
                        if (element) EntityOf(*element).SetActive(false);
                    },
                .destroy =
                    [](Element& element) {
                        if (element) EntityOf(*element).Destroy();
                    }};
    }
    static Engine::Entity& EntityOf(T& element) { return dynamic_cast<Engine::Component&>(element).Owner(); }

    Framework::Pool::ObjectPool<Element> pool{{}, 0, 0};
};

}  // namespace Stratolance::Match
