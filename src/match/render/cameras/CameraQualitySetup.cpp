/*
 * Three independent components that each change the camera on their own entity: one sets clip
 * planes and fog from the graphics level, one the clear mode from the quality context, and one a
 * replacement shader. The first works at creation and again whenever OnFrame sees a different
 * active scene.
 */
#include "match/render/cameras/CameraQualitySetup.h"

#include "core/preferences/Settings.h"
#include "core/quality/QualitySystem.h"
#include "engine/render/Lighting.h"
#include "engine/world/World.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<CameraQualitySetup, HangarBaseCamera, replace> registered;

void CameraQualitySetup::Configuration::Describe(Engine::Fields& fields) {
    fields("cameraNearClipPlane", cameraNearClipPlane)("cameraFarClipPlane", cameraFarClipPlane);
    fields("fogStartDistance", fogStartDistance)("fogEndDistance", fogEndDistance);
}

void CameraQualitySetup::SetupCamera() {
    // Stored before the early return, so that a missing camera doesn't cause a new attempt in
    // every frame.
    activeScene = &GetWorld().GetScenes().Active();
    Engine::Camera* camera = Get<Engine::Camera>();
    if (!camera || configurations.empty()) return;
    // A level beyond the list uses the last configuration: with three entries, level 5 gives index
    // 2. The list must not be empty here, or the upper limit would be -1.
    const int level = Engine::Clamp(Settings::GraphicsLevel.Get(), 0, int(configurations.size()) - 1);
    const Configuration& wanted = configurations[size_t(level)];
    camera->nearPlane = wanted.cameraNearClipPlane;
    camera->farPlane = wanted.cameraFarClipPlane;
    Engine::Environment& light = Engine::Environment::Current();
    light.fogStart = wanted.fogStartDistance;
    light.fogEnd = wanted.fogEndDistance;
}

void CameraQualitySetup::OnFrame() {
    if (activeScene != &GetWorld().GetScenes().Active()) SetupCamera();
}

void HangarBaseCamera::OnCreate() {
    // Three consecutive contexts share a flag: 0 to 2 use the first, 3 to 5 the second.
    const size_t context = size_t(QualitySystem::GetContext()) / 3;
    Engine::Camera* camera = Get<Engine::Camera>();
    if (camera && context < flags.size()) camera->clearMode = flags[context];
}

void replace::OnEnable() {
    if (!replacement.empty()) Get<Engine::Camera>()->SetReplacement(Engine::Shader::Find(replacement));
}

void replace::OnDisable() {
    Get<Engine::Camera>()->SetReplacement(nullptr);
}

}  // namespace Stratolance::Match
