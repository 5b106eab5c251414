#include "screens/store/DailyLoginRewardViewController.h"

#include <cmath>

#include "analytics/AnalyticsEvent.h"
#include "core/audio/AudioManager.h"
#include "core/audio/FeedbackManager.h"
#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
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
#include "screens/rewards/ShardCurrencyViewModel.h"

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
    const std::string key = StoreItemHelper::GetText(metadata, "TitleKey");
    return CapitalText(key.empty() ? "dailyRewardsTitle" : key);
}

/// Returns the number of days until then, including the last one. Tolerates a server whose clock is a little ahead.
int DaysUntil(Engine::DateTime end, Engine::DateTime now) {
    return std::max(int(std::ceil((end.AddMinutes(-1) - now).TotalDays())), 1);
}

/// Describes a day by its currencies or, if it has none, by its first item. The picture is that of the first currency.
DailyLoginRewardDay DescribeCalendarDay(const PlayerRewardTrack::DailyReward& day, const ScreenServices& services) {
    using State = DailyLoginRewardDay::State;
    DailyLoginRewardDay shown;
    shown.day = day.day;
    shown.state = day.status == RewardStatus::Locked    ? State::Locked
                  : day.status == RewardStatus::Claimed ? State::Ready
                                                        : State::Collected;
    const auto& currencies = day.content.currencies;
    if (!currencies.empty()) {
        const auto& [type, amount] = currencies[0];
        const Shard* shard = services.configs.Currencies().TryGetShard(type);
        if (shard) {
            shown.ShowShard(ShardCurrencyViewModel(*shard, amount, services.configs));
        } else {
            shown.ShowCurrency(type, amount);
        }
        for (size_t i = 1; i < currencies.size(); ++i) {
            shown.furtherAmounts += "  +" + FormatUtils::FormatInteger(currencies[i].amount) + " " +
                                    TextUtils::GetCurrencyIcon(currencies[i].type);
        }
        return shown;
    }
    const Reward reward = RewardOfDay(day);
    if (reward.consumables.empty()) return shown;
    const RewardConsumable& first = reward.consumables[0];
    if (const Consumable* consumable = services.collections.consumables.GetById(first.itemId)) {
        shown.ShowConsumable(*consumable, first.amount, services.configs);
    } else {
        shown.picture = "icon-gift";
        shown.amount = first.amount;
    }
    return shown;
}

}  // namespace

DailyLoginRewardViewController::DailyLoginRewardViewController(const ScreenServices& services)
    : ScreenServices(services), calendarTypeKey(FirstCalendar()) {}

std::string DailyLoginRewardViewController::FirstCalendar() const {
    const MetagameDailyLoginRewardsCache& tracks = *caches.dailyLoginRewards;
    std::vector<std::pair<std::string, Track>> calendars{{"monthly", tracks.GetMonthlyTrack()},
                                                         {"event", tracks.GetEventTrack()}};
    for (auto& track : tracks.GetPremiumTracks()) calendars.emplace_back(track->trackId, track);
    std::erase_if(calendars, [](auto& calendar) { return !calendar.second; });
    const auto waiting = std::ranges::find_if(calendars, [&](auto& calendar) {
        return tracks.GetClaimableRewardDayFromTrack(calendar.second->trackId) >= 0;
    });
    if (waiting != calendars.end()) return waiting->first;
    return calendars.empty() ? "" : calendars.front().first;
}

void DailyLoginRewardViewController::SetTrack(const Track& track) {
    if (track) calendarTypeKey = track->trackId;
}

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
    if (calendarTypeKey.empty()) {
        calendarTypeKey = FirstCalendar();
        SetupTabs();
    }
    SetupView();
}

void DailyLoginRewardViewController::Back() {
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
            days.back().selected = reward.status == RewardStatus::Claimed && !std::exchange(anyReady, true);
            anyLocked = anyLocked || reward.status == RewardStatus::Locked;
        }
    }
    view->SetTextWithoutRewards(LocalizationManager::GetLocalizedString(
        caches.dailyLoginRewards->HasAnswer() ? "dailyRewardsNone" : "leaderboardLoading"));
    view->SetupCalendar(calendarTypeKey, CalendarTitle(track.get()), days);
    const bool ends = track && track->expiresAt && *track->expiresAt > now;
    view->SetDaysRemaining(
        ends ? LocalizationManager::GetLocalizedString("dailyRewardsDaysRemaining", DaysUntil(*track->expiresAt, now))
             : "");
    const bool counts = anyLocked && (!track->expiresAt || track->nextClaimAfter < *track->expiresAt);
    view->SetupTimeToNextReward(counts ? std::optional(track->nextClaimAfter) : std::nullopt);
}

void DailyLoginRewardViewController::HandleClaim() {
    const Track track = ShownTrack();
    if (!track || !requestors) return;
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
    const auto collected = [this, track, day, reward] {
        AnalyticsEvent claimed("LoginRewardClaim");
        claimed("LoginCalendarId", track->trackId)("RewardNumber", day);
        claimed("MaxRewardNumber", track->dailyRewards.size());
        claimed("RewardSoft", reward.currency.soft)("RewardHard", reward.currency.hard);
        for (const RewardConsumable& item : reward.consumables) claimed(item.itemId, item.amount);
        claimed.Send();
        view->ExecuteCollectFeedback(day);
    };
    requestors->dailyLoginReward->CollectRewardFromTrack(track->trackId, WhileAlive(collected), [](const auto&) {
        Logger::LogError("Daily reward failed to collect, should restart the app");
    });
    SetupView();
}

}  // namespace Stratolance
