/*
 * Answers store calls from a database that it shares with the wallets. Answer checks who is
 * calling, opens a transaction and passes the call to Route, and it commits only if the result has
 * status 200. A purchase with currencies is finished within one call by Buy. One with real money
 * takes several: IntendToBuy checks it, NotePayment stores the reported payment as an unclaimed
 * row, PendingOrders lists that row and Claim pays it out. The purchase table links these steps,
 * and the supply left to a player is counted from it too.
 */
#include "standins/platform/more/LocalStore.h"

#include "engine/base/Crypto.h"
#include "engine/base/Files.h"
#include "engine/base/Uuid.h"

namespace Stratolance {
namespace {

using Engine::HttpAnswer;
using Engine::Json;
using Harrowen::Platform::Store::StoreContent;

// Has one product for real money, one that swaps 10 gems for 1200 coins and one with a limited
// supply, so the different ways through the store can be tried without a "store.json".
constexpr const char* DefaultCatalogue = R"({
    "productSkus": [{"sku": "hardpack1", "referencePrice": 1.99, "fallbackPrice": "$1.99"}],
    "subscriptionSkus": [],
    "sections": [{"id": "currencies"}, {"id": "items"}],
    "products": [
        {"id": "gems", "price": {"sku": "hardpack1"}, "content": {"currencies": {"gems": 50}},
         "sectionIds": ["currencies"]},
        {"id": "coins", "price": {"currencies": {"gems": 10}}, "content": {"currencies": {"coins": 1200}},
         "sectionIds": ["currencies"]},
        {"id": "medal", "price": {"currencies": {"coins": 500}}, "content": {"items": [{"itemInfoId": "medal"}]},
         "sectionIds": ["items"], "isSupplyLimited": true, "initialSupply": 3, "supply": 3}],
    "refundConversion": {"currency": "gems", "realMoneyValue": 0.04}})";

/// The "payment" column has the transaction's id for purchases with real money, and is empty for others.
constexpr const char* PurchaseTable =
    "CREATE TABLE IF NOT EXISTS purchase(id TEXT PRIMARY KEY, player TEXT, product TEXT, sku TEXT, payment TEXT, "
    "content TEXT, claimed INTEGER) WITHOUT ROWID";
// A payment can be noted once per product, which lets NotePurchase ignore a repeated report. Rows
// with an empty payment are outside the index; otherwise a second purchase of the same product
// with currencies would count as a duplicate.
constexpr const char* PaymentIndex =
    "CREATE UNIQUE INDEX IF NOT EXISTS payment ON purchase(payment, product) WHERE payment != ''";
// The id is what the game gets and sends back as "transactionId". Ended subscriptions stay as rows
// with active = 0, so they can be restored.
constexpr const char* SubscriptionTable =
    "CREATE TABLE IF NOT EXISTS subscription(id TEXT PRIMARY KEY, player TEXT, sku TEXT, active INTEGER) WITHOUT ROWID";
// Keeps the body of successful answers under the player and the call's idempotency key, so that a
// repeated call gets the same body without buying again.
constexpr const char* AnswerTable =
    "CREATE TABLE IF NOT EXISTS store_answer(player TEXT, key TEXT, answer TEXT, PRIMARY KEY(player, key)) "
    "WITHOUT ROWID";

}  // namespace

// An empty folder means that no file is read. The default catalogue also steps in when the file
// exists but sets no "storeContent", so a file may set just the key or the offers. Without a
// "billingKey", IsFromBilling turns down every payment report.
LocalStore::Config LocalStore::ReadConfig(const std::filesystem::path& folder) {
    const auto file = folder / "store.json";
    const auto text = folder.empty() ? std::nullopt : Engine::ReadFile(file);
    Config read;
    if (text) Engine::ReadJson(Engine::ParseJson(*text, file.string()), read);
    if (read.storeContent.is_null()) read.storeContent = Engine::ParseJson(DefaultCatalogue);
    return read;
}

// The config is declared before the products in the class and so is read before they are built
// from it. The store keeps references to the wallets and their database, so the wallets must
// outlive it.
LocalStore::LocalStore(const std::filesystem::path& folder, LocalWallet& wallets)
    : config(ReadConfig(folder)),
      products(StoreContent::Read(config.storeContent).Products),
      wallets(wallets),
      database(wallets.Accounts()) {
    // Offers join the catalogue's products in one list, told apart by OfferId. The list must not
    // change after the constructor, since Find returns pointers into it.
    for (const Json& offer : config.offers) {
        products.push_back(Engine::FromJson<Product>(offer));
        const std::string id = TextOf(offer, "offerId");
        products.back().OfferId = id.empty() ? "undefined" : id;  // what games send for offers without an id
    }
    // The table comes before its index, which can't be created without it.
    for (const char* sql : {PurchaseTable, PaymentIndex, SubscriptionTable, AnswerTable}) database.Run(sql);
}

