#pragma once

#include "art/CloudField.h"
#include "art/Sky.h"
#include "art/Terrain.h"
#include "engine/render/Texture.h"
#include "engine/world/Entity.h"

namespace Stratolance::Match {

class SceneLightingVariants;

/// Sides of a map's pictures in pixels: of the ground, and of each of the sky's six.
constexpr int GroundSide = 2048, SkySide = 512;

// Begin on other threads with what a map's scene will soon need.
void MakeMapAhead(const std::string& map);
void PaintSkyAhead(const Art::SkyRecipe& sky);

// What players see of a map, as objects below a parent that stands at the origin.

/// The ground, painted with a picture of that many pixels along each side. The terrain has to outlive the parent.
void ShowLand(Engine::Entity& parent, const std::shared_ptr<const Art::Terrain>& terrain, int pictureSize = GroundSide);
void ShowSea(Engine::Entity& parent);
/// What the shader "Sky" shows; side is that of its six pictures.
std::shared_ptr<Engine::Texture> MakeSkyTexture(const Art::SkyRecipe& recipe, int side);
/// The sun, and one way to light the parent's scene for each of the skies. None of them is shown yet.
SceneLightingVariants& AddSkies(Engine::Entity& parent, const std::vector<Art::SkyRecipe>& recipes, int side = SkySide);
/// The backdrop, and the light that comes from it; side is that of the backdrop's six pictures.
void ShowSky(Engine::Entity& parent, const Art::SkyRecipe& recipe, int side = SkySide);
/// After the sky, whose sun lights them.
void ShowClouds(Engine::Entity& parent, const Art::CloudRecipe& recipe);
/// The shadows that hills throw on land, sea and jets. Last, as they are drawn once.
void ShowShadows(Engine::Entity& parent, const Art::Terrain& terrain);

}  // namespace Stratolance::Match
