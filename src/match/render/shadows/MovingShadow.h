#pragma once

#include "engine/render/Frame.h"
#include "engine/render/Renderer.h"

namespace Stratolance::Match {

/// Draws the shadows of all moving objects: first their silhouettes as seen from the sun, into one texture, then the
/// shadows on the ground. A world has at most one, which lives as long as any MovingShadow.
class MovingShadowsFeature;

/// Makes a flying object cast a soft shadow on the land or sea below it.
class MovingShadow : public Engine::Component {
public:
    /// Mesh of the whole object.
    Engine::Ref<Engine::MeshRenderer> shape;

    void OnEnable() override;
    void OnDisable() override;

private:
    std::shared_ptr<MovingShadowsFeature> feature;
};

}  // namespace Stratolance::Match
