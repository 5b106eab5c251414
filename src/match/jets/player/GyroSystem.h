#pragma once

#include "match/jets/input/InputComponent.h"
#include "match/jets/scene/MatchContext.h"

namespace Stratolance {
class GyroData;
}

namespace Stratolance::Match {

/// Lets the player roll his jet by tilting the phone. Lives with the match's display; the jet is that of the first
/// PlayerJetComponent.
class GyroSystem : public Engine::Component {
public:
    /// The phone is level as it is held now.
    void Calibrate();
    /// The same without the sideways tilt.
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
