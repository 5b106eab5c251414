/*
 * Turns wallet operations into service requests, and the answers into typed replies or errors.
 * Each request passes through Send, which chains it behind the preceding one in `last`, so the
 * wallet has at most one request under way. The operations that answer with a balance share
 * ReadBalance. A request whose player has changed while it waited is answered as refused and never
 * sent.
 */
#include "platform/more/wallet/WalletHandler.h"

#include "platform/core/networking/ServiceAnswer.h"

namespace Harrowen::Platform {
namespace {

using Utilities::Error;

constexpr const char* ErrorCode = "NetworkResponseError";

// Returns null both for text that isn't JSON and for valid JSON that isn't an object, such as a
// list or a number.
std::optional<WalletConfig> ReadConfig(const std::string& text) {
    try {
        const Engine::Json config = Engine::ParseJson(text);
        if (config.is_object()) return Engine::FromJson<WalletConfig>(config);
    } catch (const Engine::JsonError&) {
        // The caller reports the error.
    }
    return std::nullopt;
}

}  // namespace

PlatformRequest WalletHandler::Get(std::initializer_list<std::string_view> path) const {
    return {ServiceUrl(networking.Hosts().WalletHost, path)};
}
// The operation becomes the last part of the path: "deduct" is posted to v1/wallet/deduct.
PlatformRequest WalletHandler::Post(std::string_view operation, const Engine::Json& body) const {
    return CountedOnce(ServiceUrl(networking.Hosts().WalletHost, {"v1", "wallet", operation}), body);
}
PlatformRequest WalletHandler::Post(std::string_view operation, const TransactionParams& transaction) const {
    return Post(operation, Engine::Json{{"currencies", Engine::ToJson(transaction.Currencies)},
                                        {"reason", transaction.TransactionLocation}});
}

// The new task takes over the old `last` and becomes `last` itself. With requests A, B and C, C
// waits for B, which waits for A. The caller gets the same task that the next request will wait
// for.
Engine::Task<PlatformResponse> WalletHandler::Send(PlatformRequest request) {
    last = SendAfter(std::move(last), std::move(request));
    return last;
}

Engine::Task<PlatformResponse> WalletHandler::SendAfter(Engine::Task<PlatformResponse> before,
                                                        PlatformRequest request) {
    // Remember the player before waiting, since the login may change while earlier requests are
    // running.
    const std::string player = networking.PlayerId();
    // `before` is empty for the first request. The answer of the earlier request is ignored here,
    // so an error in it doesn't hold up the queue.
    if (before && !before.Done()) co_await before;
    // Without this check, a deduction queued for one player could be sent after another has logged
    // in.
    if (networking.PlayerId() != player) {
        co_return PlatformResponse{PlatformResponse::Refused, "Another player has logged in", {}};
    }
    co_return co_await networking.Send(std::move(request));
}

WalletHandler::Answer<WalletInitializationData> WalletHandler::Initialize() {
    const PlatformResponse response = co_await Send(Get({"v1", "wallet", "init"}));
    auto balance = ReadAnswer<WalletBalance>(ErrorCode, response, "walletBalance");
    if (balance.error) co_return Reply<WalletInitializationData, Error>{{}, balance.error};
    // The configuration arrives as a string that itself contains JSON, so it is parsed in a second
    // step. A missing string and unreadable text both lead to the error below.
    const auto text = ReadAnswer<std::string>(ErrorCode, response, "walletConfigJson");
    auto config = text ? ReadConfig(*text) : std::nullopt;
    if (!config) {
        co_return Reply<WalletInitializationData, Error>{
            {},
            ErrorOfAnswer(ErrorCode, {500, "failed to deserialize wallet config JSON", {}},
                          "error wallet config deserialization")};
    }
    co_return Reply<WalletInitializationData, Error>{
        WalletInitializationData{std::move(*balance.value), std::move(*config)}, {}};
}

// Takes the task by value, so the coroutine owns it while it waits for the answer.
WalletHandler::Answer<WalletBalance> WalletHandler::ReadBalance(Engine::Task<PlatformResponse> sent) {
    const PlatformResponse response = co_await sent;
    co_return ReadAnswer<WalletBalance>(ErrorCode, response, "walletBalance");
}

WalletHandler::Answer<WalletBalance> WalletHandler::GetWalletBalance() {
    return ReadBalance(Send(Get({"v1", "wallet"})));
}
WalletHandler::Answer<std::vector<WalletConversionDefinition>> WalletHandler::GetConversionRates() {
    const PlatformResponse response = co_await Send(Get({"v1", "wallet", "conversions"}));
    co_return ReadAnswer<std::vector<WalletConversionDefinition>>(ErrorCode, response, "conversionRates");
}
// Not a coroutine itself: the body is built and the request queued before it returns, so
// `transaction` needn't outlive the call. The same holds for ConvertFunds and AddFunds.
WalletHandler::Answer<WalletBalance> WalletHandler::DeductFunds(const TransactionParams& transaction) {
    return ReadBalance(Send(Post("deduct", transaction)));
}
WalletHandler::Answer<WalletBalance> WalletHandler::ConvertFunds(const std::string& source,
                                                                 const std::string& destination,
                                                                 int64_t destinationAmount, const std::string& reason) {
    return ReadBalance(Send(Post("convert", Engine::Json{{"sourceCurrencyType", source},
                                                         {"destinationCurrencyType", destination},
                                                         {"destinationCurrencyAmount", destinationAmount},
                                                         {"reason", reason}})));
}
WalletHandler::Answer<WalletBalance> WalletHandler::AddFunds(const TransactionParams& transaction) {
    return ReadBalance(Send(Post("add", transaction)));
}

}  // namespace Harrowen::Platform
