#include "match/hud/units/UnitUtils.h"

#include <algorithm>
#include <optional>
#include <vector>

#include "core/utilities/FormatUtils.h"
#include "core/utilities/UnitConverter.h"
#include "data/game/GameUtils.h"
#include "engine/world/World.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance::Match {
namespace {

/// Cached texts of a unit, one for each step from 0 on.
struct Texts {
    UnitConverter converter;
    size_t most;
    std::vector<std::string> texts;

    std::string Write(float value) const {
        return converter.FormatUnit(value, Engine::NumberCulture::Of(FormatUtils::LocalCultureInfo()));
    }
};

/// Returns the format for amounts of a unit in the player's language.
std::string In(const char* unitKey, const char* number = "{0:F0}") {
    return number + (" " + LocalizationManager::GetLocalizedString(unitKey));
}

/// Indexed by DistanceUnit.
struct Units {
    Texts distances[3]{{{In("unitMeters"), 1, 1}, 3000, {}},
                       {{In("unitFeet"), 3.2808f, 1}, 10000, {}},
                       {{In("unitNauticalMiles", "{0:F2}"), 0.0005399568f, 100}, 3000, {}}};
    Texts speeds[3]{{{In("unitKilometersPerHour"), 3.6f, 1}, 4000, {}},
                    {{In("unitMilesPerHour"), 2.23694f, 1}, 4000, {}},
                    {{In("unitKnots"), 1.944f, 1}, 4000, {}}};
};

class UnitTexts {
public:
    Units& InPlayersLanguage() {
        if (!units) units.emplace();
        return *units;
    }

    std::string Format(Texts& unit, float amount) {
        const float value = unit.converter.ConvertUnit(std::max(amount, 0.0f));
        const size_t index = size_t(unit.converter.UnitToIndex(value));
        if (index >= unit.texts.size()) FillPoolGradually(unit);
        return index < unit.texts.size() ? unit.texts[index] : unit.Write(value);
    }

private:
    /// Adds up to 100 texts at a time, so that no frame has to create thousands.
    void FillPoolGradually(Texts& unit) {
        const double now = Engine::World::Current().Time().Now();
        if (now < lastTimePoolFill + 0.2) return;
        lastTimePoolFill = now;
        for (size_t end = std::min(unit.texts.size() + 100, unit.most); unit.texts.size() < end;) {
            unit.texts.push_back(unit.Write(unit.converter.IndexToUnit(int(unit.texts.size()))));
        }
    }

    std::optional<Units> units;
    double lastTimePoolFill = 0;
    Engine::Subscription languageChanged = LocalizationManager::OnTextsChanged().Subscribe([this] { units.reset(); });
};

const Engine::WorldLocal<UnitTexts> unitTexts;

}  // namespace

std::string UnitUtils::FormatDistance(DistanceUnit unit, float meters) {
    return unitTexts->Format(unitTexts->InPlayersLanguage().distances[int(unit)], meters);
}

std::string UnitUtils::FormatAltitude(DistanceUnit unit, float meters) {
    return FormatDistance(unit == DistanceUnit::Aviation ? DistanceUnit::Imperial : unit, meters);
}

std::string UnitUtils::FormatSpeed(DistanceUnit unit, float speed) {
    return unitTexts->Format(unitTexts->InPlayersLanguage().speeds[int(unit)], speed);
}

std::string UnitUtils::FormatSpeed(DistanceUnit unit, Engine::Vector3 velocity) {
    // The conversion covers no speeds above this one.
    const float speed = std::min(Length(velocity), 1340.0f);
    return FormatSpeed(unit, GameUtils::InvertSpeedSlowdownFactor(speed));
}

}  // namespace Stratolance::Match
