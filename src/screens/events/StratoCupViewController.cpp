/*
 * Runs the cup's page, which draws on two sources. The controller copies the active cup when it is
 * constructed, and Present fills the descriptions, the schedule and the reward rows from that
 * copy. The state, score, positions and claim button come from the cup cache through an observer
 * that calls the view's Setup. The view's countdown needs both, since the state decides which date
 * of the schedule it runs to.
 */
#include "screens/events/StratoCupViewController.h"

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "libs/clock/AppDateTime.h"
#include "libs/localization/CapitalText.h"
#include "metagame/cup/MetagameStratoCupRequestor.h"
#include "metagame/leaderboards/Leaderboard.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "protocol/social/strato_cup.pb.h"
#include "screens/common/EventUtils.h"
#include "screens/events/RewardDetailsPopupViewController.h"
#include "screens/leaderboard/LeaderboardViewController.h"
#include "ui/framework/ScreenHold.h"

namespace Stratolance {

const Engine::RegisterComponents<StratoCupRewardItem, StratoCupView> registered;

// StratoCupRewardItem

void StratoCupRewardItem::Describe(Engine::Fields& fields) {
    fields("button", button)("label", label)("achievedBackground", achievedBackground)("items", items);
}

void StratoCupRewardItem::Setup(const std::string& text, bool achieved) {
    label->SetText(text);
    achievedBackground->SetActive(achieved);
}

void StratoCupRewardItem::SetupItems(const ScreenServices& services, const std::vector<SimpleReward>& rewards) {
    // A row without rewards to display can't be pressed, as its details popup would have nothing
    // to list.
    button->SetInteractable(!rewards.empty());
    items->SetupRewards(services, rewards, true);
}

// StratoCupView

void StratoCupView::Describe(Engine::Fields& fields) {
    TopBarView::Describe(fields);
    fields("leaderboardButton", leaderboardButton)("claimButton", claimButton)("claimButtonText", claimButtonText);
    fields("descriptionText", descriptionText)("bulletPointsText", bulletPointsText)("scorePanel", scorePanel);
    fields("scoreText", scoreText)("absolutePositionText", absolutePositionText);
    fields("relativePositionText", relativePositionText)("timeLeftLabel", timeLeftLabel)("timeLeftText", timeLeftText);
    fields("rewardsContainer", rewardsContainer)("rewardItemTemplate", rewardItemTemplate);
    fields("dividerTemplate", dividerTemplate)("rewardsTitleText", rewardsTitleText);
    fields("bothRewardsText", bothRewardsText);
}

void StratoCupView::Setup(const MetagameStratoCupCache& cup) {
    currentStratoCupState = cup.State();
    const bool starting = currentStratoCupState == StratoCupState::Starting;
    const bool canClaim = currentStratoCupState == StratoCupState::Claim;
    // Having no cup at all is treated like an expired one.
    const bool isOver =
        currentStratoCupState == StratoCupState::None || currentStratoCupState == StratoCupState::Expired;
    claimButton->Owner().SetActive(!starting);
    // Outside the claim period the button can be visible but disabled, for example while the cup
    // is still running.
    claimButton->SetInteractable(canClaim && cup.HasClaimableRewards() && !cup.ClaimedRewards());
    // The order matters: a player who has claimed still reads "claimed" after the cup expires, and
    // an expired cup hides whether rewards were left.
    claimButtonText->SetText(CapitalText(cup.ClaimedRewards()        ? "claimed"
                                         : isOver                    ? "expired"
                                         : cup.HasClaimableRewards() ? "claimRewards"
                                                                     : "noRewardsToClaim"));
    timeLeftLabel->Owner().SetActive(!isOver);
    timeLeftLabel->SetText(CapitalText(starting ? "startsIn" : canClaim ? "claimEndsIn" : "endsIn"));
    scorePanel->SetActive(!starting);
    SetupLeaderboardGroupValues(cup.Score(), cup.AbsolutePosition(), cup.RelativePosition());
    // Refreshes the countdown together with the state, or it would run to the previous state's
    // date until the next fixed step.
    UpdateTimeLeft();
}

// A negative score or position means that there is none, and shows as a dash. Zero is a real
// score.
void StratoCupView::SetupLeaderboardGroupValues(int64_t score, int64_t absolutePosition, double relativePosition) {
    const std::string none = "-";
    scoreText->SetText(score < 0 ? none : FormatUtils::FormatInteger(score));
    absolutePositionText->SetText(absolutePosition < 0 ? none
                                                       : FormatUtils::GetAbbreviatedOrdinal(int(absolutePosition)));
    // The relative position is a fraction. Values below 0.01 are raised to it, so 0.004 shows as
    // 1% and the best players don't see 0%.
    relativePositionText->SetText(
        relativePosition < 0 ? none : FormatUtils::DecimalToPercentage(std::max(0.01, relativePosition)) + "%");
}

// Each of the three active states counts down to its own date. Any other state, or a missing
// schedule, leaves the end unset and shows as expired.
void StratoCupView::UpdateTimeLeft() {
    std::optional<Engine::DateTime> end;
    if (schedule && currentStratoCupState == StratoCupState::Starting) end = schedule->GetStartsAt();
    if (schedule && currentStratoCupState == StratoCupState::Ongoing) end = schedule->GetExpiredAt();
    if (schedule && currentStratoCupState == StratoCupState::Claim) end = schedule->GetClaimExpiredAt();
    // The date can pass before the cache reports the next state, so the time left is kept from
    // going below zero.
    timeLeftText->SetText(end ? FormatUtils::TimeSpanShort(std::max(*end - AppDateTime::UtcNow(), Engine::TimeSpan()))
                              : CapitalText("expired"));
}

// StratoCupViewController

StratoCupViewController::StratoCupViewController(const ScreenServices& services)
    : TopBarViewControllerImplementation(services, "stratoCup"), activeCup(caches.stratoCup->GetActiveCup()) {}

void StratoCupViewController::Present() {
    TopBarViewControllerImplementation::Present();
    view->rewardsTitleText->SetText(CapitalText("rewards") + " " + TextUtils::GetIconMesh(TextUtils::IconTrophy));
    // Without a cup the view gets no schedule, so its countdown reads as expired whatever state
    // the cache reports.
    if (activeCup) {
        view->descriptionText->SetText(EventUtils::GetStratoCupMainDescription(*activeCup));
        view->bulletPointsText->SetText(EventUtils::GetStratoCupBulletPointsDescription(*activeCup, collections));
        view->Setup(*activeCup->liveOpsInfo);
        SetupRewardItems(*activeCup);
    }
    subscriptions +=
        caches.stratoCup->AddCacheObserverCallback([this](const MetagameStratoCupCache& cup) { view->Setup(cup); });
    subscriptions += view->leaderboardButton->OnClick.Subscribe(
        [this] { PresentViewController(factory.CreateLeaderboardViewController(LeaderboardType::StratoCup)); });
    subscriptions += view->claimButton->OnClick.Subscribe([this] { ClaimRewards(); });
}

void StratoCupViewController::SetupRewardItems(const Cup& cup) {
    using Dravo::LocalizationManager;
    std::string kind;
    int kinds = 0;
    for (const AccumulatedRewardRange& range :
         AccumulateAllRewardsRanges(cup.rewardRanges, caches.stratoCup->AchievedRewards())) {
        const bool absolute = range.type == Cup::AbsolutePositionKey;
        // std::exchange returns the previous type, so a heading is added only where the type
        // changes. This relies on the ranges arriving grouped by kind: two absolute ranges
        // followed by three relative ones give two headings.
        if (std::exchange(kind, range.type) != range.type) {
            ++kinds;
            AddRow(*view->dividerTemplate, *view->rewardsContainer)
                .SetText(LocalizationManager::GetLocalizedString(absolute ? "ladderPosition" : "overallPosition"));
        }
        StratoCupRewardItem& row = AddRow(*view->rewardItemTemplate, *view->rewardsContainer);
        // An absolute value is a number of players, such as 10, and a relative one is a fraction,
        // such as 0.1 for 10%.
        row.Setup(
            absolute ? LocalizationManager::GetLocalizedString("stratoCupTopPlayersAbsoluteLabel", int64_t(range.value))
                     : LocalizationManager::GetLocalizedString("stratoCupTopPlayersRelativeLabel",
                                                               FormatUtils::DecimalToPercentage(range.value)),
            range.isAchieved);
        const std::vector<SimpleReward> rewards = ToSimpleRewards(range.rewards, *this);
        row.SetupItems(*this, rewards);
        // The rewards are captured by value because the local list is gone by the time of the
        // click.
        subscriptions += row.button->OnClick.Subscribe(
            [this, rewards] { PresentViewController(factory.CreateRewardDetailsPopupViewController(rewards)); });
    }
    view->bothRewardsText->Owner().SetActive(kinds > 1);
}

void StratoCupViewController::ClaimRewards() {
    // Ignores further presses while a claim is under way. Both callbacks must reset the flag, or
    // the button would do nothing after the first answer.
    if (std::exchange(claiming, true)) return;
    requestors->stratoCup->ClaimRewards(
        WhileAlive([this, hold = ScreenHold(*this)](const protos::ClaimRewardsResponse& reply) {
            claiming = false;
            // Only presents the delivery. The claim button changes when the cache observer next
            // calls the view's Setup.
            view->StartRoutine(deliveryPresenter.ShowItemsDelivered(reply));
        }),
        WhileAlive([this](const MetagameError&) { claiming = false; }));
}

}  // namespace Stratolance
