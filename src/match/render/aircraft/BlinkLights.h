#pragma once

#include <vector>

#include "engine/base/Random.h"
#include "engine/render/Renderer.h"

namespace Stratolance::Match {

/// Scatters small blinking lights over the mesh of its parent entity. Needs a MeshRenderer with the shader
/// "BlinkLights" on its own entity, which turns the lights towards the camera.
class BlinkLights final : public Engine::Component {
public:
    /// Replaces all lights with new random ones.
    void CreateLights();

    void Describe(Engine::Fields& fields) override;
    void OnStart() override { CreateLights(); }

private:
    struct Spot {
        Engine::Vector3 position, normal;
    };
    /// Returns a random point, evenly distributed over the mesh.
    Spot AnySpot(const Engine::Mesh& mesh, Engine::Vector3 scale, Engine::Random& random) const;
    /// Tries several random points and returns the one farthest from the existing lights.
    Spot BestPoint(const Engine::Mesh& mesh, Engine::Vector3 scale, Engine::Random& random) const;
    void AddLight(Engine::Mesh& lights, Engine::Vector3 position, Engine::Random& random) const;

    int numLights = 100;
    /// Distance from the surface in metres.
    float offset = 0.1f;
    int blinkGroups = 2;
    std::vector<Engine::Color> colors;
    /// Number of points tried for each light. More samples spread the lights more evenly.
    int samples = 1;

    // Used only by CreateLights: running total of the triangles' areas, and positions of the lights so far
    std::vector<float> areas;
    std::vector<Engine::Vector3> points;
};

}  // namespace Stratolance::Match
