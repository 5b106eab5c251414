/*
 * Fills the arms race page from the race and leaderboard caches and opens its popups. Present
 * subscribes to the race cache and to the view's events, and UpdateView redraws the running event
 * and the card of the whole race when the cache or the countdown calls it. The leaderboard is
 * drawn once per opening. Clicks on milestones and leaderboard rewards go to the shared rewards
 * object, which claims them or shows them.
 */
#include "screens/armsrace/ArmsRaceViewController.h"

#include "core/audio/AudioManager.h"
#include "core/utilities/FormatUtils.h"
#include "metagame/armsrace/MetagameArmsRaceCache.h"
#include "metagame/leaderboards/MetagameLeaderboardRequestor.h"
#include "metagame/leaderboards/MetagameLeaderboardsCache.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/armsrace/ArmsRacePopups.h"

namespace Stratolance {

// The constant is local to this file, so it doesn't clash with the same name in other screens.
const Engine::RegisterComponents<ArmsRaceView> registered;

// ArmsRaceView

void ArmsRaceView::Describe(Engine::Fields& fields) {
    TopBarView::Describe(fields);
    fields("eventInfoButton", eventInfoButton)("calendarButton", calendarButton)("headerEventName", headerEventName);
    fields("outerEventMilestoneButton", outerEventMilestoneButton)("outerEventScore", outerEventScore);
    fields("outerEventScoreSlider", outerEventScoreSlider)("outerEventBackgroundImage", outerEventBackgroundImage);
    fields("outerEventClaimable", outerEventClaimable)("outerEventCollectedSprite", outerEventCollectedSprite);
    fields("outerEventOpenSprite", outerEventOpenSprite)("innerEventScore", innerEventScore);
    fields("innerEventDurationCountdownView", innerEventDurationCountdownView);
    fields("innerEventBackgroundImage", innerEventBackgroundImage)("innerEventMilestones", innerEventMilestones);
    fields("innerEventCategoryBackgrounds", innerEventCategoryBackgrounds);
    fields("innerEventActionsParent", innerEventActionsParent)("actionTemplate", actionTemplate);
    fields("leaderboardView", leaderboardView);
}

void ArmsRaceView::SetupInnerEvent(const InnerEvent& event, int64_t score) {
    headerEventName->SetText(event.LocalizedEventTheme());
    innerEventScore->SetText(FormatUtils::FormatInteger(score));
    const auto category = size_t(event.EventCategory());
    // A category without a picture of its own uses the first one, such as category 3 with the
    // three default pictures. A negative value becomes a huge size_t and ends there too. The list
    // must therefore hold at least one picture.
    innerEventBackgroundImage->SetPicture(
        innerEventCategoryBackgrounds[category < innerEventCategoryBackgrounds.size() ? category : 0]);
}

// With a score of 300 and a target of 400 the card reads 300/400 and the bar is filled to 0.75.
// Once all milestones are claimed, the target is the last one, and the card shows the collected
// picture.
void ArmsRaceView::SetupOuterEventMilestoneCard(const ArmsRaceProgress& race) {
    const ArmsRaceMilestone* target = race.Target();
    // A race without milestones leaves the card as it was.
    if (!target) return;
    outerEventScore->SetText(FormatUtils::FormatInteger(race.currentScore) + "/" +
                             FormatUtils::FormatInteger(target->targetScore));
    // The divisor is at least 1, so a target of 0 can't cause a division by zero.
    outerEventScoreSlider->SetFillAmount(float(race.currentScore) / float(std::max<int64_t>(target->targetScore, 1)));
    outerEventBackgroundImage->SetPicture(target->isClaimed ? outerEventCollectedSprite : outerEventOpenSprite);
    outerEventClaimable->SetActive(target->CanBeClaimed());
}

// Reuses existing rows and only adds or destroys the difference: going from five actions to three
// destroys the last two rows and sets up the others again.
void ArmsRaceView::SetupActions(std::vector<ArmsRaceAction> newActions) {
    actions = std::move(newActions);
    for (; rows.size() > actions.size(); rows.pop_back()) rows.back()->Owner().DestroyNow();
    while (rows.size() < actions.size()) rows.push_back(&AddRow(*actionTemplate, *innerEventActionsParent));
    // Rows that are kept still carry the subscription from the previous setup. Without this, one
    // click would raise OnMoreClicked several times.
    clicks.Clear();
    for (size_t i = 0; i < actions.size(); ++i) {
        rows[i]->Setup(actions[i], true);
        // The index is captured instead of a reference, because the next call replaces the
        // contents of actions. The clicks are renewed in that call too, so the index fits the
        // current list.
        clicks += rows[i]->moreButton->OnClick.Subscribe([this, i] { OnMoreClicked(actions[i]); });
    }
}

// ArmsRaceViewController

void ArmsRaceViewController::Present() {
    TopBarViewControllerImplementation::Present();
    // UpdateView isn't called directly in Present. It runs from this callback and from the event
    // countdown.
    subscriptions += caches.armsRace->AddCacheObserverCallback([this](const auto&) { UpdateView(); });
    requestors->leaderboard->GetLeaderboard(LeaderboardType::ArmsRace);
    SetupLeaderboard();
    subscriptions += view->eventInfoButton->OnClick.Subscribe([this] { ShowRulesPopup(); });
    subscriptions += view->calendarButton->OnClick.Subscribe([this] { ShowCalendarPopup(); });
    subscriptions += view->outerEventMilestoneButton->OnClick.Subscribe([this] {
        // The controller itself serves as the ScreenServices, as it does for the rewards member.
        const ScreenServices& services = *this;
        AudioManager::SendAudioEvent(AudioEvents::SfxGeneralButton);
        PresentViewController(std::make_unique<ArmsRaceOuterMilestonesPopup>(services));
    });
    // False marks these as milestones of the running event, so that a claim carries the event's
    // id.
    subscriptions += view->innerEventMilestones->OnMilestoneClicked.Subscribe(
        [this](const ArmsRaceMilestone& milestone) { rewards.ClaimOrShow(milestone, false); });
    subscriptions += view->leaderboardView->OnRewardsClicked.Subscribe(
        [this](const ArmsRaceLeaderboardEntry& entry) { rewards.Show(entry.rewards); });
    subscriptions += view->OnMoreClicked.Subscribe([this](const ArmsRaceAction& action) { ShowMorePopup(action); });
}

// The event is looked up only if there is an active event, a race config and a race that hasn't
// been invalidated. A non-null event therefore proves that today and config can be used below.
void ArmsRaceViewController::UpdateView() {
    const MetagameArmsRaceCache& race = *caches.armsRace;
    const InnerEventInfo* today = race.GetActiveInnerEventInfo();
    const OuterEvent* config = race.GetArmsRaceOuterEventConfig();
    const InnerEvent* event =
        today && config && !race.IsOuterEventInvalidated() ? race.GetInnerEventConfig(*today) : nullptr;
    // Returning before any setter leaves the previous content on the page.
    if (!event) return;
    view->SetupInnerEvent(*event, today->score);
    // When the countdown calls back, the cache is asked again which event is active, so the page
    // can move on to the next one.
    view->innerEventDurationCountdownView->SetupWithTimer(today->endDate, [this] { UpdateView(); });
    view->innerEventMilestones->Setup(*this, {event->milestoneRewards, today->score, today->milestonesClaimStatus},
                                      false);
    view->SetupActions(ArmsRaceUtils::ActionsOf(*event, *config));
    const OuterEventInfo& outer = *race.CurrentOuterEventInfo();
    // The braces build an ArmsRaceProgress, which sorts the milestones and merges in their claim
    // status.
    view->SetupOuterEventMilestoneCard({config->outerEventMilestoneRewards, outer.score, outer.milestoneStatus});
}

void ArmsRaceViewController::SetupLeaderboard() {
    const PlayerLeaderboard* board = caches.leaderboards->GetLeaderboard(LeaderboardType::ArmsRace);
    const OuterEvent* config = caches.armsRace->GetArmsRaceOuterEventConfig();
    // The entries are made from both the board and the race config, so the list stays untouched
    // until both are present.
    if (!board || !config) return;
    view->leaderboardView->Setup(ArmsRaceLeaderboardEntriesOf(*board, *config));
}

void ArmsRaceViewController::ShowRulesPopup() {
    const InnerEventInfo* today = caches.armsRace->GetActiveInnerEventInfo();
    const InnerEvent* event = today ? caches.armsRace->GetInnerEventConfig(*today) : nullptr;
    // The event is looked up at the time of the click. Between two events the button does nothing
    // and makes no sound.
    if (!event) return;
    AudioManager::SendAudioEvent(AudioEvents::SfxGeneralButton);
    PresentViewController(std::make_unique<ArmsRaceEventRulesPopup>(*event, today->endDate));
}

void ArmsRaceViewController::ShowCalendarPopup() {
    auto popup = std::make_unique<ArmsRacePopup<ArmsRaceCalendarView>>();
    // The popup is filled before it is presented, so it never appears empty.
    popup->View()->Setup(*caches.armsRace);
    AudioManager::SendAudioEvent(AudioEvents::SfxGeneralButton);
    PresentViewController(std::move(popup));
}

void ArmsRaceViewController::ShowMorePopup(const ArmsRaceAction& action) {
    auto popup = std::make_unique<ArmsRacePopup<ArmsRaceScoreActionsMorePopupView>>();
    // The kinds include the representative action itself, so the popup lists the whole group as
    // far as the event scores it.
    for (const ArmsRaceAction& kind : action.subActions) {
        AddRow(*popup->View()->rowTemplate, *popup->View()->contentParent).Setup(kind, false);
    }
    PresentViewController(std::move(popup));
}

}  // namespace Stratolance
