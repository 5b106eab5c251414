/*
 * Draws the background image of a box by finding where one tile lies and which area the tiles
 * cover. The position style gives the tile's origin, and the repeat style narrows the area to one
 * tile's width, height or both. The tiles are then drawn under a clip, which is removed again
 * afterwards.
 */
#include "libs/html/painting/BackgroundImageDrawHandler.h"

#include "engine/base/Text.h"
#include "libs/html/boxes/CssBox.h"

namespace Html {
namespace {

/// Supports the keywords in the position. Of numeric values only 0 is supported; all others count as centred.
RPoint GetLocation(std::string_view position, const RRect& rectangle, RSize tile) {
    const auto has = [&](std::string_view word) { return Engine::FindIgnoringCase(position, word) != position.npos; };
    const bool begins = position.find('0') != position.npos;
    RPoint location{rectangle.x, rectangle.y};
    if (has("left")) {
        location.x += 0.5;
    } else if (has("right")) {
        location.x = rectangle.Right() - tile.width;
    } else if (!begins) {
        // Centres the tile: with a width of 100 and a tile of 20, it starts 40.5 behind the left
        // edge.
        location.x += (rectangle.width - tile.width) * 0.5 + 0.5;
    }
    if (has("top")) return location;
    if (has("bottom")) {
        location.y = rectangle.Bottom() - tile.height;
    } else if (!begins) {
        location.y += (rectangle.height - tile.height) * 0.5 + 0.5;
    }
    return location;
}

}  // namespace

void BackgroundImageDrawHandler::DrawBackgroundImage(RGraphics& graphics, const CssBox& box, const RImage& image,
                                                     const RRect& rectangle) {
    const RSize tile{image.Width(), image.Height()};
    if (tile.width <= 0 || tile.height <= 0) return;
    const RPoint location = GetLocation(box.BackgroundPosition(), rectangle, tile);
    RRect area = rectangle;
    const std::string& repeat = box.BackgroundRepeat();
    // "no-repeat" passes both tests and leaves a single tile. Values not named here, such as
    // "repeat", keep the whole rectangle.
    if (repeat == "no-repeat" || repeat == "repeat-y") {
        area.x = location.x;
        area.width = tile.width;
    }
    if (repeat == "no-repeat" || repeat == "repeat-x") {
        area.y = location.y;
        area.height = tile.height;
    }
    // Intersecting with the current clip keeps the tiles inside the rectangle without uncovering
    // what is already clipped.
    graphics.PushClip(RRect::Intersect(rectangle, graphics.GetClip()));
    graphics.DrawTiles(image, area, location);
    graphics.PopClip();
}

}  // namespace Html
