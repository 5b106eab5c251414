/*
 * Connects the player's jet to the match's screen, asks before quitting and leads back to the
 * hangar. Popups switch the controls to the interface, and a routine restores suitable controls
 * once the last popup is closed. The flag leaving tells these delayed steps that the player has
 * confirmed, so that they don't undo the switch to the hangar. The return itself runs in a free
 * coroutine, which outlives this controller.
 */
#include "screens/match/GameplayViewController.h"

#include "core/audio/AudioManager.h"
#include "core/input/ControllerInputManager.h"
#include "core/quality/PerformanceEvents.h"
#include "core/utilities/SceneNames.h"
#include "data/GameCollections.h"
#include "data/Services.h"
#include "engine/world/World.h"
#include "libs/localization/CapitalText.h"
#include "match/jets/player/Cameras.h"
#include "screens/ViewControllerFactory.h"
#include "screens/hangar/HangarViewController.h"
#include "ui/framework/SceneWireframe.h"

namespace Stratolance {

using Match::ComponentsContainer;

void GameplayViewController::Present() {
    SetupView();
    InternalSetup();
    AudioManager::SendAudioEvent(AudioEvents::AmbStopHangar);
    AudioManager::SendAudioEvent(AudioEvents::StopMusicHangar);
}

void GameplayViewController::SetupView() {
    // The jet and the main camera must already exist in the match scene when the screen is
    // presented, since both are dereferenced right away.
    playerJet = ComponentsContainer<Match::PlayerJetComponent>::First();
    view->Setup({.playerJet = *playerJet,
                 .mainCamera = *ComponentsContainer<Match::MainCameraComponent>::First()->Camera(),
                 .consumables = collections.consumables,
                 .configs = configs,
                 .mapTextureKey = radarMap.textureId,
                 .battleZoneEnabled = radarMap.battleZoneEnabled,
                 .battleZoneRadius = radarMap.battleZoneRadius});
    subscriptions += view->QuitGameplay.Subscribe([this] { QuitGameplay({}, {}); });
    auto& health = *playerJet->Get<Match::HealthComponent>();
    lifeSubscriptions += health.OnDestroyed.Subscribe([this](const Match::DamageSource* source) {
        const int own = playerJet->Get<Match::IdComponent>()->jetIndex;
        // Destruction without a source counts as the player's own doing: if the player's jet has
        // index 3, the source passed on has index 3 too.
        HandlePlayerStartRespawn(source ? *source : Match::DamageSource{.jetIndex = own});
    });
    lifeSubscriptions += health.OnRevived.Subscribe([this] { HandlePlayerRespawned(); });
}

void GameplayViewController::SwitchControls(ActionMap map) {
    ControllerInputManager::Instance()->SwitchCurrentActionMap(map);
}

void GameplayViewController::Dismiss() {
    ForgetPlayerJet();
}

void GameplayViewController::QuitGameplay(Action onCloseConfirmed, Action onDismissed) {
    // While another popup is open the request is dropped, and neither callback is called.
    if (IsPresentingViewController()) return;
    auto popup = factory.CreateGenericPopupViewController();
    auto leave = [this, onCloseConfirmed] {
        // Set before anything else, because closing the popup triggers the handler in Ask and the
        // routine in ReturnControlsLater, and both check it.
        leaving = true;
        SwitchControls(ActionMap::Metagame);
        if (onCloseConfirmed) onCloseConfirmed();
        ReturnToMenu();
    };
    popup->SetupTwoButtons(
        {Services::GetLocalizedString("quitMatch"), Services::GetLocalizedString("quitMatchConfirmationPhrase")},
        {GenericPopupButtonColor::White, CapitalText("no"), onDismissed},
        {GenericPopupButtonColor::Yellow, CapitalText("yes"), leave}, [] {}, true);
    SwitchControls(ActionMap::GameplayUI);
    Ask(std::move(popup));
    // Must follow Ask, because the routine waits until no view is presented and could otherwise
    // finish before the popup appears.
    ReturnControlsLater();
}

void GameplayViewController::Ask(std::unique_ptr<IGenericPopupViewController> question) {
    wireframe.PresentCrosshairView();
    // Subscribe before the question is moved into PresentViewController, because the pointer is
    // empty afterwards.
    subscriptions += question->AfterDismiss.Subscribe([this] {
        if (!leaving) wireframe.DismissCrosshair();  // the hangar needs the cursor
    });
    PresentViewController(std::move(question));
}

/// Restores the controls once no popup is open any more, however it was closed. By then the jet may have been
/// destroyed, or the match may be over.
void GameplayViewController::ReturnControlsLater() {
    view->StartRoutine(WaitUntilNoViewIsPresented([this] {
        const bool flies = playerJet && playerJet->Get<Match::HealthComponent>()->IsAlive();
        if (leaving) return;
        // The jet gets its controls back only if it is alive and its life events are still
        // observed. If it was destroyed while the popup was open, the controls stay with the
        // interface.
        SwitchControls(flies && !lifeSubscriptions.Empty() ? ActionMap::Gameplay : ActionMap::GameplayUI);
    }));
}

static void PresentHangar(SceneWireframe& wireframe, ViewControllerFactory& factory) {
    wireframe.SetActiveScene(Scenes::HangarScene);
    for (uint32_t event : {AudioEvents::SetStopGameplay, AudioEvents::StopMenuPulse, AudioEvents::MusicHangar,
                           AudioEvents::AmbPlayHangar}) {
        AudioManager::SendAudioEvent(event);
    }
    ControllerInputManager::Instance()->SwitchCurrentActionMap(ActionMap::Metagame);
    wireframe.PresentViewController(factory.CreateHangarViewController());
}

/// Not a member function, because it goes on after the match's screen is destroyed.
static Engine::Task<> ShowHangar(SceneWireframe& wireframe, ViewControllerFactory& factory) {
    const auto measured = Performance::Events::PushScopedLoadState();
    Engine::Scenes& scenes = Engine::World::Current().GetScenes();
    const bool hasMetagame = scenes.Exists(Scenes::MetagameScene);
    // Tasks go on one frame after the scene is loaded. Until then, the player would see a hangar without aircraft.
    const auto untilLoaded = scenes.OnLoaded.Subscribe([&, hasMetagame](const Engine::Scene& scene) {
        // With a metagame scene, the hangar's screen waits for that scene, which is loaded last.
        // Without one, the hangar scene itself is the signal.
        if (scene.Name() == (hasMetagame ? Scenes::MetagameScene : Scenes::HangarScene)) {
            PresentHangar(wireframe, factory);
        }
    });
    // Not awaited yet, so that the second scene can be requested immediately instead of after the
    // hangar has loaded.
    auto loadingHangar = scenes.Load(Scenes::HangarScene);
    if (hasMetagame) {
        co_await scenes.Load(Scenes::MetagameScene, Engine::LoadMode::Additive);
    }
    // Keeps the coroutine, and with it the subscription above, alive until the hangar is loaded.
    // This matters most when there is no metagame scene to wait for.
    co_await loadingHangar;
}

void GameplayViewController::ReturnToMenu() {
    DismissAttachedControllers();
    // The task isn't awaited and continues by itself while the match's scene and this screen go
    // away.
    ShowHangar(wireframe, factory);
}

}  // namespace Stratolance
