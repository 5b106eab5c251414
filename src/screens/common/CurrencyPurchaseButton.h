#pragma once

#include <functional>
#include <string>

#include "engine/ui/Control.h"

namespace Stratolance {

/// Sells something for either of the game's own currencies: shows one button for each currency that has a price.
class CurrencyPurchaseButton final : public Engine::Component {
public:
    struct Price {
        int64_t hard = 0, soft = 0;
    };
    struct SetupOptions {
        bool showWhenCostIsZero = false;
        /// If false, both buttons keep the visibility that the layout gives them.
        bool showOneButtonPerCurrency = true;
        std::string buttonTitle;
    };
    /// Called with the currency that the player chose, "soft" or "hard". Each call of Setup replaces the handler.
    using PurchaseHandler = std::function<void(const std::string& currency)>;

    void Setup(const Price& price, PurchaseHandler handler) { Setup(price, std::move(handler), {}); }
    void Setup(const Price& price, PurchaseHandler handler, SetupOptions newOptions);
    void SetPrice(const Price& price);
    void SetBlocked(bool blocked);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    void Show(Engine::Button& button, const char* currency, int64_t price);
    void Purchase(const char* currency);

    Engine::Ref<Engine::Button> softButton, hardButton;
    SetupOptions options;
    PurchaseHandler onPurchase;
};

}  // namespace Stratolance
