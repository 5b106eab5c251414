/*
 * Builds the two kinds of request that the fake store sends, and passes both through Send, which
 * adds the address, the login and the time limit. None of these functions is a coroutine, so the
 * arguments are turned into JSON text before the task is returned, and callers may pass
 * temporaries.
 */
#include "store/fakes/ReceiptVerifier.h"

#include "engine/base/Crypto.h"

namespace Harrowen::Store::Fakes {

Engine::Task<Engine::WebResponse> ReceiptVerifier::Send(const char* method, const char* path,
                                                        const Engine::Json& body) const {
    Engine::WebRequest request{.url = url + path, .method = method};
    request.headers = {{"Authorization", "Basic " + Engine::Base64(credential)}, {"Content-Type", "application/json"}};
    request.body = Engine::JsonText(body);
    request.timeout = Engine::TimeSpan::FromSeconds(10);
    return request.Send();
}

Engine::Task<Engine::WebResponse> ReceiptVerifier::Verify(const std::string& sku, const std::string& transactionId,
                                                          bool subscription, const IapPayload& payload) const {
    Engine::Json receipt = {{"product_id", sku}, {"transaction_id", transactionId}};
    // Only subscriptions have this key; otherwise the two kinds of receipt look the same. The
    // value is a fixed text, unlike the real end time that ReportSubscription sends as a number.
    if (subscription) receipt["expiration_ts"] = "1";
    // Created as an object explicitly, so that an empty payload is still sent as an object.
    Engine::Json entries = Engine::Json::object();
    for (auto& [key, value] : payload) entries[key] = value;
    return Send("PUT", "/iap", {{"verified_receipt", receipt}, {"payload", entries}});
}

Engine::Task<Engine::WebResponse> ReceiptVerifier::ReportSubscription(const std::string& sku,
                                                                      const std::string& transactionId,
                                                                      Engine::DateTime expiration,
                                                                      const std::string& playerId) const {
    return Send("POST", "/events/iap",
                {{"product_id", sku},
                 {"transaction_id", transactionId},
                 {"is_refund", false},
                 {"expiration_ts", expiration.ToUnixSeconds()},
                 {"player_id", playerId}});
}

}  // namespace Harrowen::Store::Fakes
