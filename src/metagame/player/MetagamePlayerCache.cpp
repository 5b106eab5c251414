/*
 * Holds the client's copy of the player's account: identity, progress, currencies, memberships,
 * chat bans and match histories. A login or a new account fills it from a server reply, and
 * between replies the game changes single values here. Changes are announced through
 * NotifyObservers, except for onboarding steps and acknowledged league results, and currency
 * deltas are also reported to analytics. Time limits are compared with the current UTC time at
 * each query, and ExecuteOnTick tells the observers when one has run out.
 */
#include "metagame/player/MetagamePlayerCache.h"

#include <algorithm>

#include "analytics/AnalyticsManager.h"
#include "core/preferences/EnvPlayerPrefs.h"
#include "core/utilities/ClanUtils.h"
#include "data/RemoteConfigCollection.h"
#include "data/economy/NewEconomyConfiguration.h"
#include "data/game/ConstantsData.h"
#include "data/game/GameUtils.h"
#include "engine/base/Uuid.h"
#include "libs/clock/AppDateTime.h"
#include "protocol/Message.h"
#include "protocol/account_match/authenticate.pb.h"
#include "protocol/account_match/create_account.pb.h"
#include "protocol/account_match/match_history.pb.h"
#include "protocol/economy/get_league_info.pb.h"

