/*
 * Shows a pulsating ghost aircraft that glides from the player's aircraft to a target pose. Show
 * builds the model if needed and starts two endless tweens, which only change materialAlpha and
 * moveJetProgression. OnFrame turns these numbers into transparency and position. Hide deactivates
 * the entity and ends the tweens.
 */
#include "match/tutorial/GhostJet.h"

#include "art/JetModel.h"
#include "match/render/aircraft/AircraftLook.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<GhostJet> registered;

void GhostJet::Describe(Engine::Fields& fields) {
    fields("RotateZAxis", rotateZAxis)("PositionOffset", positionOffset);
    fields("playerJetSystemsController", playerJetSystemsController)("jetModel", jetModel);
    fields("moveJetModel", moveJetModel)("targetTransform", targetTransform);
}

void GhostJet::MakeModel() {
    // Filled renderers mean that the model exists. The early returns below leave them empty, so
    // the next Show tries again.
    if (!renderers.empty()) return;
    const auto visual = playerJetSystemsController->Get<JetDataComponent>()->gameplayJetData.aircraftVisual;
    if (!visual) return;
    auto ghostly = Engine::Material::Create("Shield");
    if (!ghostly) return;
    for (LodJetParts& level : ShowAircraft(AircraftShape::Of(visual->Id()), *moveJetModel)) {
        for (Engine::Renderer* renderer : level.renderers) {
            for (int slot = 0; slot < renderer->MaterialCount(); ++slot) renderer->SetSharedMaterial(ghostly, slot);
            renderer->castShadows = false;
            renderers.push_back(renderer);
        }
    }
}

void GhostJet::Show(float tweenDuration) {
    MakeModel();
    Owner().SetActive(true);
    // Show may be called while a demonstration runs. Old tweens would then compete with the new
    // ones for the same two values.
    StopTweens();
    materialAlpha = 0.1f;
    moveJetProgression = 0;
    constexpr float PulseSeconds = 0.5f;
    tweenAlpha = Engine::Animate(
        *this, [this] { return materialAlpha; }, [this](float value) { materialAlpha = value; }, 1, PulseSeconds);
    // Yoyo runs back and forth: half a second from 0.1 to 1, then half a second back. The glide
    // below has no such mode and starts again from the player.
    tweenAlpha.SetLoops(-1, Engine::LoopType::Yoyo);
    tweenProgression = Engine::Animate(
        *this, [this] { return moveJetProgression; }, [this](float value) { moveJetProgression = value; }, 1,
        tweenDuration);
    tweenProgression.SetLoops(-1);
}

void GhostJet::Hide() {
    Owner().SetActive(false);
    StopTweens();
}

void GhostJet::StopTweens() {
    tweenAlpha.Kill();
    tweenProgression.Kill();
}

void GhostJet::OnFrame() {
    for (auto& renderer : renderers) {
        // The alpha goes into each renderer's block, so the material they share stays unchanged.
        Engine::Block block = renderer->GetBlock();
        block.Set("_BaseColor", Engine::Color::White.WithAlpha(materialAlpha));
        renderer->SetBlock(block);
    }
    Engine::Entity* aircraft = playerJetSystemsController ? playerJetSystemsController->AircraftModel() : nullptr;
    if (!targetTransform || !aircraft) return;
    Owner().SetPlace(targetTransform->Position() + positionOffset,
                     Engine::Quaternion::LookRotation(targetTransform->Forward()));
    jetModel->SetLocalRotation(Engine::Quaternion::Euler(0, 0, rotateZAxis));
    const float way = Engine::Clamp01(moveJetProgression);
    // Both ends are read anew in each frame, so the glide follows a moving player. At 0.25, the
    // ghost is a quarter of the way to jetModel, whose bank was set just before.
    moveJetModel->SetPlace(Lerp(aircraft->Position(), jetModel->Position(), way),
                           Lerp(aircraft->Rotation(), jetModel->Rotation(), way));
}

}  // namespace Stratolance::Match
