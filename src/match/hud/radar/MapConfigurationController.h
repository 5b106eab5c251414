#pragma once

#include "match/hud/radar/RadarSystem.h"

namespace Stratolance::Match {

/// For making the pictures of maps, in a scene of its own: looks at a map from high above, and shows it on a radar.
class MapConfigurationController final : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnFrame() override;

private:
    Engine::Ref<RadarSystem> radarSystem;
    Engine::Ref<Engine::Camera> mapRenderCamera, playerCamera;
    /// The middle of the map, x and z, and half of its side; metres.
    Engine::Vector2 offset;
    float cameraSize = 8192;
};

}  // namespace Stratolance::Match
