/*
 * Keeps one small file per product in the data folder, holding the product's supply as JSON inside
 * Base64. IsInStock() stores the numbers of a product that has no readable entry yet, and
 * SupplyOf() combines the stored numbers with those of the service. The object itself caches
 * nothing: each question reads the file again, so a saved change counts at once. A missing or
 * unreadable entry gives an empty result, and then the numbers in `product` decide.
 */
#include "platform/services/popups/OffersDataSynchronizer.h"

#include "engine/base/Crypto.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "platform/core/utilities/FileNames.h"

namespace Harrowen::Platform::Popups {
namespace {

/// Content of a product's file. The numbers are stored as text.
struct StockFile {
    std::string sku, initialSupply, supply;
    void Describe(Engine::Fields& fields) { fields("sku", sku)("initial_supply", initialSupply)("supply", supply); }
};

}  // namespace

OffersDataSynchronizer::OffersDataSynchronizer(PlatformLogger logger)
    : logger(std::move(logger)), folder(Engine::World::Current().Options().data / "offers" / "product_data") {}

void OffersDataSynchronizer::SaveSharedOfferDataResource(const ProductData& product) const {
    // The id becomes part of a path, so it is checked here and again before reading. A product
    // with a refused id gets no file, and its supply comes from `product` alone.
    if (!IsPlainName(product.Id)) return logger.LogWarning("The id of an offer's product can't be used as a file name");
    if (IsBehindLink(folder)) return logger.LogWarning("Offers aren't stored, because their folder is a symbolic link");
    const std::filesystem::path file = folder / (product.Id + ".txt");
    const StockFile stock{product.Sku, std::to_string(product.InitialSupply), std::to_string(product.Supply)};
    try {
        std::filesystem::create_directories(folder);
        Engine::ReplaceFile(file, Engine::Base64(Engine::ToJsonText(stock)));
    } catch (const std::system_error& error) {
        logger.LogWarning("Failed writing offer to cache in Offers Data Synchronizer (" + file.string() +
                          "): " + error.what() + ".");
    }
}

std::optional<OffersDataSynchronizer::Stock> OffersDataSynchronizer::LoadSharedOfferDataResource(
    const std::string& productId) const {
    if (!IsPlainName(productId)) return std::nullopt;
    const std::filesystem::path file = folder / (productId + ".txt");
    try {
        const auto text = Engine::ReadFile(file);
        if (!text) return std::nullopt;
        const auto stock = Engine::FromJson<StockFile>(Engine::FromBase64(*text).value_or(""));
        const auto initialSupply = Engine::ParseInteger(stock.initialSupply);
        const auto supply = Engine::ParseInteger(stock.supply);
        // Both texts must be integers. With "5" and "x" the entry is dropped with the warning
        // below, and the caller gets an empty result.
        if (initialSupply && supply) return Stock{stock.sku, *initialSupply, *supply};
        logger.LogWarning("Empty cached offer in Offers Data Synchronizer (" + file.string() + ").");
    } catch (const std::exception& error) {
        logger.LogWarning("Failed decoding/deserializing cached offer in Offers Data Synchronizer (" + file.string() +
                          "): " + error.what() + ".");
    }
    return std::nullopt;
}

int OffersDataSynchronizer::SupplyOf(const ProductData& product) const {
    const auto stock = LoadSharedOfferDataResource(product.Id);
    // With 2 stored and 5 from the service the result is 2; with 5 stored and 3 from the service
    // it is 3.
    const bool isLimited = stock && stock->InitialSupply > 0 && stock->Supply >= 0;
    return isLimited ? std::min(stock->Supply, product.Supply) : product.Supply;
}

bool OffersDataSynchronizer::IsInStock(const ProductData& product) const {
    // A damaged file loads as empty, too, so this replaces it with the numbers in `product`.
    // Unlimited products also get a file, because this runs before the check of InitialSupply.
    if (!LoadSharedOfferDataResource(product.Id)) SaveSharedOfferDataResource(product);
    if (product.InitialSupply <= 0 || SupplyOf(product) >= 1) return true;
    logger.LogWarning("IsSupplyAvailable: Offer is not valid, reason: " + product.Id + " is out of stock.");
    return false;
}

}  // namespace Harrowen::Platform::Popups
