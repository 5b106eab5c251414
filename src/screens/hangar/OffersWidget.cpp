/*
 * Builds one card for each offer whose template could be loaded, and shows the cards one at a time
 * with dots and a countdown. Setup is a coroutine: it collects the offers with their templates,
 * waits until these are loaded, and hands the finished cards to ShowCells, which swaps them for
 * the old ones in one step. From then on, OnFixedStep turns the pages and refreshes the countdown.
 * currentIndex connects these parts, since it selects the visible card, the lit dot, the countdown
 * and the offer that a click reports.
 */
#include "screens/hangar/OffersWidget.h"

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "libs/assets/AddressableAssetHandle.h"
#include "libs/clock/AppDateTime.h"
#include "libs/localization/CapitalText.h"
#include "metagame/store/MetagamePurchasableItemsCache.h"
#include "screens/common/TopBarViewController.h"
#include "screens/hangar/OfferButtonCellView.h"
#include "screens/offers/OfferUtils.h"

namespace Stratolance {
namespace {

const Engine::RegisterComponents<OfferButtonIndicator, OffersWidget> registered;

using Look = AddressableAssetHandle<Engine::EntityTemplate>;
/// Templates of the offers that were shown last. They stay loaded, so that the player never finds the widget empty when
/// they return to the hangar.
const Engine::WorldLocal<std::vector<Look>> keptLooks;

}  // namespace

void OfferButtonIndicator::SetIndicatorActive(bool active) {
    onImage->Owner().SetActive(active);
    offImage->Owner().SetActive(!active);
}

Engine::Task<> OffersWidget::Setup(const ScreenServices& services) {
    // Every call takes a new number, and AbortInstantiations uses one up too. A call whose number
    // is no longer the latest after its waits has been replaced or aborted.
    const int turn = ++setups;
    const MetagamePurchasableItemsCache& shop = *services.caches.purchasableItems;
    // Cards that are already on show stay untouched during a reload. Without store items the place
    // is kept as well, but this call ends there, and another one is needed to show offers.
    if (cells.empty()) KeepPlace(!shop.StoreItems() || !shop.AvailableOffers().empty());
    if (!shop.StoreItems()) co_return;
    std::vector<Product> offers;
    std::vector<Look> looks;
    for (auto& offer : shop.AvailableOffers()) {
        const std::string name =
            StoreItemHelper::GetText(StoreItemHelper::GetStoreProductMetadata(*offer), "prefabKey");
        // Offers without a template name are left out of both lists, so that looks[i] stays the
        // template of offers[i].
        if (name.empty()) continue;
        offers.push_back(offer);
        looks.emplace_back(OfferUtils::GetOfferTemplateAddressableName(name, OfferTemplateType::Button));
    }
    for (const Look& look : looks) {
        if (!look.Task().Done()) co_await look.Task();
    }
    // This must come before services is used again, because it may be gone after an abort. There
    // is no further wait below, so the remaining steps run as one.
    if (turn != setups) co_return;
    std::vector<Cell> made;
    for (size_t i = 0; i < offers.size(); ++i) {
        const Engine::EntityTemplate& look = looks[i].Task().Result();
        if (!look) continue;  // skips only the offer whose template is missing
        Engine::Entity& card = look.Make(&cellContainer->Owner());
        Engine::RectTransform::Of(card).Fill();
        made.push_back({offers[i], Engine::Ref<OfferButtonCellView>(card.Get<OfferButtonCellView>())});
        made.back().view->Setup(services, *offers[i]);
    }
    // Destroys the old cards before the assignment below replaces the templates that were kept for
    // them.
    ShowCells(std::move(made));
    *keptLooks = std::move(looks);
}

void OffersWidget::KeepPlace(bool isNeeded) {
    Owner().SetActive(isNeeded);
    timeRemainingText->SetText("");
    for (auto& indicator : indicators) indicator->Owner().SetActive(false);
}

void OffersWidget::ShowCells(std::vector<Cell> newCells) {
    // Must be read before the cells are replaced. The offer is recognised by its id, not by its
    // position: if B is visible in A, B, C and the new list is C, B, the index stays 1. If B is
    // gone, the display starts again at 0.
    const std::string shown = currentIndex < cells.size() ? cells[currentIndex].offer->id : "";
    // The new cards are already in the container, so the old ones have to go at once instead of at
    // the end of the frame.
    for (auto& old : cells) old.view->Owner().DestroyNow();
    cells = std::move(newCells);
    const auto still = std::ranges::find_if(cells, [&](const Cell& cell) { return cell.offer->id == shown; });
    currentIndex = still == cells.end() ? 0 : size_t(still - cells.begin());
    Owner().SetActive(!cells.empty());
    if (!cells.empty()) DisplayCurrent();
}

void OffersWidget::DisplayCurrent() {
    for (size_t i = 0; i < cells.size(); ++i) cells[i].view->Owner().SetActive(i == currentIndex);
    // A single offer needs no dots. If there are more offers than dots, the dots are used again
    // from the start: with 5 offers and 3 dots, index 3 lights dot 0. With no dots to show, the
    // modulo below is never reached, so it can't divide by zero.
    const size_t shownIndicators = cells.size() > 1 ? std::min(cells.size(), indicators.size()) : 0;
    for (size_t i = 0; i < indicators.size(); ++i) {
        indicators[i]->Owner().SetActive(i < shownIndicators);
        if (i < shownIndicators) indicators[i]->SetIndicatorActive(i == currentIndex % shownIndicators);
    }
    ShowTimeRemaining();
}

void OffersWidget::ShowTimeRemaining() {
    // Callers must make sure that there is at least one cell.
    const auto& offer = *cells[currentIndex].offer;
    if (!offer.isTimeLimited) return timeRemainingText->SetText("");
    // An offer that runs out while it is on show keeps its card and reads as expired until a later
    // Setup replaces the cells.
    const Engine::TimeSpan left = offer.availabilityEnd - AppDateTime::UtcNow();
    timeRemainingText->SetText(left > Engine::TimeSpan() ? TextUtils::GetIconMesh(TextUtils::IconClock) + " " +
                                                               FormatUtils::TimeSpanShort(left)
                                                         : CapitalText("expired"));
}

void OffersWidget::OnFixedStep() {
    if (cells.empty()) return;
    const float before = timeElapsed;
    timeElapsed += float(GetWorld().Time().FixedDelta());
    if (timeElapsed > switchInterval) {
        timeElapsed = 0;
        // Wraps around after the last offer: with three offers, index 2 is followed by 0. A single
        // offer stays at 0.
        currentIndex = (currentIndex + 1) % cells.size();
        DisplayCurrent();
    } else if (int(timeElapsed) != int(before)) {
        // Rebuilds the text only when a whole second has passed, for example from 1.99 to 2.01,
        // and not in each fixed step.
        ShowTimeRemaining();
    }
}

void OffersWidget::OnCreate() {
    button->OnClick.Add([this] {
        // There may be no cells yet while the place is merely reserved. Such a click is ignored.
        if (currentIndex < cells.size()) OnClick(cells[currentIndex].offer);
    });
}

void OffersWidget::Describe(Engine::Fields& fields) {
    fields("switchInterval", switchInterval)("button", button)("timeRemainingText", timeRemainingText);
    fields("cellContainer", cellContainer)("indicators", indicators);
}

void OfferButtonIndicator::Describe(Engine::Fields& fields) {
    fields("onImage", onImage)("offImage", offImage);
}

}  // namespace Stratolance
