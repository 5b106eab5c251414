#pragma once

#include <array>
#include <span>
#include <string_view>

#include "engine/base/Describe.h"
#include "engine/base/Picture.h"

namespace Art {
using namespace Engine;

/// The parameters of a scene's sky. Colours are sRGB.
struct SkyRecipe {
    uint32_t seed = 1;
    /// Position of the sun in degrees: its height above the horizon, and its heading from north (forward) towards east
    /// (right).
    float sunHeight = 42, sunHeading = 140;
    /// Apparent diameter of the sun in degrees; 0 hides it.
    float sunSize = 1.6f;
    Color sun = Color::Rgb(0xFFF6DC), glow = Color::Rgb(0xFFE9BF);
    Color zenith = Color::Rgb(0x1D4F96), middle = Color::Rgb(0x6FA2D0), horizon = Color::Rgb(0xD2E2EA);
    /// Colour below the horizon, behind distant land or sea.
    Color ground = Color::Rgb(0x7FA3BC);
    /// Amount of thin high clouds, and height of the cloud banks on the horizon, both from 0 to 1.
    float wisps = 0.45f, banks = 0.5f;
    Color cloud = Color::Rgb(0xFFFFFF), cloudShade = Color::Rgb(0x9DB2C8);
    float stars = 0;

    void Describe(Fields& fields);
    /// Returns the recipe for "day", "sunset" or "night". Any other name gives "day".
    static SkyRecipe Preset(std::string_view name);
    /// Returns the direction from the scene to the sun. Sunlight shines in the opposite direction.
    Vector3 SunDirection() const;
};

/// Paints the six sides of a cube texture, in the order right, left, up, down, forward, back.
std::array<Picture, 6> PaintSky(const SkyRecipe& recipe, int size);
/// Returns the sky's colour in one direction.
Color SkyColor(const SkyRecipe& recipe, Vector3 direction);
/// Like SkyColor, but faster for many directions.
void SkyColors(const SkyRecipe& recipe, std::span<const Vector3> directions, std::span<Color> colors);

}  // namespace Art
