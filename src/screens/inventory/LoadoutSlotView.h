#pragma once

#include <limits>

#include "engine/ui/Control.h"
#include "screens/rewards/CollectRewardSetColor.h"
#include "screens/rewards/ShardCurrencyViewModel.h"

namespace Stratolance {

class ConsumableDisplayInfo;
struct Consumable;

/// Tile for an item in a grid or a loadout. In a loadout, it can be empty.
class LoadoutSlotView : public Engine::Component {
public:
    static constexpr int NoMaximum = std::numeric_limits<int>::max();
    // Opacity of the item's picture. Items that the player doesn't own or has already equipped are dimmed.
    static constexpr float AlphaActive = 1, AlphaInactive = 0.25f;

    Engine::Event<> OnSlotClicked, OnRemoveClicked;

    /// Shows the item and its amount, capped at maxAmount. An amount that reaches the maximum is highlighted.
    void SetConsumable(const Consumable& consumable, int amount, int maxAmount = NoMaximum,
                       const std::string& amountPrefix = {});
    void SetAmount(int amount) { amountText->SetText(FormatAmount(amount, {})); }
    /// Negative amounts are shown as infinite.
    static std::string FormatAmount(int amount, const std::string& prefix);
    void SetEmpty();

    /// Sets whether the slot has a remove button. It is only visible while the slot is filled.
    void ShowRemove(bool visible) {
        removable = visible;
        SetFilled(groupSelected->ActiveSelf());
    }
    /// Highlights the slot as the selected one.
    void SetActive(bool value) { active->SetActive(value); }
    void SetAlpha(float value) { itemImage->SetAlpha(value); }
    /// Shows or hides the mark of equipped items.
    void SetSelectedIconVisibility(bool visible) { equippedIconPanel->SetActive(visible); }
    /// Shows or hides the mark of a decal that was in use and hasn't expired, but isn't on any aircraft now.
    void SetRollingIconVisibility(bool visible) { activeIconPanel->SetActive(visible); }
    /// Turns the slot into a picture that can't be clicked or focused.
    void MakePicture() { selectButton->SetInteractable(false); }
    void SetAmountVisibility(bool visible) { amountTextPanel->SetActive(visible); }

    void PlayCollectFeedback(std::string_view rarity) { collectMotion->RollCollectFeedback(rarity, false); }
    void PlayCollectFeedback(Engine::Color color) { collectMotion->RollCollectFeedback(color, false); }

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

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
};

/// Tile of a decal or paint job, with the name of its aircraft.
class CustomizationSlotView : public LoadoutSlotView {
public:
    /// Shows an item without an amount, because the player can own only one of it.
    void SetItem(const ConsumableDisplayInfo& info, const std::string& picture, const std::string& aircraftName);
    void SetAircraftName(bool showPanel, const std::string& text);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Entity> aircraftNamePanel;
    Engine::Ref<Engine::Text> aircraftNameText;
};

/// Tile of a shard currency.
class ShardCurrencyView final : public CustomizationSlotView {
public:
    void Setup(const ShardCurrencyViewModel& shards, const std::string& background);
    const ShardCurrencyViewModel& ViewModel() const { return *viewModel; }

private:
    std::optional<ShardCurrencyViewModel> viewModel;
};

}  // namespace Stratolance
