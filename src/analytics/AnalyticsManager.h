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

/// The price of something that the player bought.
struct AnalyticsPayment {
    int64_t price = 0;
    /// "hard", "soft" or the id of another currency.
    std::string currency;
    int64_t balanceBefore = 0;
};

/// Sends analytics events about what happens in the game, with one function per event. Each .cpp file with these
/// functions covers one area of the game.
class AnalyticsManager {
public:
    /// Call it at the start of the game. Events that are sent earlier contain nothing about the player.
    static void Setup(IAnalyticsFacts& facts, const RemoteConfigCollection& configs);
    /// Returns an id that is new each time the player starts the program.
    static const std::string& SessionId();
    /// Keeps the session's id when the game restarts itself. If keptId is empty, stores the current id in it; otherwise
    /// continues the session with keptId.
    static void ContinueSession(std::string& keptId);

    /// Sends an event. Adds the player's id, their server and the time, unless the parameters contain them. If oneTime
    /// is true, the event is sent only once per installation.
    static void LogEvent(const std::string& eventId, Dravo::AnalyticsParameters parameters = {}, bool oneTime = false);
    /// Sends an event whose parameters are the fields of a protocol message.
    static void LogCatalogEvent(const google::protobuf::Message& message);

    // Money

    static void HardCurrencyChange(int64_t variation, std::string_view reason);
    static void SoftCurrencyChange(int64_t variation, std::string_view reason);
    /// Reports changes of several currencies, given by currency id.
    static void CurrencyChange(const Engine::OrderedMap<std::string, int64_t>& variations, std::string_view reason);
    static void DivAduzTimeAdded(int64_t seconds, int64_t secondsLeft, bool firstMembership, bool extending);

    static void DivAduzFreeTrialActivation(int64_t seconds);

    // Linking the player's account to sign-in providers. `provider` is the provider's name.

    /// Reports a tap on the button that links the account, or unlinks it if connected is true.
    static void TapSyncButton(std::string_view provider, bool connected);
    static void AccountSyncError(std::string_view provider, const std::string& code, const std::string& message);
    static void AccountSynced(std::string_view provider);
    /// Call it before the game switches to the recovered account.
    static void AccountRecovered(std::string_view provider, const std::string& playerId);

    // News

    static void SocialMediaAccess(const std::string& socialMedia);
    static void MailboxMessageClicked(const std::string& messagePath);

    // Purchases

    struct AircraftPart {
        std::string aircraftId;
        int aircraftTier = 0;
        std::string part;
        /// Level of the part after the upgrade.
        int level = 0;
    };
    static void PurchasedAircraft(const std::string& aircraftId, int aircraftTier, const AnalyticsPayment& payment,
                                  bool jetRush);
    static void PurchasedAircraftUpgrade(const AircraftPart& part, const AnalyticsPayment& payment,
                                         int64_t secondsToDeliver, bool jetRush);
    static void SkippedAndClaimedAircraftUpgrade(const AircraftPart& part, int64_t secondsLeft,
                                                 const AnalyticsPayment& payment, bool jetRush);
    static void ClaimedAircraftUpgrade(const AircraftPart& part, int64_t secondsSinceStart, bool jetRush);
    /// Pass an empty genericShardId if the aircraft's own shards were enough.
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

    /// The source is the place in the game where the player used the item. The outcome contains further parameters
    /// about what has changed.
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
    /// Reports several opened lootboxes, each with its quality and contents.
    static void OpenLootboxFromOffer(const std::vector<std::pair<std::string, Reward>>& lootboxes);
    static void OpenLootboxFromClanWars(const std::vector<std::pair<std::string, Reward>>& lootboxes);

    // Real-money products in the shop

    using StoreProduct = Harrowen::Store::Models::Product;
    /// Reports a product from a catalogue that the game has just received.
    static void ReportOffer(const StoreProduct& product);
    /// Reports a product that the shop shows to the player.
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

    // The Strato Cup

    static void PlayerEventCollect(const std::string& eventId, int64_t score, int64_t ranking,
                                   const protos::ClaimRewardsResponse& rewards);
    static void PlayerEventScore(const std::string& eventId, int64_t score);

    // The Strato Conquest

    /// The player's run through a tower of the Strato Conquest at the time of the event.
    struct ConquestRun {
        std::string towerId, runId, status;
        int territories = 0, territory = 0, cards = 0, retries = 0;
        const Reward& collected;
        /// Rewards of all territories up to the current one, and of the current territory alone.
        const Reward& territoryRewards;
        const Reward& territoryReward;
    };
    static void StratoConquestEnter(const std::string& towerId, const std::string& runId, int64_t entryFee,
                                    int territories);
    static void CardSelected(const ConquestRun& run, const Reward& won, bool lost);
    static void PurchasedRetry(const ConquestRun& run, int64_t cost);
    static void ConquestEnd(const ConquestRun& run, int64_t retryCost);

    // The arms race. innerEventId is empty if the milestone is the outer event's.

    static void ArmsRacePointGained(const std::string& action, int64_t amount);
    static void ArmsRaceMilestoneReached(const std::string& outerEventId, const std::string& innerEventId,
                                         int64_t milestoneScore);
    static void ArmsRaceMilestoneClaim(const std::string& outerEventId, const std::string& innerEventId,
                                       int64_t milestoneScore, const Reward& reward);

    // The arena

    static void ArenaFreeAttemptsExhausted(int64_t playerRank);
    static void ArenaAttemptsPurchased(int64_t playerRank, int64_t cost, int purchasedToday, int64_t balanceBefore);

    // Matchmaking

    /// What the client requested from the server, and the server's answer.
    struct MatchRequest {
        /// Id of this search for a match. All events about the search contain it.
        std::string interactionId;
        std::string gameMode, region;
        /// False if the match runs on this device.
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

    // Performance

    /// Reports what the performance monitor has measured since the last report, and resets it.
    static void ReportPerformance();

private:
    friend class AnalyticsEvent;
    static IAnalyticsFacts* Facts();
    static bool HasDivAduzPass();
};

}  // namespace Stratolance
