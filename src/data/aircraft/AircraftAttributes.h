#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/Describe.h"

namespace Stratolance {

/// What part levels add to an aircraft's attributes, or the share of them that a paint job, a decal or a star tier
/// adds. The order differs from that of the attributes; the attack increase belongs to the fire power.
struct UpgradeIncrement {
    float durabilityIncrease = 0, attackIncrease = 0, speedIncrease = 0, maneuverabilityIncrease = 0;

    void Describe(Engine::Fields& fields);
    int CountAttributesModified() const;
    void Reset() { *this = {}; }

    friend UpgradeIncrement operator+(const UpgradeIncrement& a, const UpgradeIncrement& b);
    friend UpgradeIncrement operator-(const UpgradeIncrement& a, const UpgradeIncrement& b);
    friend bool operator==(const UpgradeIncrement&, const UpgradeIncrement&) = default;
};

/// The strength of an aircraft. Bonuses of cosmetics and star tiers each add a share (a * increment) of the same
/// attributes, so they don't compound.
struct AircraftAttributes {
    static constexpr float UnitsPerSecondMultiplier = 70;
    static constexpr float UnitsPerSecondAdditive = 1000;

    float durability = 0, speed = 0, maneuverability = 0, firePower = 0;

    void Describe(Engine::Fields& fields);

    double GetDodgeChance() const;
    /// The one number by which aircraft are ranked.
    int64_t GetAircraftPower() const;
    /// For the flight model.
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
/// Where the value lies in the range, from 0 to 1; 0 for an empty range.
float InverseLerp(FloatRange range, float value);
float Lerp(FloatRange range, float value);
float Clamp(float value, FloatRange range);

struct Point2D {
    float x = 0, y = 0;

    void Describe(Engine::Fields& fields);
    operator Engine::Vector2() const { return {x, y}; }
};

}  // namespace Stratolance
