#pragma once

#include "engine/ui/Pointer.h"
#include "match/hud/display/PlayerHudSubView.h"
#include "match/jets/input/InputComponent.h"

namespace Stratolance::Match {

/// Button that fires the gun while it is held. If the gun fires automatically, the button is hidden, but keys and
/// gamepad buttons still fire.
class MachineGunButton final : public PlayerHudSubView {
public:
    void Setup(InputComponent& input);
    void StartShooting();
    void StopShooting() { ResetButton(); }
    void ResetButton();

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void HoldTrigger(bool value);

    Engine::Ref<Engine::PointerTrigger> machineGunButton;
    Engine::Ref<InputComponent> inputComponent;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance::Match
