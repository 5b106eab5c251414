#pragma once

#include "platform/api/Error.h"
#include "platform/core/networking/PlatformNetworking.h"
#include "platform/more/wallet/CurrencyConversion.h"
#include "platform/more/wallet/WalletTypes.h"

namespace Harrowen::Platform {

/// The game's configuration on the wallet service.
struct WalletConfig {
    /// Currencies by type. Amount is what a new player gets.
    Engine::OrderedMap<std::string, WalletCurrency> CurrencyTypes;
    std::vector<WalletConversionDefinition> ConversionRates;
    void Describe(Engine::Fields& fields) {
        fields("currencyTypes", CurrencyTypes)("conversionRates", ConversionRates);
    }
};

struct WalletInitializationData {
    Platform::WalletBalance WalletBalance;
    Platform::WalletConfig WalletConfig;
};

/// Sends the requests to the wallet service one after another, so that a later answer never contains an older balance.
class WalletHandler : public Engine::Object {
public:
    explicit WalletHandler(PlatformNetworking networking) : networking(std::move(networking)) {}

    std::string PlayerId() const { return networking.PlayerId(); }

    /// Failures have the code "NetworkResponseError".
    template <class Value>
    using Answer = Engine::Task<Reply<Value, Utilities::Error>>;
    Answer<WalletInitializationData> Initialize();
    Answer<WalletBalance> GetWalletBalance();
    Answer<std::vector<WalletConversionDefinition>> GetConversionRates();
    Answer<WalletBalance> DeductFunds(const TransactionParams& transaction);
    Answer<WalletBalance> ConvertFunds(const std::string& source, const std::string& destination,
                                       int64_t destinationAmount, const std::string& reason);
    /// Allowed only for games in development.
    Answer<WalletBalance> AddFunds(const TransactionParams& transaction);

private:
    PlatformRequest Get(std::initializer_list<std::string_view> path) const;
    PlatformRequest Post(std::string_view operation, const Engine::Json& body) const;
    PlatformRequest Post(std::string_view operation, const TransactionParams& transaction) const;
    Engine::Task<PlatformResponse> Send(PlatformRequest request);
    Engine::Task<PlatformResponse> SendAfter(Engine::Task<PlatformResponse> before, PlatformRequest request);
    static Answer<WalletBalance> ReadBalance(Engine::Task<PlatformResponse> sent);

    const PlatformNetworking networking;
    Engine::Task<PlatformResponse> last;
};

}  // namespace Harrowen::Platform
