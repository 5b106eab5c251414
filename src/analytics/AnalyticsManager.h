#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/Time.h"
#include "libs/analytics/Analytics.h"

namespace protos {
class ClaimRewardsResponse;
class MatchFoundPush;
class Rewards;
}  // namespace protos

namespace Harrowen::Store::Models {
struct Product;
}

namespace Stratolance {

class IAnalyticsFacts;
class RemoteConfigCollection;
struct MetaItemConfig;
struct Reward;

/// What the player gave for something.
struct AnalyticsPayment {
    int64_t price = 0;
    /// "hard", "soft" or the id of another currency.
    std::string currency;
    int64_t balanceBefore = 0;
};

/// Reports what happens in the game: one operation for each event. Each file of this folder holds the events of one
/// side of the game.
class AnalyticsManager {
public:
    /// At each start of the game. Events before it tell nothing of the player.
    static void Setup(IAnalyticsFacts& facts, const RemoteConfigCollection& configs);
    /// Another one each time the program is started.
    static const std::string& SessionId();
    /// Takes the one that was kept from before the game restarted itself, or keeps its own there.
    static void ContinueSession(std::string& keptId);

    /// Adds the player, his server and the time, unless the parameters tell them.
    static void LogEvent(const std::string& eventId, Dravo::AnalyticsParameters parameters = {}, bool oneTime = false);
    /// An event whose parameters are the fields of a message.
    static void LogCatalogEvent(const google::protobuf::Message& message);

    // Money

    static void HardCurrencyChange(int64_t variation, std::string_view reason);
    static void SoftCurrencyChange(int64_t variation, std::string_view reason);
    /// By currency id.
    static void CurrencyChange(const Engine::OrderedMap<std::string, int64_t>& variations, std::string_view reason);
    static void DivAduzTimeAdded(int64_t seconds, int64_t secondsLeft, bool firstMembership, bool extending);

    static void DivAduzFreeTrialActivation(int64_t seconds);

    // The player's account, and the accounts elsewhere that it is linked to, by the name of their provider

    /// To be connected, or to be signed out where he is connected.
    static void TapSyncButton(std::string_view provider, bool connected);
    static void AccountSyncError(std::string_view provider, const std::string& code, const std::string& message);
    static void AccountSynced(std::string_view provider);
    /// Before the game goes on with that player.
    static void AccountRecovered(std::string_view provider, const std::string& playerId);

    // News

    static void SocialMediaAccess(const std::string& socialMedia);
    static void MailboxMessageClicked(const std::string& messagePath);

    // Purchases

    struct AircraftPart {
        std::string aircraftId;
        int aircraftTier = 0;
        std::string part;
        /// To which it is improved.
        int level = 0;
    };
    static void PurchasedAircraft(const std::string& aircraftId, int aircraftTier, const AnalyticsPayment& payment,
                                  bool jetRush);
    static void PurchasedAircraftUpgrade(const AircraftPart& part, const AnalyticsPayment& payment,
                                         int64_t secondsToDeliver, bool jetRush);
    static void SkippedAndClaimedAircraftUpgrade(const AircraftPart& part, int64_t secondsLeft,
                                                 const AnalyticsPayment& payment, bool jetRush);
    static void ClaimedAircraftUpgrade(const AircraftPart& part, int64_t secondsSinceStart, bool jetRush);
    /// The generic shard is empty when the aircraft's own were enough.
    static void PurchasedStarTierUpgrade(const std::string& aircraftId, int starFragments,
                                         const AnalyticsPayment& payment, const std::string& genericShardId,
                                         int64_t genericShardBalanceBefore);
    static void PurchasedEnergyRefill(int energyBefore);
    static void ConsumablePackPurchased(std::string_view type, int playerTier, const std::string& consumableId,
                                        int amount, const AnalyticsPayment& payment, int amountBefore);
    static void PurchasedItemUpgrade(const std::string& archetype, int successorTier, int amount, int64_t hardSpent,
                                     int64_t softSpent);
    static void PurchasedDecal(const std::string& decalId, const AnalyticsPayment& payment);
    static void DecalEquipped(const std::string& decalId, int64_t configuredSeconds, int64_t seconds);
    static void PurchasedPaintJob(const std::string& paintJobId, const std::string& aircraftId,
                                  const AnalyticsPayment& payment);
    static void FreeItemClaimed(const std::string& itemType, int amount);
    static void InboxClaimed(const std::string& inboxId, const std::string& messageType, Engine::DateTime createdAt,
                             const Reward& reward);

    /// The source is where the player used it; the outcome is what it has changed.
    static void MetaItemActivated(const MetaItemConfig& item, const std::string& source,
                                  const Dravo::AnalyticsParameters& outcome);

    // Lootboxes

