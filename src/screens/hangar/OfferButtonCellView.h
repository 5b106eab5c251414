#pragma once

#include "screens/offers/GenericOfferItem.h"

namespace Harrowen::Store::Models {
struct Product;
}

namespace Stratolance {

/// Shows an offer of the shop on a button in the hangar. The offer names the template to use. The available templates
/// are at the end of this file.
class OfferButtonCellView : public Engine::Component {
public:
    void Setup(const ScreenServices& services, const Harrowen::Store::Models::Product& offer);
    void Describe(Engine::Fields& fields) override;

protected:
    /// Adds pictures of the offered items. Not called for offers of an aircraft without paint jobs, which show the
    /// aircraft instead.
    virtual void BuildItemCells(const ScreenServices& services, const Harrowen::Store::Models::Product& offer);

    size_t maxItemsInCell = 3;
    Engine::Ref<Engine::RectTransform> cellsTransform;
    Engine::Ref<GenericOfferItem> itemCellPrefab;

private:
    Engine::Ref<Engine::Text> offerName, valueText;
    Engine::Ref<Engine::Image> aircraftImage, backgroundImage;
};

/// Button for a calendar with a gift for each day. Shows the first two gifts and the last one.
class CalendarOfferButtonCellView : public OfferButtonCellView {
protected:
    void BuildItemCells(const ScreenServices& services, const Harrowen::Store::Models::Product& offer) override;
};

// Templates that offers can name. Each has its own layout file.

class BundleOffer_Button final : public OfferButtonCellView {};
class JetOffer_Button final : public OfferButtonCellView {};
class TierOffer_Button final : public OfferButtonCellView {};
class PremiumCalendar_Button final : public CalendarOfferButtonCellView {};

}  // namespace Stratolance
