#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/ticks/TickSystem.h"
#include "data/economy/StoreItems.h"
#include "data/game/DivAduzData.h"
#include "data/progress/LeaguesData.h"
#include "data/progress/RankData.h"
#include "metagame/cache/MetagameCache.h"

namespace protos {
class AuthenticateResponse;
class CreateAccountResponse;
class GetLeagueInfoResponse;
class LeagueProgressResult;
class MatchHistory;
class SplitServer;
}  // namespace protos

namespace Stratolance {

class RemoteConfigCollection;

/// What matches bring more for a while.
struct RewardsMultiplier {
    double multiplier = 0;
    Engine::DateTime activeUntil;

    /// Negative once it is over.
    Engine::TimeSpan TimeRemaining() const;
};

/// The local player: who he is, how far he has come and what money he has. Every change of a currency has a reason, a
/// word for the analytics.
class MetagamePlayerCache final : public MetagameCache<MetagamePlayerCache>, public ITickRunner {
public:
    MetagamePlayerCache(const RemoteConfigCollection& configs, TickSystem& ticks);
    ~MetagamePlayerCache() override;

    /// After the login.
    void UpdateCache(const protos::CreateAccountResponse& reply);
    void UpdateCache(const protos::AuthenticateResponse& reply);

    // Who he is

    const std::string& PlayerId() const { return playerId; }
    const std::string& Name() const { return name; }
    /// Of his flag.
    const std::string& CountryCode() const { return countryCode; }
    int NameChanges() const { return nameChanges; }
    Engine::DateTime CreatedAt() const { return Engine::DateTime::FromUnixSeconds(createdAtUnix); }
    int64_t CreatedAtUnix() const { return createdAtUnix; }
    /// Counts as a name change.
    void UpdatePlayerName(const std::string& newName);
    void UpdatePlayerCountry(const std::string& newCountryCode);

    /// Empty, or a text of zeros, without a clan.
    const std::string& ClanId() const { return clanId; }
    bool HasClan() const;
    void UpdateClanId(const std::string& newClanId);

    /// The partition of the game's world that he plays in; null for the oldest one.
    const protos::SplitServer* Server() const { return server.get(); }
    int64_t GetServerID() const;
    bool IsLegacyServer() const;
    bool IsDefaultLegacyServer() const { return GetServerID() == 0; }

    // How far he has come

    int64_t XP() const { return xp; }
    /// Null as long as there is no table of ranks.
    const Stratolance::Rank* Rank() const;
    bool HasEnoughRank(int rankIndex) const;
    int Tier() const { return tier; }
    int Wins() const { return wins; }
    int Losses() const { return losses; }
    int TotalBattles() const { return wins + losses; }
    void UpdatePlayerXP(int64_t newXp);
    void AddXP(int64_t delta);
    /// A tier is never lost.
    void UpdateTier(int newTier);
    void AddBattle(bool win);

    /// Counted over the divisions of all leagues.
    int LeagueIndex() const { return leagueIndex; }
    Stratolance::League League() const;
    /// Whether he moved to another league and hasn't been told yet.
    bool LeagueChanged() const { return leagueResult != nullptr; }
    /// Null when LeagueChanged is false.
    const protos::LeagueProgressResult* LeagueResult() const { return leagueResult.get(); }
    /// 0 when LeagueChanged is false, and the league of that index.
    int PreviousLeagueIndex() const;
    Stratolance::League PreviousLeague() const;
    void UpdateLeagueInfo(const protos::GetLeagueInfoResponse& reply);
    void AcknowledgeLeagueChanged();

    /// Which steps of the introduction he has taken. The player requestor tells the server while it is dirty.
    using OnboardingSteps = Engine::OrderedMap<std::string, int>;
    const OnboardingSteps& Onboarding() const { return onboarding; }
    bool HasCompletedOnboardingStep(std::string_view step) const { return onboarding.contains(step); }
    /// False when he had taken it before.
    bool AddOnboardingStepCompleted(const std::string& step);
    bool OnboardingDirty() const { return onboardingDirty; }
    void SetOnboardingDirty(bool value) { onboardingDirty = value; }

    /// By game mode, how many of its trials he has passed.
    const Engine::OrderedMap<std::string, int>& CombatTrialSave() const { return combatTrialSave; }
    /// Only upwards.
    void UpdateCombatTrialSave(const std::string& gameMode, int index);

    // His money

    int64_t HardCurrency() const { return hardCurrency; }
    int64_t SoftCurrency() const { return softCurrency; }
    /// Shards and the like, by currency id.
    using Currencies = Engine::OrderedMap<std::string, int64_t>;
    const Currencies& PlayerCurrencies() const { return playerCurrencies; }
    /// The largest amount first.
    std::vector<std::pair<std::string, int64_t>> CurrenciesByAmount() const;
    int64_t GetCurrencyBalance(std::string_view currencyId) const;
    /// Of the currency that the price asks for.
    int64_t GetCurrentBalanceForPurchaseInfo(const PurchaseInfo& price) const;
    bool CanPurchase(const PurchaseInfo& price) const;
    bool CanPurchase(const Product& product) const;
    bool HasCurrencyBelowZero() const { return softCurrency < 0 || hardCurrency < 0; }
    void AddSoftCurrency(int64_t delta, std::string_view reason);
    void AddHardCurrency(int64_t delta, std::string_view reason);
    void AddCurrencies(const Currencies& deltas, std::string_view reason);
    // To what the server says
    void UpdatePlayerHardCurrency(int64_t value);
    void UpdatePlayerSoftCurrency(int64_t value);

