#pragma once

#include <memory>
#include <optional>

#include "platform/core/logging/PlatformLogger.h"
#include "platform/services/popups/Popup.h"

namespace Harrowen::Platform::Popups {

class AnalyticsController;
class IOffersManager;
class IPopupController;
class IResourcesManager;
class IWebViewController;

struct RemoteImageData {
    /// What stands for it in the page, without the double braces.
    std::string ImageKey;
    std::string ImageUrl;
    /// Its file in the popup's folder, perhaps behind "resources/".
    std::string ImageName;
};

/// Something that an offer popup sells, and how much of it is left on this device.
struct ProductData {
    std::string Id;
    /// Of the device's store.
    std::string Sku;
    std::string Type;
    /// 0 or less: without limit.
    int InitialSupply = 0;
    int Supply = 0;
};

/// What the controller of a popup works with; all of it outlives the controller.
struct PopupControllerServices {
    IWebViewController& View;
    IResourcesManager& Resources;
    /// Null when nothing can be sold.
    IOffersManager* Offers;
    const AnalyticsController& Analytics;
    PlatformLogger Logger;
    PlatformThreading Threading;
};

/// A popup as this device works with it. Each kind has a controller of its own for its page.
class IPopupData {
public:
    explicit IPopupData(const Popup& popup);
    virtual ~IPopupData() = default;

    std::string Id;
    /// With placeholders for pictures and prices.
    std::string Html;
    std::string HashHtml, Metadata, OfferId;
    std::vector<RemoteImageData> Images;
    /// Empty for an announcement.
    std::vector<ProductData> Offers;
    /// None: no limit.
    std::optional<Engine::DateTime> StartDate, EndDate;
    int CloseBlockTimeInSeconds = 0;

    virtual std::string Category() const = 0;
    /// The same one until it is reset.
    std::shared_ptr<IPopupController> CreateController(const PopupControllerServices& services);
    const std::shared_ptr<IPopupController>& Controller() const { return controller; }
    void ResetController() { controller = nullptr; }
    Popup ToPopupEntity() const;

protected:
    virtual std::shared_ptr<IPopupController> MakeController(const PopupControllerServices& services) = 0;

private:
    std::shared_ptr<IPopupController> controller;
};

/// An announcement: it sells nothing.
class SimplePopupData final : public IPopupData {
public:
    explicit SimplePopupData(const Popup& popup) : IPopupData(popup) { Offers.clear(); }
    std::string Category() const override { return Popup::PopupCategoryAnnouncements; }

private:
    std::shared_ptr<IPopupController> MakeController(const PopupControllerServices& services) override;
};

/// By the popup's category. Null for one that this version doesn't know, which the analytics hear of.
std::shared_ptr<IPopupData> CreatePopupDataObject(const Popup& popup, const AnalyticsController& analytics);

}  // namespace Harrowen::Platform::Popups
