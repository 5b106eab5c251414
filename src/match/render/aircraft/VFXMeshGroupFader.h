#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/render/Renderer.h"

namespace Stratolance::Match {

/// Fades meshes in and out together: they share one copy of a material. Its object is only active while they are seen.
/// Runs on through pauses.
class VFXMeshGroupFader : public Engine::Component {
public:
    std::vector<Engine::Ref<Engine::Renderer>> targetRenderers;

    void SetActiveWithFade(bool in);
    /// At once, and the effect with them.
    void SetRenderersVisible(bool visible);

    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;

private:
    std::string propertyName = "_BaseColor";
    float fadeTime = 0.3f;
    std::shared_ptr<Engine::Material> targetMaterial, materialInstance;
    Engine::Color color;
    /// Seconds of the world's life. The end is before the start while it fades out.
    double startTime = 0, endTime = 0;
    bool shown = false, fading = false;
};

}  // namespace Stratolance::Match
