#pragma once

#include <functional>

#include "engine/ui/Control.h"
#include "match/hud/display/PlayerHudSubView.h"
#include "match/jets/weapons/JetMissileSystem.h"

namespace Stratolance::Match {

/// Selects the next missile. It may stand elsewhere than the button that fires.
class MissileSwitchView final : public PlayerHudSubView {
public:
    Engine::Ref<Engine::Button> missileSwapButton;
    Engine::Ref<Engine::Image> secondaryMissileImage, secondaryMissileSwitchImage;
    void Describe(Engine::Fields& fields) override;
};

/// Fires the selected missile.
class MissileButtonView final : public PlayerHudSubView {
public:
    Engine::Event<> OnMissileButtonPressed;
    /// What the swap button would select.
    int nextSlotIndex = 1;

    void Setup(InputComponent& input, MissileReloadComponent& missileReload, TargetComponent& target,
               JetMissileSystem& missileSystem, MissileSwitchView& switchView,
               std::function<void()> swapMissileClickCallback);
    void ChangeMissile();
    /// As if it was pressed, if it can be.
    void Fire();
    void ChangeMissileIconAndColor(const Engine::Sprite& sprite, Engine::Color color);
    void ChangeSecondaryMissileIconAndColor(const Engine::Sprite& sprite, Engine::Color color);

    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;

private:
    void HandleSlotsChanged();
    void HandleLaunchPressed();
    void ShowCharges(int32_t tick);
    void ShowAmmo(const MissileReloadComponent::Slot& slot);

    Engine::Ref<Engine::Image> buttonImage, missileImage, overlayImage;
    /// A missile fired now would follow somebody.
    Engine::Ref<Engine::Image> lockImage;
    /// One for each launcher.
    std::vector<Engine::Ref<Engine::Image>> chargeImages;
    Engine::Ref<Engine::Text> ammoText;
    Engine::Ref<Engine::Button> missileLaunchButton;
    Engine::Ref<MissileSwitchView> missileSwitch;
    Engine::Color textColor{0.529f, 0.898f, 0.992f, 1};

    Engine::Ref<InputComponent> inputComponent;
    Engine::Ref<MissileReloadComponent> missileReloadComponent;
    Engine::Ref<TargetComponent> targetComponent;
    Engine::Ref<JetMissileSystem> jetMissileSystem;
    std::function<void()> swapMissileClickCallback;
    bool readyToShoot = false;
    /// It looks at the missiles in every second frame.
    bool skipsFrame = false;
    /// -1 for one without end, -2 for nothing yet.
    int shownAmmo = -2;
    Engine::Subscriptions subscriptions;
};

class MissileNameSubView final : public PlayerHudSubView {
public:
    void SetMissileName(const std::string& name) { missileNameLabel->SetText(name); }
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> missileNameLabel;
};

}  // namespace Stratolance::Match
