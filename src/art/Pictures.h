#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Picture.h"

namespace Art {
using namespace Engine;

/// Draws one of the UI's pictures by its name, `height` pixels high. Icons are white and partly transparent, so that
/// they can be tinted; goods and badges have colours of their own. These names are known:
///     icon-…, missile_…, shard_…          icons and goods; a tier at the end (missile_fast_2) is ignored
///     frame-common … frame-legendary      the card behind goods of a rarity
///     frame-coins, frame-diamonds         the card behind currency
///     Flags/…                             a globe with an aspect ratio of 3:2; FlagPicture has the flags of countries
///     Ranks/CPT                           the insignia of a rank; plain CPT works too
///     Ranks/Grade3                        the grade of a rank, to be shown over its insignia
///     gamepad-Xbox-South                  a gamepad button; see GamepadButtons.h
///     shape-3, symbol-12                  parts of a clan's badge
///     decal-…, paintjob-…                 an emblem, or a pattern that can be tiled; every name gives a different one
///     sheet-flame                         an animated flame: 4 × 4 frames
///     shadow_Thumbnail                    the aircraft model "shadow"
///     dart+paintjob-…_Thumbnail           an aircraft model with a paint job
///     missile_fast_Portrait               a realistic picture of a missile, not an icon
///     crate-C48A14-FFE69A                 a crate with panels and lights in these colours
///     MapTexture_desert_payload           the map of an environment, from above
///     game-icon                           the icon of the game itself, as in content/icon.png
///     background-…                        a wide background for a screen; with the name of a map, a view over it
/// Any other name gives a question mark.
Picture DrawPicture(std::string_view name, int height);

/// Returns the names of all pictures that have a drawing of their own, except the grades of ranks and some of the
/// gamepad buttons.
std::vector<std::string> PictureNames();

}  // namespace Art
