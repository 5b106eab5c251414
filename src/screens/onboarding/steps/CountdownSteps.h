#pragma once

#include "match/hud/intro/TimerView.h"
#include "screens/onboarding/ScreenStep.h"

namespace Stratolance {

/// Base of the steps that explain a game mode before the first practice match in it. The match's countdown waits for
/// them.
class ModeInstructionsStep : public ScreenStep<Match::TimerViewController> {
protected:
    ModeInstructionsStep() : ScreenStep(StepStart::BeforePresent) {}
    virtual bool Explains(const std::string& gamemodeKey, Team playerTeam) const = 0;
    virtual std::vector<DialogInstruction> BuildInstructions() = 0;
    /// Returns the highlights around the name tags of all opponents.
    std::vector<Engine::Ref<ButtonHighlight>> EnemyHighlights() const;
    void Completed() override;

private:
    void ExecuteStep() override;
    void Show() override;
    Engine::Task<> DisplayInstructions();
};

class FirstDefendPayloadInstructionsStep final : public ModeInstructionsStep {
    bool Explains(const std::string& gamemodeKey, Team playerTeam) const override;
    std::vector<DialogInstruction> BuildInstructions() override;
};

class FirstAttackPayloadInstructionsStep final : public ModeInstructionsStep {
    bool Explains(const std::string& gamemodeKey, Team playerTeam) const override;
    std::vector<DialogInstruction> BuildInstructions() override;
};

class FirstSkirmishInstructionsStep final : public ModeInstructionsStep {
    bool Explains(const std::string& gamemodeKey, Team playerTeam) const override;
    std::vector<DialogInstruction> BuildInstructions() override;
};

}  // namespace Stratolance
