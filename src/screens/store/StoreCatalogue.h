#pragma once

#include <functional>
#include <memory>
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
enum class StoreRoad { Iap, DirectPurchase, Lootbox, FreeItem, DivAduz, DivAduzFreeTrial };

/// One thing that the shop offers.
struct StoreOffering {
    /// Id of the product. Free items, which aren't products, have ids of their own.
    std::string id;
    StoreRoad road = StoreRoad::Iap;
    /// Returns what the cell shows now. Call it regularly, because prices, stocks and the player's possessions change.
    std::function<StoreCellContent()> content;
    /// True if a popup can list what the offering contains.
    bool hasInfo = false;
    /// Only for offers: the offer, the name of the template that shows it, the template once it is loaded, and the
    /// function that fills a copy of it.
    std::shared_ptr<const Harrowen::Store::Models::Product> offer;
    std::string templateName;
    Engine::EntityTemplate cardTemplate;
    std::function<void(OfferCellView&)> build;
};

struct StoreSectionContent {
    StoreCellType type = StoreCellType::Offers;
    std::string title;
    std::function<std::string()> subtitle;
    std::vector<StoreOffering> offerings;

    /// True if the section has small cells in two rows.
    bool IsCurrency() const { return type == StoreCellType::HardCurrency || type == StoreCellType::SoftCurrency; }
};

/// Returns the enabled sections of the shop in the server's order, without those that have nothing to offer. The
/// services must outlive the result.
std::vector<StoreSectionContent> GetStoreSections(const ScreenServices& services);

}  // namespace Stratolance
