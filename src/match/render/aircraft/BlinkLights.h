#pragma once

#include <vector>

#include "engine/base/Random.h"
#include "engine/render/Renderer.h"

namespace Stratolance::Match {

/// Strews small lights over the mesh of its parent, which blink in groups. Beside a MeshRenderer with the shader
/// "BlinkLights", which turns them towards the camera.
class BlinkLights final : public Engine::Component {
public:
    /// Makes them anew.
    void CreateLights();

    void Describe(Engine::Fields& fields) override;
    void OnStart() override { CreateLights(); }

private:
    struct Spot {
        Engine::Vector3 position, normal;
    };
    /// On the mesh, any place as likely as any other.
    Spot AnySpot(const Engine::Mesh& mesh, Engine::Vector3 scale, Engine::Random& random) const;
    /// Of several places, the one farthest from the lights that are there.
    Spot BestPoint(const Engine::Mesh& mesh, Engine::Vector3 scale, Engine::Random& random) const;
    void AddLight(Engine::Mesh& lights, Engine::Vector3 position, Engine::Random& random) const;

    int numLights = 100;
    /// Metres off the surface.
    float offset = 0.1f;
    int blinkGroups = 2;
    std::vector<Engine::Color> colors;
    /// Places that are tried for each light: more spread them more evenly.
    int samples = 1;

    // While they are made: the area of all triangles up to each, and where lights are
    std::vector<float> areas;
    std::vector<Engine::Vector3> points;
};

}  // namespace Stratolance::Match
