#pragma once

#include "screens/common/TopBar.h"
#include "screens/store/StoreCatalogue.h"
#include "ui/framework/scroll/ScrollViewSelection.h"
#include "ui/framework/widgets/Bubbles.h"

namespace Stratolance {

/// A titled block of the shop. As wide as its cells.
class StoreCellGroup final : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override;
    void Setup(const StoreSectionContent& newSection);
    void Refresh();

    StoreCellType CellType() const { return section.type; }
    const StoreSectionContent& Section() const { return section; }
    Engine::Entity& Cells() const;

    /// Shown with memberships, which renew themselves.
    Engine::Ref<Engine::Button> eulaButton, privacyButton;

private:
    Engine::Ref<Engine::Text> title, subtitle;
    Engine::Ref<Engine::RectTransform> cells;
    StoreSectionContent section;
};

/// The shop: one strip of sections.
class StoreView final : public TopBarView {
public:
    Engine::Ref<Engine::Button> tryAgainButton;
    /// A tap on something that can be had. At most one a frame comes through.
    Engine::Event<const StoreOffering&, const StoreCellContent&> OnPurchaseClick;
    Engine::Event<const StoreOffering&> OnOfferInfoClicked;
    Engine::Event<> OnEULAClicked, OnPrivacyClicked;
    /// For newcomers, who see no offers before they have taken what is free. To be set before the shop is filled.
    bool ShowOffers = true;
    Engine::Ref<OnboardingBubble> freeItemOnboardingBubble;

    /// Once; later calls do nothing.
    void Setup(const std::vector<StoreSectionContent>& sections);
    /// After anything that cells tell has changed.
    void Refresh();
    /// Scrolls to the first section of a kind, as soon as the shop is there.
    void SnapTo(StoreCellType type);
    /// Whether the player can scroll by himself.
    void SetScrollable(bool scrollable) { scrollRect->SetEnabled(scrollable); }
    void SetInputBlockerVisible(bool visible) { inputBlocker->Owner().SetActive(visible); }
    /// Or else it couldn't be loaded, and the player may try again.
    void SetLoading(bool loading);
    void ShowPurchaseFeedback(const std::string& id, bool success);
    bool IsSet() const { return isSet; }
    /// Null for what isn't sold.
    StoreCell* FindCell(const std::string& id) const;

    std::vector<std::string> OnboardingSteps() const override;
    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;

private:
    void AddGroup(const StoreSectionContent& section);
    void ScrollTo(StoreCellType type);

    Engine::Ref<ScrollViewSelection> scrollRect;
    Engine::Ref<Engine::Image> inputBlocker;
    Engine::Ref<Engine::Text> loadingProductsLabel;
    Engine::Ref<StoreCellGroup> groupPrefab;
    Engine::Ref<StoreCell> cellPrefab;
    Engine::Ref<SupplyStoreCell> supplyCellPrefab;
    Engine::Ref<LargeStoreCell> largeCellPrefab;

    std::vector<Engine::Ref<StoreCellGroup>> groups;
    struct ShownCell {
        StoreOffering offering;
        Engine::Ref<StoreCell> cell;
    };
    std::vector<std::unique_ptr<ShownCell>> cells;
    Engine::Subscriptions clicks;
    std::optional<StoreCellType> wanted;
    bool isSet = false, clicked = false;
    float sinceRefresh = 0;
};

}  // namespace Stratolance
