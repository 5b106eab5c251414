#pragma once

#include <map>

#include "engine/ui/Atlas.h"

namespace Engine {

class World;

/// The pictures that were asked for by name, each drawn once for every few sizes.
class SpriteStore {
public:
    struct Entry {
        DrawnSprite drawn;
        uint64_t key = 0;
        /// For pictures too large for the atlas.
        std::shared_ptr<Texture> texture;
    };
    static SpriteStore& Of(World& world);

    const SpriteSource& Source() const { return source; }
    void SetSource(SpriteSource value);
    /// height in pixels of the screen.
    const Entry& Get(std::string_view name, float height);

private:
    SpriteSource source;
    /// By name, then by the height that it was drawn for.
    OrderedMap<std::string, std::map<int, Entry>> entries;
    uint64_t lastKey = 0;
};

/// The few marks that widgets themselves need: "check", "close" and "arrow-" with a direction.
std::optional<DrawnSprite> DrawMark(std::string_view name, int height);

}  // namespace Engine
