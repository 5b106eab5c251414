#pragma once

#include <optional>
#include <vector>

#include "core/input/ControllerInputManager.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "match/control/MatchViews.h"
#include "match/hud/controls/AnalogStickSystem.h"
#include "match/hud/controls/EnhancementViews.h"
#include "match/hud/controls/FlareButton.h"
#include "match/hud/controls/LeverSystem.h"
#include "match/hud/controls/MachineGunButton.h"
#include "match/hud/controls/MissileButtonView.h"
#include "match/hud/controls/PilotInput.h"
#include "match/hud/display/SmallViews.h"
#include "match/hud/display/StatusViews.h"
#include "match/hud/feedback/HitEffects.h"
#include "match/hud/feedback/MissileWarningView.h"
#include "match/hud/feedback/ScoreFeedbackManager.h"
#include "match/hud/feedback/ToastManager.h"
#include "match/hud/radar/RadarSystem.h"
#include "match/hud/targets/TargetScreen.h"
#include "match/jets/player/GyroSystem.h"
#include "ui/framework/RegularView.h"

namespace Stratolance::Match {

/// Everything on the screen of a flying player: the controls of his jet and what he needs to know. The root view of a
/// match.
class GameplayView final : public RegularView, public IPlayerHud {
public:
    static constexpr float HudFadeAnimationDuration = 0.1f;

    /// Its black overlay hides the land from the first frame on.
    GameplayView() { fadesIn = false; }

    /// The player wants to see the whole map.
    Engine::Event<> OnRadarClicked;
    /// He wants to see who has achieved what, or has seen it.
    Engine::Event<bool> OnScoresWanted;
    Engine::Event<> QuitGameplay;
    /// He has lost his last jet and goes with his reward.
    Engine::Event<> OnLeftAfterLastJet;
    /// The lever's place, from 0 to 1.
    Engine::Event<float> OnLeverValueChanged;

    struct Binding {
        /// Everything else of it stands beside it.
        PlayerJetComponent& playerJet;
        Engine::Camera& mainCamera;
        const ConsumableCollection& consumables;
        RemoteConfigCollection& configs;
        /// Of the radar's picture.
        std::string mapTextureKey;
        bool battleZoneEnabled = false;
        float battleZoneRadius = 0;
    };
    /// Once, when the player's jet stands in the scene.
    void Setup(const Binding& binding);

    // IPlayerHud

    void SetHudAndSubviewsActive(bool visible) override;
    void ShowBlackOverlay(float duration) override;
    void HideBlackOverlay(float duration) override;
    void SetBlind(bool value) override { blind->SetActive(value); }
    void SetObjectiveContainer(bool enabled, const std::string& textKey, const std::string& image) override;
    void RefreshMissile() override;
    void SetupAvailableEnhancements() override;
    void HideEnhancementsMenuButton() override { enhancementsView->SetVisibility(false); }
    void SetFlareAmount(int amount) override { flareButton->SetAmount(amount); }
    void SetFlareIcon(const std::string& icon) override { flareButton->SetIcon(icon); }
    void HideFlareButton() override { flareButton->SetVisibility(false); }
    void ResetInputs() override;
    void UpdateNetworkData(int rtt, int rollbacks, int recentRollbacks) override;

    // For lessons, which show one thing after the other

    /// The player has chosen the other control scheme.
    Engine::Event<> OnChangedController;
    Engine::Event<> OnMissileButtonPressed, OnMissileSwitch, OnFlareUsed;

    void SetControlScheme(ControlScheme scheme);
    void SetMissileSlot(int missileIndex);
    void ResetAnalogStick();
    /// For moments in which the player needed the mouse for something else than flying.
    void LetGoOfMouse();
    void SetLeverValue(float value) { leverSystem->SetSliderValue(value); }
    void SetOuterArrowConfig(const OuterArrowConfig& config) { targetScreen->SetOuterArrowConfig(config); }
    void FadeHudTo(float alpha);

    Match::TargetScreen& TargetScreen() const { return *targetScreen; }
    Match::ToastManager& ToastManager() const { return *toastManager; }
    PlayerHudSubView& ObjectiveView() const { return *objectiveView; }
    Match::DamageOverlay& DamageOverlay() const { return *damageOverlay; }
    Match::AnalogStickSystem& AnalogStickSystem() const { return *analogStickSystem; }
    Match::FlareButton& FlareButton() const { return *flareButton; }
    Match::LeverSystem& LeverSystem() const { return *leverSystem; }
    Match::MachineGunButton& MachineGunButton() const { return *machineGunButton; }
    Match::GyroSystem& GyroSystem() const { return *gyro; }
    Match::RadarSystem& RadarSystem() const { return *radarSystem; }
    Match::MissileButtonView& MissileButtonView() const { return *missileButtonView; }
    PlayerHudSubView& MissileSwitchButton() const { return *missileSwitchButton; }
    PlayerHudSubView& MissileName() const { return *missileName; }
    Match::HpView& HpView() const { return *hpView; }
    PlayerHudSubView& OptionsButton() const { return *optionsButton; }
    PlayerHudSubView& QuitButton() const { return *quitButton; }
    PlayerHudSubView& EnhancementsMenuButton() const { return *enhancementsView; }
    Match::MissileWarningView& MissileWarningView() const { return *missileWarningView; }
    PlayerHudSubView& SwitchControlsButton() const { return *switchControlsButtonView; }
    Match::ConnectionQualityView& ConnectionQualityView() const { return *connectionQualityView; }

