#pragma once

#include "data/cosmetics/PaintJob.h"
#include "match/jets/state/TargetComponent.h"
#include "match/jets/weapons/MachineGunSystem.h"
#include "match/render/aircraft/AnimationSystem.h"
#include "match/render/cutscenes/CutsceneController.h"
#include "match/sound/JetAudioSystem.h"
#include "match/tutorial/TutorialStep.h"

namespace Stratolance::Match {

/// The film at the beginning, once.
class TutorialIntroCutscene final : public TutorialStep {
public:
    void Describe(Engine::Fields& fields) override;
    void OnEnterPopupState() override;
    void OnEnterStartState() override;
    void CleanUp() override;
    bool IsFinished() const override { return finished; }

private:
    Engine::Routine Play();

    Engine::Ref<PlayerJetComponent> playerJet;
    Engine::Ref<CameraComponent> playerCameraComponent;
    Engine::Ref<AnimationComponent> playerAnimationComponent;
    Engine::Ref<AnimationSystem> playerAnimationSystem;
    Engine::Ref<JetAudioSystem> playerAudioSystem;
    Engine::Ref<CutsceneController> introTimeline;
    /// The wingman's place in the film.
    Engine::Ref<Engine::Entity> secondJet;
    Pattern playerJetPaintJob, secondJetPaintJob;
    Engine::Ref<Engine::Entity> jetInitialTransform;
    /// The music before the fight.
    uint32_t audioEvent = 0;
    bool finished = false, showing = false;
};

/// Clears the display but for what is aimed at. Over at once.
class TutorialStepIdle final : public TutorialStep {
public:
    void Describe(Engine::Fields& fields) override;
    void OnEnterStartState() override;
    void CleanUp() override { ShowObjective(true); }
    bool IsFinished() const override { return finished; }

private:
    Engine::Ref<TargetComponent> playerTargetComponent;
    Engine::Ref<MachineGunSystem> machineGunSystem;
    bool finished = false;
};

/// Only something said.
class TutorialDialogStep final : public TutorialStep {
public:
    void OnEnterStartState() override { ShowObjective(false); }
    void CleanUp() override { ShowObjective(true); }
    bool IsFinished() const override { return true; }
};

/// The last words.
class TutorialStepEndDialogue final : public TutorialStep {
public:
    void OnEnterStartState() override {
        ShowObjective(false);
        finished = true;
    }
    void CleanUp() override { ShowObjective(true); }
    bool IsFinished() const override { return finished; }

private:
    bool finished = false;
};

/// The player chooses his control scheme.
class TutorialSetControlScheme final : public TutorialStep {
public:
    void OnEnterStartState() override;
    void CleanUp() override;
    bool IsFinished() const override { return finished; }

private:
    void HandleSelected(ControlScheme scheme);

    bool finished = false;
    Engine::Subscription selected;
};

}  // namespace Stratolance::Match
