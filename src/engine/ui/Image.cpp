/*
 * Draws sprites and textures into a graphic's rectangle and derives the preferred size from them.
 * Setters that change what OnDraw produces call Redraw, and those that swap the picture or texture
 * also call Resized. Image places the picture first, then cuts it with half-planes for covering
 * and partial fills; RawImage maps part of a texture onto a single quad.
 */
#include "engine/ui/Image.h"

#include "engine/ui/Brush.h"
#include "engine/ui/SpriteStore.h"
#include "engine/world/World.h"

namespace Engine {
namespace {
const RegisterComponents<Image, RawImage> registered;

/// Size of icons that have no size of their own.
constexpr float IconSize = 64;

// Centres a rectangle of the given proportions (width / height) on the area. In a 200 x 100 area,
// a square becomes 100 x 100 at an offset of 50, 0, or with `cover` 200 x 200 at 0, -50. The
// minimum size avoids dividing by zero.
Rect Fitted(const Rect& area, float proportions, bool cover) {
    float width = std::max(area.width, 1e-3f), height = std::max(area.height, 1e-3f);
    if ((width / height > proportions) == cover)
        height = width / proportions;
    else
        width = height * proportions;
    return {area.x + (area.width - width) / 2, area.y + (area.height - height) / 2, width, height};
}
}  // namespace

void Image::SetPicture(Sprite value) {
    if (picture == value) return;
    picture = std::move(value);
    Redraw();
    Resized();
}
void Image::SetFit(Fit value) {
    fit = value;
    Redraw();
}
void Image::SetFill(Fill value) {
    fill = value;
    Redraw();
}
void Image::SetFillAmount(float value) {
    value = Clamp01(value);
    if (fillAmount == value) return;
    fillAmount = value;
    // Without a direction, OnDraw would ignore the amount and draw everything.
    if (fill == Fill::None) fill = Fill::Right;
    Redraw();
}

void Image::OnDraw(Brush& brush) {
    const Rect& area = brush.Area();
    Rect rect = area;
    if (fit != Fit::Stretch && picture) rect = Fitted(area, brush.Proportions(picture), fit == Fit::Cover);

    using Side = Brush::HalfPlane;
    std::vector<Side> sides;
    if (fit == Fit::Cover) {
        // A half-plane keeps the points whose dot product with the normal is at least the given
        // distance, so {-1, 0} with -Right() means x <= Right().
        sides = {{{1, 0}, area.x}, {{-1, 0}, -area.Right()}, {{0, 1}, area.y}, {{0, -1}, -area.Top()}};
    }
    if (fill == Fill::None || fillAmount >= 1) {
        if (sides.empty()) return brush.Draw(rect, picture);
        return brush.DrawWithin(sides, rect, picture, Color::White);
    }
    if (fillAmount <= 0) return;
    auto draw = [&](std::initializer_list<Side> more) {
        std::vector<Side> all = sides;
        all.insert(all.end(), more);
        brush.DrawWithin(all, rect, picture, Color::White);
    };
    switch (fill) {
        case Fill::Right:
            return draw({{{-1, 0}, -(area.x + area.width * fillAmount)}});
        case Fill::Left:
            return draw({{{1, 0}, area.Right() - area.width * fillAmount}});
        case Fill::Up:
            return draw({{{0, -1}, -(area.y + area.height * fillAmount)}});
        case Fill::Down:
            return draw({{{0, 1}, area.Top() - area.height * fillAmount}});
        default:
            break;
    }
    // Fills around the centre, starting at the top: first one half, then the other.
    Vector2 center = area.Center();
    float turn = fill == Fill::Clockwise ? 1.0f : -1.0f;
    float angle = fillAmount * 2 * Pi;
    auto side = [&](Vector2 normal) { return Side{normal, Dot(normal, center)}; };
    // Clockwise at 0.25, the angle is 90 degrees and the normal {0, 1}: together with the right
    // half, that leaves the upper right quarter.
    Side behindHand = side({-std::cos(angle) * turn, std::sin(angle)});
    Side firstHalf = side({turn, 0}), secondHalf = side({-turn, 0});
    // Beyond half a turn, the visible part isn't an intersection of half-planes any more, hence
    // two draws.
    if (fillAmount <= 0.5f) return draw({firstHalf, behindHand});
    draw({firstHalf});
    draw({secondHalf, behindHand});
}

float Image::PreferredWidth() {
    if (auto& texture = picture.GetTexture()) return float(texture->Width()) * picture.Part().width;
    // Shapes from the Style stretch to any size, so they request none.
    if (picture.Name().empty() || Style::Of(GetWorld()).FindShape(picture.Name())) return 0;
    const Picture& drawn = SpriteStore::Of(GetWorld()).Get(picture.Name(), IconSize).drawn.picture;
    // Icons are 64 high and as wide as their proportions demand: one of 48 x 24 requests 128.
    return drawn.height == 0 ? IconSize : IconSize * float(drawn.width) / float(drawn.height);
}
float Image::PreferredHeight(float) {
    if (auto& texture = picture.GetTexture()) return float(texture->Height()) * picture.Part().height;
    return PreferredWidth() > 0 ? IconSize : 0;
}

void Image::Describe(Fields& fields) {
    Graphic::Describe(fields);
    fields("picture", picture)("fit", fit)("fill", fill)("fillAmount", fillAmount);
}

void RawImage::SetTexture(std::shared_ptr<Texture> value) {
    if (texture == value) return;
    texture = std::move(value);
    Redraw();
    Resized();
}
void RawImage::SetUvRect(Rect value) {
    if (uvRect == value) return;
    uvRect = value;
    Redraw();
}

void RawImage::OnDraw(Brush& brush) {
    if (!texture) return;
    const Rect &a = brush.Area(), &uv = uvRect;
    const Vector2 corners[4] = {{a.x, a.y}, {a.x, a.Top()}, {a.Right(), a.Top()}, {a.Right(), a.y}};
    const Vector2 reads[4] = {{uv.x, uv.y}, {uv.x, uv.Top()}, {uv.Right(), uv.Top()}, {uv.Right(), uv.y}};
    const Color colors[4];
    brush.Quad(corners, reads, colors, texture);
}

float RawImage::PreferredWidth() {
    // A negative width mirrors the texture, but needs just as much room.
    return texture ? float(texture->Width()) * std::abs(uvRect.width) : 0;
}
float RawImage::PreferredHeight(float) {
    return texture ? float(texture->Height()) * std::abs(uvRect.height) : 0;
}

}  // namespace Engine
