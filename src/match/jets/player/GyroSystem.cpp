/*
 * Turns the phone's acceleration reading into pitch and roll in the player's input buffer. OnFrame
 * takes the difference from a stored zero reading and sends it through the configured curves.
 */
#include "match/jets/player/GyroSystem.h"

#include "data/RemoteConfigCollection.h"
#include "data/match/GyroData.h"
#include "engine/input/Input.h"
#include "match/jets/state/Identity.h"

namespace Stratolance::Match {

using Engine::Vector3;

const Engine::RegisterComponents<GyroSystem> registered;

void GyroSystem::OnCreate() {
    data = &MatchConfigs().Gyro();
    // First logs an error and gives null if there is no player jet; OnFrame then does nothing.
    if (auto player = ComponentsContainer<PlayerJetComponent>::First()) inputComponent = player->Get<InputComponent>();
}

void GyroSystem::Calibrate() {
    SetZero(Engine::Input::Of(GetWorld()).Acceleration());
}
void GyroSystem::CalibrateToDefault() {
    const Vector3 reading = Engine::Input::Of(GetWorld()).Acceleration();
    // x stays 0, so a phone held sideways still rolls the jet.
    SetZero({0, reading.y, reading.z});
}
void GyroSystem::SetZero(Vector3 value) {
    zero = value;
    if (inputComponent) inputComponent->buffer.rotation = {};
}

void GyroSystem::OnFrame() {
    if (!inputComponent) return;
    const Vector3 tilt = Engine::Input::Of(GetWorld()).Acceleration() - zero;
    auto share = [](float value, const GyroAxisConfig& axis) { return Engine::Clamp01(std::fabs(value) / axis.clamp); };
    // The curves see only a share from 0 to 1; copysign restores the direction. With a clamp of
    // 0.5, a tilt.z of -0.2 gives a share of 0.4 and a negative pitch.
    inputComponent->buffer.rotation = {std::copysign(data->GetPitchCurveValue(share(tilt.z, data->Pitch())), tilt.z), 0,
                                       std::copysign(data->GetRollCurveValue(share(tilt.x, data->Roll())), tilt.x)};
}

}  // namespace Stratolance::Match