// Returns nullopt for paths that don't belong to the store. Other calls get an answer, if only a
// refusal.
std::optional<HttpAnswer> LocalStore::Answer(const ServiceCall& call) {
    const bool isPayment = call.Is("iap") || call.Is("v1/webhooks/**");
    const bool isForPlayer = call.Is("v1/orders/**") || call.Is("v1/products/**") || call.Is("v1/offers/**") ||
                             call.Is("v1/purchase-intentions/**") || call.Is("v1/subscriptions/**");
    // Games may request the catalogue before the login.
    if (!isPayment && !isForPlayer && !call.Is("v1/store-content")) return std::nullopt;
    // Billing calls are checked by their key and need no player here, because NotePayment takes
    // the player from the payload. The catalogue needs neither.
    if ((isPayment && !IsFromBilling(call.http)) || (isForPlayer && call.player.empty())) {
        return Refuse(401, "wrong name, token or key");
    }

    // Begins before the key is looked up, so that the lookup, the purchase and the stored answer
    // belong to one transaction.
    Database::Transaction transaction(database);
    const std::string key(call.http.Header("Idempotency-Key"));
    if (!key.empty()) {
        auto known = database.Run("SELECT answer FROM store_answer WHERE player = ? AND key = ?", call.player, key);
        if (known.Next()) return HttpAnswer{.body = known.Text(0)};  // the client missed the first answer
    }
    // Take and Give update existing balance rows, so a new player needs those rows before Route
    // runs.
    if (!call.player.empty()) wallets.Open(call.player);
    HttpAnswer answer = Route(call);
    // Leaves without a commit, which drops whatever Route changed before it refused, such as a
    // price already taken. The key isn't stored either, so the client can try again with the same
    // one.
    if (answer.status != 200) return answer;
    if (!key.empty()) database.Run("INSERT INTO store_answer VALUES(?, ?, ?)", call.player, key, answer.body);
    transaction.Commit();
    return answer;
}

// Runs within the transaction of Answer. The methods called from here may therefore refuse halfway
// through their changes without undoing them.
HttpAnswer LocalStore::Route(const ServiceCall& call) {
    if (call.Is("GET v1/store-content")) return Reply({{"storeContent", Catalogue(call.player)}});
    if (call.Is("GET v1/orders/pending")) return PendingOrders(call.player);
    if (call.Is("POST v1/products/buy") || call.Is("POST v1/offers/products/buy")) return Buy(call);
    if (call.Is("POST v1/purchase-intentions") || call.Is("POST v1/offers/purchase-intentions")) {
        return IntendToBuy(call);
    }
    if (call.Is("PUT v1/orders/iap/claim")) return Claim(call);
    if (call.Is("v1/subscriptions/**")) return ChangeSubscription(call);
    if (call.Is("POST v1/webhooks/purchases")) return TakeNotification(call.body);
    if (call.Is("PUT iap")) return TakeReceipt(call.body);
    return Refuse(404, "no such route");
}

// Catalogue

const LocalStore::Product* LocalStore::Find(const std::string& productId, const std::string& offerId) const {
    // Both ids must match: a product that is sold only in an offer isn't found with an empty offer
    // id, and a catalogue product isn't found with the id of an offer.
    const auto found = std::ranges::find_if(
        products, [&](const Product& product) { return product.Id == productId && product.OfferId == offerId; });
    return found == products.end() ? nullptr : &*found;
}

// Counts rows whether claimed or not, so a paid order uses up supply before the player claims it.
int64_t LocalStore::CountSold(const std::string& player, const std::string& productId) {
    auto rows = database.Run("SELECT COUNT(*) FROM purchase WHERE player = ? AND product = ?", player, productId);
    return rows.Next() ? rows.Number(0) : 0;
}

// The start belongs to the period of sale and the end doesn't; an end equal to a default DateTime
// means that there is none. The supply is per player: with an InitialSupply of 3, a player with 2
// purchases may buy once more, and with 3 gets "sold out".
const char* LocalStore::ReasonNotToSell(const std::string& player, const Product& product) {
    const Engine::DateTime now = Engine::DateTime::SystemNow();
    const bool isOver = product.AvailabilityEnd != Engine::DateTime() && product.AvailabilityEnd <= now;
    if (product.IsTimeLimited && (product.AvailabilityStart > now || isOver)) return "not sold now";
    if (product.IsSupplyLimited && CountSold(player, product.Id) >= product.InitialSupply) return "sold out";
    return nullptr;
}

