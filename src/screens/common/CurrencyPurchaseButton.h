#pragma once

#include <functional>
#include <string>

#include "engine/ui/Control.h"

namespace Stratolance {

/// Sells for either of the game's own currencies: one button for each in which there is a price.
class CurrencyPurchaseButton final : public Engine::Component {
public:
    struct Price {
        int64_t hard = 0, soft = 0;
    };
    struct SetupOptions {
        bool showWhenCostIsZero = false;
        /// False leaves the buttons as the layout has them.
        bool showOneButtonPerCurrency = true;
        std::string buttonTitle;
    };
    /// Gets the currency that was chosen, "soft" or "hard". Replaces the one before.
    using PurchaseHandler = std::function<void(const std::string& currency)>;

    void Setup(const Price& price, PurchaseHandler handler) { Setup(price, std::move(handler), {}); }
    void Setup(const Price& price, PurchaseHandler handler, SetupOptions newOptions);
    void SetPrice(const Price& price);
    void SetBlocked(bool blocked);

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { clicks.Clear(); }

private:
    void Show(Engine::Button& button, const char* currency, int64_t price);
    void Purchase(const char* currency);

    Engine::Ref<Engine::Button> softButton, hardButton;
    SetupOptions options;
    PurchaseHandler onPurchase;
    Engine::Subscriptions clicks;
};

}  // namespace Stratolance
