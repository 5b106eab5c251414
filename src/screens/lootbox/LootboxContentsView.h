#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/text/Text.h"

namespace Stratolance {

class ConsumableCollection;
class LootboxRewardsConfig;
struct LootboxBonuses;

/// One kind of thing that a box can hold, and how much of it.
class LootboxContentView final : public Engine::Component {
public:
    /// hasBonus: there is more than usual just now.
    void Setup(const std::string& picture, const std::string& background, const std::string& amount, bool hasBonus);
    void Describe(Engine::Fields& fields) override {
        fields("background", background)("icon", icon)("amountText", amountText);
    }

private:
    Engine::Ref<Engine::Image> background, icon;
    Engine::Ref<Engine::Text> amountText;
};

/// What a box can hold, at a glance.
class LootboxContentsView final : public Engine::Component {
public:
    /// The bonuses are null unless a supply rush gives more of something; the rewards hold it already.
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
