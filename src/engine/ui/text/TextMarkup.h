#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/text/TextLayout.h"

namespace Engine {

/// How a stretch of letters is written. Lengths are in the text's units.
struct LetterLook {
    float size = 0;
    FontStyle style = FontStyle::Normal;
    /// None: the text's own.
    std::optional<Color> color;
    float alpha = 1;
    float spacing = 0;
    float rise = 0;
    /// In shares of the usual height, unless lineUnits is set.
    float lineShare = 1, lineUnits = 0;
};

/// A picture between letters.
struct LineSprite {
    std::string name;
    std::optional<Color> color;
    /// Takes the text's colour.
    bool tinted = false;
};

struct MarkupTag;

/// A text without its tags, in UTF-16. A picture counts as one letter, SpriteLetter; lines end with \n.
struct Markup {
    struct Part {
        uint32_t begin;  // it ends where the next one begins
        LetterLook look;
        int sprite = -1;
    };
    std::u16string letters;
    /// Where each letter begins in the source; one more for its end.
    std::vector<uint32_t> places;
    std::vector<Part> parts;
    std::vector<LineSprite> sprites;

    Markup();
    ~Markup();
    /// The language decides about upper case.
    void Read(std::string_view source, const TextFormat& format, const std::string& language);

private:
    void Obey(const MarkupTag& tag, const TextFormat& format, size_t place);
    void BeginPart(int sprite = -1);

    LetterLook look;
    std::vector<MarkupTag> open;
};

constexpr char16_t SpriteLetter = 0xFFFC;

}  // namespace Engine
