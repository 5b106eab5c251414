#pragma once

#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "libs/html/boxes/CssRect.h"
#include "libs/html/values/Geometry.h"

namespace Html {

/// One line of text in a block: its words, and the rectangle that each box covers on it. Owned by the block.
class CssLineBox {
public:
    using WordList = std::vector<CssRect*>;

    explicit CssLineBox(CssBox& ownerBox) : ownerBox(ownerBox) {}

    CssBox& OwnerBox() const { return ownerBox; }
    const WordList& Words() const { return words; }
    /// The boxes that have words on this line, with these words, in order.
    const Engine::OrderedMap<CssBox*, WordList>& RelatedBoxes() const { return relatedBoxes; }
    const WordList& WordsOf(const CssBox& box) const;
    /// Returns the line's first word that is in the box or in a box inside it. Null if there is none.
    const CssRect* FirstWordOf(const CssBox& box) const;
    Engine::OrderedMap<CssBox*, RRect>& Rectangles() { return rectangles; }
    const Engine::OrderedMap<CssBox*, RRect>& Rectangles() const { return rectangles; }

    /// Adds a word to the line. Returns the number of boxes for which it is the first word on the line.
    size_t ReportExistanceOf(CssRect& word);
    /// Extends the box's rectangle on this line to include `content`. Also extends those of the inline boxes around it.
    void UpdateRectangle(CssBox& box, RRect content);
    /// Passes the rectangles to their boxes. Call it once, when the line is complete.
    void AssignRectanglesToBoxes();
    /// Sets the top of the box's words, except images. Call it before the rectangles are computed.
    void SetBaseLine(const CssBox& box, double top);

    double LineHeight() const;
    double LineBottom() const;
    bool IsLastSelectedWord(const CssRect& word) const;

private:
    CssBox& ownerBox;
    WordList words;
    std::unordered_set<const CssRect*> known;
    std::unordered_map<const CssBox*, const CssRect*> firstWords;
    Engine::OrderedMap<CssBox*, WordList> relatedBoxes;
    Engine::OrderedMap<CssBox*, RRect> rectangles;
};

}  // namespace Html
