#pragma once

#include "match/jets/input/InputComponent.h"
#include "match/jets/scene/MatchContext.h"

namespace Stratolance {
class GyroData;
}

namespace Stratolance::Match {

/// Lets the player roll their jet by tilting the phone. Part of the match's HUD.
class GyroSystem : public Engine::Component {
public:
    /// Treats the phone's current position as level.
    void Calibrate();
    /// Like Calibrate, but doesn't treat a sideways tilt as level.
    void CalibrateToDefault();

    void OnCreate() override;
    void OnStart() override { Calibrate(); }
    void OnFrame() override;

private:
    void SetZero(Engine::Vector3 value);

    const GyroData* data = nullptr;
    Engine::Ref<InputComponent> inputComponent;
    Engine::Vector3 zero;
};

}  // namespace Stratolance::Match
