/*
 * Lays out the inline content of a block and sizes pictures. CreateLineBoxes first lets LineFlow
 * walk the tree of inline boxes, which gives the words provisional positions and opens new lines.
 * After that it goes through the finished lines and aligns them horizontally, orders their words,
 * sets the baseline and derives the box rectangles, which come last because they depend on the
 * final word positions. While words are placed, a line's rectangles belong to buttons only, and
 * several steps rely on that. ApplyCellVerticalAlignment stands apart: it needs a cell whose
 * bottom is already final.
 */
#include "libs/html/layout/CssLayoutEngine.h"

#include <algorithm>
#include <limits>

#include "libs/html/boxes/CssBox.h"
#include "libs/html/boxes/DomUtils.h"
#include "libs/html/container/HtmlContainerInt.h"
#include "libs/html/layout/WordOrder.h"
#include "libs/html/values/CssLength.h"

namespace Html {
namespace {

/// Places the words of a block one after another, and starts new lines.
struct LineFlow {
    CssBox& blockBox;
    // Both bounds stay fixed during the flow. Only the very first line may begin elsewhere,
    // because of the text indent in x.
    double limitRight, startX;
    // x and y are the place of the next word, with y as the top of the text. maxRight and
    // maxBottom are the furthest extents so far: the next line starts below maxBottom, and
    // maxRight gives the width of a block that is reduced to its content.
    double x, y, maxRight, maxBottom;
    /// Space that inline boxes with border or padding, such as buttons, need above and below the text. It is added to
    /// every line.
    double above, below;
    CssLineBox* line;

