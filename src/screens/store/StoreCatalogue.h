#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/assets/AssetForms.h"
#include "screens/common/PurchaseUtils.h"
#include "screens/store/StoreCell.h"

namespace Harrowen::Store::Models {
struct Product;
}

namespace Stratolance {

class OfferCellView;

/// How the player gets something in the shop.
enum class StoreRoad {
    Iap,
    DirectPurchase,
    Lootbox,
    FreeItem,
    DivAduz,
    DivAduzFreeTrial,
    /// An advertisement: what he gets with any purchase.
    FirstPurchase
};

/// One thing in the shop.
struct StoreOffering {
    /// A product id, but for what the shop gives away.
    std::string id;
    StoreRoad road = StoreRoad::Iap;
    /// What its cell says just now: prices, stocks and what the player owns change while he looks.
    std::function<StoreCellContent()> content;
    /// Whether a popup tells what it holds.
    bool hasInfo = false;
    /// Of an offer: the name of the template that shows it, the template once it is loaded, and what fills it.
    std::string templateName;
    Engine::EntityTemplate cardTemplate;
    std::function<void(OfferCellView&)> build;
};

struct StoreSectionContent {
    StoreCellType type = StoreCellType::Offers;
    std::string title;
    std::function<std::string()> subtitle;
    std::vector<StoreOffering> offerings;

    /// Whether its cells are small ones in two rows.
    bool IsCurrency() const { return type == StoreCellType::HardCurrency || type == StoreCellType::SoftCurrency; }
};

/// The enabled sections of the shop in the server's order, without those that have nothing to offer. The services must
/// outlive it.
std::vector<StoreSectionContent> GetStoreSections(const ScreenServices& services);

}  // namespace Stratolance
