#pragma once

#include "screens/offers/GenericOfferItem.h"

namespace Harrowen::Store::Models {
struct Product;
}

namespace Stratolance {

/// An offer in a few words and pictures, as it stands at home. The offer names the template that shows it; those that
/// there are stand at the end of this file.
class OfferButtonCellView : public Engine::Component {
public:
    void Setup(const ScreenServices& services, const Harrowen::Store::Models::Product& offer);
    void Describe(Engine::Fields& fields) override;

protected:
    /// For offers that aren't about one aircraft alone.
    virtual void BuildItemCells(const ScreenServices& services, const Harrowen::Store::Models::Product& offer);

    size_t maxItemsInCell = 3;
    Engine::Ref<Engine::RectTransform> cellsTransform;
    Engine::Ref<GenericOfferItem> itemCellPrefab;

private:
    Engine::Ref<Engine::Text> offerName, valueText;
    Engine::Ref<Engine::Image> aircraftImage, backgroundImage;
};

/// A calendar of gifts: its first two and the last.
class CalendarOfferButtonCellView : public OfferButtonCellView {
protected:
    void BuildItemCells(const ScreenServices& services, const Harrowen::Store::Models::Product& offer) override;
};

// The templates that offers name, each with a layout of its own

class BundleOffer_Button final : public OfferButtonCellView {};
class JetOffer_Button final : public OfferButtonCellView {};
class TierOffer_Button final : public OfferButtonCellView {};
class PremiumCalendar_Button final : public CalendarOfferButtonCellView {};

}  // namespace Stratolance
