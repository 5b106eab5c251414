#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/base/Json.h"
#include "engine/base/Picture.h"
#include "engine/render/Texture.h"

namespace Engine {

/// Widths at the four sides of a rectangle, for example its padding, or the borders that keep their size when a picture
/// is stretched.
struct Edges {
    float left = 0, top = 0, right = 0, bottom = 0;

    constexpr float Horizontal() const { return left + right; }
    constexpr float Vertical() const { return top + bottom; }
    friend constexpr bool operator==(const Edges&, const Edges&) = default;
};

/// JSON form: one number for all four, or [left, top, right, bottom].
template <>
struct JsonForm<Edges> {
    static void Read(const Json& json, Edges& value, JsonReader& reader);
    static Json Write(const Edges& value, const JsonWriter& writer);
};

/// What an Image shows: a part of a texture, or a shape or picture given by name. Shapes such as "panel" are defined in
/// ui/Style.json; pictures such as "icon-soft" are drawn in code. Cheap to copy. An empty sprite is a plain coloured
/// rectangle.
class Sprite {
public:
    Sprite() = default;
    Sprite(std::string name) : name(std::move(name)) {}
    Sprite(const char* name) : name(name) {}
    /// `part` is in fractions of the texture, from 0 to 1; `borders` are in pixels of the texture.
    Sprite(std::shared_ptr<Texture> texture, Rect part = {0, 0, 1, 1}, Edges borders = {})
        : texture(std::move(texture)), part(part), borders(borders) {}

    const std::string& Name() const { return name; }
    const std::shared_ptr<Texture>& GetTexture() const { return texture; }
    Rect Part() const { return part; }
    Edges Borders() const { return borders; }
    explicit operator bool() const { return texture || !name.empty(); }
    friend bool operator==(const Sprite&, const Sprite&) = default;

private:
    std::string name;
    std::shared_ptr<Texture> texture;
    Rect part{0, 0, 1, 1};
    Edges borders;
};

/// JSON form: the sprite's name.
template <>
struct JsonForm<Sprite> {
    static constexpr ValueKind Kind = ValueKind::Other;
    static void Read(const Json& json, Sprite& value, JsonReader& reader);
    static Json Write(const Sprite& value, const JsonWriter& writer);
};

/// A picture drawn in code, and the widths of the borders that keep their size when it is stretched.
struct DrawnSprite {
    Picture picture;
    Edges borders;
};

/// Draws a picture by its name. `height` is the height in pixels at which it will be shown, so that it can be sharp;
/// the result may have another size. Empty if the name is unknown.
using SpriteSource = std::function<std::optional<DrawnSprite>(std::string_view name, int height)>;
/// Sets the source for the current world. It is called once for each name and size.
void SetSpriteSource(SpriteSource source);
/// Returns the source of the current world. Copies of it can be called on any thread.
const SpriteSource& GetSpriteSource();

/// An animated picture.
struct MovingPicture {
    struct Frame {
        Picture picture;
        float seconds = 0.1f;
    };
    std::vector<Frame> frames;

    /// Decodes a GIF into complete frames. Throws if the file is damaged.
    static MovingPicture DecodeGif(std::span<const std::byte> file);
};

}  // namespace Engine
