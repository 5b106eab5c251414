#pragma once

#include "engine/ui/Tween.h"

/// Makes a tween from a getter and a setter. Only engine/ui includes this.
namespace Engine::Detail {

// Interpolation. t can be below 0 or above 1, because some eases overshoot.
inline float Between(float a, float b, float t) {
    return LerpUnclamped(a, b, t);
}
inline Vector2 Between(Vector2 a, Vector2 b, float t) {
    return a + (b - a) * t;
}
inline Vector3 Between(Vector3 a, Vector3 b, float t) {
    return a + (b - a) * t;
}
inline Quaternion Between(Quaternion a, Quaternion b, float t) {
    return Slerp(a, b, t);
}
inline Color Between(Color a, Color b, float t) {
    return Lerp(a, b, t);
}

/// `set` must not use any object other than the target, because the tween only checks that the target still exists.
template <class T, class Get, class Set>
Tween Change(Object& target, T to, float seconds, Get get, Set set) {
    auto from = std::make_shared<T>();
    return Tween(
        &target, seconds, [from, get = std::move(get)] { *from = get(); },
        [from, to, set = std::move(set)](float t) { set(Between(*from, to, t)); });
}

}  // namespace Engine::Detail
