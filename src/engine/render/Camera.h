#pragma once

#include <memory>
#include <optional>

#include "engine/render/Material.h"
#include "engine/world/Entity.h"

namespace Engine {

enum class CameraKind : uint8_t { Game, Preview, Reflection };
/// What lies behind everything that a camera draws. The last two keep what cameras before it drew.
enum class ClearMode : uint8_t { Backdrop, Color, Depth, Nothing };

/// Six planes that face inwards.
struct Frustum {
    Plane planes[6];

    static Frustum Of(const Matrix4& viewProjection);
    bool Touches(Vector3 center, float radius) const;
};

/// Shows the world from its entity, looking forward: on the display, or in a texture. Also computes without a display.
class Camera final : public Component {
public:
    CameraKind kind = CameraKind::Game;
    float nearPlane = 0.3f, farPlane = 1000;
    /// Vertical, in degrees.
    float fieldOfView = 60;
    /// Half the height of a view without perspective; 0 means with perspective.
    float orthographicSize = 0;
    /// One bit for each layer that it sees.
    uint32_t layerMask = ~0u;
    ClearMode clearMode = ClearMode::Backdrop;
    Color background{0.1f, 0.1f, 0.12f, 1};
    /// Pixels drawn per pixel shown, along each side, besides the quality level's share.
    float renderScale = 1;
    /// Bloom, tone mapping and smoothing.
    bool postEffects = true;
    /// Instead of the display.
    std::shared_ptr<Texture> target;
    /// Lower ones draw first.
    int order = 0;

    /// Another camera's view on top of this one's, with a depth of its own. That one has drawsAlone off.
    Ref<Camera> overlay;
    bool drawsAlone = true;

    /// Draws everything with another shader, and the objects' own values. Each object takes the pass that is named like
    /// its shader's type, or the first one when the passes have no names. Null ends it.
    void SetReplacement(std::shared_ptr<const Shader> shader) { replacement = std::move(shader); }
    const std::shared_ptr<const Shader>& Replacement() const { return replacement; }

    /// The first that draws on the display; null when there is none.
    static Camera* Main();

    /// World to camera: x right, y up, z forward.
    Matrix4 View() const;
    Matrix4 Projection() const;
    Matrix4 ViewProjection() const { return Projection() * View(); }
    /// Nothing brings back the one that the entity, the fields above and the display give.
    void SetView(std::optional<Matrix4> value) { view = value; }
    Frustum GetFrustum() const { return Frustum::Of(ViewProjection()); }

    int Width() const;
    int Height() const;
    float Aspect() const { return float(Width()) / float(Height()); }

    /// Pixels from the lower left corner, and the distance forward, which is negative behind the camera.
    Vector3 WorldToScreen(Vector3 point) const;
    /// The same in shares of the view, 0 to 1.
    Vector3 WorldToViewport(Vector3 point) const;
    /// The point whose WorldToScreen this is.
    Vector3 ScreenToWorld(Vector3 point) const;

    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;

private:
    std::optional<Matrix4> view;
    std::shared_ptr<const Shader> replacement;
};

}  // namespace Engine
