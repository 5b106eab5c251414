/*
 * Turns HTTP calls about purchases into calls of Metagame::AddPurchase, and the outcome into an
 * HTTP status. Both entry points read the JSON inside Answer, which converts refusals and JSON
 * errors to statuses with the error's text as the body. A store must prove itself before its
 * report is read. A game's report is read first, because the player id in it selects the password
 * to compare with.
 */
#include "standins/metagame/PurchaseReports.h"

#include "engine/base/Crypto.h"
#include "engine/base/Text.h"

namespace Stratolance::Local {
namespace {

struct VerifiedReceipt {
    std::string productId, transactionId;

    void Describe(Engine::Fields& fields) { fields("product_id", productId)("transaction_id", transactionId); }
};
struct PaidPurchase {
    VerifiedReceipt receipt;
    Engine::OrderedMap<std::string, std::string> payload;

    // Returns an empty text if the payload names no player.
    std::string PlayerId() const {
        const std::string* player = payload.Find("playerId");
        return player ? *player : "";
    }
    void Describe(Engine::Fields& fields) { fields("verified_receipt", receipt)("payload", payload); }
};

// Here the receipt's fields lie directly beside the others in the JSON, while PaidPurchase has
// them nested under verified_receipt.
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
    constexpr std::string_view Scheme = "Basic ";
    const std::string_view header = call.Header("Authorization");
    if (!header.starts_with(Scheme)) return false;
    // Editors end the key's file with a line break, and some stores send that, too.
    const std::string sent = Engine::Trim(Engine::FromBase64(header.substr(Scheme.size())).value_or(""));
    // An empty key lets nobody in. Without that rule, a header with empty or undecodable
    // credentials would match it, since both become an empty text.
    const std::string expected = Engine::Trim(key);
    // Compares hashes, so that the time of the comparison reveals nothing about the key.
    return !expected.empty() && Engine::Sha256(sent) == Engine::Sha256(expected);
}

/// Calls the function and answers with the HTTP status that it returns. Errors in the request become status 4xx.
Engine::HttpAnswer Answer(const std::function<int()>& take) {
    try {
        return {.status = take(), .body = "{}"};
    } catch (const Refusal& refusal) {
        return {.status = 422, .body = refusal.what(), .contentType = "text/plain"};
    } catch (const Engine::JsonError& error) {
        // Exceptions of other types aren't caught here and go on to the caller.
        return {.status = 400, .body = error.what(), .contentType = "text/plain"};
    }
}

}  // namespace

Engine::HttpAnswer TakePurchaseReport(Metagame& metagame, const std::string& key, const Engine::HttpCall& call) {
    if (!IsAllowed(key, call)) return {.status = 401};
    return Answer([&] {
        if (call.method == "PUT" && call.path == "/iap") {
            const auto paid = Engine::FromJson<PaidPurchase>(call.body);
            metagame.AddPurchase(paid.PlayerId(), paid.receipt.productId, paid.receipt.transactionId);
        } else if (call.method == "POST" && call.path == "/events/iap") {
            const auto change = Engine::FromJson<SubscriptionChange>(call.body);
            // Only renewals matter: the player keeps the time that they were given, and a subscription that ends isn't
            // renewed.
            if (!change.refund && change.expiration > UnixNow()) {
                // The end time becomes part of the id, so each renewed period has its own, while a
                // repeated report of the same period gives the same one: "T1" with the expiration
                // 1900000000 becomes "T1.1900000000".
                metagame.AddPurchase(change.playerId, change.productId,
                                     change.transactionId + "." + std::to_string(change.expiration));
            }
        } else {
            return 404;
        }
        // Refunds and subscriptions that have already ended get this status too, although nothing
        // was added for them.
        return 200;
    });
}

Engine::HttpAnswer TakeOwnPurchase(Metagame& metagame, const Engine::HttpCall& call) {
    constexpr size_t LongestId = 64;
    return Answer([&] {
        const auto paid = Engine::FromJson<PaidPurchase>(call.body);
        const std::string playerId = paid.PlayerId();
        // A player without a chat password in the lobby gets the same 401 as one who sends a wrong
        // password.
        const auto password = metagame.lobby.chatPasswords.find(playerId);
        if (password == metagame.lobby.chatPasswords.end()) return 401;
        if (!IsAllowed(playerId + ":" + password->second, call)) return 401;
        if (paid.receipt.transactionId.size() > LongestId) return 400;
        // The limit is asked only after the login, so that calls with a wrong password don't count
        // against the player whom they name.
        if (!metagame.budget.Allows(&ServerLimits::purchases, playerId)) return 429;
        metagame.AddPurchase(playerId, paid.receipt.productId, paid.receipt.transactionId);
        return 200;
    });
}

}  // namespace Stratolance::Local
