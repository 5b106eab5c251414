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
    /// Name of the picture's placeholder in the page, without the double braces.
    std::string ImageKey;
    std::string ImageUrl;
    /// File name in the popup's folder. A leading "resources/" is ignored.
    std::string ImageName;
};

/// A product that a popup sells.
struct ProductData {
    std::string Id;
    /// Product id in the device's store.
    std::string Sku;
    std::string Type;
    /// Unlimited if 0 or less.
    int InitialSupply = 0;
    int Supply = 0;
};

/// Services that the controller of a popup uses. All must outlive it.
struct PopupControllerServices {
    IWebViewController& View;
    IResourcesManager& Resources;
    /// Null if the game sells nothing.
    IOffersManager* Offers;
    const AnalyticsController& Analytics;
    PlatformLogger Logger;
    PlatformThreading Threading;
};

/// A popup that is ready to be shown on this device. Each kind of popup has its own class and its own controller.
class IPopupData {
public:
    explicit IPopupData(const Popup& popup);
    virtual ~IPopupData() = default;

    std::string Id;
    /// Source of the page, with placeholders for pictures and prices.
    std::string Html;
    std::string HashHtml, Metadata, OfferId;
    std::vector<RemoteImageData> Images;
    /// Products that the popup sells. Empty for an announcement.
    std::vector<ProductData> Offers;
    /// Unset if there is no limit.
    std::optional<Engine::DateTime> StartDate, EndDate;
    int CloseBlockTimeInSeconds = 0;

    virtual std::string Category() const = 0;
    /// Returns whether the time is between the popup's start and end.
    bool IsActive() const;
    /// Creates the controller, or returns the existing one. ResetController() discards it.
    std::shared_ptr<IPopupController> CreateController(const PopupControllerServices& services);
    const std::shared_ptr<IPopupController>& Controller() const { return controller; }
    void ResetController() { controller = nullptr; }
    Popup ToPopupEntity() const;

protected:
    virtual std::shared_ptr<IPopupController> MakeController(const PopupControllerServices& services) = 0;

private:
    std::shared_ptr<IPopupController> controller;
};

/// An announcement, which sells nothing.
class SimplePopupData final : public IPopupData {
public:
    explicit SimplePopupData(const Popup& popup) : IPopupData(popup) { Offers.clear(); }
    std::string Category() const override { return Popup::PopupCategoryAnnouncements; }

private:
    std::shared_ptr<IPopupController> MakeController(const PopupControllerServices& services) override;
};

/// Creates the object for the popup's category. If this version doesn't know the category, returns null and sends an
/// analytics event.
std::shared_ptr<IPopupData> CreatePopupDataObject(const Popup& popup, const AnalyticsController& analytics);

}  // namespace Harrowen::Platform::Popups
