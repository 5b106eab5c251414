#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/render/Renderer.h"

namespace Stratolance::Match {

/// Fades a group of meshes in and out by changing a copy of their shared material. Its entity is active only while they
/// are visible. Isn't affected by pauses or time scale.
class VFXMeshGroupFader : public Engine::Component {
public:
    std::vector<Engine::Ref<Engine::Renderer>> targetRenderers;

    void SetActiveWithFade(bool in);
    const std::shared_ptr<Engine::Material>& TargetMaterial() const { return targetMaterial; }

    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;

private:
    std::string propertyName = "_BaseColor";
    float fadeTime = 0.3f;
    std::shared_ptr<Engine::Material> targetMaterial, materialInstance;
    Engine::Color color;
    /// World time in seconds. While the meshes fade out, endTime is before startTime.
    double startTime = 0, endTime = 0;
    bool shown = false, fading = false;
};

}  // namespace Stratolance::Match
