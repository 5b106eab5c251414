/*
 * Packs small pictures into one square picture in memory and copies it to a texture on request.
 * Add finds room on a shelf, a row of tiles, and widens the range of changed rows; GetTexture
 * uploads that range and empties it. Without room, the square doubles, and at its largest size all
 * tiles are dropped. Whoever keeps a tile must therefore compare the generation before using it
 * again.
 */
#include "engine/ui/Atlas.h"

namespace Engine {
namespace {
constexpr int FirstSize = 2048, LargestSize = 4096, Gap = 1;
}

// headless worlds never need the pixels, so they are allocated at first use
Atlas::Atlas() : size(FirstSize), generation(1) {}

void Atlas::Reset() {
    // The first call only allocates the pixels, so no tile becomes invalid.
    if (!pixels.pixels.empty()) ++generation;
    tiles.clear();
    shelves.clear();
    pixels.width = pixels.height = size;
    pixels.pixels.assign(size_t(size) * size_t(size), 0);
    // White() points to the middle of this block, so that filtering reads only white neighbours.
    for (int y = 0; y < 4; ++y) {
        for (int x = 0; x < 4; ++x) pixels.At(x, y) = 0xFFFFFFFF;
    }
    shelves.push_back({0, 4, 4 + Gap});
    changedFrom = 0;
    changedTo = size;
}

// Tiles keep their positions in texels, so the generation stays the same.
bool Atlas::Grow() {
    if (size >= LargestSize) return false;
    Picture larger;
    larger.width = larger.height = size * 2;
    larger.pixels.assign(size_t(larger.width) * size_t(larger.height), 0);
    for (int y = 0; y < size; ++y) std::copy_n(&pixels.At(0, y), size, &larger.At(0, y));
    pixels = std::move(larger);
    size *= 2;
    changedFrom = 0;
    changedTo = size;
    return true;
}

bool Atlas::Place(int width, int height, Tile& tile) {
    Shelf* best = nullptr;
    for (Shelf& shelf : shelves) {
        // Limits the wasted height: a tile of height 10 accepts shelves from 10 to 19. The lowest
        // one that fits wins.
        bool fits = shelf.height >= height && shelf.height <= height + height / 2 + 4 && size - shelf.used >= width;
        if (fits && (!best || shelf.height < best->height)) best = &shelf;
    }
    if (!best) {
        int y = shelves.back().y + shelves.back().height + Gap;
        if (y + height > size || width > size) return false;
        best = &shelves.emplace_back(Shelf{y, height, 0});
    }
    tile = {int16_t(best->used), int16_t(best->y), int16_t(width), int16_t(height)};
    best->used += width + Gap;
    return true;
}

const Atlas::Tile* Atlas::Add(uint64_t key, int width, int height, std::span<const uint32_t> rows) {
    // Allows at most 2047 texels per side. Such a tile fits into a cleared atlas of the largest
    // size, so the loop below ends.
    if (width + Gap > LargestSize / 2 || height + Gap > LargestSize / 2) return nullptr;
    if (pixels.pixels.empty()) Reset();
    Tile tile;
    while (!Place(width, height, tile)) {
        if (!Grow()) Reset();
    }
    for (int y = 0; y < height; ++y) {
        std::copy_n(rows.begin() + ptrdiff_t(y) * width, width, &pixels.At(tile.x, tile.y + y));
    }
    changedFrom = std::min(changedFrom, int(tile.y));
    changedTo = std::max(changedTo, tile.y + height);
    return &(tiles[key] = tile);
}

const Texture* Atlas::GetTexture() {
    if (pixels.pixels.empty()) Reset();
    if (!texture || texture->Width() != size) {
        texture = Texture::Create({.width = size, .height = size}, std::as_bytes(std::span(pixels.pixels)));
    } else if (changedFrom < changedTo) {
        auto rows = std::span(pixels.pixels)
                        .subspan(size_t(changedFrom) * size_t(size), size_t(changedTo - changedFrom) * size_t(size));
        texture->Update(0, changedFrom, size, changedTo - changedFrom, std::as_bytes(rows));
    }
    changedFrom = size;
    changedTo = 0;
    return texture.get();
}

}  // namespace Engine
