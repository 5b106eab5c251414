#pragma once

#include "screens/common/TopBar.h"
#include "screens/store/StoreCatalogue.h"
#include "ui/framework/scroll/ScrollViewSelection.h"
#include "ui/framework/widgets/Bubbles.h"

namespace Stratolance {

/// Section of the shop with a title. It is as wide as its cells.
class StoreCellGroup final : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override;
    void Setup(const StoreSectionContent& newSection);
    void Refresh();

    StoreCellType CellType() const { return section.type; }
    const StoreSectionContent& Section() const { return section; }
    Engine::Entity& Cells() const;

    /// Buttons that open the legal pages. Only visible in the section with memberships, because those renew
    /// automatically.
    Engine::Ref<Engine::Button> eulaButton, privacyButton;

private:
    Engine::Ref<Engine::Text> title, subtitle;
    Engine::Ref<Engine::RectTransform> cells;
    StoreSectionContent section;
};

/// View of the shop: its sections side by side.
class StoreView final : public TopBarView {
public:
    Engine::Ref<Engine::Button> tryAgainButton;
    /// Raised when the player taps the price of something that is available, at most once per frame.
    Engine::Event<const StoreOffering&, const StoreCellContent&> OnPurchaseClick;
    Engine::Event<const StoreOffering&> OnOfferInfoClicked;
    Engine::Event<> OnEULAClicked, OnPrivacyClicked;
    /// False while new players haven't taken their free item yet: they see no offers. Set it before calling Setup.
    bool ShowOffers = true;
    Engine::Ref<OnboardingBubble> freeItemOnboardingBubble;

    /// Creates the sections. Does nothing if it was called before.
    void Setup(const std::vector<StoreSectionContent>& sections);
    /// Updates all cells. Call it when anything that they show has changed.
    void Refresh();
    /// Scrolls to the first section of this kind, once the sections exist.
    void SnapTo(StoreCellType type);
    void SetScrollable(bool scrollable) { scrollRect->SetEnabled(scrollable); }
    void SetInputBlockerVisible(bool visible) { inputBlocker->Owner().SetActive(visible); }
    /// Shows that the shop is being loaded or, if loading is false, that this has failed and the player may try again.
    void SetLoading(bool loading);
    void ShowPurchaseFeedback(const std::string& id, bool success);
    bool IsSet() const { return isSet; }
    /// Null if the shop doesn't offer anything with this id.
    StoreCell* FindCell(const std::string& id) const;

    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;

private:
    void AddGroup(const StoreSectionContent& section);
    /// Hides a section. The following ones stay where the player sees them.
    void Hide(StoreCellGroup& group);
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
