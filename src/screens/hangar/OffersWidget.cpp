#include "screens/hangar/OffersWidget.h"

#include "metagame/store/MetagamePurchasableItemsCache.h"
#include "screens/common/TopBarViewController.h"
#include "store/catalogue/StoreContent.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<OfferButtonIndicator, OfferButtonCellView, OffersWidget> registeredOffers;
}

void OfferButtonIndicator::SetIndicatorActive(bool active) {
    onImage->Owner().SetActive(active);
    offImage->Owner().SetActive(!active);
}

void OfferButtonCellView::Setup(const StoreCellContent& offer) {
    offerName->SetText(offer.title);
    valueText->SetText(offer.tag);
    offerImage->SetPicture(Engine::Sprite(offer.picture));
    size_t end = 0;
    for (size_t lines = 0; lines < MaxItemsInCell && end != std::string::npos; ++lines) {
        end = offer.detail.find('\n', lines == 0 ? 0 : end + 1);
    }
    itemsText->SetText(offer.detail.substr(0, end));
}

void OfferButtonCellView::Describe(Engine::Fields& fields) {
    fields("offerName", offerName)("valueText", valueText)("itemsText", itemsText)("offerImage", offerImage);
}

void OffersWidget::Setup(const ScreenServices& services) {
    const std::string shown = currentIndex < offers.size() ? offers[currentIndex].id : "";
    offers.clear();
    currentIndex = 0;
    const auto available = services.caches.purchasableItems->AvailableOffers();
    for (StoreSectionContent& section : GetStoreSections(services)) {
        if (section.type != StoreCellType::Offers && section.type != StoreCellType::PremiumCalendar) continue;
        for (StoreOffering& offer : section.offerings) {
            const bool isAvailable = std::any_of(available.begin(), available.end(),
                                                 [&](auto& product) { return product->id == offer.id; });
            if (!isAvailable) continue;
            if (offer.id == shown) currentIndex = offers.size();
            offers.push_back(std::move(offer));
        }
    }
    Owner().SetActive(!offers.empty());
    if (!offers.empty()) DisplayCurrent();
}

void OffersWidget::DisplayCurrent() {
    const StoreCellContent offer = offers[currentIndex].content();
    cell->Setup(offer);
    timeRemainingText->SetText(offer.available ? offer.note : offer.price);
    const size_t shownIndicators = offers.size() > 1 ? std::min(offers.size(), indicators.size()) : 0;
    for (size_t i = 0; i < indicators.size(); ++i) {
        indicators[i]->Owner().SetActive(i < shownIndicators);
        if (i < shownIndicators) indicators[i]->SetIndicatorActive(i == currentIndex % shownIndicators);
    }
}

void OffersWidget::OnFixedStep() {
    if (offers.empty()) return;
    timeElapsed += Engine::World::Current().Time().FixedDelta();
    if (timeElapsed <= switchInterval) return;
    timeElapsed = 0;
    currentIndex = (currentIndex + 1) % offers.size();
    DisplayCurrent();
}

void OffersWidget::OnEnable() {
    clicked = button->OnClick.Subscribe([this] {
        if (currentIndex < offers.size()) OnClick(std::string(offers[currentIndex].id));
    });
}

void OffersWidget::Describe(Engine::Fields& fields) {
    fields("switchInterval", switchInterval)("button", button)("timeRemainingText", timeRemainingText);
    fields("cell", cell)("indicators", indicators);
}

}  // namespace Stratolance
