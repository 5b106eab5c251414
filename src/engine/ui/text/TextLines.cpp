/*
 * Arranges shaped letters into lines and keeps the result for drawing and for carets. Fit breaks
 * the text at full size, searches for a smaller factor if it doesn't fit, cuts what is still too
 * much, and then gives each remaining letter its position. Line widths and baselines stay in
 * unshrunk units, so shrinking means breaking again at the area's width divided by the factor;
 * letter positions and the total size already include the factor. Measure breaks into a separate
 * list and so leaves the fitted lines alone. The caret functions depend on the lines and positions
 * of the last Fit.
 */
#include "engine/ui/text/TextLines.h"

#include <algorithm>
#include <cmath>

#include <hb.h>
#include <unicode/ubidi.h>

namespace Engine {
namespace {

using Letter = ShapedText::Letter;

/// Difference between the font sizes that a shrinking text can have.
constexpr float SizeStep = 0.5f;
/// Height of the text that may lie outside the area, because it is empty space above and below the letters. Relative to
/// the font size.
constexpr float Air = 0.12f;
constexpr char32_t Ellipsis = 0x2026;

// Tolerates rounding errors, so that a text still fits into an area of exactly its measured size.
// A space of 100 accepts lengths up to 100.02.
bool IsWithin(float length, float space) {
    return length <= space * 1.0001f + 0.01f;
}

float WidestOf(const std::vector<TextLines::Line>& lines) {
    float widest = 0;
    for (auto& line : lines) widest = std::max(widest, line.indent + line.width);
    return widest;
}

float HeightOf(const std::vector<TextLines::Line>& lines) {
    return lines.empty() ? 0 : lines.back().baseline + lines.back().descent;
}

/// Returns the horizontal and vertical direction of a side: -1 is left or bottom, 1 is right or top.
std::pair<int, int> DirectionOf(Side side) {
    // Shares of 0, 0.5 and 1 become -1, 0 and 1.
    Vector2 share = ShareOf(side);
    return {int(share.x * 2) - 1, int(share.y * 2) - 1};
}
}  // namespace

// Breaking

float TextLines::WidthOfBullet(uint32_t letter) const {
    const std::vector<Letter>& letters = text.Letters();
    // The bounds check also covers an empty text and a line that starts behind the last letter.
    if (letter + 2 >= letters.size() || letters[letter].kind != Letter::Sprite) return 0;
    if (letters[letter + 1].kind != Letter::Space || letters[letter + 2].kind != Letter::Space) return 0;
    return letters[letter].width + letters[letter + 1].width + letters[letter + 2].width;
}

// Fills each line until a letter doesn't fit, then goes back to the last place where a break is
// allowed. For "ab cd" with letters 10 wide and a width of 35, c would end at 40, so the line ends
// before it: its width is 20, its spaces are 10, and the next line starts at c.
bool TextLines::BreakLines(float width, std::vector<Line>& into) {
    into.clear();
    const std::vector<Letter>& letters = text.Letters();
    bool whole = true, more = true;
    uint32_t count = uint32_t(letters.size()), from = 0;
    float bullet = 0;
    while (more) {
        Line line;
        line.from = line.to = from;
        // Only the start of a paragraph can be a list item. Lines that come from wrapping keep its
        // bullet width as their indent.
        if (from == 0 || letters[from - 1].kind == Letter::LineEnd) {
            bullet = WidthOfBullet(from);
        } else {
            line.indent = bullet;
        }
        uint32_t at = from, breakAt = from;
        float used = line.indent;
        for (; at < count && letters[at].kind != Letter::LineEnd; ++at) {
            const Letter& letter = letters[at];
            // Spaces don't cause a break themselves; they may hang over the end of the line.
            if (letter.kind == Letter::Space) {
                used += letter.width;
                continue;
            }
            if (at > from && letter.mayBreakBefore) breakAt = at;
            // Requiring at > from leaves at least one letter in each line. Without it, an area
            // narrower than a letter would make this loop endless.
            if (text.Format().wraps && at > from && !IsWithin(used + letter.width, width)) {
                whole = whole && breakAt > from;
                // A word without an earlier break is split right before the letter that doesn't
                // fit.
                at = breakAt > from ? breakAt : at;
                break;
            }
            used += letter.width;
        }
        bool ended = at < count && letters[at].kind == Letter::LineEnd;
        line.end = line.to = at;
        while (line.to > from && letters[line.to - 1].kind == Letter::Space) --line.to;
        for (uint32_t i = from; i < at; ++i) (i < line.to ? line.width : line.spaces) += letters[i].width;
        line.turned = count > 0 && letters[std::min(from, count - 1)].paragraphTurned;
        into.push_back(line);
        // Skips the newline, which belongs to neither line.
        from = at + ended;
        // A newline at the very end adds one more, empty line, where the caret can stand.
        more = ended || from < count;
    }
    SetHeights(into);
    return whole;
}

void TextLines::SetHeights(std::vector<Line>& of) const {
    const std::vector<Letter>& letters = text.Letters();
    float before = 0;
    for (Line& line : of) {
        // An empty line is as high as the text before it.
        uint32_t from = line.from < letters.size() || line.from == 0 ? line.from : line.from - 1;
        // Markup::Read leaves at least one part, so part 0 exists even without letters.
        uint32_t part = letters.empty() ? 0 : letters[from].part;
        const LetterLook& look = text.GetMarkup().parts[part].look;
        line.ascent = text.MeasuresOf(part).ascent;
        line.descent = text.MeasuresOf(part).descent;
        // The invalid font makes the first letter count; after that, only a change of part or font
        // needs a new look at the measures.
        for (uint32_t i = from, font = ~0u; i < line.end; ++i) {
            if (letters[i].part == part && letters[i].font == font) continue;
            part = letters[i].part;
            font = letters[i].font;
            line.tallest = std::max(line.tallest, text.HeightOf(letters[i]));
            line.ascent = std::max(line.ascent, text.MeasuresOf(part).ascent);
            line.descent = std::max(line.descent, text.MeasuresOf(part).descent);
        }
        if (&line == &of.front()) {
            line.baseline = line.ascent;
        } else {
            // Some scripts have taller letters, whose fonts ask for more distance between lines. They get half of it.
            float usual = before + line.ascent;
            // With a usual distance of 28 and a tallest letter of 36, the distance becomes 32.
            usual += std::max(line.tallest - usual, 0.0f) / 2;
            // A fixed line height replaces this distance, a share multiplies it. The look at the
            // start of the line decides, so a tag in the middle of a line has no effect on that
            // line's distance.
            float distance = look.lineUnits > 0 ? look.lineUnits : usual * look.lineShare;
            line.baseline = (&line)[-1].baseline + distance;
        }
        before = line.descent;
    }
}

Vector2 TextLines::Measure(float width) {
    if (text.Letters().empty()) return {};
    // Break positions only matter if a line can become too long, so infinite widths skip the
    // search.
    if (text.Format().wraps && std::isfinite(width)) text.FindBreaks();
    BreakLines(width, measured);
    return {WidestOf(measured), HeightOf(measured)};
}

// Fitting

void TextLines::Fit(Vector2 newArea) {
    if (fitted && newArea == area) return;
    area = newArea;
    fitted = true;
    cut = false;
    factor = 1;
    if (text.Format().wraps && std::isfinite(area.x)) text.FindBreaks();
    // Fits runs first even for an empty text, because it creates the one line that carets rely on.
    if (!Fits(1) && !text.Letters().empty()) {
        Shrink();
        if (text.Format().overflow != TextOverflow::Overflow) CutLines();
    }
    Place();
}

// Leaves its factor and lines behind whether they fit or not, so the last call determines the
// layout.
bool TextLines::Fits(float atFactor) {
    factor = atFactor;
    bool whole = BreakLines(area.x / factor, lines);
    // At font size 28, up to 3.36 units of the height may stick out.
    float air = Air * text.Format().size;
    return whole && IsWithin(WidestOf(lines) * factor, area.x) && IsWithin((HeightOf(lines) - air) * factor, area.y);
}

void TextLines::Shrink() {
    const TextFormat& format = text.Format();
    if (format.smallestSize <= 0 || format.smallestSize >= format.size) return;
    // Binary search for the largest size that fits.
    int low = 0, high = int(std::ceil((format.size - format.smallestSize) / SizeStep));
    // `high` stands for a size that doesn't fit, at first the full size that Fit has already
    // tried. `low` is the smallest size or one that fits. From 28 down to 20 there are 16 steps,
    // and the first try is 24.
    while (high - low > 1) {
        int middle = (low + high) / 2;
        (Fits((format.smallestSize + float(middle) * SizeStep) / format.size) ? low : high) = middle;
    }
    // The last try may have failed, so the lines are broken again at the size that was found. If
    // none fits, this is the smallest size.
    Fits((format.smallestSize + float(low) * SizeStep) / format.size);
}

void TextLines::FindDots() {
    dots = {};
    FontStore& store = text.Store();
    dots.font = store.Choose(text.Format().font, text.Format().style);
    if (!dots.font.face) return;
    // If the text's own font lacks the "…", another font supplies it.
    if (!dots.font.face->File()->Has(Ellipsis)) dots.font = store.ChooseFor(Ellipsis, dots.font);
    if (hb_font_t* shaper = dots.font.face->Shaper()) {
        hb_font_get_nominal_glyph(shaper, Ellipsis, &dots.glyph);
        dots.width = float(hb_font_get_glyph_h_advance(shaper, dots.glyph)) / dots.font.face->UnitsPerSize();
    }
}

// Needs a text with letters. If the line has lost all of its letters, the look comes from the one
// at its start; the limit handles an empty line behind the last letter.
const Markup::Part& TextLines::PartOfDots(const Line& line) const {
    const std::vector<Letter>& letters = text.Letters();
    return text.PartOf(letters[std::min(line.to > line.from ? line.to - 1 : line.from, uint32_t(letters.size()) - 1)]);
}

float TextLines::DotsWidth(const Line& line) const {
    return line.dots ? dots.width * PartOfDots(line).look.size : 0;
}

void TextLines::CutLines() {
    float air = Air * text.Format().size;
    size_t count = lines.size();
    // Drops lines from the bottom with the same tolerance as Fits, but keeps one even if the area
    // is too low for it.
    while (count > 1 && !IsWithin((lines[count - 1].baseline + lines[count - 1].descent - air) * factor, area.y)) {
        --count;
    }
    bool linesLeftOut = count < lines.size();
    lines.resize(count);
    FindDots();
    for (Line& line : lines) {
        // If lines were left out, the last remaining one is cut even if it is short, so that it
        // can show the dots.
        bool last = linesLeftOut && &line == &lines.back();
        const float width = area.x / factor - line.indent;
        if (last || !IsWithin(line.width, width)) CutLine(line, width);
    }
}

void TextLines::CutLine(Line& line, float width) {
    const std::vector<Letter>& letters = text.Letters();
    cut = true;
    line.dots = text.Format().overflow == TextOverflow::Ellipsis;
    // Measured anew for each letter removed, because the dots take the look of the letter before
    // them. DotsWidth is 0 until line.dots is set.
    auto tooWide = [&] { return !IsWithin(line.width + DotsWidth(line), width); };
    // Also removes spaces before the dots. "ab cd" with letters 10 wide, dots 8 wide and a width
    // of 45 loses d and c, then the space, and becomes "ab…".
    while (line.to > line.from && (tooWide() || letters[line.to - 1].kind == Letter::Space)) {
        line.width -= letters[--line.to].width;
    }
    // Letters behind the cut no longer belong to the line, so they get no position and the caret
    // stops at the cut.
    line.end = line.to;
    line.spaces = 0;
}

// Placing

void TextLines::Place() {
    auto [across, up] = DirectionOf(text.Format().align);
    if (text.Format().rightToLeft) across = -across;
    float widest = 0, height = HeightOf(lines) * factor;
    for (const Line& line : lines) widest = std::max(widest, (line.indent + line.width + DotsWidth(line)) * factor);
    size = text.Letters().empty() ? Vector2() : Vector2{widest, height};
    // In an infinite direction, the text's own size serves as the area, which keeps the positions
    // finite.
    Vector2 space{std::isfinite(area.x) ? area.x : widest, std::isfinite(area.y) ? area.y : height};
    // For a height of 40 in a space of 100, top, middle and bottom give 0, 30 and 60.
    top = (space.y - height) * float(1 - up) / 2;
    x.assign(text.Letters().size(), 0);
    for (Line& line : lines) {
        float width = line.width * factor, dotsWidth = DotsWidth(line) * factor, indent = line.indent * factor;
        // The indent lies on the side where reading starts. With a space of 100, a width of 60 and
        // an indent of 10, a left-aligned line starts at 10, and a right-aligned turned line
        // covers 30 to 90.
        float left = (space.x - width - dotsWidth - indent) * float(1 + across) / 2 + (line.turned ? 0 : indent);
        line.endX = line.turned ? left : left + width;
        // A turned line ends on the left: its dots come first, and its end spaces hang out beyond
        // the line's left edge.
        PlaceLetters(line, line.turned ? left + dotsWidth - line.spaces * factor : left);
    }
}

void TextLines::PlaceLetters(const Line& line, float from) {
    const std::vector<Letter>& letters = text.Letters();
    auto place = [&](uint32_t letter) {
        x[letter] = from;
        from += letters[letter].width * factor;
    };
    // Lines that run purely from left to right skip the reordering.
    bool mixed = line.turned;
    for (uint32_t i = line.from; i < line.end && !mixed; ++i) mixed = letters[i].level != 0;
    if (!mixed) {
        for (uint32_t i = line.from; i < line.end; ++i) place(i);
        return;
    }
    levels.clear();
    for (uint32_t i = line.from; i < line.end; ++i) {
        // End spaces take the paragraph's direction, so that they land at the reading end whatever
        // letters precede them.
        levels.push_back(i < line.to ? letters[i].level : uint8_t(line.turned));
    }
    order.resize(levels.size());
    // The result lists letters by their place on screen: levels 0 0 1 1 give 0 1 3 2.
    ubidi_reorderVisual(levels.data(), int32_t(levels.size()), order.data());
    for (int32_t letter : order) place(line.from + uint32_t(letter));
}

// Carets

float TextLines::CaretX(const Line& line, size_t letter) const {
    if (line.end == line.from) return line.endX;
    bool behind = letter >= line.end;
    if (behind) letter = line.end - 1;
    bool turned = text.Letters()[letter].level & 1;
    // A letter read from right to left starts at its right edge, so the caret before it stands
    // there and the caret behind it on the left.
    return x[letter] + (behind != turned ? text.Letters()[letter].width * factor : 0);
}

Rect TextLines::CaretAt(size_t place) const {
    const std::vector<Letter>& letters = text.Letters();
    const std::vector<uint32_t>& places = text.GetMarkup().places;
    // Finds the first unit at or after the byte, so an offset inside a tag moves to what follows
    // the tag. Offsets past the end give the final entry.
    size_t unit = size_t(std::lower_bound(places.begin(), places.end() - 1, place) - places.begin());
    auto next = std::upper_bound(letters.begin(), letters.end(), unit,
                                 [](size_t at, const Letter& letter) { return at < letter.begin; });
    size_t letter = unit + 1 == places.size() ? letters.size() : size_t(next - letters.begin()) - 1;
    auto line = std::upper_bound(lines.begin(), lines.end(), letter,
                                 [](size_t at, const Line& line) { return at < line.from; });
    // The line found is the last one that starts at or before the letter.
    if (line != lines.begin()) --line;
    float at = CaretX(*line, letter);
    if (letter < line->end && unit > letters[letter].begin) {
        // If several letters are drawn as one, places the caret proportionally inside it.
        float share = float(unit - letters[letter].begin) / float(text.EndOf(letter) - letters[letter].begin);
        // For three units drawn as one letter 30 wide, the caret before the second unit is 10 from
        // the edge where reading starts.
        at += (letters[letter].level & 1 ? -share : share) * letters[letter].width * factor;
    }
    return {at, BaselineOf(*line) - line->ascent * factor, 0, (line->ascent + line->descent) * factor};
}

size_t TextLines::PlaceAt(Vector2 point) const {
    // The last line is excluded from the search, so that points below the text fall back to it.
    auto line = std::find_if(lines.begin(), lines.end() - 1,
                             [&](const Line& line) { return point.y < BaselineOf(line) + line.descent * factor; });
    const std::vector<Letter>& letters = text.Letters();
    // The position after a line's last letter belongs to the next line, unless the line ends with a newline.
    size_t end = line->end == letters.size() || letters[line->end].kind == Letter::LineEnd ? line->end + 1 : line->end;
    size_t best = line->from;
    for (size_t letter = line->from; letter < end; ++letter) {
        if (std::abs(CaretX(*line, letter) - point.x) < std::abs(CaretX(*line, best) - point.x)) best = letter;
    }
    // Behind the last letter, this reads the extra entry of `places`, which is the text's length
    // in bytes.
    return text.GetMarkup().places[best < letters.size() ? letters[best].begin : text.GetMarkup().letters.size()];
}

}  // namespace Engine
