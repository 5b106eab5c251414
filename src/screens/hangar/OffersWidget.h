#pragma once

#include "engine/ui/Control.h"
#include "screens/store/StoreCatalogue.h"

namespace Stratolance {

/// A lit or a dark dot: which of several things is on show.
class OfferButtonIndicator final : public Engine::Component {
public:
    void SetIndicatorActive(bool active);
    void Describe(Engine::Fields& fields) override { fields("onImage", onImage)("offImage", offImage); }

private:
    Engine::Ref<Engine::Image> onImage, offImage;
};

/// What an offer is about, in a few words.
class OfferButtonCellView final : public Engine::Component {
public:
    static constexpr size_t MaxItemsInCell = 3;

    void Setup(const StoreCellContent& offer);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> offerName, valueText, itemsText;
    Engine::Ref<Engine::Image> offerImage;
};

/// Shows the shop's present offers one after the other. Hidden while there are none.
class OffersWidget final : public Engine::Component {
public:
    static constexpr size_t MaxIndicators = 4;

    /// With the product's id.
    Engine::Event<const std::string&> OnClick;

    /// The services must outlive it. An offer that is on show stays if it is still there.
    void Setup(const ScreenServices& services);

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { clicked = {}; }
    void OnFixedStep() override;

private:
    void DisplayCurrent();

    float switchInterval = 6, timeElapsed = 0;
    Engine::Ref<Engine::Button> button;
    Engine::Ref<Engine::Text> timeRemainingText;
    Engine::Ref<OfferButtonCellView> cell;
    std::vector<Engine::Ref<OfferButtonIndicator>> indicators;
    std::vector<StoreOffering> offers;
    size_t currentIndex = 0;
    Engine::Subscription clicked;
};

}  // namespace Stratolance
