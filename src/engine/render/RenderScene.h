#pragma once

#include <optional>
#include <vector>

#include "engine/render/Lighting.h"
#include "engine/render/Renderer.h"

namespace Engine {

class Feature;

/// What a world has to draw: the enabled components that take part. Only engine/render includes this.
struct RenderScene {
    static RenderScene& Of(World& world);
    static RenderScene& Current();

    std::vector<Renderer*> renderers;
    std::vector<Camera*> cameras;
    std::vector<Light*> lights;
    std::vector<Feature*> features;
    Environment environment;

    int frame = 0;
    /// The frame from which on nobody sees the scene.
    std::optional<int> coveredFrom;
    /// Whose picture is being drawn.
    Camera* drawing = nullptr;

    void Add(Renderer& renderer);
    void Remove(Renderer& renderer);

    static void Sphere(Renderer& renderer, Vector3& center, float& radius) { renderer.Sphere(center, radius); }
    static void MarkSeen(Renderer& renderer, int frame) { renderer.seenInFrame = frame; }
    /// Whether its level-of-detail group shows it now.
    static bool LevelShows(const Renderer& renderer, const Camera& camera, bool asShadow);
};

}  // namespace Engine
