#pragma once

#include "platform/services/popups/PopupController.h"

namespace Harrowen::Platform::Popups {

/// Drives a page that sells. Before it is loaded, the prices are written into it; while the player pays, it is hidden.
class OfferPopupController : public PopupController {
public:
    /// What differs from one kind of offer to the other, most of it for the analytics.
    struct Kind {
        const char *Category, *PriceLocalizationFailed, *IAPSuccess, *IAPFailed;
        /// Why a popup without products isn't shown.
        const char* NothingToSell;
        bool SellsOneProduct;
    };
    OfferPopupController(const IPopupData& popup, const PopupControllerServices& services, const Kind& kind)
        : PopupController(popup, services), kind(kind) {}

    void Load() override;

protected:
    bool ExecuteCommand(const WebViewMessage& message) override;
    int Retries() const override { return 0; }

private:
    /// Empty when the popup can be shown.
    std::string WritePrices();
    bool AreOffersValid();
    /// Counting from 1, as the page names it.
    int ChosenOffer(const WebViewMessage& message) const;
    Engine::Task<> Buy(size_t index);
    void SendOfferEvent(const char* name, AnalyticsParameters parameters = {}) const;

    const Kind kind;
    /// As the player sees them, in the order of the products.
    std::vector<std::string> localizedPrices;
    bool isOfferValidated = false;
};

class PersonalOfferPopupController final : public OfferPopupController {
public:
    PersonalOfferPopupController(const IPopupData& popup, const PopupControllerServices& services);
};

class DecoyOfferPopupController final : public OfferPopupController {
public:
    DecoyOfferPopupController(const IPopupData& popup, const PopupControllerServices& services);
};

}  // namespace Harrowen::Platform::Popups
