/*
 * Lists the store's products, checks whether a player may buy one, and hands over what was paid
 * for. A payment enters through AddPurchase as a row in the purchase table, with a copy of the
 * product in the sold table. PaidOrders reads both back for the listing routes and for ClaimOrder,
 * which marks the order as claimed and lets Deliver change the account. Subscriptions skip the
 * claim and take effect when their payment is added. Deliver also raises the counters in the
 * player's record by which IntentToBuy and DescribeStore limit supply.
 */
#include <cstdint>

#include "data/economy/PurchasableData.h"
#include "data/economy/Reward.h"
#include "engine/base/Uuid.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/economy/restore_purchases_finished.pb.h"
#include "protocol/economy/store_delivery_response.pb.h"
#include "protocol/platform/store/claim_order_args.pb.h"
#include "protocol/platform/store/claim_product_order_response.pb.h"
#include "protocol/platform/store/get_pending_orders_response.pb.h"
#include "protocol/platform/store/get_store_content_response.pb.h"
#include "protocol/platform/store/purchase_intention.pb.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/Lootboxes.h"
#include "standins/metagame/Routes.h"

#include <google/protobuf/empty.pb.h>

namespace Stratolance::Local {
namespace {

using google::protobuf::Empty;

// Returns the first match in catalogue order, or null. The pointer leads into the request's
// content, so copy the product before changing it for a player.
const protos::v1::Product* FindStoreProduct(const Request& request, auto condition) {
    for (auto& product : request.content.store.products()) {
        if (condition(product)) return &product;
    }
    return nullptr;
}
// Unlike FindStoreProduct, this never gives null: an unknown id ends the request with a Refusal.
const protos::v1::Product& StoreProductOf(const Request& request, const std::string& id) {
    if (auto product = FindStoreProduct(request, [&](auto& one) { return one.id() == id; })) return *product;
    throw Refusal(Codes::InvalidProduct, "There is no product " + id);
}

/// Daily offers are sold until midnight, and can be bought again on the next day.
bool IsDaily(const protos::v1::Product& product) {
    return product.type() == "daily";
}

// The start is inclusive and the end exclusive: a product that ends at second 1000 is on sale at
// 999 but not at 1000. Without an end time it stays on sale.
bool IsOnSale(const protos::v1::Product& product) {
    const bool hasBegun = product.availability_start_time().seconds() <= UnixNow();
    return hasBegun && (!product.has_availability_end_time() || product.availability_end_time().seconds() > UnixNow());
}

// Keeps the earlier of the offer's own end and the next midnight. INT64_MAX stands for an offer
// without an end, so that midnight wins the comparison.
void EndWithTheDay(protos::v1::Product& offer) {
    const int64_t end = offer.has_availability_end_time() ? offer.availability_end_time().seconds() : INT64_MAX;
    offer.mutable_availability_end_time()->set_seconds(std::min(end, NextMidnight()));
}

// Daily products are counted under id and day, so their limit starts afresh each day without a
// reset. On day 20000, "offer" is counted under "offer/20000" if it is daily, otherwise under
// "offer".
std::string BoughtKey(const protos::v1::Product& product) {
    return std::string(product.id()) + (IsDaily(product) ? "/" + std::to_string(Today()) : "");
}

// Counts delivered orders only, since Deliver is what raises the counter. Whoever checks a limit
// before a payment must add the unclaimed orders, as IntentToBuy does.
int CountBought(const Account& player, const protos::v1::Product& product) {
    return Protocol::ValueOf(player.record.bought(), BoughtKey(product));
}

// Removes the product's counters of other days before it raises the current one, so a daily
// product keeps a single entry in the record: on day 20001, "offer/20000" goes and "offer/20001"
// begins.
void CountPurchase(Account& player, const protos::v1::Product& product) {
    auto& bought = *player.record.mutable_bought();
    const std::string key = BoughtKey(product), otherDays = std::string(product.id()) + "/";
    // The slash at the end of the prefix protects other products: "offer/" doesn't match the keys
    // of "offer2".
    EraseIf(bought, [&](auto& one) { return std::string(one.key()).starts_with(otherDays) && one.key() != key; });
    Protocol::Set(bought, key, Protocol::ValueOf(bought, key) + 1);
}

/// True if the player owns the product's aircraft, or if its reward calendar is still running.
bool HasAlready(const Account& player, const protos::v1::Product& product) {
    // One matching item is enough, so a bundle with an owned aircraft counts as owned even if its
    // other items are new. A product without items never does.
    return std::ranges::any_of(product.content().items(), [&](auto& item) {
        if (item.type() == "aircraft") return player.IsOwned(item.id());
        return item.type() == "premiumCalendar" && std::ranges::any_of(player.record.reward_tracks(), [&](auto& track) {
                   return track.track_id() == item.id() &&
                          track.reward_track_status() == protos::v1::daily::IN_PROGRESS;
               });
    });
}

/// Replaces the product's items by those of the player's own tier.
void FitToTier(const Account& player, protos::v1::Product& product) {
    // Changes ids only; the amounts in the metadata stay. Callers pass copies, so neither the
    // catalogue nor the sold table ever holds ids of one player's tier.
    for (auto& item : *product.mutable_content()->mutable_items()) {
        if (item.type() == "consumable") item.set_id(player.ItemOfOwnTier(item.id()));
    }
}

/// A payment whose product the player hasn't claimed yet. The product is stored as it was sold, because the catalogue
/// may change.
struct PaidOrder {
    // The transaction id of the payment, which is also the key of its purchase row.
    std::string id;
    protos::v1::Product product;
};
// Collects the player's unclaimed payments. The LEFT JOIN keeps a payment that has no sold row, so
// that its product can still be looked up by SKU.
std::vector<PaidOrder> PaidOrders(Request& request) {
    std::vector<PaidOrder> orders;
    auto rows = request.database.Run(
        "SELECT id, sku, product FROM purchase LEFT JOIN sold ON purchase = id WHERE player = ? AND claimed = 0",
        request.Player().Id());
    while (rows.Next()) {
        const std::string sku = rows.Text(1);
        // Empty data can decode to a product without any fields, so the copy is used only if it
        // also has an id.
        if (const auto sold = Protocol::Decode<protos::v1::Product>(rows.Text(2)); sold && !sold->id().empty()) {
            orders.push_back({rows.Text(0), *sold});
        } else if (auto product = FindStoreProduct(request, [&](auto& one) { return one.price().sku() == sku; })) {
            // If the SKU has left the catalogue too, the order is skipped but its row stays
            // unclaimed, so it shows up again once a product has that SKU.
            orders.push_back({rows.Text(0), *product});
        }
    }
    // The tier is applied at each reading and not at the payment, so the items fit the player at
    // the time of the claim.
    for (PaidOrder& order : orders) FitToTier(request.Player(), order.product);
    return orders;
}

// The transaction id serves as the order's id as well. ClaimOrder expects it back together with
// the product id listed here, and both must match.
void ListOrders(Request& request, google::protobuf::RepeatedPtrField<protos::v1::Order>& orders) {
    for (const auto& [id, product] : PaidOrders(request)) {
        protos::v1::Order& order = *orders.Add();
        order.set_id(id);
        order.set_product_id(product.id());
        *order.mutable_content() = product.content();
        order.mutable_iap_order()->set_transaction_id(id);
        order.mutable_iap_order()->set_sku(product.price().sku());
    }
}

// The two halves are independent: DescribeStore may drop a product that is no longer on sale,
// while a paid order for it is still listed and can be claimed.
protos::v1::GetStoreContentResponse GetStoreContent(Request& request, const Empty&) {
    protos::v1::GetStoreContentResponse reply;
    *reply.mutable_store_content() = DescribeStore(request, request.Player());
    ListOrders(request, *reply.mutable_pending_orders());
    return reply;
}

// Gives the orders without the catalogue. ListOrders builds them for both replies, so ids and
// contents agree.
protos::v1::GetPendingOrdersResponse GetPendingOrders(Request& request, const Empty&) {
    protos::v1::GetPendingOrdersResponse reply;
    ListOrders(request, *reply.mutable_pending_orders());
    return reply;
}

// Only answers whether a purchase may start: an empty reply means yes, a Refusal no. It reserves
// nothing, and AddPurchase doesn't repeat these checks when the payment arrives.
Empty IntentToBuy(Request& request, const protos::v1::PurchaseIntention& args) {
    const protos::v1::Product& product = StoreProductOf(request, args.product_id());
    // AddPurchase finds the product by SKU alone, so a SKU that doesn't belong to this id would
    // lead to a payment for something else.
    if (product.price().sku() != args.sku()) throw Refusal(Codes::InvalidProduct, "The product has another SKU");
    if (!IsOnSale(product)) throw Refusal(Codes::InvalidProduct, "Nobody can buy " + args.product_id() + " now");
    // The game's shop may still show products that the player can't buy any more.
    Account& player = request.Player();
    // Paid orders that wait for their claim aren't in the counter yet. Without them, a player
    // could pay beyond the limit before claiming anything.
    const auto unclaimed =
        std::ranges::count_if(PaidOrders(request), [&](auto& order) { return order.product.id() == product.id(); });
    // With a supply of 3, two delivered and one unclaimed order give 2 + 1 >= 3, so the product is
    // sold out.
    const bool isSoldOut =
        product.is_supply_limited() && CountBought(player, product) + unclaimed >= product.initial_supply();
    // HasAlready doesn't look at battle passes, so DescribeStore can still list one whose premium
    // the player has. It is refused here.
    const bool isPremium = std::ranges::any_of(product.content().items(), [&](auto& item) {
        return item.type() == "battlePass" && HasBattlePassPremium(request, player, item.id());
    });
    // Claiming the first order opens the bank, so a second payment is refused while the first one
    // waits. After the claim, this check lets the player buy again.
    const bool isPaidBank = unclaimed > 0 && std::ranges::any_of(product.content().items(),
                                                                 [](auto& item) { return item.type() == "piggyBank"; });
    if (isSoldOut || isPremium || isPaidBank || HasAlready(player, product)) {
        throw Refusal(Codes::InvalidProduct, "The player has " + args.product_id() + " already");
    }
    return {};
}

/// Details of an item, from the JSON text in the store's content.
struct ItemFacts {
    int amount = 0, upgradeLevel = 0;
    std::string aircraftId;
    // Pass time in seconds, used by "divAduzPass" items and by subscriptions.
    int64_t durationInSeconds = 0;

