/*
 * Spreads fragments over a row of stars, from the first to the last. The row passes each star what
 * remains, and the star takes no more than it can hold.
 */
#include "screens/common/StarTierView.h"

#include <algorithm>

namespace Stratolance {

const Engine::RegisterComponents<StarView, StarTierView> registered;

void StarView::SetupWithFragments(int fragments, bool hideStarSlotIfEmpty) {
    Owner().SetActive(fragments > 0 || !hideStarSlotIfEmpty);
    fullStar->SetFill(Engine::Image::Fill::Clockwise);
    // The cast prevents an integer division, which would drop partly filled stars.
    fullStar->SetFillAmount(float(std::clamp(fragments, 0, Fragments)) / Fragments);
}

void StarTierView::SetupWithFragments(int fragments) {
    for (auto& star : stars) {
        // With 7 fragments the first star is full, the second gets 2 and fills to 0.4, and the
        // rest get 0.
        star->SetupWithFragments(fragments, hideEmptyStarSlots);
        fragments = std::max(fragments - StarView::Fragments, 0);
    }
}

void StarView::Describe(Engine::Fields& fields) {
    fields("pointsHolder", pointsHolder)("fullStar", fullStar);
}
void StarTierView::Describe(Engine::Fields& fields) {
    fields("stars", stars)("hideEmptyStarSlots", hideEmptyStarSlots);
}

}  // namespace Stratolance
