#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/text/Text.h"

namespace Stratolance {

class ConsumableCollection;
class LootboxRewardsConfig;
struct LootboxBonuses;

/// Card of one kind of reward that a lootbox can contain, with its amount.
class LootboxContentView final : public Engine::Component {
public:
    /// If hasBonus is true, the amount is highlighted, because an event raises it.
    void Setup(const std::string& picture, const std::string& background, const std::string& amount, bool hasBonus);
    void Describe(Engine::Fields& fields) override {
        fields("background", background)("icon", icon)("amountText", amountText);
    }

private:
    Engine::Ref<Engine::Image> background, icon;
    Engine::Ref<Engine::Text> amountText;
};

/// Summary of what a lootbox can contain.
class LootboxContentsView final : public Engine::Component {
public:
    /// During a supply rush (an event with larger rewards), rewards must already include the bonuses, and bonuses tells
    /// which amounts to highlight. At other times, bonuses is null.
    void Setup(const LootboxRewardsConfig& rewards, const ConsumableCollection& consumables,
               const LootboxBonuses* bonuses);
    void Describe(Engine::Fields& fields) override;

private:
    void Add(const std::string& picture, const std::string& background, const std::string& amount,
             bool hasBonus = false);

    Engine::Ref<Engine::RectTransform> cards;
    Engine::Ref<LootboxContentView> cardPrefab;
    std::vector<Engine::Ref<Engine::Entity>> shown;
    Engine::Ref<Engine::Text> chancesLabel, prizesText, supplyRushTitle;
};

}  // namespace Stratolance
