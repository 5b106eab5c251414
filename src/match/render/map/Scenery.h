#pragma once

#include "art/CloudField.h"
#include "art/Sky.h"
#include "art/Terrain.h"
#include "engine/render/Texture.h"
#include "engine/world/Entity.h"

namespace Stratolance::Match {

class SceneLightingVariants;

/// Sides of textures in pixels: the picture of the ground, and each of the sky's six faces.
constexpr int GroundSide = 2048, SkySide = 512;

// Start painting a map's textures on other threads, before its scene loads.
void MakeMapAhead(const std::string& map);
void PaintSkyAhead(const Art::SkyRecipe& sky);

// The functions below create the visible parts of a map. parent must be at the origin.

/// Creates the ground. pictureSize is the side of its colour texture in pixels. terrain must outlive parent.
void ShowLand(Engine::Entity& parent, const std::shared_ptr<const Art::Terrain>& terrain, int pictureSize = GroundSide);
void ShowSea(Engine::Entity& parent);
/// Returns the texture for the shader "Sky". side is the size of each of its six faces in pixels.
std::shared_ptr<Engine::Texture> MakeSkyTexture(const Art::SkyRecipe& recipe, int side);
/// Creates the sun and a lighting variant for each sky. Call ApplySettings to show one of them.
SceneLightingVariants& AddSkies(Engine::Entity& parent, const std::vector<Art::SkyRecipe>& recipes, int side = SkySide);
/// Creates a single sky and its light, and shows it.
void ShowSky(Engine::Entity& parent, const Art::SkyRecipe& recipe, int side = SkySide);
/// Creates the clouds. Call it after the sky, because the sun lights them.
void ShowClouds(Engine::Entity& parent, const Art::CloudRecipe& recipe);
/// Creates the shadows of hills on land, sea and jets. Call it last, because they are drawn only once.
void ShowShadows(Engine::Entity& parent, const Art::Terrain& terrain);

}  // namespace Stratolance::Match
