#pragma once

#include <map>

#include "engine/ui/Atlas.h"

namespace Engine {

class World;

/// Caches the pictures that the world's SpriteSource has drawn. Each picture is drawn in a few sizes at most.
class SpriteStore {
public:
    struct Entry {
        DrawnSprite drawn;
        /// Key of the picture in the atlas.
        uint64_t key = 0;
        /// Only set for pictures that are too large for the atlas.
        std::shared_ptr<Texture> texture;
    };
    static SpriteStore& Of(World& world);

    const SpriteSource& Source() const { return source; }
    void SetSource(SpriteSource value);
    /// `height` is in pixels of the screen. Unknown names give a placeholder.
    const Entry& Get(std::string_view name, float height);

private:
    SpriteSource source;
    /// By name, then by the height for which the picture was drawn.
    OrderedMap<std::string, std::map<int, Entry>> entries;
    uint64_t lastKey = 0;
};

/// Draws the marks that widgets themselves need: "check", "close", and "arrow-" with a direction. Empty for other
/// names.
std::optional<DrawnSprite> DrawMark(std::string_view name, int height);

}  // namespace Engine
