#pragma once

#include "match/hud/radar/RadarSystem.h"

namespace Stratolance::Match {

/// Developer tool that renders a map from above to make its picture, and previews it on a radar. Use it in a scene of
/// its own.
class MapConfigurationController final : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnFrame() override;

private:
    Engine::Ref<RadarSystem> radarSystem;
    Engine::Ref<Engine::Camera> mapRenderCamera, playerCamera;
    /// Centre of the map (x and z) and half of its side, in metres.
    Engine::Vector2 offset;
    float cameraSize = 8192;
};

}  // namespace Stratolance::Match
