#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/Describe.h"

namespace Stratolance {

/// Increases of an aircraft's attributes: absolute values for part levels, fractions for paint jobs, decals and star
/// tiers. The fields have a different order than in AircraftAttributes, and attackIncrease applies to firePower.
struct UpgradeIncrement {
    float durabilityIncrease = 0, attackIncrease = 0, speedIncrease = 0, maneuverabilityIncrease = 0;

    void Describe(Engine::Fields& fields);
    int CountAttributesModified() const;
    void Reset() { *this = {}; }

    friend UpgradeIncrement operator+(const UpgradeIncrement& a, const UpgradeIncrement& b);
    friend UpgradeIncrement operator-(const UpgradeIncrement& a, const UpgradeIncrement& b);
    friend bool operator==(const UpgradeIncrement&, const UpgradeIncrement&) = default;
};

/// Attributes of an aircraft. On screens and in the arena, each bonus of a cosmetic or a star tier is a fraction of the
/// same base attributes (`base * increment`). In battle, those of decals, paint job and star tier multiply each other.
struct AircraftAttributes {
    static constexpr float UnitsPerSecondMultiplier = 70;
    static constexpr float UnitsPerSecondAdditive = 1000;

    float durability = 0, speed = 0, maneuverability = 0, firePower = 0;

    void Describe(Engine::Fields& fields);

    double GetDodgeChance() const;
    /// Returns the aircraft's strength as a single number, for comparisons.
    int64_t GetAircraftPower() const;
    /// Returns the thrust that the flight model uses for this speed.
    float Thrust() const;

    std::string Serialize() const;
    void Deserialize(std::string_view json);

    friend AircraftAttributes operator+(const AircraftAttributes& a, const AircraftAttributes& b);
    friend AircraftAttributes operator-(const AircraftAttributes& a);
    friend AircraftAttributes operator*(const AircraftAttributes& a, const UpgradeIncrement& b);
    friend bool operator==(const AircraftAttributes&, const AircraftAttributes&) = default;
};

namespace AircraftAttributesUtils {
AircraftAttributes BuildFromUpgradeIncrements(const UpgradeIncrement& increment);
}

struct FloatRange {
    float min = 0, max = 0;

    void Describe(Engine::Fields& fields);
    float RangeLength() const { return max - min; }
    friend FloatRange operator*(FloatRange range, float factor) { return {range.min * factor, range.max * factor}; }
};
/// Returns the position of the value in the range, from 0 to 1. Returns 0 if the range is empty.
float InverseLerp(FloatRange range, float value);
float Lerp(FloatRange range, float value);
float Clamp(float value, FloatRange range);

struct Point2D {
    float x = 0, y = 0;

    void Describe(Engine::Fields& fields);
    operator Engine::Vector2() const { return {x, y}; }
};

}  // namespace Stratolance
