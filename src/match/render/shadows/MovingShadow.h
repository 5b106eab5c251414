#pragma once

#include "engine/render/Frame.h"
#include "engine/render/Renderer.h"

namespace Stratolance::Match {

/// Draws the shadows of all that moves: first their shapes as the sun sees them, into one picture, then those where
/// they fall. One for a world, as long as anything throws them.
class MovingShadowsFeature;

/// Lets an object in the air throw a soft shadow on the land or the sea below it.
class MovingShadow : public Engine::Component {
public:
    /// The whole object as one mesh.
    Engine::Ref<Engine::MeshRenderer> shape;

    void OnEnable() override;
    void OnDisable() override;

private:
    std::shared_ptr<MovingShadowsFeature> feature;
};

}  // namespace Stratolance::Match
