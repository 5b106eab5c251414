#pragma once

#include <array>
#include <span>
#include <string_view>

#include "engine/base/Describe.h"
#include "engine/base/Picture.h"

namespace Art {
using namespace Engine;

/// The backdrop of a scene. Colours are as seen on screen.
struct SkyRecipe {
    uint32_t seed = 1;
    /// Where the sun stands, in degrees: above the horizon, and from north (forward) towards east (right).
    float sunHeight = 42, sunHeading = 140;
    /// Seen width of the disc in degrees; 0 hides it.
    float sunSize = 1.6f;
    Color sun = Color::Rgb(0xFFF6DC), glow = Color::Rgb(0xFFE9BF);
    Color zenith = Color::Rgb(0x1D4F96), middle = Color::Rgb(0x6FA2D0), horizon = Color::Rgb(0xD2E2EA);
    /// Below the horizon, where land or sea is far away.
    Color ground = Color::Rgb(0x7FA3BC);
    /// How much of the sky has high thin clouds, and how tall the banks of far clouds are (0 to 1).
    float wisps = 0.45f, banks = 0.5f;
    Color cloud = Color::Rgb(0xFFFFFF), cloudShade = Color::Rgb(0x9DB2C8);
    float stars = 0;

    void Describe(Fields& fields);
    /// "day", "sunset" or "night"; day for any other name.
    static SkyRecipe Preset(std::string_view name);
    /// From the scene to the sun; its light shines the other way.
    Vector3 SunDirection() const;
};

/// Six square pictures as graphics devices take cube maps: right, left, up, down, forward, back.
std::array<Picture, 6> PaintSky(const SkyRecipe& recipe, int size);
/// The colour in one direction.
Color SkyColor(const SkyRecipe& recipe, Vector3 direction);
/// The same for many, faster.
void SkyColors(const SkyRecipe& recipe, std::span<const Vector3> directions, std::span<Color> colors);

}  // namespace Art
