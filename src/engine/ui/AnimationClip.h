#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/base/Curve.h"
#include "engine/world/Entity.h"

namespace Engine {

/// An animation: values of an object and its descendants over time. In content files, it looks like this:
///     {"duration": 1, "tracks": [{"of": "Panel/Title", "field": "CanvasGroup.alpha", "curve": [[0, 0], [1, 1]]}],
///      "signals": [{"time": 0.5, "name": "Shown"}]}
/// "of" is the path to a descendant; without it, the track animates the object itself. A field is a number that a
/// component describes, or a part of a vector or colour ("Image.color.a", "RectTransform.pivot.x"). Fields of the
/// entity itself are "position.x", "rotation.z" (in degrees), "scale.y", "scale" for all axes, and "active".
struct AnimationClip {
    struct Track {
        std::string of, field;
        Curve curve;
        void Describe(Fields& fields);
    };
    struct Signal {
        float time = 0;
        std::string name;
        void Describe(Fields& fields);
    };
    float duration = 0;
    std::vector<Track> tracks;
    std::vector<Signal> signals;

    /// Returns `duration` or, if that is 0, the time of the last curve point or signal.
    float Length() const;
    void Describe(Fields& fields);
};

/// Applies the values of a clip to an object and its descendants.
class ClipPlayer {
public:
    /// Looks up the clip's fields below `root`. Missing ones are logged and skipped.
    void Bind(const AnimationClip& clip, Entity& root);
    /// Sets all fields to their values at a time, in seconds.
    void Apply(float time) const;

private:
    struct Binding {
        Curve curve;
        Ref<Object> owner;
        std::function<void(float)> write;
    };
    /// Shared, because setting a value can cause another call of Bind while Apply is running.
    std::shared_ptr<const std::vector<Binding>> bindings;
};

}  // namespace Engine
