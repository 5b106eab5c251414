#pragma once

#include <memory>

#include "engine/render/Material.h"
#include "engine/world/Entity.h"

namespace Engine {

enum class CameraKind : uint8_t { Game, Preview, Reflection };
/// What a camera's image starts with. Depth and Nothing keep what earlier cameras drew.
enum class ClearMode : uint8_t { Backdrop, Color, Depth, Nothing };

/// The visible volume of a camera, as six planes that face inwards.
struct Frustum {
    Plane planes[6];

    static Frustum Of(const Matrix4& viewProjection);
    /// Returns true if any part of the sphere may be inside.
    bool Touches(Vector3 center, float radius) const;
};

/// Draws the scene as seen from its entity, looking forward, on the display or into a texture. Its matrices also work
/// in a headless world.
class Camera final : public Component {
public:
    CameraKind kind = CameraKind::Game;
    float nearPlane = 0.3f, farPlane = 1000;
    /// Vertical angle, in degrees.
    float fieldOfView = 60;
    /// Half the height of the visible area in an orthographic view; 0 for a perspective view.
    float orthographicSize = 0;
    /// Layers that the camera draws, one bit each.
    uint32_t layerMask = ~0u;
    ClearMode clearMode = ClearMode::Backdrop;
    Color background{0.1f, 0.1f, 0.12f, 1};
    /// Size of the rendered image relative to its target, along each side. On the display it is multiplied by Quality's
    /// render scale.
    float renderScale = 1;
    /// Enables bloom, tone mapping and anti-aliasing.
    bool postEffects = true;
    /// Texture to draw into; null for the display.
    std::shared_ptr<Texture> target;
    /// Cameras with a lower order draw first.
    int order = 0;

    /// Another camera whose view is drawn on top of this one's, with its own depth. Set drawsAlone to false on that
    /// camera.
    Ref<Camera> overlay;
    /// False if this camera is only drawn as the overlay of another camera.
    bool drawsAlone = true;

    /// Draws all objects with this shader instead of their own, but with their materials' values. An object uses the
    /// pass whose name equals the type of its own shader. If there is no such pass, the first pass is used if it has no
    /// name; otherwise the object isn't drawn. Null restores the objects' own shaders.
    void SetReplacement(std::shared_ptr<const Shader> shader) { replacement = std::move(shader); }
    const std::shared_ptr<const Shader>& Replacement() const { return replacement; }

    /// Returns the first enabled game camera that draws on the display, or null if there is none.
    static Camera* Main();

    /// Returns the world-to-camera matrix. In camera space, x is right, y is up and z is forward.
    Matrix4 View() const;
    Matrix4 Projection() const;
    Matrix4 ViewProjection() const { return Projection() * View(); }
    Frustum GetFrustum() const { return Frustum::Of(ViewProjection()); }

    int Width() const;
    int Height() const;
    float Aspect() const { return float(Width()) / float(Height()); }

    /// Returns x and y in pixels from the lower left corner; z is the distance in front of the camera, negative behind
    /// it.
    Vector3 WorldToScreen(Vector3 point) const;
    /// Like WorldToScreen, but x and y are fractions of the view, from 0 to 1.
    Vector3 WorldToViewport(Vector3 point) const;
    /// The inverse of WorldToScreen.
    Vector3 ScreenToWorld(Vector3 point) const;

    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;

private:
    std::shared_ptr<const Shader> replacement;
};

}  // namespace Engine