// Works on a copy, as the supply and the subscriptions differ between players. A "supply" in the
// config is overwritten: the default medal with an initial supply of 3 shows 2 after one purchase.
// Before the login the player is empty and has no purchases, so the full supply is shown.
Json LocalStore::Catalogue(const std::string& player) {
    Json catalogue = config.storeContent;
    for (Json& product : catalogue["products"]) {
        const auto known = Engine::FromJson<Product>(product);
        product["supply"] = known.InitialSupply - CountSold(player, known.Id);
    }
    // Marks the SKUs that the player is subscribed to. The id put there is the one that
    // ChangeSubscription expects for renewing or ending.
    auto active = database.Run("SELECT id, sku FROM subscription WHERE player = ? AND active = 1", player);
    while (active.Next()) {
        for (Json& sku : catalogue["subscriptionSkus"]) {
            if (TextOf(sku, "sku") == active.Text(1)) sku["transactionId"] = active.Text(0);
        }
    }
    return catalogue;
}

// Purchases

void LocalStore::NotePurchase(const std::string& player, const Product& product, const std::string& payment) {
    // An empty payment marks a purchase with currencies, which Buy has already paid out, so it is
    // stored as claimed. One with a payment starts at 0 and waits for Claim. The content is saved
    // with the row, so a later change of the catalogue doesn't alter what was bought.
    database.Run("INSERT OR IGNORE INTO purchase VALUES(?, ?, ?, ?, ?, ?, ?)", Engine::NewUuid(), player, product.Id,
                 product.Price.Sku, payment, Engine::ToJsonText(product.Content), int64_t(payment.empty()));
}

HttpAnswer LocalStore::Buy(const ServiceCall& call) {
    const Product* product = Find(TextOf(call.body, "productId"), TextOf(call.body, "offerId"));
    if (!product) return Refuse(404, "no such product");
    if (product->IsIap()) return Refuse(400, "sold for real money only");
    if (const char* reason = ReasonNotToSell(call.player, *product)) return Refuse(409, reason);
    // Taking comes before giving, so the price must be covered by what the player had before, not
    // by what the product contains. If giving fails, the refusal makes Answer drop the deduction.
    if (!wallets.Take(call.player, product->Price.Currencies)) return Refuse(402, "not enough");
    if (!wallets.Give(call.player, product->Content.Currencies)) return Refuse(409, "no room for it");
    NotePurchase(call.player, *product, "");
    return Reply({{"content", Engine::ToJson(product->Content)}});
}

// Checks a purchase before the player pays and records nothing. The product and SKU are in
// "purchaseIntention", but the offer's id is beside it in the body. The SKU must be the product's
// own.
HttpAnswer LocalStore::IntendToBuy(const ServiceCall& call) {
    const Json intention = call.body.value("purchaseIntention", Json::object());
    const Product* product = Find(TextOf(intention, "productId"), TextOf(call.body, "offerId"));
    if (!product || !product->IsIap() || product->Price.Sku != TextOf(intention, "sku")) {
        return Refuse(404, "no such product for that SKU");
    }
    if (const char* reason = ReasonNotToSell(call.player, *product)) return Refuse(409, reason);
    return Reply(Json::object());
}

HttpAnswer LocalStore::PendingOrders(const std::string& player) {
    Json orders = Json::array();
    // Purchases with currencies never show up here, because they are stored as claimed.
    auto rows = database.Run(
        "SELECT id, product, payment, sku, content FROM purchase WHERE player = ? AND claimed = 0 ORDER BY id", player);
    while (rows.Next()) {
        orders.push_back({{"id", rows.Text(0)},
                          {"accountId", player},
                          {"productId", rows.Text(1)},
                          {"claimed", false},
                          {"iapOrder", {{"transactionId", rows.Text(2)}, {"sku", rows.Text(3)}}},
                          {"content", Engine::ParseJson(rows.Text(4))}});
    }
    return Reply({{"orders", orders}});
}

