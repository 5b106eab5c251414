/*
 * Turns shapes, pictures and lines into coloured quads of a BrushMesh. Boxes, discs and rings take
 * their corners from a white tile in the atlas, which is made for the current scale and coloured
 * by the vertices. Boxes and pictures are both cut into 3 × 3 slices and drawn by DrawSlices,
 * while lines and arcs consist of strips with transparent rims. Clipping collects the quads in a
 * temporary mesh, cuts them there and copies the rest. Quads without a texture use atlas
 * coordinates in texels; the others range from 0 to 1.
 */
#include "engine/ui/Brush.h"

#include "engine/ui/BrushMesh.h"
#include "engine/ui/SpriteStore.h"

namespace Engine {
namespace {

/// Returns the distance from a point to the outline of a box, negative inside. The box's lower left corner is at the
/// origin, and its other corners are ignored.
float DistanceFromCorner(Vector2 point, BoxShape::Corner corner, float radius) {
    // The cut runs along x + y = radius, and the factor, 1 / √2, turns the difference into a
    // distance. With a radius of 10, the point (2, 2) is 6 * 0.707 = 4.24 outside.
    if (corner == BoxShape::Corner::Cut) {
        return std::max({-point.x, -point.y, (radius - point.x - point.y) * 0.70710678f});
    }
    // Near the corner, the outline is a circle around (radius, radius). With a radius of 10, the
    // origin is 14.14 - 10 = 4.14 outside.
    if (point.x < radius && point.y < radius) return Length(point - Vector2{radius, radius}) - radius;
    return std::max(-point.x, -point.y);
}

/// The smooth corner of a box. It is drawn into the atlas once and then reused.
struct CornerTile {
    BoxShape::Corner corner;
    // In pixels, not in units. DrawBox rounds them to quarters, so Key can store them without
    // loss.
    float radius, thickness, blur;

