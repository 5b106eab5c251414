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

/// A temporary factor for the rewards of matches.
struct RewardsMultiplier {
    double multiplier = 0;
    Engine::DateTime activeUntil;

    /// Negative if the time is over.
    Engine::TimeSpan TimeRemaining() const;
};

/// The local player's identity, progress and currencies. Functions that change a currency take a reason, which is sent
/// to analytics.
class MetagamePlayerCache final : public MetagameCache<MetagamePlayerCache>, public ITickRunner {
public:
    MetagamePlayerCache(const RemoteConfigCollection& configs, TickSystem& ticks);
    ~MetagamePlayerCache() override;

    /// Fill the cache with the answer of the login.
    void UpdateCache(const protos::CreateAccountResponse& reply);
    void UpdateCache(const protos::AuthenticateResponse& reply);

    // Identity

    const std::string& PlayerId() const { return playerId; }
    const std::string& Name() const { return name; }
    /// Country code of the player's flag.
    const std::string& CountryCode() const { return countryCode; }
    int NameChanges() const { return nameChanges; }
    Engine::DateTime CreatedAt() const { return Engine::DateTime::FromUnixSeconds(createdAtUnix); }
    int64_t CreatedAtUnix() const { return createdAtUnix; }
    /// Also increases NameChanges.
    void UpdatePlayerName(const std::string& newName);
    void UpdatePlayerCountry(const std::string& newCountryCode);

    /// Empty or a UUID of zeros if the player has no clan: use HasClan.
    const std::string& ClanId() const { return clanId; }
    bool HasClan() const;
    void UpdateClanId(const std::string& newClanId);

    /// The game server of the player's account. Players are divided among several servers. Null for the oldest server.
    const protos::SplitServer* Server() const { return server.get(); }
    int64_t GetServerID() const;
    bool IsLegacyServer() const;
    bool IsDefaultLegacyServer() const { return GetServerID() == 0; }

    // Progress

    int64_t XP() const { return xp; }
    /// Null if the table of ranks isn't loaded.
    const Stratolance::Rank* Rank() const;
    bool HasEnoughRank(int rankIndex) const;
    int Tier() const { return tier; }
    int Wins() const { return wins; }
    int Losses() const { return losses; }
    int TotalBattles() const { return wins + losses; }
    void UpdatePlayerXP(int64_t newXp);
    void AddXP(int64_t delta);
    /// Does nothing if the player already has this tier or a higher one.
    void UpdateTier(int newTier);
    void AddBattle(bool win);

    /// Index of the player's division, counted over all leagues.
    int LeagueIndex() const { return leagueIndex; }
    Stratolance::League League() const;
    /// Returns whether a league season has ended and the player hasn't seen the result yet.
    bool LeagueChanged() const { return leagueResult != nullptr; }
    /// Null if LeagueChanged is false.
    const protos::LeagueProgressResult* LeagueResult() const { return leagueResult.get(); }
    /// Return 0 and the lowest league if LeagueChanged is false.
    int PreviousLeagueIndex() const;
    Stratolance::League PreviousLeague() const;
    void UpdateLeagueInfo(const protos::GetLeagueInfoResponse& reply);
    void AcknowledgeLeagueChanged();

    /// Completed onboarding steps. MetagamePlayerRequestor sends them to the server while OnboardingDirty is true.
    using OnboardingSteps = Engine::OrderedMap<std::string, int>;
    const OnboardingSteps& Onboarding() const { return onboarding; }
    bool HasCompletedOnboardingStep(std::string_view step) const { return onboarding.contains(step); }
    /// Returns false if the step was already completed.
    bool AddOnboardingStepCompleted(const std::string& step);
    bool OnboardingDirty() const { return onboardingDirty; }
    void SetOnboardingDirty(bool value) { onboardingDirty = value; }

    /// Number of combat trials that the player has passed, by game mode.
    const Engine::OrderedMap<std::string, int>& CombatTrialSave() const { return combatTrialSave; }
    /// Does nothing if the player has already passed more trials.
    void UpdateCombatTrialSave(const std::string& gameMode, int index);

    // Currencies

