/*
 * Computes the position and size of a box and of what it contains, from top to bottom.
 * PerformLayout measures the words, takes the width from the containing block, places the box
 * below its previous sibling and then has it filled by the table engine, the line engine or its
 * child boxes; the content determines the bottom edge. Margins that meet are merged on the way,
 * and finally the page is widened to hold the box. Siblings have to be laid out in order, because
 * positions and list numbers continue from the sibling before. Measured words, the widest word and
 * the list marker are kept for later layouts.
 */
#include <cmath>
#include <stdexcept>

#include <fmt/format.h>

#include "engine/base/Math.h"
#include "engine/base/Text.h"
#include "libs/html/boxes/CssBox.h"
#include "libs/html/boxes/DomUtils.h"
#include "libs/html/boxes/ListNumber.h"
#include "libs/html/container/HtmlContainerInt.h"
#include "libs/html/container/ImageLoadHandler.h"
#include "libs/html/layout/CssLayoutEngine.h"
#include "libs/html/layout/CssLayoutEngineTable.h"
#include "libs/html/parsing/CssNumbers.h"

namespace Html {
namespace {

constexpr double MarkerGap = 5;

bool HoldsLines(std::string_view display) {
    return display == "block" || display == "list-item" || display == "table" || display == "inline-table" ||
           display == "table-cell";
}
// Boxes for which this is false don't push down the lower edge of their parent.
bool TakesRoom(const CssBox& box) {
    return box.Display() != "none" && box.Position() != "absolute" && box.Position() != "fixed";
}

}  // namespace

// The adapter is asked once and only a pointer is kept, so its font has to outlive the box.
const RFont& CssBox::MeasuredFont() {
    if (!measuredFont) {
        const RFontImpl& font = ActualFont();
        measuredFont = &HtmlContainer()->Adapter().GetFont(font.FontFamily(), font.Size(), font.Style());
    }
    return *measuredFont;
}

// Block children are laid out through this method too, so an ordinary error ends only the
// innermost box in which it occurs, and its siblings still get their layout. The handler for
// std::length_error has to come first, because that class is derived from std::exception.
void CssBox::PerformLayout() {
    try {
        PerformLayoutImp();
    } catch (const std::length_error&) {
        throw;  // the page is too complex, so its whole layout ends
    } catch (const std::exception& error) {
        HtmlContainer()->ReportError(HtmlRenderErrorType::Layout, "Exception in box layout", error.what());
    }
}

void CssBox::PerformLayoutImp() {
    if (Display() == "none") return;
    constexpr size_t CostOfBox = 25;  // in the same unit as words
    HtmlContainer()->SpendLayout(CostOfBox);
    RectanglesReset();
    // Lines and minimum widths are calculated from the widths of words, so measuring comes before
    // both.
    MeasureWordsSize();
    // A copy, since the reference that Display() returns is valid only until a property is set.
    const std::string display = Display();
    if (HoldsLines(display)) {
        if (display != "table-cell" && display != "table") {
            const double room = ContainingBlock().AvailableWidth();
            double width = room;
            if (Width() != "auto" && !Width().empty()) width = CssValueParser::ParseLength(Width(), room, *this);
            const double most = CssValueParser::ParseLength(MaxWidth(), room, *this);
            if (most > 0 && display != "table") width = std::min(width, most);
            // Margins in percent refer to the current width of the box, so the full width is
            // stored before they are read. With 600 pixels of room, a width of 50% and margins of
            // 5%, the size is first 300; each margin is then 15, and 270 remain.
            SetSize({width, Size().height});
            SetSize({width - ActualMarginLeft() - ActualMarginRight(), Size().height});
        }
        // Needs the final width, from which a centred box gets its position. Table cells keep the
        // position they have.
        if (display != "table-cell") PlaceBelowSibling();
        if (display == "table" || display == "inline-table") {
            CssLayoutEngineTable::PerformLayout(*this);
        } else if (DomUtils::ContainsInlinesOnly(*this)) {
            // Starts with a height of zero. PlaceBelowSibling has done this for the other boxes,
            // but not for table cells.
            SetActualBottom(Location().y);
            CssLayoutEngine::CreateLineBoxes(*this);
        } else {
            // The right and bottom edges are derived from the children, so these have to be
            // complete first.
            for (const auto& box : boxes) box->PerformLayout();
            SetActualRight(CalculateActualRight());
            SetActualBottom(MarginBottomCollapse());
        }
    } else if (const CssBox* previous = DomUtils::GetPreviousSibling(*this)) {
        // A box without lines of its own takes over the place and the lower edge of its previous
        // sibling, so that a box after it can continue from there.
        if (Location().IsEmpty()) SetLocation(const_cast<CssBox*>(previous)->Location());
        SetActualBottom(const_cast<CssBox*>(previous)->ActualBottom());
    }
    // Kept before the height property is applied, which can only extend the box. If the box starts
    // at 100 and its content ends at 180, a height of 120 pixels moves the bottom to 220, while
    // one of 50 leaves it at 180.
    contentBottom = ActualBottom();
    SetActualBottom(std::max(ActualBottom(), Location().y + ActualHeight()));
    CreateListItemBox();
    if (!IsFixed()) WidenPage();
}

// Puts the box at the left inner edge of its containing block and below the previous sibling, or
// at the top of its parent if it is the first. If the sibling ends at 200 without a border and has
// a bottom margin of 20, a box with a top margin of 30 starts at 230. Fixed boxes aren't moved.
void CssBox::PlaceBelowSibling() {
    if (Position() != "fixed") {
        CssBox* previous = DomUtils::GetPreviousSibling(*this);
        CssBox& around = ContainingBlock();
        double x = around.Location().x + around.ActualPaddingLeft() + around.ActualBorderLeftWidth();
        double y = 0;
        if (!previous) y = parentBox ? parentBox->ClientTop() : Location().y;
        y += MarginTopCollapse(previous);
        if (previous) y += previous->ActualBottom() + previous->ActualBorderBottomWidth();
        const bool isCentred = HasAutoMargins() && Display() != "table";  // the width of tables isn't known yet
        // Half of the remaining room goes to the left: a box of 400 pixels in 600 moves by 100. A
        // box that is wider than the room stays at the left edge.
        if (isCentred) x += std::max(around.AvailableWidth() - Size().width, 0.0) / 2;
        SetLocation({x + ActualMarginLeft(), y});
    }
    // The bottom is stored as a height relative to the location, so it is set after the box has
    // been moved.
    SetActualBottom(Location().y);
}

/// Returns the last block that takes up space. Null if the box contains only text.
CssBox* CssBox::LastBlock() const {
    // Searched from the end, so that hidden, absolute and fixed boxes behind the last one that
    // counts are passed over.
    const auto last = std::find_if(boxes.rbegin(), boxes.rend(), [](auto& box) { return TakesRoom(*box); });
    return last == boxes.rend() || (*last)->IsInline() ? nullptr : last->get();
}

/// Returns true if the margins of blocks inside extend beyond an edge of this box. `edge` is the width of border and
/// padding there.
bool CssBox::IsOpen(double edge) const {
    // The root is never open, since there is no box outside to take over the margin. Less than a
    // tenth of a pixel counts as no edge.
    return parentBox && (IsBlock() || Display() == "list-item") && Overflow() == "visible" && edge < 0.1;
}

// A box with a height of its own keeps the margin of its last block inside.
bool CssBox::IsOpenBelow() {
    return Height() == "auto" && IsOpen(ActualPaddingBottom() + ActualBorderBottomWidth());
}

/// Returns the margin below the box. Margins that meet there aren't added: the largest one counts.
double CssBox::MarginBelow() {
    // Goes down through the last blocks as long as the boxes are open below. With margins of 10
    // here, 25 in the last block and 15 in the last block of that one, the result is 25.
    CssBox* last = IsOpenBelow() ? LastBlock() : nullptr;
    return std::max(ActualMarginBottom(), last ? last->MarginBelow() : 0);
}

/// Returns the distance from the previous box or, for the first box, from the upper edge of its parent. Margins that
/// meet there aren't added: the largest one counts.
double CssBox::MarginTopCollapse(const CssBox* previous) {
    double margin = ActualMarginTop();
    if (previous) {
        margin = std::max(const_cast<CssBox*>(previous)->MarginBelow(), margin);
        SetCollapsedMarginTop(margin);
    } else if (parentBox && parentBox->IsOpen(parentBox->ActualPaddingTop() + parentBox->ActualBorderTopWidth())) {
        // The parent has already been moved by its own merged margin, so only the excess is added
        // here. If that was 20 and this margin is 30, the box moves by 10 more and passes on 30 to
        // its first child; with a margin of 15 it doesn't move.
        const double around = parentBox->CollapsedMarginTop();
        SetCollapsedMarginTop(std::max(margin, around));
        margin = std::max(0.0, margin - around);
    } else {
        SetCollapsedMarginTop(margin);
    }
    constexpr double RuleMargin = 1.1f;
    // A rule without a margin still keeps a distance from what is above: about 17.6 pixels if the
    // em height is 16. The stored merged margin isn't changed by this.
    return margin < 0.1 && TagName() == "hr" ? GetEmHeight() * RuleMargin : margin;
}

// If the box is open below, the margin of the last block counts outside, through MarginBelow, and
// must not be added here as well. Otherwise it is part of the box: a last block that ends at 300
// with a margin of 20, a padding of 5 and a border of 1 give 326. The bottom never moves up.
double CssBox::MarginBottomCollapse() {
    CssBox* last = LastBlock();
    if (!last) return ActualBottom();
    const double margin = IsOpenBelow() ? 0 : last->MarginBelow();
    return std::max(ActualBottom(), last->ActualBottom() + margin + ActualPaddingBottom() + ActualBorderBottomWidth());
}

// A right edge beyond Unrestricted shows that the box was laid out without a limit. Its real width
// then follows from the child that extends farthest to the right.
double CssBox::CalculateActualRight() {
    if (ActualRight() <= CssLayoutEngine::Unrestricted) return ActualRight();
    double right = 0;
    for (const auto& box : boxes) right = std::max(right, box->ActualRight() + box->ActualMarginRight());
    return right + ActualPaddingRight() + ActualMarginRight() + ActualBorderRightWidth();
}

/// Returns the width of the widest word, including the sign that is attached to it.
double CssBox::WidestWord() const {
    double widest = 0, width = 0;
    for (const auto& word : words) {
        // Attached words can't be separated, so their widths add up. Widths of 30, 5 (attached)
        // and 20 give 30, 35 and 20, so the widest is 35.
        width = word->Width() + (word->IsAttached() ? width : 0);
        widest = std::max(widest, width);
    }
    return widest;
}

// The result is cached, so all words inside have to be measured before the first call. The box
// that wins hands up its word together with the borders and paddings around it, and each level
// adds its own. A word of 80 in a box with edges of 4, inside one with edges of 10, gives 80 and
// 14, which makes a minimum width of 94.
const CssBox::Widest& CssBox::FindWidest() {
    if (widest) return *widest;
    widest = Widest();
    widest->word = WidestWord();
    if (words.empty()) {
        for (const auto& box : boxes) {
            if (box->Display() == "none") continue;
            const Widest& inner = box->FindWidest();
            if (inner.word > widest->word) *widest = inner;
        }
    }
    if (widest->word > 0) widest->around += LeftEdge(false) + RightEdge(false);
    return *widest;
}

double CssBox::GetMinimumWidth() {
    const Widest& found = FindWidest();
    return found.word + found.around;
}

// Adds up the margins of the box and all its ancestors, but only if the box or its parent was laid
// out without a width limit. Otherwise the result is 0.
double CssBox::GetWidthMarginDeep() {
    bool restricted = Size().width <= CssLayoutEngine::Unrestricted &&
                      (!parentBox || parentBox->Size().width <= CssLayoutEngine::Unrestricted);
    double sum = 0;
    for (CssBox* box = restricted ? nullptr : this; box; box = box->parentBox) {
        sum += box->ActualMarginLeft() + box->ActualMarginRight();
    }
    return sum;
}

void CssBox::WidenPage() {
    HtmlContainerInt& container = *HtmlContainer();
    RPoint start = container.Location();
    double width = GetMinimumWidth() + GetWidthMarginDeep();
    // The right edge means something only if the width was limited. If it wasn't, the minimum
    // width alone decides.
    if (Size().width < CssLayoutEngine::Unrestricted) width = std::max(width, ActualRight() - start.x);
    container.WidenTo({width, ActualBottom() - start.y});
}

double CssBox::LeftEdge(bool withMargin) {
    return (withMargin ? ActualMarginLeft() : 0) + ActualBorderLeftWidth() + ActualPaddingLeft();
}

double CssBox::RightEdge(bool withMargin) {
    return (withMargin ? ActualMarginRight() : 0) + ActualBorderRightWidth() + ActualPaddingRight();
}

/// Sums for GetMinMaxWidth while it walks through the box.
struct CssBox::ContentWidths {
    // `min` is the widest word so far and `words` the length of the current line. `paddings` grows
    // with each box visited, while `margins` holds only those of the boxes that the walk is inside
    // of at the moment.
    double min = 0, words = 0, paddings = 0, margins = 0;
};

CssBox::ContentWidth CssBox::GetMinMaxWidth() {
    ContentWidths widths;
    AddContentWidths(widths);
    // A value as large as Unrestricted is no real width and would make the box endless, so it
    // counts as 0.
    double narrowest = widths.min < CssLayoutEngine::Unrestricted ? widths.min : 0;
    return {widths.paddings + narrowest, widths.paddings + widths.words};
}

void CssBox::AddContentWidths(ContentWidths& widths) {
    if (Display() == "none") return;
    HtmlContainer()->SpendLayout(1);
    std::optional<double> before;
    // Such a box begins a new line, so the length of the line before is set aside and the longer
    // one wins at the end. After text of 120, a block with words of 80 and margins of 10 on both
    // sides reaches 100, and 120 remains. Inline boxes and table cells continue the line, so their
    // widths add up.
    if (Display() != "inline" && Display() != "table-cell" && WhiteSpace() != "nowrap") {
        before = std::exchange(widths.words, widths.margins);
    }
    widths.paddings += LeftEdge(false) + RightEdge(false);
    if (Display() == "table") widths.paddings += CssLayoutEngineTable::GetTableSpacing(*this);
    for (const auto& word : words) {
        widths.words += word->FullWidth() + (word->HasSpaceBefore() ? ActualWordSpacing() : 0);
    }
    widths.min = std::max(widths.min, WidestWord());
    if (!words.empty() && !words.back()->HasSpaceAfter()) widths.words -= words.back()->ActualWordSpacing();
    if (words.empty()) {
        for (const auto& box : boxes) {
            double margin = box->ActualMarginLeft() + box->ActualMarginRight();
            widths.margins += margin;
            box->AddContentWidths(widths);
            widths.margins -= margin;
        }
    }
    if (before) widths.words = std::max(widths.words, *before);
}

// Rectangles, words, child boxes and the list marker store their own positions on the page, so all
// of them have to move along. The marker isn't among the child boxes and is moved separately.
void CssBox::OffsetTop(double amount) {
    for (auto& [line, rectangle] : rectangles) rectangle.y += amount;
    for (const auto& word : words) word->SetTop(word->Top() + amount);
    for (const auto& box : boxes) box->OffsetTop(amount);
    if (listItemBox) listItemBox->OffsetTop(amount);
    SetLocation({Location().x, Location().y + amount});
}

// Moves the box to the next page if a page border runs through it, and returns whether it did. On
// pages of 1000 without a margin, a box from 950 to 1050 has the remainders 950 and 50; as the
// first is larger, it moves by 51 to 1001. Boxes as high as a page or higher stay, since they fit
// nowhere. Only the location changes here, not that of the contents.
bool CssBox::BreakPage() {
    const HtmlContainerInt& container = *HtmlContainer();
    double page = container.PageSize().height;
    if (Size().height <= 0 || Size().height >= page) return false;
    double top = std::fmod(Location().y - container.MarginTop(), page);
    double bottom = std::fmod(ActualBottom() - container.MarginTop(), page);
    if (top <= bottom) return false;
    SetLocation({Location().x, Location().y + page - top + 1});
    return true;
}

void CssBox::MeasureWordsSize() {
    HtmlContainerInt& container = *HtmlContainer();
    if (BackgroundImage() != "none" && !BackgroundImage().empty() && !imageLoadHandler) {
        imageLoadHandler = std::make_unique<ImageLoadHandler>(container, [&container](bool async) {
            // A background doesn't affect the size of the box, so repainting is enough and no new
            // layout is requested.
            if (async) container.RequestRefresh(false);
        });
        imageLoadHandler->LoadImage(BackgroundImage(), HtmlTag());
    }
    while (MeasureNextWord()) {
    }
}

// Continues after the last measured word, so words that are added later are picked up by the next
// call and none is measured twice. Returns false when nothing is left.
bool CssBox::MeasureNextWord() {
    if (measuredWords == words.size()) return false;
    const RFont& font = MeasuredFont();
    if (measuredWords == 0) MeasureWordSpacing(font.GetWhitespaceWidth());
    CssRect& word = *words[measuredWords++];
    // Line breaks take no width but have the height of the font, so that an empty line isn't flat.
    word.SetWidth(word.IsLineBreak() ? 0 : font.MeasureString(word.Text()));
    word.SetHeight(font.Height());
    return true;
}

// List items

int CssBox::GetIndexForList() const {
    auto isItem = [](auto& box) { return box->Display() == "list-item"; };
    if (!parentBox) return 1;
    bool reversed = !parentBox->GetAttribute("reversed").empty();
    for (size_t i = IndexInParent(); i-- > 0;) {
        const CssBox& before = *parentBox->boxes[i];
        // Counts on from the nearest item before, which must have had its layout already. The sum
        // stops at the limits of int.
        if (before.Display() == "list-item") return Engine::AddSaturated(before.listIndex, reversed ? -1 : 1);
    }
    auto start = ReadNumber(parentBox->GetAttribute("start"));
    constexpr double Largest = 1e9;
    // Limited before the conversion, because a number outside the range of int has no defined
    // result.
    if (start) return int(std::clamp(*start, -Largest, Largest));
    // A reversed list without a start value counts down to 1: with five items, the first one gets
    // 5.
    return reversed ? int(std::ranges::count_if(parentBox->boxes, isItem)) : 1;
}

std::string CssBox::ListMarker() const {
    constexpr std::pair<std::string_view, std::string_view> Signs[] = {{"disc", "•"}, {"circle", "o"}, {"square", "♠"}};
    const std::string style = Engine::ToLower(ListStyleType());
    for (auto [name, sign] : Signs) {
        if (style == name) return std::string(sign);
    }
    // An index of 7 becomes "7." here and "07." in the next case.
    if (style == "decimal") return fmt::format("{}.", listIndex);
    if (style == "decimal-leading-zero") return fmt::format("{:02}.", listIndex);
    return ConvertToAlphaNumber(listIndex, style) + ".";
}

/// Returns the first word of the first line of text in the box or in the blocks inside it. Null if there is none.
const CssRect* CssBox::FirstWordOnLine() const {
    for (const auto& line : lineBoxes) {
        if (!line->Words().empty()) return line->Words().front();
    }
    for (const auto& box : boxes) {
        if (const CssRect* word = box->FirstWordOnLine()) return word;
    }
    return nullptr;
}

void CssBox::CreateListItemBox() {
    if (Display() != "list-item") return;
    // Set even if no marker is shown, because the next item counts on from it.
    listIndex = GetIndexForList();
    if (ListStyleType() == "none") return;
    if (!listItemBox) {
        listItemBox = std::make_unique<CssBox>();
        listItemBox->InheritStyle(*this);
        listItemBox->SetDisplay("inline");
        listItemBox->SetHtmlContainer(HtmlContainer());
        listItemBox->SetText(SubString(ListMarker()));
        listItemBox->ParseToWords();
        listItemBox->MeasureWordsSize();
    }
    if (listItemBox->words.empty()) return;
    CssRect& marker = *listItemBox->words[0];
    bool onRight = Direction() == "rtl";
    // The marker stands outside the box: with the box at 40 and a marker 12 wide, it starts at 23.
    marker.SetLeft(onRight ? ActualRight() + MarkerGap : Location().x - marker.Width() - MarkerGap);
    const CssRect* first = FirstWordOnLine();
    double top = first ? first->Top() : ClientTop();
    if (first && !first->IsImage()) {
        // Puts both texts on the same baseline: with ascents of 20 for the text and 12 for the
        // marker, the marker starts 8 lower. Next to an image, the upper edges are aligned
        // instead.
        top += first->OwnerBox().MeasuredFont().Ascent() - listItemBox->MeasuredFont().Ascent();
    }
    marker.SetTop(top);
}

}  // namespace Html
