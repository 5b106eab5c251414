/*
 * Talks to the wallet service: reads the balance, configuration and conversion rates, and adds,
 * deducts or converts funds. Get and Post build the requests, and Send passes them on one at a
 * time, in the order in which its calls began. ReadMember then takes the wanted member out of the
 * answer or describes the failure. Failures of the network and unreadable answers both reach the
 * caller as an Error in the Reply.
 */
#include "platform/services/wallet/WalletHandler.h"

#include "engine/base/Uuid.h"

namespace Harrowen::Platform {
namespace {

using Utilities::Error;

// notReadable stays empty if the request itself failed. Otherwise it says why the answer couldn't
// be used.
Error FailureOf(int status, const std::string& message, const std::string& body, const std::string& notReadable) {
    return {"NetworkResponseError",
            message,
            {{"statusCode", std::to_string(status)}, {"response", body}, {"deserializationException", notReadable}}};
}

/// Takes a member out of the answer. One without it is a failure: an empty wallet would look like a robbed one.
template <class T>
Reply<T, Error> ReadMember(const PlatformResponse& response, const char* member) {
    if (response.Error) return {{}, FailureOf(response.StatusCode, *response.Error, response.RawData, "")};
    // This text remains if the member is absent or null, such as "no walletBalance". A JsonError
    // replaces it with its own description.
    std::string problem = std::string("no ") + member;
    try {
        const Engine::Json body = Engine::ParseJson(response.RawData);
        const auto found = body.find(member);
        if (found != body.end() && !found->is_null()) return {Engine::FromJson<T>(*found), {}};
    } catch (const Engine::JsonError& error) {
        problem = error.what();
    }
    return {{}, FailureOf(response.StatusCode, "the answer can't be read", response.RawData, problem)};
}

// Valid JSON that isn't an object, such as a list, gives no config either.
std::optional<WalletConfig> ReadConfig(const std::string& text) {
    try {
        const Engine::Json config = Engine::ParseJson(text);
        if (config.is_object()) return Engine::FromJson<WalletConfig>(config);
    } catch (const Engine::JsonError&) {
        // The caller's failure says so.
    }
    return std::nullopt;
}

}  // namespace

PlatformRequest WalletHandler::Get(std::initializer_list<std::string_view> path) const {
    return {ServiceUrl(networking.Hosts().WalletHost, path)};
}
// Each call creates a new key. Passing on the same request again would repeat its key, while
// building it anew makes it a separate operation, even with an equal body.
PlatformRequest WalletHandler::Post(std::string_view operation, const Engine::Json& body) const {
    return {ServiceUrl(networking.Hosts().WalletHost, {"v1", "wallet", operation}),
            "POST",
            {},
            Engine::JsonText(body),
            {{"Idempotency-Key", Engine::NewUuid()}}};
}
PlatformRequest WalletHandler::Post(std::string_view operation, const TransactionParams& transaction) const {
    return Post(operation, Engine::Json{{"currencies", Engine::ToJson(transaction.Currencies)},
                                        {"reason", transaction.TransactionLocation}});
}

// Each call puts its own task into last and waits for the one it found there. With requests A, B
// and C, B waits for A and C waits for B. The exchange must happen before the first co_await, or
// two calls could wait for the same predecessor and send together. The handler must outlive the
// wait, since networking is used after it.
Engine::Task<PlatformResponse> WalletHandler::Send(PlatformRequest request) {
    const Engine::TaskSource<> answered;
    const Engine::Task<> before = std::exchange(last, answered.GetTask());
    if (before && !before.Done()) co_await before;
    const auto sent = networking.Send(std::move(request));
    const PlatformResponse response = co_await sent;
    // Lets the next request go. An answer with an error gets here too, so a failed request doesn't
    // block those behind it.
    answered.Complete();
    co_return response;
}

WalletHandler::Answer<WalletInitializationData> WalletHandler::Initialize() {
    const auto sent = Send(Get({"v1", "wallet", "init"}));
    const PlatformResponse response = co_await sent;
    auto balance = ReadMember<WalletBalance>(response, "walletBalance");
    if (balance.error) co_return Reply<WalletInitializationData, Error>{{}, balance.error};
    // The config is JSON inside a JSON string, so it is parsed twice: ReadMember unpacks the text
    // and ReadConfig reads its content.
    const auto text = ReadMember<std::string>(response, "walletConfigJson");
    auto config = text ? ReadConfig(*text) : std::nullopt;
    if (!config) {
        // A missing text and an unreadable one end in the same failure. The 500 is set here and
        // isn't the status that the service sent.
        co_return Reply<WalletInitializationData, Error>{
            {}, FailureOf(500, "failed to deserialize wallet config JSON", "", "error wallet config deserialization")};
    }
    co_return Reply<WalletInitializationData, Error>{
        WalletInitializationData{std::move(*balance.value), std::move(*config)}, {}};
}

// The common ending of the calls that are answered with a balance.
WalletHandler::Answer<WalletBalance> WalletHandler::ReadBalance(Engine::Task<PlatformResponse> sent) {
    const PlatformResponse response = co_await sent;
    co_return ReadMember<WalletBalance>(response, "walletBalance");
}

WalletHandler::Answer<WalletBalance> WalletHandler::GetWalletBalance() {
    return ReadBalance(Send(Get({"v1", "wallet"})));
}
WalletHandler::Answer<std::vector<WalletConversionDefinition>> WalletHandler::GetConversionRates() {
    const auto sent = Send(Get({"v1", "wallet", "conversions"}));
    const PlatformResponse response = co_await sent;
    co_return ReadMember<std::vector<WalletConversionDefinition>>(response, "conversionRates");
}
// Not a coroutine itself: the request is built before the method returns, so the caller's
// transaction needn't live until the answer arrives. The same holds for ConvertFunds and AddFunds.
WalletHandler::Answer<WalletBalance> WalletHandler::DeductFunds(const TransactionParams& transaction) {
    return ReadBalance(Send(Post("deduct", transaction)));
}
WalletHandler::Answer<WalletBalance> WalletHandler::ConvertFunds(const std::string& source,
                                                                 const std::string& destination,
                                                                 int64_t destinationAmount, const std::string& reason) {
    // The amount is what the player receives in the destination currency. The request doesn't say
    // how much of the source currency that costs.
    return ReadBalance(Send(Post("convert", Engine::Json{{"sourceCurrencyType", source},
                                                         {"destinationCurrencyType", destination},
                                                         {"destinationCurrencyAmount", destinationAmount},
                                                         {"reason", reason}})));
}
WalletHandler::Answer<WalletBalance> WalletHandler::AddFunds(const TransactionParams& transaction) {
    return ReadBalance(Send(Post("add", transaction)));
}

}  // namespace Harrowen::Platform
