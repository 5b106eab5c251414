#pragma once

#include "engine/world/Entity.h"

namespace Stratolance::Match {

/// Another component of the same entity, looked up on first use and then kept:
///     Companion<HealthComponent> health{this};
/// T may be an interface, and a forward declaration is enough for the field.
template <class T>
class Companion {
public:
    explicit Companion(const Engine::Component* self) : self(self) {}
    Companion(const Companion&) = delete;
    Companion& operator=(const Companion&) = delete;

    /// Null if the entity has no such component.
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
    mutable const Engine::Component* self;  // null once the component was looked up
    mutable T* found = nullptr;
};

}  // namespace Stratolance::Match
