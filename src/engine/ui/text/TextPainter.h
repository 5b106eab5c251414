#pragma once

#include "engine/ui/Brush.h"
#include "engine/ui/text/TextLines.h"

namespace Engine {

/// What a text is drawn with besides its letters.
struct TextPaint {
    Color color = Color::White;
    Color outline{0, 0, 0, 0};
    float outlineWidth = 0;
    Color shadow{0, 0, 0, 0};
    Vector2 shadowOffset;
    /// Only so many letters; -1 means all.
    int visibleLetters = -1;
};

/// Draws the letters of a TextLayout from the atlas, each on whole pixels.
class TextPainter {
public:
    /// topLeft is the corner of the layout's area.
    TextPainter(Brush& brush, Vector2 topLeft, const TextLayout& layout);
    void Draw(const TextPaint& paint);

private:
    /// One layer: the letters themselves or the lines around them, perhaps all in one colour.
    struct Layer {
        std::optional<Color> color;
        Color textColor;
        float outline = 0;
        Vector2 offset;
        int letters;
    };
    void DrawLayer(const Layer& layer);
    void DrawLetter(const Layer& layer, const TextLines::Line& line, uint32_t letter);
    void DrawStrokes(const Layer& layer, const TextLines::Line& line);
    void DrawGlyph(const FontChoice& font, uint32_t glyph, float size, Vector2 at, float outline, Color color);
    Color ColorOf(const Layer& layer, const LetterLook& look) const;
    Vector2 PlaceOf(const Layer& layer, const TextLines::Line& line, float x, float rise) const;

    Brush& brush;
    Vector2 topLeft;
    const TextLines& lines;
    FontStore& store;
};

}  // namespace Engine
