#pragma once

#include "engine/ui/Brush.h"
#include "engine/ui/text/TextLines.h"

namespace Engine {

/// The colours and effects with which a text is drawn.
struct TextPaint {
    Color color = Color::White;
    Color outline{0, 0, 0, 0};
    float outlineWidth = 0;
    Color shadow{0, 0, 0, 0};
    Vector2 shadowOffset;
    /// Number of letters to draw; -1 for all.
    int visibleLetters = -1;
};

/// Draws a TextLayout with glyph images from the atlas.
class TextPainter {
public:
    /// `topLeft` is the upper left corner of the layout's area.
    TextPainter(Brush& brush, Vector2 topLeft, const TextLayout& layout);
    void Draw(const TextPaint& paint);

private:
    /// One pass over the text, which draws its shadow, its outline or the letters themselves. `color` replaces the
    /// colours of all letters.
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
