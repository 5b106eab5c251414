/*
 * Paints antialiased shapes into a picture. Paint, Cut and Place set the state that the following
 * shapes use. Each shape hands Fill an area and a function that returns the distance to its edge,
 * negative inside; Fill turns this into coverage for each pixel and blends. Shapes use coordinates
 * whose pivot is (50, 50), which the frame moves, turns and scales before unit converts them to
 * pixels. Outline differs: it works on the pixels painted so far, so it must come after the
 * shapes.
 */
#include "engine/generate/Painter.h"

#include <algorithm>
#include <cmath>

#include "engine/generate/StableMath.h"

namespace Engine {

Painter& Painter::Paint(Color from, Color to) {
    low = from;
    high = to;
    // Also ends an earlier Cut.
    cutting = false;
    return *this;
}

Painter& Painter::Cut() {
    cutting = true;
    return *this;
}

// Turns around (50, 50), which ends up at middle. Positive angles turn the y axis towards the x
// axis.
Vector2 Painter::Frame::Out(Vector2 p) const {
    p = p - Vector2{50, 50};
    return middle + Vector2{p.x * cosine + p.y * sine, p.y * cosine - p.x * sine} * scale;
}

// Undoes Out in reverse order, so both must change together. The scale must not be 0.
Vector2 Painter::Frame::In(Vector2 p) const {
    p = (p - middle) / scale;
    return Vector2{p.x * cosine - p.y * sine, p.y * cosine + p.x * sine} + Vector2{50, 50};
}

Painter::Frame Painter::Placed(Vector2 middle, float scale, float degrees) const {
    float c = Stable::Cos(degrees * DegreesToRadians), s = Stable::Sin(degrees * DegreesToRadians);
    // Scales multiply and angles add up, by the formulas for the cosine and sine of a sum.
    return {base.Out(middle), base.scale * scale, base.cosine * c - base.sine * s, base.sine * c + base.cosine * s};
}

Painter& Painter::Place(Vector2 middle, float scale, float degrees) {
    // Starts from base each time, so repeated calls replace each other and don't pile up.
    frame = Placed(middle, scale, degrees);
    return *this;
}

template <class Distance>
void Painter::Fill(Vector2 areaLow, Vector2 areaHigh, Distance distance) {
    Vector2 first{1e9f, 1e9f}, last{-1e9f, -1e9f};
    // A turned area needs all four corners to find the range of pixels that it touches.
    for (Vector2 corner : {areaLow, areaHigh, Vector2{areaLow.x, areaHigh.y}, Vector2{areaHigh.x, areaLow.y}}) {
        Vector2 p = frame.Out(corner);
        first = {std::min(first.x, p.x), std::min(first.y, p.y)};
        last = {std::max(last.x, p.x), std::max(last.y, p.y)};
    }
    // Leaves a margin of a pixel for the soft edge and stays within the picture.
    int left = std::max(int(first.x * unit) - 1, 0), right = std::min(int(last.x * unit) + 2, picture.width);
    int bottom = std::max(int(first.y * unit) - 1, 0), top = std::min(int(last.y * unit) + 2, picture.height);
    for (int y = bottom; y < top; ++y) {
        // The colour runs over the height of the whole picture, not of the shape, so all shapes
        // share one gradient.
        float height = (float(y) + 0.5f) / float(picture.height);
        Color color = Lerp(low, high, height);
        for (int x = left; x < right; ++x) {
            Vector2 p = frame.In(Vector2{float(x) + 0.5f, float(y) + 0.5f} / unit);
            // Converts the distance to pixels and fades over one pixel: half a pixel inside gives
            // 1, the edge itself 0.5, half a pixel outside 0. The distance must therefore be true
            // to scale near the edge.
            float cover = Clamp01(0.5f - distance(p) * frame.scale * unit);
            if (cover <= 0) continue;
            uint32_t& pixel = picture.At(x, y);
            Color under = UnpackColor(pixel);
            if (cutting) {
                // Lowers only the opacity and keeps the colour.
                pixel = PackColor(under.WithAlpha(under.a * (1 - cover)));
                continue;
            }
            // The colours aren't multiplied by alpha, so the new one is weighted by its part of
            // the result: 0.5 over 0.5 gives an alpha of 0.75 and a weight of 0.667. The lower
            // limit avoids 0 / 0.
            float over = color.a * cover, alpha = over + under.a * (1 - over);
            pixel = PackColor(Lerp(under, color, over / std::max(alpha, 1e-6f)).WithAlpha(alpha));
        }
    }
}

void Painter::Circle(Vector2 center, float radius) {
    Vector2 reach{radius, radius};
    Fill(center - reach, center + reach, [=](Vector2 p) { return Distance(p, center) - radius; });
}

void Painter::Ring(Vector2 center, float radius, float width) {
    Vector2 reach{radius + width, radius + width};
    Fill(center - reach, center + reach,
         [=](Vector2 p) { return std::fabs(Distance(p, center) - radius) - width / 2; });
}

void Painter::Arc(Vector2 center, float radius, float width, float from, float to) {
    // Angles start at the y axis and grow towards the x axis. From must not be greater than to.
    float half = (to - from) / 2 * DegreesToRadians, turn = (from + to) / 2 * DegreesToRadians;
    Vector2 axis{Stable::Sin(turn), Stable::Cos(turn)}, end{Stable::Sin(half), Stable::Cos(half)};
    Vector2 reach{radius + width, radius + width};
    Fill(center - reach, center + reach, [=](Vector2 p) {
        Vector2 way = p - center;
        // Rotates the point so that the middle of the arc points up, and mirrors it so that both halves coincide.
        Vector2 q{std::fabs(way.x * axis.y - way.y * axis.x), Dot(way, axis)};
        // True if the point lies within the arc's angle, where the distance to the circle counts.
        // Beyond it, the distance to the end point makes a round cap.
        bool beside = q.x * end.y - q.y * end.x <= 0;
        return (beside ? std::fabs(Length(way) - radius) : Distance(q, end * radius)) - width / 2;
    });
}

void Painter::Line(Vector2 from, Vector2 to, float width) {
    Vector2 reach{width, width}, way = to - from;
    Fill(Vector2{std::min(from.x, to.x), std::min(from.y, to.y)} - reach,
         Vector2{std::max(from.x, to.x), std::max(from.y, to.y)} + reach, [=](Vector2 p) {
             // Finds the closest place on the line, from 0 to 1. If both ends coincide, the lower
             // limit prevents a division by 0, and a dot remains.
             float along = Clamp01(Dot(p - from, way) / std::max(Dot(way, way), 1e-6f));
             return Distance(p, from + way * along) - width / 2;
         });
}

void Painter::Box(Vector2 center, Vector2 size, float rounding) {
    Fill(center - size / 2, center + size / 2, [=](Vector2 p) {
        // Measures from a box that is smaller by the rounding, which is subtracted again at the
        // end, so the size includes the rounded corners. In the middle of a 20 by 10 box with
        // rounding 2, out is (-8, -3) and the distance -3 - 2 = -5.
        Vector2 out{std::fabs(p.x - center.x) - size.x / 2 + rounding,
                    std::fabs(p.y - center.y) - size.y / 2 + rounding};
        return Length(Vector2{std::max(out.x, 0.0f), std::max(out.y, 0.0f)}) + std::min(std::max(out.x, out.y), 0.0f) -
               rounding;
    });
}

// Needs at least one point. The rounding grows the shape outwards, unlike in Box.
void Painter::Polygon(std::span<const Vector2> points, float rounding) {
    Vector2 first = points[0], last = points[0], reach{rounding, rounding};
    for (Vector2 p : points) {
        first = {std::min(first.x, p.x), std::min(first.y, p.y)};
        last = {std::max(last.x, p.x), std::max(last.y, p.y)};
    }
    Fill(first - reach, last + reach, [=](Vector2 p) {
        float nearest = 1e9f;
        bool inside = false;
        for (size_t i = 0, j = points.size() - 1; i < points.size(); j = i++) {
            Vector2 a = points[i], b = points[j], edge = b - a, way = p - a;
            Vector2 off = way - edge * Clamp01(Dot(way, edge) / std::max(Dot(edge, edge), 1e-6f));
            nearest = std::min(nearest, Dot(off, off));
            // Counts the edges that a ray towards +x crosses; an odd number means inside. An edge
            // includes only one of its ends, so a shared corner isn't counted twice, and level
            // edges are skipped before the division.
            if ((a.y > p.y) != (b.y > p.y) && p.x < (b.x - a.x) * (p.y - a.y) / (b.y - a.y) + a.x) inside = !inside;
        }
        return std::sqrt(nearest) * (inside ? -1.0f : 1.0f) - rounding;
    });
}

void Painter::Symmetric(std::initializer_list<Vector2> rightHalf, float rounding) {
    std::vector<Vector2> points(rightHalf);
    // Goes backwards, so that the outline continues round the other side. Points on the axis
    // aren't repeated: (50, 90) and (70, 10) gain only (30, 10).
    for (size_t i = points.size(); i-- > 0;) {
        if (points[i].x != 50) points.push_back({100 - points[i].x, points[i].y});
    }
    Polygon(points, rounding);
}

void Painter::Outline(Color color, float width) {
    const float reach = width * unit;
    const int most = int(std::ceil(reach + 0.5f));
    // Collects the outline separately, because the picture must stay unchanged while its opacity
    // is still being read.
    std::vector<float> rim(picture.pixels.size());
    auto cover = [&](int x, int y) {
        const bool outside = x < 0 || y < 0 || x >= picture.width || y >= picture.height;
        return outside ? 0 : UnpackColor(picture.At(x, y)).a;
    };
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            const float own = cover(x, y);
            // Only the edge of a shape reaches beyond it.
            if (own == 0 || (own == 1 && cover(x - 1, y) == 1 && cover(x + 1, y) == 1 && cover(x, y - 1) == 1 &&
                             cover(x, y + 1) == 1)) {
                continue;
            }
            for (int v = std::max(y - most, 0); v <= std::min(y + most, picture.height - 1); ++v) {
                for (int u = std::max(x - most, 0); u <= std::min(x + most, picture.width - 1); ++u) {
                    const float share = own * Clamp01(reach + 0.5f - Length(Vector2{float(u - x), float(v - y)}));
                    float& there = rim[size_t(v) * size_t(picture.width) + size_t(u)];
                    // Keeps the strongest share rather than the sum, so that neighbouring pixels
                    // don't thicken the soft rim.
                    there = std::max(there, share);
                }
            }
        }
    }
    for (size_t i = 0; i < rim.size(); ++i) {
        const Color over = UnpackColor(picture.pixels[i]);
        // Blends the outline behind the picture: opaque pixels stay as they are, and soft edges
        // are filled up with its colour.
        const float alpha = over.a + color.a * rim[i] * (1 - over.a);
        picture.pixels[i] = PackColor(Lerp(color, over, over.a / std::max(alpha, 1e-6f)).WithAlpha(alpha));
    }
}

void Painter::Star(Vector2 center, float outer, float inner, int count, float rounding) {
    std::vector<Vector2> points;
    // Alternates between outer and inner points, beginning straight up. A count of 5 gives ten
    // points, 36° apart; it must be at least 1, because Polygon needs a point.
    for (int i = 0; i < count * 2; ++i) {
        float turn = float(i) * Pi / float(count);
        points.push_back(center + Vector2{Stable::Sin(turn), Stable::Cos(turn)} * (i % 2 ? inner : outer));
    }
    Polygon(points, rounding);
}

}  // namespace Engine
