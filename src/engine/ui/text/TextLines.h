#pragma once

#include "engine/ui/text/ShapedText.h"

namespace Engine {

/// The inside of a TextLayout: a shaped text in lines, each letter at its place. A picture and two spaces begin an item
/// of a list, whose further lines stand beside the picture.
class TextLines {
public:
    /// Lengths are those of the text at its full size, places are final.
    struct Line {
        /// The letters that are drawn, and behind them the spaces at its end.
        uint32_t from = 0, to = 0, end = 0;
        float width = 0, spaces = 0;
        /// Kept free before it, so that it begins where the first line of its item does.
        float indent = 0;
        float ascent = 0, descent = 0, tallest = 0;
        /// Below the top of the first line.
        float baseline = 0;
        /// In a paragraph that runs from right to left.
        bool turned = false;
        /// "…" follows, written like the letter before it.
        bool dots = false;
        /// Where the reading ends.
        float endX = 0;
    };
    struct Dots {
        FontChoice font;
        uint32_t glyph = 0;
        float width = 0;  // in shares of the font size
    };

    ShapedText text;

    void Changed() { fitted = false; }
    void Fit(Vector2 newArea);
    Vector2 Measure(float width);

    /// After Fit there is at least one.
    const std::vector<Line>& Lines() const { return lines; }
    /// By which lengths are multiplied to fit.
    float Factor() const { return factor; }
    /// Left edge of a letter.
    float XOf(size_t letter) const { return x[letter]; }
    float BaselineOf(const Line& line) const { return top + line.baseline * factor; }
    const Dots& GetDots() const { return dots; }
    const Markup::Part& PartOfDots(const Line& line) const;
    Vector2 Size() const { return size; }
    bool Cut() const { return cut; }

    /// See TextLayout.
    Rect CaretAt(size_t place) const;
    size_t PlaceAt(Vector2 point) const;

private:
    bool BreakLines(float width, std::vector<Line>& into);
    float WidthOfBullet(uint32_t letter) const;
    void SetHeights(std::vector<Line>& of) const;
    bool Fits(float atFactor);
    void Shrink();
    void FindDots();
    float DotsWidth(const Line& line) const;
    void CutLines();
    void CutLine(Line& line, float width);
    void Place();
    void PlaceLetters(const Line& line, float from);
    float CaretX(const Line& line, size_t letter) const;

    Vector2 area;
    bool fitted = false, cut = false;
    float factor = 1, top = 0;
    Vector2 size;
    std::vector<Line> lines, measured;
    std::vector<float> x;
    Dots dots;
    std::vector<uint8_t> levels;
    std::vector<int32_t> order;
};

}  // namespace Engine
