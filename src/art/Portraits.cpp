/*
 * Renders 3D scenes on the processor and returns them as pictures: jets, missiles, crates and
 * landscapes, plus a map shaded from terrain heights without a camera. A Studio needs a fixed
 * order of calls: Look and SetLight come first, because Draw projects and lights at once, then
 * Draw for each mesh, and finally Develop, which averages samples into pixels. A landscape adds
 * two steps before Develop: DrawBehind fills the samples that no mesh reached, and Finish adds sea
 * and haze. Portraits of jets and goods skip both, so their surroundings stay transparent.
 */
#include "art/Portraits.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "art/Crate.h"
#include "art/MissileModel.h"
#include "art/Props.h"
#include "art/TerrainMesh.h"
#include "art/TerrainPaint.h"
#include "engine/generate/MeshBuilder.h"
#include "engine/generate/Noise.h"
#include "engine/generate/Painter.h"
#include "engine/generate/ParallelRows.h"
#include "engine/generate/StableMath.h"

namespace Art {

using Stable::SmoothStep;

namespace {

Vector3 ToVector(Color color) {
    return {color.r, color.g, color.b};
}

// Blends the four texels around uv. The picture must be at least 2 × 2, because the clamp ends at
// width - 2 to leave room for the right and upper neighbours. A uv outside 0 to 1 takes the colour
// of the edge; it doesn't wrap.
Vector3 Sample(const Picture& picture, Vector2 uv) {
    // Texel centres lie at half steps: in a picture 4 wide, uv.x = 0.5 gives x = 1.5, an equal mix
    // of columns 1 and 2.
    float x = uv.x * float(picture.width) - 0.5f, y = uv.y * float(picture.height) - 0.5f;
    int column = Clamp(int(x), 0, picture.width - 2), row = Clamp(int(y), 0, picture.height - 2);
    float u = Clamp01(x - float(column)), v = Clamp01(y - float(row));
    auto at = [&](int dx, int dy) { return ToVector(UnpackColor(picture.At(column + dx, row + dy))); };
    return Lerp(Lerp(at(0, 0), at(1, 0), u), Lerp(at(0, 1), at(1, 1), u), v);
}

/// Draws lit triangles on the processor, with a depth test and several samples for each pixel.
class Studio {
public:
    /// Each pixel has `fine` × `fine` samples.
    Studio(int width, int height, int fine = 3) : fine(fine), width(width * fine), height(height * fine) {
        // The parameters hide the members here, so this-> is needed to get the size in samples
        // rather than in pixels.
        colors.resize(size_t(this->width) * size_t(this->height));
        cover.resize(colors.size());
        // Samples that no mesh reaches keep this huge depth, by which PaintVista recognises the
        // sky.
        depths.resize(colors.size(), 1e9f);
    }

    // The field of view is vertical and in degrees. The direction must not be straight up or down,
    // because its cross product with Vector3::Up would then be zero.
    void Look(Vector3 from, Vector3 at, float fieldOfView) {
        eye = from;
        forward = Normalized(at - from);
        right = Normalized(Cross(Vector3::Up, forward));
        up = Cross(forward, right);
        zoom = 1 / Stable::Tan(fieldOfView * DegreesToRadians / 2);
    }

    // The direction must have unit length, because Lit uses its dot product with the normal as the
    // strength of the light.
    void SetLight(Vector3 towardsSun, Vector3 sunColor, Vector3 skyColor, Vector3 groundColor) {
        sun = towardsSun;
        sunLight = sunColor;
        skyLight = skyColor;
        groundLight = groundColor;
    }

    /// Returns a surface's colour on the screen, with light and highlights.
    Vector3 Lit(Vector3 color, Vector3 normal, Vector3 towardsEye, float shine) const {
        float facing = std::max(0.0f, Dot(normal, sun)), above = normal.y * 0.5f + 0.5f;
        // Light from the surroundings depends on the tilt only: a normal pointing up gets all sky,
        // one pointing down all ground, a vertical wall half of each.
        Vector3 light = sunLight * facing + skyLight * above + groundLight * (1 - above);
        float gleam = 0;
        if (shine > 0 && facing > 0)
            gleam = Stable::Pow(std::max(0.0f, Dot(normal, Normalized(sun + towardsEye))), 40) * shine;
        // Squaring the colour roughly turns a screen value into linear light; the square root in
        // `seen` turns the result back.
        Vector3 linear = Scale(Scale(color, color), light) + Vector3{1, 1, 1} * gleam;
        // The division compresses bright light so that highlights don't clip early: 1 becomes
        // sqrt(0.8) ≈ 0.89, and full brightness is reached only at 4/3.
        auto seen = [](float value) { return std::sqrt(value / (1 + value * 0.25f)); };
        return {seen(linear.x), seen(linear.y), seen(linear.z)};
    }

