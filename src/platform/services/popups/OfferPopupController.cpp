/*
 * Prepares and sells the products of a popup in two passes through Load(). The first has the
 * offers manager validate the products and supply their prices, writes these into the page, and
 * asks through an event to be loaded again; the second loads the page. A tap on a buy button
 * reaches ExecuteCommand, which hides the page and starts the purchase. The answer then either
 * closes the popup or brings the page back. Both kinds of offers share this code and differ in the
 * values of their Kind.
 */
#include "platform/services/popups/OfferPopupController.h"

#include "engine/base/Format.h"
#include "platform/services/popups/IOffersManager.h"
#include "platform/services/popups/OfferPopupData.h"
#include "platform/services/popups/ShowPopupErrors.h"

namespace Harrowen::Platform::Popups {
namespace {

constexpr OfferPopupController::Kind PersonalOffer{"personal",
                                                   AnalyticsEvents::PersonalOfferPriceLocalizationFailed,
                                                   AnalyticsEvents::PersonalOfferIAPSuccess,
                                                   AnalyticsEvents::PersonalOfferIAPFailed,
                                                   ShowPopupErrors::OfferNotAvailable,
                                                   true};
constexpr OfferPopupController::Kind DecoyOffer{"decoy",
                                                AnalyticsEvents::DecoyOfferPriceLocalizationFailed,
                                                AnalyticsEvents::DecoyOfferIAPSuccess,
                                                AnalyticsEvents::DecoyOfferIAPFailed,
                                                ShowPopupErrors::OfferError,
                                                false};

}  // namespace

void OfferPopupController::SendOfferEvent(const char* name, AnalyticsParameters parameters) const {
    parameters[EventParamKey::PopupCategory] = kind.Category;
    SendEvent(name, std::move(parameters));
}

void OfferPopupController::Load() {
    isInitialized = true;
    // Set only after the prices were written, so this is the second pass. After a failure it is
    // still false, and another Load() validates everything again.
    if (isOfferValidated) return LoadPage();
    if (!services.Offers || !services.Offers->IsOffersAvailable()) {
        services.Logger.LogError(std::string("configuration error: you should set up the Purchases sdk in order to "
                                             "use ") +
                                 kind.Category + " offers.");
        return Fail(ShowPopupErrors::NullOfferExecutor);
    }
    // WritePrices() reads the first product without a check of its own, so an empty popup must
    // stop here.
    if (popup.Offers.empty()) {
        services.Logger.LogError("error when trying to show offer popup: offer not available.");
        return Fail(kind.NothingToSell);
    }
    OnProcessHalted();
    const std::string problem = WritePrices();
    if (!problem.empty()) return Fail(problem);
    // Must be set before the event: a handler that calls Load() at once would otherwise start the
    // validation again instead of loading the page.
    isOfferValidated = true;
    OnRequestedToBeProcessed();
}

bool OfferPopupController::AreOffersValid() {
    if (kind.SellsOneProduct && popup.Offers.size() != 1) return false;
    const std::vector<bool> valid = services.Offers->ValidateOffers(popup);
    // One refused product makes the whole popup invalid: {true, false, true} gives false. An empty
    // answer counts as valid.
    return std::ranges::find(valid, false) == valid.end();
}

std::string OfferPopupController::WritePrices() {
    AnalyticsParameters validated;
    if (kind.SellsOneProduct) validated[EventParamKey::OfferId] = popup.Offers[0].Sku;
    if (!AreOffersValid()) {
        services.Logger.LogError("failed to validate offer - " + popup.Offers[0].Id);
        SendOfferEvent(AnalyticsEvents::OfferValidationFailed, validated);
        return ShowPopupErrors::OfferError;
    }
    SendOfferEvent(AnalyticsEvents::OfferValidationSuccess, validated);
    // A failed attempt may have left prices behind. After a failure at the third product two
    // remain, and without this the next attempt would name its first placeholder offer-price-3.
    localizedPrices.clear();
    Texts texts;
    for (const ProductData& product : popup.Offers) {
        const std::string price = services.Offers->GetLocalizedPriceFromSku(product.Sku);
        if (price.empty()) {
            services.Logger.LogError("failed to retrieve localized price from - " + product.Sku);
            AnalyticsParameters failed{{EventParamKey::OfferId, product.Sku}};
            // The number of prices found so far is the position of the failing product, counted
            // from 0: if the third one has no price, this is "2".
            if (!kind.SellsOneProduct) failed[EventParamKey::OrderId] = std::to_string(localizedPrices.size());
            SendOfferEvent(kind.PriceLocalizationFailed, failed);
            return ShowPopupErrors::OfferPriceNotFoundError;
        }
        localizedPrices.push_back(price);
        texts["{{offer-price-" + std::to_string(localizedPrices.size()) + "}}"] = price;
    }
    // Players must see what they pay, so don't show the popup if the prices can't be written into its page.
    return services.Resources.TransformPopup(popup, texts, 0) ? "" : ShowPopupErrors::ResourceNotAvailable;
}

int OfferPopupController::ChosenOffer(const WebViewMessage& message) const {
    if (kind.SellsOneProduct) return 1;
    const std::string* index = message.Args.Find("offerIndex");
    // A missing argument gives -1 and one that isn't a number gives 0. Both are below 1 and thus
    // refused, but the order id in the event tells them apart.
    return index ? Engine::ParseInteger<int>(*index).value_or(0) : -1;
}

bool OfferPopupController::ExecuteCommand(const WebViewMessage& message) {
    if (message.Path != WebViewMessage::BuyOfferMessage) return false;
    const int chosen = ChosenOffer(message);
    const std::string order = kind.SellsOneProduct ? "0" : std::to_string(chosen);
    // The test for less than 1 comes first, so no negative number is converted to size_t. With
    // three products, 1 to 3 pass, and 3 becomes index 2 below.
    if (chosen < 1 || size_t(chosen) > popup.Offers.size()) {
        // Keep the page open: nothing would show it again.
        SendOfferEvent(AnalyticsEvents::ClickBuyButtonFailed,
                       {{EventParamKey::OrderId, order}, {EventParamKey::Reason, "null-offer"}});
        return true;
    }
    // OnHide isn't raised yet, because the popup isn't finished: the page returns if the payment
    // fails.
    Hide(false);
    SendOfferEvent(AnalyticsEvents::ClickBuyButtonSuccess, {{EventParamKey::OrderId, order}});
    const size_t index = size_t(chosen) - 1;
    // A match may begin while the player pays. That destroys the popup and this controller, but the purchase continues.
    services.Offers->BuyOffer(popup, popup.Offers[index], [self = Engine::Ref(this), index](bool isPaid) {
        if (self) self->OnOfferInAppProcessed(index, isPaid);
    });
    return true;
}

void OfferPopupController::OnOfferInAppProcessed(size_t index, bool isPaid) {
    const ProductData& product = popup.Offers[index];
    // The index fits both lists, since LoadPage() is only called here after WritePrices() has
    // stored one price for each product.
    AnalyticsParameters sold{{EventParamKey::OfferId, product.Id},
                             {EventParamKey::SKU, product.Sku},
                             {EventParamKey::Price, localizedPrices[index]}};
    if (!isPaid) sold[EventParamKey::Reason] = "received-false-from-game";
    SendOfferEvent(isPaid ? kind.IAPSuccess : kind.IAPFailed, std::move(sold));
    if (isPaid) {
        Hide(true);
    } else {
        services.View.Show();
    }
}

PersonalOfferPopupController::PersonalOfferPopupController(const IPopupData& popup,
                                                           const PopupControllerServices& services)
    : OfferPopupController(popup, services, PersonalOffer) {}

DecoyOfferPopupController::DecoyOfferPopupController(const IPopupData& popup, const PopupControllerServices& services)
    : OfferPopupController(popup, services, DecoyOffer) {}

std::shared_ptr<IPopupController> PersonalOfferPopupData::MakeController(const PopupControllerServices& services) {
    return std::make_shared<PersonalOfferPopupController>(*this, services);
}

std::shared_ptr<IPopupController> DecoyOfferPopupData::MakeController(const PopupControllerServices& services) {
    return std::make_shared<DecoyOfferPopupController>(*this, services);
}

}  // namespace Harrowen::Platform::Popups
