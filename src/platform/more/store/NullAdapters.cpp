/*
 * Writes charges and deliveries to the log without changing any balance, and answers the request
 * for a real-money product with an error.
 */
#include "platform/more/store/NullAdapters.h"

namespace Harrowen::Platform::Store {

bool NullCharger::SpendCurrencies(const CurrencyAmounts& currencies, const std::string&) {
    for (const auto& [type, amount] : currencies) {
        logger.LogInfo("NullCharger: spending currency " + type + " (amount: " + std::to_string(amount) + ")");
    }
    // Reports success although nothing was deducted; with false, PurchaseProvider would stop with
    // InsufficientCurrencies before it delivers anything.
    return true;
}

void NullContentGiver::Give(const Content& content) {
    // Content without an identification is logged with default ids instead of failing.
    const ContentIdentification of = content.Identification.value_or(ContentIdentification());
    logger.LogInfo("NullContentGiver: delivering content to player for order ID " + of.OrderIdentifier +
                   " and transaction ID " + of.TransactionIdentifier + "... (dummy)");
    for (const Item& item : content.Items) logger.LogInfo("NullContentGiver: Giving item " + item.ItemInfoId);
    for (const auto& [type, amount] : content.Currencies) {
        logger.LogInfo("NullContentGiver: Giving currency " + type + " (amount: " + std::to_string(amount) + ")");
    }
}

Engine::Task<Reply<std::string, Utilities::Error>> NullCallIapToAcquireCurrencyHook::CallIapToAcquireCurrencyHook(
    CurrencyAmounts) {
    co_return Reply<std::string, Utilities::Error>{{}, Utilities::Error{"NotImplemented", "Not implemented"}};
}

}  // namespace Harrowen::Platform::Store
