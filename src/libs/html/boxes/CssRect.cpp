/*
 * Supplies the spacing and page-break rules for words and images on a line.
 */
#include "libs/html/boxes/CssRect.h"

#include <cmath>

#include "libs/html/boxes/CssBox.h"
#include "libs/html/container/HtmlContainerInt.h"
#include "libs/html/parsing/Characters.h"

namespace Html {

const std::string& CssRect::Text() const {
    static const std::string None;
    return None;
}

double CssRect::ActualWordSpacing() const {
    // An image gets one spacing although it reports no space after it.
    return (int(HasSpaceAfter()) + int(IsImage())) * ownerBox.ActualWordSpacing();
}

bool CssRect::BreakPage() {
    const HtmlContainerInt* container = ownerBox.HtmlContainer();
    if (!container) return false;
    double page = container->PageSize().height;
    if (Height() <= 0 || Height() >= page) return false;
    // With pages of 100 and no margin, a word from 95 to 105 gives 95 and 5, so it moves to 101.
    double top = std::fmod(Top() - container->MarginTop(), page);
    double bottom = std::fmod(Bottom() - container->MarginTop(), page);
    if (top <= bottom) return false;
    SetTop(Top() + page - top + 1);
    return true;
}

bool CssRectWord::IsSpaces() const {
    return IsAllWhiteSpace(text);
}

}  // namespace Html
