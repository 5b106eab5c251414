/*
 * Paints a box and everything inside it, skipping what lies outside the current clip. Paint
 * decides whether the box shows at all, and PaintImp then draws from back to front: background and
 * borders, words, text decoration, child boxes and finally the list marker. Layout positions don't
 * include scrolling, so the scroll offset is added before areas are compared with the clip or
 * drawn. Children are tested by their extent, which is kept until the next layout.
 */
#include <cmath>

#include "libs/html/boxes/CssBox.h"
#include "libs/html/boxes/DomUtils.h"
#include "libs/html/container/HtmlContainerInt.h"
#include "libs/html/container/ImageLoadHandler.h"
#include "libs/html/layout/WordOrder.h"
#include "libs/html/painting/BackgroundImageDrawHandler.h"
#include "libs/html/painting/BordersDrawHandler.h"
#include "libs/html/painting/RenderUtils.h"

namespace Html {
namespace {

constexpr RColor DefaultSelectionBackcolor{0xA93399FF};

RRect Moved(RRect rectangle, RPoint offset) {
    rectangle.Offset(offset.x, offset.y);
    return rectangle;
}

// Widens the area to the left only: one from 10 to 60 is tested as 8 to 60.
bool IsVisible(const RGraphics& graphics, RRect rectangle) {
    constexpr double Overhang = 2;
    rectangle.x -= Overhang;
    rectangle.width += Overhang;
    return graphics.GetClip().IntersectsWith(rectangle);
}

}  // namespace

RPoint CssBox::ScrollOffset() const {
    // Fixed boxes stay in place while the page scrolls, so their offset is zero, as it is for a
    // box without a container.
    return !HtmlContainer() || IsFixed() ? RPoint() : HtmlContainer()->ScrollOffset();
}

RColor CssBox::GetSelectionBackBrush(bool forceAlpha) const {
    constexpr int Clearest = 180;
    RColor color = HtmlContainer()->SelectionBackColor();
    if (color.IsEmpty()) color = DefaultSelectionBackcolor;
    // Limits the opacity if asked to: an alpha of 255 becomes 180, while 100 stays as it is.
    return forceAlpha && color.A() > Clearest ? RColor::FromArgb(Clearest, color.R(), color.G(), color.B()) : color;
}

// Returns a rectangle around the box and all its displayed content, including children that stick
// out of its bounds. Without it, a child outside its parent could be skipped along with the
// parent.
const RRect& CssBox::GetExtent() {
    const int layout = HtmlContainer()->LayoutCount();
    // Stores the current layout count and compares the previous one in a single step. The extent
    // is computed once per layout, so a box that moves without a new layout keeps its old extent.
    if (std::exchange(extentLayout, layout) == layout) return extent;
    // A fixed box doesn't scroll with its parent, so the parent's position can't tell whether it
    // shows. The huge extent also enters the parent's union and keeps the parent from being
    // skipped.
    constexpr RRect Everywhere{-1e9, -1e9, 2e9, 2e9};
    extent = Position() == "fixed" ? Everywhere : Bounds();
    for (const auto& [line, rectangle] : rectangles) extent = RRect::Union(extent, rectangle);
    for (const auto& word : words) extent = RRect::Union(extent, word->Rectangle());
    for (const auto& box : boxes) {
        if (box->Display() != "none") extent = RRect::Union(extent, box->GetExtent());
    }
    if (listItemBox) extent = RRect::Union(extent, listItemBox->GetExtent());
    return extent;
}

void CssBox::Paint(RGraphics& graphics) {
    if (Display() == "none" || Visibility() != "visible") return;
    const bool suspends = Position() == "fixed";
    if (suspends) graphics.SuspendClipping();
    try {
        // A box without line rectangles isn't tested here, since its children may show even if its
        // own area doesn't.
        const bool shows = rectangles.empty() || graphics.GetClip().IntersectsWith(RenderUtils::VisibleAreaOf(*this));
        if (shows) PaintImp(graphics);
    } catch (const std::exception& error) {
        // Catching the error here lets the parent go on with its next child, and lets clipping
        // resume below.
        HtmlContainer()->ReportError(HtmlRenderErrorType::Paint, "Exception in box paint", error.what());
    }
    if (suspends) graphics.ResumeClipping();
}

void CssBox::PaintImp(RGraphics& graphics) {
    // An empty cell with this style shows neither its background nor its borders.
    if (Display() == "table-cell" && EmptyCells() == "hide" && IsSpaceOrEmpty() && boxes.empty()) return;
    const bool clipped = RenderUtils::ClipGraphicsByOverflow(graphics, *this);
    const RPoint offset = ScrollOffset();
    // A box without line rectangles is painted once with its bounds, and that single area counts
    // as both first and last.
    const size_t count = std::max(rectangles.size(), size_t(1));
    const auto forEachVisible = [&](auto paint) {
        for (size_t i = 0; i < count; ++i) {
            const RRect area = Moved(rectangles.empty() ? Bounds() : rectangles[i].second, offset);
            if (IsVisible(graphics, area)) paint(area, i == 0, i + 1 == count);
        }
    };
    forEachVisible([&](const RRect& area, bool isFirst, bool isLast) {
        PaintBackground(graphics, area, isFirst);
        BordersDrawHandler::DrawBoxBorders(graphics, *this, area, isFirst, isLast);
    });
    PaintWords(graphics, offset);
    if (!TextDecoration().empty() && TextDecoration() != "none") {
        forEachVisible(
            [&](const RRect& area, bool isFirst, bool isLast) { PaintDecoration(graphics, area, isFirst, isLast); });
    }

    const auto layerOf = [](const CssBox& box) {
        return box.Position() == "fixed" ? 2 : box.Position() == "absolute" ? 1 : 0;
    };
    // Each pass paints one layer: normal boxes, then absolute ones, then fixed ones on top. The
    // first pass looks at every child and raises the limit before testing visibility, so further
    // passes run only if a child needs them.
    int last = 0;
    for (int layer = 0; layer <= last; ++layer) {
        for (const auto& box : boxes) {
            const int own = layerOf(*box);
            last = std::max(last, own);
            if (own == layer && IsVisible(graphics, Moved(box->GetExtent(), offset))) box->Paint(graphics);
        }
    }
    // The clip must be gone before the list marker is painted, or the box's own overflow would cut
    // the marker off.
    if (clipped) graphics.PopClip();
    if (listItemBox) listItemBox->Paint(graphics);
}

void CssBox::PaintBackground(RGraphics& graphics, const RRect& rectangle, bool isFirst) {
    if (rectangle.IsEmpty()) return;
    const RColor color = ActualBackgroundColor();
    const bool hasGradient = BackgroundGradient() != "none";
    if (hasGradient || RenderUtils::IsColorVisible(color)) {
        const RBrush brush =
            hasGradient ? RBrush(color, ActualBackgroundGradient(), ActualBackgroundGradientAngle()) : RBrush(color);
        if (IsRounded()) {
            const RenderUtils::CornerRadii radii = RenderUtils::RadiiOf(*this, rectangle);
            graphics.DrawPath(brush, RenderUtils::GetRoundRect(rectangle, radii));
        } else {
            graphics.DrawRectangle(brush, rectangle);
        }
    }
    // The image is painted over the colour, and only in the first rectangle, so a box that spans
    // several lines shows it once.
    if (isFirst && imageLoadHandler && imageLoadHandler->Image()) {
        BackgroundImageDrawHandler::DrawBackgroundImage(graphics, *this, *imageLoadHandler->Image(), rectangle);
    }
}

void CssBox::PaintWords(RGraphics& graphics, RPoint offset) {
    for (const auto& word : words) {
        if (word->IsLineBreak() || !graphics.GetClip().IntersectsWith(Moved(word->Rectangle(), offset))) continue;
        if (word->Selected()) {
            PaintSelectedWord(graphics, *word, offset);
        } else {
            PaintWord(graphics, *word, offset, ActualColor());
        }
    }
}

void CssBox::PaintWord(RGraphics& graphics, const CssRect& word, RPoint offset, RColor color) {
    graphics.DrawString(word.Text(), MeasuredFont(), color, {word.Left() + offset.x, word.Top() + offset.y},
                        Direction() == "rtl");
}

void CssBox::PaintSelectedWord(RGraphics& graphics, const CssRect& word, RPoint offset) {
    const CssLineBox* line = DomUtils::GetCssLineBoxByWord(word);
    const bool firstOfLine = !line || line->Words().empty() || line->Words()[0] == &word;
    const bool lastSelected = !line || line->IsLastSelectedWord(word);
    // A negative offset means that the selection doesn't stop inside the word on that side. It
    // then runs to the word's edge and takes in the adjoining space.
    double start = word.SelectedStartOffset(), end = word.SelectedEndOffset();
    // Space at the start of a line or behind the last selected word isn't highlighted.
    double before = !firstOfLine && word.HasSpaceBefore() ? ActualWordSpacing() : 0;
    double after = word.HasSpaceAfter() && !lastSelected ? ActualWordSpacing() : 0;
    // In such a word, the selection starts on the right. In a word 40 wide, a start of 30 and an
    // end of -1 are swapped, which highlights everything from the left edge to 30.
    if (IsReadFromRight(word)) {
        std::swap(start, end);
        std::swap(before, after);
    }
    if (start < 0) start = -before;
    if (end < 0) end = word.Width() + after;
    // The line's height gives words of different sizes a highlight of equal height.
    const double height = line ? line->LineHeight() : word.Height();
    const RRect selected{word.Left() + offset.x + start, word.Top() + offset.y, end - start, height};
    graphics.DrawRectangle(GetSelectionBackBrush(false), selected);

    const RColor fore = HtmlContainer()->SelectionForeColor();
    if (fore.IsEmpty()) return PaintWord(graphics, word, offset, ActualColor());
    const RRect clip = graphics.GetClip();
    // Draws the whole word each time and lets the clip cut out one part. A letter on the edge of
    // the selection thus changes colour midway without shifting.
    const auto paintBetween = [&](double left, double right, RColor color) {
        if (left >= right) return;
        graphics.PushClip(RRect::Intersect(clip, RRect::FromLTRB(left, clip.Top(), right, clip.Bottom())));
        PaintWord(graphics, word, offset, color);
        graphics.PopClip();
    };
    paintBetween(clip.Left(), selected.Left(), ActualColor());
    paintBetween(selected.Left(), selected.Right(), fore);
    paintBetween(selected.Right(), clip.Right(), ActualColor());
}

void CssBox::PaintDecoration(RGraphics& graphics, const RRect& rectangle, bool isFirst, bool isLast) {
    // Other decorations, such as "overline", start from the top of the rectangle.
    double y = rectangle.Top();
    if (TextDecoration() == "underline") y = std::nearbyint(y + MeasuredFont().UnderlineOffset());
    if (TextDecoration() == "line-through") y += rectangle.height / 2;
    y -= ActualPaddingBottom() - ActualBorderBottomWidth();
    // Only the outer ends of the box are inset, so the line runs through where the box wraps.
    const double left = rectangle.Left() + (isFirst ? LeftEdge(false) : 0);
    const double right = rectangle.Right() - (isLast ? RightEdge(false) : 0);
    graphics.DrawLine(RPen{ActualColor()}, {left, y}, {right, y});
}

}  // namespace Html
