#pragma once

#include <string>
#include <vector>

#include "data/items/ConsumableCollection.h"
#include "engine/ui/Control.h"
#include "match/hud/display/PlayerHudSubView.h"
#include "match/jets/weapons/JetEnhancementSystem.h"

namespace Stratolance::Match {

/// Button that activates one of the jet's enhancements and shows when it can be used again.
class EnhancementButton final : public PlayerHudSubView {
public:
    static constexpr float CooldownIconAlpha = 0.5f, ReadyIconAlpha = 1;

    void Setup(InputComponent& input, JetEnhancementSystem& system, std::string enhancementId,
               const Engine::Sprite& sprite);
    /// Presses the button if it is enabled.
    void SimulateClick() { button->Click(); }
    void SetIconAlpha(float alpha);

    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;

private:
    void HandleClick();

    Engine::Ref<Engine::Text> cooldownText, amountText;
    Engine::Ref<Engine::Button> button;
    Engine::Ref<Engine::Image> icon;
    Engine::Ref<InputComponent> inputComponent;
    Engine::Ref<JetEnhancementSystem> enhancementSystem;
    std::string id;
    int shownSeconds = -1, shownAmount = -1;
    Engine::Subscription click;
};

/// One button for each enhancement that the jet carries.
class EnhancementsPanelView final : public PlayerHudSubView {
public:
    void Setup(InputComponent& input, JetEnhancementSystem& system, const ConsumableCollection& consumables);
    void Toggle() { SetVisibility(!Owner().ActiveSelf()); }
    void Hide() { SetVisibility(false); }
    void Fire(int slotIndex);

    void Describe(Engine::Fields& fields) override;

private:
    std::vector<Engine::Ref<EnhancementButton>> buttons;
};

/// Icon of an active enhancement, with a clock for its remaining time.
class ActiveEnhancementView final : public Engine::Component {
public:
    void Setup(JetEnhancementSystem& system, std::string enhancementId, const Engine::Sprite& sprite);
    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnFrame() override;

private:
    Engine::Ref<Engine::Image> clockImage, icon;
    Engine::Ref<JetEnhancementSystem> enhancementSystem;
    std::string id;
};

/// Icons of all enhancements that are active now.
class ActiveEnhancementsPanelView final : public PlayerHudSubView {
public:
    void Setup(JetEnhancementSystem& system, const ConsumableCollection& consumables);
    void Describe(Engine::Fields& fields) override;

private:
    void Show(const std::string& id, bool shown);

    std::vector<Engine::Ref<ActiveEnhancementView>> items;
    /// Ids of the jet's enhancements, in the order of its slots.
    std::vector<std::string> enhancementIds;
    Engine::Subscriptions subscriptions;
};

/// Button that opens and closes the panel of enhancement buttons.
class EnhancementsMenuButton final : public PlayerHudSubView {
public:
    void Setup(std::function<void()> onClick);
    void ToggleActiveState() { SetActiveState(!active); }
    void SetInactiveState() { SetActiveState(false); }
    void SetInteractable(bool value) { button->SetInteractable(value); }
    void SetAmount(int value);

    void Describe(Engine::Fields& fields) override;

private:
    void SetActiveState(bool value);

    Engine::Color activeColor, idleColor;
    Engine::Sprite activeBg, idleBg, activeIcon, idleIcon;
    Engine::Ref<Engine::Button> button;
    Engine::Ref<Engine::Image> icon, buttonBg;
    Engine::Ref<Engine::Text> amount;
    int shownAmount = -1;
    bool active = false;
    Engine::Subscription click;
};

/// All enhancements behind one menu button, for small displays.
class EnhancementsView final : public PlayerHudSubView {
public:
    void Setup(InputComponent& input, JetEnhancementSystem& system, const ConsumableCollection& consumables);
    void HideButtonsPanel();

    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;

private:
    Engine::Ref<EnhancementsMenuButton> button;
    Engine::Ref<EnhancementsPanelView> buttonsPanelView;
    Engine::Ref<ActiveEnhancementsPanelView> activeEnhancementsPanelView;
    Engine::Ref<JetEnhancementSystem> enhancementSystem;
};

}  // namespace Stratolance::Match
