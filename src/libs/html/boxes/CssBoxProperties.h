#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "libs/html/adapters/RFont.h"
#include "libs/html/adapters/RTextShadow.h"
#include "libs/html/boxes/CssProperties.h"
#include "libs/html/values/Geometry.h"
#include "libs/html/values/RColor.h"

namespace Html {

/// The styles and the position of a box: all properties as text from the style sheets, and their values in pixels.
/// Values are computed on first use and cached; percentages depend on the current size of the box.
class CssBoxProperties {
public:
    CssBoxProperties();
    virtual ~CssBoxProperties();
    CssBoxProperties(const CssBoxProperties&) = delete;
    CssBoxProperties& operator=(const CssBoxProperties&) = delete;

    /// Getter and setter for each property, such as FontFamily() and SetFontFamily(text). Returned references are valid
    /// until the next property is set.
#define HTML_PROPERTY_MEMBERS(name, css, initial, inheritance)               \
    const std::string& name() const { return texts.Get(CssProperty::name); } \
    void Set##name(std::string text) { Set(CssProperty::name, std::move(text)); }
    HTML_CSS_PROPERTIES(HTML_PROPERTY_MEMBERS)
#undef HTML_PROPERTY_MEMBERS
    const std::string& Get(CssProperty property) const { return texts.Get(property); }
    void Set(CssProperty property, std::string text);

    /// Sets all four borders. Empty parameters change nothing.
    void SetAllBorders(const std::string& style, const std::string& width, const std::string& color);
    /// Adds a grey frame, which marks content that couldn't be loaded.
    void SetErrorBorder();
    /// Copies the properties that children inherit. If `everything` is set, copies all except those marked
    /// CssInheritance::Never.
    void InheritStyle(const CssBoxProperties& from, bool everything = false);
    /// Converts lengths that depend on this box's font to pixels, so that children with other fonts inherit the right
    /// values. Call it after all styles have been set, because it fixes the font.
    void SettleFontLengths();

    /// Size of the screen, on which the units vw and vh depend.
    RSize Screen() const { return screen; }
    void SetScreen(RSize size) { screen = size; }

    /// Returns the font that the box requests. It is determined on the first call; later changes of the font properties
    /// have no effect.
    const RFontImpl& ActualFont();
    const RFontImpl& ActualParentFont();
    double GetEmHeight() { return ActualFont().EmHeight(); }
    /// Returns the text shadow of the box or of the nearest ancestor that has one.
    std::optional<RTextShadowImpl> TextShadows();

    double ActualWidth() { return Length(CssProperty::Width, size.width); }
    double ActualHeight() { return Length(CssProperty::Height, size.height); }
    double ActualPaddingTop() { return Length(CssProperty::PaddingTop, size.width); }
    double ActualPaddingRight() { return Length(CssProperty::PaddingRight, size.width); }
    double ActualPaddingBottom() { return Length(CssProperty::PaddingBottom, size.width); }
    double ActualPaddingLeft() { return Length(CssProperty::PaddingLeft, size.width); }
    double ActualMarginTop() { return Length(CssProperty::MarginTop, size.width); }
    double ActualMarginRight() { return Length(CssProperty::MarginRight, size.width); }
    double ActualMarginBottom() { return Length(CssProperty::MarginBottom, size.width); }
    double ActualMarginLeft() { return Length(CssProperty::MarginLeft, size.width); }
    double ActualBorderTopWidth() { return BorderWidth(CssProperty::BorderTopWidth, BorderTopStyle()); }
    double ActualBorderRightWidth() { return BorderWidth(CssProperty::BorderRightWidth, BorderRightStyle()); }
    double ActualBorderBottomWidth() { return BorderWidth(CssProperty::BorderBottomWidth, BorderBottomStyle()); }
    double ActualBorderLeftWidth() { return BorderWidth(CssProperty::BorderLeftWidth, BorderLeftStyle()); }
    double ActualCornerNw() { return Length(CssProperty::CornerNwRadius, 0); }
    double ActualCornerNe() { return Length(CssProperty::CornerNeRadius, 0); }
    double ActualCornerSe() { return Length(CssProperty::CornerSeRadius, 0); }
    double ActualCornerSw() { return Length(CssProperty::CornerSwRadius, 0); }
    double ActualLineHeight() {
        // Pages are designed for lines that have nine tenths of the height that they name.
        return Length(CssProperty::LineHeight, size.height) * double(0.9f);
    }
    double ActualTextIndent() { return Length(CssProperty::TextIndent, size.width); }
    double ActualBorderSpacingHorizontal() { return BorderSpacingAt(0); }
    double ActualBorderSpacingVertical() { return BorderSpacingAt(1); }
    double ActualBackgroundGradientAngle() const;
    /// Width of the space between words. Available after MeasureWordSpacing.
    double ActualWordSpacing() const { return actualWordSpacing; }
    /// blankWidth is the width of a space in the box's font. The property word-spacing is added to it.
    void MeasureWordSpacing(double blankWidth);
    /// Top margin after it was combined with that of the previous box. Set by layout.
    double CollapsedMarginTop() const { return collapsedMarginTop; }
    void SetCollapsedMarginTop(double margin) { collapsedMarginTop = margin; }

