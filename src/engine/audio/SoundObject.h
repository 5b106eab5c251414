#pragma once

#include "engine/world/Entity.h"

namespace Engine {

/// Lets an entity make sounds: events posted on its id are heard from where it stands. Add one with
/// entity.GetOrAdd<SoundObject>(). Destroy it and its endless sounds end; the others fade in their own time.
class SoundObject : public Component {
public:
    /// Never 0 and never given twice; also while the entity is inactive.
    uint64_t Id();
    /// Not in space: its sounds are as loud wherever the listener is, like those of the interface.
    bool Everywhere() const { return everywhere; }
    void SetEverywhere(bool value) { everywhere = value; }

    void Describe(Fields& fields) override { fields("everywhere", everywhere); }

private:
    bool everywhere = false;
    uint64_t id = 0;
};

/// The player's ears, on the main camera. Without one, every sound is heard as if it were near.
class AudioListener : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;
};

}  // namespace Engine
