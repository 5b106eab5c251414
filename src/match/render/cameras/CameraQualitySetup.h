#pragma once

#include <vector>

#include "engine/render/Camera.h"

namespace Stratolance::Match {

/// Sets the clip planes of the camera on its entity, and the scene's fog, according to the graphics level.
class CameraQualitySetup : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override { fields("configurations", configurations); }
    void OnCreate() override { SetupCamera(); }
    /// Applies the settings again when another scene becomes active.
    void OnFrame() override;

private:
    struct Configuration {
        float cameraNearClipPlane = 0.3f, cameraFarClipPlane = 1000, fogStartDistance = 0, fogEndDistance = 1000;
        void Describe(Engine::Fields& fields);
    };

    void SetupCamera();

    /// One for each graphics level, lowest first.
    std::vector<Configuration> configurations;
    const Engine::Scene* activeScene = nullptr;
};

/// Sets how the hangar camera on its entity clears the screen, depending on the QualityContext.
class HangarBaseCamera : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override { fields("flags", flags); }
    void OnCreate() override;

private:
    /// Clear modes for matches, the hangar, and the scene outside the hangar.
    std::vector<Engine::ClearMode> flags;
};

/// While enabled, makes the camera on its entity draw everything with a replacement shader.
class replace : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override { fields("replacement", replacement); }
    void OnEnable() override;
    void OnDisable() override;

private:
    /// Name of the shader. If empty, nothing is replaced.
    std::string replacement;
};

}  // namespace Stratolance::Match
