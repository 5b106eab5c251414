/*
 * Runs the classic arms race page, which shows the whole race, the running event and the
 * leaderboard side by side. Each part has its own update method: cache observers refresh them when
 * data changes, and the view's OnUpdate refreshes the countdowns. That same update notices when
 * the active event changes with time and redraws the event part. innerEventShown links the two, as
 * it holds the id of the event that was drawn last.
 */
#include "screens/armsrace/ClassicArmsRaceViewController.h"

#include "core/audio/AudioManager.h"
#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/RemoteConfigCollection.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/armsrace/MetagameArmsRaceCache.h"
#include "metagame/leaderboards/MetagameLeaderboardRequestor.h"
#include "metagame/leaderboards/MetagameLeaderboardsCache.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/armsrace/ArmsRacePopups.h"

namespace Stratolance {

// Other screens have a constant of this name too. Each is local to its own file because it is
// const.
const Engine::RegisterComponents<ClassicArmsRaceView> registered;

void ClassicArmsRaceView::Describe(Engine::Fields& fields) {
    TopBarView::Describe(fields);
    fields("calendarButton", calendarButton)("innerEventTimeLeftValue", innerEventTimeLeftValue);
    fields("outerEventTimeLeftValue", outerEventTimeLeftValue)("innerEventScoreValue", innerEventScoreValue);
    fields("outerEventScoreValue", outerEventScoreValue)("leaderboardScore", leaderboardScore);
    fields("outerEventLeaderboardPosition", outerEventLeaderboardPosition)("eventTier", eventTier);
    fields("innerEventMilestones", innerEventMilestones)("outerEventMilestones", outerEventMilestones);
    fields("leaderboardView", leaderboardView)("innerActionContentParent", innerActionContentParent);
    fields("actionTemplate", actionTemplate);
}

// Destroys all rows and builds new ones, so an empty list clears the section.
void ClassicArmsRaceView::SetupActions(const std::vector<std::string>& texts) {
    while (innerActionContentParent->ChildCount() > 0) innerActionContentParent->Child(0).DestroyNow();
    for (const std::string& text : texts) AddRow(*actionTemplate, *innerActionContentParent).SetText(text);
}

// An action worth 0.25 points with a divider of 10 gives trunc(2.5), so its text receives 2 points
// for 10 units. An action worth 5 points without a divider receives 5 and 1.
std::vector<std::string> ClassicScoreActionTexts(const InnerEvent& event, const OuterEvent& race) {
    using Dravo::LocalizationManager;
    std::vector<std::string> texts;
    for (auto& [key, pointsPerUnit] : event.scoreActions) {
        // This key is left out of the list that players see.
        if (key == "debug") continue;
        const double* divider = race.actionScoreDivider.Find(key);
        // Actions that earn less than a point each are described by the points for several, as many as the divider
        // says.
        const bool isFraction = pointsPerUnit > 0 && pointsPerUnit < 1 && divider;
        // The points are cut, not rounded, so the text doesn't promise more than is earned.
        const double points = isFraction ? std::trunc(pointsPerUnit * *divider) : pointsPerUnit;
        // Texts about spending coins or diamonds also contain the divider: the amount that earns these points.
        const std::string text =
            LocalizationManager::GetLocalizedString("arms_race_" + key, points, divider ? *divider : 1.0);
        // An action whose text comes back empty gets no row, rather than a row with just a star.
        if (!text.empty()) texts.push_back(TextUtils::GetIconMesh(TextUtils::IconStar) + text);
    }
    return texts;
}

// Unlike the newer layout of this page, the leaderboard is observed as well, so it is redrawn
// while the page is open.
void ClassicArmsRaceViewController::Present() {
    TopBarViewControllerImplementation::Present();
    subscriptions += caches.armsRace->AddCacheObserverCallback([this](const auto&) {
        UpdateRace();
        UpdateInnerEvent();
    });
    // Registered before the request below, so that the observer is in place when the reply reaches
    // the cache.
    subscriptions += caches.leaderboards->AddCacheObserverCallback([this](const auto&) { UpdateLeaderboard(); });
    requestors->leaderboard->GetLeaderboard(LeaderboardType::ArmsRace);
    subscriptions += view->OnUpdate.Subscribe([this] { UpdateTimesLeft(); });
    subscriptions += view->calendarButton->OnClick.Subscribe([this] { ShowCalendar(); });
    // A click on a milestone only shows its rewards here. Claiming has an event of its own, so
    // ClaimOrShow and its check aren't used.
    subscriptions += view->innerEventMilestones->OnMilestoneClicked.Subscribe(
        [this](const ArmsRaceMilestone& milestone) { rewards.Show(milestone.rewards); });
    subscriptions += view->outerEventMilestones->OnMilestoneClicked.Subscribe(
        [this](const ArmsRaceMilestone& milestone) { rewards.Show(milestone.rewards); });
    subscriptions += view->innerEventMilestones->OnClaimClicked.Subscribe(
        [this](const ArmsRaceMilestone& milestone) { rewards.Claim(milestone.targetScore, false); });
    // True sends the claim for the whole race, which works even when no event is running.
    subscriptions += view->outerEventMilestones->OnClaimClicked.Subscribe(
        [this](const ArmsRaceMilestone& milestone) { rewards.Claim(milestone.targetScore, true); });
    subscriptions += view->leaderboardView->OnRewardsClicked.Subscribe(
        [this](const ArmsRaceLeaderboardEntry& entry) { rewards.Show(entry.rewards); });
}

void ClassicArmsRaceViewController::UpdateRace() {
    const OuterEvent* config = caches.armsRace->GetArmsRaceOuterEventConfig();
    // Without a config the race part keeps what it showed before.
    if (!config) return;
    const OuterEventInfo& race = *caches.armsRace->CurrentOuterEventInfo();
    view->outerEventScoreValue->SetText(FormatUtils::FormatInteger(race.score));
    view->outerEventMilestones->Setup(*this, {config->outerEventMilestoneRewards, race.score, race.milestoneStatus},
                                      true, true);
    // A race without filter info clears the text, so that the tier of an earlier race doesn't
    // stay.
    view->eventTier->SetText(config->filterInfo ? Dravo::LocalizationManager::GetLocalizedString(
                                                      "arms_race_event_tier", config->filterInfo->tier)
                                                : "");
}

// Called when the cache changes and when UpdateTimesLeft finds another active event. It also
// handles the time between two events, when it hides the milestones and removes the action rows.
void ClassicArmsRaceViewController::UpdateInnerEvent() {
    const MetagameArmsRaceCache& race = *caches.armsRace;
    const InnerEventInfo* today = race.GetActiveInnerEventInfo();
    // Stored even if the event's config isn't found. Otherwise UpdateTimesLeft would see a
    // difference on each update and rebuild the rows again and again.
    innerEventShown = today ? today->innerEventUniqueId : "";
    const InnerEvent* event = today ? race.GetInnerEventConfig(*today) : nullptr;
    view->innerEventMilestones->Owner().SetActive(event != nullptr);
    view->SetupActions(event ? ClassicScoreActionTexts(*event, *race.GetArmsRaceOuterEventConfig())
                             : std::vector<std::string>());
    // Comes after the lines that hide and clear, so that nothing clickable remains from an event
    // that is over.
    if (!event) return;
    view->innerEventScoreValue->SetText(FormatUtils::FormatInteger(today->score));
    view->innerEventMilestones->Setup(*this, {event->milestoneRewards, today->score, today->milestonesClaimStatus},
                                      true, true);
}

// Runs only when the leaderboard cache reports a change. The race config is needed too, because
// the entries combine the two.
void ClassicArmsRaceViewController::UpdateLeaderboard() {
    const PlayerLeaderboard* board = caches.leaderboards->GetLeaderboard(LeaderboardType::ArmsRace);
    const OuterEvent* config = caches.armsRace->GetArmsRaceOuterEventConfig();
    if (!board || !config) return;
    view->leaderboardView->Setup(ArmsRaceLeaderboardEntriesOf(*board, *config), this);
    // The player's own position and score come from the board's separate player entry, not from a
    // search through the list.
    view->outerEventLeaderboardPosition->SetText(FormatUtils::FormatInteger(board->player.position));
    view->leaderboardScore->SetText(FormatUtils::FormatInteger(board->player.score));
}

// Compares the active event with the one drawn last, because an event can start or end by the
// clock without a change in the cache.
void ClassicArmsRaceViewController::UpdateTimesLeft() {
    const OuterEventInfo* race = caches.armsRace->CurrentOuterEventInfo();
    const InnerEventInfo* today = caches.armsRace->GetActiveInnerEventInfo();
    if ((today ? today->innerEventUniqueId : "") != innerEventShown) UpdateInnerEvent();
    // The time is read once for both countdowns, so they can't differ by the moment between two
    // readings. A missing event shows zero, and so does one that ended 5 seconds ago, as the
    // negative span is raised to zero.
    const auto show = [now = AppDateTime::UtcNow()](Engine::Text& text, const auto* event) {
        text.SetText(FormatUtils::TimeSpanShort(event ? std::max(event->endDate - now, Engine::TimeSpan())
                                                      : Engine::TimeSpan()));
    };
    show(*view->outerEventTimeLeftValue, race);
    show(*view->innerEventTimeLeftValue, today);
}

void ClassicArmsRaceViewController::ShowCalendar() {
    auto popup = std::make_unique<ArmsRacePopup<ArmsRaceCalendarView>>();
    // This calendar is built from the configured races as well as the cache. as_const has the
    // config read through a const reference.
    popup->View()->SetupRaces(*caches.armsRace, std::as_const(configs.ArmsRaceData()).ArmsRaceConfig());
    AudioManager::SendAudioEvent(AudioEvents::SfxGeneralButton);
    PresentViewController(std::move(popup));
}

}  // namespace Stratolance