    // Projects each vertex once, then splits the screen, not the triangles, among threads. Each
    // thread walks through all triangles but writes only its own rows, so that colours and depths
    // need no locks and triangles keep their order. The rotation is applied before the position is
    // added.
    void Draw(const Mesh& mesh, const Picture* texture, Vector3 position = {}, Quaternion rotation = {},
              float shine = 0) {
        std::vector<Corner> corners(mesh.vertices.size());
        const auto place = [&](const MeshVertex& vertex) -> Corner {
            Vector3 world = position + rotation * vertex.position, way = world - eye;
            // The lower limit only avoids a division by zero; DrawFace discards triangles with
            // corners that near. At a field of view of 90°, zoom is 1, and a point 10 ahead and 10
            // up lands on the upper edge.
            float depth = Dot(way, forward), scale = zoom / std::max(depth, 1e-4f) * float(height) / 2;
            return {float(width) / 2 + Dot(way, right) * scale, float(height) / 2 + Dot(way, up) * scale, depth, world,
                    rotation * vertex.normal};
        };
        constexpr size_t Batch = 256;
        ParallelRows(int((corners.size() + Batch - 1) / Batch), [&](int begin, int end) {
            const size_t last = std::min(size_t(end) * Batch, corners.size());
            for (size_t i = size_t(begin) * Batch; i < last; ++i) corners[i] = place(mesh.vertices[i]);
        });
        ParallelRows(height, [&](int begin, int end) {
            for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
                const uint32_t* index = &mesh.indices[i];
                DrawFace(corners, mesh, index, texture, shine, begin, end);
            }
        });
    }

    /// Draws the background with paint(directions, colours), wherever nothing was drawn before. One sample for each
    /// pixel is enough, because the background has no hard edges.
    template <class Paint>
    void DrawBehind(Paint paint) {
        // Fills colours but leaves cover and depths alone, so these samples are still transparent
        // to Develop and still count as infinitely far until Finish runs. It must follow the calls
        // of Draw, or it would paint pixels that get covered anyway.
        ParallelRows(height / fine, [&](int begin, int end) {
            std::vector<int> pixels;
            std::vector<Vector3> directions;
            std::vector<Color> painted;
            for (int y = begin * fine; y < end * fine; y += fine) {
                pixels.clear();
                directions.clear();
                for (int x = 0; x + fine <= width; x += fine) {
                    // A pixel at the rim of a mesh is only partly covered and still needs a
                    // background for its other samples.
                    if (IsCovered(x, y)) continue;
                    pixels.push_back(x);
                    directions.push_back(DirectionOf(float(x) + float(fine) / 2, float(y) + float(fine) / 2));
                }
                painted.resize(pixels.size());
                paint(std::span<Vector3>(directions), std::span(painted));
                for (size_t i = 0; i < pixels.size(); ++i) FillBehind(pixels[i], y, ToVector(painted[i]));
            }
        });
    }

    /// Calls paint(direction, depth, colour) for each sample. It can change the colour.
    template <class Paint>
    void Finish(Paint paint) {
        // Runs over covered and empty samples alike, and hands over the depth along the viewing
        // axis, not the distance along the ray.
        ParallelRows(height, [&](int begin, int end) {
            for (int y = begin; y < end; ++y) {
                for (int x = 0; x < width; ++x) {
                    size_t at = size_t(y) * size_t(width) + size_t(x);
                    paint(DirectionOf(float(x) + 0.5f, float(y) + 0.5f), depths[at], colors[at]);
                    // From here on the whole picture is opaque, including the background.
                    cover[at] = 1;
                }
            }
        });
    }

