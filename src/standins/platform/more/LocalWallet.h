#pragma once

#include "platform/more/wallet/WalletHandler.h"
#include "standins/database/Database.h"
#include "standins/platform/LocalService.h"

namespace Stratolance {

/// The players' currencies, in "wallets.sqlite" in the folder. "wallets.json" sets the currencies, what new players
/// start with and the conversion rates; without it there are gems and coins.
class LocalWallet final : public LocalService {
public:
    explicit LocalWallet(const std::filesystem::path& folder);
    std::optional<Engine::HttpAnswer> Answer(const ServiceCall& call) override;

    // For LocalStore, which calls these within a transaction of its own

    /// The database with the balances.
    Database& Accounts() { return database; }
    /// Gives new players their starting balance. Does nothing for other players.
    void Open(const std::string& player);
    /// Return false if the player has too little, or if a balance would overflow. Some currencies may have changed by
    /// then, so roll back the transaction.
    bool Take(const std::string& player, const Harrowen::Platform::CurrencyAmounts& currencies);
    bool Give(const std::string& player, const Harrowen::Platform::CurrencyAmounts& currencies);

private:
    Engine::HttpAnswer Route(const ServiceCall& call);
    Engine::HttpAnswer Change(const std::string& operation, const ServiceCall& call);
    Engine::HttpAnswer Convert(const ServiceCall& call);
    bool Take(const std::string& player, const std::string& currency, int64_t amount);
    bool Give(const std::string& player, const std::string& currency, int64_t amount);
    Engine::Json BalanceOf(const std::string& player);
    template <class... Values>
    bool Write(const char* sql, const Values&... values) {
        const int64_t before = database.Changes();
        database.Run(sql, values...);
        return database.Changes() > before;
    }

    const Harrowen::Platform::WalletConfig config;
    const Harrowen::Platform::CurrencyConversionChart conversions{config.ConversionRates};
    Database database;
};

}  // namespace Stratolance
