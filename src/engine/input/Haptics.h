#pragma once

#include <functional>
#include <span>

#include "engine/world/World.h"

namespace Engine {

enum class HapticPreset : uint8_t {
    Selection,
    Success,
    Warning,
    Failure,
    LightImpact,
    MediumImpact,
    HeavyImpact,
    RigidImpact,
    SoftImpact,
};

/// Vibrations of a gamepad or phone. A new pattern replaces the one that is playing. If a pattern interrupts a constant
/// vibration, the vibration continues afterwards.
class Haptics {
public:
    /// Vibrates for a number of seconds. Amplitude and frequency lie between 0 and 1; an amplitude of 0 stops the
    /// motor.
    using Motor = std::function<void(float amplitude, float frequency, float seconds)>;

    explicit Haptics(World& world) : world(world) {}
    static Haptics& Of(World& world);
    static Haptics& Current() { return Of(World::Current()); }

    /// Returns true if a device can vibrate.
    bool Supported() const { return bool(motor); }
    void SetMotor(Motor value) { motor = std::move(value); }

    void Play(HapticPreset preset);
    void PlayConstant(float amplitude, float frequency, float seconds);
    /// Stops the constant vibration. A pattern plays to its end.
    void Stop();

private:
    friend class Input;
    struct Pulse {
        float amplitude, seconds, pause;
    };

    void Update();
    /// Resumes the constant vibration for its remaining time.
    void PlayOn();

    World& world;
    Motor motor;
    std::span<const Pulse> rest;
    double nextPulse = 0;
    struct {
        float amplitude = 0, frequency = 0;
        double end = 0;
        bool isInterrupted = false;
    } constant;
};

}  // namespace Engine
