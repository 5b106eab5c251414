#pragma once

#include <limits>

#include "engine/ui/Control.h"
#include "screens/rewards/CollectRewardSetColor.h"
#include "screens/rewards/ShardCurrencyViewModel.h"

namespace Stratolance {

class ConsumableDisplayInfo;
struct Consumable;

/// The tile of an item: in the inventory's grid, or in a place of a loadout, which may be empty.
class LoadoutSlotView : public Engine::Component {
public:
    static constexpr int NoMaximum = std::numeric_limits<int>::max();
    // Of the picture: dimmed ones aren't there, or can't be taken once more
    static constexpr float AlphaActive = 1, AlphaInactive = 0.25f;

    Engine::Event<> OnSlotClicked, OnRemoveClicked;

    /// Never shows a larger amount than the maximum, and marks one that reaches it.
    void SetConsumable(const Consumable& consumable, int amount, int maxAmount = NoMaximum,
                       const std::string& amountPrefix = {});
    void SetAmount(int amount) { amountText->SetText(FormatAmount(amount, {})); }
    /// Negative amounts never run out.
    static std::string FormatAmount(int amount, const std::string& prefix);
    void SetEmpty();

    /// Only where there is something to remove.
    void ShowRemove(bool visible) {
        removable = visible;
        SetFilled(groupSelected->ActiveSelf());
    }
    /// It is the selected one.
    void SetActive(bool value) { active->SetActive(value); }
    void SetAlpha(float value) { itemImage->SetAlpha(value); }
    /// The mark of what the player has equipped.
    void SetSelectedIconVisibility(bool visible) { equippedIconPanel->SetActive(visible); }
    /// The mark of what runs out although nobody uses it.
    void SetRollingIconVisibility(bool visible) { activeIconPanel->SetActive(visible); }
    void SetAmountVisibility(bool visible) { amountTextPanel->SetActive(visible); }

    void PlayCollectFeedback(std::string_view rarity) { collectMotion->RollCollectFeedback(rarity, false); }
    void PlayCollectFeedback(Engine::Color color) { collectMotion->RollCollectFeedback(color, false); }

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { clicks.Clear(); }

protected:
    void SetFilled(bool filled);

    Engine::Ref<Engine::Image> itemBackground, itemImage;
    Engine::Ref<Engine::Text> amountText;

private:
    Engine::Ref<Engine::Entity> groupEmpty, groupSelected, active, equippedIconPanel, activeIconPanel, amountTextPanel,
        tierBadge;
    Engine::Ref<Engine::Text> tierText;
    Engine::Ref<Engine::Button> selectButton, removeButton;
    Engine::Ref<CollectRewardSetColor> collectMotion;
    bool removable = false;
    Engine::Color maxAmountColor = Engine::Color::Rgb(0xFFC23D);
    Engine::Subscriptions clicks;
};

/// That of a decal or a paint job, which tells the aircraft too.
class CustomizationSlotView : public LoadoutSlotView {
public:
    /// Of something that there is but once.
    void SetItem(const ConsumableDisplayInfo& info, const std::string& picture, const std::string& aircraftName);
    void SetAircraftName(bool showPanel, const std::string& text);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Entity> aircraftNamePanel;
    Engine::Ref<Engine::Text> aircraftNameText;
};

/// That of shards.
class ShardCurrencyView final : public CustomizationSlotView {
public:
    void Setup(const ShardCurrencyViewModel& shards);
    const ShardCurrencyViewModel& ViewModel() const { return *viewModel; }

private:
    std::optional<ShardCurrencyViewModel> viewModel;
};

}  // namespace Stratolance
