/*
 * Lets players list, unlock, buy and open lootboxes. An owned box is opened either by starting a
 * delivery and claiming it when its time is over, or at once for hard currency; both ways end in
 * OpenOwned, which draws the rewards and removes the box with its delivery. A purchased box is
 * opened immediately and never joins the player's list. KeepDeliveries drops deliveries that have
 * lost their box and refreshes the times of the rest, which include aircraft upgrades.
 */
#include "standins/metagame/Lootboxes.h"

#include "data/economy/PurchasableData.h"
#include "data/game/DivAduzData.h"
#include "data/items/LootboxData.h"
#include "data/items/LootboxUtils.h"
#include "engine/base/Text.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/economy/claim_lootbox_rewards.pb.h"
#include "protocol/economy/get_lootboxes.pb.h"
#include "protocol/economy/purchase_lootbox.pb.h"
#include "protocol/economy/purchase_lootbox_instant_open.pb.h"
#include "protocol/economy/start_lootbox_delivery.pb.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/Routes.h"

namespace Stratolance::Local {
namespace {

protos::GetLootboxesResponse GetLootboxes(Request& request, const protos::Response&) {
    protos::GetLootboxesResponse reply;
    *reply.mutable_lootboxes() = request.Player().player.lootboxes();
    return reply;
}

// Also serves as the check that the player owns the box, so it has to run before anything is paid
// or started. Returns a copy, which stays valid after the box is erased.
std::string QualityOf(const Account& player, const std::string& lootboxId) {
    for (auto& box : player.player.lootboxes()) {
        if (box.lootbox_id() == lootboxId) return box.quality();
    }
    throw Refusal(Codes::BadRequest, "The player has no lootbox " + lootboxId);
}

protos::Rewards OpenOwned(Request& request, const std::string& lootboxId) {
    Account& player = request.Player();
    const std::string quality = QualityOf(player, lootboxId);
    // The rewards are drawn while the box still exists, so an exception here leaves both the box
    // and its delivery in place.
    protos::Rewards rewards = OpenLootbox(request.content, player, quality);
    // OpenInstantly also gets here with boxes whose delivery was never started.
    player.EndDelivery(lootboxId);
    EraseIf(*player.player.mutable_lootboxes(), [&](auto& box) { return box.lootbox_id() == lootboxId; });
    return rewards;
}

/// Returns the seconds until the player can open a lootbox that they begin to unlock now.
int64_t SecondsToOpen(const Request& request, const Account& player, const std::string& quality) {
    const RemoteConfigCollection& configs = request.content.configs;
    const float discount = player.HasDivAduzPass()
                               ? configs.DivAduz().GetByTier(player.Tier()).modifiers.lootboxOpeningDurationDiscount
                               : 0;
    return LootboxUtils::SecondsToOpen(configs.Lootbox().GetQualityConfig(quality).deliveryDurationSeconds, discount);
}

protos::StartLootboxDeliveryResponse StartDelivery(Request& request, const protos::StartLootboxDeliveryArgs& args) {
    Account& player = request.Player();
    const LootboxData& config = request.content.configs.Lootbox();
    const std::string quality = QualityOf(player, args.lootbox_id());
    const auto& deliveries = player.player.pending_deliveries();
    const auto running =
        std::ranges::count_if(deliveries, [](auto& delivery) { return delivery.item_type() == DeliveryType::Lootbox; });
    // At least one delivery is possible even if the configured limit is 0 or less. Only lootboxes
    // count, so a running aircraft upgrade doesn't block them.
    if (running >= std::max(config.SimultaneousDeliveryLimit(), 1)) {
        throw Refusal(Codes::BadRequest, "Another lootbox is being opened");
    }
    // A reference to the player's own delivery, so the number of videos set below is stored with
    // it and not just sent in the reply.
    auto& delivery =
        player.StartDelivery(args.lootbox_id(), DeliveryType::Lootbox, SecondsToOpen(request, player, quality));
    // A box allows at most 3 videos, and no more than the player has left: 5 left give 3, and 1
    // left gives 1.
    delivery.set_amount_of_ads_skip(std::min(3, VideosLeftForLootboxes(request, player)));

    protos::StartLootboxDeliveryResponse reply;
    reply.set_ready_at(delivery.created_at_unix() + delivery.deliver_time());
    reply.set_amount_of_ads_skip(delivery.amount_of_ads_skip());
    return reply;
}

protos::ClaimLootboxRewardsResponse ClaimRewards(Request& request, const protos::ClaimLootboxRewardsArgs& args) {
    const protos::PendingDelivery* delivery = request.Player().FindDelivery(args.lootbox_id());
    // FindDelivery knows aircraft upgrades too. The id of a finished upgrade passes this check,
    // but QualityOf then refuses it because no lootbox has that id.
    if (!delivery || !Account::IsReady(*delivery)) throw Refusal(Codes::BadRequest, "The lootbox is not ready");
    protos::ClaimLootboxRewardsResponse reply;
    *reply.mutable_rewards() = OpenOwned(request, args.lootbox_id());
    return reply;
}

protos::PurchaseLootboxResponse PurchaseLootbox(Request& request, const protos::PurchaseLootboxArgs& args) {
    const std::string productId = LootboxUtils::ProductIdFromQualityId(args.quality_id());
    const Product* product = request.content.configs.Purchasables().GetProductById(productId);
    if (!product) throw Refusal(Codes::InvalidProduct, "There is no product " + productId);
    // Only the price of the product is used. The rewards are drawn by quality, just as for a box
    // that the player owns.
    request.Player().Pay(product->price);
    CountForArmsRace(request, request.Player(), "open_loot_box_" + Engine::ToLower(args.quality_id()), 1);
    protos::PurchaseLootboxResponse reply;
    *reply.mutable_rewards() = OpenLootbox(request.content, request.Player(), args.quality_id());
    return reply;
}

protos::PurchaseLootboxInstantOpenResponse OpenInstantly(Request& request,
                                                         const protos::PurchaseLootboxInstantOpenArgs& args) {
    Account& player = request.Player();
    const std::string quality = QualityOf(player, args.lootbox_id());
    const protos::PendingDelivery* delivery = player.FindDelivery(args.lootbox_id());
    // A running delivery is priced by the time it still needs, a box that hasn't been started by
    // the whole duration configured for its quality.
    const int64_t seconds = delivery
                                ? Account::SecondsLeft(*delivery)
                                : request.content.configs.Lootbox().GetQualityConfig(quality).deliveryDurationSeconds;
    const int64_t price = player.SkipPrice(seconds);
    player.Debit(CurrencyType::Hard, price);
    // Counts whole hours, because the division is between integers: 7199 seconds count as 1 and
    // 3599 as 0.
    CountForArmsRace(request, player, "instant_open_loot_box", double(seconds / 3600));
    CountForArmsRace(request, player, "open_loot_box_" + Engine::ToLower(quality), 1);
    protos::PurchaseLootboxInstantOpenResponse reply;
    reply.mutable_paid()->set_value(price);
    *reply.mutable_rewards() = OpenOwned(request, args.lootbox_id());
    return reply;
}

/// Replaces lootboxes whose quality the server's operator has withdrawn, because nobody could open them.
void KeepLootboxes(const ServerContent& content, Account& player) {
    auto& boxes = *player.player.mutable_lootboxes();
    // Has to run before the loop below, which uses the result of OfferedQuality without checking
    // for null.
    SortOut(boxes, *player.record.mutable_attic()->mutable_lootboxes(),
            [&](const protos::Lootbox& box) { return !OfferedQuality(content, box.quality()); });
    for (auto& box : boxes) box.set_quality(OfferedQuality(content, box.quality())->Id());
    // A delivery without its box could never be claimed, yet it would still count towards the
    // limit in StartDelivery. Aircraft upgrades are left alone.
    EraseIf(*player.player.mutable_pending_deliveries(), [&](const protos::PendingDelivery& delivery) {
        return delivery.item_type() == DeliveryType::Lootbox &&
               std::ranges::none_of(boxes, [&](auto& box) { return box.lootbox_id() == delivery.item_id(); });
    });
}

}  // namespace

/// Updates all deliveries: lootboxes, and also aircraft upgrades.
void KeepDeliveries(const ServerContent& content, Account& player, const PlayersClock& clock) {
    // Comes first, so that the loop only sees deliveries that are kept.
    KeepLootboxes(content, player);
    for (auto& delivery : *player.player.mutable_pending_deliveries()) {
        // The start is corrected before the remaining time is computed from it. A start in the
        // future would otherwise make the player wait longer than the delivery takes.
        delivery.set_created_at_unix(clock.NotAhead(delivery.created_at_unix()));
        delivery.set_claimable(Account::SecondsLeft(delivery) == 0);
    }
}

void AddLootboxRoutes(Routes& routes) {
    routes.Add("lootboxHandler.getLootboxes", GetLootboxes);
    routes.Add("lootboxHandler.startLootboxDelivery", StartDelivery);
    routes.Add("lootboxHandler.claimLootboxRewards", ClaimRewards);
    routes.Add("purchaseHandler.purchaseLootbox", PurchaseLootbox);
    routes.Add("purchaseHandler.purchaseLootboxInstantOpen", OpenInstantly);
}

}  // namespace Stratolance::Local
