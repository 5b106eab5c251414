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

/// The root view of a match: everything on the screen while the player flies, such as the controls and instruments.
class GameplayView final : public RegularView, public IPlayerHud {
public:
    static constexpr float HudFadeAnimationDuration = 0.1f;

    /// Doesn't fade in, because the black overlay has to hide the scene from the first frame on.
    GameplayView() { fadesIn = false; }

    /// Raised when the player wants to see the whole map.
    Engine::Event<> OnRadarClicked;
    /// Raised with true when the player wants to see the score table, and with false when they let go of the key.
    Engine::Event<bool> OnScoresWanted;
    Engine::Event<> QuitGameplay;
    /// Raised with the lever's position, from 0 to 1.
    Engine::Event<float> OnLeverValueChanged;

    struct Binding {
        /// The view finds the jet's other components on the same entity.
        PlayerJetComponent& playerJet;
        Engine::Camera& mainCamera;
        const ConsumableCollection& consumables;
        RemoteConfigCollection& configs;
        /// Id of the radar's map in MapTextures.
        std::string mapTextureKey;
        bool battleZoneEnabled = false;
        float battleZoneRadius = 0;
    };
    /// Connects the view to the match. Call it once, when the player's jet exists in the scene.
    void Setup(const Binding& binding);

    // IPlayerHud

    void SetHudAndSubviewsActive(bool visible) override;
    void ShowBlackOverlay(float duration) override;
    void HideBlackOverlay(float duration) override;
    void SetBlind(bool value) override;
    void SetObjectiveContainer(bool enabled, const std::string& textKey, const std::string& image) override;
    void RefreshMissile() override;
    void SetupAvailableEnhancements() override;
    void HideEnhancementsMenuButton() override { enhancementsView->SetVisibility(false); }
    void SetFlareAmount(int amount) override { flareButton->SetAmount(amount); }
    void SetFlareIcon(const std::string& icon) override { flareButton->SetIcon(icon); }
    void HideFlareButton() override { flareButton->SetVisibility(false); }
    void ResetInputs() override;
    void UpdateNetworkData(int rtt, int rollbacks, int recentRollbacks) override;

    // Functions for the tutorial, which introduces one control after the other

    /// Raised when the player presses the button that switches the control scheme.
    Engine::Event<> OnChangedController;
    Engine::Event<> OnMissileButtonPressed, OnMissileSwitch, OnFlareUsed;

    void SetControlScheme(ControlScheme scheme);
    void SetMissileSlot(int missileIndex);
    void ResetAnalogStick();
    /// Centres the stick if the mouse holds it. Call it after moments in which the player used the mouse for something
    /// else.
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

    // Functions for the match screen

    /// Places the buttons that fire and switch missiles. If inverted, they swap places.
    void SetMissileButtonsPosition(bool inverted);
    /// Shows or hides everything that follows objects in the world: markers, arrows, reticle.
    void SetTargettingView(bool active) { targettingView->SetActive(active); }
    /// Draws the warnings of missiles and other dangers above a canvas that covers the HUD. Null restores their place.
    void RaiseWarnings(const Engine::Canvas* cover);
    void SetAnalogVisible(bool visible) { analogStickSystem->SetVisibility(visible); }
    /// Adds another controller's view that is hidden and shown together with the HUD.
    void AddToHudSubviews(Engine::Entity& object) { hudSubViews.push_back(&object); }
    /// Sets the ships that toasts report on and whose paths the radar shows.
    void SetToastShips(std::vector<Engine::Ref<Ship>> ships, std::string gamemodeKey);
    void SetGameMode(const std::string& gamemodeKey) { scoreFeedbackManager->SetGameMode(gamemodeKey); }
    void SetLivesCountBarVisible(bool visible) { hpView->SetLivesCountBarVisible(visible); }
    void SetConnectionQualityVisible(bool visible) { connectionQualityView->SetVisibility(visible); }
    /// Shows that the player has lost their last jet.
    void ShowWaitingMatchEnd();
    void ReturnToMetagame() { QuitGameplay(); }

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;
    void OnLateFrame() override;

private:
    void SetControllerConnected(bool value);
    /// Switches to the control scheme for the devices that are connected now.
    void HandleControllerChanged(bool isConnected);
    void HandleControlsButton();
    void HandleMissileChanged();
    /// Moves the stick and the lever according to the input from gamepad, keys or mouse.
    void FollowPilot();
    /// Returns true if a finger is on the screen.
    bool HasFingers() const;
    /// Captures or releases the mouse. Call it in every frame: the window can't always capture the mouse at once.
    void SetMouseCaptured(bool value);
    /// Returns true if the player can fire the gun.
    bool HasTrigger() const;
    /// Changes the control scheme without showing a message.
    void UseControlScheme(ControlScheme scheme);
    ControlScheme WantedControlScheme() const;
    void ListenTo(PlayerInputActions::GameplayActions& actions);
    void ListenAfterLastJet(PlayerInputActions& actions);

    Engine::Ref<Engine::CanvasGroup> blackOverlay, hud;
    Engine::Ref<Engine::Button> controlsButton, gyroButton, restartButton, deadCamInputBlocker;
    Engine::Ref<Match::MachineGunButton> machineGunButton;
    Engine::Ref<FadingText> controlsText;
    Engine::Ref<Engine::Entity> lever, targettingView, lastJetLost, mapHint;
    /// Covers the screen while the camera is in a cloud.
    Engine::Ref<Engine::Image> blind;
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
    bool controlsEnabled = true;
    /// True if the HUD was just shown again and its widgets still have old values.
    bool isOutdated = false;
    /// Number of lives last shown.
    int currentLives = -1;
    bool hasControllerConnected = false, hasFocus = true, isBlind = false;
    /// Exists only while the view is shown.
    std::optional<PilotInput> pilotInput;
    bool mouseCaptured = false;
    /// True if a finger held the stick in the last frame.
    bool stickTouched = false;
    /// Shows the position to which the mouse has moved the stick.
    Engine::Ref<Engine::Image> stickCursor;
    Engine::Ref<DebugText> debugText;
    Engine::Subscriptions whileShown, lasting;
};

}  // namespace Stratolance::Match
