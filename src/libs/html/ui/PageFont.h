#pragma once

#include <string>
#include <unordered_map>

#include "engine/ui/text/TextLayout.h"
#include "libs/html/adapters/RFont.h"

namespace Html {

/// One of the UI's fonts, used to measure and draw the text of pages. Lengths are in the page's pixels.
class PageFont final : public RFont {
public:
    explicit PageFont(Engine::TextFormat format);

    double Height() const override { return measures.ascent + measures.descent; }
    double Ascent() const override { return measures.ascent; }
    double UnderlineOffset() const override { return measures.ascent + measures.underline; }
    double GetWhitespaceWidth() const override { return whitespaceWidth; }
    double MeasureString(std::string_view text) const override;
    Fit MeasureString(std::string_view text, double maxWidth) const override;

    /// Returns the layout of a single word for drawing. `unit` is the size of a page's pixel in units of the brush. The
    /// result is cached, and valid until the next call.
    const Engine::TextLayout& LayOut(std::string_view word, float unit) const;

private:
    struct TextHash {
        using is_transparent = void;
        size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
    };
    template <class Value>
    using ByText = std::unordered_map<std::string, Value, TextHash, std::equal_to<>>;

    Engine::TextFormat format;
    Engine::FontMeasures measures;
    double whitespaceWidth = 0;
    mutable ByText<float> widths;
    mutable ByText<Engine::TextLayout> layouts;
};

}  // namespace Html