    /// Returns the number of pixels that the soft edge covers outside the box.
    int Margin() const { return 1 + int(std::ceil(blur)); }
    // The last texel lies beyond the corner and its soft edge. DrawBox stretches it over the rest
    // of the box. A radius of 8 without blur needs 1 + 8 + 1 = 10 texels.
    int Size() const { return Margin() + int(std::ceil(std::max(radius, thickness) + blur)) + 1; }
    // Packs the shape into one number, with lengths in quarter pixels: a radius of 8 is stored as
    // 32. All users of the atlas share its keys, so other tiles must not use the same values.
    uint64_t Key() const {
        auto part = [](float value) { return uint64_t(value * 4 + 0.5f) & 0x3FFF; };
        return 1ull << 62 | uint64_t(corner) << 48 | part(radius) << 32 | part(thickness) << 16 | part(blur);
    }
    // Returns how much of a pixel is covered. Without blur, the edge is a ramp of one pixel, with
    // 0.5 on the outline. With blur, a smooth curve runs from `blur` outside to `blur` inside: for
    // a blur of 4, a distance of 2 gives t = 0.25 and a cover of about 0.16.
    float Cover(float distance) const {
        if (blur <= 0) return Clamp01(0.5f - distance);
        float t = Clamp01((blur - distance) / (2 * blur));
        return t * t * (3 - 2 * t);
    }
    const Atlas::Tile* In(Atlas& atlas) const {
        if (auto known = atlas.Find(Key())) return known;
        int size = Size();
        std::vector<uint32_t> rows;
        rows.reserve(size_t(size) * size_t(size));
        for (int y = 0; y < size; ++y) {
            for (int x = 0; x < size; ++x) {
                // The box's corner lies `Margin()` texels inside the tile, and each texel is
                // measured at its middle.
                Vector2 point{float(x - Margin()) + 0.5f, float(y - Margin()) + 0.5f};
                float distance = DistanceFromCorner(point, corner, radius);
                float cover = Cover(distance);
                // Subtracting the same outline, moved inwards, leaves only the border. With a
                // thickness of 2, a depth of 1 gives 1 - 0, and a depth of 3 gives 1 - 1 = 0.
                if (thickness > 0) cover -= Cover(distance + thickness);
                rows.push_back(0x00FFFFFFu | uint32_t(Clamp01(cover) * 255 + 0.5f) << 24);
            }
        }
        return atlas.Add(Key(), size, size, rows);
    }
};

// Keeps the number of different tiles small while a box changes its size: 2.6 becomes 2.5.
float InQuarters(float value) {
    return std::floor(value * 4 + 0.5f) / 4;
}
}  // namespace

void Brush::Quad(std::span<const Vector2, 4> corners, std::span<const Vector2, 4> uv, std::span<const Color, 4> colors,
                 const std::shared_ptr<Texture>& texture) {
    // The pointer is valid only until the next AddQuad, which may move the vertices. These quads
    // don't snap, since moving single corners to whole pixels would bend thin or tilted strips.
    BrushMesh::Vertex* out = mesh.AddQuad(texture, false);
    for (size_t i = 0; i < 4; ++i) out[i] = {corners[i], texture ? uv[i] : atlas.White(), PackColor(colors[i])};
}

void Brush::Fill(const Rect& rect, Color bottom, Color top) {
    BrushMesh::Vertex* out = mesh.AddQuad(nullptr, true);
    uint32_t low = PackColor(bottom), high = PackColor(top);
    out[0] = {{rect.x, rect.y}, atlas.White(), low};
    out[1] = {{rect.x, rect.Top()}, atlas.White(), high};
    out[2] = {{rect.Right(), rect.Top()}, atlas.White(), high};
    out[3] = {{rect.Right(), rect.y}, atlas.White(), low};
}

void Brush::DrawSlices(const Slice& s, Color bottom, Color top, float from, float to) {
    // Colours are computed at the edges of the rows, so that the gradient continues across all
    // three. With an empty range, everything gets `bottom`.
    auto colorAt = [&](float y) { return PackColor(to > from ? Lerp(bottom, top, (y - from) / (to - from)) : bottom); };
    for (int row = 0; row < 3; ++row) {
        // Leaves out slices without a size. A picture without borders thus needs only one quad.
        if (s.y[row + 1] - s.y[row] <= 1e-4f) continue;
        uint32_t low = colorAt(s.y[row]), high = colorAt(s.y[row + 1]);
        for (int column = 0; column < 3; ++column) {
            if (s.x[column + 1] - s.x[column] <= 1e-4f || (s.hollow && row == 1 && column == 1)) continue;
            BrushMesh::Vertex* out = mesh.AddQuad(s.texture, true);
            const float *u = s.u[column], *v = s.v[row];
            out[0] = {{s.x[column], s.y[row]}, {u[0], v[0]}, low};
            out[1] = {{s.x[column], s.y[row + 1]}, {u[0], v[1]}, high};
            out[2] = {{s.x[column + 1], s.y[row + 1]}, {u[1], v[1]}, high};
            out[3] = {{s.x[column + 1], s.y[row]}, {u[1], v[0]}, low};
        }
    }
}

void Brush::DrawBox(const Rect& rect, const BoxShape& shape, float thickness, float blur, Color bottom, Color top) {
    // Half of the shorter side, in pixels, limits the radius so that opposite corners can't
    // overlap. A box of 100 × 20 at scale 2 allows 20 pixels.
    float half = std::min(rect.width, rect.height) / 2 * scale;
    if (half <= 0) return;
    CornerTile corner{shape.corner, InQuarters(std::min(shape.radius * scale, half)),
                      InQuarters(std::min(thickness * scale, half)), InQuarters(blur * scale)};
    // Keeps thin borders at least one pixel wide at small scales.
    if (thickness > 0) corner.thickness = std::max(corner.thickness, 1.0f);
    const Atlas::Tile* tile = corner.In(atlas);
    if (!tile) return;
    float margin = float(corner.Margin()) / scale;
    Slice slice;
    // The middle of a thin border is transparent and needs no quad. A border that nearly reaches
    // the centre must still fill it.
    slice.hollow = thickness > 0 && corner.thickness + 1 < half;
    auto cut = [&](float low, float high, int begin, auto& edges, auto& read) {
        // Small boxes use only the part of the tile that fits into half of their size. In a large
        // one, from -1 to 101 at scale 1 with 10 texels, the edges are -1, 8, 92 and 101.
        const float room = std::min(float(corner.Size()), (high - low) / 2 * scale);
        // The corner consists of whole texels, because edges that fall between two pixels are moved. The rest of the
        // box shows the middle of the next texel. At its edges, boxes that are tilted or growing would also show the
        // texel beyond it, which belongs to another tile.
        const float size = std::max(std::ceil(room) - 1, 0.0f);
        const float inner = float(begin) + size;
        edges[0] = low;
        edges[1] = low + size / scale;
        edges[2] = high - size / scale;
        edges[3] = high;
        // The last slice reads the tile backwards, so that one corner serves all four.
        read[0][0] = read[2][1] = float(begin);
        read[0][1] = read[2][0] = inner;
        read[1][0] = read[1][1] = inner + 0.5f;
    };
    cut(rect.x - margin, rect.Right() + margin, tile->x, slice.x, slice.u);
    cut(rect.y - margin, rect.Top() + margin, tile->y, slice.y, slice.v);
    // The gradient covers the box itself, without the margin for the soft edge.
    DrawSlices(slice, bottom, top, rect.y, rect.Top());
}

void Brush::Draw(const Rect& rect, const BoxShape& shape, Color tint) {
    // The order matters: the fill covers the shadow, and the border covers the edge of the fill.
    if (shape.shadow.a > 0) {
        Rect below{rect.x + shape.shadowOffset.x, rect.y + shape.shadowOffset.y, rect.width, rect.height};
        DrawBox(below, shape, 0, shape.shadowSize, shape.shadow * tint, shape.shadow * tint);
    }
    Color top = shape.top.value_or(shape.fill);
    if (shape.fill.a > 0 || top.a > 0) DrawBox(rect, shape, 0, 0, shape.fill * tint, top * tint);
    if (shape.borderWidth > 0 && shape.border.a > 0) {
        DrawBox(rect, shape, shape.borderWidth, 0, shape.border * tint, shape.border * tint);
    }
}

float Brush::Proportions(const Sprite& picture) const {
    if (auto& texture = picture.GetTexture()) {
        // Only the used part counts: half the width of a 512 × 256 texture has the proportions 1.
        float height = float(texture->Height()) * picture.Part().height;
        return height == 0 ? 1 : float(texture->Width()) * picture.Part().width / height;
    }
    if (picture.Name().empty() || Style::Of(world).FindShape(picture.Name())) return 1;
    // The picture is requested at the height of the whole area, and its size in whole pixels gives
    // the result.
    const Picture& drawn = SpriteStore::Of(world).Get(picture.Name(), area.height * scale).drawn.picture;
    return drawn.height == 0 ? 1 : float(drawn.width) / float(drawn.height);
}

void Brush::Draw(const Rect& rect, const Sprite& picture, Color tint) {
    // An empty sprite is a plain rectangle in the tint's colour.
    if (!picture) return Fill(rect, tint);
    Slice slice;
    Edges borders = picture.Borders();
    Rect part = picture.Part();
    float width = 0, height = 0;  // size of the part, in texels
    float perTexelX = 1, perTexelY = 1;
    float unit = 1;  // units per texel, for the borders
    if (auto& texture = picture.GetTexture()) {
        slice.texture = texture;
        width = float(texture->Width()) * part.width;
        height = float(texture->Height()) * part.height;
        perTexelX = 1 / float(texture->Width());
        perTexelY = 1 / float(texture->Height());
    } else {
        // A shape of the style takes precedence over a stored picture with the same name.
        if (const BoxShape* shape = Style::Of(world).FindShape(picture.Name())) return Draw(rect, *shape, tint);
        auto& entry = SpriteStore::Of(world).Get(picture.Name(), rect.height * scale);
        const Picture& drawn = entry.drawn.picture;
        width = float(drawn.width);
        height = float(drawn.height);
        borders = entry.drawn.borders;
        // Borders are in texels of the drawn picture. If 100 texels fill a height of 50 units, a
        // border of 10 texels takes 5 units.
        unit = rect.height / height;
        // An entry with its own texture is read from 0 to 1. Otherwise the picture is copied into
        // the atlas, where coordinates are texels and `perTexelX` and `perTexelY` stay 1.
        if (entry.texture) {
            slice.texture = entry.texture;
            part = {0, 0, 1, 1};
            perTexelX = 1 / width;
            perTexelY = 1 / height;
        } else {
            const Atlas::Tile* tile = atlas.Find(entry.key);
            if (!tile) tile = atlas.Add(entry.key, drawn.width, drawn.height, drawn.pixels);
            if (!tile) return;
            part = {float(tile->x), float(tile->y), float(tile->width), float(tile->height)};
        }
    }
    auto cut = [&](float low, float size, float begin, float texels, float perTexel, float first, float last,
                   auto& edges, auto& read) {
        // Shrinks the borders if they don't both fit: 20 and 20 texels on 30 units are scaled by
        // 0.75 to 15 each, which leaves nothing for the middle.
        float fit = std::min(unit, first + last > 0 ? size / (first + last) : unit);
        float places[4] = {0, first * fit, size - last * fit, size};
        float reads[4] = {begin, begin + first * perTexel, begin + (texels - last) * perTexel,
                          begin + texels * perTexel};
        for (int i = 0; i < 4; ++i) edges[i] = low + places[i];
        for (int i = 0; i < 3; ++i) read[i][0] = reads[i], read[i][1] = reads[i + 1];
    };
    cut(rect.x, rect.width, part.x, width, perTexelX, borders.left, borders.right, slice.x, slice.u);
    cut(rect.y, rect.height, part.y, height, perTexelY, borders.bottom, borders.top, slice.y, slice.v);
    DrawSlices(slice, tint, tint, 0, 0);
}

void Brush::DrawWithin(const Rect& clip, const std::function<void(Brush& brush)>& draw) {
    // The right and upper sides are negated, because a half plane keeps values from its limit
    // upwards: x <= 5 becomes -x >= -5.
    const HalfPlane sides[] = {{{1, 0}, clip.x}, {{-1, 0}, -clip.Right()}, {{0, 1}, clip.y}, {{0, -1}, -clip.Top()}};
    DrawWithin(sides, draw);
}

// Cuts each quad by one side after another. A quad that lies outside a side loses all its corners,
// passes the other sides unchanged and adds nothing to the mesh.
void Brush::DrawWithin(std::span<const HalfPlane> sides, const std::function<void(Brush& brush)>& draw) {
    BrushMesh whole;
    // Uses the same scale and atlas, so that the quads are the same as without clipping. Calls can
    // be nested, since this brush can clip again.
    Brush inner(area, scale, whole, atlas, world);
    draw(inner);
    using Vertex = BrushMesh::Vertex;
    auto between = [](const Vertex& a, const Vertex& b, float t) {
        Color color = Lerp(UnpackColor(a.color), UnpackColor(b.color), t);
        return Vertex{Lerp(a.position, b.position, t), Lerp(a.uv, b.uv, t), PackColor(color)};
    };
    std::vector<Vertex> shape, cut;
    size_t first = 0;
    for (const BrushMesh::Part& part : whole.parts) {
        // Parts follow each other in the vertex list, so `first` continues from one part to the
        // next.
        for (size_t end = first + part.vertexCount; first < end; first += 4) {
            shape.assign(&whole.vertices[first], &whole.vertices[first] + 4);
            bool isWhole = true;
            for (const HalfPlane& side : sides) {
                cut.clear();
                const auto isInside = [&](const Vertex& one) { return Dot(one.position, side.normal) >= side.from; };
                if (std::ranges::all_of(shape, isInside)) continue;
                isWhole = false;
                for (size_t i = 0; i < shape.size(); ++i) {
                    const Vertex &a = shape[i], &b = shape[(i + 1) % shape.size()];
                    float beyondA = Dot(a.position, side.normal) - side.from;
                    float beyondB = Dot(b.position, side.normal) - side.from;
                    if (beyondA >= 0) cut.push_back(a);
                    // Adds a corner where an edge crosses the line. If its ends are 3 inside and 1
                    // outside, the crossing is at 3 / (3 + 1) = 0.75 of the way, and position,
                    // texture coordinates and colour are mixed there.
                    if ((beyondA >= 0) != (beyondB >= 0)) cut.push_back(between(a, b, beyondA / (beyondA - beyondB)));
                }
                std::swap(shape, cut);
            }
            // Splits the clipped polygon into quads that share its first corner. The last one may be a triangle.
            for (size_t i = 1; i + 1 < shape.size(); i += 2) {
                // Quads that were cut don't snap, because that would move the cut edge away from
                // the line.
                Vertex* out = mesh.AddQuad(part.texture, part.snaps && isWhole);
                out[0] = shape[0];
                out[1] = shape[i];
                out[2] = shape[i + 1];
                // Repeats the last corner if there is none left. Five corners give the quads 0, 1,
                // 2, 3 and 0, 3, 4, 4.
                out[3] = shape[std::min(i + 2, shape.size() - 1)];
            }
        }
    }
}

void Brush::Line(Vector2 from, Vector2 to, float width, Color color) {
    Vector2 along = Normalized(to - from), across = Vector2{-along.y, along.x};
    // A transparent rim of one pixel on both sides makes the edges smooth.
    float pixel = Pixel(), core = std::max(width - pixel, 0.0f) / 2, whole = core + pixel;
    Color clear = color.WithAlpha(0);
    // Lines thinner than a pixel keep the width of their rims and become fainter instead: a
    // quarter of a pixel gets a quarter of the opacity.
    if (width < pixel) color.a *= width / pixel;
    const Vector2 uv[4] = {};
    auto strip = [&](float a, float b, Color ca, Color cb) {
        const Vector2 corners[4] = {from + across * a, from + across * b, to + across * b, to + across * a};
        const Color colors[4] = {ca, cb, cb, ca};
        Quad(corners, uv, colors, nullptr);
    };
    strip(-whole, -core, clear, color);
    if (core > 0) strip(-core, core, color, color);
    strip(core, whole, color, clear);
}

void Brush::Disc(Vector2 center, float radius, Color color) {
    // The box is a square whose radius is half its side, so the corners meet and no straight edges
    // remain.
    BoxShape shape{.radius = radius};
    DrawBox({center.x - radius, center.y - radius, radius * 2, radius * 2}, shape, 0, 0, color, color);
}

void Brush::Ring(Vector2 center, float radius, float width, Color color) {
    BoxShape shape{.radius = radius};
    // The border grows inwards, so `radius` is the outer edge of the ring.
    DrawBox({center.x - radius, center.y - radius, radius * 2, radius * 2}, shape, width, 0, color, color);
}

void Brush::Arc(Vector2 center, float radius, float width, float from, float to, Color color) {
    float pixel = Pixel(), inner = std::max(radius - width, 0.0f);
    // The number of steps grows with the size on screen. At a radius of 40 pixels, a full circle
    // has 60 steps and a quarter has 15.
    int steps = std::max(1, int(std::ceil(std::abs(to - from) / 360 * std::max(12.0f, radius * scale * 1.5f))));
    steps = std::min(steps, 180);
    Color clear = color.WithAlpha(0);
    const Vector2 uv[4] = {};
    auto direction = [&](int step) {
        float angle = (from + (to - from) * float(step) / float(steps)) * DegreesToRadians;
        // Sine for x and cosine for y put 0 degrees at the top and 90 degrees on the right.
        return Vector2{std::sin(angle), std::cos(angle)};
    };
    for (int i = 0; i < steps; ++i) {
        Vector2 a = direction(i), b = direction(i + 1);
        auto band = [&](float low, float high, Color cl, Color ch) {
            const Vector2 corners[4] = {center + a * low, center + a * high, center + b * high, center + b * low};
            const Color colors[4] = {cl, ch, ch, cl};
            Quad(corners, uv, colors, nullptr);
        };
        // If the hole is no larger than a pixel, its soft edge is left out and the solid band
        // starts at `inner`, which is the centre if the width reaches the radius.
        if (inner > pixel) band(inner - pixel / 2, inner + pixel / 2, clear, color);
        band(inner > pixel ? inner + pixel / 2 : inner, radius - pixel / 2, color, color);
        // The rim lies half inside and half outside the radius, so that the arc doesn't look
        // wider.
        band(radius - pixel / 2, radius + pixel / 2, color, clear);
    }
}

}  // namespace Engine
