#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/base/Curve.h"
#include "engine/world/Entity.h"

namespace Engine {

/// Values of an object and its descendants over time:
///     {"duration": 1, "tracks": [{"of": "Panel/Title", "field": "CanvasGroup.alpha", "curve": [[0, 0], [1, 1]]}],
///      "signals": [{"time": 0.5, "name": "Shown"}]}
/// A field is one that a component describes, a number or a part of one ("Image.color.a", "RectTransform.pivot.x"), or
/// one of the entity itself: "position.x", "rotation.z" (degrees), "scale.y", "scale" for all axes, "active".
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

    /// As given, or until the last point and signal.
    float Length() const;
    void Describe(Fields& fields);
};

/// Writes a clip's values into an object tree.
class ClipPlayer {
public:
    /// Looks the fields up; what isn't there is logged and left out.
    void Bind(const AnimationClip& clip, Entity& root);
    void Apply(float time) const;

private:
    struct Binding {
        Curve curve;
        Ref<Object> owner;
        std::function<void(float)> write;
    };
    /// Shared, since what is written may make someone bind another clip meanwhile.
    std::shared_ptr<const std::vector<Binding>> bindings;
};

}  // namespace Engine
