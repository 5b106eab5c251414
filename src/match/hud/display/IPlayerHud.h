#pragma once

#include <string>

#include "core/preferences/Settings.h"
#include "engine/ui/Sprite.h"
#include "match/jets/player/CameraSystem.h"

namespace Stratolance::Match {

class AnalogStickSystem;
class ConnectionQualityView;
class DamageOverlay;
class FlareButton;
class GyroSystem;
class HpView;
class LeverSystem;
class MachineGunButton;
class MissileButtonView;
class MissileWarningView;
class PlayerHudSubView;
class RadarSystem;
class TargetScreen;
class ToastManager;
struct OuterArrowConfig;

/// What the player sees and touches while he flies, for those who run a match or a lesson.
class IPlayerHud : public IBlindable {
public:
    Engine::Event<> OnMissileButtonPressed, OnMissileSwitch, OnFlareUsed;
    /// The player has chosen the other control scheme.
    Engine::Event<> OnChangedController;

    /// What to do now; textKey is that of a text.
    virtual void SetObjectiveContainer(bool enabled, const std::string& textKey, const Engine::Sprite& image) = 0;
    virtual void SetMissileSlot(int missileIndex) = 0;
    virtual void SetFlareAmount(int amount) = 0;
    virtual void SetFlareIcon(const Engine::Sprite& icon) = 0;
    /// With everything that was added to it.
    virtual void SetHudAndSubviewsActive(bool visible) = 0;
    /// Shows the missile that is selected now.
    virtual void RefreshMissile() = 0;
    virtual void ResetAnalogStick() = 0;
    virtual void ResetInputs() = 0;
    virtual void FadeHudTo(float alpha) = 0;
    virtual void SetupAvailableEnhancements() = 0;
    virtual void SetLeverValue(float value) = 0;
    virtual void SetOuterArrowConfig(const OuterArrowConfig& config) = 0;
    // Seconds
    virtual void ShowBlackOverlay(float duration) = 0;
    virtual void HideBlackOverlay(float duration) = 0;
    virtual void SetControlScheme(ControlScheme scheme) = 0;
    /// rtt in milliseconds.
    virtual void UpdateNetworkData(int rtt, int rollbacks, int recentRollbacks) = 0;

    virtual Match::TargetScreen& TargetScreen() = 0;
    virtual Match::ToastManager& ToastManager() = 0;
    virtual PlayerHudSubView& ObjectiveView() = 0;
    virtual Match::DamageOverlay& DamageOverlay() = 0;
    virtual Match::AnalogStickSystem& AnalogStickSystem() = 0;
    virtual Match::FlareButton& FlareButton() = 0;
    virtual Match::LeverSystem& LeverSystem() = 0;
    virtual Match::MachineGunButton& MachineGunButton() = 0;
    virtual Match::GyroSystem& GyroSystem() = 0;
    virtual Match::RadarSystem& RadarSystem() = 0;
    virtual Match::MissileButtonView& MissileButtonView() = 0;
    virtual PlayerHudSubView& MissileSwitchButton() = 0;
    virtual PlayerHudSubView& MissileName() = 0;
    virtual Match::HpView& HpView() = 0;
    virtual PlayerHudSubView& OptionsButton() = 0;
    virtual PlayerHudSubView& QuitButton() = 0;
    virtual PlayerHudSubView& EnhancementsMenuButton() = 0;
    virtual Match::MissileWarningView& MissileWarningView() = 0;
    virtual PlayerHudSubView& SwitchControlsButton() = 0;
    virtual Match::ConnectionQualityView& ConnectionQualityView() = 0;
};

}  // namespace Stratolance::Match
