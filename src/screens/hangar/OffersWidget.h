#pragma once

#include "engine/ui/Control.h"
#include "engine/world/Task.h"
#include "store/catalogue/StoreContent.h"

namespace Stratolance {

struct ScreenServices;
class OfferButtonCellView;

/// A lit or a dark dot: which of several things is on show.
class OfferButtonIndicator final : public Engine::Component {
public:
    void SetIndicatorActive(bool active);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Image> onImage, offImage;
};

/// Shows the shop's present offers one after the other. Hidden while there are none.
class OffersWidget final : public Engine::Component {
public:
    static constexpr size_t MaxIndicators = 4;
    using Product = std::shared_ptr<const Harrowen::Store::Models::Product>;

    Engine::Event<const Product&> OnClick;

    /// Shows them once their templates are loaded; a later call takes the place of one that still loads. The offer on
    /// show stays if it is still there. The services must last until AbortInstantiations.
    Engine::Task<> Setup(const ScreenServices& services);
    void AbortInstantiations() { ++setups; }

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { clicked = {}; }
    void OnFixedStep() override;

private:
    struct Cell {
        Product offer;
        Engine::Ref<OfferButtonCellView> view;
    };
    /// While they load, so that what stands below doesn't jump away from the mouse.
    void KeepPlace(bool isNeeded);
    void ShowCells(std::vector<Cell> newCells);
    void DisplayCurrent();
    void ShowTimeRemaining();

    float switchInterval = 6, timeElapsed = 0;
    Engine::Ref<Engine::Button> button;
    Engine::Ref<Engine::Text> timeRemainingText;
    Engine::Ref<Engine::RectTransform> cellContainer;
    std::vector<Engine::Ref<OfferButtonIndicator>> indicators;
    std::vector<Cell> cells;
    size_t currentIndex = 0;
    int setups = 0;
    Engine::Subscription clicked;
};

}  // namespace Stratolance
