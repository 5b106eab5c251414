#pragma once

#include "platform/more/wallet/WalletHandler.h"
#include "standins/database/Database.h"
#include "standins/platform/LocalService.h"

namespace Stratolance {

/// The players' currencies, in "wallets.sqlite" of the folder. Which ones there are, what new players have and what is
/// converted how stands in "wallets.json", as the game gets it; without that file there are gems and coins.
class LocalWallet final : public LocalService {
public:
    explicit LocalWallet(const std::filesystem::path& folder);
    std::optional<Engine::HttpAnswer> Answer(const ServiceCall& call) override;

    // For the store, within a transaction of its own

    /// The file with the balances.
    Database& Accounts() { return database; }
    /// A new player gets what he begins with.
    void Open(const std::string& player);
    /// Whether there was enough, or room, for all of it; else the transaction has to be undone.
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
