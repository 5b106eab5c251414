#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Picture.h"

namespace Art {
using namespace Engine;

/// Draws one of the interface's pictures, height pixels high. Glyphs are white or white and half clear, so that they
/// can be tinted; goods and badges have colours of their own. Any name gives a picture:
///     icon-…, missile_…, shard_…          glyphs and goods; a tier at the end (missile_fast_2) is left out
///     frame-common … frame-legendary      the card behind goods of a rarity
///     frame-coins, frame-diamonds         the card behind money
///     Flags/FR                            the country's flag, 3 wide to 2 high
///     Ranks/CPT                           insignia of a rank; in texts just CPT
///     Ranks/Grade3                        a rank's grade, to lie on its insignia
///     gamepad-Xbox-South                  a button of a gamepad; see GamepadButtons.h
///     shape-3, symbol-12                  parts of a clan's badge
///     decal-…, paintjob-…                 an emblem or a pattern that repeats, its own for every name
///     sheet-flame                         a flame that flickers: 4 by 4 pictures
///     shadow_Thumbnail                    the aircraft of that id
///     dart+paintjob-…_Thumbnail           the same in a paint job
///     missile_fast_Portrait               a missile as it is, not as a sign
///     crate-C48A14-FFE69A                 a box with panels and lights in these colours
///     MapTexture_desert_payload           the map of an environment, from above
///     background-…                        a wide backdrop of a screen; of a map when it has a map's name
/// An unknown name gives a question mark.
Picture DrawPicture(std::string_view name, int height);

/// Every name with a drawing of its own; grades only lie on others.
std::vector<std::string> PictureNames();

}  // namespace Art