    static void ReceivedLootbox(const std::string& qualityId);
    static void LootboxPackPurchased(int playerTier, const std::string& qualityId, const AnalyticsPayment& payment,
                                     const protos::Rewards& rewards);
    static void StartedLootboxDelivery(const std::string& qualityId, int64_t configuredSeconds, int64_t seconds);
    static void LootboxInstantOpenPurchased(int playerTier, const std::string& qualityId,
                                            const AnalyticsPayment& payment, Engine::TimeSpan timeRemaining,
                                            const protos::Rewards& rewards);
    static void ClaimLootboxRewards(const std::string& qualityId, const protos::Rewards& rewards);
    /// Quality ids and what was in the boxes.
    static void OpenLootboxFromOffer(const std::vector<std::pair<std::string, Reward>>& lootboxes);
    static void OpenLootboxFromClanWars(const std::vector<std::pair<std::string, Reward>>& lootboxes);

    // The shop: products for real money

    using StoreProduct = Harrowen::Store::Models::Product;
    /// The catalogue has arrived.
    static void ReportOffer(const StoreProduct& product);
    /// The shop shows it.
    static void ReportOfferFromStore(const StoreProduct& product);
    static void BuyProductAttempt(const StoreProduct& product, const std::string& placement);
    static void BuyProductSucceeded(const StoreProduct& product, const std::string& placement, float usdPrice);
    static void BuyProductFailed(const StoreProduct& product, const std::string& placement, const std::string& code,
                                 const std::string& error);
    static void ReportOfferPopupDisplayed(const StoreProduct& product, const std::string& reminderType);

    // Quests

    static void QuestReceived(const std::string& templateId, const std::string& difficulty, int targetScore);
    static void QuestClaimed(const std::string& templateId, const Reward& reward);

    // Military contracts

    struct ContractLevel {
        std::string contractId, rewardedItemId;
        int64_t capacity = 0, secondsToFill = 0, costHard = 0, costSoft = 0;
    };
    static void PurchasedMilitaryContract(const ContractLevel& bought);
    static void UpgradedMilitaryContract(const ContractLevel& bought, int upgradedLevel);
    static void CollectedMilitaryContractRewards(const ContractLevel& level, int levelNumber, int amountCollected);

    // The cup

    static void PlayerEventCollect(const std::string& eventId, int64_t score, int64_t ranking,
                                   const protos::ClaimRewardsResponse& rewards);
    static void PlayerEventScore(const std::string& eventId, int64_t score);

    // The conquest

    /// One run through a tower, as it is when something happens.
    struct ConquestRun {
        std::string towerId, runId, status;
        int territories = 0, territory = 0, cards = 0, retries = 0;
        const Reward& collected;
        /// Of the territories up to the present one, and of that one alone.
        const Reward& territoryRewards;
        const Reward& territoryReward;
    };
    static void StratoConquestEnter(const std::string& towerId, const std::string& runId, int64_t entryFee,
                                    int territories);
    static void CardSelected(const ConquestRun& run, const Reward& won, bool lost);
    static void PurchasedRetry(const ConquestRun& run, int64_t cost);
    static void ConquestEnd(const ConquestRun& run, int64_t retryCost);

    // The arms race. Without an inner event's id it is about the outer one.

    static void ArmsRacePointGained(const std::string& action, int64_t amount);
    static void ArmsRaceMilestoneReached(const std::string& outerEventId, const std::string& innerEventId,
                                         int64_t milestoneScore);
    static void ArmsRaceMilestoneClaim(const std::string& outerEventId, const std::string& innerEventId,
                                       int64_t milestoneScore, const Reward& reward);

    // The arena

    static void ArenaFreeAttemptsExhausted(int64_t playerRank);
    static void ArenaAttemptsPurchased(int64_t playerRank, int64_t cost, int purchasedToday, int64_t balanceBefore);

    // The road into a match

    /// What the server was asked for, and what it has answered.
    struct MatchRequest {
        /// The same in all events of one search.
        std::string interactionId;
        std::string gameMode, region;
        /// False for a match that this device runs.
        bool online = false;
        bool consumeEnergy = false, energyEnabled = false, permitStartWithoutEnergy = false, unlimitedEnergy = false;
        bool rewardMultiplier = false;
        double mmr = 0, minMmr = 0, maxMmr = 0;
        Engine::TimeSpan timeEstimate, timeout;
    };
    static void RequestedMatch(const MatchRequest& request);
    static void RequestedMatchError(const std::string& code);
    static void RequestedPracticeMatch(const std::string& gameMode);
    static void MatchFound(const std::string& interactionId, const std::string& gameMode,
                           const protos::MatchFoundPush& push, Engine::TimeSpan elapsed);
    static void MatchmakingError(const std::string& interactionId, const std::string& code, Engine::TimeSpan elapsed);
    static void MatchmakingCancelled(const std::string& interactionId, Engine::TimeSpan elapsed);

    // Parties. The source of an invitation is "code", "chat" or "deeplink".

    static void PartyCreate(const std::string& partyId);
    static void PartyJoin(const std::string& partyId, const std::string& source);
    static void PartyJoinError(const std::string& partyId, const std::string& source);
    static void PartyKick(const std::string& memberId);
    static void PartyKickReceived();
    static void PartyLeave();
    static void PartyMemberReady();
    static void PartyMemberUnready();

    // The program itself

    /// What the performance monitor saw since the last report; it begins anew.
    static void ReportPerformance();

private:
    friend class AnalyticsEvent;
    static IAnalyticsFacts* Facts();
    static bool HasDivAduzPass();
};

}  // namespace Stratolance
