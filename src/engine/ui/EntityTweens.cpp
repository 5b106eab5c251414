/*
 * Builds the tweens that move, scale, rotate and punch entities. The plain ones hand a target
 * value, a getter and a setter to Change. Turn and the punches make a Tween themselves, from one
 * function that records the starting value and another that computes the state at time t from it.
 * The functions hold the entity by reference, so it must exist whenever they run; it is also
 * passed on as the tween's target.
 */
#include "engine/ui/Change.h"

namespace Engine {

using Detail::Change;

Tween Animate(Object& target, std::function<float()> get, std::function<void(float)> set, float to, float seconds) {
    return Change(target, to, seconds, std::move(get), std::move(set));
}

Tween CallLater(Object& target, float seconds, std::function<void()> action) {
    // The tween has no length and changes nothing: its delay is the waiting time, and the action
    // runs on completion.
    return Tween(&target, 0, {}, {}).SetDelay(seconds).OnComplete(std::move(action));
}

// Places

Tween Move(Entity& entity, Vector3 position, float seconds) {
    return Change(
        entity, position, seconds, [&entity] { return entity.Position(); },
        [&entity](Vector3 value) { entity.SetPosition(value); });
}

Tween MoveY(Entity& entity, float y, float seconds) {
    return Change(
        entity, y, seconds, [&entity] { return entity.Position().y; },
        [&entity](float value) {
            // Reads the position again in each step and replaces only y, so changes to x and z
            // made meanwhile are kept.
            Vector3 position = entity.Position();
            entity.SetPosition({position.x, value, position.z});
        });
}

Tween MoveLocal(Entity& entity, Vector3 position, float seconds) {
    return Change(
        entity, position, seconds, [&entity] { return entity.LocalPosition(); },
        [&entity](Vector3 value) { entity.SetLocalPosition(value); });
}

Tween MoveLocalX(Entity& entity, float x, float seconds) {
    return Change(
        entity, x, seconds, [&entity] { return entity.LocalPosition().x; },
        [&entity](float value) {
            // Replacing only x lets this run together with MoveLocalY on the same entity.
            Vector3 position = entity.LocalPosition();
            entity.SetLocalPosition({value, position.y, position.z});
        });
}

Tween MoveLocalY(Entity& entity, float y, float seconds) {
    return Change(
        entity, y, seconds, [&entity] { return entity.LocalPosition().y; },
        [&entity](float value) {
            Vector3 position = entity.LocalPosition();
            entity.SetLocalPosition({position.x, value, position.z});
        });
}

Tween Scale(Entity& entity, Vector3 scale, float seconds) {
    return Change(
        entity, scale, seconds, [&entity] { return entity.LocalScale(); },
        [&entity](Vector3 value) { entity.SetLocalScale(value); });
}
Tween Scale(Entity& entity, float scale, float seconds) {
    return Scale(entity, Vector3{scale, scale, scale}, seconds);
}

Tween Rotate(Entity& entity, Vector3 degrees, float seconds) {
    return Change(
        entity, Quaternion::Euler(degrees), seconds, [&entity] { return entity.Rotation(); },
        [&entity](Quaternion value) { entity.SetRotation(value); });
}
Tween RotateLocal(Entity& entity, Vector3 degrees, float seconds) {
    return Change(
        entity, Quaternion::Euler(degrees), seconds, [&entity] { return entity.LocalRotation(); },
        [&entity](Quaternion value) { entity.SetLocalRotation(value); });
}

Tween Turn(Entity& entity, Vector3 degrees, float seconds) {
    // Both functions share the starting rotation through this pointer. The first must run before
    // the second, which reads it.
    auto start = std::make_shared<Quaternion>();
    // Scales the angles instead of blending two orientations, so that whole turns count: with 720
    // degrees, t = 0.25 is half a turn.
    return Tween(
        &entity, seconds, [start, &entity] { *start = entity.LocalRotation(); },
        [start, &entity, degrees](float t) { entity.SetLocalRotation(*start * Quaternion::Euler(degrees * t)); });
}

// Punches

namespace {
/// Returns the distance from the starting point, as a fraction of the punch. It swings out, back beyond the starting
/// point and out again, less each time.
float PunchAt(float t, int swings, float elasticity) {
    if (t >= 1) return 0;
    // With 4 swings and elasticity 0.5, the turning points 0 to 4 are 0, 1, -0.375, 0.5 and 0. The
    // first and last are 0, so the punch starts and ends at rest.
    auto turningPoint = [&](int number) {
        if (number <= 0 || number >= swings) return 0.0f;
        float left = 1 - float(number - 1) / float(swings);
        return number % 2 != 0 ? left : -left * elasticity;
    };
    // The whole part selects the swing and the rest is the progress within it. For t = 0.375 and 4
    // swings, place is 1.5: halfway in time from point 1 to point 2, which OutQuad turns into 0.75
    // of the way.
    float place = t * float(swings);
    int number = int(place);
    return LerpUnclamped(turningPoint(number), turningPoint(number + 1),
                         Evaluate(Ease::OutQuad, place - float(number)));
}

template <class Get, class Set>
Tween Punch(Entity& entity, float seconds, int vibrato, float elasticity, Get get, Set set) {
    auto start = std::make_shared<decltype(get())>();
    // Vibrato counts swings per second: 10 for 0.5 seconds gives 5. There are at least two,
    // because with one swing both turning points would be 0 and nothing would move.
    int swings = std::max(2, int(std::round(float(vibrato) * seconds)));
    // Linear, because PunchAt already eases each swing; another ease would distort their timing.
    return Tween(
               &entity, seconds, [start, get] { *start = get(); },
               [=](float t) { set(*start, PunchAt(t, swings, Clamp01(elasticity))); })
        .SetEase(Ease::Linear);
}
}  // namespace

Tween PunchPosition(Entity& entity, Vector3 punch, float seconds, int vibrato, float elasticity) {
    return Punch(
        entity, seconds, vibrato, elasticity, [&entity] { return entity.LocalPosition(); },
        [&entity, punch](Vector3 start, float share) { entity.SetLocalPosition(start + punch * share); });
}
Tween PunchScale(Entity& entity, Vector3 punch, float seconds, int vibrato, float elasticity) {
    // The punch is added to the scale, not multiplied: a scale of 2 with a punch of 0.5 peaks at
    // 2.5.
    return Punch(
        entity, seconds, vibrato, elasticity, [&entity] { return entity.LocalScale(); },
        [&entity, punch](Vector3 start, float share) { entity.SetLocalScale(start + punch * share); });
}

}  // namespace Engine
