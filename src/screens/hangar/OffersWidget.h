#pragma once

#include "engine/ui/Control.h"
#include "engine/world/Task.h"
#include "store/catalogue/StoreContent.h"

namespace Stratolance {

struct ScreenServices;
class OfferButtonCellView;

/// A dot for one of several pages. It is highlighted while its page is visible.
class OfferButtonIndicator final : public Engine::Component {
public:
    void SetIndicatorActive(bool active);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Image> onImage, offImage;
};

/// Shows the shop's current offers in turn. Hidden if there are none.
class OffersWidget final : public Engine::Component {
public:
    using Product = std::shared_ptr<const Harrowen::Store::Models::Product>;

    Engine::Event<const Product&> OnClick;

    /// Loads the offers' templates, then shows the offers. Replaces a call that is still loading. If the visible offer
    /// still exists, it stays visible. services must remain valid until the task ends or AbortInstantiations is called.
    Engine::Task<> Setup(const ScreenServices& services);
    void AbortInstantiations() { ++setups; }

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnFixedStep() override;

private:
    struct Cell {
        Product offer;
        Engine::Ref<OfferButtonCellView> view;
    };
    /// Reserves the widget's space while the offers load, so that the widgets below don't move away from the pointer.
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
};

}  // namespace Stratolance