    RColor ActualColor() { return ColorOf(CssProperty::Color); }
    RColor ActualBackgroundColor() { return ColorOf(CssProperty::BackgroundColor); }
    RColor ActualBackgroundGradient() { return ColorOf(CssProperty::BackgroundGradient); }
    RColor ActualBorderTopColor() { return ColorOf(CssProperty::BorderTopColor); }
    RColor ActualBorderRightColor() { return ColorOf(CssProperty::BorderRightColor); }
    RColor ActualBorderBottomColor() { return ColorOf(CssProperty::BorderBottomColor); }
    RColor ActualBorderLeftColor() { return ColorOf(CssProperty::BorderLeftColor); }

    /// Upper left corner of the box. If layout hasn't positioned a fixed box, the properties `left` and `top` are used.
    RPoint Location();
    void SetLocation(RPoint point) { location = point; }
    RSize Size() const { return size; }
    void SetSize(RSize value) { size = value; }
    RRect Bounds() { return {Location().x, Location().y, size.width, size.height}; }
    double ActualRight() { return Location().x + size.width; }
    void SetActualRight(double value) { size.width = value - Location().x; }
    double ActualBottom() { return Location().y + size.height; }
    void SetActualBottom(double value) { size.height = value - Location().y; }
    double ClientLeft() { return Location().x + ActualBorderLeftWidth() + ActualPaddingLeft(); }
    double ClientTop() { return Location().y + ActualBorderTopWidth() + ActualPaddingTop(); }
    double ClientRight() { return ActualRight() - ActualPaddingRight() - ActualBorderRightWidth(); }
    double ClientBottom() { return ActualBottom() - ActualPaddingBottom() - ActualBorderBottomWidth(); }
    RRect ClientRectangle() { return RRect::FromLTRB(ClientLeft(), ClientTop(), ClientRight(), ClientBottom()); }
    double AvailableWidth();
    /// True if the box should be centred horizontally.
    bool HasAutoMargins() const { return MarginLeft() == "auto" && MarginRight() == "auto"; }
    bool IsRounded();

protected:
    /// Null for the root.
    virtual CssBoxProperties* GetParent() const = 0;
    virtual RColor GetActualColor(std::string_view color) const = 0;
    /// Converts a position to pixels. Percentages refer to the visible part of the page. Null if the page isn't in a
    /// container.
    virtual std::optional<RPoint> GetActualLocation(std::string_view x, std::string_view y) = 0;

private:
    using Numbers = std::array<double, CssPropertyCount>;

    /// Cached value of a property. NaN if it hasn't been computed.
    double& Computed(CssProperty property);
    double Length(CssProperty property, double hundredPercent);
    double BorderWidth(CssProperty property, const std::string& style);
    double BorderSpacingAt(int place);
    RColor ColorOf(CssProperty property);
    double FontPoints();
    void SplitCornerRadius();
    std::string NormalFontSize(std::string text);

    CssPropertyTexts texts;
    RSize screen;
    RPoint location;
    RSize size;
    double collapsedMarginTop = 0;
    double actualWordSpacing;
    std::unique_ptr<RFontImpl> actualFont;
    /// Null until a value is needed. Saves memory in pages that are only parsed.
    std::unique_ptr<Numbers> computed;
};

}  // namespace Html