    Picture Develop() const {
        Picture picture(width / fine, height / fine);
        ParallelRows(picture.height, [&](int begin, int end) {
            for (int y = begin; y < end; ++y) {
                for (int x = 0; x < picture.width; ++x) picture.At(x, y) = DevelopPixel(x * fine, y * fine);
            }
        });
        return picture;
    }

    Vector3 eye;

private:
    struct Corner {
        float x, y, depth;
        Vector3 world, normal;
    };

    // Reverses the projection in Draw: takes a position in samples and returns the unit direction
    // from the eye through it. Both must change together. Row 0 is the bottom of the view.
    Vector3 DirectionOf(float x, float y) const {
        return Normalized(forward * zoom + right * ((x - float(width) / 2) / float(height) * 2) +
                          up * (y / float(height) * 2 - 1));
    }

    uint32_t DevelopPixel(int x, int y) const {
        Vector3 sum;
        float covered = 0;
        for (int k = 0; k < fine * fine; ++k) {
            const size_t at = SampleAt(x, y, k);
            if (!cover[at]) continue;
            sum += colors[at];
            ++covered;
        }
        // Dividing by the covered samples only keeps dark fringes off the edges. With 6 of 9
        // samples covered, the colour is the mean of those 6 and the opacity is 0.67.
        if (covered > 0) sum /= covered;
        return PackColor({sum.x, sum.y, sum.z, covered / float(fine * fine)});
    }

    // Takes the lower left sample of a pixel and counts k row by row: with fine = 3, k = 5 is one
    // row up and two columns to the right.
    size_t SampleAt(int x, int y, int k) const { return size_t(y + k / fine) * size_t(width) + size_t(x + k % fine); }
    bool IsCovered(int x, int y) const {
        for (int k = 0; k < fine * fine; ++k) {
            if (!cover[SampleAt(x, y, k)]) return false;
        }
        return true;
    }
    void FillBehind(int x, int y, Vector3 color) {
        for (int k = 0; k < fine * fine; ++k) {
            if (const size_t at = SampleAt(x, y, k); !cover[at]) colors[at] = color;
        }
    }