    // The strings are the keys in the JSON text. Mind the capitals: the last key starts with a
    // small letter, the others don't.
    void Describe(Engine::Fields& fields) {
        fields("Amount", amount)("UpgradeLevel", upgradeLevel)("AircraftId", aircraftId);
        fields("durationInSeconds", durationInSeconds);
    }
};

/// Gives the player an item. Returns how the game shall show it.
protos::DeliverResult DeliverItem(Request& request, const protos::v1::Item& item) {
    Account& player = request.Player();
    const auto facts = Engine::FromJson<ItemFacts>(item.metadata());
    protos::DeliverResult result;
    protos::Rewards& rewards = *result.mutable_rewards();
    result.set_item_id(item.id());
    result.set_deliver_type(item.type());
    // Consumables and pass time are written to the rewards first and then granted from them. The
    // other types change the account through functions of their own, and the rewards only show the
    // outcome; a Grant there as well could give things twice. An unknown type changes nothing and
    // returns just its id and type.
    if (item.type() == "consumable") {
        Protocol::Set(*rewards.mutable_consumables(), item.id(), facts.amount);
        player.Grant(rewards);
    } else if (item.type() == "aircraft") {
        protos::Aircraft& aircraft = player.AddAircraft(item.id());
        // Raises parts but never lowers them: with an upgrade level of 3, a part at 1 goes to 3
        // and a part at 5 stays. The copy for the reply is taken afterwards, so it shows the
        // raised values.
        for (auto& part : *aircraft.mutable_upgrades()) part.set_value(std::max(part.value(), facts.upgradeLevel));
        Protocol::Set(*rewards.mutable_aircrafts(), item.id(), aircraft);
    } else if (item.type() == "paintjob") {
        player.AddPaintJob(item.id(), facts.aircraftId, false);
        // Shows the paint job as the account stores it. The same id can exist for several
        // aircraft, so both ids are compared.
        for (auto& paintJob : player.player.paint_jobs()) {
            if (paintJob.id() == item.id() && paintJob.aircraft_id() == facts.aircraftId)
                *rewards.add_paint_jobs() = paintJob;
        }
    } else if (item.type() == "lootbox") {
        // Games find the picture of the box by the exact id of its quality.
        const std::string_view quality = std::string_view(item.id()).substr(item.id().find('.') + 1);
        // Replaces the item id set above. "box.gold" gives the quality "gold"; without a dot, npos
        // + 1 wraps around to 0 and the whole id is taken.
        result.set_item_id(LootboxQuality::FromString(quality).Id());
        rewards = OpenLootbox(request.content, player, quality);
    } else if (item.type() == "piggyBank") {
        rewards = OpenPiggyBank(request, player);
    } else if (item.type() == "divAduzPass") {
        rewards.set_div_aduz_pass_time(facts.durationInSeconds);
        player.Grant(rewards);
    } else if (item.type() == "premiumCalendar") {
        StartRewardTrack(request, player, item.id());
    } else if (item.type() == "battlePass") {
        // This flag is only for the reply. The call below is what changes the player's pass.
        rewards.set_battle_pass_premium(true);
        BuyBattlePassPremium(request, player, item.id());
    }
    return result;
}

/// Returns how many times the item is delivered. The game opens each box by itself.
int DeliveriesOf(const protos::v1::Item& item) {
    // A box item with amount 3 becomes three results, each opened on its own; an amount of 0 still
    // gives one. A consumable with amount 3 stays one result that holds all three.
    return item.type() == "lootbox" ? std::max(Engine::FromJson<ItemFacts>(item.metadata()).amount, 1) : 1;
}

/// Returns the bonus for the player's first pack of a currency, as a fraction of its amount. 0 for later packs.
double PackBonus(Request& request, std::string_view currency) {
    // If the bonus is checked per currency, a pack uses up only the flag of its own kind.
    // Otherwise any pack clears both flags, so after a hard pack the first soft pack gets nothing
    // extra. The flags are cleared even while the bonus is disabled.
    const auto& bonus = request.content.configs.Purchasables().MultiplyFirstCurrencyPackPurchase();
    protos::AuthenticateResponse& player = request.Player().player;
    const bool hard = currency == CurrencyType::Hard;
    // Must be read before the next two lines clear the flags.
    const bool first = hard ? player.first_hard_currency_pack() : player.first_soft_currency_pack();
    if (hard || !bonus.checkFirstPurchasePerTypeOfCurrency) player.set_first_hard_currency_pack(false);
    if (!hard || !bonus.checkFirstPurchasePerTypeOfCurrency) player.set_first_soft_currency_pack(false);
    // The multiplier is the extra part alone: 0.5 turns 100 into 150, and 1 doubles the pack.
    return bonus.enabled && first ? bonus.multiplier : 0;
}

/// Id and SKU of orders that contain only the welcome gift.
constexpr const char* WelcomeGift = "firstPurchase";

/// True if this is the player's first purchase, and new players get a gift with it. Call it once for each purchase.
bool EarnsWelcomeGift(const Request& request, Account& player) {
    const auto& welcome = request.content.configs.Purchasables().RewardOnFirstPurchase();
    const bool first = !player.player.player_has_converted();
    // Set whether or not a gift follows, so a player whose first purchase came while the gift was
    // disabled doesn't get it with a later one.
    player.player.set_player_has_converted(true);
    // What must lie in the gift's period is the day the account was created, not the day of the
    // purchase.
    return first && welcome.enabled && welcome.IsValid(Engine::DateTime::FromUnixSeconds(player.CreatedAtUnix()));
}

// Grants currencies, then items, then the welcome gift, and adds a result for each, so the game
// can show exactly what the account received. The caller must have marked the order as claimed,
// because nothing here notices a second delivery.
protos::StoreDeliveryResponse Deliver(Request& request, const protos::v1::Product& product) {
    Account& player = request.Player();
    protos::StoreDeliveryResponse delivery;
    // Only a product without items is a currency pack. Bundles get no first-pack bonus and don't
    // use it up either.
    const bool isPack = product.content().items().empty();
    for (auto& currency : product.content().currencies()) {
        // Any currency besides hard and soft goes into a map by name, as there is no field of its
        // own for it.
        const bool isShard = currency.name() != CurrencyType::Hard && currency.name() != CurrencyType::Soft;
        const double bonus = isPack && !isShard ? PackBonus(request, currency.name()) : 0;
        const int64_t amount = currency.amount() + RoundUp(double(currency.amount()) * bonus);
        protos::DeliverResult& result = *delivery.add_deliver_results();
        result.set_item_id(currency.name());
        result.set_deliver_type("currency");
        protos::Rewards& rewards = *result.mutable_rewards();
        if (currency.name() == CurrencyType::Hard) rewards.set_hard(amount);
        if (currency.name() == CurrencyType::Soft) rewards.set_soft(amount);
        if (isShard) Protocol::Set(*rewards.mutable_new_currencies(), currency.name(), amount);
        player.Grant(rewards);
    }
    for (auto& item : product.content().items()) {
        const int deliveries = DeliveriesOf(item);
        for (int i = 0; i < deliveries; ++i) *delivery.add_deliver_results() = DeliverItem(request, item);
    }
    // The order of the two conditions matters. For the gift's own order, DeliverSubscription has
    // already called EarnsWelcomeGift, which would now return false; the id alone decides. That
    // product has no contents, so the loops above added nothing.
    if (product.id() == WelcomeGift || EarnsWelcomeGift(request, player)) {
        protos::DeliverResult& bonus = *delivery.add_deliver_results();
        bonus.set_item_id(WelcomeGift);
        bonus.set_deliver_type("consumable");
        *bonus.mutable_rewards() =
            player.OfOwnTier(RewardsOf(request.content.configs.Purchasables().RewardOnFirstPurchase().reward));
        player.Grant(bonus.rewards());
    }
    // Runs after all results are there, so hard currency from bundles, opened boxes and the gift
    // counts too, not just that from packs.
    for (auto& result : delivery.deliver_results()) {
        CountForArmsRace(request, player, "buy_diamonds", double(result.rewards().hard()));
    }
    CountPurchase(player, product);
    return delivery;
}

/// Delivers a product whose payment the billing has reported. If it was claimed before, the reply is empty.
protos::v1::ClaimProductOrderResponse ClaimOrder(Request& request, const protos::v1::ClaimOrderArgs& args) {
    protos::v1::ClaimProductOrderResponse reply;
    const std::vector<PaidOrder> orders = PaidOrders(request);
    // The product id must match as well, so that the game gets what it believes it is claiming.
    const auto order = std::ranges::find_if(
        orders, [&](auto& one) { return one.id == args.transaction_id() && one.product.id() == args.product_id(); });
    if (order == orders.end()) {
        // The comparison in the SELECT yields 1 if the payment is this player's and 0 if not.
        auto paid = request.database.Run("SELECT player = ?, claimed FROM purchase WHERE id = ?", request.Player().Id(),
                                         args.transaction_id());
        // The order of the checks gives each case its own answer: no payment, another player's
        // payment, then an unclaimed one whose product doesn't match. What remains is an order
        // claimed before, and a repeated claim gets an empty reply instead of a second delivery.
        if (!paid.Next()) throw Refusal(Codes::BadRequest, "Nobody paid for order " + args.transaction_id());
        if (!paid.Number(0)) throw Refusal(Codes::InvalidProduct, "Another player paid for " + args.transaction_id());
        if (!paid.Number(1)) throw Refusal(Codes::BadRequest, args.transaction_id() + " paid for something else");
        return reply;
    }
    // The order is closed before anything is granted. Its product was copied by PaidOrders, so it
    // remains usable after the sold row is deleted.
    request.database.Run("UPDATE purchase SET claimed = 1 WHERE id = ?", order->id);
    request.database.Run("DELETE FROM sold WHERE purchase = ?", order->id);
    reply.set_payload(Protocol::Encode(Deliver(request, order->product)));
    return reply;
}

/// Delivers a subscription when its payment is reported. The game never claims it.
void DeliverSubscription(Request& request, Account& player, const protos::v1::Product& product) {
    if (product.content().items().empty()) return;
    // AddPurchase has already stored the current payment, so it is part of the count. Hence the
    // minus one: the first payment gives 0 renewals, the third gives 2.
    auto payments = request.database.Run("SELECT COUNT(*) FROM purchase WHERE player = ? AND sku = ?", player.Id(),
                                         std::string(product.price().sku()));
    if (payments.Next()) player.player.set_div_aduz_pass_renews(int(payments.Number(0)) - 1);
    // Only the first item counts; its duration is added to the pass.
    player.AddPassTime(Engine::FromJson<ItemFacts>(product.content().items(0).metadata()).durationInSeconds);
    if (!EarnsWelcomeGift(request, player)) return;
    // The gift waits in an order of its own, which the game claims when it fetches the next catalogue.
    const std::string order = Engine::NewUuid();
    // The gift product carries no contents: Deliver recognises it by its id and takes the reward
    // from the configuration then.
    protos::v1::Product gift;
    gift.set_id(WelcomeGift);
    gift.mutable_price()->set_sku(WelcomeGift);
    request.database.Run("INSERT INTO purchase(id, player, sku, claimed) VALUES(?, ?, ?, 0)", order, player.Id(),
                         WelcomeGift);
    // With this copy, PaidOrders finds the gift without a product for its SKU in the catalogue.
    request.database.Run("INSERT INTO sold(purchase, product) VALUES(?, ?)", order, Protocol::Encode(gift));
}

/// Nothing has to be restored: the server knows all purchases, and unclaimed ones are listed at each start of the game.
protos::Response RestorePurchases(Request& request, const protos::Response&) {
    // The push is what tells the game that restoring has finished; the reply itself is empty.
    request.Push(request.Player().Id(), "client.restorePurchasesHandler.restorePurchasesFinished",
                 protos::GetRestorePurchasesFinished());
    return {};
}

}  // namespace

// Builds the catalogue as one player sees it, on a copy, so the shared content stays as it is for
// others.
protos::v1::StoreContent DescribeStore(const Request& request, const Account& player) {
    protos::v1::StoreContent store = request.content.store;
    EraseIf(*store.mutable_products(),
            [&](auto& product) { return !IsOnSale(product) || HasAlready(player, product); });
    for (auto& product : *store.mutable_products()) {
        FitToTier(player, product);
        // Must come before the next line: it gives each daily offer an end time, and thereby marks
        // it as time-limited.
        if (IsDaily(product)) EndWithTheDay(product);
        product.set_is_time_limited(product.has_availability_end_time());
        if (!product.is_supply_limited()) continue;
        // A supply of 5 with 2 bought leaves 3. The max keeps it at 0 if the limit was lowered
        // below what the player has bought. Sold-out products stay in the list, and unclaimed
        // orders aren't subtracted.
        product.set_supply(std::max(product.initial_supply() - CountBought(player, product), 0));
    }
    return store;
}

// Records a payment once per transaction id, however often it is reported. Ordinary products then
// wait for ClaimOrder; subscriptions are delivered at once.
void AddPurchase(Request& request, const std::string& playerId, const std::string& sku,
                 const std::string& transactionId) {
    Account* player = request.Find(playerId);
    auto product = FindStoreProduct(request, [&](auto& one) { return one.price().sku() == sku; });
    if (!player || !product || transactionId.empty()) {
        throw Refusal(Codes::BadRequest, "A purchase of " + sku + " by " + playerId +
                                             " has an unknown product or player, or no transaction");
    }
    const bool subscription = product->type() == "subscription";
    // The insert ignores an id that exists already. Comparing the change counter before and after
    // tells whether a row was really added.
    const int64_t before = request.database.Changes();
    // Subscriptions are stored as claimed from the start, so PaidOrders never lists them.
    request.database.Run("INSERT OR IGNORE INTO purchase(id, player, sku, claimed) VALUES(?, ?, ?, ?)", transactionId,
                         playerId, sku, subscription);
    // A repeated report stops here; otherwise it would add pass time again or store a second copy
    // of the product.
    if (request.database.Changes() == before) return;
    if (subscription) return DeliverSubscription(request, *player, *product);
    // Stored as in the catalogue, without the player's tier, which PaidOrders applies later.
    request.database.Run("INSERT INTO sold(purchase, product) VALUES(?, ?)", transactionId, Protocol::Encode(*product));
}

// None of these routes adds a payment; they list and claim what AddPurchase has stored.
void AddStoreRoutes(Routes& routes) {
    routes.Add("storeHandler.getStoreContent", GetStoreContent);
    routes.Add("storeHandler.getPendingOrders", GetPendingOrders);
    routes.Add("storeHandler.intentToBuy", IntentToBuy);
    routes.Add("storeHandler.claimProductOrder", ClaimOrder);
    routes.Add("restorePurchasesHandler.willRestorePurchases", RestorePurchases);
}

}  // namespace Stratolance::Local
