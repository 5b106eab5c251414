#pragma once

#include <memory>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/render/Texture.h"
#include "engine/ui/Sprite.h"

namespace Engine {

/// A texture that letters, shapes and small pictures share, so that a whole screen is drawn in a few calls. When it is
/// full, it grows; at its maximum size, it is cleared instead.
class Atlas {
public:
    struct Tile {
        int16_t x = 0, y = 0, width = 0, height = 0;
    };

    Atlas();

    /// Increased when the atlas is cleared, which makes all earlier tiles invalid.
    uint32_t Generation() const { return generation; }
    int Size() const { return size; }
    /// Returns the texture after uploading all tiles that were added since the last call.
    const Texture* GetTexture();
    /// Returns the position of an opaque white pixel, for shapes without a texture.
    Vector2 White() const { return {2, 2}; }

    /// Returns the tile that was added with this key, or null if there is none.
    const Tile* Find(uint64_t key) const {
        auto found = tiles.find(key);
        return found == tiles.end() ? nullptr : &found->second;
    }
    /// Adds a picture with a key of the caller's choice. Returns null if it is too large for an atlas.
    const Tile* Add(uint64_t key, int width, int height, std::span<const uint32_t> rows);

private:
    /// A row of tiles with similar heights.
    struct Shelf {
        int y, height, used;
    };
    void Reset();
    bool Grow();
    bool Place(int width, int height, Tile& tile);

    Picture pixels;
    int size = 0;
    uint32_t generation = 0;
    std::vector<Shelf> shelves;
    std::unordered_map<uint64_t, Tile> tiles;
    std::shared_ptr<Texture> texture;
    int changedFrom = 0, changedTo = 0;  // rows that must still be uploaded
};

}  // namespace Engine