// Pays out a reported payment once. The wallet receives the currencies; anything else in the
// content is just passed on in the answer.
HttpAnswer LocalStore::Claim(const ServiceCall& call) {
    const std::string payment = TextOf(call.body, "transactionId"), productId = TextOf(call.body, "productId");
    std::string content;
    {
        // The inner block ends this query before the same table is updated, which is why the
        // content is copied out of the row. The test for a non-empty payment keeps a call without
        // "transactionId" from matching purchases with currencies.
        auto rows = database.Run(
            "SELECT content, claimed FROM purchase WHERE player = ? AND payment = ? AND product = ? AND payment != ''",
            call.player, payment, productId);
        if (!rows.Next()) return Refuse(404, "no such order");
        // Games recognise a repeated claim by the status that the billing of their platform uses for it.
        const bool isAndroid = call.http.Header("Harrowen-Platform-Runtime-Platform") == "Android";
        if (rows.Number(1) != 0) return Refuse(isAndroid ? 409 : 404, "claimed before");
        content = rows.Text(0);
    }
    // Marked before the currencies are given. If Give refuses, the mark is dropped with the
    // transaction and the order can still be claimed.
    database.Run("UPDATE purchase SET claimed = 1 WHERE payment = ? AND product = ?", payment, productId);
    const auto bought = Engine::FromJson<Harrowen::Platform::Store::Content>(content);
    if (!wallets.Give(call.player, bought.Currencies)) return Refuse(409, "no room for it");
    return Reply({{"content", Engine::ParseJson(content)}});
}

// Payments

bool LocalStore::IsFromBilling(const Engine::HttpCall& call) const {
    // Compares hashes, so that the time of the comparison reveals nothing about the key.
    return !config.billingKey.empty() &&
           Engine::Sha256(call.Header("Authorization")) == Engine::Sha256("Basic " + Engine::Base64(config.billingKey));
}

// Reads one of two report formats; TakeReceipt reads the other. Both end in NotePayment. Missing
// objects become empty ones, so an incomplete report is refused there with 422.
HttpAnswer LocalStore::TakeNotification(const Json& body) {
    const Json request = body.value("purchaseRequest", Json::object());
    const Json purchase = request.value("purchase", Json::object());
    return NotePayment(request.value("customGamePayload", Json::object()), TextOf(purchase, "latestSku"),
                       TextOf(purchase, "id"));
}
HttpAnswer LocalStore::TakeReceipt(const Json& body) {
    // "product_id" is the SKU here. The store's own product id comes from the payload.
    const Json receipt = body.value("verified_receipt", Json::object());
    return NotePayment(body.value("payload", Json::object()), TextOf(receipt, "product_id"),
                       TextOf(receipt, "transaction_id"));
}

// Turns a report into an unclaimed purchase. Repeating the report adds no row but still succeeds,
// so the sender gets the same answer as before. Dates and supply aren't checked here but in
// IntendToBuy.
HttpAnswer LocalStore::NotePayment(const Json& payload, const std::string& sku, const std::string& payment) {
    const std::string player = TextOf(payload, "__harrowen_platform_accountid");
    const std::string productId = TextOf(payload, "__harrowen_platform_productid");
    // Searches by id and SKU, since no offer id is read from the payload. Catalogue products come
    // first in the list and win over an offer with the same pair.
    const auto product =
        std::ranges::find_if(products, [&](const Product& one) { return one.Id == productId && one.Price.Sku == sku; });
    if (player.empty() || payment.empty() || sku.empty() || product == products.end()) {
        return Refuse(422, "no such player or product");
    }
    NotePurchase(player, *product, payment);
    return Reply(Json::object());
}

// Subscriptions, which cost nothing here

HttpAnswer LocalStore::ChangeSubscription(const ServiceCall& call) {
    // Each new subscription gets its own id, and its SKU must be in the catalogue.
    if (call.Is("POST v1/subscriptions")) {
        const std::string sku = TextOf(call.body, "sku");
        const Json known = config.storeContent.value("subscriptionSkus", Json::array());
        if (std::ranges::none_of(known, [&](const Json& one) { return TextOf(one, "sku") == sku; })) {
            return Refuse(404, "no such subscription");
        }
        database.Run("INSERT INTO subscription VALUES(?, ?, ?, 1)", Engine::NewUuid(), call.player, sku);
        return Reply(Json::object());
    }
    // The path "v1/subscriptions/renew" has three parts, the last being the deed. Both "renew" and
    // "restore" set active to 1, and "end" sets it to 0.
    const std::string deed = call.path.size() == 3 ? call.path[2] : "";
    if (deed != "renew" && deed != "end" && deed != "restore") return Refuse(404, "no such route");
    // SQLite counts a matched row as changed even if its value stays the same, so renewing an
    // active subscription succeeds. No change means that the player has no subscription with this
    // id.
    const int64_t before = database.Changes();
    database.Run("UPDATE subscription SET active = ? WHERE id = ? AND player = ?", int64_t(deed != "end"),
                 TextOf(call.body, "transactionId"), call.player);
    return database.Changes() > before ? Reply(Json::object()) : Refuse(404, "no such subscription");
}

}  // namespace Stratolance
