/*
 * Plays vibration patterns pulse by pulse on one motor and fits a constant vibration around them.
 * Play loads a pattern and starts its first pulse at once through Update, which must then run
 * regularly: a call sends at most one pulse, and nothing before nextPulse. When the pattern is
 * over, Update hands back to PlayOn if the constant vibration was interrupted.
 */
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
    if (motor) motor(0, 0, 0);
    rest = patterns[size_t(preset)];
    nextPulse = world.Time().UnscaledNow();
    // Set even without a constant vibration: its end is then 0 or past, so PlayOn clears the flag
    // and sends nothing.
    constant.isInterrupted = true;
    Update();
}

void Haptics::PlayConstant(float amplitude, float frequency, float seconds) {
    rest = {};
    nextPulse = world.Time().UnscaledNow();
    constant = {Clamp01(amplitude), Clamp01(frequency), nextPulse + double(std::max(seconds, 0.0f))};
    PlayOn();
}

void Haptics::Stop() {
    constant = {};
    const bool playsPattern = !rest.empty() || world.Time().UnscaledNow() < nextPulse;
    if (motor && !playsPattern) motor(0, 0, 0);
}

void Haptics::PlayOn() {
    constant.isInterrupted = false;
    const double seconds = constant.end - world.Time().UnscaledNow();
    if (motor && seconds > 0) motor(constant.amplitude, constant.frequency, float(seconds));
}

void Haptics::Update() {
    double now = world.Time().UnscaledNow();
    if (now < nextPulse) return;
    if (rest.empty()) {
        if (constant.isInterrupted) PlayOn();
        return;
    }
    Pulse pulse = rest.front();
    rest = rest.subspan(1);
    nextPulse = now + double(pulse.seconds + pulse.pause);
    // A pause of 0 marks the last pulse and drops the zeros that fill up the row. Success sends
    // 0.5 at once, 0.9 about 0.12 seconds later, and is over 0.06 seconds after that.
    if (pulse.pause == 0) rest = {};
    if (motor) motor(pulse.amplitude, 1, pulse.seconds);
}

}  // namespace Engine
