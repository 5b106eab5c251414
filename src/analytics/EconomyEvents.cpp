/*
 * Reports currency changes, purchases, lootboxes, activated items and quests in two forms.
 * Currency changes and quests fill catalog messages that go to LogCatalogEvent, while the others
 * are AnalyticsEvent name and value pairs that end with Send. Player data comes from Facts(),
 * which can be null: currency changes are then dropped, quests go out without a player id, and
 * HasDivAduzPass gives false. Helpers such as StartVariation, PartEvent and AddLootboxes hold what
 * several events share.
 */
#include "analytics/AnalyticsEvent.h"
#include "analytics/AnalyticsFacts.h"
#include "data/economy/Reward.h"
#include "data/items/MetaItemsData.h"
#include "data/progress/RankData.h"
#include "libs/clock/AppDateTime.h"
#include "protocol/Message.h"
#include "protocol/economy/rewards.pb.h"
#include "protocol/platform/analytics/currency_variation.pb.h"
#include "protocol/platform/analytics/mission_claimed.pb.h"
#include "protocol/platform/analytics/mission_received.pb.h"

namespace Stratolance {
namespace {

using CatalogVariation = catalog::currency::CurrencyVariation;

// Stores both numbers as given, without deriving one from the other. A change of -50 with a
// balance of 450 is reported as exactly those two values.
catalog::currency::CurrencyVariationDetails VariationDetails(int64_t variation, int64_t balance) {
    catalog::currency::CurrencyVariationDetails details;
    details.set_variation(variation);
    details.set_balance(balance);
    return details;
}

// Fills in everything except the amounts, which SendVariation or CurrencyChange adds afterwards.
// It takes a reference, so callers must check Facts() for null first.
CatalogVariation StartVariation(const IAnalyticsFacts& facts, std::string_view reason) {
    const IPlayerState& player = facts.Player();
    CatalogVariation event;
    event.set_player_id(facts.PlayerId());
    event.set_reason(std::string(reason));
    // Turns each value into text before storing it, so numbers, flags and strings can share one
    // map.
    auto add = [&](const char* key, const Engine::FormatValue& value) {
        Protocol::Set(*event.mutable_user_information(), std::string(key), value.ToString());
    };
    add("Tier", player.Tier());
    add("NumberOfMatches", facts.TotalBattles());
    add("ClanId", facts.ClanId());
    add("LeagueIndex", facts.LeagueIndex());
    add("PlayerId", facts.PlayerId());
    // A player may have no rank; the entry is then kept with an empty text instead of reading
    // through a null pointer.
    add("RankId", player.Rank() ? player.Rank()->id : "");
    add("XpPoints", player.XP());
    add("DivAduzActive", player.HasDivAduzPass());
    // The time is taken in UTC when the message is built, in milliseconds, unlike the seconds used
    // for CreatedAt in InboxClaimed.
    add("UTCTimestampMS", DateTimeExtensions::ToMillis(AppDateTime::UtcNow()));
    return event;
}

// Each consumable's key becomes a parameter name, so these ids share one set of names with fixed
// ones such as QualityId.
void AddConsumables(AnalyticsEvent& event, const protos::Rewards& rewards) {
    for (auto& consumable : rewards.consumables()) event(consumable.key(), consumable.value());
}

// The currency argument is a pointer to the message's mutable accessor, which picks the field to
// fill. With mutable_hard only the hard details are written, and with mutable_soft only the soft
// ones, so one function serves both currencies.
void SendVariation(const IAnalyticsFacts& facts, std::string_view reason,
                   catalog::currency::CurrencyVariationDetails* (CatalogVariation::*currency)(), int64_t variation,
                   int64_t balance) {
    CatalogVariation event = StartVariation(facts, reason);
    *(event.*currency)() = VariationDetails(variation, balance);
    AnalyticsManager::LogCatalogEvent(event);
}

/// Adds the number of lootboxes and the sum of their contents.
void AddLootboxes(AnalyticsEvent& event, const std::vector<std::pair<std::string, Reward>>& lootboxes) {
    // Merging first gives totals for the whole set, so the event doesn't show which box held what.
    // Only hard, soft and consumables are copied from the merged reward.
    Reward all;
    for (auto& [qualityId, reward] : lootboxes) all.MergeReward(reward);
    event("LootboxCount", int(lootboxes.size()))("Hard", all.currency.hard)("Soft", all.currency.soft);
    for (const RewardConsumable& consumable : all.consumables) event(consumable.itemId, consumable.amount);
}

// Leaves the level out because callers report it under different names: NextLevel when an upgrade
// is bought and NewLevel when it is claimed.
AnalyticsEvent PartEvent(const char* id, const AnalyticsManager::AircraftPart& part) {
    AnalyticsEvent event(id);
    event("AircraftId", part.aircraftId)("AircraftTier", part.aircraftTier)("UpgradedPartName", part.part);
    return event;
}

}  // namespace

// The null check comes first, so events built before facts exist report the pass as inactive.
bool AnalyticsManager::HasDivAduzPass() {
    return Facts() && Facts()->Player().HasDivAduzPass();
}

// Money

void AnalyticsManager::HardCurrencyChange(int64_t variation, std::string_view reason) {
    const IAnalyticsFacts* facts = Facts();
    // The balance is read from the facts during this call, so whether it includes the variation
    // depends on when the caller reports the change.
    if (facts) SendVariation(*facts, reason, &CatalogVariation::mutable_hard, variation, facts->HardCurrency());
}
void AnalyticsManager::SoftCurrencyChange(int64_t variation, std::string_view reason) {
    const IAnalyticsFacts* facts = Facts();
    if (facts) SendVariation(*facts, reason, &CatalogVariation::mutable_soft, variation, facts->SoftCurrency());
}
// Puts all changes into one message with a single reason, keyed by currency id. An empty map still
// sends a message, just without any variation.
void AnalyticsManager::CurrencyChange(const Engine::OrderedMap<std::string, int64_t>& variations,
                                      std::string_view reason) {
    const IAnalyticsFacts* facts = Facts();
    if (!facts) return;
    CatalogVariation event = StartVariation(*facts, reason);
    for (auto& [currencyId, variation] : variations) {
        // The balance is looked up for each currency separately, so every entry pairs its own
        // change with its own balance.
        Protocol::Set(*event.mutable_additional_currency_variation(), currencyId,
                      VariationDetails(variation, facts->GetCurrencyBalance(currencyId)));
    }
    LogCatalogEvent(event);
}

void AnalyticsManager::DivAduzTimeAdded(int64_t seconds, int64_t secondsLeft, bool firstMembership, bool extending) {
    AnalyticsEvent event("DivAduzTimeAdded");
    event("DivAduzTimeAddedInSeconds", seconds)("IsFirstMembership", firstMembership);
    event("IsExtendingMembership", extending)("DivAduzTimeLeftInSeconds", secondsLeft).Send();
}

void AnalyticsManager::DivAduzFreeTrialActivation(int64_t seconds) {
    AnalyticsEvent("DivAduzFreeTrialActivation")("DurationInSeconds", seconds).Send();
}

// Purchases

void AnalyticsManager::PurchasedAircraft(const std::string& aircraftId, int aircraftTier,
                                         const AnalyticsPayment& payment, bool jetRush) {
    // The payment is passed without a name, since an AnalyticsPayment has its own way of being
    // added to an event.
    AnalyticsEvent event("PurchasedAircraft");
    event("AircraftId", aircraftId)("AircraftTier", aircraftTier)(payment)("JetRushActive", jetRush).Send();
}

void AnalyticsManager::PurchasedAircraftUpgrade(const AircraftPart& part, const AnalyticsPayment& payment,
                                                int64_t secondsToDeliver, bool jetRush) {
    AnalyticsEvent event = PartEvent("PurchasedAircraftUpgrade", part);
    event(payment)("NextLevel", part.level)("TimeToDeliverInSeconds", secondsToDeliver);
    event("JetRushActive", jetRush)("DivAduzActive", HasDivAduzPass()).Send();
}

// Reports the time still left when the wait was skipped. ClaimedAircraftUpgrade instead reports
// the time since the start, so the two durations can't be compared directly.
void AnalyticsManager::SkippedAndClaimedAircraftUpgrade(const AircraftPart& part, int64_t secondsLeft,
                                                        const AnalyticsPayment& payment, bool jetRush) {
    AnalyticsEvent event = PartEvent("SkippedAndClaimedAircraftUpgrade", part);
    event("NewLevel", part.level)("TimeLeftToDeliverInSeconds", secondsLeft)(payment);
    event("JetRushActive", jetRush)("DivAduzActive", HasDivAduzPass()).Send();
}

void AnalyticsManager::ClaimedAircraftUpgrade(const AircraftPart& part, int64_t secondsSinceStart, bool jetRush) {
    AnalyticsEvent event = PartEvent("ClaimedAircraftUpgrade", part);
    event("NewLevel", part.level)("TimeSinceUpgradeStartedInSeconds", secondsSinceStart);
    event("JetRushActive", jetRush)("DivAduzActive", HasDivAduzPass()).Send();
}

void AnalyticsManager::PurchasedStarTierUpgrade(const std::string& aircraftId, int starFragments,
                                                const AnalyticsPayment& payment, const std::string& genericShardId,
                                                int64_t genericShardBalanceBefore) {
    AnalyticsEvent event("PurchasedStarTierUpgrade");
    event("AircraftId", aircraftId)("NewStarFragments", starFragments)(payment);
    // An empty id means that no generic shard is reported. Both parameters are then absent, so the
    // balance never appears without the shard it belongs to.
    if (!genericShardId.empty()) {
        event("GenericShard", genericShardId)("GenericShardBeforePurchase", genericShardBalanceBefore);
    }
    event.Send();
}

void AnalyticsManager::PurchasedEnergyRefill(int energyBefore) {
    // The event id is shorter than the method name; searching for the method's name won't find the
    // reported event.
    AnalyticsEvent("EnergyRefill")("EnergyBeforeRefill", energyBefore)("DivAduzActive", HasDivAduzPass()).Send();
}

void AnalyticsManager::ConsumablePackPurchased(std::string_view type, int playerTier, const std::string& consumableId,
                                               int amount, const AnalyticsPayment& payment, int amountBefore) {
    // The type becomes the start of the event id, so "Ammo" gives "AmmoPackPurchased". A new type
    // therefore creates a new event id, not a new parameter value. The view is copied into a
    // std::string so that the suffix can be appended.
    AnalyticsEvent event(std::string(type) + "PackPurchased");
    event("PlayerAircraftMaxTier", playerTier)("ConsumableId", consumableId)("Amount", amount)(payment);
    event("AmountInInventoryBeforePurchase", amountBefore).Send();
}

void AnalyticsManager::PurchasedItemUpgrade(const std::string& archetype, int successorTier, int amount,
                                            int64_t hardSpent, int64_t softSpent) {
    // Spending is given as two separate amounts here instead of an AnalyticsPayment, and both are
    // sent even when one is zero.
    AnalyticsEvent event("PurchasedItemUpgrade");
    event("ItemId", archetype)("ItemTier", successorTier)("AmountOfItems", amount);
    event("HCSpend", hardSpent)("SCSpend", softSpent).Send();
}

void AnalyticsManager::PurchasedDecal(const std::string& decalId, const AnalyticsPayment& payment) {
    AnalyticsEvent("PurchasedDecal")("DecalId", decalId)(payment)("DivAduzActive", HasDivAduzPass()).Send();
}

void AnalyticsManager::DecalEquipped(const std::string& decalId, int64_t configuredSeconds, int64_t seconds) {
    AnalyticsEvent event("DecalEquipped");
    // The configured and the actual duration are both sent, so a difference between them stays
    // visible in the event.
    event("DecalId", decalId)("DecalOriginalDurationInSeconds", configuredSeconds);
    event("DecalActualDurationInSeconds", seconds)("DivAduzActive", HasDivAduzPass()).Send();
}

void AnalyticsManager::PurchasedPaintJob(const std::string& paintJobId, const std::string& aircraftId,
                                         const AnalyticsPayment& payment) {
    AnalyticsEvent event("PurchasedPaintJob");
    event("PaintJobId", paintJobId)("AircraftId", aircraftId)(payment)("DivAduzActive", HasDivAduzPass()).Send();
}

void AnalyticsManager::FreeItemClaimed(const std::string& itemType, int amount) {
    AnalyticsEvent("FreeItemClaimed")("ItemType", itemType)("Amount", amount).Send();
}

void AnalyticsManager::InboxClaimed(const std::string& inboxId, const std::string& messageType,
                                    Engine::DateTime createdAt, const Reward& reward) {
    AnalyticsEvent event("InboxClaimed");
    event("InboxId", inboxId)("InboxType", messageType)("CreatedAt", createdAt.ToUnixSeconds());
    // Only the currency part of the reward is reported; its other contents don't appear in the
    // event.
    event("RewardSoft", reward.currency.soft)("RewardHard", reward.currency.hard).Send();
}

void AnalyticsManager::MetaItemActivated(const MetaItemConfig& item, const std::string& source,
                                         const Dravo::AnalyticsParameters& outcome) {
    const std::string& type = item.type;
    // Kept in a local variable because the iterator from find must be compared with the end of the
    // same object.
    const KnownNames types = MetaItemConfig::Types();
    const bool isKnown = std::ranges::find(types, type) != types.end();
    // The pass is tested first because its event id doesn't follow the pattern of type plus
    // "Used". Any other known type does follow it, and an unknown type falls back to the general
    // id, so it is still reported.
    AnalyticsEvent event(type == MetaItemConfig::DivAduzPassType ? "DivAduzTimeUsed"
                         : isKnown                               ? type + "Used"
                                                                 : "MetaItemActivated");
    event("MetaItemId", item.id)("MetaItemType", item.type)("Source", source);
    const double seconds = item.GetDurationInSeconds().TotalSeconds();
    // Adds the parameters that suit the type. A type without a branch here gets only the common
    // ones and the outcome.
    if (type == MetaItemConfig::RewardsMultiplierType) {
        event("RewardMultiplier", ExactText(item.GetMultiplier()))("TimeAdded", ExactText(seconds));
    } else if (type == MetaItemConfig::UnlimitedEnergyType) {
        event("TimeAdded", ExactText(seconds));
    } else if (type == MetaItemConfig::DivAduzPassType) {
        // The conversion to a whole number cuts off the fraction, so 90.7 seconds is reported as
        // 90. The branches above send the duration as text through ExactText instead.
        event("PassDurationInSeconds", int64_t(seconds));
    } else if (type == MetaItemConfig::SkipUpgradeTimeType || type == MetaItemConfig::SkipLootboxTimeType) {
        event("SkippedTimeInSeconds", item.GetSecondsToSkip());
    }
    // The outcome comes from the caller and is added after the fixed parameters, under whatever
    // names it carries.
    for (auto& [name, value] : outcome) event(name, value);
    event.Send();
}

// Lootboxes

void AnalyticsManager::ReceivedLootbox(const std::string& qualityId) {
    AnalyticsEvent("ReceivedLootbox")("QualityId", qualityId)("DivAduzActive", HasDivAduzPass()).Send();
}

void AnalyticsManager::LootboxPackPurchased(int playerTier, const std::string& qualityId,
                                            const AnalyticsPayment& payment, const protos::Rewards& rewards) {
    AnalyticsEvent event("LootboxPackPurchased");
    event("PlayerAircraftMaxTier", playerTier)("QualityId", qualityId)(payment);
    // Only the consumables are taken from the rewards. Hard and soft amounts are not reported
    // here, unlike in ClaimLootboxRewards.
    AddConsumables(event, rewards);
    event.Send();
}

void AnalyticsManager::StartedLootboxDelivery(const std::string& qualityId, int64_t configuredSeconds,
                                              int64_t seconds) {
    AnalyticsEvent event("StartLootboxDelivery");
    event("QualityId", qualityId)("OriginalDeliveryTimeSeconds", configuredSeconds);
    event("TotalDeliveryTimeSeconds", seconds)("DivAduzActive", HasDivAduzPass()).Send();
}

void AnalyticsManager::LootboxInstantOpenPurchased(int playerTier, const std::string& qualityId,
                                                   const AnalyticsPayment& payment, Engine::TimeSpan timeRemaining,
                                                   const protos::Rewards& rewards) {
    AnalyticsEvent event("LootboxInstantOpenPurchase");
    event("PlayerAircraftMaxTier", playerTier)("QualityId", qualityId)(payment);
    // Whole seconds only: 59.9 seconds left is reported as 59, and anything under one second as 0.
    event("DeliveryTimeRemainingSeconds", int64_t(timeRemaining.TotalSeconds()))("DivAduzActive", HasDivAduzPass());
    AddConsumables(event, rewards);
    event.Send();
}

void AnalyticsManager::ClaimLootboxRewards(const std::string& qualityId, const protos::Rewards& rewards) {
    AnalyticsEvent event("ClaimLootboxRewards");
    // Currency amounts are added by hand because AddConsumables doesn't cover them.
    event("QualityId", qualityId)("Hard", rewards.hard())("Soft", rewards.soft())("DivAduzActive", HasDivAduzPass());
    AddConsumables(event, rewards);
    event.Send();
}

void AnalyticsManager::OpenLootboxFromOffer(const std::vector<std::pair<std::string, Reward>>& lootboxes) {
    // Without boxes there is nothing to report, so no event is sent rather than one with a count
    // of zero.
    if (lootboxes.empty()) return;
    // Counts the boxes of each quality and joins the counts into one text. Boxes A, B and A give A
    // with 2 and B with 1, written as "A:2|B:1" if the map yields A first.
    Engine::OrderedMap<std::string, int> qualities;
    for (auto& [qualityId, reward] : lootboxes) ++qualities[qualityId];
    std::string counts;
    for (auto& [qualityId, count] : qualities) {
        // The separator is skipped while the text is still empty, so there is none at the start or
        // the end.
        counts += (counts.empty() ? "" : "|") + qualityId + ":" + std::to_string(count);
    }
    AnalyticsEvent event("OpenLootboxFromOffer");
    event("Qualities", counts);
    AddLootboxes(event, lootboxes);
    event.Send();
}

void AnalyticsManager::OpenLootboxFromClanWars(const std::vector<std::pair<std::string, Reward>>& lootboxes) {
    // Must come before front() below, which is undefined on an empty vector.
    if (lootboxes.empty()) return;
    AnalyticsEvent event("OpenLootboxFromSquadronWars");
    // Only the first box's quality is reported, while the count and contents added next cover all
    // boxes. With mixed qualities the others can't be seen from this event.
    event("QualityId", lootboxes.front().first);
    AddLootboxes(event, lootboxes);
    event.Send();
}

// Quests

void AnalyticsManager::QuestReceived(const std::string& templateId, const std::string& difficulty, int targetScore) {
    catalog::missions::MissionReceived event;
    // Without facts the player id stays at its default and the message is still sent. Currency
    // changes behave differently and are dropped.
    if (Facts()) event.set_player_id(Facts()->PlayerId());
    event.set_mission_id(templateId);
    event.set_difficulty(difficulty);
    event.set_score_needed(targetScore);
    LogCatalogEvent(event);
}
void AnalyticsManager::QuestClaimed(const std::string& templateId, const Reward& reward) {
    catalog::missions::MissionClaimed event;
    if (Facts()) event.set_player_id(Facts()->PlayerId());
    event.set_mission_id(templateId);
    // Writes one map entry for each reward id with its amount. A reward that yields no entries
    // still sends the message, with an empty map.
    for (auto& [id, amount] : reward.ToRewardsDictionary()) Protocol::Set(*event.mutable_rewards(), id, amount);
    LogCatalogEvent(event);
}

}  // namespace Stratolance
