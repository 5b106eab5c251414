/*
 * Fills a popup that explains the cup's scoring in one game mode and counts down to the cup's end.
 * The controller reads the active cup once in Present, while the view works out the time left
 * again at each fixed step.
 */
#include "screens/events/StratoCupEventDetailsPopupViewController.h"

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "libs/clock/AppDateTime.h"
#include "libs/localization/CapitalText.h"
#include "metagame/cup/MetagameStratoCupCache.h"
#include "screens/common/EventUtils.h"
#include "screens/events/StratoCupViewController.h"

namespace Stratolance {

const Engine::RegisterComponents<StratoCupEventDetailsPopupView> registered;

void StratoCupEventDetailsPopupView::Describe(Engine::Fields& fields) {
    fields("closeButton", closeButton)("backdrop", backdrop)("goToEventPageButton", goToEventPageButton);
    fields("bulletPointsText", bulletPointsText)("timeLeftText", timeLeftText);
}

void StratoCupEventDetailsPopupView::Setup(const std::string& bulletPoints, Engine::DateTime end) {
    bulletPointsText->SetText(bulletPoints);
    endTime = end;
    // Fills in the countdown at once instead of at the next fixed step.
    OnFixedStep();
}

void StratoCupEventDetailsPopupView::OnFixedStep() {
    const Engine::TimeSpan left = endTime - AppDateTime::UtcNow();
    timeLeftText->SetText(left > Engine::TimeSpan() ? FormatUtils::TimeSpanShort(left) : CapitalText("expired"));
}

void StratoCupEventDetailsPopupViewController::Present() {
    const std::optional<Cup> cup = caches.stratoCup->GetActiveCup();
    if (cup) {
        // Only the main description is coloured white; the bullet points follow after an empty
        // line.
        view->Setup(TextUtils::SetColor(EventUtils::GetStratoCupMainDescription(*cup), "#fff") + "\n\n" +
                        EventUtils::GetGameModeStratoCupBulletPointsDescription(*cup, gameModeKey, collections),
                    cup->liveOpsInfo->GetExpiredAt());
    } else {
        // Without an active cup, an end time of now leaves no time over, so the countdown reads as
        // expired.
        view->Setup("", AppDateTime::UtcNow());
    }
    CloseOnClick({view->closeButton, view->backdrop});
    subscriptions += view->goToEventPageButton->OnClick.Subscribe(
        [this] { PresentViewController(factory.CreateStratoCupViewController()); });
}

}  // namespace Stratolance
