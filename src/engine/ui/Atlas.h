#pragma once

#include <memory>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/render/Texture.h"
#include "engine/ui/Sprite.h"

namespace Engine {

/// The one texture that letters, shapes and small pictures share, so that a whole screen is drawn in a few calls. It
/// grows as it fills; when it can't grow any more, it starts anew.
class Atlas {
public:
    struct Tile {
        int16_t x = 0, y = 0, width = 0, height = 0;
    };

    Atlas();

    /// Changes whenever earlier tiles have become invalid.
    uint32_t Generation() const { return generation; }
    int Size() const { return size; }
    /// Of the current size, with all that was added.
    const Texture* GetTexture();
    /// The middle of an opaque white area.
    Vector2 White() const { return {2, 2}; }

    const Tile* Find(uint64_t key) const {
        auto found = tiles.find(key);
        return found == tiles.end() ? nullptr : &found->second;
    }
    /// Null when it is larger than any atlas may be.
    const Tile* Add(uint64_t key, int width, int height, std::span<const uint32_t> rows);

private:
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
    int changedFrom = 0, changedTo = 0;  // rows that the texture lacks
};

}  // namespace Engine
