#pragma once

#include <array>

#include "engine/render/Frame.h"

namespace Stratolance::Match {

/// Draws the transparent objects of some layers that are nearer than a distance, or those beyond it.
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

/// Splits the transparent objects of some layers at a distance from the camera, so that something can be drawn between
/// both parts: clouds hide those behind them and not those before them. Cameras leave these layers out of what they
/// draw by themselves.
class RenderTransparentsFeature : public Engine::Feature {
public:
    struct Settings {
        Engine::FramePoint nearPassEvent = Engine::FramePoint::BeforeTransparent;
        Engine::FramePoint farPassEvent = Engine::FramePoint::AfterTransparent;
        uint32_t layerMask = 0;
        /// Where they are split.
        float nearPlaneEnd = 0;
    };

    explicit RenderTransparentsFeature(const Settings& settings);

    void AddPasses(Engine::CameraFrame& frame) override;

private:
    float nearPlaneEnd;
    RenderTransparentsPass nearPass, farPass;
};

}  // namespace Stratolance::Match
