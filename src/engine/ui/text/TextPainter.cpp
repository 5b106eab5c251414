/*
 * Turns a laid-out text into quads of a brush, with y growing upwards. Draw makes up to three
 * passes over the same lines, for the shadow, the outline and the letters themselves, and a Layer
 * tells the shared code how a pass differs. A pass goes through the letters of a line, then adds
 * its strokes and dots. Glyphs end in DrawGlyph, which rounds size and position to a few steps so
 * that pictures can be reused. The atlas holds their pixels under a packed key, and the font store
 * remembers their measures.
 */
#include "engine/ui/text/TextPainter.h"

#include "engine/ui/Atlas.h"
#include "engine/ui/BrushMesh.h"

namespace Engine {
namespace {

using Letter = ShapedText::Letter;

/// Maximum size of letter pictures. Larger letters are stretched.
constexpr float LargestPixels = 320;
/// Smaller letters are drawn at quarter-pixel positions, because their distances would look uneven otherwise.
constexpr float FinePixels = 40;

// Packs the choices that determine a glyph's picture into one number. Below the fixed top bit are
// 12 bits for the face, 16 for the glyph, 12 for the size in eighths, 2 for the shift in quarters,
// one each for bold and slant, and the outline in eighths. The fields don't overlap because
// DrawGlyph limits the size to 320, which gives 2560 here, and the outline to 40, which gives 320.
uint64_t KeyOf(const FontChoice& font, uint32_t glyph, const LetterSize& size) {
    return 1ull << 63 | uint64_t(font.face->Id() & 0xFFF) << 50 | uint64_t(glyph & 0xFFFF) << 34 |
           uint64_t(size.pixels * 8) << 22 | uint64_t(size.shift * 4) << 20 | uint64_t(size.bolder) << 19 |
           uint64_t(size.slanted) << 18 | uint64_t(size.outline * 8);
}

float InEighths(float value) {
    return std::floor(value * 8 + 0.5f) / 8;
}
}  // namespace

// The painter keeps references to the brush and the lines, so both must outlive it.
TextPainter::TextPainter(Brush& brush, Vector2 topLeft, const TextLayout& layout)
    : brush(brush), topLeft(topLeft), lines(layout.Lines()), store(FontStore::Of(brush.world)) {}

void TextPainter::Draw(const TextPaint& paint) {
    Layer layer{.textColor = paint.color, .letters = paint.visibleLetters};
    // An invisible outline counts as none, so that it doesn't widen the shadow either.
    float outline = paint.outline.a > 0 ? paint.outlineWidth : 0;
    if (paint.shadow.a > 0) {
        layer.color = paint.shadow;
        layer.outline = outline;
        layer.offset = paint.shadowOffset;
        DrawLayer(layer);
    }
    if (outline > 0) {
        layer.color = paint.outline;
        layer.outline = outline;
        layer.offset = {};
        DrawLayer(layer);
    }
    layer.color = std::nullopt;
    layer.outline = 0;
    layer.offset = {};
    DrawLayer(layer);
}

void TextPainter::DrawLayer(const Layer& layer) {
    // Spaces don't use up the limit, but pictures do. With a limit of 3, "a bcd" shows a, b and c.
    int left = layer.letters < 0 ? INT_MAX : layer.letters;
    for (const TextLines::Line& line : lines.Lines()) {
        for (uint32_t i = line.from; i < line.to; ++i) {
            if (lines.text.Letters()[i].kind == Letter::Space) continue;
            if (left-- <= 0) return;
            DrawLetter(layer, line, i);
        }
        DrawStrokes(layer, line);
        if (line.dots && lines.GetDots().font.face) {
            const LetterLook& look = lines.PartOfDots(line).look;
            auto& dots = lines.GetDots();
            DrawGlyph(dots.font, dots.glyph, look.size, PlaceOf(layer, line, line.endX, look.rise), layer.outline,
                      ColorOf(layer, look));
        }
    }
}

Color TextPainter::ColorOf(const Layer& layer, const LetterLook& look) const {
    Color own = look.color.value_or(layer.textColor);
    // The alpha of the whole text also fades letters that have their own colour. With 0.5 for the
    // text, 0.5 for the own colour and 1 for the look, the result is 0.25.
    float alpha = look.alpha * (look.color ? own.a * layer.textColor.a : own.a);
    return layer.color ? layer.color->WithAlpha(layer.color->a * alpha) : own.WithAlpha(alpha);
}

Vector2 TextPainter::PlaceOf(const Layer& layer, const TextLines::Line& line, float x, float rise) const {
    return topLeft + Vector2{x, rise * lines.Factor() - lines.BaselineOf(line)} + layer.offset;
}

void TextPainter::DrawLetter(const Layer& layer, const TextLines::Line& line, uint32_t index) {
    const ShapedText& text = lines.text;
    const Letter& letter = text.Letters()[index];
    const Markup::Part& part = text.PartOf(letter);
    Vector2 place = PlaceOf(layer, line, lines.XOf(index), part.look.rise);
    float size = part.look.size * lines.Factor();
    Color color = ColorOf(layer, part.look);
    if (letter.kind == Letter::Sprite) {
        // Pictures between letters have neither a shadow nor an outline.
        if (layer.color) return;
        const LineSprite& sprite = text.GetMarkup().sprites[size_t(part.sprite)];
        // The text's alpha is multiplied in when drawing, so a tint with its colour starts opaque.
        // Otherwise the alpha would count twice.
        Color tint = sprite.color.value_or(sprite.tinted ? color.WithAlpha(1) : Color::White);
        // At an odd level, text runs from right to left, so the gap after the picture lies on its
        // left side.
        const float gap = text.GapAfter(letter) * lines.Factor(), left = letter.level % 2 ? gap : 0;
        Rect rect{place.x + left, place.y + SpriteBottom * size, letter.width * lines.Factor() - gap,
                  SpriteHeight * size};
        brush.Draw(rect, Sprite(sprite.name), tint.WithAlpha(tint.a * color.a));
        return;
    }
    const FontChoice& font = text.FontOf(letter);
    // Coloured pictures keep their own colours. Only their shadows and outlines have those of the text.
    if (!layer.color && font.face && font.face->File()->hasPictures) color = Color::White.WithAlpha(color.a);
    for (uint32_t i = letter.firstGlyph; i < letter.firstGlyph + letter.glyphCount; ++i) {
        const Glyph& glyph = text.Glyphs()[i];
        DrawGlyph(font, glyph.id, part.look.size, place + Vector2{glyph.x, glyph.y} * size, layer.outline, color);
        place.x += glyph.advance * size;
    }
}

void TextPainter::DrawGlyph(const FontChoice& font, uint32_t glyph, float fontSize, Vector2 at, float outline,
                            Color color) {
    float scale = brush.scale, wanted = fontSize * lines.Factor() * scale;
    if (wanted < 1 || color.a <= 0) return;
    LetterSize size{
        .pixels = InEighths(std::min(wanted, LargestPixels)), .bolder = font.bolder, .slanted = font.slanted};
    // A size of 640 pixels is drawn at 320 and stretched by 2. An outline of 8 pixels is then
    // drawn with 4, because the stretching doubles it.
    float stretch = wanted > LargestPixels ? wanted / LargestPixels : 1;
    size.outline = std::min(InEighths(outline * scale / stretch), LargestPixels / 8);
    Vector2 pixel = at * scale;
    if (stretch == 1) {
        float steps = size.pixels < FinePixels && !font.face->File()->hasPictures ? 4 : 1;
        // With quarter steps, 10.3 is rounded to 10.25, which gives pixel 10 and a shift of 0.25,
        // while 10.9 gives pixel 11 without a shift. The shift is part of the key, so a glyph can
        // have up to four pictures per size.
        float x = std::floor(pixel.x * steps + 0.5f) / steps;
        pixel = {std::floor(x), std::floor(pixel.y + 0.5f)};
        size.shift = x - pixel.x;
    }

    uint64_t key = KeyOf(font, glyph, size);
    auto known = store.drawn.find(key);
    // A width of 0 marks a glyph without pixels, which needs neither another drawing nor a tile.
    if (known != store.drawn.end() && known->second.width == 0) return;
    // Known measures don't imply a tile. If Add failed before, for instance, the glyph is drawn
    // again.
    const Atlas::Tile* tile = known == store.drawn.end() ? nullptr : brush.atlas.Find(key);
    if (!tile) {
        LetterPicture picture = font.face->Draw(glyph, size);
        known = store.drawn
                    .insert_or_assign(key, FontStore::Drawn{int16_t(picture.left), int16_t(picture.bottom),
                                                            int16_t(picture.width), int16_t(picture.height)})
                    .first;
        if (picture.width == 0) return;
        tile = brush.atlas.Add(key, picture.width, picture.height, picture.rows);
        if (!tile) return;
    }
    const FontStore::Drawn& drawn = known->second;
    Vector2 low = (pixel + Vector2{float(drawn.left), float(drawn.bottom)} * stretch) / scale;
    Vector2 high = low + Vector2{float(drawn.width), float(drawn.height)} * (stretch / scale);
    float u = tile->x, v = tile->y, uEnd = u + float(tile->width), vEnd = v + float(tile->height);
    uint32_t packed = PackColor(color);
    BrushMesh::Vertex* out = brush.mesh.AddQuad(nullptr, stretch == 1);
    out[0] = {low, {u, v}, packed};
    out[1] = {{low.x, high.y}, {u, vEnd}, packed};
    out[2] = {high, {uEnd, vEnd}, packed};
    out[3] = {{high.x, low.y}, {uEnd, v}, packed};
}

// Joins neighbouring letters of the same part and level into a run and draws one bar under or
// through it. With a limit on the letters, there are no strokes.
void TextPainter::DrawStrokes(const Layer& layer, const TextLines::Line& line) {
    if (layer.letters >= 0) return;
    const ShapedText& text = lines.text;
    for (uint32_t from = line.from; from < line.to;) {
        const Letter& first = text.Letters()[from];
        uint32_t end = from;
        float left = lines.XOf(from), right = left;
        for (; end < line.to && text.Letters()[end].part == first.part && text.Letters()[end].level == first.level;
             ++end) {
            // In a run from right to left the positions fall, so both ends have to be searched.
            left = std::min(left, lines.XOf(end));
            right = std::max(right, lines.XOf(end) + text.Letters()[end].width * lines.Factor());
        }
        from = end;
        const LetterLook& look = text.PartOf(first).look;
        const FontChoice& font = text.FontOf(first);
        if (!font.face || (!Has(look.style, FontStyle::Underline) && !Has(look.style, FontStyle::Strikethrough))) {
            continue;
        }
        const FontFace::Measures& measures = font.face->GetMeasures();
        float size = look.size * lines.Factor(), pixel = brush.Pixel();
        // Whole pixels, but at least one: a stroke of 1.6 pixels becomes 2, one of 0.3 becomes 1.
        float thickness = std::max(std::round(measures.stroke * size / pixel), 1.0f) * pixel;
        auto draw = [&](float height) {
            Vector2 place = PlaceOf(layer, line, left, look.rise);
            float y = std::round((place.y + height * size) / pixel) * pixel, more = layer.outline;
            brush.Fill({place.x - more, y - more, right - left + 2 * more, thickness + 2 * more}, ColorOf(layer, look));
        };
        if (Has(look.style, FontStyle::Underline)) draw(measures.underline);
        if (Has(look.style, FontStyle::Strikethrough)) draw(measures.capHeight * 0.42f);
    }
}

void Brush::Draw(Vector2 topLeft, const TextLayout& text, Color tint) {
    TextPainter(*this, topLeft, text).Draw({.color = tint});
}

}  // namespace Engine
