/*
 * Turns mouse input into a range of selected words and picks the cursor to match. A press resets
 * the old range, moves with the button held set its two ends, and the release tells the caller
 * whether a selection was made. The marked words hold a pointer to this object and ask it through
 * IWordSelection which part of them is selected. The ends are kept in the order in which the mouse
 * reached them, and backwardSelection says which one is first in the page.
 */
#include "libs/html/container/SelectionHandler.h"

#include <cmath>

#include "libs/html/boxes/DomUtils.h"
#include "libs/html/container/HtmlContainerInt.h"
#include "libs/html/layout/WordOrder.h"

namespace Html {

SelectionHandler::SelectionHandler(CssBox& root) : root(root), contextMenuHandler(*this, *root.HtmlContainer()) {}

bool SelectionHandler::IsSelectionOn() const {
    return root.HtmlContainer()->IsSelectionEnabled();
}

void SelectionHandler::HandleMouseDown(RControl& parent, RPoint point, bool isInContainer) {
    constexpr double DoubleClickSeconds = 0.4;
    if (isInContainer) {
        mouseDownInControl = true;
        // The exchange stores the new time and yields the previous one. Presses at 10.0 and 10.3
        // seconds are 0.3 apart and count as a double click.
        isDoubleClickSelect = parent.Now() - std::exchange(lastMouseDown, parent.Now()) < DoubleClickSeconds;
        mouseDownOnSelectedWord = false;
        CssRect* word = DomUtils::GetCssBoxWord(root, point);
        const bool onSelection = word && word->Selected();
        if (IsSelectionOn() && parent.LeftMouseButton()) {
            mouseDownOnSelectedWord = onSelection;
            // The selection stays until the button is released, because HandleMouseUp clears it
            // then.
            if (onSelection) return;
        } else if (parent.RightMouseButton()) {
            if (root.HtmlContainer()->IsContextMenuEnabled()) {
                contextMenuHandler.ShowContextMenu(parent, word, DomUtils::GetLinkBox(root, point));
            }
            if (onSelection) return;
        } else {
            return;
        }
    }
    ClearSelection();
    parent.Invalidate();
}

bool SelectionHandler::HandleMouseUp(RControl& parent, bool leftButton) {
    constexpr double LongestClick = 1;
    mouseDownInControl = false;
    if (IsSelectionOn()) {
        // Both flags belong to one press, so they are reset here even if the button ends a
        // selection.
        const bool ignores = std::exchange(inSelection, false);
        const bool onSelected = std::exchange(mouseDownOnSelectedWord, false);
        if (!ignores && leftButton && onSelected) {
            ClearSelection();
            parent.Invalidate();
        }
        if (ignores) return true;
    }
    return parent.Now() - lastMouseDown > LongestClick;
}

void SelectionHandler::HandleMouseMove(RControl& parent, RPoint point) {
    if (!IsSelectionOn() || !mouseDownInControl || !parent.LeftMouseButton()) return ChooseCursor(parent, point);
    if (mouseDownOnSelectedWord) return;  // dragging selected text isn't supported
    HandleSelection(parent, point, !isDoubleClickSelect);
    // HandleSelection sets the end word to null if the range is empty. A double click that covers
    // a single word doesn't count either, since both indexes are -1.
    inSelection = selectionStart.word && selectionEnd.word &&
                  (selectionStart.word != selectionEnd.word || selectionStart.index != selectionEnd.index);
}

void SelectionHandler::ChooseCursor(RControl& parent, RPoint point) {
    if (DomUtils::GetLinkBox(root, point)) {
        cursorChanged = true;
        return parent.SetCursorHand();
    }
    if (IsSelectionOn()) {
        const CssRect* word = DomUtils::GetCssBoxWord(root, point);
        // The text cursor appears over text that can still be selected, not over images or the
        // selected part of a word.
        cursorChanged = word && !word->IsImage() && !(word->Selected() && IsInSelectedPart(*word, point));
        return cursorChanged ? parent.SetCursorIBeam() : parent.SetCursorDefault();
    }
    if (std::exchange(cursorChanged, false)) parent.SetCursorDefault();
}

bool SelectionHandler::IsInSelectedPart(const CssRect& word, RPoint point) const {
    double start = word.SelectedStartOffset(), end = word.SelectedEndOffset();
    // Offsets are measured from the left edge, but a word read from the right starts at its right
    // end. After the swap, start is the left limit. A negative offset means no limit on that side.
    if (IsReadFromRight(word)) std::swap(start, end);
    return (start < 0 || point.x >= word.Left() + start) && (end < 0 || point.x <= word.Left() + end);
}

void SelectionHandler::HandleMouseLeave(RControl& parent) {
    if (std::exchange(cursorChanged, false)) parent.SetCursorDefault();
}

void SelectionHandler::SelectWord(RControl& parent, RPoint point) {
    CssRect* word = IsSelectionOn() ? DomUtils::GetCssBoxWord(root, point) : nullptr;
    if (!word) return;
    word->SetSelection(this);
    selectionStartPoint = point;
    selectionStart = selectionEnd = {word};
    parent.Invalidate();
}

void SelectionHandler::SelectAll(RControl& parent) {
    if (!IsSelectionOn()) return;
    // This also resets the two ends. Without end words the offset getters return -1, which marks
    // words as wholly selected.
    ClearSelection();
    MarkAll(root, this);
    parent.Invalidate();
}

void SelectionHandler::ClearSelection() {
    MarkAll(root, nullptr);
    selectionStartPoint = {};
    selectionStart = selectionEnd = {};
}

void SelectionHandler::MarkAll(CssBox& box, const IWordSelection* selection) {
    for (const auto& word : box.Words()) word->SetSelection(selection);
    for (const auto& child : box.Boxes()) MarkAll(*child, selection);
}

std::string SelectionHandler::GetSelectedText() const {
    return IsSelectionOn() ? DomUtils::GetSelectedPlainText(root) : std::string();
}

std::string SelectionHandler::GetSelectedHtml() const {
    return IsSelectionOn() ? DomUtils::GenerateHtml(&root, HtmlGenerationStyle::Inline, true) : std::string();
}

void SelectionHandler::CopySelectedHtml() {
    const std::string text = GetSelectedText();
    if (!text.empty()) root.HtmlContainer()->Adapter().SetToClipboard(text);
}

// Selecting with the mouse

void SelectionHandler::HandleSelection(RControl& parent, RPoint point, bool allowPartialWords) {
    const CssLineBox* line = DomUtils::GetCssLineBox(root, point);
    if (!line || line->Words().empty()) return;
    CssRect* word = DomUtils::GetCssBoxWord(*line, point);
    if (!word) {
        // With text read from the right, the order of words in the line can differ from their
        // order on the screen, so the outermost words are found by position.
        const auto byLeft = [](const CssRect* one) { return one->Left(); };
        CssRect* left = *std::ranges::min_element(line->Words(), {}, byLeft);
        CssRect* right = *std::ranges::max_element(line->Words(), {}, byLeft);
        if (point.y > line->LineBottom()) {
            word = line->Words().back();
        } else if (point.x < left->Left()) {
            word = left;
        } else if (point.x > right->Right()) {
            word = right;
        } else {
            // Between two words the selection stays as it was.
            return;
        }
    }
    const Place place = allowPartialWords ? PlaceIn(*word, point) : Place{word};
    // The start is set by the first move after a press has cleared the selection. After that only
    // the end follows the mouse.
    if (!selectionStart.word) {
        selectionStartPoint = point;
        selectionStart = place;
    }
    selectionEnd = place;

    // Words that have left the range must lose their mark. ClearSelection would be wrong here, as
    // it also forgets the start.
    MarkAll(root, nullptr);
    if (CheckNonEmptySelection(point, allowPartialWords)) {
        bool inRange = false;
        SelectWordsInRange(root, inRange);
    } else {
        // The start is kept, so the next move can open the range again.
        selectionEnd.word = nullptr;
    }
    cursorChanged = true;
    parent.SetCursorIBeam();
    parent.Invalidate();
}

SelectionHandler::Place SelectionHandler::PlaceIn(CssRect& word, RPoint point) const {
    const std::string& text = word.Text();
    if (text.empty()) return {&word};
    const CssLineBox* line = DomUtils::GetCssLineBoxByWord(word);
    const double x = point.x - word.Left();
    const bool fromRight = IsReadFromRight(word), isBelow = line && point.y > line->LineBottom();
    const bool isLeft = x <= 0, isRight = x > word.Width();
    // The end of the text is on the right, or on the left if it is read from the right. For 5
    // bytes that are 40 pixels wide, a point beyond the right edge gives index 5 and offset 40,
    // but index 0 and offset 40 if read from the right.
    if (isBelow || (fromRight ? isLeft : isRight)) return {&word, int(text.size()), fromRight ? 0 : word.Width()};
    if (isLeft || isRight) return {&word, 0, fromRight ? word.Width() : 0};
    const RFont::Fit fit = word.OwnerBox().MeasuredFont().MeasureString(text, x);
    return {&word, int(fit.length), fit.width};
}

bool SelectionHandler::CheckNonEmptySelection(RPoint point, bool allowPartialWords) const {
    if (!allowPartialWords) return true;
    // Small movements during a click shouldn't select letters. A move by 1 pixel across and 4 down
    // is still a click; 2 pixels across are not.
    const bool still = std::abs(point.x - selectionStartPoint.x) <= 1 && std::abs(point.y - selectionStartPoint.y) < 5;
    return !still && (selectionStart.word != selectionEnd.word || selectionStart.index != selectionEnd.index);
}

bool SelectionHandler::SelectWordsInRange(CssBox& box, bool& inRange) {
    for (const auto& word : box.Words()) {
        const bool isStart = word.get() == selectionStart.word, isEnd = word.get() == selectionEnd.word;
        if (!inRange && (isStart || isEnd)) {
            inRange = true;
            // The end that is met first in the page opens the range. If both are in one word, the
            // indexes decide: from 7 back to 2 is backward. This must be known before IsLast is
            // asked below, because Last depends on it.
            backwardSelection = isStart && isEnd ? selectionStart.index > selectionEnd.index : isEnd;
        }
        if (!inRange) continue;
        word->SetSelection(this);
        if (IsLast(*word)) return true;
    }
    // The flag is shared by the whole recursion, so a range can open in one box and close in
    // another. The search stops at the first box that returns true.
    return std::ranges::any_of(box.Boxes(), [&](auto& child) { return SelectWordsInRange(*child, inRange); });
}

}  // namespace Html
