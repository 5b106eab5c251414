/*
 * Builds the shop's row of sections from catalogue data and keeps it up to date. Setup creates a
 * group per section and a cell per offering. After that, OnFrame drives the view: it refreshes
 * about once a second, carries out a pending scroll request and lets the next purchase tap
 * through. Each cell is stored with its offering, whose content function supplies the current
 * state. Taps leave as events; the view itself buys nothing.
 */
#include "screens/store/StoreView.h"

#include "engine/ui/Layout.h"
#include "engine/ui/Tween.h"
#include "engine/ui/text/ContentText.h"
#include "engine/world/World.h"
#include "libs/localization/LocalizationManager.h"
#include "screens/offers/OfferCellView.h"

namespace Stratolance {

const Engine::RegisterComponents<StoreCellGroup, StoreView> registered;

void StoreCellGroup::Describe(Engine::Fields& fields) {
    fields("title", title)("subtitle", subtitle)("cells", cells);
    fields("eulaButton", eulaButton)("privacyButton", privacyButton);
}

Engine::Entity& StoreCellGroup::Cells() const {
    return cells->Owner();
}

// Keeps its own copy of the section, because Refresh, CellType and Section read it after this
// call.
void StoreCellGroup::Setup(const StoreSectionContent& newSection) {
    section = newSection;
    title->SetText(section.title);
    if (section.type == StoreCellType::FreeItems) title->SetColor({1, 0.965f, 0.655f, 1});
    for (auto* button : {eulaButton.Get(), privacyButton.Get()}) {
        button->Owner().SetActive(section.type == StoreCellType::DivAduzPass);
    }
    Refresh();
}

void StoreCellGroup::Refresh() {
    // The subtitle is a function, evaluated anew on each refresh, so its text can change over
    // time.
    subtitle->SetText(section.subtitle ? section.subtitle() : "");
}

void StoreView::Describe(Engine::Fields& fields) {
    TopBarView::Describe(fields);
    fields("supplyCellPrefab", supplyCellPrefab);
    fields("scrollRect", scrollRect)("inputBlocker", inputBlocker)("loadingProductsLabel", loadingProductsLabel);
    fields("tryAgainButton", tryAgainButton);
    fields("groupPrefab", groupPrefab)("cellPrefab", cellPrefab)("largeCellPrefab", largeCellPrefab);
    fields("freeItemOnboardingBubble", freeItemOnboardingBubble);
}

// Covers only loading and failure. On success, Setup hides the label and the caller lifts the
// input blocker.
void StoreView::SetLoading(bool loading) {
    loadingProductsLabel->SetText(
        Dravo::LocalizationManager::GetLocalizedString(loading ? "storeLoading" : "storeLoadFailed"));
    tryAgainButton->Owner().SetActive(!loading);
    SetInputBlockerVisible(loading);
}

void StoreView::Setup(const std::vector<StoreSectionContent>& sections) {
    if (std::exchange(isSet, true)) return;
    loadingProductsLabel->Owner().SetActive(false);
    constexpr float OneCard = 320;  // one step of the mouse wheel scrolls by one card
    scrollRect->scrollSensitivity = OneCard;
    for (const StoreSectionContent& section : sections) {
        // Both kinds count as offers. As Setup runs only once, changing ShowOffers afterwards has
        // no effect.
        const bool offers = section.type == StoreCellType::Offers || section.type == StoreCellType::PremiumCalendar;
        if (ShowOffers || !offers) AddGroup(section);
    }
    Engine::InterfaceInput::Of(GetWorld()).LetSettle(scrollRect->Content()->Owner());
}

void StoreView::AddGroup(const StoreSectionContent& section) {
    StoreCellGroup& group = AddRow(*groupPrefab, scrollRect->Content()->Owner());
    group.Setup(section);
    groups.push_back(&group);
    clicks += group.eulaButton->OnClick.Subscribe([this] { OnEULAClicked(); });
    clicks += group.privacyButton->OnClick.Subscribe([this] { OnPrivacyClicked(); });

    Engine::GridLayout& grid = *group.Cells().Get<Engine::GridLayout>();
    // The first offering decides the card size for the whole section.
    const bool offers = !section.offerings.empty() && section.offerings[0].build;
    const bool memberships = section.type == StoreCellType::DivAduzPass;
    Engine::Entity& prefab = section.IsCurrency() ? cellPrefab->Owner()
                             : memberships        ? largeCellPrefab->Owner()
                                                  : supplyCellPrefab->Owner();
    grid.cellSize = offers                 ? OfferCellView::Size
                    : section.IsCurrency() ? StoreCell::Size
                    : memberships          ? LargeStoreCell::Size
                                           : SupplyStoreCell::Size;
    grid.fixedRows = true;
    grid.count = section.IsCurrency() ? 2 : 1;
    grid.Changed();
    int offersShown = 0;
    for (const StoreOffering& offering : section.offerings) {
        // A template must provide both StoreCell and OfferCellView, as both are dereferenced below
        // without a check.
        Engine::Entity& card = offering.build ? offering.cardTemplate.Make(&grid.Owner()) : prefab.Clone(&grid.Owner());
        Engine::RectTransform::Of(card);
        card.SetActive(true);
        StoreCell& cell = *card.Get<StoreCell>();
        if (offering.build) {
            auto& offer = *card.Get<OfferCellView>();
            offering.build(offer);
            // Staggers the offers within a section: they start after 0.25 s, 0.4 s, 0.55 s and so
            // on.
            offer.StartAnimationWithDelay(0.25f + 0.15f * float(offersShown++));
        } else {
            cell.Setup(offering.content());
        }
        cell.SetInfoVisible(offering.hasInfo);
        // The unique_ptr keeps the address stable while the vector grows, because the click
        // handlers below hold a reference to it. Gifts are stored too, so Refresh reaches them.
        const ShownCell& shown = *cells.emplace_back(std::make_unique<ShownCell>(ShownCell{offering, &cell}));
        if (section.type == StoreCellType::Welcome) continue;  // shows a gift, which isn't for sale
        // Passes on the content that the cell displays, so that the receiver can compare it with
        // the current one. Further taps in the same frame, even on other cells, are dropped.
        clicks += cell.OnPurchaseClick.Subscribe([this, &shown] {
            if (!std::exchange(clicked, true)) OnPurchaseClick(shown.offering, shown.cell->Content());
        });
        clicks += cell.OnInfoClicked.Subscribe([this, &shown] { OnOfferInfoClicked(shown.offering); });
    }
}

void StoreView::Refresh() {
    sinceRefresh = 0;
    for (auto& group : groups) {
        group->Refresh();
        // The gift comes only with the first purchase, so the shop must not promise it again.
        const bool isGift = group->CellType() == StoreCellType::Welcome && group->Owner().ActiveSelf();
        // Needs at least one offering in the section. The ActiveSelf check keeps a hidden section
        // from being hidden, and the content from being moved, a second time.
        if (isGift && !group->Section().offerings[0].content().available) Hide(*group);
    }
    for (auto& shown : cells) {
        StoreCellContent content = shown->offering.content();
        if (content != shown->cell->Content()) shown->cell->Setup(content);
    }
}

// Shifts the content by the width it loses. If it shrinks from 3000 to 2600, it moves by 400, or
// by -400 where the interface reads from the right. Both measurements force a layout first, so
// that they compare current widths.
void StoreView::Hide(StoreCellGroup& group) {
    Engine::RectTransform& content = *scrollRect->Content();
    const auto width = [&] { return Engine::LayOutNow(content.Owner()), content.Width(); };
    const float before = width();
    group.Owner().SetActive(false);
    const float gone = before - width();
    const Engine::Vector2 movement{Engine::ReadsFromRight(GetWorld()) ? -gone : gone, 0};
    content.SetAnchoredPosition(content.AnchoredPosition() + movement);
}

void StoreView::OnFrame() {
    clicked = false;
    // Many cells have countdowns, so update them every second.
    if (isSet && (sinceRefresh += Engine::World::Current().Time().Delta()) >= 1) Refresh();
    // Emptied before scrolling, so a request is used up even if no section of that kind exists.
    if (isSet && wanted) ScrollTo(*std::exchange(wanted, std::nullopt));
}

// Only notes the request, which may come before Setup. A later call replaces one that is still
// waiting.
void StoreView::SnapTo(StoreCellType type) {
    wanted = type;
}

void StoreView::ScrollTo(StoreCellType type) {
    const auto found =
        std::find_if(groups.begin(), groups.end(), [&](auto& group) { return group->CellType() == type; });
    if (found == groups.end()) return;
    Engine::RectTransform& content = *scrollRect->Content();
    Engine::LayOutNow(content.Owner());
    const float room = std::max(content.Width() - scrollRect->Viewport().Width(), 0.0f);
    if (room <= 0) return;
    constexpr float Margin = 100;  // shows the player that there is more before the section
    const Engine::RectTransform& group = Engine::RectTransform::Of((*found)->Owner());
    const float left = group.LocalRect().x + group.Owner().LocalPosition().x - content.LocalRect().x;
    const bool fromRight = Engine::ReadsFromRight(GetWorld());
    const float before = fromRight ? content.Width() - left - group.Width() : left;
    // Position as a share of the width that doesn't fit. With content 3000 wide, a viewport of
    // 1000 and a section 600 from the reading start, (600 - 100) / 2000 gives 0.25; where the
    // interface reads from the right, the target becomes 0.75.
    const float way = std::clamp((before - Margin) / room, 0.0f, 1.0f);
    scrollRect->StopMovement();
    Engine::InterfaceInput::Of(GetWorld()).LetSettle(content.Owner());  // the cards move below the pointer
    Engine::KillTweens(*scrollRect);
    Engine::Animate(
        *scrollRect, [this] { return scrollRect->HorizontalPosition(); },
        [this](float value) { scrollRect->SetHorizontalPosition(value); }, fromRight ? 1 - way : way, 0.5f)
        .SetEase(Engine::Ease::OutExpo);
}

// Returns the first match in display order if several offerings share an id.
StoreCell* StoreView::FindCell(const std::string& id) const {
    for (auto& shown : cells) {
        if (shown->offering.id == id) return shown->cell.Get();
    }
    return nullptr;
}

void StoreView::ShowPurchaseFeedback(const std::string& id, bool success) {
    if (StoreCell* cell = FindCell(id)) cell->ShowPurchaseFeedback(success);
}

}  // namespace Stratolance
