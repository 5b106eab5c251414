/*
 * Handles purchases, item upgrades, boosters, the free trial and the daily free item. Requests
 * follow one pattern: look up the configuration, refuse what isn't allowed, take the payment or
 * the used item, then change the account. A Refusal is thrown for a request that can't be met. The
 * Keep functions at the end bring stored times and the free item up to date with the player's
 * clock and the server's content, and the claim handler relies on the state that KeepFreeItem
 * leaves.
 */
#include <cmath>

#include "data/economy/EnergyData.h"
#include "data/economy/PurchasableData.h"
#include "data/game/DivAduzData.h"
#include "data/items/ConsumablesData.h"
#include "data/items/EnhancementData.h"
#include "data/items/MetaItemsData.h"
#include "data/match/CountermeasureData.h"
#include "data/match/MissileData.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/economy/activate_item.pb.h"
#include "protocol/economy/direct_purchase.pb.h"
#include "protocol/economy/free_item.pb.h"
#include "protocol/economy/get_consumables.pb.h"
#include "protocol/economy/upgrade_item.pb.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/Routes.h"

namespace Stratolance::Local {
namespace {

protos::GetConsumablesResponse GetConsumables(Request& request, const protos::Response&) {
    protos::GetConsumablesResponse reply;
    *reply.mutable_consumables() = request.Player().player.consumables();
    return reply;
}

// Throws instead of returning null, so callers can use the price at once, and an unknown product
// is refused before anything is paid. The result refers to the loaded configuration and must not
// be changed.
const Product& ProductOf(const Request& request, const std::string& id) {
    if (auto product = request.content.configs.Purchasables().GetProductById(id)) return *product;
    throw Refusal(Codes::InvalidProduct, "There is no product " + id);
}

/// Sells a product. Products name items without a tier; the player gets those of their own tier.
protos::Response DirectPurchase(Request& request, const protos::DirectPurchaseArgs& args) {
    Account& player = request.Player();
    const Product& product = ProductOf(request, args.product_id());
    // This is a copy, because the item id in it may be replaced below and the shared configuration
    // has to stay as it is.
    Reward reward = product.reward;
    // Products with no consumable, or with several, skip both the choice of tier and the limit.
    if (reward.consumables.size() == 1) {
        const ConsumablesData& items = request.content.configs.Consumables();
        // A reference into the copied reward, so that replacing the id also changes what is
        // granted at the end.
        std::string& id = reward.consumables[0].itemId;
        if (!items.GetById(id)) id = player.ItemOfOwnTier(id);
        const ConsumableConfig* item = items.GetById(id);
        // Limits are listed by the name of the consumable's type, not by item id. A null pointer
        // means that there is no limit, either because the item is unknown or because its type
        // isn't listed.
        const int* limit = item ? request.content.configs.Purchasables().Limits().consumables.Find(
                                      Engine::EnumName(item->ConsumableType()))
                                : nullptr;
        // Compares what the player owns before the purchase. With a limit of 10, a player with 9
        // can still buy and one with 10 is refused.
        if (limit && player.AmountOf(id) >= *limit) throw Refusal(Codes::BadRequest, "The player has enough " + id);
    }
    // Payment comes first, so that an exception from it leaves the reward ungranted.
    player.Pay(product.price);
    player.Grant(RewardsOf(reward));
    return {};
}

protos::Response BuyEnergyRefill(Request& request, const protos::Response&) {
    const std::string& product = request.content.configs.Energy().RefillPurchaseId();
    // The product only supplies the price here. The energy itself comes from RefillEnergy, not
    // from the product's reward.
    request.Player().Pay(ProductOf(request, product).price);
    request.Player().RefillEnergy();
    return {};
}

/// Returns what a missile, countermeasure or enhancement can be upgraded to.
UpgradeInfo UpgradeOf(const RemoteConfigCollection& configs, const std::string& itemId) {
    // An unknown item gets the type None, matches none of the branches and yields an empty
    // UpgradeInfo. UpgradeItem recognises that by the empty successorId.
    const ConsumableConfig* item = configs.Consumables().GetById(itemId);
    const ConsumableType type = item ? item->ConsumableType() : ConsumableType::None;
    // Generic because the three sections hold different configuration types, which have only to
    // offer Find and an upgradeInfo.
    auto find = [&](const auto& section) {
        auto config = section.Find(itemId);
        return config ? config->upgradeInfo : UpgradeInfo();
    };
    if (type == ConsumableType::Missile) return find(configs.Missile().RemoteConfig().missiles);
    if (type == ConsumableType::Countermeasure) return find(configs.PlayerCountermeasure().Countermeasures());
    if (type == ConsumableType::Enhancement) return find(configs.Enhancements().Enhancements());
    return {};
}

protos::Response UpgradeItem(Request& request, const protos::UpgradeItemArgs& args) {
    Account& player = request.Player();
    const UpgradeInfo upgrade = UpgradeOf(request.content.configs, args.item_id());
    // The amount must be positive, because a negative one would make the total price below
    // negative as well.
    if (upgrade.successorId.empty() || args.amount() <= 0) {
        throw Refusal(Codes::BadRequest, "The item " + args.item_id() + " can't be improved");
    }
    const bool hard = args.currency_to_be_used() == CurrencyType::Hard;
    const float unitPrice = hard ? upgrade.cost.hard : upgrade.cost.soft;
    // An upgrade that costs nothing in both currencies is free. If it costs 50 soft and 0 hard,
    // paying with hard currency is refused, since it would otherwise be free.
    if (unitPrice <= 0 && std::max(upgrade.cost.hard, upgrade.cost.soft) > 0) {
        throw Refusal(Codes::BadRequest, "The item " + args.item_id() + " has no price in this currency");
    }
    player.UseItems(args.item_id(), args.amount());
    // Rounds the total up once, not the price of each item: 3 items at 0.5 cost 2, not 3. The
    // small deduction absorbs float errors. A price of 0.1 is stored as slightly more, so 10 items
    // come to about 1.00000001, which would otherwise be rounded up to 2.
    player.Debit(hard ? CurrencyType::Hard : CurrencyType::Soft,
                 int64_t(std::ceil(double(args.amount()) * double(unitPrice) - 0.00001)));
    player.AddItems(upgrade.successorId, args.amount());
    return {};
}

void SkipDeliveryTime(Account& player, const char* type, const protos::ActivateItemArgs& args, int seconds) {
    const std::string& itemId =
        Protocol::ValueOf(args.metadata(), std::string_view(MetaItemConfig::DeliveryItemMetadata));
    protos::PendingDelivery* delivery = player.FindDelivery(itemId);
    if (!delivery || delivery->item_type() != type) return;
    // A delivery ends at its start plus its duration, so an earlier start shortens the wait. With
    // a start at 1000 and a duration of 3600, skipping 600 seconds moves the start to 400 and the
    // end from 4600 to 4000.
    delivery->set_created_at_unix(delivery->created_at_unix() - seconds);
}

protos::Response ActivateItem(Request& request, const protos::ActivateItemArgs& args) {
    Account& player = request.Player();
    const MetaItemConfig* item = request.content.configs.MetaItems().GetById(args.item_id());
    if (!item) throw Refusal(Codes::BadRequest, "There is no such item to use: " + args.item_id());
    // The item is taken before its effect, so an exception here means that nothing is activated.
    player.UseItems(item->id, 1);
    const int64_t duration = int64_t(item->GetDurationInSeconds().TotalSeconds());
    if (item->type == MetaItemConfig::UnlimitedEnergyType) {
        protos::Energy& energy = *player.player.mutable_player_energy();
        // Adds to the time that is left, or starts from now if the last boost is over. At 1000, a
        // boost of 600 seconds ends at 2200 if the current one lasts until 1600, but at 1600 if it
        // ended at 400.
        energy.set_unlimited_energy_until_unix(std::max(energy.unlimited_energy_until_unix(), UnixNow()) + duration);
    } else if (item->type == MetaItemConfig::RewardsMultiplierType) {
        protos::RewardsMultiplier& multiplier = *player.player.mutable_rewards_multiplier();
        multiplier.set_active_until_unix(std::max(multiplier.active_until_unix(), UnixNow()) + duration);
        // Only the time adds up. The new multiplier replaces the former one, also for the time
        // that was left.
        multiplier.set_multiplier(item->GetMultiplier());
    } else if (item->type == MetaItemConfig::SkipLootboxTimeType) {
        SkipDeliveryTime(player, DeliveryType::Lootbox, args, item->GetSecondsToSkip());
    } else if (item->type == MetaItemConfig::SkipUpgradeTimeType) {
        SkipDeliveryTime(player, DeliveryType::AircraftUpgrade, args, item->GetSecondsToSkip());
    } else if (item->type == MetaItemConfig::DivAduzPassType) {
        player.AddPassTime(duration);
    } else if (item->type == MetaItemConfig::EnergyRefillType) {
        player.RefillEnergy();
    }
    return {};
}

protos::Response ActivateFreeTrial(Request& request, const protos::Response&) {
    Account& player = request.Player();
    const DivAduzFreeTrialConfig& trial = request.content.configs.DivAduz().FreeTrial();
    // Any end time other than 0 rules out the trial, even one in the past, so a player whose pass
    // has run out can't get it.
    if (!trial.enabled || player.player.div_aduz_pass_until() != 0) {
        throw Refusal(Codes::BadRequest, "The player can't have a free trial");
    }
    player.AddPassTime(trial.duration);
    return {};
}

protos::FreeItem GetFreeItem(Request& request, const protos::Response&) {
    return request.Player().player.free_item();
}

protos::Response ClaimFreeItem(Request& request, const protos::Response&) {
    Account& player = request.Player();
    protos::FreeItem& item = *player.player.mutable_free_item();
    // KeepFreeItem leaves an item without a type, marked as claimed, when there are no offers.
    // Both conditions refuse it.
    if (item.claimed() || item.type().empty()) throw Refusal(Codes::BadRequest, "There is no free item to take");
    item.set_claimed(true);
    // The type is either the name of a currency or the id of an item, and the two are credited in
    // different ways.
    if (item.type() == CurrencyType::Soft || item.type() == CurrencyType::Hard) {
        player.Credit(item.type(), item.amount());
    } else {
        player.AddItems(item.type(), item.amount());
    }
    return {};
}

}  // namespace

void KeepMembershipAndBoosts(const ServerContent&, Account& player, const PlayersClock& clock) {
    player.player.set_div_aduz_pass_until(clock.LaterEnd(player.player.div_aduz_pass_until()));
    protos::Energy& energy = *player.player.mutable_player_energy();
    energy.set_unlimited_energy_until_unix(clock.LaterEnd(energy.unlimited_energy_until_unix()));
    // Asking for the mutable multiplier would create an empty one for a player who has none.
    if (!player.player.has_rewards_multiplier()) return;
    protos::RewardsMultiplier& multiplier = *player.player.mutable_rewards_multiplier();
    multiplier.set_active_until_unix(clock.LaterEnd(multiplier.active_until_unix()));
}

void KeepEnergy(const ServerContent&, Account& player, const PlayersClock& clock) {
    protos::Energy& energy = *player.player.mutable_player_energy();
    // Corrected before Recharge, so that Recharge finds no start time that is still ahead of the
    // clock.
    energy.set_free_recharge_started_at_unix(clock.NotAhead(energy.free_recharge_started_at_unix()));
    player.Recharge();
}

/// Chooses a new free item every day. Each week begins with a different one, so that somebody who plays only on Mondays
/// doesn't always get the same.
void KeepFreeItem(const ServerContent& content, Account& player, const PlayersClock&) {
    protos::FreeItem& item = *player.player.mutable_free_item();
    if (content.freeItems.empty()) {
        // While a game has an item of an earlier day, or none, it asks for a new one all the time.
        item.Clear();
        item.set_claimed(true);
        return item.set_refreshed_at(Today() * Day);
    }
    // An empty type means that nothing has been chosen, so offers that the operator adds during
    // the day take effect without waiting for tomorrow.
    if (!item.type().empty() && item.refreshed_at() / Day == Today()) return;
    // The number of the week is added to that of the day. With seven offers, day 700 gives 800 % 7
    // = 2 and day 707, a week later, gives 808 % 7 = 3. Without the addition both would give 0.
    const FreeItemOffer& offer = content.freeItems[size_t(Today() + Today() / 7) % content.freeItems.size()];
    item.set_type(player.ItemOfOwnTier(offer.type));
    item.set_amount(offer.amount);
    item.set_claimed(false);
    item.set_refreshed_at(UnixNow());
}

void AddItemRoutes(Routes& routes) {
    routes.Add("consumableHandler.getConsumables", GetConsumables);
    routes.Add("purchaseHandler.directPurchase", DirectPurchase);
    routes.Add("energyHandler.buyRefill", BuyEnergyRefill);
    routes.Add("itemLevelsHandler.upgradeItem", UpgradeItem);
    routes.Add("metaItemHandler.activateItem", ActivateItem);
    routes.Add("divAduzHandler.activateFreeTrial", ActivateFreeTrial);
    routes.Add("freeItemHandler.get", GetFreeItem);
    routes.Add("freeItemHandler.claim", ClaimFreeItem);
}

}  // namespace Stratolance::Local
