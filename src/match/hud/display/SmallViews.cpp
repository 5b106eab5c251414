/*
 * Small components that each do one job for the entity they sit on. The two buttons subscribe to
 * the click of a Button on their own entity in OnCreate, and the prewarming runs once in OnStart.
 * The debug text is the one that works in every frame: it looks up the player's input at the
 * start, then polls the sensors while its option is on.
 */
#include "match/hud/display/SmallViews.h"

#include "engine/base/Format.h"
#include "engine/input/Input.h"
#include "match/control/debug/CheatData.h"
#include "match/jets/state/Identity.h"
#include "match/jets/weapons/Effects.h"
#include "match/net/NetTime.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<MissionObjectiveView, UnlockAtOverlay, DebugText, ToggleActiveButton,
                                 RestartSceneButton, PrewarmParticles>
    registered;

void UnlockAtOverlay::SetRank(const Engine::Sprite& picture, const std::string& name) {
    rankImage->SetPicture(picture);
    rankLabel->SetText(name);
}

// DebugText

void DebugText::Describe(Engine::Fields& fields) {
    fields("labelsContainer", labelsContainer)("accelerometerLabel", accelerometerLabel);
    fields("gyroDataLabel", gyroDataLabel)("pingLabel", pingLabel);
}

void DebugText::OnStart() {
    // Looks for the jet this once. If there is none yet, inputComponent stays null and OnFrame
    // keeps the labels hidden even with the option on.
    if (auto player = ComponentsContainer<PlayerJetComponent>::First()) inputComponent = player->Get<InputComponent>();
}

void DebugText::OnFrame() {
    const bool shown = CheatData::Instance().showJetDebugText && inputComponent;
    labelsContainer->SetActive(shown);
    if (!shown) return;
    auto write = [](Engine::Text& label, Engine::Vector3 value) {
        label.SetText(Engine::Format("({0:F2}, {1:F2}, {2:F2})", value.x, value.y, value.z));
    };
    write(*accelerometerLabel, Engine::Input::Of(GetWorld()).Acceleration());
    write(*gyroDataLabel, inputComponent->buffer.rotation);
    pingLabel->SetText(Engine::Format("{0:N}", NetTime::Now().rtt));
}

// Buttons

void ToggleActiveButton::OnCreate() {
    // Flips the entity's own flag, not its state in the hierarchy, so a press has an effect even
    // while a parent is hidden.
    Get<Engine::Button>()->OnClick.Add([this] { gameObject->SetActive(!gameObject->ActiveSelf()); });
}

void RestartSceneButton::OnCreate() {
    Get<Engine::Button>()->OnClick.Add([this] {
        auto& scenes = GetWorld().GetScenes();
        scenes.Load(scenes.Active().Name());
    });
}

void PrewarmParticles::OnStart() {
    // Reaches direct children only; those without an AerialExplosion are passed over.
    for (int i = 0; i < Owner().ChildCount(); ++i) {
        if (auto explosion = Owner().Child(i).Get<AerialExplosion>()) explosion->Warmup();
    }
}

void MissionObjectiveView::Describe(Engine::Fields& fields) {
    fields("text", text);
}
void UnlockAtOverlay::Describe(Engine::Fields& fields) {
    fields("rankImage", rankImage)("rankLabel", rankLabel);
}
void ToggleActiveButton::Describe(Engine::Fields& fields) {
    fields("gameObject", gameObject);
}

}  // namespace Stratolance::Match
