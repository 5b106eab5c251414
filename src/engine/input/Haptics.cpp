#include "engine/input/Haptics.h"

namespace Engine {
namespace {
const WorldLocal<Haptics> haptics;
}

Haptics& Haptics::Of(World& world) {
    return haptics.Get(world);
}

void Haptics::Play(HapticPreset preset) {
    static constexpr Pulse patterns[][3] = {
        {{0.3f, 0.02f, 0}},                                           // Selection
        {{0.5f, 0.04f, 0.08f}, {0.9f, 0.06f, 0}},                     // Success
        {{0.9f, 0.06f, 0.1f}, {0.5f, 0.04f, 0}},                      // Warning
        {{0.7f, 0.05f, 0.06f}, {0.7f, 0.05f, 0.06f}, {1, 0.08f, 0}},  // Failure
        {{0.4f, 0.03f, 0}},                                           // LightImpact
        {{0.7f, 0.05f, 0}},                                           // MediumImpact
        {{1, 0.09f, 0}},                                              // HeavyImpact
        {{1, 0.03f, 0}},                                              // RigidImpact
        {{0.5f, 0.09f, 0}},                                           // SoftImpact
    };
    Stop();
    rest = patterns[size_t(preset)];
    nextPulse = world.Time().UnscaledNow();
    Update();
}

void Haptics::PlayConstant(float amplitude, float frequency, float seconds) {
    rest = {};
    if (motor) motor(Clamp01(amplitude), Clamp01(frequency), std::max(seconds, 0.0f));
}

void Haptics::Stop() {
    PlayConstant(0, 0, 0);
}

void Haptics::Update() {
    double now = world.Time().UnscaledNow();
    if (rest.empty() || now < nextPulse) return;
    Pulse pulse = rest.front();
    rest = rest.subspan(1);
    nextPulse = now + double(pulse.seconds + pulse.pause);
    if (pulse.pause == 0) rest = {};
    if (motor) motor(pulse.amplitude, 1, pulse.seconds);
}

}  // namespace Engine
