#pragma once

#include <functional>

#include "engine/ui/Control.h"
#include "match/hud/display/PlayerHudSubView.h"
#include "match/jets/weapons/JetMissileSystem.h"

namespace Stratolance::Match {

/// Button that selects the next missile. Layouts can place it apart from the button that fires.
class MissileSwitchView final : public PlayerHudSubView {
public:
    Engine::Ref<Engine::Button> missileSwapButton;
    Engine::Ref<Engine::Image> secondaryMissileImage, secondaryMissileSwitchImage;
    void Describe(Engine::Fields& fields) override;
};

/// Button that fires the selected missile.
class MissileButtonView final : public PlayerHudSubView {
public:
    Engine::Event<> OnMissileButtonPressed;
    /// Slot that the swap button selects next.
    int nextSlotIndex = 1;

    void Setup(InputComponent& input, MissileReloadComponent& missileReload, TargetComponent& target,
               JetMissileSystem& missileSystem, MissileSwitchView& switchView,
               std::function<void()> swapMissileClickCallback);
    void ChangeMissile();
    /// Presses the button if it is enabled.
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
    /// Shown if a missile fired now would follow a target.
    Engine::Ref<Engine::Image> lockImage;
    /// One image for each launcher, filled as it reloads.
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
    /// True in every second frame, in which the button isn't updated.
    bool skipsFrame = false;
    /// Number of missiles shown. -1 stands for unlimited, -2 for nothing shown yet.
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
