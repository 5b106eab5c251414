#pragma once

#include <memory>

#include "engine/render/Lighting.h"
#include "match/render/shadows/CommandBufferService.h"

namespace Stratolance::Match {

/// Shadow map of all motionless objects inside a box, the unit cube of its entity. It is drawn from the sun once, and
/// again when something registers or unregisters for StaticShadows. Call UpdateShadowProbe after adding other objects.
/// A scene can have one probe.
class ShadowProbe : public Engine::Component {
public:
    /// Tag of the command list that draws the shadows. Register with CommandBufferService to add shadows of things that
    /// aren't scene objects, such as terrain.
    static constexpr const char* StaticShadows = "static-shadows";

    /// A rotated box. scale contains half its size along each of its axes.
    struct Transformation {
        Engine::Vector3 position;
        Engine::Quaternion rotation;
        Engine::Vector3 scale;
    };
    /// Returns the box whose forward axis is the direction and which encloses a unit cube transformed by the matrix.
    static Transformation GetBestFitDirectionAlignedBox(const Engine::Matrix4& box, Engine::Vector3 direction);

    /// If null, there are no shadows.
    Engine::Ref<Engine::Light> sun;
    /// Only objects in these layers cast shadows.
    uint32_t cullingMask = ~0u;
    /// If false, only UpdateShadowProbe redraws the map.
    bool automaticUpdate = true;

    // The map's side is 2 to the power of resolution, in pixels. Changes take effect with the next update.
    int Resolution() const { return resolution; }
    void SetResolution(int value) { resolution = Engine::Clamp(value, 3, 12); }
    /// Sets how far surfaces are moved along the light and along their normal, in metres, to keep them from shading
    /// themselves. Takes effect with the next update.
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
