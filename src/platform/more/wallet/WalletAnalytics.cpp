/*
 * Builds a protobuf event for each kind of balance change and hands it to the game's analytics.
 * The public methods share one path: Fill writes the amount, the balance and the reason of a
 * transaction, and Send delivers the finished event. No state is kept between calls, so the caller
 * supplies the balance that belongs to the event.
 */
#include "platform/more/wallet/WalletAnalytics.h"

#include "protocol/platform/analytics/convert_currency.pb.h"
#include "protocol/platform/analytics/currencies_balance.pb.h"
#include "protocol/platform/analytics/earn_currency.pb.h"
#include "protocol/platform/analytics/spend_currency.pb.h"

namespace Harrowen::Platform {

namespace Catalog = catalog::modules::wallet;

namespace {

// The amount carries no sign for the direction. Whether it was earned or spent follows only from
// the event field that holds the transaction.
void Fill(Catalog::Transaction& transaction, const Currency& currency, int64_t balance, const std::string& reason) {
    transaction.set_currency_type(currency.Type);
    transaction.set_amount(currency.Amount);
    transaction.set_balance(balance);
    transaction.set_kind(reason);
}

}  // namespace

// The lock keeps the analytics object alive during the call. If it is already gone, the event is
// dropped silently.
void WalletAnalytics::Send(const google::protobuf::Message& event) const {
    if (const auto living = analytics.lock()) living->SendMessage(event, false);
}

void WalletAnalytics::EarnCurrency(const Currency& earned, int64_t balance, const std::string& reason) const {
    Catalog::EarnCurrency event;
    Fill(*event.mutable_earn_transaction(), earned, balance, reason);
    Send(event);
}
void WalletAnalytics::SpendCurrency(const Currency& spent, int64_t balance, const std::string& reason) const {
    Catalog::SpendCurrency event;
    Fill(*event.mutable_spend_transaction(), spent, balance, reason);
    Send(event);
}
// One event holds both sides, so a conversion isn't reported as separate spending and earning.
// Paying 50 of the source for 10 of the target fills the spend transaction with 50 and the earn
// transaction with 10.
void WalletAnalytics::ConvertCurrency(const ConversionPair& conversion, int64_t sourceBalance,
                                      int64_t destinationBalance, const std::string& reason) const {
    Catalog::ConvertCurrency event;
    Fill(*event.mutable_spend_transaction(), conversion.Source, sourceBalance, reason);
    Fill(*event.mutable_earn_transaction(), conversion.Target, destinationBalance, reason);
    Send(event);
}
void WalletAnalytics::CurrenciesBalance(const CurrencyAmounts& balances) const {
    Catalog::CurrenciesBalance event;
    for (const auto& [type, amount] : balances) {
        auto& currency = *event.add_balances();
        currency.set_currency_type(type);
        currency.set_amount(amount);
    }
    Send(event);
}

}  // namespace Harrowen::Platform
