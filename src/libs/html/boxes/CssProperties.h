/*
 * Defines the supported style properties in one table, and a compact store for the values of a
 * box. The enum and the count are expanded from that table, so a row's position is the property's
 * number and also its bit in the store. CssPropertyNamed turns a style sheet name into that
 * number, which Set and Get then work with. Inherit merges two stores according to the table's
 * last column.
 */
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Html {

/// When InheritStyle copies a property: always, only if its parameter `everything` is set, or never.
enum class CssInheritance : uint8_t { Always, Everything, Never };

/// All supported style properties: name in the code, name in style sheets, initial value, inheritance.
#define HTML_CSS_PROPERTIES(X)                                                \
    X(BackgroundColor, "background-color", "transparent", Everything)         \
    X(BackgroundGradient, "background-gradient", "none", Everything)          \
    X(BackgroundGradientAngle, "background-gradient-angle", "90", Everything) \
    X(BackgroundImage, "background-image", "none", Everything)                \
    X(BackgroundImagePortrait, "background-image-portrait", "none", Never)    \
    X(BackgroundImageLandscape, "background-image-landscape", "none", Never)  \
    X(BackgroundPosition, "background-position", "0% 0%", Everything)         \
    X(BackgroundRepeat, "background-repeat", "repeat", Everything)            \
    X(BorderTopWidth, "border-top-width", "medium", Everything)               \
    X(BorderRightWidth, "border-right-width", "medium", Everything)           \
    X(BorderBottomWidth, "border-bottom-width", "medium", Everything)         \
    X(BorderLeftWidth, "border-left-width", "medium", Everything)             \
    X(BorderTopColor, "border-top-color", "black", Everything)                \
    X(BorderRightColor, "border-right-color", "black", Everything)            \
    X(BorderBottomColor, "border-bottom-color", "black", Everything)          \
    X(BorderLeftColor, "border-left-color", "black", Everything)              \
    X(BorderTopStyle, "border-top-style", "none", Everything)                 \
    X(BorderRightStyle, "border-right-style", "none", Everything)             \
    X(BorderBottomStyle, "border-bottom-style", "none", Everything)           \
    X(BorderLeftStyle, "border-left-style", "none", Everything)               \
    X(BorderSpacing, "border-spacing", "0", Always)                           \
    X(BorderCollapse, "border-collapse", "separate", Always)                  \
    X(Bottom, "bottom", "", Everything)                                       \
    X(Color, "color", "black", Always)                                        \
    X(Content, "content", "normal", Never)                                    \
    X(CornerNwRadius, "corner-nw-radius", "0", Everything)                    \
    X(CornerNeRadius, "corner-ne-radius", "0", Everything)                    \
    X(CornerSeRadius, "corner-se-radius", "0", Everything)                    \
    X(CornerSwRadius, "corner-sw-radius", "0", Everything)                    \
    X(CornerRadius, "corner-radius", "0", Everything)                         \
    X(EmptyCells, "empty-cells", "show", Always)                              \
    X(Direction, "direction", "ltr", Always)                                  \
    X(Display, "display", "inline", Everything)                               \
    X(FontFamily, "font-family", "", Always)                                  \
    X(FontSize, "font-size", "medium", Always)                                \
    X(FontStyle, "font-style", "normal", Always)                              \
    X(FontVariant, "font-variant", "normal", Always)                          \
    X(FontWeight, "font-weight", "normal", Always)                            \
    X(Float, "float", "none", Everything)                                     \
    X(Height, "height", "auto", Everything)                                   \
    X(MaxHeight, "max-height", "none", Everything)                            \
    X(MarginBottom, "margin-bottom", "0", Everything)                         \
    X(MarginLeft, "margin-left", "0", Everything)                             \
    X(MarginRight, "margin-right", "0", Everything)                           \
    X(MarginTop, "margin-top", "0", Everything)                               \
    X(Left, "left", "auto", Everything)                                       \
    X(LineHeight, "line-height", "normal", Always)                            \
    X(ListStyleType, "list-style-type", "disc", Always)                       \
    X(ListStyleImage, "list-style-image", "", Always)                         \
    X(ListStylePosition, "list-style-position", "outside", Always)            \
    X(ListStyle, "list-style", "", Always)                                    \
    X(Overflow, "overflow", "visible", Everything)                            \
    X(PaddingLeft, "padding-left", "0", Everything)                           \
    X(PaddingBottom, "padding-bottom", "0", Everything)                       \
    X(PaddingRight, "padding-right", "0", Everything)                         \
    X(PaddingTop, "padding-top", "0", Everything)                             \
    X(PageBreakInside, "page-break-inside", "auto", Never)                    \
    X(Right, "right", "", Everything)                                         \
    X(TextAlign, "text-align", "", Always)                                    \
    X(TextDecoration, "text-decoration", "", Everything)                      \
    X(TextIndent, "text-indent", "0", Always)                                 \
    X(Top, "top", "auto", Everything)                                         \
    X(Position, "position", "static", Everything)                             \
    X(VerticalAlign, "vertical-align", "baseline", Always)                    \
    X(Width, "width", "auto", Everything)                                     \
    X(MaxWidth, "max-width", "none", Everything)                              \
    X(WordSpacing, "word-spacing", "normal", Everything)                      \
    X(WordBreak, "word-break", "normal", Always)                              \
    X(WhiteSpace, "white-space", "normal", Always)                            \
    X(Visibility, "visibility", "visible", Always)                            \
    X(Transform, "transform", "", Never)                                      \
    X(TextShadowTopX, "text-shadow-top-x", "", Never)                         \
    X(TextShadowTopY, "text-shadow-top-y", "", Never)                         \
    X(TextShadowTopColor, "text-shadow-top-color", "", Never)                 \
    X(TextShadowRightX, "text-shadow-right-x", "", Never)                     \
    X(TextShadowRightY, "text-shadow-right-y", "", Never)                     \
    X(TextShadowRightColor, "text-shadow-right-color", "", Never)             \
    X(TextShadowBottomX, "text-shadow-bottom-x", "", Never)                   \
    X(TextShadowBottomY, "text-shadow-bottom-y", "", Never)                   \
    X(TextShadowBottomColor, "text-shadow-bottom-color", "", Never)           \
    X(TextShadowLeftX, "text-shadow-left-x", "", Never)                       \
    X(TextShadowLeftY, "text-shadow-left-y", "", Never)                       \
    X(TextShadowLeftColor, "text-shadow-left-color", "", Never)

// Keeps only the first column, in table order: BackgroundColor becomes 0, Color 23, Display 32 and
// Width 64. Inserting a row renumbers those after it, so the numbers shouldn't be kept outside the
// program.
#define HTML_PROPERTY_NAME(name, css, initial, inheritance) name,
// One byte has room for 256 properties; the table has 83.
enum class CssProperty : uint8_t { HTML_CSS_PROPERTIES(HTML_PROPERTY_NAME) };
#undef HTML_PROPERTY_NAME
// Each row expands to +1, so the sum is the number of rows and follows the table by itself.
#define HTML_PROPERTY_ONE(name, css, initial, inheritance) +1
constexpr size_t CssPropertyCount = HTML_CSS_PROPERTIES(HTML_PROPERTY_ONE);
#undef HTML_PROPERTY_ONE

/// Returns the property with this name in style sheets. Null if it isn't supported.
std::optional<CssProperty> CssPropertyNamed(std::string_view name);

/// The property texts of a box. Only values that differ from the initial ones are stored, because most boxes set few
/// properties.
class CssPropertyTexts {
public:
    // Returns the stored text or else the initial one, so the result doesn't tell whether a value
    // was set. The reference may point into the stored texts: a later Set or Inherit on the same
    // object can make it dangle, so copy the text if it must last longer.
    const std::string& Get(CssProperty property) const;
    // Stores the text as given, without checking it. An initial text isn't added if the property
    // has no entry yet: on a new object, setting display to inline changes nothing, while block
    // adds an entry. Inserting shifts the texts of the stored properties with higher numbers.
    void Set(CssProperty property, std::string text);
    // Takes the inheriting properties from the other object and keeps the rest. If this object has
    // color red and display block, and the other has color blue and width 10px, the result is
    // color blue and display block. With the flag set, display falls back to inline and width
    // becomes 10px, because the other object's values win even where they are initial.
    void Inherit(const CssPropertyTexts& from, bool everything);

private:
    // Rounds up to whole 64-bit words: (83 + 63) / 64 is 2. Numbers 0 to 63 lie in word 0, and
    // Width, number 64, is bit 0 of word 1.
    static constexpr size_t WordCount = (CssPropertyCount + 63) / 64;
    using Bits = std::array<uint64_t, WordCount>;

    // PlaceOf returns an index for absent properties too, so a text may be read there only if this
    // is true.
    bool Has(CssProperty property) const;
    // Counts the stored properties with a lower number. With Color, Display and Width stored,
    // Width has place 2. For an absent property the result is the index to insert at: Float,
    // number 38, also gives 2, between Display and Width.
    size_t PlaceOf(CssProperty property) const;
    // The properties that Inherit takes from the other object, in the bit layout of the present
    // field. Those marked Never are in neither set.
    static const Bits& Inherited(bool everything);

    // Bit n % 64 of word n / 64 is set if property n has a text. The number of set bits equals the
    // size of the texts list.
    Bits present{};
    /// Values of the properties in `present`, in the same order.
    std::vector<std::string> texts;
};

}  // namespace Html
