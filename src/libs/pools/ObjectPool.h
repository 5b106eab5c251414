#pragma once

#include <functional>
#include <utility>
#include <vector>

namespace Stratolance::Framework::Pool {

/// How a pool treats its elements. Only create is needed.
template <class T>
struct PoolingStrategy {
    /// Makes a hidden element.
    std::function<T()> create;
    std::function<void(T&)> onGet;
    std::function<void(T&)> onRelease;
    std::function<void(T&)> destroy;
};

/// Keeps elements that are often needed and given back. It owns the idle ones; who got one gives it back once. Main
/// thread only.
template <class T>
class ObjectPool {
public:
    /// Begins with so many elements, of which it keeps at most maxSize once they have been used.
    ObjectPool(PoolingStrategy<T> strategy, int defaultCapacity, int maxSize)
        : strategy(std::move(strategy)), maxSize(size_t(maxSize)) {
        for (int i = 0; i < defaultCapacity; ++i) idle.push_back(this->strategy.create());
    }
    ObjectPool(ObjectPool&& other) noexcept = default;
    ObjectPool& operator=(ObjectPool&& other) noexcept {
        std::swap(strategy, other.strategy);
        std::swap(idle, other.idle);
        std::swap(maxSize, other.maxSize);
        return *this;
    }
    ~ObjectPool() { Clear(); }

    /// The one that became idle last, or a new one.
    T Get() {
        T element = idle.empty() ? strategy.create() : std::move(idle.back());
        if (!idle.empty()) idle.pop_back();
        Run(strategy.onGet, element);
        return element;
    }
    void Release(T element) {
        if (idle.size() < maxSize) {
            Run(strategy.onRelease, element);
            idle.push_back(std::move(element));
        } else {
            Run(strategy.destroy, element);
        }
    }
    /// Destroys the idle elements.
    void Clear() {
        for (T& element : std::exchange(idle, {})) Run(strategy.destroy, element);
    }

private:
    static void Run(const std::function<void(T&)>& action, T& element) {
        if (action) action(element);
    }

    PoolingStrategy<T> strategy;
    std::vector<T> idle;
    size_t maxSize;
};

}  // namespace Stratolance::Framework::Pool
