/*
 * Fills a row with an action's description, score and unit, which arrive as finished texts and are
 * shown unchanged.
 */
#include "screens/armsrace/ArmsRaceActionView.h"

namespace Stratolance {

const Engine::RegisterComponents<ArmsRaceActionView> registered;

void ArmsRaceActionView::Describe(Engine::Fields& fields) {
    fields("moreButton", moreButton)("actionDescription", actionDescription);
    fields("scorePerActionUnit", scorePerActionUnit)("actionUnitLabel", actionUnitLabel);
}

void ArmsRaceActionView::Setup(const ArmsRaceAction& action, bool canShowMore) {
    actionDescription->SetText(action.description);
    scorePerActionUnit->SetText(action.scorePerUnit);
    actionUnitLabel->SetText(action.unit);
    // Both conditions must hold: passing false hides the button even for an action that has
    // sub-actions.
    moreButton->Owner().SetActive(canShowMore && !action.subActions.empty());
}

}  // namespace Stratolance
