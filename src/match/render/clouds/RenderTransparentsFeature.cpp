/*
 * Draws the transparent objects of chosen layers in a near and a far pass that meet at one
 * distance from the camera. The feature hands the current split to both passes and queues them;
 * each then builds a frustum for its own side and draws what it touches.
 */
#include "match/render/clouds/RenderTransparentsFeature.h"

#include <algorithm>

#include "engine/base/Log.h"

namespace Stratolance::Match {

void RenderTransparentsPass::Execute(Engine::CameraFrame& frame) {
    Engine::Camera& camera = frame.GetCamera();
    // With the split at or beyond the far plane, nothing is left for the far pass.
    if (nearPlaneEnd >= camera.farPlane && !isNear) return;
    const Engine::Matrix4 whole = camera.Projection();
    float& plane = isNear ? camera.farPlane : camera.nearPlane;
    // The plane is moved only while the projection is computed and is put back before any return,
    // so the camera itself stays unchanged.
    const float before = std::exchange(plane, nearPlaneEnd);
    const Engine::Matrix4 part = camera.Projection();
    plane = before;
    // A custom projection matrix ignores the planes, so the scene can't be split.
    if (before != nearPlaneEnd && std::equal(std::begin(part.m), std::end(part.m), std::begin(whole.m))) {
        Engine::Log(Engine::LogLevel::Error, "Failed to acquire camera culling parameters");
        return;
    }
    frame.DrawObjects(Engine::Frustum::Of(part * camera.View()),
                      {Engine::Material::LastSolidQueue + 1, Engine::Material::LastQueue, layerMask, {}});
}

RenderTransparentsFeature::RenderTransparentsFeature(const Settings& settings)
    : nearPlaneEnd(settings.nearPlaneEnd),
      nearPass(settings.nearPassEvent, true, settings.layerMask),
      farPass(settings.farPassEvent, false, settings.layerMask) {}

void RenderTransparentsFeature::AddPasses(Engine::CameraFrame& frame) {
    const Engine::Camera& camera = frame.GetCamera();
    if (nearPlaneEnd < camera.nearPlane || nearPlaneEnd > camera.farPlane) return;
    for (RenderTransparentsPass* pass : {&nearPass, &farPass}) {
        pass->nearPlaneEnd = nearPlaneEnd;
        frame.Enqueue(*pass);
    }
}

}  // namespace Stratolance::Match
