#pragma once

#include "platform/services/popups/PopupController.h"

namespace Harrowen::Platform::Popups {

/// Controls a page that sells something. Writes the prices into the page before it is loaded, and hides it while the
/// player pays.
class OfferPopupController : public PopupController {
public:
    /// Differences between the kinds of offers. The first members are names for analytics events.
    struct Kind {
        const char *Category, *PriceLocalizationFailed, *IAPSuccess, *IAPFailed;
        /// The error, one of ShowPopupErrors, if a popup has no products.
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
    /// Writes the prices into the page. Returns one of ShowPopupErrors, or an empty text if the popup can be shown.
    std::string WritePrices();
    bool AreOffersValid();
    /// Returns the number of the product that the player chose, counted from 1. Less than 1 if the message is invalid.
    int ChosenOffer(const WebViewMessage& message) const;
    void OnOfferInAppProcessed(size_t index, bool isPaid);
    void SendOfferEvent(const char* name, AnalyticsParameters parameters = {}) const;

    const Kind kind;
    /// Prices as shown to the player, in the order of the products.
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
