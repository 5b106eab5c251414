#pragma once

#include <memory>

#include "engine/render/Lighting.h"
#include "match/render/shadows/CommandBufferService.h"

namespace Stratolance::Match {

/// The sun's shadows of all that stands still inside a box: its entity's unit cube. They are drawn once, from the sun,
/// and again when something that throws them comes or goes. One probe a scene.
class ShadowProbe : public Engine::Component {
public:
    /// Whoever throws shadows that are no objects of the scene adds its drawing under this tag.
    static constexpr const char* StaticShadows = "static-shadows";

    /// A box that looks along its forward direction; scale holds half its sides.
    struct Transformation {
        Engine::Vector3 position;
        Engine::Quaternion rotation;
        Engine::Vector3 scale;
    };
    /// The box around a unit cube, placed by a matrix, that lies along a direction.
    static Transformation GetBestFitDirectionAlignedBox(const Engine::Matrix4& box, Engine::Vector3 direction);

    /// Without a sun there are no shadows.
    Engine::Ref<Engine::Light> sun;
    /// The layers whose objects throw shadows.
    uint32_t cullingMask = ~0u;
    /// Otherwise only UpdateShadowProbe draws.
    bool automaticUpdate = true;

    // These take effect with the next drawing. The resolution is the binary logarithm of the picture's side.
    int Resolution() const { return resolution; }
    void SetResolution(int value) { resolution = Engine::Clamp(value, 3, 12); }
    /// How far surfaces are moved from the light and against their normal, in metres, so that they don't shade
    /// themselves.
    void SetBias(float along, float normal) { bias = along, normalBias = normal; }

    void UpdateShadowProbe();
    const std::shared_ptr<Engine::Texture>& ShadowMap() const { return shadowMap; }

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void PrepareShadowBuffer(Engine::CommandList& list);
    void CollectPassOneShot(Engine::CommandList& list) const;
    void RenderShadowBuffer(const Engine::CommandList& list);

    float bias = -0.08f, normalBias = -0.16f;
    int resolution = 10;
    bool explicitUpdate = false;
    std::shared_ptr<Engine::Texture> shadowMap;
    Engine::Matrix4 shadowCameraView, shadowCameraProjection;
    CommandBufferService::Registration registration;
};

}  // namespace Stratolance::Match
