/*
 * Holds a text with its own settings, lays it out and draws it. Format() combines these settings
 * with the named style on each call, and Shaped() hands the result to one layout that measuring
 * and drawing share. Setters that may alter the text's size go through Changed(), while the others
 * only ask for a redraw. OnDraw() fits the layout to the current rectangle and paints it.
 */
#include "engine/ui/text/Text.h"

#include <cmath>
#include <limits>
#include "engine/ui/text/ContentText.h"

#include "engine/ui/Style.h"
#include "engine/ui/text/TextPainter.h"
#include "engine/world/World.h"

namespace Engine {
namespace {
const RegisterComponents<Text, BasicText> registered;

constexpr float Endless = std::numeric_limits<float>::infinity();
/// Fraction of its size to which a text shrinks by default if it doesn't fit.
constexpr float SmallestShare = 0.6f;
}  // namespace

void Text::Changed() {
    Resized();
    Redraw();
}

void Text::SetText(std::string value) {
    if (text == value) return;
    text = std::move(value);
    key.clear();
    Changed();
}

void Text::SetKey(std::string value) {
    SetText(ReadText("@" + value));
    // Must follow SetText, which clears the key when the text differs. The parameter is a copy, so
    // OnCreate can pass the field itself.
    key = std::move(value);
}

void Text::OnCreate() {
    Graphic::OnCreate();
    // Reads the text for the key again, which replaces a text that was stored along with it.
    if (!key.empty()) SetKey(key);
}

void Text::SetStyle(std::string name) {
    style = std::move(name);
    Changed();
}

float Text::FontSize() const {
    return fontSize ? *fontSize : Style::Of(GetWorld()).Text(style).size;
}

void Text::SetFontSize(float value) {
    fontSize = value;
    Changed();
}

void Text::SetFont(std::shared_ptr<Font> value) {
    font = std::move(value);
    Changed();
}

void Text::SetFontStyle(FontStyle value) {
    fontStyle = value;
    Changed();
}

void Text::SetAlign(Side value) {
    align = value;
    Redraw();
}

void Text::SetWraps(bool value) {
    wraps = value;
    Changed();
}

void Text::SetOverflow(TextOverflow value) {
    overflow = value;
    Redraw();
}

void Text::SetSmallestSize(float value) {
    smallestSize = value;
    Redraw();
}

void Text::SetTags(bool value) {
    if (tags == value) return;
    tags = value;
    Changed();
}

void Text::SetRightToLeft(bool value) {
    if (rightToLeft == value) return;
    rightToLeft = value;
    Changed();
}

// The number goes to the painter and not into the format, so the layout remains that of the whole
// text while letters appear.
void Text::SetVisibleLetters(int value) {
    if (visibleLetters == value) return;
    visibleLetters = value;
    Redraw();
}

void Text::SetOutline(Color color, float width) {
    outline = color;
    outlineWidth = width;
    Redraw();
}

void Text::SetShadow(Color color, Vector2 offset) {
    shadow = color;
    shadowOffset = offset;
    Redraw();
}

Color Text::DefaultColor() const {
    return Style::Of(GetWorld()).Text(style).color;
}

TextFormat Text::Format() const {
    const TextStyle& look = Style::Of(GetWorld()).Text(style);
    TextFormat format;
    format.font = font ? font : FontStore::Of(GetWorld()).Find(look.font);
    format.size = fontSize.value_or(look.size);
    // A size of 20 without a smallest size of its own may shrink to 12. The share applies to the
    // text's own size if it has one, otherwise to the style's.
    format.smallestSize = smallestSize.value_or(format.size * SmallestShare);
    format.style = fontStyle;
    format.letterSpacing = look.spacing;
    format.align = align;
    format.overflow = overflow;
    format.wraps = wraps;
    format.upperCase = look.upperCase;
    format.tags = tags;
    format.rightToLeft = rightToLeft;
    format.asWritten = asWritten;
    return format;
}

Vector2 Text::Measure(std::string_view other, float width) const {
    // Uses a separate layout, so that measuring another text leaves the shared one as it is.
    TextLayout measured;
    measured.Set(other, Format());
    // A width of 0 or less means that there is no limit.
    return measured.Measure(width > 0 ? width : Endless);
}

TextLayout& Text::Shaped() const {
    if (!layout) layout = std::make_unique<TextLayout>();
    // Set on every use, because the style can change without a call to any setter here.
    layout->Set(text, Format());
    return *layout;
}

const TextLayout& Text::Layout() const {
    TextLayout& shaped = Shaped();
    shaped.Fit(GetRect().Size());
    return shaped;
}

float Text::PreferredWidth() {
    return Shaped().Measure(Endless).x;
}

float Text::PreferredHeight(float width) {
    // Without wrapping, the given width has no influence on the height.
    return Shaped().Measure(wraps ? width : Endless).y;
}

void Text::OnDraw(Brush& brush) {
    const TextStyle& look = Style::Of(GetWorld()).Text(style);
    TextPaint paint;
    paint.color = GetColor().WithAlpha(1);
    paint.outline = outline.value_or(look.outline);
    // The width is chosen by the presence of an own outline colour: outlineWidth has no effect
    // while outline is unset. The shadow and its offset work the same way.
    paint.outlineWidth = outline ? outlineWidth : look.outlineWidth;
    paint.shadow = shadow.value_or(look.shadow);
    paint.shadowOffset = shadow ? shadowOffset : look.shadowOffset;
    paint.visibleLetters = visibleLetters;
    TextPainter(brush, {brush.Area().x, brush.Area().Top()}, Layout()).Draw(paint);
}

void Text::Describe(Fields& fields) {
    Graphic::Describe(fields);
    fields("text", text)("key", key)("style", style)("fontSize", fontSize)("fontStyle", fontStyle)("align", align);
    fields("overflow", overflow)("wraps", wraps)("smallestSize", smallestSize)("tags", tags);
    fields("rightToLeft", rightToLeft);
    fields("outline", outline)("outlineWidth", outlineWidth)("shadow", shadow)("shadowOffset", shadowOffset);
}

}  // namespace Engine
