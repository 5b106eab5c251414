#pragma once

#include <memory>
#include <string>

#include "engine/ui/Graphic.h"
#include "engine/ui/text/TextLayout.h"

namespace Engine {

/// Writes text. It takes its look from a text style ("body", "title", "caption"…); whatever is set here comes before
/// that. Tags change parts of the text; see TextLayout.
class Text : public Graphic {
public:
    const std::string& GetText() const { return text; }
    void SetText(std::string value);
    /// Shows the text of a key, in another language too, until SetText says something else. Empty without one.
    const std::string& Key() const { return key; }
    void SetKey(std::string value);

    const std::string& StyleName() const { return style; }
    void SetStyle(std::string name);
    float FontSize() const;
    void SetFontSize(float value);
    /// Null brings the style's back.
    void SetFont(std::shared_ptr<Font> value);
    void SetFontStyle(FontStyle value);

    Side Align() const { return align; }
    void SetAlign(Side value);
    /// Breaks lines at the rectangle's width.
    bool Wraps() const { return wraps; }
    void SetWraps(bool value);
    /// What happens to text that doesn't fit.
    TextOverflow Overflow() const { return overflow; }
    void SetOverflow(TextOverflow value);
    /// Shrinks the text, down to smallest, until it fits; 0 switches that off. It is on unless switched off: a longer
    /// translation must not leave its button.
    void SetSmallestSize(float value);
    /// Whether tags in it are obeyed. Switch that off for what players write, their names too.
    void SetTags(bool value);
    /// Lines run from right to left. Texts in such scripts are recognised anyway; this also turns their alignment.
    bool RightToLeft() const { return rightToLeft; }
    void SetRightToLeft(bool value);
    /// Between letters, in hundredths of the font size, and between lines, in shares of their height.
    void SetSpacing(float letters, float lines = 0);
    /// Only so many letters are drawn; the others keep their place. -1 draws all.
    void SetVisibleLetters(int value);
    void SetOutline(Color color, float width);
    void SetShadow(Color color, Vector2 offset);

    /// The size that a text would need in this widget, not wider than width if that is above 0.
    Vector2 Measure(std::string_view other, float width = 0) const;
    /// What is drawn in the present rectangle.
    const TextLayout& Layout() const;

    void OnCreate() override;
    void OnDraw(Brush& brush) override;
    float PreferredWidth() override;
    float PreferredHeight(float width) override;
    void Describe(Fields& fields) override;

protected:
    TextFormat Format() const;
    Color DefaultColor() const override;
    bool DrawsOwnColor() const override { return true; }

    std::string text, key;
    bool asWritten = false;

private:
    void Changed();
    TextLayout& Shaped() const;

    std::string style = "body";
    std::shared_ptr<Font> font;
    std::optional<float> fontSize;
    FontStyle fontStyle = FontStyle::Normal;
    Side align = Side::Left;
    TextOverflow overflow = TextOverflow::Ellipsis;
    bool wraps = true;
    bool tags = true;
    bool rightToLeft = false;
    std::optional<float> smallestSize;
    float letterSpacing = 0, lineSpacing = 0;
    int visibleLetters = -1;
    std::optional<Color> outline, shadow;
    float outlineWidth = 0;
    Vector2 shadowOffset;
    mutable std::unique_ptr<TextLayout> layout;
};

/// A plain text for those who bring letters into their order on the screen themselves: it draws them from left to right
/// as they come.
class BasicText : public Text {
public:
    BasicText() { asWritten = true; }
};

}  // namespace Engine