    int64_t HardCurrency() const { return hardCurrency; }
    int64_t SoftCurrency() const { return softCurrency; }
    /// Balances of all other currencies, such as shards, by currency id.
    using Currencies = Engine::OrderedMap<std::string, int64_t>;
    const Currencies& PlayerCurrencies() const { return playerCurrencies; }
    /// Returns the other currencies, largest balance first.
    std::vector<std::pair<std::string, int64_t>> CurrenciesByAmount() const;
    int64_t GetCurrencyBalance(std::string_view currencyId) const;
    /// Returns the player's balance of the currency in which the price is given.
    int64_t GetCurrentBalanceForPurchaseInfo(const PurchaseInfo& price) const;
    bool CanPurchase(const PurchaseInfo& price) const;
    bool CanPurchase(const Product& product) const;
    bool HasCurrencyBelowZero() const { return softCurrency < 0 || hardCurrency < 0; }
    void AddSoftCurrency(int64_t delta, std::string_view reason);
    void AddHardCurrency(int64_t delta, std::string_view reason);
    void AddCurrencies(const Currencies& deltas, std::string_view reason);
    // Set the balance to the server's value, without an analytics event.
    void UpdatePlayerHardCurrency(int64_t value);
    void UpdatePlayerSoftCurrency(int64_t value);

    // Purchases and memberships

    /// Returns whether the player has ever made a real-money purchase.
    bool IsPayingUser() const { return isPayingUser; }
    /// Returns whether the player had made a real-money purchase before this login.
    bool HasConverted() const { return hasConverted; }
    void SetAsPayingUser() { isPayingUser = true; }
    // Whether the player still gets the bonus for their first pack of this currency.
    bool FirstHardCurrencyPack() const { return firstHardCurrencyPack; }
    bool FirstSoftCurrencyPack() const { return firstSoftCurrencyPack; }
    void UpdateFirstHardPack(bool value);
    void UpdateFirstSoftPack(bool value);

    /// Items from the store that the player hasn't been shown yet.
    const std::vector<StoreDeliveredItem>& DeliveredItems() const { return deliveredItems; }
    bool HasPendingDeliveredItems() const { return !deliveredItems.empty(); }
    /// Adds items for the hangar to show when the player is there. Doesn't give them to the player.
    void AddDeliveredItems(const std::vector<StoreDeliveredItem>& items) {
        deliveredItems.insert(deliveredItems.end(), items.begin(), items.end());
    }
    void ClearDeliveredItems() { deliveredItems.clear(); }

    /// Returns whether the player is a member of the ace club.
    bool HasDivAduzPass() const;
    /// Returns the perks of the player's membership. They have no effect if the player isn't a member.
    PerkModifiers Perks() const;
    bool CanExtendDivAduz() const;
    bool CanActivateDivAduzFreeTrial() const;
    /// DateTime() if the player has never been a member.
    Engine::DateTime DivAduzPassUntil() const { return divAduzPassUntil; }
    int DivAduzPassRenews() const { return divAduzPassRenews; }
    /// Extends the membership. Negative values shorten it.
    void AddDivAduzPassTime(int64_t seconds);

    const Stratolance::RewardsMultiplier& RewardsMultiplier() const { return rewardsMultiplier; }
    bool HasRewardMultiplier() const { return RewardMultiplierFactor() > 1; }
    /// Returns 1 if no multiplier is active.
    double RewardMultiplierFactor() const;
    /// Replaces the current factor, and adds the duration to its remaining time.
    void UpdateRewardsMultiplier(double multiplier, Engine::TimeSpan duration);

    // Chat bans, account reminders and match history

    bool IsPlayerBannedFromChat() const;
    /// Takes over only the chat ban from the answer of a login.
    void UpdateChatBan(const protos::AuthenticateResponse& reply);
    Engine::DateTime BannedFromChatUntil() const { return bannedFromChatUntil; }
    const std::string& BannedFromChatAbuseType() const { return bannedFromChatAbuseType; }

    bool VisitedAccountSettings() const;
    bool DismissedAccountSyncReminder() const;
    void UpdateVisitedAccountSettings(bool value);
    void UpdateDismissedAccountSyncReminder(bool value);

    /// Returns the cached match history of any player, even if it is outdated. Null if it was never fetched.
    const protos::MatchHistory* GetMatchHistoryByPlayerId(std::string_view id) const;
    /// Returns whether the player's match history must be fetched again, because it is missing or too old.
    bool IsMatchHistoryInvalid(std::string_view id) const;
    void UpdateMatchHistory(const std::string& id, const protos::MatchHistory& history);
    void InvalidateMatchHistoryCache();

    void ExecuteOnTick() override;

private:
    template <class Reply>
    void UpdateFromReply(const Reply& reply);
    /// Sets the field and notifies observers if the value is new. Returns whether it was.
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

    /// What was active at the last tick. Observers are notified when one of these ends.
    struct Running {
        bool divAduzPass = false, chatBan = false, rewardsMultiplier = false;
    } running;
};

}  // namespace Stratolance
