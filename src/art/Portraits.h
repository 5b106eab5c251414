#pragma once

#include <string_view>

#include "art/JetModel.h"
#include "art/Sky.h"
#include "art/Terrain.h"
#include "engine/base/Picture.h"

/// Paints pictures of models and places without a graphics device.
namespace Art {
using namespace Engine;

/// Paints an aircraft from its front on a transparent background, with an aspect ratio of 8:5. The optional pattern
/// covers the aircraft's colours like a paint job.
Picture PaintJetPortrait(const JetRecipe& recipe, int height, const Picture* pattern = nullptr);

/// Paints the game's own icon for desktops: a climbing jet in front of the sun.
Picture PaintGameIcon(int size);

/// Paints a missile that climbs to the right, on a transparent square. Takes the types that MakeMissile knows.
Picture PaintMissilePortrait(std::string_view type, int height);

/// Paints a crate of goods on a transparent square. Its lid is slightly open, and something shines inside.
Picture PaintCratePortrait(Color panels, Color glow, int height);

/// Paints a view over a map, with an aspect ratio of 16:9.
Picture PaintVista(const TerrainRecipe& terrain, const SkyRecipe& sky, int height);

/// Paints the whole map from above, with north at the top.
Picture PaintMap(const TerrainRecipe& terrain, int size);

}  // namespace Art
