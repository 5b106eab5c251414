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

/// Lets the player feel what happens. A new pattern ends the one that is playing; a constant vibration goes on after
/// it.
class Haptics {
public:
    /// Vibrates for so many seconds; an amplitude of 0 stops. Both numbers go from 0 to 1.
    using Motor = std::function<void(float amplitude, float frequency, float seconds)>;

    explicit Haptics(World& world) : world(world) {}
    static Haptics& Of(World& world);
    static Haptics& Current() { return Of(World::Current()); }

    /// Whether there is anything that vibrates.
    bool Supported() const { return bool(motor); }
    void SetMotor(Motor value) { motor = std::move(value); }

    void Play(HapticPreset preset);
    void PlayConstant(float amplitude, float frequency, float seconds);
    /// The constant vibration. A pattern plays to its end.
    void Stop();

private:
    friend class Input;
    struct Pulse {
        float amplitude, seconds, pause;
    };

    void Update();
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
