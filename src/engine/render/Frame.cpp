/*
 * Draws a world's cameras, one frame for each call of DrawWorldFrame. DrawWorld puts the cameras
 * in order, and for each one DrawCamera borrows a colour and a depth image, lets DrawView fill
 * them, and has Finish turn the colour image into the picture at its destination. DrawView draws
 * three groups of objects and runs the passes of the features between them. FindObjects fills the
 * shared list `items`, which FindShade and DrawFound then read. The steps also share the device's
 * target, matrices and globals, so each must set or restore them in the order used here.
 */
#include "engine/render/Frame.h"

#include <bit>

#include "engine/render/GraphicsDevice.h"
#include "engine/render/Quality.h"
#include "engine/render/RenderScene.h"
#include "engine/render/SceneCover.h"
#include "engine/world/World.h"

namespace Engine {

// Remembers the world that is current now, so that the destructor leaves the same scene even if
// another world is current by then. The world has to outlive the feature.
Feature::Feature() : world(&World::Current()) {
    RenderScene::Current().features.push_back(this);
}
Feature::~Feature() {
    std::erase(RenderScene::Of(*world).features, this);
}

namespace {
// Scales only the colour, not alpha. Strength 2 turns linear (0.5, 0.5, 0.5, 1) into (1, 1, 1, 1),
// and results above 1 are not cut off.
Vector4 Linear(Color color, float strength = 1) {
    Color light = ToLinear(color);
    return {light.r * strength, light.g * strength, light.b * strength, light.a};
}

/// Returns true if the camera has a background. Otherwise its image is blended over what earlier cameras drew.
bool Fills(const Camera& camera) {
    return camera.clearMode == ClearMode::Backdrop || camera.clearMode == ClearMode::Color;
}
}  // namespace

/// Draws all cameras of one world, frame after frame.
class FrameDrawing {
public:
    // Keeps a reference to the device of this moment. If the world gets another device,
    // DrawWorldFrame has to replace the whole object.
    explicit FrameDrawing(World& world)
        : world(world), device(GraphicsDevice::Of(world)), scene(RenderScene::Of(world)) {}

    void DrawWorld();
    bool Uses(const GraphicsDevice& current) const { return &device == &current; }

private:
    // One material slot of one renderer. Items are sorted by `order`, whose bits FindObjects
    // composes. The pointer is not owned, so an item is only valid during the drawing it was
    // collected for.
    struct Item {
        uint64_t order;
        Renderer* renderer;
        int slot;
    };

    void DrawCamera(Camera& camera);
    /// Draws a camera's objects and passes. Without a background colour, keeps what is already in the image.
    void DrawView(Camera& camera, float renderScale, std::optional<Color> background);
    void SetCameraGlobals(Camera& camera);
    void SetLight();
    void DrawSunShadow(Camera& camera);
    void DrawBackdrop();
    void Finish(Camera& camera, const std::shared_ptr<Texture>& destination);
    void RunPasses(FramePoint point);
    friend void CameraFrame::DrawObjects(const Frustum&, const DrawFilter&);
    void DrawObjects(Camera& camera, const Frustum& frustum, const DrawFilter& filter);
    /// Fills `items` with the matching objects, in drawing order.
    void FindObjects(Camera& camera, const Frustum& frustum, const DrawFilter& filter);
    void DrawFound(Camera& camera, const DrawFilter& filter);
    /// Returns the square part of the shadow map that contains the shadows of all `items`, in pixels. Empty if nothing
    /// casts a shadow.
    Rect FindShade(const Matrix4& toPicture, int size) const;

