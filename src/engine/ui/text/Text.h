#pragma once

#include <memory>
#include <string>

#include "engine/ui/Graphic.h"
#include "engine/ui/text/TextLayout.h"

namespace Engine {

/// Shows a text. Its look comes from a text style, such as "body", "title" or "caption"; the settings here override it.
/// Tags can format parts of the text: see TextLayout.
class Text : public Graphic {
public:
    const std::string& GetText() const { return text; }
    void SetText(std::string value);
    /// Localization key of the text, which then follows changes of the language. Empty if the text was set directly.
    const std::string& Key() const { return key; }
    void SetKey(std::string value);

    const std::string& StyleName() const { return style; }
    void SetStyle(std::string name);
    float FontSize() const;
    void SetFontSize(float value);
    /// Null restores the style's font.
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
    /// Sets the font size down to which a text shrinks if it doesn't fit; 0 disables shrinking. The default is 60 % of
    /// the normal size, because translations can be longer than the original.
    void SetSmallestSize(float value);
    /// Sets whether tags are interpreted. Disable this for everything that players write, including their names.
    void SetTags(bool value);
    /// Starts lines on the right and mirrors the alignment. Rarely needed, because right-to-left scripts are recognised
    /// automatically.
    bool RightToLeft() const { return rightToLeft; }
    void SetRightToLeft(bool value);
    /// Sets how many letters are drawn; -1 draws all. The hidden letters keep their space.
    void SetVisibleLetters(int value);
    void SetOutline(Color color, float width);
    void SetShadow(Color color, Vector2 offset);

    /// Returns the size that another text would need in this widget. If `width` is greater than 0, lines break at that
    /// width.
    Vector2 Measure(std::string_view other, float width = 0) const;
    /// Returns the text as it is laid out in the current rectangle.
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
    int visibleLetters = -1;
    std::optional<Color> outline, shadow;
    float outlineWidth = 0;
    Vector2 shadowOffset;
    mutable std::unique_ptr<TextLayout> layout;
};

/// Shows a text that is already in display order, for example because other code has prepared a right-to-left script.
/// Draws the letters from left to right, as they come.
class BasicText : public Text {
public:
    BasicText() { asWritten = true; }
};

}  // namespace Engine
