#include "engine/ui/SpriteStore.h"

#include "engine/render/PictureFile.h"
#include "engine/world/World.h"

namespace Engine {
namespace {
const WorldLocal<SpriteStore> spriteStores;

/// Returns the height for which a picture is drawn. There are only a few; pictures are scaled slightly in between.
int HeightToDraw(float height) {
    for (int step : {16, 24, 32, 48, 64, 96, 128, 192, 256, 384, 512, 768, 1080}) {
        if (height <= float(step) * 1.1f) return step;
    }
    return 1440;
}

/// Largest side of pictures in the atlas. Larger ones would leave no room for letters.
constexpr int LargestInAtlas = 256;

// Marks consist of lines with round ends, in a square from (-1, -1) to (1, 1).
struct Stroke {
    Vector2 from, to;
};
struct Mark {
    std::string_view name;
    std::vector<Stroke> strokes;
};
const std::vector<Mark>& Marks() {
    static const std::vector<Mark> marks{
        {"check", {{{-0.65f, 0.0f}, {-0.2f, -0.45f}}, {{-0.2f, -0.45f}, {0.65f, 0.45f}}}},
        {"close", {{{-0.5f, -0.5f}, {0.5f, 0.5f}}, {{-0.5f, 0.5f}, {0.5f, -0.5f}}}},
        {"arrow-down", {{{-0.5f, 0.25f}, {0, -0.25f}}, {{0, -0.25f}, {0.5f, 0.25f}}}},
        {"arrow-up", {{{-0.5f, -0.25f}, {0, 0.25f}}, {{0, 0.25f}, {0.5f, -0.25f}}}},
        {"arrow-left", {{{0.25f, 0.5f}, {-0.25f, 0}}, {{-0.25f, 0}, {0.25f, -0.5f}}}},
        {"arrow-right", {{{-0.25f, 0.5f}, {0.25f, 0}}, {{0.25f, 0}, {-0.25f, -0.5f}}}},
    };
    return marks;
}

float DistanceTo(const Stroke& stroke, Vector2 point) {
    Vector2 along = stroke.to - stroke.from;
    float share = Clamp01(Dot(point - stroke.from, along) / Dot(along, along));
    return Distance(point, stroke.from + along * share);
}

/// Draws a white shape. `distance` returns the distance from a point to its outline, negative inside.
Picture DrawShape(int height, const std::function<float(Vector2)>& distance) {
    Picture picture(height, height);
    float half = float(height) / 2;
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < height; ++x) {
            Vector2 point{(float(x) + 0.5f) / half - 1, (float(y) + 0.5f) / half - 1};
            picture.At(x, y) = PackColor(Color::White.WithAlpha(Clamp01(0.5f - distance(point) * half)));
        }
    }
    return picture;
}

/// Draws a placeholder for unknown pictures.
DrawnSprite DrawBadge(int height) {
    return {DrawShape(height, [](Vector2 point) {
        Vector2 beyond{std::max(std::abs(point.x) - 0.5f, 0.0f), std::max(std::abs(point.y) - 0.5f, 0.0f)};
        return Length(beyond) - 0.35f;
    })};
}
}  // namespace

std::optional<DrawnSprite> DrawMark(std::string_view name, int height) {
    for (const Mark& mark : Marks()) {
        if (mark.name != name) continue;
        return DrawnSprite{DrawShape(height, [&](Vector2 point) {
            float nearest = 2;
            for (const Stroke& stroke : mark.strokes) nearest = std::min(nearest, DistanceTo(stroke, point));
            return nearest - 0.13f;
        })};
    }
    return {};
}

SpriteStore& SpriteStore::Of(World& world) {
    return spriteStores.Get(world);
}

void SpriteStore::SetSource(SpriteSource value) {
    source = std::move(value);
    entries.clear();
}

const SpriteStore::Entry& SpriteStore::Get(std::string_view name, float height) {
    auto* sizes = entries.Find(name);
    if (!sizes) sizes = &entries[std::string(name)];
    int drawnHeight = HeightToDraw(height);
    if (auto known = sizes->find(drawnHeight); known != sizes->end()) return known->second;
    Entry entry;
    std::optional<DrawnSprite> drawn = DrawMark(name, drawnHeight);
    if (!drawn && source) drawn = source(name, drawnHeight);
    entry.drawn = drawn ? std::move(*drawn) : DrawBadge(drawnHeight);
    entry.key = ++lastKey;
    const Picture& picture = entry.drawn.picture;
    if (std::max(picture.width, picture.height) > LargestInAtlas) entry.texture = MakeTexture(picture);
    return sizes->emplace(drawnHeight, std::move(entry)).first->second;
}

}  // namespace Engine
