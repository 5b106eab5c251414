#pragma once

#include <functional>
#include <utility>
#include <vector>

namespace Stratolance::Framework::Pool {

/// Functions that a pool calls for its elements. Only `create` is required.
template <class T>
struct PoolingStrategy {
    /// Creates an element that isn't visible yet.
    std::function<T()> create;
    std::function<void(T&)> onGet;
    std::function<void(T&)> onRelease;
    std::function<void(T&)> destroy;
};

/// Keeps unused elements for later use instead of destroying them. The pool owns only unused elements; return each one
/// exactly once with Release. Use it only on the main thread.
template <class T>
class ObjectPool {
public:
    /// Creates defaultCapacity elements now. Released elements are destroyed if maxSize unused ones are already in the
    /// pool.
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

    /// Returns the element that was released last, or creates one if the pool is empty.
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
    /// Destroys the unused elements.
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
