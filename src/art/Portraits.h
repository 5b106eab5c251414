#pragma once

#include <string_view>

#include "art/JetModel.h"
#include "art/Sky.h"
#include "art/Terrain.h"
#include "engine/base/Picture.h"

/// Pictures of models and places, drawn without a graphics device.
namespace Art {
using namespace Engine;

/// An aircraft from its front, in front of nothing; 8 wide to 5 high. A pattern covers its colours; null for none.
Picture PaintJetPortrait(const JetRecipe& recipe, int height, const Picture* pattern = nullptr);

/// A missile of a type that MakeMissile knows, climbing to the right in front of nothing. Square.
Picture PaintMissilePortrait(std::string_view type, int height);

/// A box of goods, its lid ajar over what shines in it. Square.
Picture PaintCratePortrait(Color panels, Color glow, int height);

/// A view over a map from within; 16 wide to 9 high.
Picture PaintVista(const TerrainRecipe& terrain, const SkyRecipe& sky, int height);

/// The whole map from above, north at the top.
Picture PaintMap(const TerrainRecipe& terrain, int size);

}  // namespace Art