    // What he paid for

    /// In this run of the game or before.
    bool IsPayingUser() const { return isPayingUser; }
    /// Before this run.
    bool HasConverted() const { return hasConverted; }
    void SetAsPayingUser() { isPayingUser = true; }
    // Whether the bonus on the first pack can still be had
    bool FirstHardCurrencyPack() const { return firstHardCurrencyPack; }
    bool FirstSoftCurrencyPack() const { return firstSoftCurrencyPack; }
    void UpdateFirstHardPack(bool value);
    void UpdateFirstSoftPack(bool value);

    /// What the store brought and he hasn't seen yet.
    const std::vector<StoreDeliveredItem>& DeliveredItems() const { return deliveredItems; }
    bool HasPendingDeliveredItems() const { return !deliveredItems.empty(); }
    /// For the hangar, which shows them as soon as the player is there.
    void AddDeliveredItems(const std::vector<StoreDeliveredItem>& items) {
        deliveredItems.insert(deliveredItems.end(), items.begin(), items.end());
    }
    void ClearDeliveredItems() { deliveredItems.clear(); }

    /// The ace club.
    bool HasDivAduzPass() const;
    /// What membership does for him; nothing without.
    PerkModifiers Perks() const;
    bool CanExtendDivAduz() const;
    bool CanActivateDivAduzFreeTrial() const;
    /// The smallest date for those who never were members.
    Engine::DateTime DivAduzPassUntil() const { return divAduzPassUntil; }
    int DivAduzPassRenews() const { return divAduzPassRenews; }
    /// Negative amounts shorten it.
    void AddDivAduzPassTime(int64_t seconds);

    const Stratolance::RewardsMultiplier& RewardsMultiplier() const { return rewardsMultiplier; }
    bool HasRewardMultiplier() const { return RewardMultiplierFactor() > 1; }
    /// 1 when none is running.
    double RewardMultiplierFactor() const;
    /// Replaces the factor and adds to the time.
    void UpdateRewardsMultiplier(double multiplier, Engine::TimeSpan duration);

    // What he may and did

    bool IsPlayerBannedFromChat() const;
    Engine::DateTime BannedFromChatUntil() const { return bannedFromChatUntil; }
    const std::string& BannedFromChatAbuseType() const { return bannedFromChatAbuseType; }

    bool VisitedAccountSettings() const;
    bool DismissedAccountSyncReminder() const;
    void UpdateVisitedAccountSettings(bool value);
    void UpdateDismissedAccountSyncReminder(bool value);

    /// Returns the last matches of any player, however old the list is. Null if it wasn't fetched.
    const protos::MatchHistory* GetMatchHistoryByPlayerId(std::string_view id) const;
    /// True if the list is missing or too old for a profile that is opened now.
    bool IsMatchHistoryInvalid(std::string_view id) const;
    void UpdateMatchHistory(const std::string& id, const protos::MatchHistory& history);
    void InvalidateMatchHistoryCache();

    void ExecuteOnTick() override;

private:
    template <class Reply>
    void UpdateFromReply(const Reply& reply);
    /// Notifies when the value is a new one.
    template <class Value>
    bool Change(Value& field, const Value& value);

    struct FetchedMatchHistory {
        Engine::DateTime refreshedAt;
        std::shared_ptr<const protos::MatchHistory> history;
    };

    const RemoteConfigCollection& configs;

    std::string playerId, clanId, name, countryCode;
    std::unique_ptr<protos::SplitServer> server;
    int64_t createdAtUnix = 0;
    int nameChanges = 0;

    int64_t xp = 0;
    int wins = 0, losses = 0, tier = 0, leagueIndex = 0;
    std::unique_ptr<protos::LeagueProgressResult> leagueResult;
    OnboardingSteps onboarding;
    bool onboardingDirty = false;
    Engine::OrderedMap<std::string, int> combatTrialSave;

    int64_t hardCurrency = 0, softCurrency = 0;
    Currencies playerCurrencies;
    bool isPayingUser = false, hasConverted = false;
    bool firstHardCurrencyPack = false, firstSoftCurrencyPack = false;
    std::vector<StoreDeliveredItem> deliveredItems;
    Engine::DateTime divAduzPassUntil;
    int divAduzPassRenews = 0;
    Stratolance::RewardsMultiplier rewardsMultiplier;

    Engine::DateTime bannedFromChatUntil;
    std::string bannedFromChatAbuseType;
    Engine::OrderedMap<std::string, FetchedMatchHistory> matchHistories;

    /// What the last tick saw running; its end is a change.
    struct Running {
        bool divAduzPass = false, chatBan = false, rewardsMultiplier = false;
    } running;
};

}  // namespace Stratolance
