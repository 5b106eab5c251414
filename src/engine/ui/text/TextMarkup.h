#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/text/TextLayout.h"

namespace Engine {

/// The look of some letters, which tags can change. Lengths are in the text's units.
struct LetterLook {
    float size = 0;
    FontStyle style = FontStyle::Normal;
    /// Without a value, the letters have the text's colour.
    std::optional<Color> color;
    float alpha = 1;
    float spacing = 0;
    /// Distance of the letters above the baseline.
    float rise = 0;
    /// Line height relative to the normal height or, if lineUnits isn't 0, in units.
    float lineShare = 1, lineUnits = 0;
};

/// A picture between letters.
struct LineSprite {
    std::string name;
    std::optional<Color> color;
    /// Tints the picture with the text's colour.
    bool tinted = false;
};

struct MarkupTag;

/// A text in UTF-16 without its tags, and the looks that the tags give to its parts. Each picture is represented by the
/// letter SpriteLetter. Lines end with a newline.
struct Markup {
    struct Part {
        uint32_t begin;  // the part ends where the next one begins
        LetterLook look;
        int sprite = -1;
    };
    std::u16string letters;
    /// Offset of each letter in the source, in bytes, and one more for the end.
    std::vector<uint32_t> places;
    std::vector<Part> parts;
    std::vector<LineSprite> sprites;

    Markup();
    ~Markup();
    /// Parses a text with tags. The language determines the rules for upper case.
    void Read(std::string_view source, const TextFormat& format, const std::string& language);

private:
    void Obey(const MarkupTag& tag, const TextFormat& format, size_t place);
    void BeginPart(int sprite = -1);

    LetterLook look;
    std::vector<MarkupTag> open;
};

constexpr char16_t SpriteLetter = 0xFFFC;

}  // namespace Engine