    // For the screen that shows it

    /// As the player has chosen them, also while he flies.
    void ApplySettings();
    /// Swaps the places of the missile buttons.
    void SetMissileButtonsPosition(bool inverted);
    /// What follows the world: markers, arrows, reticle.
    void SetTargettingView(bool active) { targettingView->SetActive(active); }
    void SetAnalogVisible(bool visible) { analogStickSystem->SetVisibility(visible); }
    /// A view of another controller that is hidden and shown with this one.
    void AddToHudSubviews(Engine::Entity& object) { hudSubViews.push_back(&object); }
    /// For toasts and the radar.
    void SetToastShips(std::vector<Engine::Ref<Ship>> ships, std::string gamemodeKey);
    void SetGameMode(const std::string& gamemodeKey) { scoreFeedbackManager->SetGameMode(gamemodeKey); }
    void SetLivesCountBarVisible(bool visible) { hpView->SetLivesCountBarVisible(visible); }
    void SetConnectionQualityVisible(bool visible) { connectionQualityView->SetVisibility(visible); }
    /// The player has no lives left. Whether he gets his reward also when he leaves.
    void ShowWaitingMatchEnd(bool rewardIsSafe);
    void ReturnToMetagame() { QuitGameplay(); }

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;
    void OnLateFrame() override;

private:
    void HandleControlsButton();
    void HandleMissileChanged();
    /// Moves stick and lever as the player's devices want it.
    void FollowPilot();
    void SetMouseCaptured(bool value);
    /// Whether the player can fire the gun.
    bool HasTrigger() const;
    /// Without a word to the player.
    void UseControlScheme(ControlScheme scheme);
    ControlScheme WantedControlScheme() const;
    void ListenTo(PlayerInputActions::GameplayActions& actions);
    void ListenAfterLastJet(PlayerInputActions::GameplayUIActions& actions);

    Engine::Ref<Engine::CanvasGroup> blackOverlay, hud;
    Engine::Ref<Engine::Button> controlsButton, gyroButton, restartButton, deadCamInputBlocker, leaveWithReward;
    Engine::Ref<Match::MachineGunButton> machineGunButton;
    Engine::Ref<FadingText> controlsText;
    Engine::Ref<Engine::Entity> lever, targettingView, blind, lastJetLost;
    Engine::Ref<Engine::RectTransform> objectiveContainer, canvasRectTransform;
    Engine::Ref<Engine::Text> objectiveLabel;
    Engine::Ref<Engine::Image> objectiveImage;
    Engine::Ref<Match::ConnectionQualityView> connectionQualityView;
    Engine::Ref<Match::TargetScreen> targetScreen;
    Engine::Ref<Match::DamageOverlay> damageOverlay;
    Engine::Ref<Match::AnalogStickSystem> analogStickSystem;
    Engine::Ref<Match::ToastManager> toastManager;
    Engine::Ref<Match::ScoreFeedbackManager> scoreFeedbackManager;
    Engine::Ref<Match::FlareButton> flareButton;
    Engine::Ref<MissileNameSubView> missileName;
    Engine::Ref<Match::LeverSystem> leverSystem;
    Engine::Ref<Match::GyroSystem> gyro;
    Engine::Ref<Match::RadarSystem> radarSystem;
    Engine::Ref<MissileSwitchView> missileSwitchButton;
    Engine::Ref<GenericHudSubView> optionsButton, quitButton, objectiveView, switchControlsButtonView;
    Engine::Ref<Match::MissileButtonView> missileButtonView;
    Engine::Ref<Match::HpView> hpView;
    Engine::Ref<HitEffect> hitEffect;
    Engine::Ref<EdgeGlow> missileGlow, outsideGlow;
    Engine::Ref<LockLeverHint> lockLeverHint;
    Engine::Ref<EnhancementsPanelView> enhancementsView;
    Engine::Ref<Match::MissileWarningView> missileWarningView;

    const ConsumableCollection* consumableCollection = nullptr;
    Engine::Ref<HealthComponent> healthComponent;
    Engine::Ref<InputComponent> inputComponent;
    Engine::Ref<MissileReloadComponent> missileReloadComponent;
    Engine::Ref<JetEnhancementSystem> enhancementSystem;
    std::vector<Engine::Ref<Engine::Entity>> hudSubViews;

    ControlScheme controlScheme = ControlScheme::Basic;
    /// What the settings said when they were last applied. The player may have chosen the other one since.
    ControlScheme controlSchemeInSettings = ControlScheme::Basic;
    bool controlsEnabled = true;
    /// The display has just come back, and its parts still say what they said before.
    bool isOutdated = false;
    /// As last shown.
    int currentLives = -1;
    double lastJetLostAt = 0;
    bool hasControllerConnected = false, hasFocus = true;
    /// While it is shown.
    std::optional<PilotInput> pilotInput;
    bool mouseCaptured = false;
    /// Where the mouse holds the stick.
    Engine::Ref<Engine::Image> stickCursor;
    Engine::Ref<DebugText> debugText;
    Engine::Subscriptions whileShown, lasting;
};

}  // namespace Stratolance::Match
