#pragma once

#include "match/render/clouds/CloudVolume.h"
#include "match/render/shadows/CommandBufferService.h"

namespace Stratolance::Match {

/// Lets the clouds beside it throw shadows into the ShadowProbe's picture.
class CloudShadows : public Engine::Component {
public:
    /// Of the clouds' surface.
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
