/*
 * Runs an endless routine that writes a localized tip, waits and takes the next one. It needs both
 * a tips collection and an enabled view, whichever comes first.
 */
#include "ui/framework/widgets/TipsView.h"

#include "data/game/TipsCollection.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<TipsView> registered;
}

void TipsView::SetTips(TipsCollection& tips) {
    tipsCollection = &tips;
    if (IsActiveAndEnabled()) OnEnable();
}

void TipsView::OnEnable() {
    // SetTips can call this while a routine is running; without the stop, two would change the
    // text in turn.
    changing.Stop();
    if (tipsCollection) changing = StartRoutine(ChangeTips());
}

Engine::Routine TipsView::ChangeTips() {
    for (;;) {
        std::string tip = LocalizationManager::GetLocalizedString(tipsCollection->GetNextTip());
        tipText->SetText(LocalizationManager::GetLocalizedString("commanders_tip") + " " + tip);
        co_await Engine::Seconds{timeToNextTip};
    }
}

}  // namespace Stratolance
