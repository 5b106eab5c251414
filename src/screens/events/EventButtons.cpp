/*
 * Drives the hangar's event buttons. Each widget passes the click of its inner button on to its
 * own public event, so other code can subscribe without knowing the button. The cup widget also
 * keeps the state and schedule from Setup, and OnFixedStep turns them into a countdown. The other
 * widgets have no text to update and just switch parts on or off.
 */
#include "screens/events/EventButtons.h"

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "libs/clock/AppDateTime.h"
#include "libs/localization/CapitalText.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance {
namespace {

const Engine::RegisterComponents<StratoCupWidget, StratoConquestWidget, ArenaWidgetView, ArmsRaceWidgetView> registered;

std::string CupCountdown(Engine::DateTime until) {
    // Stops at zero: if until was five minutes ago, the text shows an empty time span, not a
    // negative one.
    return TextUtils::GetIconMesh(TextUtils::IconClock) + " " +
           FormatUtils::TimeSpanShort(std::max(until - AppDateTime::UtcNow(), Engine::TimeSpan()));
}

}  // namespace

// StratoCupWidget

void StratoCupWidget::Describe(Engine::Fields& fields) {
    fields("button", button)("claimBadge", claimBadge)("claimBadgeText", claimBadgeText)("timeLeftText", timeLeftText);
}

void StratoCupWidget::OnCreate() {
    // The texts contain their own line break, so automatic wrapping would add unwanted ones.
    timeLeftText->SetWraps(false);
    button->OnClick.Add([this] { OnClick(); });
}

void StratoCupWidget::Setup(const std::optional<RepeatableStratoCupLiveOps>& schedule, bool availableOrStarting,
                            StratoCupState state, bool hasClaimable, bool claimedRewards) {
    Setup(state, hasClaimable, claimedRewards);
    Owner().SetActive(availableOrStarting);
    // An empty schedule leaves the stored one in place.
    if (schedule) cupSchedule = schedule;
}

void StratoCupWidget::Setup(StratoCupState state, bool hasClaimable, bool claimedRewards) {
    currentStratoCupState = state;
    hasClaimableRewards = hasClaimable;
    // The badge needs both a claimable reward and the Claim state. Its alpha and text depend on
    // claimedRewards alone.
    claimBadge->Owner().SetActive(hasClaimable && state == StratoCupState::Claim);
    claimBadge->SetAlpha(claimedRewards ? ClaimedAlpha : 1);
    claimBadgeText->SetText(CapitalText(claimedRewards ? "claimed" : "claim"));
}

void StratoCupWidget::OnFixedStep() {
    // Until a schedule has arrived the text stays untouched.
    if (!cupSchedule) return;
    if (currentStratoCupState == StratoCupState::Starting) {
        timeLeftText->SetText(CapitalText("startsIn") + "\n" + CupCountdown(cupSchedule->GetStartsAt()));
    } else if (currentStratoCupState == StratoCupState::Ongoing) {
        timeLeftText->SetText(CapitalText("endsIn") + "\n" + CupCountdown(cupSchedule->GetExpiredAt()));
    } else if (currentStratoCupState == StratoCupState::Claim && hasClaimableRewards) {
        timeLeftText->SetText(CupCountdown(cupSchedule->GetClaimExpiredAt()));
    } else {
        // Reached in any other state, and also in Claim if there is nothing to claim.
        timeLeftText->SetText(CapitalText("expired"));
    }
}

// Other widgets

void StratoConquestWidget::OnCreate() {
    button->OnClick.Add([this] { OnClick(); });
}

void StratoConquestWidget::Setup(bool hasTowersAvailable, bool hasFreeRunAvailable) {
    Owner().SetActive(hasTowersAvailable);
    freeRunGroup->SetActive(hasFreeRunAvailable);
    // Exactly one of the two groups is active, depending on the free run.
    enterNowGroup->SetActive(!hasFreeRunAvailable);
}

void ArenaWidgetView::OnCreate() {
    arenaWidgetButton->OnClick.Add([this] { OnArenaWidgetButtonClick(); });
}

void ArmsRaceWidgetView::OnCreate() {
    armsRaceWidgetButton->OnClick.Add([this] { OnArmsRaceWidgetButtonClick(); });
}

// OnCreate uses the button without a check, so these references have to be filled in before it
// runs.
void StratoConquestWidget::Describe(Engine::Fields& fields) {
    fields("button", button)("freeRunGroup", freeRunGroup)("enterNowGroup", enterNowGroup);
}
void ArenaWidgetView::Describe(Engine::Fields& fields) {
    fields("arenaWidgetButton", arenaWidgetButton);
}
void ArmsRaceWidgetView::Describe(Engine::Fields& fields) {
    fields("armsRaceWidgetButton", armsRaceWidgetButton)("pip", pip);
}

}  // namespace Stratolance