    World& world;
    GraphicsDevice& device;
    RenderScene& scene;
    std::vector<Camera*> cameras;
    std::vector<Item> items;
    CameraFrame frame;
    CommandList list{"Frame"};
    std::shared_ptr<Material> post;
    /// Shadow maps, each half the size of the previous one.
    std::array<std::shared_ptr<Texture>, 4> shadows;
    double shadersChecked = 0;

public:
    static WorldLocal<FrameDrawing> drawings;
};

WorldLocal<FrameDrawing> FrameDrawing::drawings;

// Covering takes effect in steps. If it is requested after frame 10, `coveredFrom` is 13: frames
// 11 and 12 still draw the cameras and are then painted black, and from frame 13 on the cameras
// are skipped. Calling it again with true starts the count anew.
void CoverScene(bool covered) {
    RenderScene& scene = RenderScene::Current();
    scene.coveredFrom = covered ? std::optional(scene.frame + 3) : std::nullopt;
}

void DrawWorldFrame(World& world) {
    auto& drawings = FrameDrawing::drawings;
    if (drawings.Exists(world) && !drawings.Get(world).Uses(GraphicsDevice::Of(world)))
        drawings.Replace(world, std::make_unique<FrameDrawing>(world));
    drawings.Get(world).DrawWorld();
}

void FrameDrawing::DrawWorld() {
    ++scene.frame;
    device.BeginFrame();
    // Looks for changed shaders at most about once a second. As the last check starts at 0, the
    // first one comes after the world's first second.
    if (double now = world.Time().RealSinceStart(); now - shadersChecked > 1) {
        shadersChecked = now;
        Shader::ReloadChanged();
    }
    cameras.clear();
    for (Camera* camera : scene.cameras) {
        // Such a camera can still appear as another camera's overlay, in DrawCamera.
        if (!camera->drawsAlone) continue;
        // Cameras that draw into textures come first, because others may show these textures.
        auto place = std::upper_bound(cameras.begin(), cameras.end(), camera, [](Camera* a, Camera* b) {
            return !a->target != !b->target ? bool(a->target) : a->order < b->order;
        });
        // Within each of the two groups, lower `order` comes first, and upper_bound keeps cameras
        // with equal order as they are in the scene. With screen cameras of order 0 and 1 and a
        // texture camera of order 5, the result is 5, 0, 1.
        cameras.insert(place, camera);
    }
    // An empty list also makes the test below true, so the display is cleared to black.
    if (scene.coveredFrom && scene.frame >= *scene.coveredFrom) cameras.clear();
    // Clears the display only if no camera fills it.
    if (std::ranges::none_of(cameras, [](Camera* camera) { return !camera->target && Fills(*camera); })) {
        device.SetTarget({});
        device.ClearTarget(Color::Black, {});
    }
    for (Camera* camera : cameras) DrawCamera(*camera);
    device.SetTarget({});
    // Without cameras the display is already black from above. The interface is drawn after this,
    // so it stays visible on the black picture.
    if (scene.coveredFrom && !cameras.empty()) device.ClearTarget(Color::Black, {});
    device.OnDrawInterface();
    device.FinishFrame();
}

void FrameDrawing::DrawCamera(Camera& camera) {
    std::shared_ptr<Texture> destination = camera.target ? camera.target : device.Screen();
    // The quality's scale applies only to cameras that draw to the screen; textures keep the size
    // their camera asks for. Sizes are rounded and never reach 0: a width of 1 at scale 0.25 gives
    // 0.75, which is cut to 0 and raised to 1.
    float scale = camera.renderScale * (camera.target ? 1 : Quality::Current().RenderScale());
    TextureOptions options;
    options.width = std::max(int(float(destination->Width()) * scale + 0.5f), 1);
    options.height = std::max(int(float(destination->Height()) * scale + 0.5f), 1);
    options.format = TextureFormat::Rgba16F;
    device.cameraColor = device.Borrow(options);
    // Reuses the options, so that the depth image has the same size as the colour image it is used
    // with.
    options.format = TextureFormat::Depth32F;
    options.filter = TextureFilter::Nearest;
    device.cameraDepth = device.Borrow(options);

    // A camera without a background starts from a transparent image, so that Finish can blend it
    // over earlier pictures by its alpha.
    DrawView(camera, scale, Fills(camera) ? ToLinear(camera.background) : Color::Clear);
    // The overlay gets no background, so it keeps the colours drawn so far, but DrawView clears
    // the depth again, and nearer objects of the first view can't hide it. It shares the images,
    // and so goes through the same Finish.
    if (Camera* overlay = camera.overlay.Get(); overlay && overlay->IsActiveAndEnabled()) DrawView(*overlay, scale, {});
    Finish(camera, destination);
    device.GiveBack(std::move(device.cameraColor));
    device.GiveBack(std::move(device.cameraDepth));
    // Emptied explicitly, because std::move alone doesn't guarantee a null pointer. No borrowed
    // image may stay set once it has been given back.
    device.cameraColor = device.cameraDepth = nullptr;
}

void FrameDrawing::DrawView(Camera& camera, float renderScale, std::optional<Color> background) {
    static const ShaderName CameraDepth = "_CameraDepthTexture";
    scene.drawing = &camera;
    // The order matters: DrawSunShadow leaves the sun's matrices and the shadow map set, and
    // SetCameraGlobals and SetTarget bring back the camera's.
    SetLight();
    DrawSunShadow(camera);
    SetCameraGlobals(camera);
    // Set only after the shadow map is drawn, because the driver may wait at each change of the target.
    device.SetTarget({});
    // DrawBackdrop will paint the background, so clearing the colour is skipped. If the mode is
    // Backdrop but there is no backdrop, the background colour is used. The depth is cleared in
    // both cases.
    const bool covered = camera.clearMode == ClearMode::Backdrop && scene.environment.backdrop;
    device.ClearTarget(covered ? std::nullopt : background, 1.0f);

    frame.passes.clear();
    frame.camera = &camera;
    frame.device = &device;
    frame.renderScale = renderScale;
    for (size_t i = 0; i < scene.features.size(); ++i) {
        // A feature that throws doesn't stop the others or the frame.
        try {
            scene.features[i]->AddPasses(frame);
        } catch (...) {
            LogCurrentException("in a render feature");
        }
    }

    Frustum frustum = camera.GetFrustum();
    constexpr int FirstFloating = 3000;
    // The three ranges adjoin without overlap, so each object slot is drawn once: queue 2999 still
    // belongs to `surfaces`, before AmidTransparent, and queue 3000 to `floating`, after it.
    DrawFilter solid{0, Material::LastSolidQueue, camera.layerMask, {}},
        surfaces{Material::LastSolidQueue + 1, FirstFloating - 1, camera.layerMask, {}},
        floating{FirstFloating, Material::LastQueue, camera.layerMask, {}};
    RunPasses(FramePoint::BeforeOpaque);
    DrawObjects(camera, frustum, solid);
    // Copies the depth, because soft particles, water and clouds read it while the original is in use.
    device.GetTransient(CameraDepth, device.cameraDepth->Options());
    // Copied once, so the texture contains what was drawn up to here, and not the depth of
    // anything drawn later.
    device.Copy(device.cameraDepth, Target(CameraDepth), nullptr, 0);
    RunPasses(FramePoint::AfterOpaque);
    // Comes before the transparent objects, which have to blend with it.
    if (camera.clearMode == ClearMode::Backdrop) DrawBackdrop();
    RunPasses(FramePoint::BeforeTransparent);
    DrawObjects(camera, frustum, surfaces);
    RunPasses(FramePoint::AmidTransparent);
    DrawObjects(camera, frustum, floating);
    RunPasses(FramePoint::AfterTransparent);
    RunPasses(FramePoint::BeforePost);

    list.Clear();
    // Cleans up every pass of the view, including those that failed. The depth copy is released
    // only afterwards, so cleanup can still use it.
    for (Pass* pass : frame.passes) pass->Cleanup(list);
    device.Run(list);
    device.ReleaseTransient(CameraDepth);
    scene.drawing = nullptr;
}

void FrameDrawing::RunPasses(FramePoint point) {
    // Passes may enqueue further passes.
    for (size_t i = 0; i < frame.passes.size(); ++i) {
        // The size is read again in each round, so a pass added for the current point still runs
        // in this loop. One added for a point that is already over doesn't run in this view, but
        // its Cleanup is called.
        Pass* pass = frame.passes[i];
        if (pass->point != point) continue;
        try {
            list.Clear();
            pass->Configure(list, frame);
            device.Run(list);
            pass->Execute(frame);
        } catch (...) {
            LogCurrentException("in a render pass");
        }
        // Stands after the catch, so the next pass or object finds the camera's matrices and
        // target even if this pass changed them and then threw.
        device.SetMatrices(frame.camera->View(), frame.camera->Projection());
        device.SetTarget({});
    }
}

// Light

void FrameDrawing::SetLight() {
    static const ShaderName SunDirection = "_SunDirection", SunColor = "_SunColor", Sky = "_AmbientSky",
                            Equator = "_AmbientEquator", Ground = "_AmbientGround", FogColor = "_FogColor",
                            FogParams = "_FogParams", Reflection = "_Reflection",
                            ReflectionParams = "_ReflectionParams", Time = "_Time";
    Block& globals = device.Globals();
    const Environment& light = scene.environment;
    // Only the first light of the scene acts as the sun. Without one, the direction points up and
    // the colour is zero.
    Light* sun = scene.lights.empty() ? nullptr : scene.lights.front();
    Vector3 direction = sun ? -sun->Owner().Forward() : Vector3::Up;
    globals.Set(SunDirection, Vector4{direction.x, direction.y, direction.z, 0});
    globals.Set(SunColor, sun ? Linear(sun->color, sun->intensity) : Vector4{});
    bool one = light.ambientMode == AmbientMode::OneColor;
    globals.Set(Sky, Linear(light.sky, light.ambientIntensity));
    globals.Set(Equator, Linear(one ? light.sky : light.equator, light.ambientIntensity));
    globals.Set(Ground, Linear(one ? light.sky : light.ground, light.ambientIntensity));
    globals.Set(FogColor, Linear(light.fogColor));
    // The lower limit prevents a division by zero if the fog ends where it starts or before. A
    // start of 50 and an end of 300 give a range of 250 and a factor of 0.004.
    float range = std::max(light.fogEnd - light.fogStart, 1e-3f);
    globals.Set(FogParams, Vector4{light.fogStart, 1 / range, light.fog ? 1.0f : 0.0f, 0});
    auto cube = light.ReflectionCube();
    // The second value is the number of times the cube's width can be halved, 7 for 128 pixels. It
    // is read before the next statement moves the pointer away.
    globals.Set(ReflectionParams,
                Vector4{cube ? light.reflectionIntensity : 0, cube ? std::log2(float(cube->Width())) : 0, 0, 0});
    globals.Set(Reflection, std::move(cube));
    double now = world.Time().Now();
    // Starts again at 0 every hour, because a float loses precision as it grows. Below 3600 its
    // steps are at most about 0.00025 seconds.
    globals.Set(Time, Vector4{float(std::fmod(now, 3600.0)), world.Time().Delta(), 0, 0});
}

void FrameDrawing::SetCameraGlobals(Camera& camera) {
    static const ShaderName TargetSize = "_TargetSize", Projection = "_ProjectionParams";
    auto width = float(device.cameraColor->Width()), height = float(device.cameraColor->Height());
    // This is the size of the scaled camera image, not of the window or destination, so DrawCamera
    // must have borrowed the image before.
    device.Globals().Set(TargetSize, Vector4{width, height, 1 / width, 1 / height});
    device.Globals().Set(Projection, Vector4{1, camera.nearPlane, camera.farPlane, 1 / camera.farPlane});
    device.SetMatrices(camera.View(), camera.Projection());
}

void FrameDrawing::DrawSunShadow(Camera& camera) {
    static const ShaderName Caster = "ShadowCaster", Texture = "_SunShadowTexture", Projection = "_SunShadowProjection",
                            Params = "_SunShadowParams", Bias = "_ShadowBias", Direction = "_LightDirection",
                            Keyword = "_SUN_SHADOW", SoftKeyword = "_SOFT_SHADOW", ProbeKeyword = "_SHADOW_PROBE",
                            ProbeTexture = "_ShadowProbeTexture", ProbeSettings = "_ShadowProbeSettings";
    const Quality::Level& quality = Quality::Current().Now();
    Light* sun = scene.lights.empty() ? nullptr : scene.lights.front();
    Block& globals = device.Globals();
    bool shades = sun && sun->castShadows && quality.shadowSize > 0 && camera.kind != CameraKind::Reflection;
    // The keywords are set before the early return, so that a view without shadows doesn't inherit
    // them from the previous view.
    device.SetGlobalKeyword(Keyword, shades);
    device.SetGlobalKeyword(SoftKeyword, shades && quality.softShadows);
    device.SetGlobalKeyword(ProbeKeyword,
                            sun && globals.GetTexture(ProbeTexture) && globals.GetInt(ProbeSettings) == 0);
    if (!shades) return;
    // The shadow map covers a square around the nearer part of the view. Its centre moves in whole pixels, so that
    // shadow edges don't flicker.
    Matrix4 toWorld = Inverse(camera.View());
    // Half the side of the square. A shadow distance of 200 and a far plane of 1000 give a reach
    // of 100, with the centre 80 in front of the camera.
    float reach = std::min(quality.shadowDistance, camera.farPlane) / 2;
    Vector3 center = toWorld.Position() + Normalized(toWorld.Axis(2)) * (reach * 0.8f);
    Quaternion rotation = sun->Owner().Rotation();
    // Rounds in the sun's own axes, where x and y lie along the map's pixels. With pixels of 0.1,
    // x = 12.34 becomes 12.3. The z value only shifts the depth, so it needs no rounding.
    Vector3 seen = Inverse(rotation) * center;
    float pixel = 2 * reach / float(quality.shadowSize);
    seen.x = std::floor(seen.x / pixel) * pixel;
    seen.y = std::floor(seen.y / pixel) * pixel;
    center = rotation * seen;
    Matrix4 view = Inverse(Matrix4::Transform(center, rotation, Vector3::One));
    // Extends towards the sun, because objects far outside the square can cast shadows into it.
    Matrix4 projection = Matrix4::Orthographic(-reach, reach, -reach, reach, -4 * reach, 2 * reach);
    std::array passes{Caster};
    const DrawFilter filter{0, Material::LastSolidQueue, camera.layerMask, passes, true};
    // Fills `items` for both FindShade and DrawFound. Nothing between them may call FindObjects,
    // or the part and the objects drawn into it would no longer match.
    FindObjects(camera, Frustum::Of(projection * view), filter);

    // Often only a single aircraft casts a shadow, so only the part of the map with shadows is drawn.
    const Rect part = FindShade(projection * view, quality.shadowSize);
    if (part.width == 0) {
        globals.Set(Texture, std::shared_ptr<Engine::Texture>());
        return;
    }
    // Picks the texture by size: for a part of 512 in a map of 2048, it is number 2. FindShade
    // halves at most three times, so with a size divisible by 8 the index stays within the array.
    size_t halvings = 0;
    while (int(part.width) << halvings < quality.shadowSize) ++halvings;
    std::shared_ptr<Engine::Texture>& shadow = shadows[halvings];
    // A kept texture has the wrong size after the quality's shadow size changes, and is then made
    // anew.
    if (!shadow || shadow->Width() != int(part.width)) {
        TextureOptions options;
        options.width = options.height = int(part.width);
        options.format = TextureFormat::Depth32F;
        options.target = true;
        shadow = device.MakeTexture(options, {});
    }
    // Converts the part's pixels back to metres. With pixels of 0.1 and a reach of 102.4, a part
    // from 512 to 1024 spans -51.2 to 0. The pixels keep their size and grid, so the rounding
    // above still holds.
    projection = Matrix4::Orthographic(part.x * pixel - reach, part.Right() * pixel - reach, part.y * pixel - reach,
                                       part.Top() * pixel - reach, -4 * reach, 2 * reach);

    device.SetTarget(shadow);
    device.ClearTarget({}, 1.0f);
    device.SetMatrices(view, projection);
    Vector3 towards = -sun->Owner().Forward();
    globals.Set(Direction, Vector4{towards.x, towards.y, towards.z, 0});
    // The offsets grow with the pixel, because a larger pixel covers more depth on a slanted
    // surface.
    globals.Set(Bias, Vector4{-1.5f * pixel, -3.0f * pixel, 0, 0});
    DrawFound(camera, filter);
    globals.Set(Texture, shadow);
    globals.Set(Projection, projection * view);
    const float share = part.width / float(quality.shadowSize);
    // The last three values map positions in the part to the whole map, both from -1 to 1:
    // multiply by the share, then add the offset. A part at 512 with width 512 in a map of 2048
    // has the share 0.25 and the offset -0.25. The first value is half a pixel of the part.
    globals.Set(Params, Vector4{0.5f / part.width, share, 2 * part.x / float(quality.shadowSize) + share - 1,
                                2 * part.y / float(quality.shadowSize) + share - 1});
}

Rect FrameDrawing::FindShade(const Matrix4& toPicture, int size) const {
    static const ShaderName Caster = "ShadowCaster";
    // The length of the matrix's first row is the scale from metres to the range -1 to 1. It is
    // the same everywhere because the projection is orthographic. A reach of 102.4 and a size of
    // 2048 give 10 pixels per metre.
    const float perMetre = Length(Vector3{toPicture.m[0], toPicture.m[4], toPicture.m[8]}) * float(size) / 2;
    // Starts at the far corner, so that without casters `needed` below isn't positive and the
    // result is empty.
    Vector2 low{float(size), float(size)}, high;
    for (const Item& item : items) {
        const Material& material = *item.renderer->SharedMaterials()[size_t(item.slot)];
        // DrawFound would draw nothing for this material, so it mustn't enlarge the part.
        if (material.FindPass(Caster) < 0) continue;
        Vector3 center;
        float radius = 0;
        RenderScene::Sphere(*item.renderer, center, radius);
        const Vector3 place = (TransformPoint(toPicture, center) + Vector3::One) * (float(size) / 2);
        constexpr float Rim = 4;  // room for soft edges
        radius = radius * perMetre + Rim;
        low = {std::min(low.x, place.x - radius), std::min(low.y, place.y - radius)};
        high = {std::max(high.x, place.x + radius), std::max(high.y, place.y + radius)};
    }
    const float left = std::floor(Clamp(low.x, 0.0f, float(size))),
                bottom = std::floor(Clamp(low.y, 0.0f, float(size)));
    const float needed = std::max(std::min(high.x, float(size)) - left, std::min(high.y, float(size)) - bottom);
    if (needed <= 0) return {};
    int side = size;
    // Halves while the next size still holds everything: 300 needed pixels of 2048 lead to 1024
    // and then 512, as 256 is too small.
    for (size_t i = 1; i < shadows.size() && float(side / 2) >= needed; ++i) side /= 2;
    // Moves the square back if it would stick out of the map: with a side of 512 in a map of 2048,
    // a left edge of 1800 becomes 1536. The shadows stay inside, because they end at the map's
    // edge too.
    return {std::min(left, float(size - side)), std::min(bottom, float(size - side)), float(side), float(side)};
}

void FrameDrawing::DrawBackdrop() {
    if (const auto& backdrop = scene.environment.backdrop)
        device.Draw({nullptr, backdrop.get(), nullptr, nullptr, 0, 0, 3});
}

// Objects

void FrameDrawing::DrawObjects(Camera& camera, const Frustum& frustum, const DrawFilter& filter) {
    FindObjects(camera, frustum, filter);
    DrawFound(camera, filter);
}

void FrameDrawing::FindObjects(Camera& camera, const Frustum& frustum, const DrawFilter& filter) {
    items.clear();
    Vector3 eye = Inverse(camera.View()).Position();
    // An empty slot doesn't count as another filter's, so it can't cause the early skip below; the
    // loop over the slots drops it.
    const auto isOthers = [&](const std::shared_ptr<Material>& material) {
        return material && (material->Queue() < filter.firstQueue || material->Queue() > filter.lastQueue);
    };
    for (Renderer* renderer : scene.renderers) {
        // Skips renderers with nothing in these queues before the costlier tests. The count is
        // checked because all_of is true for an empty list.
        if (renderer->MaterialCount() > 0 && std::ranges::all_of(renderer->SharedMaterials(), isOthers)) continue;
        if (!(filter.layerMask >> renderer->Owner().Layer() & 1)) continue;
        if (filter.castersOnly && !renderer->castShadows) continue;
        Vector3 center;
        float radius = 0;
        RenderScene::Sphere(*renderer, center, radius);
        if (radius <= 0 || !frustum.Touches(center, radius) ||
            !RenderScene::LevelShows(*renderer, camera, filter.castersOnly))
            continue;
        float distance = Distance(center, eye);
        // Objects that are only found as shadow casters are not marked as seen.
        if (!filter.castersOnly) RenderScene::MarkSeen(*renderer, scene.frame);
        for (int slot = 0; slot < renderer->MaterialCount(); ++slot) {
            const auto& material = renderer->SharedMaterials()[size_t(slot)];
            if (!material || isOthers(material)) continue;
            const int queue = material->Queue();
            uint64_t order = uint64_t(queue) << 48;
            // The queue in the top 16 bits decides first. For transparent objects, sortingOrder
            // follows, shifted so that -1 becomes 32767 and 0 becomes 32768. It must fit into 16
            // signed bits, or it wraps around. Distance decides only between equal values.
            if (queue > Material::LastSolidQueue) {
                // Positive floats sort like their bits. Inverting them puts the farthest object first.
                order |= uint64_t(uint16_t(renderer->sortingOrder + 32768)) << 32;
                order |= ~std::bit_cast<uint32_t>(distance);
            } else {
                // Sorts roughly by the distance of the objects' far ends, so that few hidden pixels are drawn: a room
                // comes after the things in it. Objects at a similar distance are sorted by material.
                auto rough = uint64_t(std::log2(distance + radius + 1) * 2);
                // Each step of `rough` is a factor of about 1.4: sums of 8 and 16 give 6 and 8. It
                // lies above the 40 bits from the material's address, which only group equal
                // materials and have no meaningful order.
                order |= rough << 40 | (reinterpret_cast<uintptr_t>(material.get()) >> 4 & 0xFFFFFFFFFF);
            }
            items.push_back({order, renderer, slot});
        }
    }
    // std::sort may swap equal items, so the renderer's address decides between them. Otherwise
    // their order could change from frame to frame.
    std::sort(items.begin(), items.end(), [](const Item& a, const Item& b) {
        return a.order != b.order ? a.order < b.order : a.renderer < b.renderer;
    });
}

void FrameDrawing::DrawFound(Camera& camera, const DrawFilter& filter) {
    const auto& replacement = camera.Replacement();
    // Drawing an object can call FindObjects again, so the list is moved out of its way.
    std::vector<Item> drawn = std::move(items);
    for (auto& item : drawn) {
        Renderer& renderer = *item.renderer;
        const Mesh* mesh = renderer.GetMesh();
        if (!mesh) continue;
        const Material* material = renderer.SharedMaterials()[size_t(item.slot)].get();
        DrawCall call{mesh, material, &renderer.Place(), &renderer.GetBlock(), item.slot, 0};
        // Shadows ignore the replacement shader. For other drawing, its pass named after the type
        // of the material's shader is used. If there is none, an unnamed first pass serves for
        // everything, and if the first pass has a name, the object is left out.
        if (replacement && !filter.castersOnly) {
            call.shader = replacement.get();
            int pass = replacement->FindPass(material->GetShader().Type());
            if (pass < 0 && !replacement->Passes()[0].name.Text().empty()) continue;
            call.pass = std::max(pass, 0);
        }
        // A replacement has already chosen its pass, so the filter's list doesn't apply to it.
        if (filter.passes.empty() || call.shader) {
            device.Draw(call);
            continue;
        }
        // Draws the object once for each listed pass that its material has, in the filter's order.
        for (ShaderName name : filter.passes) {
            call.pass = material->FindPass(name);
            if (call.pass >= 0) device.Draw(call);
        }
    }
    // Hands the emptied vector back, so that its memory is used again. This drops what nested
    // calls found, so each DrawFound needs its own FindObjects first.
    drawn.clear();
    items = std::move(drawn);
}

// Works only while a camera is being drawn, because DrawCamera sets the colour image to null
// afterwards.
TextureOptions CameraFrame::TargetOptions() const {
    return device->cameraColor->Options();
}

void CameraFrame::Run(const CommandList& list) {
    device->SetMatrices(camera->View(), camera->Projection());
    device->SetTarget({});
    device->Run(list);
}

// Lets a pass draw objects in a frustum of its choice, but with the camera's matrices and target.
// It refills the shared `items`, which DrawFound allows by moving its own list away.
void CameraFrame::DrawObjects(const Frustum& frustum, const DrawFilter& filter) {
    device->SetMatrices(camera->View(), camera->Projection());
    device->SetTarget({});
    FrameDrawing::drawings.Get(camera->GetWorld()).DrawObjects(*camera, frustum, filter);
}

// The finished picture

void FrameDrawing::Finish(Camera& camera, const std::shared_ptr<Texture>& destination) {
    static const ShaderName Bloom = "_Bloom", WithBloom = "_BLOOM", Curve = "_CURVE", Bright = "Bright", Down = "Down",
                            Up = "Up", Tone = "Tone", Smooth = "Smooth", Destination = "_DstBlend";
    // Created when first needed. If that fails, the destination stays as it was, and the next
    // camera tries again.
    if (!post) post = Material::Create("Post");
    if (!post) return;
    const Quality::Level& quality = Quality::Current().Now();
    // With software rendering, post effects on a small image cost nearly as much as on a large one, but are hardly
    // visible.
    bool small = device.Facts().software && camera.target && destination->Height() * 10 < device.Display().height * 3;
    bool bloom = camera.postEffects && quality.bloom && !small, smooth = camera.postEffects && quality.smoothEdges;
    post->SetKeyword(WithBloom, bloom);
    post->SetKeyword(Curve, camera.postEffects);

    // Bloom: copies the bright pixels into smaller and smaller images, which blurs them, and scales them up again.
    std::array<std::shared_ptr<Texture>, 2> glow;
    TextureOptions options = device.cameraColor->Options();
    if (bloom) {
        for (size_t i = 0; i < glow.size(); ++i) {
            // The options carry over from one round to the next: 1280×720 leads to 320×180 and
            // then to 160×90.
            int divisor = i == 0 ? 4 : 2;
            options.width = std::max(options.width / divisor, 1);
            options.height = std::max(options.height / divisor, 1);
            glow[i] = device.Borrow(options);
            device.Copy(i ? glow[i - 1] : device.cameraColor, glow[i], post.get(), post->FindPass(i ? Down : Bright));
        }
        device.Copy(glow[1], glow[0], post.get(), post->FindPass(Up));
    }
    device.Globals().Set(Bloom, glow[0]);

    std::shared_ptr<Texture> toned;
    // Smoothing reads the toned picture, so toning needs an image of its own to write to, apart
    // from the destination.
    if (smooth) {
        options = device.cameraColor->Options();
        options.format = TextureFormat::Rgba8;
        toned = device.Borrow(options);
    }
    // Decides how much of the destination remains: nothing under a camera with a background,
    // otherwise as much as the new picture's alpha lets through.
    int kept = int(Fills(camera) ? BlendFactor::Zero : BlendFactor::OneMinusSourceAlpha);
    // A borrowed image may still hold an older picture, so the toned one mustn't blend with it.
    // Only the copy that reaches the destination uses `kept`.
    post->Set(Destination, smooth ? 0 : kept);
    device.Copy(device.cameraColor, smooth ? toned : destination, post.get(), post->FindPass(Tone));
    post->Set(Destination, kept);
    if (smooth) device.Copy(toned, destination, post.get(), post->FindPass(Smooth));

    // Removes the image from the globals before it goes back, so that no later draw reads it while
    // another borrower writes to it.
    device.Globals().Set(Bloom, std::shared_ptr<Texture>());
    if (toned) device.GiveBack(std::move(toned));
    for (auto& texture : glow) {
        if (texture) device.GiveBack(std::move(texture));
    }
}

}  // namespace Engine
