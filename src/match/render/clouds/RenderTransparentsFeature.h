#pragma once

#include <array>

#include "engine/render/Frame.h"

namespace Stratolance::Match {

/// Draws the transparent objects of some layers, either the near or the far ones.
class RenderTransparentsPass : public Engine::Pass {
public:
    RenderTransparentsPass(Engine::FramePoint point, bool isNear, uint32_t layerMask)
        : Pass(point), isNear(isNear), layerMask(layerMask) {}

    float nearPlaneEnd = 0;

    void Execute(Engine::CameraFrame& frame) override;

private:
    bool isNear;
    uint32_t layerMask;
};

/// Draws the transparent objects of some layers in two passes, split at a distance from the camera, so that something
/// else, such as clouds, can be drawn in between. The layers must be excluded from the cameras' own layer masks.
class RenderTransparentsFeature : public Engine::Feature {
public:
    struct Settings {
        Engine::FramePoint nearPassEvent = Engine::FramePoint::BeforeTransparent;
        Engine::FramePoint farPassEvent = Engine::FramePoint::AfterTransparent;
        uint32_t layerMask = 0;
        /// Distance from the camera at which the passes are split, in metres.
        float nearPlaneEnd = 0;
    };

    explicit RenderTransparentsFeature(const Settings& settings);

    void AddPasses(Engine::CameraFrame& frame) override;

private:
    float nearPlaneEnd;
    RenderTransparentsPass nearPass, farPass;
};

}  // namespace Stratolance::Match
