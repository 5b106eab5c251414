#pragma once

#include "analytics/AnalyticsManager.h"
#include "engine/base/Format.h"

namespace Stratolance {

/// Formats a number with enough digits to read back exactly the same value. Use it for ratings and times.
inline std::string ExactText(double value) {
    return Engine::FormatValue(value).ToString("R");
}

/// Builds an event from its parameters and sends it:
///     AnalyticsEvent("FreeItemClaimed")("ItemType", type)("Amount", amount).Send();
class AnalyticsEvent {
public:
    explicit AnalyticsEvent(std::string id) : id(std::move(id)) {}

    /// Adds a parameter. Numbers are written without thousands separators, bools as "True" and "False". If the name is
    /// already used, the value is replaced.
    AnalyticsEvent& operator()(const std::string& key, const Engine::FormatValue& value) {
        parameters[key] = value.ToString();
        return *this;
    }
    AnalyticsEvent& operator()(const AnalyticsPayment& payment) {
        return (*this)("Price", payment.price)("Currency", payment.currency)("PlayerCurrencyBeforePurchase",
                                                                             payment.balanceBefore);
    }
    /// Adds the player's tier, clan, XP, league and rank.
    AnalyticsEvent& AddUserInformation();
    void Send() const { AnalyticsManager::LogEvent(id, parameters); }

    /// Returns all parameters as one string, such as "ItemType:decal|Amount:1", to use as a parameter of another event.
    std::string ToText() const;
    /// Returns the amounts as one string, such as "first:1|second:2.5".
    static std::string ListOf(const Engine::OrderedMap<std::string, double>& amounts);

private:
    std::string id;
    Dravo::AnalyticsParameters parameters;
};

}  // namespace Stratolance
