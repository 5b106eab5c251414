#pragma once

#include <array>
#include <memory>
#include <vector>

#include "engine/render/Material.h"
#include "engine/world/Entity.h"

namespace Engine {

/// How much light a colour is that was given as it looks on screen.
Color ToLinear(Color color);

/// The sun of a scene: light from far away, along its entity's forward direction. One counts, the first enabled.
class Light final : public Component {
public:
    Color color{1, 0.96f, 0.88f, 1};
    float intensity = 1;
    bool castShadows = true;

    /// Null when it is dark.
    static Light* Sun();

    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;
};

/// Light that falls on a point from all around, in nine coefficients each for red, green and blue: the constant one,
/// those of y, z and x, then xy, yz, 3z² - 1, xz and x² - y².
using ProbeLight = std::array<std::array<float, 9>, 3>;

enum class AmbientMode : uint8_t {
    ThreeColors,  // sky from above, equator from the sides, ground from below
    OneColor      // the sky's everywhere
};

/// All light of the scene but the sun's.
struct Environment {
    /// Drawn behind everything. Its texture "_Tex" also lights smooth surfaces unless reflection is set.
    std::shared_ptr<Material> backdrop;

    AmbientMode ambientMode = AmbientMode::ThreeColors;
    Color sky{0.55f, 0.68f, 0.85f, 1}, equator{0.5f, 0.54f, 0.56f, 1}, ground{0.3f, 0.29f, 0.26f, 1};
    float ambientIntensity = 1;

    /// A cube.
    std::shared_ptr<Texture> reflection;
    float reflectionIntensity = 1;

    bool fog = false;
    Color fogColor{0.66f, 0.76f, 0.86f, 1};
    /// Distances at which it begins and hides everything.
    float fogStart = 300, fogEnd = 8000;

    /// Of the current world.
    static Environment& Current();

    ProbeLight ProbeAt(Vector3 point) const;
    /// Where smooth surfaces find what they mirror; null when there is nothing.
    std::shared_ptr<Texture> ReflectionCube() const;

    void Describe(Fields& fields);
};

/// Gives its environment to the world while it is enabled, so that content files can set it.
class SceneEnvironment final : public Component {
public:
    Environment environment;

    void Describe(Fields& fields) override;
    void OnEnable() override { Environment::Current() = environment; }
};

/// A picture of the surroundings, as a cube, for what stands near.
class ReflectionProbe final : public Component {
public:
    std::shared_ptr<Texture> texture;

    void Describe(Fields& fields) override;
};

}  // namespace Engine
