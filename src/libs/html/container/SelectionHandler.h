#pragma once

#include <memory>
#include <string>

#include "libs/html/adapters/RControl.h"
#include "libs/html/boxes/CssBox.h"
#include "libs/html/container/ContextMenuHandler.h"

namespace Html {

/// Lets the player select text with the mouse: letter by letter, or whole words after a double click. Also sets the
/// mouse cursor. Points are in page coordinates.
class SelectionHandler final : public IWordSelection {
public:
    explicit SelectionHandler(CssBox& root);

    void HandleMouseDown(RControl& parent, RPoint point, bool isInContainer);
    /// Returns true if the button ended a selection or was held too long for a click.
    bool HandleMouseUp(RControl& parent, bool leftButton);
    void HandleMouseMove(RControl& parent, RPoint point);
    void HandleMouseLeave(RControl& parent);

    void SelectWord(RControl& parent, RPoint point);
    void SelectAll(RControl& parent);
    void ClearSelection();
    /// Copies the selected text to the clipboard. Does nothing if no text is selected.
    void CopySelectedHtml();
    std::string GetSelectedText() const;
    std::string GetSelectedHtml() const;

private:
    /// A position in a word: number of bytes before it, and distance in pixels from the word's left edge. Both are -1
    /// if the whole word is selected.
    struct Place {
        CssRect* word = nullptr;
        int index = -1;
        double offset = -1;
    };

    int GetSelectingStartIndex(const CssRect& word) const override { return IsFirst(word) ? First().index : -1; }
    int GetSelectedEndIndexOffset(const CssRect& word) const override { return IsLast(word) ? Last().index : -1; }
    double GetSelectedStartOffset(const CssRect& word) const override { return IsFirst(word) ? First().offset : -1; }
    double GetSelectedEndOffset(const CssRect& word) const override { return IsLast(word) ? Last().offset : -1; }
    const Place& First() const { return backwardSelection ? selectionEnd : selectionStart; }
    const Place& Last() const { return backwardSelection ? selectionStart : selectionEnd; }
    bool IsFirst(const CssRect& word) const { return First().word == &word; }
    bool IsLast(const CssRect& word) const { return Last().word == &word; }

    bool IsSelectionOn() const;
    void HandleSelection(RControl& parent, RPoint point, bool allowPartialWords);
    void ChooseCursor(RControl& parent, RPoint point);
    bool IsInSelectedPart(const CssRect& word, RPoint point) const;
    Place PlaceIn(CssRect& word, RPoint point) const;
    bool CheckNonEmptySelection(RPoint point, bool allowPartialWords) const;
    /// Selects the words between selectionStart and selectionEnd, whichever comes first in the page. Returns true when
    /// the last word has been reached.
    bool SelectWordsInRange(CssBox& box, bool& inRange);
    void MarkAll(CssBox& box, const IWordSelection* selection);

    CssBox& root;
    ContextMenuHandler contextMenuHandler;
    RPoint selectionStartPoint;
    Place selectionStart, selectionEnd;
    bool backwardSelection = false, inSelection = false;
    bool isDoubleClickSelect = false, mouseDownInControl = false, mouseDownOnSelectedWord = false;
    bool cursorChanged = false;
    double lastMouseDown = -1e9;
};

}  // namespace Html