namespace Stratolance {
namespace {

// Clears the map first, so that entries the server no longer sends disappear. If a key occurs
// twice, the last value stays.
template <class Map, class Entries>
void CopyEntries(const Entries& entries, Map& map) {
    map.clear();
    for (auto& entry : entries) map[entry.key()] = entry.value();
}

}  // namespace

Engine::TimeSpan RewardsMultiplier::TimeRemaining() const {
    return activeUntil - AppDateTime::UtcNow();
}

MetagamePlayerCache::MetagamePlayerCache(const RemoteConfigCollection& configs, TickSystem& ticks) : configs(configs) {
    ticks.AddRunner(*this);
}
MetagamePlayerCache::~MetagamePlayerCache() = default;

// Sets the fields that both replies share. It doesn't notify the observers, because the callers
// still have fields of their own to set.
template <class Reply>
void MetagamePlayerCache::UpdateFromReply(const Reply& reply) {
    playerId = reply.player_id();
    // Without server data, GetServerID returns 0 and IsLegacyServer returns true.
    server = reply.has_server_data() ? std::make_unique<protos::SplitServer>(reply.server_data()) : nullptr;
    name = reply.player_name();
    countryCode = reply.player_flag_id();
    nameChanges = reply.name_changes();
    createdAtUnix = reply.created_at_unix();
    xp = reply.player_xp();
    tier = reply.tier();
    wins = reply.wins();
    losses = reply.losses();
    leagueIndex = reply.league_index();
    CopyEntries(reply.player_onboarding(), onboarding);
    hardCurrency = reply.player_hard_currency();
    softCurrency = reply.player_soft_currency();
    CopyEntries(reply.player_currencies(), playerCurrencies);
}

void MetagamePlayerCache::UpdateCache(const protos::CreateAccountResponse& reply) {
    UpdateFromReply(reply);
    // UpdateFromReply doesn't set the following values, so they are reset here to keep those of a
    // previous account from staying.
    clanId.clear();
    leagueResult.reset();
    isPayingUser = false;
    firstHardCurrencyPack = firstSoftCurrencyPack = true;
    divAduzPassUntil = {};
    divAduzPassRenews = 0;
    rewardsMultiplier = {};
    NotifyObservers();
}

void MetagamePlayerCache::UpdateCache(const protos::AuthenticateResponse& reply) {
    auto date = [](int64_t seconds) { return Engine::DateTime::FromUnixSeconds(seconds); };
    UpdateFromReply(reply);
    clanId = reply.clan_id();
    leagueResult = reply.has_league_progress_result()
                       ? std::make_unique<protos::LeagueProgressResult>(reply.league_progress_result())
                       : nullptr;
    CopyEntries(reply.combat_trial_save(), combatTrialSave);

    isPayingUser = hasConverted = reply.player_has_converted();
    firstHardCurrencyPack = reply.first_hard_currency_pack();
    firstSoftCurrencyPack = reply.first_soft_currency_pack();
    if (!reply.deliver_results().empty()) deliveredItems.clear();
    for (auto& result : reply.deliver_results()) {
        deliveredItems.push_back(StoreDeliveredItem::BuildStoreDeliveredItem(result));
    }
    divAduzPassUntil = date(reply.div_aduz_pass_until());
    divAduzPassRenews = reply.div_aduz_pass_renews();
    rewardsMultiplier = {reply.rewards_multiplier().multiplier(), date(reply.rewards_multiplier().active_until_unix())};

    // Must stay last: it also notifies the observers, who then see the complete new state.
    UpdateChatBan(reply);
}

// Notifies the observers only if the value differs, and returns whether it did, so that
// UpdatePlayerName counts real renames only.
template <class Value>
bool MetagamePlayerCache::Change(Value& field, const Value& value) {
    if (field == value) return false;
    field = value;
    NotifyObservers();
    return true;
}

// Identity

void MetagamePlayerCache::UpdatePlayerName(const std::string& newName) {
    if (Change(name, newName)) ++nameChanges;
}
void MetagamePlayerCache::UpdatePlayerCountry(const std::string& newCountryCode) {
    Change(countryCode, newCountryCode);
}

bool MetagamePlayerCache::HasClan() const {
    return !clanId.empty() && clanId != Engine::NilUuid;
}
void MetagamePlayerCache::UpdateClanId(const std::string& newClanId) {
    clanId = newClanId;
    NotifyObservers();
}

int64_t MetagamePlayerCache::GetServerID() const {
    return server ? server->id() : 0;
}
bool MetagamePlayerCache::IsLegacyServer() const {
    return !server || server->is_legacy();
}

// Progress

const Rank* MetagamePlayerCache::Rank() const {
    return configs.Ranks().GetByXp(xp);
}
bool MetagamePlayerCache::HasEnoughRank(int rankIndex) const {
    return configs.Ranks().GetIndexByXP(xp) >= rankIndex;
}

void MetagamePlayerCache::UpdatePlayerXP(int64_t newXp) {
    Change(xp, newXp);
}
void MetagamePlayerCache::AddXP(int64_t delta) {
    xp += delta;
    if (configs.IsNewEconomyOn()) UpdateTier(configs.NewEconomyConfiguration()->CalculatePlayerTierBasedOnXP(xp));
    NotifyObservers();
}

void MetagamePlayerCache::UpdateTier(int newTier) {
    // Never lowers the tier: with tier 3, an update to 2 keeps 3.
    tier = std::max(tier, newTier);
    // Depends on the tier, so it must be computed after the change. The clan and game helpers are
    // then set up with the new answer.
    bool clubEnabled = configs.DivAduz().Enabled(HasDivAduzPass(), tier);
    ClanUtils::InitializeUtils(clubEnabled);
    GameUtils::InitializeUtils(clubEnabled);
    NotifyObservers();
}

void MetagamePlayerCache::AddBattle(bool win) {
    ++(win ? wins : losses);
    NotifyObservers();
}

League MetagamePlayerCache::League() const {
    return configs.Leagues().GetByIndex(leagueIndex);
}
int MetagamePlayerCache::PreviousLeagueIndex() const {
    return leagueResult ? leagueResult->previous_league_index() : 0;
}
League MetagamePlayerCache::PreviousLeague() const {
    return configs.Leagues().GetByIndex(PreviousLeagueIndex());
}
void MetagamePlayerCache::UpdateLeagueInfo(const protos::GetLeagueInfoResponse& reply) {
    if (!reply.has_result()) return;
    leagueIndex = reply.result().current_league_index();
    leagueResult = std::make_unique<protos::LeagueProgressResult>(reply.result());
    NotifyObservers();
}
void MetagamePlayerCache::AcknowledgeLeagueChanged() {
    // From now on PreviousLeagueIndex returns 0. Observers aren't notified.
    leagueResult.reset();
}

// Returns whether the step is new. A new one gets the value 1 and sets onboardingDirty; a repeated
// one changes nothing.
bool MetagamePlayerCache::AddOnboardingStepCompleted(const std::string& step) {
    if (onboarding.contains(step)) return false;
    onboarding[step] = 1;
    onboardingDirty = true;
    return true;
}

// Keeps the highest index of each mode: after 4, an index of 3 or 4 is ignored and 5 is stored.
// The first index of a mode is stored even if it is 0.
void MetagamePlayerCache::UpdateCombatTrialSave(const std::string& gameMode, int index) {
    const int* saved = combatTrialSave.Find(gameMode);
    if (saved && *saved >= index) return;
    combatTrialSave[gameMode] = index;
    NotifyObservers();
}

// Currencies

std::vector<std::pair<std::string, int64_t>> MetagamePlayerCache::CurrenciesByAmount() const {
    std::vector<std::pair<std::string, int64_t>> result(playerCurrencies.begin(), playerCurrencies.end());
    // Largest amount first. The stable sort keeps equal amounts in the order of the map, so they
    // don't swap places between calls.
    std::stable_sort(result.begin(), result.end(), [](auto& a, auto& b) { return a.second > b.second; });
    return result;
}
int64_t MetagamePlayerCache::GetCurrencyBalance(std::string_view currencyId) const {
    const int64_t* amount = playerCurrencies.Find(currencyId);
    return amount ? *amount : 0;
}

int64_t MetagamePlayerCache::GetCurrentBalanceForPurchaseInfo(const PurchaseInfo& price) const {
    if (auto generic = price.HasGenericCurrencyCost()) return GetCurrencyBalance(generic->currencyId);
    return price.hard < 1 ? softCurrency : hardCurrency;
}
bool MetagamePlayerCache::CanPurchase(const PurchaseInfo& price) const {
    // A free product passes without a look at the balance, which matters if the balance is
    // negative.
    bool free = !price.HasGenericCurrencyCost() && price.hard < 1 && price.soft < 1;
    return free || GetCurrentBalanceForPurchaseInfo(price) >= price.Value(tier);
}
bool MetagamePlayerCache::CanPurchase(const Product& product) const {
    return CanPurchase(PurchaseInfo(product.price, tier));
}

// A negative delta lowers the balance. Observers hear of the new balance before analytics does,
// and a delta of 0 is dropped so that no empty change is reported.
void MetagamePlayerCache::AddSoftCurrency(int64_t delta, std::string_view reason) {
    if (delta == 0) return;
    softCurrency += delta;
    NotifyObservers();
    AnalyticsManager::SoftCurrencyChange(delta, reason);
}
void MetagamePlayerCache::AddHardCurrency(int64_t delta, std::string_view reason) {
    if (delta == 0) return;
    hardCurrency += delta;
    NotifyObservers();
    AnalyticsManager::HardCurrencyChange(delta, reason);
}
// Notifies once for the whole batch, and not at all if every delta is 0. Otherwise analytics gets
// the full list, including deltas of 0.
void MetagamePlayerCache::AddCurrencies(const Currencies& deltas, std::string_view reason) {
    bool changed = false;
    for (auto& [currencyId, delta] : deltas) {
        if (delta == 0) continue;
        playerCurrencies[currencyId] += delta;
        changed = true;
    }
    if (!changed) return;
    NotifyObservers();
    AnalyticsManager::CurrencyChange(deltas, reason);
}
void MetagamePlayerCache::UpdatePlayerHardCurrency(int64_t value) {
    Change(hardCurrency, value);
}
void MetagamePlayerCache::UpdatePlayerSoftCurrency(int64_t value) {
    Change(softCurrency, value);
}

// Purchases and memberships

void MetagamePlayerCache::UpdateFirstHardPack(bool value) {
    firstHardCurrencyPack = value;
    NotifyObservers();
}
void MetagamePlayerCache::UpdateFirstSoftPack(bool value) {
    firstSoftCurrencyPack = value;
    NotifyObservers();
}

// A paid pass counts only while the club is enabled for the player's tier, so the perks can stop
// before the paid time ends.
bool MetagamePlayerCache::HasDivAduzPass() const {
    return divAduzPassUntil > AppDateTime::UtcNow() && configs.DivAduz().Enabled(true, tier);
}
// Without a pass the decal multiplier is 1 and not 0, so that multiplying a duration by it changes
// nothing.
PerkModifiers MetagamePlayerCache::Perks() const {
    return HasDivAduzPass() ? configs.DivAduz().GetByTier(tier).modifiers : PerkModifiers{.decalDurationMultiplier = 1};
}
bool MetagamePlayerCache::CanExtendDivAduz() const {
    const DivAduzData& club = configs.DivAduz();
    if (!HasDivAduzPass()) return true;
    // With the new popup, an active pass can't be extended. Otherwise, with 3 days before renewal,
    // a pass that ends on the 30th can be extended once the same time on the 27th has passed.
    return !club.UseNewPopup() && divAduzPassUntil.AddDays(-club.DaysBeforeRenewal()) < AppDateTime::UtcNow();
}
// An expired pass keeps its end date, so having had one rules out the trial.
bool MetagamePlayerCache::CanActivateDivAduzFreeTrial() const {
    return divAduzPassUntil == Engine::DateTime() && configs.DivAduz().Enabled(false, tier);
}
void MetagamePlayerCache::AddDivAduzPassTime(int64_t seconds) {
    bool first = divAduzPassUntil == Engine::DateTime();
    // Add the paid time even if the configuration isn't loaded or the club is closed.
    Engine::DateTime now = AppDateTime::UtcNow();
    // A pass with 2 days left plus 30 days ends in 32 days, while an expired one ends 30 days from
    // now. Both flags must be taken before the date changes.
    bool extending = divAduzPassUntil > now;
    divAduzPassUntil = (extending ? divAduzPassUntil : now).AddSeconds(double(seconds));
    AnalyticsManager::DivAduzTimeAdded(seconds, int64_t((divAduzPassUntil - now).TotalSeconds()), first, extending);
    NotifyObservers();
}

double MetagamePlayerCache::RewardMultiplierFactor() const {
    return rewardsMultiplier.activeUntil > AppDateTime::UtcNow() ? rewardsMultiplier.multiplier : 1;
}
void MetagamePlayerCache::UpdateRewardsMultiplier(double multiplier, Engine::TimeSpan duration) {
    // Adds the duration to the remaining time but replaces the factor: 10 minutes left at 2 plus
    // 30 minutes at 3 give 40 minutes at 3.
    rewardsMultiplier = {multiplier, std::max(rewardsMultiplier.activeUntil, AppDateTime::UtcNow()) + duration};
    NotifyObservers();
}

// Chat bans, account reminders and match history

void MetagamePlayerCache::UpdateChatBan(const protos::AuthenticateResponse& reply) {
    bannedFromChatUntil = Engine::DateTime::FromUnixSeconds(reply.banned_from_chat_until_unix());
    bannedFromChatAbuseType = reply.banned_from_chat_abuse_type();
    NotifyObservers();
}

bool MetagamePlayerCache::IsPlayerBannedFromChat() const {
    return bannedFromChatUntil > AppDateTime::UtcNow();
}

bool MetagamePlayerCache::VisitedAccountSettings() const {
    return EnvPlayerPrefs::VisitedAccountSettings;
}
bool MetagamePlayerCache::DismissedAccountSyncReminder() const {
    return EnvPlayerPrefs::DismissedAccountSyncReminder;
}
void MetagamePlayerCache::UpdateVisitedAccountSettings(bool value) {
    EnvPlayerPrefs::VisitedAccountSettings = value;
    NotifyObservers();
}
void MetagamePlayerCache::UpdateDismissedAccountSyncReminder(bool value) {
    EnvPlayerPrefs::DismissedAccountSyncReminder = value;
    NotifyObservers();
}

// Returns an outdated history too; IsMatchHistoryInvalid tells whether it is. Don't keep the
// pointer, because the next update of this id or InvalidateMatchHistoryCache may release the
// history.
const protos::MatchHistory* MetagamePlayerCache::GetMatchHistoryByPlayerId(std::string_view id) const {
    const FetchedMatchHistory* fetched = matchHistories.Find(id);
    return fetched ? fetched->history.get() : nullptr;
}
bool MetagamePlayerCache::IsMatchHistoryInvalid(std::string_view id) const {
    const FetchedMatchHistory* fetched = matchHistories.Find(id);
    const int lifetime = configs.Constants().BattleHistory().cacheTimeInSeconds;
    // With a lifetime of 60 seconds, a history becomes invalid once more than a minute has passed.
    // One that was never fetched is invalid too.
    return !fetched || fetched->refreshedAt.AddSeconds(lifetime) < AppDateTime::UtcNow();
}
void MetagamePlayerCache::UpdateMatchHistory(const std::string& id, const protos::MatchHistory& history) {
    matchHistories[id] = {AppDateTime::UtcNow(), std::make_shared<protos::MatchHistory>(history)};
    NotifyObservers();
}
void MetagamePlayerCache::InvalidateMatchHistoryCache() {
    matchHistories.clear();
    NotifyObservers();
}

// Time runs out without a call that could announce it, so the states are polled. std::exchange
// stores the present ones and returns those of the last tick, so each end is announced once.
// Starts aren't announced here, because the methods that set the dates notify the observers
// themselves.
void MetagamePlayerCache::ExecuteOnTick() {
    Running before = std::exchange(
        running, {HasDivAduzPass(), IsPlayerBannedFromChat(), rewardsMultiplier.activeUntil > AppDateTime::UtcNow()});
    bool ended = (before.divAduzPass && !running.divAduzPass) || (before.chatBan && !running.chatBan) ||
                 (before.rewardsMultiplier && !running.rewardsMultiplier);
    if (ended) NotifyObservers();
}

}  // namespace Stratolance
