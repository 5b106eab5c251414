#pragma once

#include <functional>

#include "engine/ui/Brush.h"
#include "libs/html/adapters/RGraphics.h"

namespace Html {

/// Paints a page with the interface's brush.
class PageGraphics final : public RGraphics {
public:
    /// unit: how long one pixel of the page is in the brush's units.
    PageGraphics(Engine::Brush& brush, float unit);

    using RGraphics::DrawRectangle;
    void DrawString(std::string_view text, const RFont& font, RColor color, RPoint point, bool rightToLeft) override;
    void DrawLine(const RPen& pen, RPoint from, RPoint to) override;
    void DrawRectangle(const RBrush& filling, const RRect& rectangle) override;
    void DrawPolygon(const RBrush& filling, std::span<const RPoint> corners) override;
    void DrawImage(const RImage& image, const RRect& destination) override;
    void DrawTiles(const RImage& image, const RRect& area, RPoint origin) override;

private:
    Engine::Vector2 PlaceOf(RPoint point) const;
    Engine::Rect AreaOf(const RRect& rectangle) const;
    /// Calls with a brush that keeps to the clip.
    void Draw(const RRect& extent, const std::function<void(Engine::Brush&)>& draw);
    /// The part of an area that the clip leaves, with a picture of which one copy covers the tile.
    void FillWith(const RImage& image, const RRect& area, const RRect& tile);

    Engine::Brush& brush;
    float unit;
    /// For one painting. Pages may have any number of borders above each other; what is left gets whole lines.
    int dashesLeft = 100'000;
};

}  // namespace Html
