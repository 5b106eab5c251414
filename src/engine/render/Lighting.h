#pragma once

#include <array>
#include <memory>
#include <vector>

#include "engine/render/Material.h"
#include "engine/world/Entity.h"

namespace Engine {

/// Converts an sRGB colour to linear light.
Color ToLinear(Color color);

/// The sun of a scene: parallel light along its entity's forward direction. Only the first enabled light is used.
class Light final : public Component {
public:
    Color color{1, 0.96f, 0.88f, 1};
    float intensity = 1;
    bool castShadows = true;

    /// Returns the light that is in use, or null if the scene has none.
    static Light* Sun();

    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;
};

/// Ambient light at a point, as spherical harmonics: nine coefficients each for red, green and blue, in the order 1, y,
/// z, x, xy, yz, 3z² - 1, xz, x² - y².
using ProbeLight = std::array<std::array<float, 9>, 3>;

enum class AmbientMode : uint8_t {
    ThreeColors,  // light from above has the sky's colour, from the sides the equator's, from below the ground's
    OneColor      // light from all sides has the sky's colour
};

/// The fog of a scene, and all its light except the sun's.
struct Environment {
    /// Drawn behind everything. If `reflection` isn't set, smooth surfaces reflect its cube texture "_Tex".
    std::shared_ptr<Material> backdrop;

    AmbientMode ambientMode = AmbientMode::ThreeColors;
    Color sky{0.55f, 0.68f, 0.85f, 1}, equator{0.5f, 0.54f, 0.56f, 1}, ground{0.3f, 0.29f, 0.26f, 1};
    float ambientIntensity = 1;

    /// Cube texture that smooth surfaces reflect.
    std::shared_ptr<Texture> reflection;
    float reflectionIntensity = 1;

    bool fog = false;
    Color fogColor{0.66f, 0.76f, 0.86f, 1};
    /// Distances at which the fog begins and at which it hides everything.
    float fogStart = 300, fogEnd = 8000;

    /// Returns the current world's environment.
    static Environment& Current();

    /// Returns the ambient light, which is the same at every point.
    ProbeLight ProbeAt(Vector3 point) const;
    /// Returns the cube texture that smooth surfaces reflect, or null if there is none.
    std::shared_ptr<Texture> ReflectionCube() const;

    void Describe(Fields& fields);
};

/// Sets the world's environment when it is enabled, so that scene files can define it.
class SceneEnvironment final : public Component {
public:
    Environment environment;

    void Describe(Fields& fields) override;
    void OnEnable() override { Environment::Current() = environment; }
};

/// Holds a cube texture of the surroundings for nearby objects.
class ReflectionProbe final : public Component {
public:
    std::shared_ptr<Texture> texture;

    void Describe(Fields& fields) override;
};

}  // namespace Engine
