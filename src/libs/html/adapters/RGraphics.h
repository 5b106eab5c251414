#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "libs/html/adapters/RFont.h"
#include "libs/html/adapters/RImage.h"
#include "libs/html/values/Geometry.h"
#include "libs/html/values/RColor.h"

namespace Html {

enum class RDashStyle { Solid, Dash, Dot };

struct RPen {
    RColor color;
    double width = 1;
    RDashStyle dashStyle = RDashStyle::Solid;
};

/// Fills an area with one colour or a gradient between two. The angle is the gradient's direction in degrees: 0 is to
/// the right, 90 is down.
struct RBrush {
    RBrush(RColor color) : color(color), end(color) {}
    RBrush(RColor color, RColor end, double angle) : color(color), end(end), angle(angle) {}

    RColor color, end;
    double angle = 0;
};

/// An outline of lines and rounded corners.
class RGraphicsPath {
public:
    enum class Corner { TopLeft, TopRight, BottomLeft, BottomRight };

    void Start(double x, double y) { points = {{x, y}}; }
    void LineTo(double x, double y) { points.push_back({x, y}); }
    /// Adds a rounded corner with radius `size` that ends at this point.
    void ArcTo(double x, double y, double size, Corner corner);

    bool IsEmpty() const { return points.empty(); }
    const std::vector<RPoint>& Points() const { return points; }

private:
    std::vector<RPoint> points;
};

/// The surface on which a page is painted. Nothing is drawn outside the clip rectangle.
class RGraphics {
public:
    explicit RGraphics(const RRect& initialClip) : clipStack{initialClip} {}
    virtual ~RGraphics() = default;

    const RRect& GetClip() const { return clipStack.back(); }
    void PushClip(const RRect& clip) { clipStack.push_back(clip); }
    void PopClip() { clipStack.pop_back(); }
    /// Restores the initial clip rectangle until ResumeClipping is called.
    void SuspendClipping();
    void ResumeClipping();

    /// `point` is the upper left corner of the text.
    virtual void DrawString(std::string_view text, const RFont& font, RColor color, RPoint point, bool rightToLeft) = 0;
    virtual void DrawLine(const RPen& pen, RPoint from, RPoint to) = 0;
    virtual void DrawRectangle(const RBrush& brush, const RRect& rectangle) = 0;
    /// The polygon must be convex.
    virtual void DrawPolygon(const RBrush& brush, std::span<const RPoint> corners) = 0;
    virtual void DrawImage(const RImage& image, const RRect& destination) = 0;
    /// Fills the area with copies of the image, starting at `origin`.
    virtual void DrawTiles(const RImage& image, const RRect& area, RPoint origin) = 0;

    void DrawRectangle(const RPen& pen, const RRect& rectangle);
    void DrawPath(const RPen& pen, const RGraphicsPath& path);
    void DrawPath(const RBrush& brush, const RGraphicsPath& path) { DrawPolygon(brush, path.Points()); }

private:
    /// Stack of clip rectangles, with the current one at the end. Never empty.
    std::vector<RRect> clipStack;
    std::vector<std::vector<RRect>> suspendedClips;
};

}  // namespace Html
