#pragma once

#include <functional>

#include "engine/ui/Brush.h"
#include "libs/html/adapters/RGraphics.h"

namespace Html {

/// Paints a page with a Brush of the UI.
class PageGraphics final : public RGraphics {
public:
    /// `unit` is the size of a page's pixel in units of the brush.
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
    /// Calls `draw` with a brush that is limited to the clip rectangle.
    void Draw(const RRect& extent, const std::function<void(Engine::Brush&)>& draw);
    /// Fills the visible part of an area with copies of the image. One copy covers `tile`.
    void FillWith(const RImage& image, const RRect& area, const RRect& tile);

    Engine::Brush& brush;
    float unit;
    /// Number of dashes that may still be drawn. Pages can have any number of dashed borders; when the limit is
    /// reached, the rest become solid lines.
    int dashesLeft = 100'000;
};

}  // namespace Html
