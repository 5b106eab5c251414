#pragma once

#include "engine/render/Renderer.h"
#include "engine/ui/Tween.h"
#include "match/jets/JetSystemsController.h"

namespace Stratolance::Match {

/// A transparent copy of the player's aircraft that demonstrates a manoeuvre: it repeatedly glides from the player's
/// position to the position they should reach.
class GhostJet : public Engine::Component {
public:
    /// Bank angle at the end of the glide, in degrees.
    float rotateZAxis = 0;
    /// Offset of the glide's end from the target entity, in world space. See SetTargetTransform.
    Engine::Vector3 positionOffset;

    /// Starts the demonstration. tweenDuration is the time of one glide in seconds.
    void Show(float tweenDuration);
    void Hide();
    void SetTargetTransform(Engine::Entity* value) { targetTransform = value; }

    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;

private:
    /// Creates the model at the first call of Show, because the player's aircraft isn't known earlier.
    void MakeModel();
    void StopTweens();

    Engine::Ref<JetSystemsController> playerJetSystemsController;
    Engine::Ref<Engine::Entity> jetModel, moveJetModel, targetTransform;
    std::vector<Engine::Ref<Engine::Renderer>> renderers;
    float materialAlpha = 0.1f, moveJetProgression = 0;
    Engine::Tween tweenAlpha, tweenProgression;
};

}  // namespace Stratolance::Match
