/*
 * Runs the popup of daily reward calendars between the cache of tracks and the view.
 * calendarTypeKey holds the selected calendar, and ShownTrack looks its data up in the cache
 * whenever it is needed. A change of tab or a cache update leads to SetupView, which turns the
 * track into cards, a title and a countdown. HandleClaim checks the day, presents the reward
 * summary and then sends the request. The card's animation and the analytics event wait until that
 * request succeeds.
 */
#include "screens/store/DailyLoginRewardViewController.h"

#include "analytics/AnalyticsEvent.h"
#include "core/audio/AudioManager.h"
#include "core/audio/FeedbackManager.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/economy/Reward.h"
#include "libs/clock/AppDateTime.h"
#include "libs/localization/CapitalText.h"
#include "libs/logging/Logger.h"
#include "metagame/dailyrewards/MetagameDailyLoginRewardRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/offers/OfferUtils.h"
#include "screens/rewards/RewardsSummaryViewController.h"

namespace Stratolance {
namespace {

using Harrowen::DailyLoginRewards::PlayerRewardTrack;
using Harrowen::DailyLoginRewards::RewardStatus;

constexpr uint32_t CollectDailyRewardSound = AudioEvents::RewardCollected;

Reward RewardOfDay(const PlayerRewardTrack::DailyReward& day) {
    DailyRewardContent content;
    for (auto& item : day.content.items) content.items.push_back({item.id, item.metadata});
    for (auto& currency : day.content.currencies) content.currencies.push_back({currency.type, currency.amount});
    return Reward::BuildReward(content);
}

/// Returns the calendar's title, which the server can choose.
std::string CalendarTitle(const PlayerRewardTrack* track) {
    const Engine::Json metadata = track ? Engine::Json::parse(track->rawMetadata, nullptr, false) : Engine::Json();
    // The server sends a localization key and not the text itself. Without a key, the general
    // title is used.
    const std::string key = StoreItemHelper::GetText(metadata, "TitleKey");
    return CapitalText(key.empty() ? "dailyRewardsTitle" : key);
}

/// Describes a day by its first currency or, if it has none, by its first item. Without a picture, the day gets no
/// card: that is so if its first currency is neither coins nor diamonds.
DailyLoginRewardDay DescribeCalendarDay(const PlayerRewardTrack::DailyReward& day, const ScreenServices& services) {
    using State = DailyLoginRewardDay::State;
    DailyLoginRewardDay shown;
    shown.day = day.day;
    // The server's Claimed status means that the day can be collected now, so it becomes Ready
    // here. Every status besides Locked and Claimed is shown as collected.
    shown.state = day.status == RewardStatus::Locked    ? State::Locked
                  : day.status == RewardStatus::Claimed ? State::Ready
                                                        : State::Collected;
    const auto& currencies = day.content.currencies;
    if (!currencies.empty()) {
        const auto& [type, amount] = currencies[0];
        if (type == CurrencyType::Soft || type == CurrencyType::Hard) shown.ShowCurrency(type, amount);
        // A day with both currencies and items shows only its first currency on the card. The
        // summary in HandleClaim is built from the whole content.
        return shown;
    }
    const Reward reward = RewardOfDay(day);
    if (reward.consumables.empty()) return shown;
    const RewardConsumable& first = reward.consumables[0];
    if (const Consumable* consumable = services.collections.consumables.GetById(first.itemId)) {
        shown.ShowConsumable(*consumable, first.amount, services.configs);
    } else {
        // The item's id isn't in the collection, so a gift icon and the amount stand in for it.
        // The name stays empty, which keeps the info bubble closed for this card.
        shown.picture = "icon-gift";
        shown.amount = first.amount;
    }
    return shown;
}

}  // namespace

// The base classes are constructed before calendarTypeKey, so FirstCalendar can already read the
// caches here.
DailyLoginRewardViewController::DailyLoginRewardViewController(const ScreenServices& services)
    : ScreenServices(services), calendarTypeKey(FirstCalendar()) {}

std::string DailyLoginRewardViewController::FirstCalendar() const {
    // The monthly calendar comes before the event one, and a premium calendar is chosen only if
    // neither exists.
    const MetagameDailyLoginRewardsCache& tracks = *caches.dailyLoginRewards;
    if (tracks.GetMonthlyTrack()) return "monthly";
    if (tracks.GetEventTrack()) return "event";
    const auto premium = tracks.GetPremiumTracks();
    return premium.empty() ? "" : premium.front()->trackId;
}

void DailyLoginRewardViewController::SetTrack(const Track& track) {
    if (track) calendarTypeKey = track->trackId;
}

// "monthly" and "event" are fixed keys that stand for whichever track currently has that role. Any
// other key is looked up as a track id.
DailyLoginRewardViewController::Track DailyLoginRewardViewController::ShownTrack() const {
    if (calendarTypeKey == "monthly") return caches.dailyLoginRewards->GetMonthlyTrack();
    if (calendarTypeKey == "event") return caches.dailyLoginRewards->GetEventTrack();
    return caches.dailyLoginRewards->GetTrackByID(calendarTypeKey);
}

void DailyLoginRewardViewController::Present() {
    CloseOnClick({view->closeButton, view->overlayButton});
    subscriptions += view->OnClaim.Subscribe([this] { HandleClaim(); });
    subscriptions += view->OnTabClick.Subscribe([this](const std::string& tabId) { HandleTab(tabId); });
    SetupTabs();
    subscriptions += caches.dailyLoginRewards->AddCacheObserverCallback(
        [this](const MetagameDailyLoginRewardsCache&) { HandleTracks(); });
}

/// After the game starts, the calendars may arrive while the popup is open already.
void DailyLoginRewardViewController::HandleTracks() {
    // An empty key means that no calendar was there so far, so the tabs are still missing. Once a
    // calendar is selected, this must not run again, because AddTab appends tabs and would
    // duplicate them.
    if (calendarTypeKey.empty()) {
        calendarTypeKey = FirstCalendar();
        SetupTabs();
    }
    SetupView();
}

void DailyLoginRewardViewController::Back() {
    // Without a parent there is no screen to return to, so the hangar is presented.
    if (ParentViewController()) return Close();
    PresentHangar(*this);
}

void DailyLoginRewardViewController::HandleTab(const std::string& tabId) {
    if (tabId == calendarTypeKey) return;
    calendarTypeKey = tabId;
    SetupView();
}

void DailyLoginRewardViewController::SetupTabs() {
    using Dravo::LocalizationManager;
    const auto& tracks = *caches.dailyLoginRewards;
    // Calendars that don't exist get no tab. The number of days lets the view reserve enough
    // height before a calendar is shown.
    const auto add = [this](const std::string& id, const Track& track, const char* caption) {
        if (track) view->AddTab(id, LocalizationManager::GetLocalizedString(caption), track->dailyRewards.size());
    };
    add("monthly", tracks.GetMonthlyTrack(), "dailyRewardsMonthly");
    add("event", tracks.GetEventTrack(), "dailyRewardsEvent");
    for (auto& track : tracks.GetPremiumTracks()) add(track->trackId, track, "dailyRewardsPremium");
}

void DailyLoginRewardViewController::SetupView() {
    using Dravo::LocalizationManager;
    const Track track = ShownTrack();
    const Engine::DateTime now = AppDateTime::UtcNow();
    std::vector<DailyLoginRewardDay> days;
    bool anyLocked = false, anyReady = false;
    if (track) {
        for (auto& reward : track->dailyRewards) {
            days.push_back(DescribeCalendarDay(reward, *this));
            // Selects the first claimable day only. With the statuses Claimed, Claimed, Locked,
            // the first exchange returns false and selects day one, and the second returns true
            // and leaves day two unselected. The exchange runs only for claimable days, because &&
            // stops before it otherwise.
            days.back().selected = reward.status == RewardStatus::Claimed && !std::exchange(anyReady, true);
            anyLocked = anyLocked || reward.status == RewardStatus::Locked;
        }
    }
    // Until the server has answered, an empty calendar reads as loading and not as having no
    // rewards.
    view->SetTextWithoutRewards(LocalizationManager::GetLocalizedString(
        caches.dailyLoginRewards->HasAnswer() ? "dailyRewardsNone" : "leaderboardLoading"));
    view->SetupCalendar(calendarTypeKey, CalendarTitle(track.get()), days);
    const bool ends = track && track->expiresAt && *track->expiresAt > now;
    view->SetDaysRemaining(
        ends ? LocalizationManager::GetLocalizedString("dailyRewardsDaysRemaining", (*track->expiresAt - now).Days())
             : "");
    // A countdown needs a locked day to wait for and a calendar that lasts until then. If the
    // calendar ends in 5 hours and the next claim is in 8, no countdown is shown. An end date is
    // required too, since ends is false without one.
    const bool counts = ends && anyLocked && track->nextClaimAfter < *track->expiresAt;
    view->SetupTimeToNextReward(counts ? std::optional(track->nextClaimAfter) : std::nullopt);
}

void DailyLoginRewardViewController::HandleClaim() {
    const Track track = ShownTrack();
    if (!track) return;
    // A negative day means that nothing can be claimed in this track now.
    const int day = caches.dailyLoginRewards->GetClaimableRewardDayFromTrack(track->trackId);
    if (day < 0) return;
    // Check this first, so that the player doesn't see a reward that they won't get.
    if (const auto error = track->CanCollect(day, AppDateTime::UtcNow())) {
        return Logger::LogError("Daily Login collect error: " + error->ToString());
    }
    const Reward reward = RewardOfDay(*track->RewardForDay(day));
    AudioManager::SendAudioEvent(CollectDailyRewardSound);
    FeedbackManager::PlayHaptic(Engine::HapticPreset::Success);
    auto summary = factory.CreateRewardsSummaryViewController(true);
    summary->SetRewards(reward);
    PresentViewController(std::move(summary));
    // Keeps the day's number and not its card, because SetupView below destroys the cards before
    // the feedback looks for one. WhileAlive guards this part since it uses the view. The
    // analytics part of the callback works on its own copies.
    const std::function<void()> showCollected = WhileAlive([this, day] { view->ExecuteCollectFeedback(day); });
    const auto collected = [showCollected, track, day, reward] {
        AnalyticsEvent claimed("LoginRewardClaim");
        claimed("LoginCalendarId", track->trackId)("RewardNumber", day);
        claimed("MaxRewardNumber", track->dailyRewards.size());
        claimed("RewardSoft", reward.currency.soft)("RewardHard", reward.currency.hard);
        for (const RewardConsumable& item : reward.consumables) claimed(item.itemId, item.amount);
        claimed.Send();
        showCollected();
    };
    // The request names the track by its own id, because calendarTypeKey may be just "monthly" or
    // "event".
    requestors->dailyLoginReward->CollectRewardFromTrack(track->trackId, collected, [](const auto&) {
        Logger::LogError("Daily reward failed to collect, should restart the app");
    });
    SetupView();
}

}  // namespace Stratolance
