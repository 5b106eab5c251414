#pragma once

#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "libs/html/boxes/CssRect.h"
#include "libs/html/values/Geometry.h"

namespace Html {

/// One line of a block: the words on it, and the rectangle that each box covers there. The block owns it.
class CssLineBox {
public:
    using WordList = std::vector<CssRect*>;

    explicit CssLineBox(CssBox& ownerBox) : ownerBox(ownerBox) {}

    CssBox& OwnerBox() const { return ownerBox; }
    const WordList& Words() const { return words; }
    /// The boxes whose words are on the line, in their order, with those words.
    const Engine::OrderedMap<CssBox*, WordList>& RelatedBoxes() const { return relatedBoxes; }
    const WordList& WordsOf(const CssBox& box) const;
    /// Of the box or of the boxes in it; null when it has none on the line.
    const CssRect* FirstWordOf(const CssBox& box) const;
    Engine::OrderedMap<CssBox*, RRect>& Rectangles() { return rectangles; }
    const Engine::OrderedMap<CssBox*, RRect>& Rectangles() const { return rectangles; }

    /// Returns how many boxes have their first word here.
    size_t ReportExistanceOf(CssRect& word);
    /// The content of the box reaches that far on this line. Widens the rectangles of the inline boxes around it too.
    void UpdateRectangle(CssBox& box, RRect content);
    /// Gives every box its rectangle; once for each line.
    void AssignRectanglesToBoxes();
    /// Moves the words of the box, but no pictures, before there are rectangles.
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
