/*
 * Turns the service's Popup into an object that can be shown, and back into a Popup.
 * CreatePopupDataObject() chooses the class by category, and the shared base constructor parses
 * the dates and copies the pictures and products. Each object makes its controller on first use
 * and keeps it, while the controller refers back to the object.
 */
#include "platform/services/popups/PopupData.h"

#include "libs/clock/LocalTime.h"
#include "platform/services/popups/AnalyticsEvents.h"
#include "platform/services/popups/OfferPopupData.h"
#include "platform/services/popups/PopupController.h"

namespace Harrowen::Platform::Popups {
namespace {

std::string LocalText(const std::optional<Engine::DateTime>& date, Engine::DateTime none) {
    // Only a real date is converted to local time. The substitute for a missing one is written as
    // it is.
    return (date ? Dravo::LocalTime::FromUtc(*date) : none).ToString();
}

}  // namespace

IPopupData::IPopupData(const Popup& popup)
    : Id(popup.Identifier),
      Html(popup.Html),
      HashHtml(popup.HashHtml),
      Metadata(popup.Metadata),
      OfferId(popup.OfferIdentifier),
      StartDate(Dravo::LocalTime::Parse(popup.StartDate)),
      EndDate(Dravo::LocalTime::Parse(popup.EndDate)),
      CloseBlockTimeInSeconds(popup.CloseBlockTimeInSeconds) {
    // An empty end date simply means no limit. Text that can't be parsed has the same effect, so
    // it is logged.
    if (!EndDate && !popup.EndDate.empty()) {
        Engine::Log(Engine::LogLevel::Warning, "[Popups] The popup " + Id + " never ends, because its endDate \"" +
                                                   popup.EndDate + "\" isn't a date such as 2026-12-31T20:00:00Z");
    }
    // The service's `key` becomes the file name, and its `templateKey` becomes the name of the
    // placeholder.
    for (const PopupImage& image : popup.Images) Images.push_back({image.templateKey, image.url, image.key});
    for (const PopupProduct& product : popup.Products) {
        Offers.push_back({product.Id, product.Price.SKU, product.Type, product.InitialSupply, product.Supply});
    }
}

bool IPopupData::IsActive() const {
    const Engine::DateTime now = Engine::World::Current().Time().UtcNow();
    // Both limits are inclusive: a popup that ends at 12:00:00 is still active at exactly that
    // time.
    return (!StartDate || now >= *StartDate) && (!EndDate || now <= *EndDate);
}

std::shared_ptr<IPopupController> IPopupData::CreateController(const PopupControllerServices& services) {
    // The services matter only for the first call. Later calls return the same controller and
    // ignore them until ResetController() is called.
    if (!controller) controller = MakeController(services);
    return controller;
}

Popup IPopupData::ToPopupEntity() const {
    Popup popup;
    popup.Identifier = Id;
    popup.OfferIdentifier = OfferId;
    popup.HashHtml = HashHtml;
    popup.Html = Html;
    for (const RemoteImageData& image : Images) {
        popup.Images.push_back({image.ImageName, image.ImageUrl, image.ImageKey});
    }
    // Comes from the class, so a popup that arrived without a category leaves as an announcement.
    popup.Category = Category();
    popup.Metadata = Metadata;
    for (const ProductData& offer : Offers) {
        // The values are matched by position, and Supply comes before InitialSupply here, the
        // reverse of ProductData. The empty braces stand for details that ProductData doesn't
        // keep.
        popup.Products.push_back(
            {offer.Id, offer.Type, offer.Supply, offer.InitialSupply, {offer.Sku, {}}, {}, {}, {}});
    }
    popup.StartDate = LocalText(StartDate, Engine::DateTime::MinValue());
    popup.EndDate = LocalText(EndDate, Engine::DateTime::MaxValue());
    popup.CloseBlockTimeInSeconds = CloseBlockTimeInSeconds;
    return popup;
}

std::shared_ptr<IPopupController> SimplePopupData::MakeController(const PopupControllerServices& services) {
    // The controller keeps a reference to this object, so whoever holds the controller must keep
    // the object alive too.
    return std::make_shared<PopupController>(*this, services);
}

std::shared_ptr<IPopupData> CreatePopupDataObject(const Popup& popup, const AnalyticsController& analytics) {
    // A missing category counts as an announcement, so any products of such a popup are dropped.
    if (popup.Category.empty() || popup.Category == Popup::PopupCategoryAnnouncements) {
        return std::make_shared<SimplePopupData>(popup);
    }
    if (popup.Category == Popup::PopupCategoryPersonalOffers) return std::make_shared<PersonalOfferPopupData>(popup);
    if (popup.Category == Popup::PopupCategoryDecoyOffers) return std::make_shared<DecoyOfferPopupData>(popup);
    // Reached only if no known category matches. Callers must be ready for the null that follows.
    analytics.SendEvent(AnalyticsEvents::UnknownPopupTypeFailed,
                        {{EventParamKey::PopupId, popup.Identifier}, {EventParamKey::PopupCategory, popup.Category}});
    return nullptr;
}

}  // namespace Harrowen::Platform::Popups
