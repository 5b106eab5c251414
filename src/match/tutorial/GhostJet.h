#pragma once

#include "engine/render/Renderer.h"
#include "engine/ui/Tween.h"
#include "match/jets/JetSystemsController.h"

namespace Stratolance::Match {

/// A see-through copy of the player's aircraft that shows him a manoeuvre: again and again it glides from his own place
/// to where he is to be.
class GhostJet : public Engine::Component {
public:
    /// Degrees of bank at the end of the way.
    float rotateZAxis = 0;
    /// Of the end of the way from what it follows, in the world.
    Engine::Vector3 positionOffset;

    /// Seconds for one glide.
    void Show(float tweenDuration);
    void Hide();
    void SetTargetTransform(Engine::Entity* value) { targetTransform = value; }

    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;

private:
    /// The player's aircraft is known only once it flies.
    void MakeModel();
    void StopTweens();

    Engine::Ref<JetSystemsController> playerJetSystemsController;
    Engine::Ref<Engine::Entity> jetModel, moveJetModel, targetTransform;
    std::vector<Engine::Ref<Engine::Renderer>> renderers;
    float materialAlpha = 0.1f, moveJetProgression = 0;
    Engine::Tween tweenAlpha, tweenProgression;
};

}  // namespace Stratolance::Match
