#pragma once

#include "match/render/clouds/CloudVolume.h"
#include "match/render/shadows/CommandBufferService.h"

namespace Stratolance::Match {

/// Draws the shadows of the CloudVolume on its entity into the ShadowProbe's map.
class CloudShadows : public Engine::Component {
public:
    /// Noise texture of the clouds' surface.
    std::shared_ptr<Engine::Texture> noise3D;

    void OnEnable() override;
    void OnDisable() override { registration = {}; }

private:
    void SetupShadowMaterial();
    void EnqueueCloudShadowDraw(Engine::CommandList& list) const;

    std::shared_ptr<Engine::Material> shadowMaterial;
    CommandBufferService::Registration registration;
};

}  // namespace Stratolance::Match
