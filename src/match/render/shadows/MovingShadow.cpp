/*
 * Projects the silhouettes of moving objects onto land and water along the direction of the sun.
 * Enabled MovingShadow components enter themselves in a feature shared by their world. For each
 * game camera, DrawShapes first finds where the shadows fall and draws one silhouette per shadow
 * into a cell of a common texture; Execute later draws a box around each of these places, which
 * reads its cell. The list falls connects the two steps, and the index in it determines the cell
 * in both.
 */
#include "match/render/shadows/MovingShadow.h"

#include "data/game/GameUtils.h"
#include "engine/physics/Physics.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/Lighting.h"

namespace Stratolance::Match {

using Engine::CommandList, Engine::Material, Engine::Matrix4, Engine::ShaderName, Engine::Vector3, Engine::Vector4;

const Engine::RegisterComponents<MovingShadow> registered;

/// Draws the shadows after the water, for which the map's feature uses the same frame point. The silhouettes are drawn
/// earlier, together with other off-screen textures, because each change of the render target costs time.
class MovingShadowsFeature : public Engine::Feature, Engine::Pass {
public:
    MovingShadowsFeature() : Pass(Engine::FramePoint::BeforeTransparent), material(Material::Create("MovingShadow")) {}

    static std::shared_ptr<MovingShadowsFeature> Shared() {
        // Only a weak pointer is kept here, so the feature lives as long as at least one enabled
        // component holds it, and the next one to be enabled creates it anew.
        static const Engine::WorldLocal<std::weak_ptr<MovingShadowsFeature>> shared;
        auto feature = shared->lock();
        if (!feature) *shared = feature = std::make_shared<MovingShadowsFeature>();
        return feature;
    }

    // Not owned. OnEnable adds a component and OnDisable must remove it, or the pointer would
    // dangle.
    std::vector<MovingShadow*> shadows;

    void AddPasses(Engine::CameraFrame& frame) override {
        if (frame.GetCamera().kind != Engine::CameraKind::Game || !material) return;
        frame.Enqueue(shapesPass);
        frame.Enqueue(*this);
    }
    void Execute(Engine::CameraFrame& frame) override;

private:
    /// Where an object's shadow falls: a box along the direction of the light, around the first surface that the light
    /// hits.
    struct Fall {
        const Engine::MeshRenderer* shape;
        // Maps a cube of side 1 to the box, whose centre is the point that the light hits.
        Matrix4 box;
        /// Distance from the object to the surface, and the object's radius, in metres.
        float distance, radius;
        float length;  // of the box, in metres
    };
    struct ShapesPass : Engine::Pass {
        explicit ShapesPass(MovingShadowsFeature& owner) : Pass(Engine::FramePoint::AfterOpaque), owner(owner) {}
        void Execute(Engine::CameraFrame& frame) override { owner.DrawShapes(frame); }
        MovingShadowsFeature& owner;
    };
    std::optional<Fall> Find(const MovingShadow& shadow, Engine::Entity& sun, Vector3 eye) const;
    void DrawShapes(Engine::CameraFrame& frame);

    // Four by four cells of 64 pixels make a texture of 256 by 256 with room for 16 shadows.
    static constexpr int CellSide = 64, CellsAlong = 4;
    /// Greatest distances in metres from the object to its shadow and to the camera. Shadows fade with the first,
    /// because the sun isn't a point.
    static constexpr float LongestWay = 1500, SeenFrom = 2500;