    void FlowBox(CssBox& box);

private:
    void FlowWords(CssBox& box, CssBox& child, double left, double right);
    void BreakLine(CssBox& box, CssBox& child, const CssRect& word, double left);
    void BreakLine();
    // A button without text leaves no word, but its rectangle still makes the line count as
    // occupied.
    bool IsLineEmpty() const { return line->Words().empty() && line->Rectangles().empty(); }
    void MakeRoomFor(CssBox& button);
    void SizeButton(CssBox& button, double left, size_t firstWord);
};

bool IsOutOfFlow(const CssBox& box) {
    return box.Position() == "absolute" || box.Position() == "fixed";
}

// Adds up the margins on the way down, so a word in a box with margin 3 inside one with margin 5
// moves by 8. The walk ends at boxes that have words.
void AdjustAbsolutePosition(CssBox& box, double left, double top) {
    left += box.ActualMarginLeft();
    top += box.ActualMarginTop();
    for (const auto& word : box.Words()) {
        word->SetLeft(word->Left() + left);
        word->SetTop(word->Top() + top);
    }
    if (!box.Words().empty()) return;
    for (const auto& child : box.Boxes()) AdjustAbsolutePosition(*child, left, top);
}

// Takes the largest need, not the sum, because buttons stand side by side. A button with margin 2,
// border 1 and padding 4 at the top needs 7 above the text.
void FindRoomAround(const CssBox& box, double& above, double& below) {
    for (const auto& child : box.Boxes()) {
        if (child->Display() == "inline-block") {
            above =
                std::max(above, child->ActualMarginTop() + child->ActualBorderTopWidth() + child->ActualPaddingTop());
            below = std::max(
                below, child->ActualMarginBottom() + child->ActualBorderBottomWidth() + child->ActualPaddingBottom());
        }
        if (child->IsInline()) FindRoomAround(*child, above, below);
    }
}

/// Returns the width of border and padding to the right of a word, from all boxes inside the block that end with it.
double EdgesBehind(const CssRect& word, const CssBox& block) {
    double edges = 0;
    const CssBox* inner = nullptr;
    for (CssBox* box = &word.OwnerBox(); box && box != &block; inner = box, box = box->ParentBox()) {
        // The climb ends at the first box in which something follows. In the first round there is
        // no inner box yet, so the word itself must be the last one of its box.
        if (inner ? box->Boxes().back().get() != inner : box->Words().back().get() != &word) break;
        edges += box->RightEdge(false);
    }
    return edges;
}

// FlowBox measures a box only when it reaches it, but MakeRoomFor needs the width of a whole
// button beforehand, including its nested boxes.
void MeasureAll(CssBox& box) {
    box.MeasureWordsSize();
    for (const auto& child : box.Boxes()) {
        if (child->Display() != "none") MeasureAll(*child);
    }
}

/// Starts a new line if a button doesn't fit into this one. Otherwise it would be torn apart.
void LineFlow::MakeRoomFor(CssBox& button) {
    // On an empty line the button stays even if it is too wide, since another line would offer no
    // more room.
    if (IsLineEmpty()) return;
    MeasureAll(button);
    const double edges = button.LeftEdge(false) + button.RightEdge(false);
    // The wider of content and styled width decides. Only the styled width still needs border and
    // padding added.
    if (x + std::max(button.GetMinMaxWidth().max, button.ActualWidth() + edges) > limitRight) BreakLine();
}

/// Gives a button the size from its style, and aligns its text in it. `left` is where its content begins.
void LineFlow::SizeButton(CssBox& button, double left, size_t firstWord) {
    const CssLineBox::WordList& words = line->Words();
    const bool hasText = firstWord < words.size();
    // The width that the text takes up, including the right edges of inner boxes that end with the
    // last word. It is 0 if the button added no word to the line.
    const double used = hasText ? words.back()->Right() + EdgesBehind(*words.back(), button) - left : 0;
    const double width = std::max(button.ActualWidth(), used);
    const double height = std::max(button.ActualHeight(), button.ActualLineHeight());
    if (width <= 0 || (width <= used && height <= 0)) return;
    const std::string& align = button.TextAlign();
    // With a width of 100 and 60 used, centred text moves by 20 and right-aligned text by 40.
    const double shift = align == "center" ? (width - used) / 2 : align == "right" ? width - used : 0;
    for (size_t i = firstWord; i < words.size(); ++i) words[i]->SetLeft(words[i]->Left() + shift);
    // Moves on to the end of the content area, but not back if the text already reaches further.
    // FlowBox adds the right edge afterwards.
    x = std::max(x, left + width);
    const double above = button.ActualBorderTopWidth() + button.ActualPaddingTop();
    const double below = button.ActualBorderBottomWidth() + button.ActualPaddingBottom();
    // The content area grows by border and padding on four sides. With y at 50 and 6 above, the
    // rectangle starts at 44, in the room that FindRoomAround reserved.
    line->Rectangles()[&button] = {left - button.LeftEdge(false), y - above,
                                   width + button.LeftEdge(false) + button.RightEdge(false), height + above + below};
}

// Calls itself for children without words and hands the others to FlowWords. The position at entry
// is kept, because the styled height, the button's rectangle and absolute boxes are all worked out
// from it afterwards.
void LineFlow::FlowBox(CssBox& box) {
    const double entryX = x, entryY = y, savedRight = maxRight, savedBottom = maxBottom;
    const CssLineBox* entryLine = line;
    const size_t firstWord = line->Words().size();
    box.SetFirstHostingLineBox(line);
    for (const auto& child : box.Boxes()) {
        if (child->Display() == "none") continue;
        const bool outside = IsOutOfFlow(*child);
        const double left = outside ? 0 : child->LeftEdge(true), right = outside ? 0 : child->RightEdge(true);
        child->RectanglesReset();
        child->MeasureWordsSize();
        // Has to happen before the left edge is added to x, because a line break sets x back to
        // the start and the edge would be lost.
        if (child->Display() == "inline-block") MakeRoomFor(*child);
        x += left;
        if (child->Words().empty()) {
            FlowBox(*child);
        } else {
            FlowWords(box, *child, left, right);
        }
        x += right;
    }
    // The height of a cell doesn't belong to its content, which may be aligned in it.
    if (box.Display() != "table-cell") maxBottom = std::max(maxBottom, entryY + box.ActualHeight());
    // Skipped if the content went on to another line, because firstWord is an index into the words
    // of the line where the box began.
    if (box.Display() == "inline-block" && line == entryLine) SizeButton(box, entryX, firstWord);
    // Text that consists of spaces only may yield no words. It still has to keep its neighbours
    // apart, so it takes the width of one space.
    if (box.IsInline() && !box.Text().IsEmpty() && box.Boxes().empty() && box.Words().empty() &&
        box.Text().IsEmptyOrWhitespace()) {
        x += box.MeasuredFont().GetWhitespaceWidth();
    }
    // What follows is placed as if this box took no width and no height. Its edges counted as 0 in
    // the flow, so its margins are added to the words here.
    if (box.Position() == "absolute") {
        x = entryX;
        maxRight = savedRight;
        maxBottom = savedBottom;
        AdjustAbsolutePosition(box, 0, 0);
    }
    box.SetLastHostingLineBox(line);
}

void LineFlow::BreakLine() {
    x = startX;
    // With maxBottom at 40, 3 below and 5 above, the next text starts at 48: the 3 belong to
    // buttons on the old line, the 5 to those on the new one.
    y = maxBottom + below + above;
    line = &blockBox.AddLineBox();
}

void LineFlow::BreakLine(CssBox& box, CssBox& child, const CssRect& word, double left) {
    const bool first = &word == child.Words().front().get();
    BreakLine();
    // If an inline box starts on the new line, its left border and padding come first.
    if (first && !word.IsLineBreak() && &box != &blockBox && &child == box.Boxes().front().get()) {
        x += box.LeftEdge(true);
    }
    // FlowBox had added the child's left edge to x before the break, which reset x. So it is added
    // once more for the first word, and for images wherever they stand.
    if (first || word.IsImage()) x += left;
}

void LineFlow::FlowWords(CssBox& box, CssBox& child, double left, double right) {
    const std::string& whiteSpace = child.WhiteSpace();
    const bool wraps = whiteSpace != "nowrap" && whiteSpace != "pre", keepsSpaces = whiteSpace == "pre-wrap";
    const bool fixed = box.IsFixed(), absolute = child.Position() == "absolute";
    const double lineHeight = box.ActualLineHeight();
    bool startsLine = false;
    // Text that must not wrap moves to a new line as a whole. With x at 80, a limit of 100 and
    // words of 30 in total, the break comes before the first word.
    if (whiteSpace == "nowrap" && x > startX) {
        double width = 0;
        for (const auto& word : child.Words()) width += word->FullWidth();
        startsLine = x + width > limitRight;
    }
    if (DomUtils::IsBoxHasWhitespace(child)) x += child.ActualWordSpacing();
    HtmlContainerInt& container = *blockBox.HtmlContainer();
    container.SpendLayout(child.Words().size());
    for (size_t i = 0; i < child.Words().size(); ++i) {
        const auto& word = child.Words()[i];
        // Comes before the break below, so that a line without visible words still gets the full
        // line height.
        maxBottom = std::max(maxBottom, y + lineHeight);
        // A word and the sign attached to it must stay together. With x at 70, a limit of 100, a
        // word of 30 and a sign of 4, the word alone would fit, but 104 is too much and both move.
        const bool hasSign = i + 1 < child.Words().size() && child.Words()[i + 1]->IsAttached();
        const double width = word->Width() + (hasSign ? child.Words()[i + 1]->Width() : 0);
        // Spaces of pre-wrap text may hang over the edge, so that they don't begin the next line.
        const bool tooWide =
            wraps && !word->IsAttached() && x + width + right > limitRight && !(keepsSpaces && word->IsSpaces());
        // A word that is too wide for an empty line stays there, because the next line isn't wider.
        if (word->IsLineBreak() || ((startsLine || tooWide) && !IsLineEmpty())) {
            startsLine = false;
            BreakLine(box, child, *word, left);
        }
        container.SpendLayout(line->ReportExistanceOf(*word));
        word->SetLeft(x);
        // Centres the word in the line height: a word of 14 in a line of 20 starts 3 lower. Images
        // start at the top, and words taller than the line aren't moved up.
        word->SetTop(y + (word->IsImage() ? 0 : std::max(lineHeight - word->Height(), 0.0) / 2));
        if (!fixed) word->BreakPage();
        x = word->Left() + word->FullWidth();
        maxRight = std::max(maxRight, word->Right());
        maxBottom = std::max(maxBottom, word->Bottom());
        // The margins are added after x and the maxima were taken from the word, so they don't
        // affect what follows.
        if (absolute) {
            word->SetLeft(word->Left() + box.ActualMarginLeft());
            word->SetTop(word->Top() + box.ActualMarginTop());
        }
    }
}

/// Sets the area that a box covers on the line, from the positions of its words.
void BubbleRectangle(CssBox& box, const CssLineBox::WordList& words, CssLineBox& line) {
    constexpr double Far = std::numeric_limits<float>::max();
    double left = Far, top = Far, right = -Far, bottom = -Far;
    CssBox* parent = box.ParentBox();
    // True if this box opens an inline parent and its first word begins a later line of the block.
    // BreakLine has then put the parent's left edge before that word, and the rectangle must reach
    // back over it.
    const bool continues = parent && parent != &line.OwnerBox() && &box == parent->Boxes().front().get() &&
                           words[0] == box.Words()[0].get() && words[0] == line.Words()[0] &&
                           &line != line.OwnerBox().LineBoxes()[0].get() && !words[0]->IsLineBreak();
    for (const CssRect* word : words) {
        left = std::min(left, word->Left() - (continues && word == words[0] ? parent->LeftEdge(true) : 0));
        top = std::min(top, word->Top());
        right = std::max(right, word->Right());
        bottom = std::max(bottom, word->Bottom());
    }
    line.UpdateRectangle(box, RRect::FromLTRB(left, top, right, bottom));
}

/// Returns the free space at the end of the line.
double GapOf(const CssLineBox& line) {
    CssBox& owner = line.OwnerBox();
    // The line must have words, which ApplyHorizontalAlignment checks first. The rightmost word is
    // searched for by position.
    auto last = std::ranges::max_element(line.Words(), {}, [](const CssRect* word) { return word->Right(); });
    double right = (*last)->Right() + EdgesBehind(**last, owner);
    // A button may reach beyond its text. If the last word ends at 150, its button at 180 and the
    // block at 200, 20 are free and not 50.
    for (const auto& [button, rectangle] : line.Rectangles()) right = std::max(right, rectangle.Right());
    return owner.ClientRight() - right;
}

void MoveLine(CssLineBox& line, double gap) {
    // A line that is full or too long keeps its left start, so that its beginning isn't pushed out
    // of the block.
    if (gap <= 0) return;
    for (CssRect* word : line.Words()) word->SetLeft(word->Left() + gap);
    for (auto& [box, rectangle] : line.Rectangles()) rectangle.x += gap;
}

/// Distributes the free space of the line among the gaps between its words. Lines with buttons keep their gaps.
void ApplyJustifyAlignment(CssLineBox& line) {
    constexpr double SmallestGap = 1;
    const bool isLast = &line == line.OwnerBox().LineBoxes().back().get();
    const double free = GapOf(line);
    // The last line of a block keeps its natural gaps instead of being stretched.
    if (isLast || free <= 0 || !line.Rectangles().empty()) return;
    std::vector<CssRect*> behindGaps;
    const CssRect* before = line.Words().front();
    for (CssRect* word : line.Words()) {
        // Words that touch, such as a word and its attached sign, have no gap between them and
        // later move together.
        if (word->Left() - std::exchange(before, word)->Right() >= SmallestGap) behindGaps.push_back(word);
    }
    if (behindGaps.empty()) return;
    size_t gaps = 0;
    for (CssRect* word : line.Words()) {
        if (gaps < behindGaps.size() && word == behindGaps[gaps]) ++gaps;
        // A word moves by the shares of all gaps before it. With 30 free and 3 gaps, words move by
        // 0, 10, 20 or 30, so the last one ends at the edge.
        word->SetLeft(word->Left() + free * double(gaps) / double(behindGaps.size()));
    }
}

void ApplyHorizontalAlignment(CssLineBox& line) {
    if (line.Words().empty()) return;
    const CssBox& owner = line.OwnerBox();
    const std::string& align = owner.TextAlign();
    if (align == "justify") return ApplyJustifyAlignment(line);
    if (align == "center") return MoveLine(line, GapOf(line) / 2);
    if (align == "right" || (align.empty() && owner.Direction() == "rtl")) MoveLine(line, GapOf(line));
}

/// Aligns all texts on the line at a common baseline, except subscript and superscript.
void ApplyVerticalAlignment(CssLineBox& line) {
    constexpr double Lowered = 0.5, Raised = 0.2;  // in parts of the word's height
    const auto ascentOf = [](CssBox& box) { return box.MeasuredFont().Ascent(); };
    // With -1 the rectangles become relative to their first word, and with 1 absolute again, so
    // they follow their text. One at 98 with its word at 103 becomes -5, and 101 once the word is
    // at 106. Buttons without words on this line stay in place.
    const auto moveButtonsWithText = [&line](double direction) {
        for (auto& [button, rectangle] : line.Rectangles()) {
            if (const CssRect* first = line.FirstWordOf(*button)) rectangle.y += direction * first->Top();
        }
    };
    moveButtonsWithText(-1);
    double baseline = -std::numeric_limits<float>::max();
    for (const auto& [box, words] : line.RelatedBoxes()) {
        // The lowest baseline wins. Tops of 10 and 14 with ascents of 16 and 10 give 26 and 24, so
        // the second text goes down to 16 and the first stays.
        if (!box->IsImage()) baseline = std::max(baseline, words[0]->Top() + ascentOf(*box));
    }
    for (const auto& [box, words] : line.RelatedBoxes()) {
        if (box->IsImage()) continue;
        const std::string& align = box->VerticalAlign();
        // For a word of height 10, subscript lies 5 lower and superscript 2 higher than normal
        // text.
        const double moved = align == "sub" ? Lowered : align == "super" ? -Raised : 0;
        line.SetBaseLine(*box, baseline - ascentOf(*box) + moved * words[0]->Height());
    }
    moveButtonsWithText(1);
}

/// Returns false for blocks that only keep others apart.
bool HasContent(const CssBox& block) {
    const auto isContent = [](const CssRect* word) { return word->IsImage() || !word->IsSpaces(); };
    return std::ranges::any_of(block.LineBoxes(),
                               [&](auto& line) { return std::ranges::any_of(line->Words(), isContent); });
}

// Zero, percentages and other units count as not given here. MeasureImageSize handles percentages
// separately.
bool IsPixels(const CssLength& length) {
    return length.Number() > 0 && length.Unit() == CssUnit::Pixels;
}

}  // namespace

void CssLayoutEngine::CreateLineBoxes(CssBox& blockBox) {
    // Lines from an earlier layout would otherwise remain before the new ones.
    blockBox.ClearLineBoxes();
    double above = 0, below = 0;
    FindRoomAround(blockBox, above, below);
    const double startX = blockBox.ClientLeft(), startY = blockBox.ClientTop() + above;
    LineFlow flow{.blockBox = blockBox,
                  .limitRight = blockBox.ClientRight(),
                  .startX = startX,
                  .x = startX + blockBox.ActualTextIndent(),
                  .y = startY,
                  .maxRight = startX,
                  .maxBottom = startY,
                  .above = above,
                  .below = below,
                  .line = &blockBox.AddLineBox()};
    flow.FlowBox(blockBox);
    // Must come before the alignment, because GapOf measures the free space up to the right edge
    // of the block.
    if (blockBox.ActualRight() >= Unrestricted) blockBox.SetActualRight(flow.maxRight + blockBox.RightEdge(false));
    for (const auto& line : blockBox.LineBoxes()) {
        ApplyHorizontalAlignment(*line);
        ApplyWordOrder(*line);
        ApplyVerticalAlignment(*line);
        for (const auto& [box, words] : line->RelatedBoxes()) BubbleRectangle(*box, words, *line);
        line->AssignRectanglesToBoxes();
    }
    blockBox.SetActualBottom(flow.maxBottom + below + blockBox.ActualPaddingBottom() +
                             blockBox.ActualBorderBottomWidth());
    const double height = blockBox.ActualHeight();
    // A table cell with visible content isn't cut to its height. Other blocks are cut if they hide
    // their overflow: with a height of 50 and content of 80, the bottom is set to 50 below the
    // top.
    const bool grows = blockBox.Display() == "table-cell" && HasContent(blockBox);
    if (!grows && !blockBox.Height().empty() && blockBox.Height() != "auto" && blockBox.Overflow() == "hidden" &&
        blockBox.ActualBottom() - blockBox.Location().y > height) {
        blockBox.SetActualBottom(blockBox.Location().y + height);
    }
}

void CssLayoutEngine::MeasureImageSize(CssRectImage& imageWord) {
    CssBox& box = imageWord.OwnerBox();
    const CssLength width(box.Width()), height(box.Height()), maxWidth(box.MaxWidth());
    const bool hasWidth = IsPixels(width), hasHeight = IsPixels(height);
    const bool hasShare = width.IsPercentage() && width.Number() > 0;
    // Is null as long as there is no picture. The size then comes from the styles or the default
    // values.
    const RImage* image = imageWord.Image().get();
    // If only a part of the picture is shown, the size of that part counts and not that of the
    // whole picture.
    const RSize own = !image                                 ? RSize()
                      : imageWord.ImageRectangle().IsEmpty() ? RSize{image->Width(), image->Height()}
                                                             : imageWord.ImageRectangle().Size();
    constexpr double HeightRatio = 1.14f, DefaultWidth = 20, DefaultHeight = 22.8f;
    bool scalesHeight = false;

    if (hasWidth) {
        imageWord.SetWidth(width.Number());
    } else if (hasShare) {
        // The number of a percentage serves as a factor here: 0.5 of an available width of 400
        // gives 200.
        imageWord.SetWidth(width.Number() * box.ContainingBlock().AvailableWidth());
        scalesHeight = !hasHeight;
    } else if (image) {
        imageWord.SetWidth(own.width);
    } else {
        imageWord.SetWidth(hasHeight ? height.Number() / HeightRatio : DefaultWidth);
    }
    double limit = std::numeric_limits<double>::infinity();
    if (IsPixels(maxWidth)) limit = maxWidth.Number();
    if (maxWidth.IsPercentage() && maxWidth.Number() > 0) {
        limit = maxWidth.Number() * box.ContainingBlock().AvailableWidth();
    }
    // If the limit narrows the picture, its height has to follow unless it is fixed. A picture of
    // 800 by 600 with a limit of 400 becomes 300 high.
    if (imageWord.Width() > limit) {
        imageWord.SetWidth(limit);
        scalesHeight = !hasHeight;
    }
    if (hasHeight) {
        imageWord.SetHeight(height.Number());
    } else if (image) {
        imageWord.SetHeight(own.height);
    } else if (hasShare) {
        // The picture is still on its way, or can't be had. If it was as high as it is wide, it would hide the text.
        const bool isVideo = box.TagName() == "iframe";
        imageWord.SetHeight(isVideo ? imageWord.Width() * 9 / 16 : DefaultHeight);
    } else {
        imageWord.SetHeight(imageWord.Width() > 0 ? imageWord.Width() * HeightRatio : DefaultHeight);
    }
    // Restores the proportions if only one side was determined by the styles. A picture of 200 by
    // 100 with a height of 50 gets a width of 100. Sizes of zero are left out because they would
    // be divisors.
    if (image && own.width > 0 && own.height > 0) {
        if ((hasWidth && !hasHeight) || scalesHeight) {
            imageWord.SetHeight(own.height * imageWord.Width() / own.width);
        } else if (hasHeight && !hasWidth && !hasShare) {
            imageWord.SetWidth(own.width * imageWord.Height() / own.height);
        }
    }
    // Added last, so that the proportions apply to the bare picture.
    imageWord.SetHeight(imageWord.Height() + box.ActualBorderTopWidth() + box.ActualBorderBottomWidth() +
                        box.ActualPaddingTop() + box.ActualPaddingBottom());
}

void CssLayoutEngine::ApplyCellVerticalAlignment(CssBox& cell) {
    const std::string& align = cell.VerticalAlign();
    if (align != "middle" && align != "bottom") return;
    // FinishRow sets the bottom of the cell to that of the row before this. With the row ending at
    // 100 and the content at 60, the content moves by 20 for the middle and by 40 for the bottom.
    double room = cell.ActualBottom() - cell.ContentBottom();
    if (align == "middle") room /= 2;
    for (const auto& child : cell.Boxes()) child->OffsetTop(room);
}

}  // namespace Html
