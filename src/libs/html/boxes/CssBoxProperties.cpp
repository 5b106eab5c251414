/*
 * Keeps the styles of a box as text and turns them into numbers, colours and a font when they are
 * asked for. Set stores a text and clears the number cached for it, and the getters for lengths,
 * borders and colours fill the cache again. Relative font sizes refer to the parent, so its font
 * styles have to be complete before those of its children are set. SettleFontLengths belongs
 * between the last style of a box and the moment when children inherit from it.
 */
#include "libs/html/boxes/CssBoxProperties.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include <fmt/format.h>

#include "engine/base/Text.h"
#include "libs/html/parsing/CssNumbers.h"
#include "libs/html/parsing/CssValueParser.h"
#include "libs/html/values/CssLength.h"

namespace Html {
namespace {

// Marks an empty place in the cache. NaN isn't equal even to itself, so it has to be tested with
// std::isnan.
constexpr double NotComputed = std::numeric_limits<double>::quiet_NaN();
constexpr double DefaultFontPoints = 11;

/// Returns the number without its unit.
float PlainNumber(std::string_view length) {
    length.remove_suffix(CssValueParser::GetUnit(length).size());
    return float(ParseNumber(length, 1));
}
/// True for properties whose text is an address, which can contain a whole image.
bool IsAddress(CssProperty property) {
    return property == CssProperty::BackgroundImage || property == CssProperty::BackgroundImagePortrait ||
           property == CssProperty::BackgroundImageLandscape || property == CssProperty::Content;
}
bool Blank(std::string_view text) {
    return Engine::Trim(text).empty();
}

}  // namespace

CssBoxProperties::CssBoxProperties() : actualWordSpacing(NotComputed) {}
CssBoxProperties::~CssBoxProperties() = default;

void CssBoxProperties::Set(CssProperty property, std::string text) {
    constexpr size_t Longest = 100;  // Thousands of boxes may inherit the text.
    // A text that is too long is ignored, and the property keeps its former value.
    if (text.size() > Longest && !IsAddress(property)) return;
    texts.Set(property, property == CssProperty::FontSize ? NormalFontSize(std::move(text)) : std::move(text));
    if (computed) Computed(property) = NotComputed;
    // Reads the text that has just been stored, so it comes after texts.Set.
    if (property == CssProperty::CornerRadius) SplitCornerRadius();
}

void CssBoxProperties::SplitCornerRadius() {
    std::string text = CornerRadius();
    std::string_view rest = text;
    std::vector<std::string> radii;
    // Reads up to five values, one more than allowed, so that longer lists are noticed and ignored
    // as a whole.
    for (std::string_view next = TakeCssLength(rest); !next.empty() && radii.size() < 5; next = TakeCssLength(rest)) {
        radii.emplace_back(next);
    }
    if (radii.empty() || radii.size() > 4) return;
    // One value counts for all corners. Of two, the first is for both upper corners and the second
    // for both lower ones. Three leave the lower left corner as it was.
    if (radii.size() == 1) radii.resize(4, radii[0]);
    if (radii.size() == 2) radii = {radii[0], radii[0], radii[1], radii[1]};
    SetCornerNeRadius(radii[0]);
    SetCornerNwRadius(radii[1]);
    SetCornerSeRadius(radii[2]);
    if (radii.size() > 3) SetCornerSwRadius(radii[3]);
}

// Sizes in em are converted to points as soon as they are set, so that children inherit the result
// and don't multiply it again: 1.5em in a parent with 12 points becomes 18 points. Names such as
// "large" contain no length and are returned unchanged.
std::string CssBoxProperties::NormalFontSize(std::string text) {
    std::string_view rest = text;
    std::string_view found = TakeCssLength(rest);
    if (found.empty()) return text;
    CssLength length(found);
    if (length.HasError()) return "medium";
    CssBoxProperties* parent = GetParent();
    if (length.Unit() == CssUnit::Ems && parent) length = length.ConvertEmToPoints(parent->ActualFont().Size());
    return length.ToString();
}

void CssBoxProperties::SetAllBorders(const std::string& style, const std::string& width, const std::string& color) {
    auto set = [&](CssProperty top, CssProperty right, CssProperty bottom, CssProperty left, const std::string& text) {
        if (text.empty()) return;
        for (CssProperty side : {top, right, bottom, left}) Set(side, text);
    };
    set(CssProperty::BorderTopStyle, CssProperty::BorderRightStyle, CssProperty::BorderBottomStyle,
        CssProperty::BorderLeftStyle, style);
    set(CssProperty::BorderTopWidth, CssProperty::BorderRightWidth, CssProperty::BorderBottomWidth,
        CssProperty::BorderLeftWidth, width);
    set(CssProperty::BorderTopColor, CssProperty::BorderRightColor, CssProperty::BorderBottomColor,
        CssProperty::BorderLeftColor, color);
}

void CssBoxProperties::SetErrorBorder() {
    SetAllBorders("solid", "2px", "#A0A0A0");
    // The lighter colour replaces the one just set for all sides, so it has to come second. With
    // dark sides at the top and left, the frame looks sunken.
    SetBorderBottomColor("#E3E3E3");
    SetBorderRightColor("#E3E3E3");
}

void CssBoxProperties::InheritStyle(const CssBoxProperties& from, bool everything) {
    texts.Inherit(from.texts, everything);
    screen = from.screen;
    // The cached numbers belong to the old texts. A font that has already been created stays.
    computed.reset();
}

void CssBoxProperties::SettleFontLengths() {
    const std::string& fontSize = FontSize();
    if (fontSize.ends_with('%') || fontSize.ends_with("ex") || fontSize == "smaller" || fontSize == "larger") {
        // Otherwise each generation would apply the change again: 80% in a parent with 10 points
        // becomes 8pt here, and a child inherits 8pt instead of 80%.
        SetFontSize(fmt::format("{}pt", ActualFont().Size()));
    }
    const std::string& lineHeight = LineHeight();
    if (lineHeight != "normal" && !lineHeight.ends_with("px")) {
        // A number without a unit is a multiple of the em height: 1.5 becomes 24px if that is 16.
        // Percentages refer to the em height too.
        double hundredPercent = lineHeight.ends_with('%') ? GetEmHeight() : 0;
        SetLineHeight(fmt::format("{}px", CssValueParser::ParseLength(lineHeight, hundredPercent, *this, "em")));
    }
    for (CssProperty property : {CssProperty::TextIndent, CssProperty::WordSpacing}) {
        if (!Get(property).ends_with("em")) continue;
        CssLength length(Get(property));
        if (!length.HasError()) Set(property, length.ConvertEmToPixels(GetEmHeight()).ToString());
    }
}

const RFontImpl& CssBoxProperties::ActualFont() {
    if (!actualFont) {
        RFontStyle style = RFontStyle::Regular;
        if (FontStyle() == "italic" || FontStyle() == "oblique") style = style | RFontStyle::Italic;
        const std::string& weight = FontWeight();
        bool light = weight.empty() || weight == "normal" || weight == "lighter" || weight == "inherit";
        if (!light) style = style | RFontStyle::Bold;
        double points = FontPoints();
        // A size of one point or less is replaced by the default.
        actualFont = std::make_unique<RFontImpl>(FontFamily(), float(points <= 1 ? DefaultFontPoints : points), style);
    }
    return *actualFont;
}

const RFontImpl& CssBoxProperties::ActualParentFont() {
    CssBoxProperties* parent = GetParent();
    return parent ? parent->ActualFont() : ActualFont();
}

// Returns the size in points. Named sizes need no parent. For all others the parent's font is
// created, and thereby fixed, which can continue up to the root.
double CssBoxProperties::FontPoints() {
    constexpr std::pair<std::string_view, double> Named[] = {{"xx-small", 7}, {"x-small", 8}, {"small", 9},
                                                             {"medium", 11},  {"large", 13},  {"x-large", 14},
                                                             {"xx-large", 15}};
    const std::string& text = FontSize();
    for (auto [name, points] : Named) {
        if (text == name) return points;
    }
    CssBoxProperties* parent = GetParent();
    double reference = parent ? parent->ActualFont().Size() : DefaultFontPoints;
    if (text == "smaller") return reference - 2;
    if (text == "larger") return reference + 2;
    return CssValueParser::ParseLength(text, {reference, reference, screen, {}, true});
}

// The nearest box with a colour for the upper shadow decides. If the other three sides have
// colours as well, the four shadows together form an outline, whose width is the largest of their
// shifts; negative shifts don't count, so -1 and 1 give 1. Otherwise the upper shadow alone is
// used with its own shift.
std::optional<RTextShadowImpl> CssBoxProperties::TextShadows() {
    for (CssBoxProperties* box = this; box; box = box->GetParent()) {
        const std::string& color = box->TextShadowTopColor();
        if (Blank(color)) continue;
        bool outline = !Blank(box->TextShadowRightColor()) && !Blank(box->TextShadowBottomColor()) &&
                       !Blank(box->TextShadowLeftColor());
        if (!outline) {
            return RTextShadowImpl{
                false, color, {PlainNumber(box->TextShadowTopX()), PlainNumber(box->TextShadowTopY())}};
        }
        float width = 0;
        for (const std::string& shift :
             {box->TextShadowTopX(), box->TextShadowTopY(), box->TextShadowRightX(), box->TextShadowRightY(),
              box->TextShadowBottomX(), box->TextShadowBottomY(), box->TextShadowLeftX(), box->TextShadowLeftY()}) {
            width = std::max(width, PlainNumber(shift));
        }
        return RTextShadowImpl{true, color, {width, width}};
    }
    return std::nullopt;
}

// The reference points into an array that isn't moved, so it stays valid until InheritStyle drops
// the cache.
double& CssBoxProperties::Computed(CssProperty property) {
    if (!computed) {
        computed = std::make_unique<Numbers>();
        computed->fill(NotComputed);
    }
    return (*computed)[size_t(property)];
}

// Percentages aren't cached, because what they refer to changes during layout: 10% is 30 for a
// width of 300 and 60 for 600. Other lengths keep the value from the first call, so the screen
// size has to be known by then.
double CssBoxProperties::Length(CssProperty property, double hundredPercent) {
    const std::string& text = Get(property);
    if (text.ends_with('%')) return ParseNumber(text, hundredPercent);
    double& length = Computed(property);
    if (std::isnan(length)) length = CssValueParser::ParseLength(text, hundredPercent, *this);
    return length;
}

double CssBoxProperties::BorderWidth(CssProperty property, const std::string& style) {
    // A border without a style has no width, whatever the width property says. The cache isn't
    // touched, so the width counts as soon as a style is set.
    if (style.empty() || style == "none") return 0;
    double& width = Computed(property);
    if (std::isnan(width)) width = CssValueParser::GetActualBorderWidth(Get(property), *this);
    return width;
}

double CssBoxProperties::BorderSpacingAt(int place) {
    std::string_view rest = BorderSpacing();
    std::string_view first = TakeCssLength(rest);
    std::string_view second = TakeCssLength(rest);
    // A single value is used for both directions. With "2px 5px", place 0 gives 2 and place 1
    // gives 5.
    return CssValueParser::ParseLength(place == 0 || second.empty() ? first : second, 1, *this);
}

// Colours share the cache with the lengths, so NaN marks a missing one here as well.
RColor CssBoxProperties::ColorOf(CssProperty property) {
    double& color = Computed(property);  // a double holds every colour value exactly
    if (std::isnan(color)) color = double(GetActualColor(Get(property)).Value());
    return RColor(int64_t(color));
}

double CssBoxProperties::ActualBackgroundGradientAngle() const {
    // Percentages refer to a full turn, so 25% is 90 degrees.
    return ParseNumber(BackgroundGradientAngle(), 360);
}

void CssBoxProperties::MeasureWordSpacing(double blankWidth) {
    actualWordSpacing = blankWidth + CssValueParser::ParseLength(WordSpacing(), 1, *this);
}

RPoint CssBoxProperties::Location() {
    // An empty location means that layout hasn't set one. The result is stored, so it isn't
    // computed again, and without a container the location stays empty.
    if (Position() == "fixed" && location.IsEmpty()) location = GetActualLocation(Left(), Top()).value_or(location);
    return location;
}

// Can be negative if borders and paddings are wider than the box, so callers have to allow for
// that.
double CssBoxProperties::AvailableWidth() {
    return size.width - ActualBorderLeftWidth() - ActualPaddingLeft() - ActualPaddingRight() - ActualBorderRightWidth();
}

bool CssBoxProperties::IsRounded() {
    return ActualCornerNe() > 0 || ActualCornerNw() > 0 || ActualCornerSe() > 0 || ActualCornerSw() > 0;
}

}  // namespace Html
