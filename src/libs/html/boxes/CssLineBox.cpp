/*
 * Collects the words of one line and works out the area that each box covers on it. Reported words
 * are filed under their owner box. Rectangles grow from the content passed in, box by box up
 * through the inline ancestors, and are handed to the boxes at the end. Height and bottom come
 * from the rectangles alone, so both are 0 while there are none.
 */
#include "libs/html/boxes/CssLineBox.h"

#include <algorithm>

#include "libs/html/boxes/CssBox.h"

namespace Html {

const CssLineBox::WordList& CssLineBox::WordsOf(const CssBox& box) const {
    static const WordList None;
    const WordList* found = relatedBoxes.Find(const_cast<CssBox*>(&box));
    return found ? *found : None;
}

const CssRect* CssLineBox::FirstWordOf(const CssBox& box) const {
    auto found = firstWords.find(&box);
    return found == firstWords.end() ? nullptr : found->second;
}

size_t CssLineBox::ReportExistanceOf(CssRect& word) {
    if (!known.insert(&word).second) return 0;
    words.push_back(&word);
    relatedBoxes[&word.OwnerBox()].push_back(&word);
    const CssBox* box = &word.OwnerBox();
    size_t boxes = 0;
    // A box with an entry has entries for its ancestors too, so the climb can stop at the first
    // known box. The first word in a span in a root paragraph returns 2, the next word in that
    // span 0, the first word in a second span 1.
    for (; box && firstWords.emplace(box, &word).second; box = box->ParentBox()) ++boxes;
    return boxes;
}

void CssLineBox::UpdateRectangle(CssBox& box, RRect content) {
    double left = content.Left(), top = content.Top(), right = content.Right(), bottom = content.Bottom();
    // The edges carry over, so a parent's rectangle encloses the child's borders and padding. With
    // borders of 1 and padding of 2, content from 10 to 50 covers 7 to 53 if the box starts and
    // ends on this line.
    for (CssBox* at = &box; at; at = at->ParentBox() && at->ParentBox()->IsInline() ? at->ParentBox() : nullptr) {
        bool image = at->IsImage();
        if (at->FirstHostingLineBox() == this || image) left -= at->ActualBorderLeftWidth() + at->ActualPaddingLeft();
        if (at->LastHostingLineBox() == this || image) right += at->ActualBorderRightWidth() + at->ActualPaddingRight();
        if (!image) {
            top -= at->ActualBorderTopWidth() + at->ActualPaddingTop();
            bottom += at->ActualBorderBottomWidth() + at->ActualPaddingBottom();
        }
        RRect covered = RRect::FromLTRB(left, top, right, bottom);
        RRect* known = rectangles.Find(at);
        rectangles[at] = known ? RRect::Union(*known, covered) : covered;
    }
}

void CssLineBox::AssignRectanglesToBoxes() {
    for (const auto& [box, rectangle] : rectangles) box->AddRectangle(*this, rectangle);
}

void CssLineBox::SetBaseLine(const CssBox& box, double top) {
    for (CssRect* word : WordsOf(box)) {
        if (!word->IsImage()) word->SetTop(top);
    }
}

double CssLineBox::LineHeight() const {
    double height = 0;
    // The tallest single rectangle counts: 0 to 10 and 5 to 20 give 15, not 20.
    for (const auto& [box, rectangle] : rectangles) height = std::max(height, rectangle.height);
    return height;
}

double CssLineBox::LineBottom() const {
    double bottom = 0;
    for (const auto& [box, rectangle] : rectangles) bottom = std::max(bottom, rectangle.Bottom());
    return bottom;
}

bool CssLineBox::IsLastSelectedWord(const CssRect& word) const {
    auto at = std::find(words.begin(), words.end(), &word);
    return at == words.end() || at + 1 == words.end() || !(*(at + 1))->Selected();
}

}  // namespace Html
