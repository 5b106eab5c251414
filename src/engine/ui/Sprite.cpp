/*
 * Converts edges and sprites to and from JSON, and passes the picture source on to the store of
 * the current world.
 */
#include "engine/ui/Sprite.h"

#include "engine/ui/SpriteStore.h"
#include "engine/world/World.h"

namespace Engine {

void JsonForm<Edges>::Read(const Json& json, Edges& value, JsonReader& reader) {
    if (json.is_array()) {
        // Reads through the address of the first member, so the four floats in Edges must stay
        // adjacent and in this order.
        Detail::ReadComponents(json, "ltrb", &value.left, 4, reader);
    } else {
        float all = 0;
        reader.Read(json, all);
        value = {all, all, all, all};
    }
}
Json JsonForm<Edges>::Write(const Edges& value, const JsonWriter& writer) {
    return {writer.Write(value.left), writer.Write(value.top), writer.Write(value.right), writer.Write(value.bottom)};
}

void JsonForm<Sprite>::Read(const Json& json, Sprite& value, JsonReader& reader) {
    std::string name;
    reader.Read(json, name);
    value = Sprite(std::move(name));
}
Json JsonForm<Sprite>::Write(const Sprite& value, const JsonWriter&) {
    // Keeps only the name; a sprite's texture, part and borders are not written.
    return value.Name();
}

void SetSpriteSource(SpriteSource source) {
    SpriteStore::Of(World::Current()).SetSource(std::move(source));
}

const SpriteSource& GetSpriteSource() {
    return SpriteStore::Of(World::Current()).Source();
}

}  // namespace Engine
