/*
 * Turns metres and metres per second into label texts, taking them from a cache of ready strings
 * where it can. The public functions pick a unit's entry by the enum's value and pass it to
 * Format, which converts the amount, finds its step and formats the text afresh if the cache
 * doesn't reach that far. The cache grows on demand, from step 0 upwards.
 */
#include "match/hud/units/UnitUtils.h"

#include <algorithm>
#include <vector>

#include "core/utilities/UnitConverter.h"
#include "data/game/GameUtils.h"
#include "engine/world/World.h"

namespace Stratolance::Match {
namespace {

/// Cached texts of a unit, one for each step from 0 on.
struct Texts {
    UnitConverter converter;
    // Limits the size of `texts`. Values at higher steps are formatted anew on every call.
    size_t most;
    std::vector<std::string> texts;
};

struct UnitTexts {
    // Indexed by DistanceUnit
    Texts distances[3]{{{"{0:F0} m", 1, 1}, 3000, {}},
                       {{"{0:F0} ft", 3.2808f, 1}, 10000, {}},
                       {{"{0:F2} nmi", 0.0005399568f, 100}, 3000, {}}};
    // Factors start from metres per second: 100 m/s are 360 km/h.
    Texts speeds[3]{{{"{0:F0} km/h", 3.6f, 1}, 4000, {}},
                    {{"{0:F0} mph", 2.23694f, 1}, 4000, {}},
                    {{"{0:F0} kt", 1.944f, 1}, 4000, {}}};
    // Shared by all units, so filling one delays the next fill of any other.
    double lastTimePoolFill = 0;

    std::string Format(Texts& unit, float amount) {
        const float value = unit.converter.ConvertUnit(std::max(amount, 0.0f));
        const size_t index = size_t(unit.converter.UnitToIndex(value));
        if (index >= unit.texts.size()) FillPoolGradually(unit);
        // A fill may be refused or fall short. With an empty cache, step 250 is formatted directly
        // until the third fill.
        return index < unit.texts.size() ? unit.texts[index] : unit.converter.FormatUnit(value);
    }

private:
    /// Adds up to 100 texts at a time, so that no frame has to create thousands.
    void FillPoolGradually(Texts& unit) {
        const double now = Engine::World::Current().Time().Now();
        if (now < lastTimePoolFill + 0.2) return;
        lastTimePoolFill = now;
        for (size_t end = std::min(unit.texts.size() + 100, unit.most); unit.texts.size() < end;) {
            // The text's position must equal its step, because Format uses the step as index.
            unit.texts.push_back(unit.converter.FormatUnit(unit.converter.IndexToUnit(int(unit.texts.size()))));
        }
    }
};

const Engine::WorldLocal<UnitTexts> unitTexts;

}  // namespace

std::string UnitUtils::FormatDistance(DistanceUnit unit, float meters) {
    return unitTexts->Format(unitTexts->distances[int(unit)], meters);
}

std::string UnitUtils::FormatAltitude(DistanceUnit unit, float meters) {
    return FormatDistance(unit == DistanceUnit::Aviation ? DistanceUnit::Imperial : unit, meters);
}

std::string UnitUtils::FormatSpeed(DistanceUnit unit, float speed) {
    return unitTexts->Format(unitTexts->speeds[int(unit)], speed);
}

std::string UnitUtils::FormatSpeed(DistanceUnit unit, Engine::Vector3 velocity) {
    // The conversion covers no speeds above this one.
    const float speed = std::min(Length(velocity), 1340.0f);
    return FormatSpeed(unit, GameUtils::InvertSpeedSlowdownFactor(speed));
}

}  // namespace Stratolance::Match
