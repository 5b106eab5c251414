#pragma once

#include "data/cosmetics/PaintJob.h"
#include "match/jets/state/TargetComponent.h"
#include "match/jets/weapons/MachineGunSystem.h"
#include "match/render/aircraft/AnimationSystem.h"
#include "match/render/cutscenes/CutsceneController.h"
#include "match/sound/JetAudioSystem.h"
#include "match/tutorial/TutorialStep.h"

namespace Stratolance::Match {

/// Plays the cutscene at the start of the lesson, but only once.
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
    /// Position of the wingman in the cutscene.
    Engine::Ref<Engine::Entity> secondJet;
    Pattern playerJetPaintJob, secondJetPaintJob;
    Engine::Ref<Engine::Entity> jetInitialTransform;
    /// Audio event of the music before the fight.
    uint32_t audioEvent = 0;
    bool finished = false, showing = false;
};

/// Hides all instruments except the target screen. Finishes at once.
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

/// A step that only shows messages.
class TutorialDialogStep final : public TutorialStep {
public:
    void OnEnterStartState() override { ShowObjective(false); }
    void CleanUp() override { ShowObjective(true); }
    bool IsFinished() const override { return true; }
};

/// Shows the messages at the end of the lesson.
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

/// Lets the player choose their control scheme.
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
