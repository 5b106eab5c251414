#pragma once

#include "engine/ui/text/ShapedText.h"

namespace Engine {

/// The implementation of TextLayout: a shaped text, broken into lines, with the position of each letter. A picture
/// followed by two spaces starts a list item, whose further lines are indented.
class TextLines {
public:
    /// Lengths must be multiplied by Factor(), except endX, which already includes it.
    struct Line {
        /// The letters from `from` to `to` are drawn. Those from `to` to `end` are spaces at the end of the line.
        uint32_t from = 0, to = 0, end = 0;
        float width = 0, spaces = 0;
        /// Space before the line, which aligns it with the first line of its list item.
        float indent = 0;
        float ascent = 0, descent = 0, tallest = 0;
        /// Distance below the top of the first line.
        float baseline = 0;
        /// True if the paragraph runs from right to left.
        bool turned = false;
        /// Adds "…" in the look of the last letter.
        bool dots = false;
        /// Position of the line's end, in reading direction.
        float endX = 0;
    };
    /// The "…" at the end of lines that were cut.
    struct Dots {
        FontChoice font;
        uint32_t glyph = 0;
        float width = 0;  // relative to the font size
    };

    ShapedText text;

    void Changed() { fitted = false; }
    void Fit(Vector2 newArea);
    Vector2 Measure(float width);

    /// Returns at least one line after Fit was called.
    const std::vector<Line>& Lines() const { return lines; }
    /// Factor by which the text was shrunk to fit.
    float Factor() const { return factor; }
    /// Position of a letter's left edge.
    float XOf(size_t letter) const { return x[letter]; }
    float BaselineOf(const Line& line) const { return top + line.baseline * factor; }
    const Dots& GetDots() const { return dots; }
    const Markup::Part& PartOfDots(const Line& line) const;
    Vector2 Size() const { return size; }
    bool Cut() const { return cut; }

    /// Convert between a byte offset in the text and a position relative to the area's upper left corner, with y
    /// downwards.
    Rect CaretAt(size_t place) const;
    size_t PlaceAt(Vector2 point) const;

private:
    /// Returns false if a word had to be broken because it is longer than a line.
    bool BreakLines(float width, std::vector<Line>& into);
    /// Returns the width of a picture and two spaces, if a list item starts at this letter, or 0.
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
