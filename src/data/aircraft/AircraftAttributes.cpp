/*
 * Calculates with aircraft attributes and their increases, and condenses them into one power
 * value. Increases become attributes in two ways: BuildFromUpgradeIncrements takes them as
 * absolute values, while operator* takes them as fractions of a base. Either result is then added
 * to other attributes with operator+. The structs are filled by position and order their fields
 * differently, so a new or moved field must be followed through each of these functions.
 */
#include "data/aircraft/AircraftAttributes.h"

#include <algorithm>

#include "data/game/GameUtils.h"

namespace Stratolance {

void UpgradeIncrement::Describe(Engine::Fields& fields) {
    fields("DurabilityIncrease", durabilityIncrease)("AttackIncrease", attackIncrease);
    fields("SpeedIncrease", speedIncrease)("ManeuverabilityIncrease", maneuverabilityIncrease);
}

// Counts decreases too, since only zero means unmodified.
int UpgradeIncrement::CountAttributesModified() const {
    return (durabilityIncrease != 0) + (attackIncrease != 0) + (speedIncrease != 0) + (maneuverabilityIncrease != 0);
}

UpgradeIncrement operator+(const UpgradeIncrement& a, const UpgradeIncrement& b) {
    return {a.durabilityIncrease + b.durabilityIncrease, a.attackIncrease + b.attackIncrease,
            a.speedIncrease + b.speedIncrease, a.maneuverabilityIncrease + b.maneuverabilityIncrease};
}
UpgradeIncrement operator-(const UpgradeIncrement& a, const UpgradeIncrement& b) {
    return {a.durabilityIncrease - b.durabilityIncrease, a.attackIncrease - b.attackIncrease,
            a.speedIncrease - b.speedIncrease, a.maneuverabilityIncrease - b.maneuverabilityIncrease};
}

void AircraftAttributes::Describe(Engine::Fields& fields) {
    fields("Durability", durability)("Speed", speed)("Maneuverability", maneuverability)("FirePower", firePower);
}

AircraftAttributes operator+(const AircraftAttributes& a, const AircraftAttributes& b) {
    return {a.durability + b.durability, a.speed + b.speed, a.maneuverability + b.maneuverability,
            a.firePower + b.firePower};
}
AircraftAttributes operator-(const AircraftAttributes& a) {
    return {-a.durability, -a.speed, -a.maneuverability, -a.firePower};
}
// Returns only the bonus, without the base: durability 200 with an increase of 0.1 gives 20, not
// 220.
AircraftAttributes operator*(const AircraftAttributes& a, const UpgradeIncrement& b) {
    return {a.durability * b.durabilityIncrease, a.speed * b.speedIncrease,
            a.maneuverability * b.maneuverabilityIncrease, a.firePower * b.attackIncrease};
}

// Linear in maneuverability: 0.37 gives 0.03, and 3.86 gives 0.37 + 0.03 = 0.4. Lower values stay
// at 0.03, and from about 9.43 the upper limit applies.
double AircraftAttributes::GetDodgeChance() const {
    constexpr double Highest = 0.99;  // GetAircraftPower divides by 1 minus this
    return std::clamp((double(maneuverability) - 0.37) / 3.49 * 0.37 + 0.03, 0.03, Highest);
}

// Speeds below 12 count as 12. With speed 10, firePower 50, durability 200 and maneuverability
// 0.37, strength is 12 * 50 * 200 = 120000, and 120000 / 0.97 / 1000 is about 123.7 before the
// conversion to an integer.
int64_t AircraftAttributes::GetAircraftPower() const {
    constexpr double MinSpeed = 12;
    constexpr int PowerDivider = 1000;
    double strength = std::max(MinSpeed, double(speed)) * double(firePower) * double(durability);
    return Engine::Saturate<int64_t>(strength / (1 - GetDodgeChance()) / PowerDivider);
}

// Converts the speed attribute to a velocity first: 10 becomes 10 * 70 + 1000 = 1700.
float AircraftAttributes::Thrust() const {
    return GameUtils::MaxVelocityToJetThrust(speed * UnitsPerSecondMultiplier + UnitsPerSecondAdditive);
}

std::string AircraftAttributes::Serialize() const {
    return Engine::ToJsonText(*this);
}
// Assigns only after parsing has succeeded, so an exception leaves the attributes as they were.
void AircraftAttributes::Deserialize(std::string_view json) {
    *this = Engine::FromJson<AircraftAttributes>(json);
}

// Reorders the fields: attackIncrease is second in the source but goes last, into firePower.
AircraftAttributes AircraftAttributesUtils::BuildFromUpgradeIncrements(const UpgradeIncrement& increment) {
    return {increment.durabilityIncrease, increment.speedIncrease, increment.maneuverabilityIncrease,
            increment.attackIncrease};
}

float InverseLerp(FloatRange range, float value) {
    return Engine::InverseLerp(range.min, range.max, value);
}
float Lerp(FloatRange range, float value) {
    return Engine::Lerp(range.min, range.max, value);
}
float Clamp(float value, FloatRange range) {
    return Engine::Clamp(value, range.min, range.max);
}

void FloatRange::Describe(Engine::Fields& fields) {
    fields("Min", min)("Max", max);
}
void Point2D::Describe(Engine::Fields& fields) {
    fields("X", x)("Y", y);
}

}  // namespace Stratolance
