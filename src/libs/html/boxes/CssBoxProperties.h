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

/// What a box looks like: every property as the style sheets wrote it, where layout put the box, and what the texts
/// come to in pixels. Those numbers are worked out when first asked for and kept; percentages follow the size of the
/// box.
class CssBoxProperties {
public:
    CssBoxProperties();
    virtual ~CssBoxProperties();
    CssBoxProperties(const CssBoxProperties&) = delete;
    CssBoxProperties& operator=(const CssBoxProperties&) = delete;

    /// FontFamily() and SetFontFamily(text), and so on for every property. A text lasts until the next one is set.
#define HTML_PROPERTY_MEMBERS(name, css, initial, inheritance) \
    const std::string& name() const {                          \
        return texts.Get(CssProperty::name);                   \
    }                                                          \
    void Set##name(std::string text) {                         \
        Set(CssProperty::name, std::move(text));               \
    }
    HTML_CSS_PROPERTIES(HTML_PROPERTY_MEMBERS)
#undef HTML_PROPERTY_MEMBERS
    const std::string& Get(CssProperty property) const {
        return texts.Get(property);
    }
    void Set(CssProperty property, std::string text);

    /// Leaves out what is empty.
    void SetAllBorders(const std::string& style, const std::string& width, const std::string& color);
    /// The grey frame of what could not be loaded.
    void SetErrorBorder();
    /// Takes over what children take from their parents, or all of another box's looks.
    void InheritStyle(const CssBoxProperties& from, bool everything = false);
    /// Turns lengths that are measured by this box's font into pixels, so that children with other fonts inherit them
    /// right. Called once the box has all of its styles, because asking for the font settles it.
    void SettleFontLengths();

    /// What vw and vh are hundredths of.
    RSize Screen() const {
        return screen;
    }
    void SetScreen(RSize size) {
        screen = size;
    }

    /// Does not change any more once somebody has asked for it.
    const RFontImpl& ActualFont();
    const RFontImpl& ActualParentFont();
    double GetEmHeight() {
        return ActualFont().EmHeight();
    }
    /// The box's own, or that of the nearest ancestor that has one.
    std::optional<RTextShadowImpl> TextShadows();

    double ActualWidth() {
        return Length(CssProperty::Width, size.width);
    }
    double ActualHeight() {
        return Length(CssProperty::Height, size.height);
    }
    double ActualPaddingTop() {
        return Length(CssProperty::PaddingTop, size.width);
    }
    double ActualPaddingRight() {
        return Length(CssProperty::PaddingRight, size.width);
    }
    double ActualPaddingBottom() {
        return Length(CssProperty::PaddingBottom, size.width);
    }
    double ActualPaddingLeft() {
        return Length(CssProperty::PaddingLeft, size.width);
    }
    double ActualMarginTop() {
        return Length(CssProperty::MarginTop, size.width);
    }
    double ActualMarginRight() {
        return Length(CssProperty::MarginRight, size.width);
    }
    double ActualMarginBottom() {
        return Length(CssProperty::MarginBottom, size.width);
    }
    double ActualMarginLeft() {
        return Length(CssProperty::MarginLeft, size.width);
    }
    double ActualBorderTopWidth() {
        return BorderWidth(CssProperty::BorderTopWidth, BorderTopStyle());
    }
    double ActualBorderRightWidth() {
        return BorderWidth(CssProperty::BorderRightWidth, BorderRightStyle());
    }
    double ActualBorderBottomWidth() {
        return BorderWidth(CssProperty::BorderBottomWidth, BorderBottomStyle());
    }
    double ActualBorderLeftWidth() {
        return BorderWidth(CssProperty::BorderLeftWidth, BorderLeftStyle());
    }
    double ActualCornerNw() {
        return Length(CssProperty::CornerNwRadius, 0);
    }
    double ActualCornerNe() {
        return Length(CssProperty::CornerNeRadius, 0);
    }
    double ActualCornerSe() {
        return Length(CssProperty::CornerSeRadius, 0);
    }
    double ActualCornerSw() {
        return Length(CssProperty::CornerSwRadius, 0);
    }
    double ActualLineHeight() {
        return Length(CssProperty::LineHeight, size.height) * 0.9f;
    }
    double ActualTextIndent() {
        return Length(CssProperty::TextIndent, size.width);
    }
    double ActualBorderSpacingHorizontal() {
        return BorderSpacingAt(0);
    }
    double ActualBorderSpacingVertical() {
        return BorderSpacingAt(1);
    }
    double ActualBackgroundGradientAngle() const;
    /// How wide blanks are, once the letters have been measured.
    double ActualWordSpacing() const {
        return actualWordSpacing;
    }
    /// The width of a blank in the box's font, to which the word spacing is added.
    void MeasureWordSpacing(double blankWidth);
    /// Set by layout.
    double CollapsedMarginTop() const {
        return collapsedMarginTop;
    }
    void SetCollapsedMarginTop(double margin) {
        collapsedMarginTop = margin;
    }

    RColor ActualColor() {
        return ColorOf(CssProperty::Color);
    }
    RColor ActualBackgroundColor() {
        return ColorOf(CssProperty::BackgroundColor);
    }
    RColor ActualBackgroundGradient() {
        return ColorOf(CssProperty::BackgroundGradient);
    }
    RColor ActualBorderTopColor() {
        return ColorOf(CssProperty::BorderTopColor);
    }
    RColor ActualBorderRightColor() {
        return ColorOf(CssProperty::BorderRightColor);
    }
    RColor ActualBorderBottomColor() {
        return ColorOf(CssProperty::BorderBottomColor);
    }
    RColor ActualBorderLeftColor() {
        return ColorOf(CssProperty::BorderLeftColor);
    }

    /// A fixed box that layout has not placed stands where its left and top say.
    RPoint Location();
    void SetLocation(RPoint point) {
        location = point;
    }
    RSize Size() const {
        return size;
    }
    void SetSize(RSize value) {
        size = value;
    }
    RRect Bounds() {
        return {Location().x, Location().y, size.width, size.height};
    }
    double ActualRight() {
        return Location().x + size.width;
    }
    void SetActualRight(double value) {
        size.width = value - Location().x;
    }
    double ActualBottom() {
        return Location().y + size.height;
    }
    void SetActualBottom(double value) {
        size.height = value - Location().y;
    }
    double ClientLeft() {
        return Location().x + ActualBorderLeftWidth() + ActualPaddingLeft();
    }
    double ClientTop() {
        return Location().y + ActualBorderTopWidth() + ActualPaddingTop();
    }
    double ClientRight() {
        return ActualRight() - ActualPaddingRight() - ActualBorderRightWidth();
    }
    double ClientBottom() {
        return ActualBottom() - ActualPaddingBottom() - ActualBorderBottomWidth();
    }
    RRect ClientRectangle() {
        return RRect::FromLTRB(ClientLeft(), ClientTop(), ClientRight(), ClientBottom());
    }
    double AvailableWidth();
    /// It is to stand in the middle.
    bool HasAutoMargins() const {
        return MarginLeft() == "auto" && MarginRight() == "auto";
    }
    bool IsRounded();

protected:
    /// Null for the root.
    virtual CssBoxProperties* GetParent() const = 0;
    virtual RColor GetActualColor(std::string_view color) const = 0;
    /// None for a box that is on no screen.
    virtual std::optional<RPoint> GetActualLocation(std::string_view x, std::string_view y) = 0;

private:
    using Numbers = std::array<double, CssPropertyCount>;

    /// What was worked out of a property before, or NaN.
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
    /// Only boxes that are laid out or painted need them.
    std::unique_ptr<Numbers> computed;
};

}  // namespace Html
