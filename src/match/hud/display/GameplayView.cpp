/*
 * Connects the HUD to the player's jet and turns touch, mouse, keyboard and gamepad into stick,
 * lever and button input. Setup hands the jet's components to the parts of the HUD and makes
 * subscriptions that last until the next Setup, while those made in OnEnable end with OnDisable.
 * Each input update runs FollowPilot, which picks the device in charge and moves the on-screen
 * stick and lever with it. The remaining methods switch control schemes, keep the missile display
 * current, and show, fade or cover the HUD. Members such as healthComponent and inputComponent are
 * empty before Setup, so code that can run earlier tests them.
 */
#include "match/hud/display/GameplayView.h"

#include <algorithm>

#include "core/audio/FeedbackManager.h"
#include "core/utilities/FormatUtils.h"
#include "engine/render/DisplayWindow.h"
#include "engine/render/Lighting.h"
#include "engine/ui/Tween.h"
#include "libs/localization/CapitalText.h"

namespace Stratolance::Match {

using Engine::InputAction;

namespace {
const Engine::RegisterComponents<GameplayView, GenericHudSubView> registered;

// The two local x positions that the missile button and the switch button share.
// SetMissileButtonsPosition decides which gets which.
constexpr float MissilePlace = -113, SwitchPlace = 44;

void MoveX(Engine::Entity& entity, float x) {
    Engine::Vector3 place = entity.LocalPosition();
    place.x = x;
    entity.SetLocalPosition(place);
}
}  // namespace

void GameplayView::Describe(Engine::Fields& fields) {
    fields("blackOverlay", blackOverlay)("hud", hud)("controlsButton", controlsButton)("gyroButton", gyroButton);
    fields("restartButton", restartButton)("deadCamInputBlocker", deadCamInputBlocker);
    fields("machineGunButton", machineGunButton)("controlsText", controlsText)("lever", lever);
    fields("targettingView", targettingView)("blind", blind)("objectiveContainer", objectiveContainer);
    fields("canvasRectTransform", canvasRectTransform)("objectiveLabel", objectiveLabel);
    fields("objectiveImage", objectiveImage)("connectionQualityView", connectionQualityView);
    fields("targetScreen", targetScreen)("damageOverlay", damageOverlay)("analogStickSystem", analogStickSystem);
    fields("toastManager", toastManager)("scoreFeedbackManager", scoreFeedbackManager)("flareButton", flareButton);
    fields("missileName", missileName)("leverSystem", leverSystem)("gyro", gyro)("radarSystem", radarSystem);
    fields("missileSwitchButton", missileSwitchButton)("optionsButton", optionsButton)("quitButton", quitButton);
    fields("objectiveView", objectiveView)("switchControlsButtonView", switchControlsButtonView);
    fields("missileButtonView", missileButtonView)("hpView", hpView)("enhancementsView", enhancementsView);
    fields("missileWarningView", missileWarningView)("stickCursor", stickCursor);
    fields("debugText", debugText)("lastJetLost", lastJetLost)("mapHint", mapHint);
    fields("hitEffect", hitEffect)("missileGlow", missileGlow)("outsideGlow", outsideGlow)("lockLeverHint",
                                                                                           lockLeverHint);
}

// Can be called again for another jet. The component references are stored first, because the
// calls at the end, such as UseControlScheme, work on them.
void GameplayView::Setup(const Binding& binding) {
    PlayerJetComponent& jet = binding.playerJet;
    consumableCollection = &binding.consumables;
    healthComponent = jet.Get<HealthComponent>();
    inputComponent = jet.Get<InputComponent>();
    missileReloadComponent = jet.Get<MissileReloadComponent>();
    enhancementSystem = jet.Get<JetEnhancementSystem>();
    // These are dereferenced at once, so the jet must carry all three components.
    auto& targetable = *jet.Get<TargetableComponent>();
    auto& countermeasure = *jet.Get<CountermeasureComponent>();
    auto& team = *jet.Get<TeamComponent>();

    // The instruments are of different types and meet here as plain components, because the target
    // screen gets only their rectangles.
    std::vector<Engine::Ref<const Engine::RectTransform>> instruments;
    for (const Engine::Component* instrument : std::initializer_list<const Engine::Component*>{
             radarSystem.Get(), hpView.Get(), &missileWarningView->Warning(), quitButton.Get(), leverSystem.Get(),
             machineGunButton.Get(), missileButtonView.Get(), missileSwitchButton.Get(), missileName.Get(),
             flareButton.Get(), enhancementsView.Get(), lockLeverHint.Get()}) {
        instruments.emplace_back(&Engine::RectTransform::Of(instrument->Owner()));
    }
    targetScreen->Setup(binding.configs, jet, binding.mainCamera, *toastManager,
                        Engine::RectTransform::Of(flareButton->Owner()), std::move(instruments));
    radarSystem->Setup(team, binding.mainCamera, Settings::RadarType, binding.mapTextureKey, binding.battleZoneEnabled,
                       binding.battleZoneRadius);
    damageOverlay->Setup(*healthComponent);
    analogStickSystem->Setup(*inputComponent, canvasRectTransform->Owner().LossyScale().y);
    flareButton->Setup(binding.consumables, *inputComponent, countermeasure, targetable);
    leverSystem->Setup(*inputComponent);
    hpView->Setup(*healthComponent);
    toastManager->Setup(jet, *missileGlow, *outsideGlow);
    scoreFeedbackManager->Setup(binding.configs, team, *jet.Get<ScoreComponent>());
    missileButtonView->Setup(*inputComponent, *missileReloadComponent, *jet.Get<TargetComponent>(),
                             *jet.Get<JetMissileSystem>(), *missileSwitchButton, [this] { HandleMissileChanged(); });
    missileWarningView->Setup(targetable, countermeasure);

    hudSubViews.clear();
    // Cleared before subscribing again, or a second Setup would leave two handlers on each event
    // and one flare would be reported twice.
    lasting.Clear();
    lasting += flareButton->OnFlareUsed.Subscribe([this] { OnFlareUsed(); });
    lasting += missileButtonView->OnMissileButtonPressed.Subscribe([this] { OnMissileButtonPressed(); });
    lasting += leverSystem->OnLeverValueChanged.Subscribe([this](float value) { OnLeverValueChanged(value); });
    // Has to come before WantedControlScheme, which reads the flag set here.
    SetControllerConnected(ControllerInputManager::Instance()->HasControllerConnected());
    // Applies the scheme without the text that SetControlScheme would show, as the player hasn't
    // changed anything yet.
    UseControlScheme(WantedControlScheme());
    SetMissileButtonsPosition(Settings::InvertedMissileButton);
    machineGunButton->Setup(*inputComponent);
    inputComponent->Get<TargetComponent>()->machineGunAutoShoot = Settings::MachineGunFiresAutomatically;
}

// A connected gamepad gets the Basic scheme whatever the settings say. The setting itself is left
// alone and counts again once the gamepad is gone.
ControlScheme GameplayView::WantedControlScheme() const {
    return hasControllerConnected ? ControlScheme::Basic : ControlScheme(Settings::DefaultControlScheme);
}

// Player input

void GameplayView::OnEnable() {
    RegularView::OnEnable();
    whileShown += controlsButton->OnClick.Subscribe([this] { HandleControlsButton(); });
    whileShown += gyroButton->OnClick.Subscribe([this] { gyro->Calibrate(); });
    whileShown += restartButton->OnClick.Subscribe([this] { QuitGameplay(); });
    whileShown += radarSystem->OnClick.Subscribe([this] { OnRadarClicked(); });
    auto manager = ControllerInputManager::Instance();
    auto& actions = manager->PlayerInputActions().Gameplay;
    // Exists from here until OnDisable. Methods that may be called while the view is disabled test
    // it first.
    pilotInput.emplace(Engine::Input::Of(GetWorld()), actions);
    // The flag may date from before the view was disabled. If it still holds, only the new
    // pilotInput has to learn of it; otherwise the control scheme may have to change, too.
    if (hasControllerConnected == manager->HasControllerConnected()) {
        pilotInput->SetGamepadConnected(hasControllerConnected);
    } else {
        HandleControllerChanged(!hasControllerConnected);  // while another screen was open
    }
    // Read before the match clock takes the controls, not a frame later.
    whileShown += Engine::Input::Of(GetWorld()).OnUpdated.Subscribe([this] {
        // Before Setup there is no jet to steer.
        if (healthComponent) FollowPilot();
    });
    ListenTo(actions);
    ListenAfterLastJet(manager->PlayerInputActions());
    const auto* window = Engine::DisplayWindow::Of(GetWorld());
    // Without a window there is nothing that could lose focus.
    hasFocus = !window || window->HasFocus();
    whileShown += GetWorld().OnFocus.Subscribe([this](bool value) { hasFocus = value; });
    whileShown += manager->OnControllerConnected.Subscribe([this] { HandleControllerChanged(true); });
    whileShown += manager->OnControllerDisconnected.Subscribe([this, manager] {
        // Another gamepad may still be connected, and then nothing changes.
        if (manager->HasControllerConnected()) return;
        HandleControllerChanged(false);
        // Stick and lever may still stand where FollowPilot last put them for the gamepad.
        analogStickSystem->ResetOverride();
        leverSystem->ReleaseLever();
    });
}

void GameplayView::OnDisable() {
    // Also makes the interface listen to the mouse again, which the next screen needs.
    SetMouseCaptured(false);
    whileShown.Clear();
    // Comes after the subscriptions are cleared, because their handlers use pilotInput without a
    // test.
    pilotInput.reset();
    RegularView::OnDisable();
}

/// Triggers the actions of controls that are visible. Hidden controls ignore their keys.
void GameplayView::ListenTo(PlayerInputActions::GameplayActions& actions) {
    // Subscribes for as long as the view is enabled. The handlers take the input's value only to
    // share one signature; none of them uses it.
    auto on = [this](Engine::Event<const InputAction&>& event, auto action) {
        whileShown += event.Subscribe([action](const InputAction& input) { action(input.Value()); });
    };
    using Value = Engine::Vector2;
    on(actions.ReleaseHoldAcceleration.OnPerformed, [this](Value) {
        if (leverSystem->IsVisible()) leverSystem->ReleaseOrHoldLever();
    });
    on(actions.FireMachineGun.OnPerformed, [this](Value) {
        // Asks HasTrigger instead of the button's visibility, so that the key also works for a gun
        // that fires automatically.
        if (HasTrigger()) machineGunButton->StartShooting();
    });
    // Not tied to visibility: if the button vanishes while the key is held, the release must still
    // end the shooting.
    on(actions.FireMachineGun.OnCancelled, [this](Value) { machineGunButton->StopShooting(); });
    on(actions.FireMissile.OnPerformed, [this](Value) {
        if (missileButtonView->IsVisible()) missileButtonView->Fire();
    });
    on(actions.ChangeMissile.OnPerformed, [this](Value) {
        if (missileButtonView->IsVisible()) missileButtonView->ChangeMissile();
    });
    on(actions.UseCountermeasure.OnPerformed, [this](Value) {
        if (flareButton->IsVisible()) flareButton->Fire();
    });
    Engine::InputAction* enhancements[] = {&actions.UseEnhancement1, &actions.UseEnhancement2,
                                           &actions.UseEnhancement3};
    for (int slot = 0; slot < 3; ++slot) {
        // The slot is captured by value, because the handler outlives the loop.
        on(enhancements[slot]->OnPerformed, [this, slot](Value) {
            if (enhancementsView->IsVisible()) enhancementsView->Fire(slot);
        });
    }
    on(actions.ShowMap.OnPerformed, [this](Value) {
        if (radarSystem->IsVisible()) OnRadarClicked();
    });
    on(actions.ShowScores.OnPerformed, [this](Value) {
        if (hud->Owner().ActiveSelf()) OnScoresWanted(true);
    });
    // Releasing the key is passed on even if the HUD has been hidden since it was pressed, so the
    // scores don't stay open.
    on(actions.ShowScores.OnCancelled, [this](Value) { OnScoresWanted(false); });
    on(actions.Quit.OnPerformed, [this](Value) {
        if (restartButton->Owner().ActiveInHierarchy()) QuitGameplay();
    });
}

// Keys for the time after ShowWaitingMatchEnd has shown the message about the last jet. The
// subscriptions exist from the start, but do nothing until that message is active and no other
// screen covers the view.
void GameplayView::ListenAfterLastJet(PlayerInputActions& actions) {
    auto on = [this](Engine::Event<const InputAction&>& event, auto action) {
        whileShown += event.Subscribe([this, action](const InputAction&) {
            if (lastJetLost->ActiveInHierarchy() && !IsCovered()) action();
        });
    };
    on(actions.Asset.FindMap("Gameplay-UI")->Find("Back")->OnPerformed, [this] { QuitGameplay(); });
    on(actions.GameplayUI.TakeUIAction_Alternative.OnPerformed, [this] { OnScoresWanted(true); });
    on(actions.GameplayUI.TakeUIAction_Alternative.OnCancelled, [this] { OnScoresWanted(false); });
}

void GameplayView::OnFrame() {
    if (!healthComponent) return;
    // Passes the lives on only when they change, and switches the input blocker along with them.
    if (healthComponent->lives != currentLives) {
        currentLives = healthComponent->lives;
        hpView->SetCurrentLives(currentLives);
        // A jet that isn't ready yet has no lives.
        deadCamInputBlocker->Owner().SetActive(currentLives < 1);
    }
}

void GameplayView::OnLateFrame() {
    // Set when the HUD goes from hidden to shown. Its parts are then updated once more before this
    // frame ends, so they don't appear with old values.
    if (!std::exchange(isOutdated, false)) return;
    for (PlayerHudSubView* part : hud->Owner().GetAllInChildren<PlayerHudSubView>()) part->OnFrame();
}

// The order matters: touch and capture are looked at first, then pilotInput is updated, and only
// then are the cursor, stick and lever set from its result.
void GameplayView::FollowPilot() {
    using Device = PilotInput::Device;
    // The device steers only while the window has focus, the HUD is shown and the gameplay
    // controls are the current ones.
    const bool flies = hasFocus && hud->Owner().ActiveSelf() &&
                       ControllerInputManager::Instance()->CurrentActionMap() == ActionMap::Gameplay;
    // Holding Alt frees the mouse for the buttons on the HUD.
    const bool wantsButtons = Engine::Input::Of(GetWorld()).Held(Engine::Key::LeftAlt);
    const bool isTouched = analogStickSystem->IsTouched();
    // True only in the update in which the finger arrives, not while it stays on the stick.
    if (!std::exchange(stickTouched, isTouched) && isTouched) pilotInput->YieldToFinger();
    // Until the mouse is captured, the pointer can leave the window and return at another place. That would be a sharp
    // turn.
    const bool isWaiting =
        pilotInput->Used() == Device::Mouse && !mouseCaptured && Engine::DisplayWindow::Of(GetWorld());
    pilotInput->Update(GetWorld().Time().Delta(), flies, wantsButtons || isTouched || isWaiting);
    // Read again after the update, because the device in use may have changed in it.
    const Device device = pilotInput->Used();
    // The mouse is also wanted while no device has been used yet; only a gamepad does without it.
    // Releasing it is done at once, but capturing waits until no finger is down.
    const bool wantsMouse = flies && !wantsButtons && device != Device::Gamepad;
    // X11 never reports that a finger is lifted if the mouse was captured meanwhile.
    if (!wantsMouse || !HasFingers()) SetMouseCaptured(wantsMouse);
    stickCursor->SetAlpha(device == Device::Mouse && !wantsButtons ? 0.6f : 0);
    // With no device in use, stick and lever are left to the touch controls. Going on would
    // overwrite them in each update.
    if (device == Device::None) return;
    // Measured by the canvas height on both axes, so the cursor's range is round and doesn't grow
    // with a wider screen.
    const float reach = canvasRectTransform->Height() * PilotInput::MouseReach;
    stickCursor->GetRect().SetAnchoredPosition(pilotInput->Hand() * reach);
    // A finger on the stick takes precedence over the device.
    if (!isTouched) analogStickSystem->OverrideStickWithVector(pilotInput->Stick());
    if (!leverSystem->IsVisible()) return;
    if (device == Device::Gamepad) {
        // The gamepad sets the lever's position outright, converted to the slider's scale: -1
        // becomes 0, 0 becomes 0.5 and 1 becomes 1. The other devices move the slider in steps
        // from where it is.
        leverSystem->SetSliderValue(pilotInput->Lever() * 0.5f + 0.5f);
    } else {
        leverSystem->MoveSlider(pilotInput->LeverStep());
    }
}

bool GameplayView::HasFingers() const {
    const auto& input = Engine::Input::Of(GetWorld());
    // A pressed mouse button is also reported as a finger.
    return !input.Held(Engine::MouseButton::Left) && std::ranges::any_of(input.Touches(), [](const auto& touch) {
        // Touches that have ended or were cancelled can still be listed, but no longer count as
        // fingers.
        return touch.phase != Engine::TouchPhase::Ended && touch.phase != Engine::TouchPhase::Cancelled;
    });
}

void GameplayView::SetMouseCaptured(bool value) {
    auto window = Engine::DisplayWindow::Of(GetWorld());
    // FollowPilot calls this in nearly every update, so a value that is already set costs nothing.
    if (!window || mouseCaptured == value) return;
    // Keeps the window's answer, not the wish. If the capture fails, the flag stays false and the
    // next update tries again.
    mouseCaptured = window->SetMouseCaptured(value);
    Engine::InterfaceInput::Of(GetWorld()).SetMouseIgnored(mouseCaptured);
}

// Changes only the flag and the button. The callers choose the control scheme afterwards.
void GameplayView::SetControllerConnected(bool value) {
    hasControllerConnected = value;
    controlsButton->Owner().SetActive(!value);  // gamepads have only one control scheme
}

// Uses pilotInput without a test, so it may be called only while the view is enabled.
void GameplayView::HandleControllerChanged(bool isConnected) {
    SetControllerConnected(isConnected);
    pilotInput->SetGamepadConnected(isConnected);
    const ControlScheme wanted = WantedControlScheme();
    // If the wanted scheme is already in use, nothing is set and no text appears.
    if (controlScheme != wanted) SetControlScheme(wanted);
}

void GameplayView::HandleControlsButton() {
    if (hasControllerConnected) return;
    SetControlScheme(controlScheme == ControlScheme::Basic ? ControlScheme::Advanced : ControlScheme::Basic);
    if (Settings::AutoCalibrateGyro) {
        gyro->Calibrate();
    } else {
        gyro->CalibrateToDefault();
    }
    // Raised last, when the new scheme and the calibration are in place.
    OnChangedController();
}

// For changes during play: applies the scheme and tells the player its name.
void GameplayView::SetControlScheme(ControlScheme scheme) {
    UseControlScheme(scheme);
    controlsText->ShowText(CapitalText(scheme == ControlScheme::Advanced ? "advancedControl" : "basicControls"));
}

void GameplayView::UseControlScheme(ControlScheme scheme) {
    const bool advanced = scheme == ControlScheme::Advanced;
    // The Advanced scheme rolls by tilting the device. Without tilt control, the jet could never roll.
    const bool tilts = Settings::EnableGyro && Engine::Input::Of(GetWorld()).Acceleration() != Engine::Vector3();
    if (inputComponent) {
        // Advanced without tilt control becomes Hybrid for the jet, while controlScheme below
        // still records Advanced. The button therefore keeps switching between two schemes.
        inputComponent->buffer.inputScheme = !advanced ? InputScheme::Basic
                                             : tilts   ? InputScheme::Advanced
                                                       : InputScheme::Hybrid;
    }
    // ShowWaitingMatchEnd clears this flag. Without the test, connecting a gamepad afterwards
    // could bring the lever back.
    if (controlsEnabled) {
        gyroButton->Owner().SetActive(advanced && tilts);
        lever->SetActive(true);
    }
    controlScheme = scheme;
}

// The device's input is let go along with the on-screen stick, because FollowPilot would otherwise
// set the stick from it again.
void GameplayView::ResetAnalogStick() {
    if (pilotInput) pilotInput->LetGo();
    analogStickSystem->ResetAnalogStick();
}

void GameplayView::LetGoOfMouse() {
    if (pilotInput) pilotInput->LetGoOfMouse();
}

void GameplayView::ResetInputs() {
    ResetAnalogStick();
    leverSystem->ResetLever();
    machineGunButton->ResetButton();
}

bool GameplayView::HasTrigger() const {
    // A gun that fires automatically has no visible button, but the player may fire it, too.
    const bool firesByItself = inputComponent && inputComponent->Get<TargetComponent>()->machineGunAutoShoot;
    // The automatic gun has no visible button to ask, so the HUD as a whole decides.
    return machineGunButton->IsVisible() || (firesByItself && hud->Owner().ActiveInHierarchy());
}

// Missiles and enhancements

void GameplayView::SetMissileButtonsPosition(bool inverted) {
    // Normally the missile button is at -113 and the switch button at 44; inverted, they trade
    // places. The missile's name moves with its button.
    const float missilePlace = inverted ? SwitchPlace : MissilePlace;
    MoveX(missileButtonView->Owner(), missilePlace);
    MoveX(missileName->Owner(), missilePlace);
    Engine::Entity& change = missileSwitchButton->Owner();
    // The switch button also takes over the height of the missile button, so both stand in one
    // row, but keeps its own depth.
    change.SetLocalPosition({inverted ? MissilePlace : SwitchPlace, missileButtonView->Owner().LocalPosition().y,
                             change.LocalPosition().z});
}

// Sets only the two indexes. The icons and the name follow with the next RefreshMissile.
void GameplayView::SetMissileSlot(int missileIndex) {
    missileReloadComponent->SetCurrentSlotIndex(missileIndex);
    missileButtonView->nextSlotIndex = missileIndex + 1;
}

void GameplayView::RefreshMissile() {
    auto& slots = missileReloadComponent->Slots();
    // Gives null for an index outside the slots. With 2 slots and slot 1 selected by
    // SetMissileSlot, the next index is 2, so the secondary icon is left as it is.
    auto consumableOf = [&](int slot) {
        return slot >= 0 && size_t(slot) < slots.size() ? consumableCollection->GetById(slots[size_t(slot)].missileId)
                                                        : nullptr;
    };
    if (auto selected = consumableOf(missileReloadComponent->CurrentSlotIndex())) {
        const ConsumableDisplayInfo& info = *selected->consumableDisplayInfo;
        missileButtonView->ChangeMissileIconAndColor(info.FlatIcon(), info.FlatColor());
        // The tier follows the name as a Roman numeral, so tier 3 ends in "III".
        missileName->SetMissileName(info.GetHUDNameLocalized() + " " + FormatUtils::DecimalToRoman(selected->tier));
    }
    if (auto next = consumableOf(missileButtonView->nextSlotIndex)) {
        const ConsumableDisplayInfo& info = *next->consumableDisplayInfo;
        missileButtonView->ChangeSecondaryMissileIconAndColor(info.FlatIcon(), info.FlatColor());
    }
}

// Called by the missile button through the callback given in Setup. The display is refreshed
// before the event, so listeners find it up to date.
void GameplayView::HandleMissileChanged() {
    RefreshMissile();
    FeedbackManager::PlayChangeMissileButton();
    OnMissileSwitch();
}

// Needs Setup to have run, as it dereferences three members that are filled there.
void GameplayView::SetupAvailableEnhancements() {
    enhancementsView->Setup(*inputComponent, *enhancementSystem, *consumableCollection);
}

// Visibility

void GameplayView::SetHudAndSubviewsActive(bool visible) {
    // Must be tested before the HUD is activated, when its old state is still known. Showing a HUD
    // that is already visible changes nothing here.
    if (visible && !hud->Owner().ActiveSelf()) isOutdated = true;
    hud->Owner().SetActive(visible);
    // Hiding also removes the message about the last jet, and showing the HUD again doesn't bring
    // it back.
    if (!visible) lastJetLost->SetActive(false);
    for (auto& view : hudSubViews) {
        // A view in the list may have been destroyed in the meantime.
        if (view) view->SetActive(visible);
    }
}

// Puts the warnings above the given canvas: over a cover with order 10 they get 11. With null they
// give up their own order and are sorted with the HUD again.
void GameplayView::RaiseWarnings(const Engine::Canvas* cover) {
    // Within the HUD, only the warnings have canvases of their own.
    for (Engine::Canvas* warnings : hud->Owner().GetAllInChildren<Engine::Canvas>(true)) {
        if (cover) warnings->SetSortingOrder(cover->SortingOrder() + 1);
        warnings->SetOverridesSorting(cover);
    }
}

void GameplayView::FadeHudTo(float alpha) {
    // A fade that is still running would compete with the new one for the same alpha.
    Engine::KillTweens(*hud);
    Engine::Fade(*hud, alpha, HudFadeAnimationDuration);
}

void GameplayView::ShowBlackOverlay(float duration) {
    Engine::KillTweens(*blackOverlay);
    blackOverlay->Owner().SetActive(true);
    // Zero or a negative duration means black at once, without a tween.
    if (duration <= 0) return blackOverlay->SetAlpha(1);
    Engine::Fade(*blackOverlay, 1, duration);
}

void GameplayView::HideBlackOverlay(float duration) {
    Engine::KillTweens(*blackOverlay);
    // The overlay is deactivated only after the fade, or it would vanish at once.
    Engine::Fade(*blackOverlay, 0, duration).OnComplete([this] { blackOverlay->Owner().SetActive(false); });
}

void GameplayView::SetBlind(bool value) {
    // Repeating the current value is ignored, so a caller may pass it every frame without
    // restarting the fade.
    if (std::exchange(isBlind, value) == value) return;
    // Gradually, because the sudden change would be a flash, above all at night.
    constexpr float Density = 0.8f, Seconds = 0.3f;
    Engine::KillTweens(*blind);
    blind->Owner().SetActive(true);
    // Takes the colour of the fog but keeps the present alpha, so a fade that was interrupted
    // halfway goes on from there.
    blind->SetColor(Engine::Environment::Current().fogColor.WithAlpha(blind->GetColor().a));
    // Reads isBlind when the fade ends instead of capturing the value, so the latest state decides
    // whether the overlay stays active.
    Engine::Fade(*blind, value ? Density : 0, Seconds).OnComplete([this] { blind->Owner().SetActive(isBlind); });
}

// Leaves the player as a spectator. The flight controls are hidden, which also makes most of their
// keys idle in ListenTo, and the message shown here switches on the keys of ListenAfterLastJet.
void GameplayView::ShowWaitingMatchEnd() {
    hud->Owner().SetActive(true);
    deadCamInputBlocker->Owner().SetActive(true);
    for (PlayerHudSubView* control : std::initializer_list<PlayerHudSubView*>{
             analogStickSystem.Get(), enhancementsView.Get(), flareButton.Get(), machineGunButton.Get(),
             missileButtonView.Get(), missileName.Get(), missileSwitchButton.Get(), hpView.Get(),
             switchControlsButtonView.Get()}) {
        control->SetVisibility(false);
    }
    gyroButton->Owner().SetActive(false);
    lever->SetActive(false);
    mapHint->SetActive(false);
    lastJetLost->SetActive(true);
    // From now on UseControlScheme leaves the lever and the gyro button hidden.
    controlsEnabled = false;
}

void GameplayView::SetObjectiveContainer(bool enabled, const std::string& textKey, const std::string& image) {
    objectiveContainer->Owner().SetActive(enabled);
    objectiveLabel->SetText(LocalizationManager::GetLocalizedString(textKey));
    objectiveImage->SetPicture(image);
}

void GameplayView::SetToastShips(std::vector<Engine::Ref<Ship>> ships, std::string gamemodeKey) {
    // Comes first, because the next line moves the list away.
    radarSystem->SetShips(ships);
    toastManager->SetupShips(std::move(ships), std::move(gamemodeKey));
}

void GameplayView::UpdateNetworkData(int rtt, int rollbacks, int recentRollbacks) {
    connectionQualityView->UpdateWithNetworkingData(rtt, rollbacks, recentRollbacks);
}

}  // namespace Stratolance::Match
