/*
 * Stages a cutscene with copies of the match's jets and ships, and reports its end through a task.
 * SetupCinematic fills the placements, switches to the cinematic camera and creates the view;
 * Perform then starts the sound and the timeline. The end of the timeline, a timer or a skip leads
 * to HandleOver, which completes the task, and FinishCinematic gives the cameras back and removes
 * the view. Meanwhile, the frame methods fly the jets and aim the camera.
 */
#include "match/render/cutscenes/CutsceneController.h"

#include "core/audio/AudioManager.h"
#include "core/input/ControllerInputManager.h"
#include "data/Services.h"
#include "data/match/GamemodesUtils.h"
#include "engine/input/Input.h"
#include "engine/ui/MakeView.h"
#include "engine/world/World.h"
#include "libs/localization/CapitalText.h"
#include "match/control/ships/show/ShipVisuals.h"
#include "match/jets/JetSystemsController.h"
#include "match/jets/model/AircraftVisual.h"
#include "match/jets/player/Cameras.h"
#include "match/render/aircraft/AircraftCustomization.h"
#include "match/render/aircraft/EngineEffects.h"

namespace Stratolance::Match {

using Dravo::LocalizationPreprocess;
using Engine::Entity;

const Engine::RegisterComponents<CutsceneView, CutsceneController> registered;

// State group of sounds that depend on what the player does
static constexpr std::string_view StateGroupPlayer = "player_state";
static constexpr std::string_view StatePlayerCinematic = "cinematic", StatePlayerAlive = "alive";

void CutsceneController::Describe(Engine::Fields& fields) {
    fields("cinematicCamera", cinematicCamera)("focus", focus)("flight", flight)("speed", speed)("circle", circle);
    fields("aircraftPlacements", aircraftPlacements)("opponentPlacements", opponentPlacements);
    fields("audioEventStart", audioEventStart)("audioEventStop", audioEventStop);
    fields("defeatAudioEventStart", defeatAudioEventStart)("defeatAudioEventStop", defeatAudioEventStop);
}

void CutsceneController::SetupCinematic(const Cast& cast) {
    const std::string& mode = cast.gamemodeKey;
    // Only the intro of a mode without teams shows a single jet. Team modes and cutscenes after a
    // match show up to three.
    const bool withWingmen = GamemodesUtils::IsGameModeTeamBased(mode) || !cast.isStartCutscene;
    PlaceJets(cast.jets, aircraftPlacements, withWingmen ? 3 : 1);
    if (mode == GamemodesUtils::DeathmatchKey || mode == GamemodesUtils::FreeForAllKey) {
        PlaceJets(cast.opponents, opponentPlacements, 3);
    }
    if (mode == GamemodesUtils::SkirmishKey) {
        // In this mode, ships take the placements that opposing jets have in others. Surplus ships
        // are left out, and a null ship leaves its placement empty.
        for (size_t i = 0; i < std::min(cast.ships.size(), opponentPlacements.size()); ++i) {
            if (cast.ships[i]) ShowShip(cast.ships[i]->Model(), *opponentPlacements[i]);
        }
    }
    SwitchCameras(true);

    isIntro = cast.isStartCutscene;
    view = &Engine::MakeView<CutsceneView>();
    view->title->Owner().SetActive(isIntro);  // after a match, the results are shown instead
    if (isIntro) view->gameModeText->SetText(TitleOf(cast));
    subscriptions += view->skipButton->OnClick.Subscribe([this] { SkipCinematic(); });
    subscriptions += Engine::InterfaceInput::Of(GetWorld()).OnUnusedKey.Subscribe([this](auto& key) {
        if (key.key == Engine::KeyEvent::Key::Enter) SkipCinematic();
    });
    auto& actions = ControllerInputManager::Instance()->PlayerInputActions().GameplayUI;
    subscriptions +=
        actions.TakeUIAction.OnPerformed.Subscribe([this](const Engine::InputAction&) { SkipCinematic(); });
    view->Owner().SetActive(true);
    // Resets the sounds to the default pair, so SetupAudioEvent has an effect only if it is called
    // after this method.
    currentEvents = {audioEventStart, audioEventStop};
    // Hiding the view also turns off skipping, because SkipCinematic does nothing while the view
    // is inactive.
    subscriptions += mainTimeline->OnSignal.Subscribe([this](const std::string& signal) {
        // From then on, the results are shown, with a button that uses the same keys.
        if (signal == "ShowOstrel") view->Owner().SetActive(false);
        OnSignal(signal);
    });
    subscriptions += mainTimeline->OnStopped.Subscribe([this](auto&) { HandleOver(); });
}

void CutsceneController::PlaceJets(const std::array<const JetSystemsController*, 3>& jets,
                                   const std::vector<Engine::Ref<Entity>>& placements, size_t count) {
    // `count` must not exceed 3, the size of `jets`. A missing jet leaves its placement unused,
    // and the others keep their places.
    for (size_t i = 0; i < std::min(count, placements.size()); ++i) {
        if (!jets[i]) continue;
        const auto visual = jets[i]->Get<JetDataComponent>()->gameplayJetData.aircraftVisual;
        constexpr float Thrust = 0.6f;
        const AircraftShape& shape = AircraftShape::Of(visual->Id());
        ShowAircraft(shape, *placements[i]);
        for (auto& engine : ShowAfterburners(shape, *placements[i])) engine->SetAfterburnerIntensity(Thrust);
        // The flown model can be missing. The placement then keeps the look that ShowAircraft gave
        // it.
        Entity* flown = jets[i]->AircraftModel();
        auto* paint = flown ? flown->GetInChildren<AircraftCustomization>(true) : nullptr;
        if (paint) paint->ShareWith(*placements[i]->Get<AircraftCustomization>());
    }
}

std::string CutsceneController::TitleOf(const Cast& cast) const {
    // A title given by the caller replaces the whole text, including the team's name.
    if (!cast.titleKey.empty()) {
        return CapitalText(cast.titleKey);
    }
    const bool practice = cast.matchType == MatchType::Offline;
    std::string title = CapitalText(GamemodesUtils::GetCutsceneNameKey(cast.gamemodeKey, practice));
    if (GamemodesUtils::IsGameModeTeamBased(cast.gamemodeKey)) {
        title += " - " +
                 Services::GetLocalizedString(GamemodesUtils::GetTeamNameKey(cast.gamemodeKey, cast.team, cast.team));
    }
    return title;
}

void CutsceneController::SetupAudioEvent(bool playWinVo) {
    currentEvents = playWinVo ? SoundEvents{audioEventStart, audioEventStop}
                              : SoundEvents{defeatAudioEventStart, defeatAudioEventStop};
}

Engine::Task<> CutsceneController::Perform() {
    // An event of 0 means that there is no sound; the state of the sounds then stays as it is,
    // too.
    if (currentEvents.start) {
        AudioManager::SetStateForEvent(StateGroupPlayer, StatePlayerCinematic);
        AudioManager::SendAudioEvent(currentEvents.start);
    }
    // Created before the timeline starts, so that HandleOver finds a task to complete however
    // early the end is reported.
    over.emplace();
    mainTimeline->Play();
    // A timeline with AtEnd::Hold never reports its end.
    if (mainTimeline->GetAtEnd() == Engine::TimelinePlayer::AtEnd::Hold) {
        Engine::CallLater(*this, float(mainTimeline->Duration()), [this] { HandleOver(); });
    }
    return over->GetTask();
}

// Hiding the button also ends the check for Space in OnFrame. `over` is still empty if the
// timeline stops before Perform was called.
void CutsceneController::HandleOver() {
    if (view) view->skipButton->Owner().SetActive(false);
    if (over) over->Complete();
}

// Reached from the button, Enter, the controller and Space. The checks make calls outside the
// running cutscene harmless: before Perform `over` is empty, and after the end it is done.
void CutsceneController::SkipCinematic() {
    // A time scale of 0 means that the player is answering a popup.
    if (!over || over->Done() || !view || !view->Owner().ActiveSelf() || GetWorld().Time().Scale() == 0) return;
    if (currentEvents.stop) {
        AudioManager::SetStateForEvent(StateGroupPlayer, StatePlayerAlive);
        AudioManager::SendAudioEvent(currentEvents.stop);
    }
    // Jumps to the last moment, so that the scene is left as the timeline would leave it, and
    // completes the task without waiting for the timeline to report its end.
    mainTimeline->SetTime(mainTimeline->Duration());
    HandleOver();
}

void CutsceneController::FinishCinematic() {
    // A cutscene that runs to its end gets here without passing through SkipCinematic, so the
    // state has to be restored here as well.
    AudioManager::SetStateForEvent(StateGroupPlayer, StatePlayerAlive);
    SwitchCameras(false);
    // Hidden at once: destroyed objects are still drawn in this frame.
    Owner().SetActive(false);
    if (!view) return;
    view->Owner().SetActive(false);
    view->Owner().Destroy();
}

void CutsceneController::SwitchCameras(bool toCinematic) {
    for (MainCameraComponent* camera : ComponentsContainer<MainCameraComponent>::ListIterator()) {
        camera->SetCameraEnabled(!toCinematic);
    }
    cinematicCamera->SetEnabled(toCinematic);
}

void CutsceneController::OnFrame() {
    const float way = speed * GetWorld().Time().Delta();
    if (circle > 0) {
        // Arc length divided by radius is the angle in radians. At 160 metres per second, a frame
        // of 0.02 seconds covers 3.2 metres; on a circle of 1600 metres, that is 0.002 radians or
        // about 0.11 degrees.
        const float turn = way / circle * Engine::RadiansToDegrees;
        flight->SetLocalRotation(Engine::Quaternion::AngleAxis(turn, Engine::Vector3::Up) * flight->LocalRotation());
    }
    // Moves along the heading that was just turned, which bends the path into a circle.
    flight->SetLocalPosition(flight->LocalPosition() + flight->LocalRotation() * Engine::Vector3{0, 0, way});
    // After a match, many players are still pressing Space to fire.
    const bool offered = isIntro && view && view->skipButton->Owner().ActiveInHierarchy();
    if (offered && Engine::Input::Current().Pressed(Engine::Key::Space)) SkipCinematic();
}

void CutsceneController::OnLateFrame() {
    // Done late, after OnFrame has moved the jets, so that the camera aims at where things are in
    // this frame.
    cinematicCamera->Owner().LookAt(focus->Position());
}

void CutsceneController::OnDestroy() {
    // Removes the view also if the cutscene is destroyed without FinishCinematic.
    if (view) view->Owner().Destroy();
}

}  // namespace Stratolance::Match