    std::shared_ptr<Material> material;
    std::shared_ptr<Engine::Texture> shapes;
    // Refilled by DrawShapes for each camera and read by Execute. The entries hold plain pointers
    // to renderers, so they are of use only within the frame.
    std::vector<Fall> falls;
    ShapesPass shapesPass{*this};
};

// Casts a ray from the centre of the object's bounding sphere along the sunlight. The result is
// empty if there is no mesh or size, the object is too far from the camera, or the ray meets no
// ground within LongestWay.
std::optional<MovingShadowsFeature::Fall> MovingShadowsFeature::Find(const MovingShadow& shadow, Engine::Entity& sun,
                                                                     Vector3 eye) const {
    constexpr Engine::LayerMask Ground = MaskOfLayers({Layer::Default, Layer::Water});
    if (!shadow.shape || !shadow.shape->mesh) return {};
    Vector3 center;
    float radius = 0;
    shadow.shape->Sphere(center, radius);
    const Vector3 light = sun.Forward();
    Engine::RayHit hit;
    if (radius <= 0 || Distance(center, eye) > SeenFrom ||
        !Engine::Physics::Of(sun.GetWorld()).Raycast(center, light, LongestWay, Ground, hit, Engine::Triggers::Ignore))
        return {};
    // A low sun makes shadows longer.
    const float length = std::min(2 * radius / std::max(-light.y, 0.05f) + 20, 250.0f);
    // With a radius of 8 m and light.y = -0.5, the length is 16 / 0.5 + 20 = 52 m. At -0.05 it
    // would be 340 m and is cut to 250 m. The lower limit of 0.05 also prevents a division by zero
    // when the sun is on the horizon.
    return Fall{shadow.shape.Get(), Matrix4::Transform(hit.point, sun.Rotation(), {2 * radius, 2 * radius, length}),
                hit.distance, radius, length};
}

void MovingShadowsFeature::DrawShapes(Engine::CameraFrame& frame) {
    static const ShaderName ProbeSettings = "_ShadowProbeSettings";
    // Cleared before any return, so that Execute doesn't draw the shadows of an earlier camera or
    // frame.
    falls.clear();
    Engine::Light* sun = Engine::Light::Sun();
    if (!sun || Engine::GraphicsDevice::Current().Globals().GetInt(ProbeSettings) != 0) return;
    const Engine::Frustum seen = frame.GetCamera().GetFrustum();
    for (const MovingShadow* shadow : shadows) {
        const auto fall = Find(*shadow, sun->Owner(), frame.GetCamera().Owner().Position());
        // The radius is half the diagonal of the box, so the sphere encloses it in any rotation.
        // For a radius of 8 m and a length of 52 m, that is about 28.4 m.
        if (!fall || !seen.Touches(fall->box.Position(), Length(Vector3{fall->radius, fall->radius, fall->length / 2})))
            continue;
        // Further shadows are left out when the cells are used up. Objects that were enabled
        // earlier come first, whatever their distance.
        if (falls.size() < size_t(CellsAlong * CellsAlong)) falls.push_back(*fall);
    }
    if (falls.empty()) return;
    if (!shapes) {
        Engine::TextureOptions options;
        options.width = options.height = CellSide * CellsAlong;
        options.format = Engine::TextureFormat::R8;
        options.target = true;
        shapes = Engine::Texture::Create(options);
    }

    auto list = CommandList::Take("Moving shadows");
    list->SetTarget(shapes);
    list->ClearTarget(Engine::Color{0, 0, 0, 0}, {});
    for (size_t i = 0; i < falls.size(); ++i) {
        const Fall& fall = falls[i];
        // Fall only knows the place of the shadow, so the centre of the object itself is needed
        // again.
        Vector3 center;
        float radius = 0;
        const_cast<Engine::MeshRenderer*>(fall.shape)->Sphere(center, radius);
        const float r = fall.radius;
        // Shadow 6 gets column 2 and row 1, so its cell starts at pixel (128, 64).
        list->SetViewport(int(i) % CellsAlong * CellSide, int(i) / CellsAlong * CellSide, CellSide, CellSide);
        // Looks along the light with the object's sphere just filling the cell. Rotation and width
        // equal those of the box, so a position across the box corresponds to the same position in
        // the cell.
        list->SetMatrices(Inverse(Matrix4::Transform(center, sun->Owner().Rotation(), Vector3::One)),
                          Matrix4::Orthographic(-r, r, -r, r, -r, r));
        list->Draw(fall.shape->mesh, fall.shape->Owner().LocalToWorld(), material, 0, material->FindPass("Shape"));
    }
    list->Run();
}

void MovingShadowsFeature::Execute(Engine::CameraFrame& frame) {
    static const ShaderName Shapes = "_ShadowShapes", ToShadow = "_ToShadow", Cell = "_ShadowCell",
                            Params = "_ShadowParams";
    // This also covers the case that the texture hasn't been created yet.
    if (falls.empty()) return;
    auto list = CommandList::Take("Moving shadows");
    list->SetGlobal(Shapes, shapes);
    static const std::shared_ptr<const Engine::Mesh> box = Engine::Mesh::Cube();
    for (size_t i = 0; i < falls.size(); ++i) {
        const Fall& fall = falls[i];
        Engine::Block block;
        constexpr float Share = 1.0f / CellsAlong, SunWidth = 0.0093f;
        // Takes world positions into the space of the box, in which it is a cube again.
        block.Set(ToShadow, Inverse(fall.box));
        // The same cell as in DrawShapes, as a share of the texture: shadow 6 starts at (0.5,
        // 0.25) and is 0.25 wide.
        block.Set(Cell, Vector4{float(int(i) % CellsAlong) * Share, float(int(i) / CellsAlong) * Share, Share, 0});
        // The first value grows with the distance relative to the object's size, the second falls
        // from 1 at the object to 0 at LongestWay. At 750 m and a radius of 8 m, they are about
        // 0.24 and 0.5.
        block.Set(Params,
                  Vector4{fall.distance * SunWidth / (4 * fall.radius) + 0.02f, 1 - fall.distance / LongestWay});
        list->Draw(box, fall.box, material, 0, 0, &block);
    }
    frame.Run(*list);
}

void MovingShadow::OnEnable() {
    feature = MovingShadowsFeature::Shared();
    feature->shadows.push_back(this);
}

void MovingShadow::OnDisable() {
    // Must come before the pointer is released, because that destroys the feature if this was its
    // last component.
    std::erase(feature->shadows, this);
    feature = nullptr;
}

}  // namespace Stratolance::Match
