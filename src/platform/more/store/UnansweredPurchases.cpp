#include "platform/more/store/UnansweredPurchases.h"

#include "engine/world/World.h"

namespace Harrowen::Platform::Store {
namespace {

constexpr const char* PurchasesKey = "com.platform.store.unanswered";

void Save(const std::vector<UnansweredPurchase>& purchases) {
    Engine::Preferences& preferences = Engine::World::Current().GetPreferences();
    preferences.SetString(PurchasesKey, Engine::ToJsonText(purchases));
    preferences.Save();
}

}  // namespace

void UnansweredPurchase::Describe(Engine::Fields& fields) {
    fields("key", Key)("player", Player)("product", Product)("customMetadata", CustomMetadata);
    fields("offerId", Product.OfferId)("source", Product.Source);
}

std::vector<UnansweredPurchase> UnansweredPurchases::Load() {
    const std::string text = Engine::World::Current().GetPreferences().GetString(PurchasesKey);
    try {
        if (!text.empty()) return Engine::FromJson<std::vector<UnansweredPurchase>>(text);
    } catch (const Engine::JsonError& error) {
        Engine::Log(Engine::LogLevel::Error,
                    std::string("[Store] Unanswered purchases can't be read: ") + error.what());
    }
    return {};
}

void UnansweredPurchases::Add(UnansweredPurchase purchase) {
    std::vector<UnansweredPurchase> purchases = Load();
    purchases.push_back(std::move(purchase));
    Save(purchases);
}

void UnansweredPurchases::Remove(const std::string& key) {
    std::vector<UnansweredPurchase> purchases = Load();
    std::erase_if(purchases, [&](const UnansweredPurchase& purchase) { return purchase.Key == key; });
    Save(purchases);
}

}  // namespace Harrowen::Platform::Store
