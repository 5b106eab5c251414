#pragma once

#include "engine/world/Entity.h"

namespace Engine {

/// Lets an entity make sounds: events that are posted on its id are heard from the entity's position. Add it with
/// entity.GetOrAdd<SoundObject>(). When it is destroyed, its looping sounds fade out and the others play to their end.
class SoundObject : public Component {
public:
    /// Returns the id for Audio::Post. It is unique, never 0, and works even while the entity is inactive.
    uint64_t Id();
    /// If true, the sounds don't come from a position: they are equally loud everywhere, like those of the UI.
    bool Everywhere() const { return everywhere; }
    void SetEverywhere(bool value) { everywhere = value; }

    void Describe(Fields& fields) override { fields("everywhere", everywhere); }

private:
    bool everywhere = false;
    uint64_t id = 0;
};

/// The point from which the player hears the world, usually on the main camera. Without one, all sounds are heard as if
/// they were close.
class AudioListener : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;
};

}  // namespace Engine
