#include "standins/metagame/PurchaseReports.h"

#include "engine/base/Crypto.h"

namespace Stratolance::Local {
namespace {

struct VerifiedReceipt {
    std::string productId, transactionId;

    void Describe(Engine::Fields& fields) { fields("product_id", productId)("transaction_id", transactionId); }
};
struct PaidPurchase {
    VerifiedReceipt receipt;
    Engine::OrderedMap<std::string, std::string> payload;

    void Describe(Engine::Fields& fields) { fields("verified_receipt", receipt)("payload", payload); }
};

struct SubscriptionChange : VerifiedReceipt {
    std::string playerId;
    int64_t expiration = 0;
    bool refund = false;

    void Describe(Engine::Fields& fields) {
        VerifiedReceipt::Describe(fields);
        fields("player_id", playerId)("expiration_ts", expiration)("is_refund", refund);
    }
};

bool IsAllowed(const std::string& key, const Engine::HttpCall& call) {
    // Hashes, so that the time that it takes tells nothing.
    return Engine::Sha256(call.Header("Authorization")) == Engine::Sha256("Basic " + Engine::Base64(key));
}

}  // namespace

Engine::HttpAnswer TakePurchaseReport(Metagame& metagame, const std::string& key, const Engine::HttpCall& call) {
    if (!IsAllowed(key, call)) return {.status = 401};
    try {
        if (call.method == "PUT" && call.path == "/iap") {
            const auto paid = Engine::FromJson<PaidPurchase>(call.body);
            const std::string* player = paid.payload.Find("playerId");
            metagame.AddPurchase(player ? *player : "", paid.receipt.productId, paid.receipt.transactionId);
        } else if (call.method == "POST" && call.path == "/events/iap") {
            const auto change = Engine::FromJson<SubscriptionChange>(call.body);
            // Time that was given stays: a subscription that ends just isn't paid again.
            if (!change.refund && change.expiration > UnixNow()) {
                metagame.AddPurchase(change.playerId, change.productId,
                                     change.transactionId + "." + std::to_string(change.expiration));
            }
        } else {
            return {.status = 404};
        }
    } catch (const Refusal& refusal) {
        return {.status = 422, .body = refusal.what(), .contentType = "text/plain"};
    } catch (const Engine::JsonError& error) {
        return {.status = 400, .body = error.what(), .contentType = "text/plain"};
    }
    return {.body = "{}"};
}

}  // namespace Stratolance::Local
