/*
 * Keeps a balance per player and currency and answers the wallet calls. Answer opens a
 * transaction, makes sure that the player has balance rows and lets Route read or change them; a
 * status other than 200 leaves the transaction uncommitted. Changes end in the single-currency
 * Take and Give, which check and update a row in one statement. LocalStore uses the same methods
 * and database within its own transactions.
 */
#include "standins/platform/more/LocalWallet.h"

#include <algorithm>

#include "engine/base/Files.h"

namespace Stratolance {
namespace {

using Engine::HttpAnswer;
using Engine::Json;
using Harrowen::Platform::CurrencyAmounts;
using Harrowen::Platform::WalletBalance;
using Harrowen::Platform::WalletConfig;

// The "done" table holds the idempotency keys of changes that were committed. It stores no
// answers, as a repeated call is answered with the current balance.
constexpr const char* WalletSchema = R"(
CREATE TABLE IF NOT EXISTS balance(player TEXT, currency TEXT, amount INTEGER, PRIMARY KEY(player, currency))
    WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS done(player TEXT, key TEXT, PRIMARY KEY(player, key)) WITHOUT ROWID;
)";

// The file replaces the defaults as a whole; the two aren't merged.
WalletConfig ReadWalletConfig(const std::filesystem::path& folder) {
    const auto file = folder / "wallets.json";
    const auto text = folder.empty() ? std::nullopt : Engine::ReadFile(file);
    if (text) return Engine::FromJson<WalletConfig>(Engine::ParseJson(*text, file.string()));
    return {{{"gems", {"gems", 0}}, {"coins", {"coins", 0}}}, {{"gems", "coins", 100}}};
}

}  // namespace

// An empty folder is passed on as it is, because appending the name would give a "wallets.sqlite"
// in the working directory.
LocalWallet::LocalWallet(const std::filesystem::path& folder)
    : config(ReadWalletConfig(folder)), database(folder.empty() ? folder : folder / "wallets.sqlite", WalletSchema) {}

std::optional<HttpAnswer> LocalWallet::Answer(const ServiceCall& call) {
    if (!call.Is("v1/wallet/**")) return std::nullopt;
    if (call.player.empty()) return Refuse(401, "wrong player or token");
    Database::Transaction transaction(database);
    Open(call.player);
    HttpAnswer answer = Route(call);
    // The idempotency key is written in this transaction too, so a refused change forgets its key
    // and can be repeated with it.
    if (answer.status == 200) transaction.Commit();
    return answer;
}

// Existing rows are ignored, so a balance is never reset. A currency added to the config later
// reaches old players with their next call.
void LocalWallet::Open(const std::string& player) {
    for (const auto& [type, currency] : config.CurrencyTypes) {
        database.Run("INSERT OR IGNORE INTO balance VALUES(?, ?, ?)", player, type, currency.Amount);
    }
}

HttpAnswer LocalWallet::Route(const ServiceCall& call) {
    // "v1/wallet" has two parts and gives an empty operation, which asks for the balance;
    // "v1/wallet/add" gives "add".
    const std::string operation = call.path.size() == 3 ? call.path[2] : "";
    if (call.path.size() > 3) return Refuse(404, "no such route");
    if (call.http.method == "POST") return Change(operation, call);
    if (operation.empty()) return Reply({{"walletBalance", BalanceOf(call.player)}});
    if (operation == "conversions") return Reply({{"conversionRates", Engine::ToJson(config.ConversionRates)}});
    if (operation == "init") {
        // The config is sent as JSON text inside a string, the balance as an object.
        return Reply({{"walletConfigJson", Engine::ToJsonText(config)}, {"walletBalance", BalanceOf(call.player)}});
    }
    return Refuse(404, "no such route");
}

HttpAnswer LocalWallet::Change(const std::string& operation, const ServiceCall& call) {
    const std::string key(call.http.Header("Idempotency-Key"));
    // The insert changes no row if the player has used the key before, and Write then returns
    // false. Keys are shared by the operations, so a key used for "add" also stops a "deduct".
    const bool isRepeated = !key.empty() && !Write("INSERT OR IGNORE INTO done VALUES(?, ?)", call.player, key);
    if (isRepeated) return Reply({{"walletBalance", BalanceOf(call.player)}});  // the client missed the first answer
    if (operation == "convert") return Convert(call);
    if (operation != "deduct" && operation != "add") return Refuse(404, "no such route");
    const auto currencies = Engine::FromJson<CurrencyAmounts>(call.body.value("currencies", Json::object()));
    if (operation == "add" ? !Give(call.player, currencies) : !Take(call.player, currencies)) {
        return Refuse(402, "not enough, or no such currency");
    }
    return Reply({{"walletBalance", BalanceOf(call.player)}});
}

// The caller names the amount to receive, and the price in the source currency is worked out from
// it. A missing amount becomes -1 and is refused.
HttpAnswer LocalWallet::Convert(const ServiceCall& call) {
    const std::string source = TextOf(call.body, "sourceCurrencyType");
    const std::string destination = TextOf(call.body, "destinationCurrencyType");
    const auto amount = Engine::FromJson<int64_t>(call.body.value("destinationCurrencyAmount", Json(-1)));
    if (amount < 0) return Refuse(400, "no valid amount");
    const auto price = conversions.GetPriceForAmount(source, destination, amount);
    if (!price) return Refuse(400, "no such conversion");
    // If the destination can't take the amount, the source has already been reduced; the refusal
    // keeps Answer from committing that.
    if (!Take(call.player, source, *price) || !Give(call.player, destination, amount)) return Refuse(402, "not enough");
    return Reply({{"walletBalance", BalanceOf(call.player)}});
}

// Stops at the first currency that fails. An empty list succeeds, so something without a price in
// currencies passes.
bool LocalWallet::Take(const std::string& player, const CurrencyAmounts& currencies) {
    return std::ranges::all_of(currencies,
                               [&](const auto& currency) { return Take(player, currency.first, currency.second); });
}
bool LocalWallet::Give(const std::string& player, const CurrencyAmounts& currencies) {
    return std::ranges::all_of(currencies,
                               [&](const auto& currency) { return Give(player, currency.first, currency.second); });
}
// A negative amount would raise the balance, hence the first check. With a balance of 10, taking
// 10 leaves 0, while taking 11 matches no row and returns false, as does an unknown currency.
// Taking 0 succeeds if the row exists.
bool LocalWallet::Take(const std::string& player, const std::string& currency, int64_t amount) {
    return amount >= 0 &&
           Write("UPDATE balance SET amount = amount - ?3 WHERE player = ?1 AND currency = ?2 AND amount >= ?3", player,
                 currency, amount);
}
// The limit is the largest int64_t. Subtracting from it avoids an overflow within the check
// itself: a balance 5 below the limit accepts 5 but not 6.
bool LocalWallet::Give(const std::string& player, const std::string& currency, int64_t amount) {
    return amount >= 0 && Write(
                              "UPDATE balance SET amount = amount + ?3 "
                              "WHERE player = ?1 AND currency = ?2 AND amount <= 9223372036854775807 - ?3",
                              player, currency, amount);
}

// Starts from the configured currencies, whose amounts are the starting ones, and overwrites them
// with the stored balances.
Json LocalWallet::BalanceOf(const std::string& player) {
    WalletBalance balance{config.CurrencyTypes};
    for (auto& [type, currency] : balance.Currencies) {
        auto rows = database.Run("SELECT amount FROM balance WHERE player = ? AND currency = ?", player, type);
        if (rows.Next()) currency.Amount = rows.Number(0);
    }
    return Engine::ToJson(balance);
}

}  // namespace Stratolance
