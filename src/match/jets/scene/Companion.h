#pragma once

#include "engine/world/Entity.h"

namespace Stratolance::Match {

/// Another component of the same object, looked up when it is first asked for and then kept:
///     Companion<HealthComponent> health{this};
/// T may be an interface, and only declared where the field stands.
template <class T>
class Companion {
public:
    explicit Companion(const Engine::Component* self) : self(self) {}
    Companion(const Companion&) = delete;
    Companion& operator=(const Companion&) = delete;

    /// Null when the object has no such component.
    T* Get() const {
        if (self) {
            found = self->Get<T>();
            self = nullptr;
        }
        return found;
    }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    explicit operator bool() const { return Get() != nullptr; }

private:
    mutable const Engine::Component* self;  // until it has searched
    mutable T* found = nullptr;
};

}  // namespace Stratolance::Match
