#pragma once

#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "metagame/cup/MetagameStratoCupCache.h"

/// Buttons in the hangar that open the running events.
namespace Stratolance {

/// Button for the Strato Cup. Shows when the cup begins or ends, and whether there are rewards to claim.
class StratoCupWidget final : public Engine::Component {
public:
    static constexpr float ClaimedAlpha = 0.6f;
    Engine::Event<> OnClick;

    /// schedule is empty if there is no cup. The widget is only visible if availableOrStarting is true.
    void Setup(const std::optional<RepeatableStratoCupLiveOps>& schedule, bool availableOrStarting,
               StratoCupState state, bool hasClaimable, bool claimedRewards);
    void Setup(StratoCupState state, bool hasClaimable, bool claimedRewards);
    void Disable() { Owner().SetActive(false); }

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnFixedStep() override;

private:
    Engine::Ref<Engine::Button> button;
    Engine::Ref<Engine::CanvasGroup> claimBadge;
    Engine::Ref<Engine::Text> claimBadgeText, timeLeftText;
    std::optional<RepeatableStratoCupLiveOps> cupSchedule;
    StratoCupState currentStratoCupState = StratoCupState::None;
    bool hasClaimableRewards = false;
};

/// Button for the Strato Conquest. Shows whether a run is free. Hidden while no tower can be entered.
class StratoConquestWidget final : public Engine::Component {
public:
    Engine::Event<> OnClick;

    void Setup(bool hasTowersAvailable, bool hasFreeRunAvailable);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    Engine::Ref<Engine::Button> button;
    Engine::Ref<Engine::Entity> freeRunGroup, enterNowGroup;
};

class ArenaWidgetView final : public Engine::Component {
public:
    Engine::Event<> OnArenaWidgetButtonClick;

    void EnableWidget(bool enabled) { Owner().SetActive(enabled); }

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    Engine::Ref<Engine::Button> arenaWidgetButton;
};

/// Button for the arms race. The pip is a mark that is visible if a milestone can be claimed.
class ArmsRaceWidgetView final : public Engine::Component {
public:
    Engine::Event<> OnArmsRaceWidgetButtonClick;

    void EnableWidget(bool enabled) { Owner().SetActive(enabled); }
    void EnablePip(bool enabled) { pip->SetActive(enabled); }

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    Engine::Ref<Engine::Button> armsRaceWidgetButton;
    Engine::Ref<Engine::Entity> pip;
};

}  // namespace Stratolance