    // Fills the part of a triangle that lies in rows begin to end - 1. Several threads may run
    // this for the same triangle with different rows.
    void DrawFace(const std::vector<Corner>& corners, const Mesh& mesh, const uint32_t* index, const Picture* texture,
                  float shine, int begin, int end) {
        const Corner &a = corners[index[0]], &b = corners[index[1]], &c = corners[index[2]];
        // Triangles aren't clipped: one corner behind the eye or too near drops the whole
        // triangle.
        if (a.depth < 0.1f || b.depth < 0.1f || c.depth < 0.1f) return;
        int bottom = std::max(begin, int(std::min({a.y, b.y, c.y}))),
            top = std::min(end - 1, int(std::max({a.y, b.y, c.y})));
        if (bottom > top) return;
        // Twice the signed area. Corners in clockwise order, with y pointing up, give a negative
        // value and are drawn. Dividing by it below makes the weights positive inside.
        float area = (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
        if (area >= 0) return;  // seen from behind or edge-on
        int left = std::max(0, int(std::min({a.x, b.x, c.x}))),
            last = std::min(width - 1, int(std::max({a.x, b.x, c.x})));
        for (int y = bottom; y <= top; ++y) {
            for (int x = left; x <= last; ++x) {
                float px = float(x) + 0.5f, py = float(y) + 0.5f;
                // The weights u, v and w belong to a, b and c and add up to 1. Samples exactly on
                // an edge count as inside, so neighbouring triangles leave no gaps.
                float u = ((c.x - b.x) * (py - b.y) - (c.y - b.y) * (px - b.x)) / area;
                float v = ((a.x - c.x) * (py - c.y) - (a.y - c.y) * (px - c.x)) / area, w = 1 - u - v;
                if (u < 0 || v < 0 || w < 0) continue;
                // On the screen, 1 / depth changes evenly, but depth doesn't. Halfway between
                // corners at depths 1 and 3 the depth is 1 / (0.5 / 1 + 0.5 / 3) = 1.5.
                float depth = 1 / (u / a.depth + v / b.depth + w / c.depth);
                size_t at = size_t(y) * size_t(width) + size_t(x);
                // At equal depth, what was drawn first stays.
                if (depth >= depths[at]) continue;
                depths[at] = depth;
                cover[at] = 1;
                // Corrects the weights for perspective, so that textures don't swim across a face.
                // In the example above, 0.5 and 0.5 become 0.75 and 0.25, which still add up to 1.
                u *= depth / a.depth;
                v *= depth / b.depth;
                w *= depth / c.depth;
                const MeshVertex &va = mesh.vertices[index[0]], &vb = mesh.vertices[index[1]],
                                 &vc = mesh.vertices[index[2]];
                // The first corner's colour holds for the whole triangle; only the texture, normal
                // and position are interpolated.
                Vector3 color = ToVector(UnpackColor(va.color));
                if (texture) color = Scale(color, Sample(*texture, va.uv * u + vb.uv * v + vc.uv * w));
                Vector3 normal = Normalized(a.normal * u + b.normal * v + c.normal * w);
                Vector3 world = a.world * u + b.world * v + c.world * w;
                colors[at] = Lit(color, normal, Normalized(eye - world), shine);
            }
        }
    }

    // The size is in samples, not pixels. DevelopPixel, IsCovered and FillBehind expect x and y to
    // be multiples of `fine`.
    int fine, width, height;
    std::vector<Vector3> colors;
    std::vector<float> depths;
    /// 1 for samples on which something was drawn. Not vector<bool>, because several threads write to it.
    std::vector<uint8_t> cover;
    Vector3 forward, right, up, sun{0, 1, 0}, sunLight, skyLight, groundLight;
    float zoom = 1;
};

/// Returns the colour of the sea from above. Shallow water is clear and bright.
Vector3 SeaColor(float depth) {
    // Above the water the depth is negative and counts as 0. At a depth of 17, about 37% of the
    // bright share is left.
    float shallow = Stable::Exp(-std::max(depth, 0.0f) / 17);
    return Vector3{0.07f, 0.26f, 0.41f} + Vector3{0.2f, 0.42f, 0.34f} * shallow;
}

}  // namespace

// Lays a tiled pattern over a jet's texture. The texture's own opacity says how much of the
// pattern shows, and it is kept: at 0 the paint stays as it was, at 1 the pattern replaces it.
static void CoverWith(const Picture& pattern, Picture& paint) {
    constexpr int Scale = 2;  // number of repetitions
    for (int y = 0; y < paint.height; ++y) {
        for (int x = 0; x < paint.width; ++x) {
            const Color own = UnpackColor(paint.At(x, y));
            // With a texture 1024 wide and a pattern 256 wide, x = 600 gives 300, which wraps to
            // column 44.
            const Color over = UnpackColor(pattern.At(x * Scale * pattern.width / paint.width % pattern.width,
                                                      y * Scale * pattern.height / paint.height % pattern.height));
            paint.At(x, y) = PackColor(Lerp(own, over, own.a).WithAlpha(own.a));
        }
    }
}

/// Draws a jet, painted with this texture, in its most detailed form.
static void DrawJet(Studio& studio, const JetModel& jet, const Picture& paint, Quaternion turned = {}) {
    auto& parts = jet.levels[0];
    for (const JetPart& part : parts) {
        Vector3 position = part.position;
        Quaternion rotation = part.rotation;
        // A part is placed relative to its parent, so this climbs the chain and applies each
        // parent's rotation and position in turn. The chain must end with a negative index.
        for (int carrier = part.parent; carrier >= 0; carrier = parts[size_t(carrier)].parent) {
            position = parts[size_t(carrier)].position + parts[size_t(carrier)].rotation * position;
            rotation = parts[size_t(carrier)].rotation * rotation;
        }
        studio.Draw(*part.mesh, &paint, turned * position, turned * rotation, 0.5f);
    }
}

Picture PaintJetPortrait(const JetRecipe& recipe, int height, const Picture* pattern) {
    JetModel jet(recipe);
    Picture paint = PaintJet(recipe, 1024);
    if (pattern) CoverWith(*pattern, paint);
    Studio studio(height * 8 / 5, height);
    float reach = std::max(recipe.length, recipe.wingSpan);
    // The distance grows with the jet, so small and large ones fill the picture equally. The view
    // is about 1.05 times `reach` wide at the jet's distance.
    studio.Look(Vector3{0.95f, 0.55f, 0.9f} * (reach * 1.5f), {0, recipe.finHeight * 0.2f, 0}, 17.5f);
    studio.SetLight(Normalized(Vector3{0.35f, 0.85f, 0.4f}), {2.1f, 2, 1.85f}, {0.55f, 0.62f, 0.72f},
                    {0.3f, 0.3f, 0.32f});
    DrawJet(studio, jet, paint);
    return studio.Develop();
}

/// Puts one picture over another of the same size.
static void Cover(Picture& below, const Picture& above) {
    for (size_t i = 0; i < below.pixels.size(); ++i) {
        const Color over = UnpackColor(above.pixels[i]), under = UnpackColor(below.pixels[i]);
        // The colours aren't multiplied by their opacity, so the mix must be divided by the total.
        // Two layers of 0.5 give an opacity of 0.75, of which the upper one supplies two thirds.
        // Where both are fully transparent, the division would be by zero.
        const float opacity = over.a + under.a * (1 - over.a);
        if (opacity > 0) below.pixels[i] = PackColor(Lerp(under, over, over.a / opacity).WithAlpha(opacity));
    }
}

Picture PaintGameIcon(int size) {
    Painter icon(size, size);
    icon.Paint(Color::Rgb(0x0A2A63), Color::Rgb(0x2F9DF2)).Box({50, 50}, {94, 94}, 21);
    icon.Paint(Color::Rgb(0xFF8420), Color::Rgb(0xFFD765)).Circle({54, 54}, 31);
    icon.Place({50, 50}, 1, 45);
    for (const float side : {-5, 5}) {
        icon.Paint(Color::Rgb(0xFFF3C4)).Polygon({{50 + side - 2.6f, 14}, {50 + side + 2.6f, 14}, {50 + side, -4}});
    }

    JetRecipe recipe = JetRecipe::For("titan");
    recipe.scheme = JetRecipe::Scheme::Plain;
    recipe.primary = Color::Rgb(0xF2F5F8);
    recipe.secondary = Color::Rgb(0xDDE4EA);
    recipe.accent = Color::Rgb(0xF0401E);
    recipe.wingTip *= 1.6f;  // wider wings are easier to see in a small icon
    recipe.stores = 0;
    constexpr int Samples = 5;
    Studio studio(size, size, Samples);
    const Vector3 aside{recipe.length * 0.03f, -recipe.length * 0.03f, 0};
    // Eye and target move by the same offset, which shifts the jet 3% of its length to the right
    // and up without changing the angle. From 8 lengths away, 7.5° shows about 1.05 lengths.
    studio.Look(aside + Vector3{0, 0, recipe.length * 8}, aside, 7.5f);
    studio.SetLight(Normalized(Vector3{0.75f, 0.75f, 0.55f}), {2, 1.9f, 1.75f}, {0.6f, 0.7f, 0.85f},
                    {0.22f, 0.3f, 0.45f});
    const Quaternion climbing = Quaternion::LookRotation({-0.7f, 0.7f, 0.2f}, {0.25f, -0.05f, 1});
    DrawJet(studio, JetModel(recipe), PaintJet(recipe, 1024), climbing);
    Cover(icon.picture, studio.Develop());
    // A member of a local object isn't moved automatically on return; without std::move the pixels
    // would be copied.
    return std::move(icon.picture);
}

// Missiles and crates share this light, so that they look alike side by side.
static void LightGoods(Studio& studio) {
    studio.SetLight(Normalized(Vector3{-0.45f, 0.8f, 0.6f}), {2.2f, 2.1f, 1.95f}, {0.6f, 0.7f, 0.85f},
                    {0.32f, 0.34f, 0.42f});
}

Picture PaintMissilePortrait(std::string_view type, int height) {
    // Thicker than in reality, because the types would be hard to tell apart otherwise.
    constexpr float Thicker = 2.1f;
    // A copy, because the vertices are stretched below.
    Mesh missile = *MakeMissile(type);
    float reach = 0;
    for (MeshVertex& vertex : missile.vertices) {
        vertex.position = Scale(vertex.position, {Thicker, Thicker, 1});
        reach = std::max(reach, std::fabs(vertex.position.z));
    }
    Studio studio(height, height);
    LightGoods(studio);
    const bool salvo = type.starts_with("missile_rapid_fire");
    // Here 16° shows about 2.25 times `reach`, and a missile is at most twice `reach` long. A
    // salvo is wider and needs the larger angle.
    studio.Look({0, 0, reach * 8}, {0, -0.05f * reach, 0}, salvo ? 19.5f : 16.0f);
    const Quaternion climbing = Quaternion::LookRotation({-0.7f, 0.62f, 0.36f}, {0.5f, 0.6f, 0.4f});
    if (salvo) {
        for (float place : {-0.42f, 0.0f, 0.42f}) {
            // The offsets run roughly across the direction of flight, so the three missiles lie
            // side by side.
            studio.Draw(missile, nullptr, Vector3{place, place * 0.9f, 0} * reach, climbing, 0.6f);
        }
    } else {
        studio.Draw(missile, nullptr, {}, climbing, 0.6f);
    }
    return studio.Develop();
}

Picture PaintCratePortrait(Color panels, Color glow, int height) {
    const Crate crate = MakeCrate(panels, glow);
    Studio studio(height, height);
    LightGoods(studio);
    studio.Look({-5.2f, 4.4f, 8}, {0, 0.76f, 0}, 14.5f);
    studio.Draw(*crate.box, nullptr, {}, {}, 0.35f);
    // The lid turns about its own origin, which is put at the hinge, so it stands slightly open.
    studio.Draw(*crate.lid, nullptr, crate.hinge, Quaternion::Euler({-16, 0, 0}), 0.35f);
    return studio.Develop();
}

Picture PaintVista(const TerrainRecipe& from, const SkyRecipe& sky, int height) {
    TerrainRecipe recipe = from;
    recipe.resolution = std::min(recipe.resolution, 512);  // finer terrain is invisible from so far away
    Terrain terrain(recipe);
    Picture paint = PaintTerrain(terrain, 1024);
    Studio studio(height * 16 / 9, height, 2);  // smooth enough from so far away
    Vector3 eye{-3900, 0, -4300};
    // The eye is 420 above the ground or the sea, whichever is higher. It is therefore above sea
    // level, which the intersection with the water in Finish relies on.
    eye.y = std::max(terrain.HeightAt(eye.x, eye.z), 0.0f) + 420;
    const Vector3 middle{500, 240, 600}, ahead = Normalized(middle - eye);
    studio.Look(eye, middle, 46);
    bool dark = sky.stars > 0;
    studio.SetLight(sky.SunDirection(), ToVector(sky.sun) * (dark ? 0.25f : 2.2f),
                    ToVector(sky.middle) * (dark ? 0.6f : 0.9f), ToVector(sky.ground) * 0.4f);
    studio.Draw(*TerrainTile(terrain, 0, 0, terrain.Resolution(), 1), &paint);
    for (const SeaStack& stack : FindSeaStacks(recipe)) {
        Mesh rock;
        Append(rock, *MakeProp(PropKind::SeaStack, int(stack.shape), recipe.rock * 1.2f),
               {stack.place.x, 0, stack.place.y}, {}, stack.height / 100);
        studio.Draw(rock, nullptr);
    }
    studio.DrawBehind([&](std::span<Vector3> directions, std::span<Color> colors) {
        // Beyond the edge of the terrain, rays can miss everything and still point down. They get
        // the sky just above the horizon.
        for (Vector3& direction : directions) direction.y = std::max(direction.y, 0.004f);
        SkyColors(sky, directions, colors);
    });
    bool sea = from.bottom < 0;
    studio.Finish([&](Vector3 direction, float depth, Vector3& color) {
        if (sea && direction.y < 0) {
            // Distance along the ray to the sea at height 0: from an eye at 420, a direction.y of
            // -0.1 gives 4200.
            float way = -eye.y / direction.y;
            Vector3 p = eye + direction * way;
            // Depths are measured along the viewing axis, so the distance must be projected onto
            // it before the comparison. Water also replaces the background beyond the terrain,
            // whose depth is huge.
            if (way * Dot(direction, ahead) < depth) {
                const Vector3 water = SeaColor(-terrain.HeightAt(p.x, p.z)) * (dark ? 0.25f : 1.0f);
                // Water mirrors more at flat angles: 0.08 when seen from straight above, up to
                // 0.68 near the horizon.
                float mirror = 0.08f + 0.6f * Stable::Pow(1 + direction.y, 6);
                color = Lerp(water, ToVector(sky.horizon), mirror);
                depth = way;
            }
        }
        const bool isSky = depth >= 1e8f;
        // The value has opposite meanings. For the sky it is the share of the horizon's colour,
        // which is 1 at the horizon and fades upwards; for land and sea it is the share of their
        // own colour, about 37% at a distance of 17000.
        const float clear = Stable::Exp(isSky ? -std::max(direction.y, 0.0f) / 0.035f : -depth / 17000);
        color = Lerp(color, ToVector(sky.horizon), isSky ? clear : 1 - clear);
    });
    return studio.Develop();
}

/// Returns the terrain with its sea stacks added to the heights. That is precise enough for a view from above.
static Terrain WithSeaStacks(const Terrain& terrain) {
    std::vector<float> heights = terrain.Heights();
    const int side = terrain.Resolution();
    const float spacing = terrain.Spacing(), corner = terrain.SampleArea().x;
    for (const SeaStack& stack : FindSeaStacks(terrain.Recipe())) {
        const float radius = SeaStack::RadiusPerHeight(stack.shape) * stack.height;
        // These limits hold for rows and columns alike, because the sampled area is square and
        // starts at the same coordinate on both axes. They keep the loops near the stack and
        // inside the grid.
        const auto begin = [&](float at) { return std::max(int((at - 1.5f * radius - corner) / spacing), 0); };
        const auto end = [&](float at) { return std::min(int((at + 1.5f * radius - corner) / spacing) + 2, side); };
        for (int row = begin(stack.place.y); row < end(stack.place.y); ++row) {
            for (int column = begin(stack.place.x); column < end(stack.place.x); ++column) {
                const Vector2 p{corner + float(column) * spacing, corner + float(row) * spacing};
                // The noise makes the outline irregular, and differently for each shape.
                const float away = Length(p - stack.place) / radius + 0.3f * Noise(p / 60, stack.shape);
                float& height = heights[size_t(row) * size_t(side) + size_t(column)];
                // Only ever raises the ground. With ground at -20 and a stack of 80, the middle
                // becomes 80, and halfway down the slope, at 0.925, it becomes 30.
                height += std::max(stack.height - height, 0.0f) * (1 - SmoothStep(0.7f, 1.15f, away));
            }
        }
    }
    return Terrain(terrain.Recipe(), heights);
}

Picture PaintMap(const TerrainRecipe& from, int size) {
    TerrainRecipe recipe = from;
    // a terrain finer than the picture would be a waste
    recipe.resolution = std::min(recipe.resolution, std::max(size, 64));
    const Terrain terrain = WithSeaStacks(Terrain(recipe));
    Picture map = PaintTerrain(terrain, size);
    float step = from.size / float(size);
    Vector3 sun = Normalized(Vector3{-0.6f, 0.8f, 0.5f});
    const bool sea = from.bottom < 0;
    // Red-green blind players could hardly see the radar's red marks on brighter sand.
    const float brightness = sea ? 1 : 0.7f;
    ParallelRows(size, [&](int begin, int end) {
        for (int y = begin; y < end; ++y) {
            for (int x = 0; x < size; ++x) {
                // The centre of the pixel, in a world whose origin is the middle of the map.
                Vector2 p = Vector2{float(x) + 0.5f, float(y) + 0.5f} * step - Vector2{from.size, from.size} / 2;
                float height = terrain.HeightAt(p.x, p.y);
                // Flat ground gets 0.4 + 0.85 × 0.72 ≈ 1, so it keeps its painted colour; slopes
                // turned away from the sun go down to 0.4.
                Vector3 land = ToVector(UnpackColor(map.At(x, y))) * brightness *
                               (0.4f + 0.85f * std::max(0.0f, Dot(terrain.NormalAt(p.x, p.y), sun)));
                // Blends the shore over heights from -1.5 to 1.5, with equal parts at 0, instead
                // of a jagged line.
                Vector3 color = sea ? Lerp(SeaColor(-height), land, SmoothStep(-1.5f, 1.5f, height)) : land;
                map.At(x, y) = PackColor({color.x, color.y, color.z, 1});
            }
        }
    });
    return map;
}

}  // namespace Art
