#pragma once

#include <optional>
#include <vector>

#include "engine/render/Lighting.h"
#include "engine/render/Renderer.h"

namespace Engine {

class Feature;

/// The enabled components that take part in drawing a world. Only engine/render includes this.
struct RenderScene {
    static RenderScene& Of(World& world);
    static RenderScene& Current();

    std::vector<Renderer*> renderers;
    std::vector<Camera*> cameras;
    std::vector<Light*> lights;
    std::vector<Feature*> features;
    Environment environment;

    int frame = 0;
    /// First frame in which cameras stop drawing because the scene is covered; see CoverScene.
    std::optional<int> coveredFrom;
    /// The camera that is drawing now; null between cameras.
    Camera* drawing = nullptr;

    void Add(Renderer& renderer);
    void Remove(Renderer& renderer);

    static void Sphere(Renderer& renderer, Vector3& center, float& radius) { renderer.Sphere(center, radius); }
    static void MarkSeen(Renderer& renderer, int frame) { renderer.seenInFrame = frame; }
    /// Returns false if the renderer belongs to a LodGroup that currently shows another level.
    static bool LevelShows(const Renderer& renderer, const Camera& camera, bool asShadow);
};

}  // namespace Engine
