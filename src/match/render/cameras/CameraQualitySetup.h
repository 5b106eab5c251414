#pragma once

#include <vector>

#include "engine/render/Camera.h"

namespace Stratolance::Match {

/// How far the camera beside it sees, and where its scene drowns in fog, at each level of quality.
class CameraQualitySetup : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override { fields("configurations", configurations); }
    void OnCreate() override { SetupCamera(); }
    /// Again whenever another scene became the active one.
    void OnFrame() override;

private:
    struct Configuration {
        float cameraNearClipPlane = 0.3f, cameraFarClipPlane = 1000, fogStartDistance = 0, fogEndDistance = 1000;
        void Describe(Engine::Fields& fields);
    };

    void SetupCamera();

    /// One for each level of quality, the lowest first.
    std::vector<Configuration> configurations;
    const Engine::Scene* activeScene = nullptr;
};

/// What lies behind everything that the hangar's camera beside it draws: another thing in each context of quality.
class HangarBaseCamera : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override { fields("flags", flags); }
    void OnCreate() override;

private:
    /// For the match, the hangar and the open air before it.
    std::vector<Engine::ClearMode> flags;
};

/// Lets the camera beside it draw everything with another shader, as long as it is enabled.
class replace : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override { fields("replacement", replacement); }
    void OnEnable() override;
    void OnDisable() override;

private:
    /// Name of the shader; may be empty.
    std::string replacement;
};

}  // namespace Stratolance::Match
