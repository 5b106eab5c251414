/*
 * Fills the arena rewards popup from the cached arena info. Present wires up closing and the tabs,
 * then makes one row per milestone and one per range of season positions from two templates. The
 * rows only display their data; the controller subscribes to their buttons and opens the details
 * popup with that row's rewards. Both kinds of row count positions from the top, so a smaller
 * number is a better place.
 */
#include "screens/arena/ArenaRewardsPopupViewController.h"

#include "core/audio/FeedbackManager.h"
#include "core/utilities/FormatUtils.h"
#include "metagame/arena/MetagameArenaCache.h"
#include "screens/arena/ArenaLocalizer.h"
#include "screens/events/RewardDetailsPopupViewController.h"

namespace Stratolance {

const Engine::RegisterComponents<ArenaRankingMilestoneView, ArenaSeasonRewardsView, ArenaRewardsPopupView> registered;

// ArenaRankingMilestoneView

void ArenaRankingMilestoneView::Describe(Engine::Fields& fields) {
    fields("group", group)("positionLabel", positionLabel)("rewardsList", rewardsList)("rewardsButton", rewardsButton);
}

void ArenaRankingMilestoneView::Setup(const ScreenServices& services, int position,
                                      const std::vector<SimpleReward>& rewards, int64_t highestAchievedPosition) {
    // A highest position of 0 means that none has been reached yet; without that check, the
    // comparison would count every milestone as achieved. Otherwise smaller is better: with a best
    // position of 50, the milestones 100 and 50 are achieved, while 10 is still open.
    const bool achieved = highestAchievedPosition != 0 && position >= highestAchievedPosition;
    positionLabel->SetText(ArenaLocalizer::AchieverRankPosition(position, highestAchievedPosition, achieved));
    rewardsList->SetupRewards(services, rewards, false);
    group->SetAlpha(achieved ? 0.25f : 1);
    rewardsButton->SetInteractable(!achieved);
}

// ArenaSeasonRewardsView

void ArenaSeasonRewardsView::Describe(Engine::Fields& fields) {
    fields("rangeLabel", rangeLabel)("positionLabel", positionLabel)("singlePosition", singlePosition);
    fields("backgroundGradient", backgroundGradient)("decorationImage", decorationImage);
    fields("rewardsList", rewardsList)("rewardsButton", rewardsButton)("RankDecorations", RankDecorations);
}

void ArenaSeasonRewardsView::Setup(const ScreenServices& services, const SeasonalRewardsByRange& range) {
    // A range from 1 to 1 shows the single-position element with "1", a range from 4 to 10 shows
    // the range label instead. Just one of the two is active.
    const bool isSingle = range.minRankPosition == range.maxRankPosition;
    singlePosition->SetActive(isSingle);
    rangeLabel->Owner().SetActive(!isSingle);
    isSingle ? SetupSinglePositionRange(range.minRankPosition)
             : SetupRange(range.minRankPosition, range.maxRankPosition);
    rewardsList->SetupRewards(services, range.rewards, false);
}

void ArenaSeasonRewardsView::SetupRange(int min, int max) {
    rangeLabel->SetText(FormatUtils::FormatRange(std::to_string(min), std::to_string(max), "-"));
}

void ArenaSeasonRewardsView::SetupSinglePositionRange(int position) {
    positionLabel->SetText(std::to_string(position));
    const auto look = std::ranges::find(RankDecorations, position, &RankDecoration::Position);
    // A position without a decoration of its own keeps the colour and picture the row already has.
    // The number has been set by then.
    if (look == RankDecorations.end()) return;
    backgroundGradient->SetColor(look->BackgroundColor);
    decorationImage->SetPicture(Engine::Sprite(look->Decoration));
}

// ArenaRewardsPopupView

void ArenaRewardsPopupView::Describe(Engine::Fields& fields) {
    fields("backdrop", backdrop)("closeButton", closeButton)("titleText", titleText);
    fields("milestoneDescription", milestoneDescription)("milestonesTab", milestonesTab)("seasonTab", seasonTab);
    fields("milestonesPanel", milestonesPanel)("seasonPanel", seasonPanel);
    fields("milestonesContainer", milestonesContainer)("seasonContainer", seasonContainer);
    fields("milestoneTemplate", milestoneTemplate)("seasonTemplate", seasonTemplate);
    fields("seasonCountdown", seasonCountdown);
}

// ArenaRewardsPopupViewController

void ArenaRewardsPopupViewController::Present() {
    CloseOnClick({view->closeButton, view->backdrop});
    view->titleText->SetText(ArenaLocalizer::RewardsTitle());
    TabView& tabs = *view->Owner().GetInChildren<TabView>(true);
    // Subscribed before tabs.Setup(), so that a tab change raised during that call also updates
    // the description, which belongs to the milestones tab alone.
    subscriptions += tabs.OnTabChanged.Subscribe([this](const std::string& tabId) {
        view->milestoneDescription->Owner().SetActive(tabId == "milestoneRewards");
    });
    tabs.Setup();
    const ArenaInfo* arena = caches.arena->ArenaInfo();
    // Without arena info the popup still opens with its title and tabs and can be closed, but it
    // has no rows and no countdown.
    if (!arena) return;
    for (auto& [position, rewards] : arena->rankingMilestones) {
        auto& row = AddRow(*view->milestoneTemplate, *view->milestonesContainer);
        row.Setup(*this, position, rewards, arena->highestAchievedPosition);
        // Achieved milestones get a handler as well; Setup has already made their button
        // non-interactable.
        ShowDetailsOnClick(*row.rewardsButton, rewards);
    }
    for (const SeasonalRewardsByRange& range : arena->seasonalRewards) {
        auto& row = AddRow(*view->seasonTemplate, *view->seasonContainer);
        row.Setup(*this, range);
        ShowDetailsOnClick(*row.rewardsButton, range.rewards);
    }
    view->seasonCountdown->SetupWithTimer(arena->seasonEndDate, {});
}

void ArenaRewardsPopupViewController::ShowDetailsOnClick(Engine::Button& button,
                                                         const std::vector<SimpleReward>& rewards) {
    subscriptions += button.OnClick.Subscribe(
        [this, rewards] { PresentViewController(factory.CreateRewardDetailsPopupViewController(rewards)); });
}

void ArenaRewardsPopupViewController::Back() {
    FeedbackManager::PlayGeneralButton();
    Close();
}

}  // namespace Stratolance
