#pragma once

#include "analytics/AnalyticsManager.h"
#include "engine/base/Format.h"

namespace Stratolance {

/// With as many digits as read back as the same number, for ratings and times.
inline std::string ExactText(double value) {
    return Engine::FormatValue(value).ToString("R");
}

/// An event that is put together from its parameters:
///     AnalyticsEvent("FreeItemClaimed")("ItemType", type)("Amount", amount).Send();
class AnalyticsEvent {
public:
    explicit AnalyticsEvent(std::string id) : id(std::move(id)) {}

    /// Numbers without grouping, truths as "True" and "False". A second value of the same name replaces the first.
    AnalyticsEvent& operator()(const std::string& key, const Engine::FormatValue& value) {
        parameters[key] = value.ToString();
        return *this;
    }
    AnalyticsEvent& operator()(const AnalyticsPayment& payment) {
        return (*this)("Price", payment.price)("Currency", payment.currency)("PlayerCurrencyBeforePurchase",
                                                                             payment.balanceBefore);
    }
    /// Who the player is.
    AnalyticsEvent& AddUserInformation();
    void Send() const { AnalyticsManager::LogEvent(id, parameters); }

    /// Its parameters as the value of another one: "ItemType:decal|Amount:1"
    std::string ToText() const;
    /// "first:1|second:2.5"
    static std::string ListOf(const Engine::OrderedMap<std::string, double>& amounts);

private:
    std::string id;
    Dravo::AnalyticsParameters parameters;
};

}  // namespace Stratolance
