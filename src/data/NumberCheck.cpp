#include "data/NumberCheck.h"

#include <algorithm>
#include <limits>
#include <optional>
#include <span>
#include <string_view>

#include "engine/base/Format.h"

namespace Stratolance {
namespace {

struct Range {
    /// End of the member's name.
    std::string_view ending;
    double least, most;
    const char* wish;
};

constexpr double Any = std::numeric_limits<double>::infinity();
constexpr const char* Less = "is a fraction from 0 to 1, such as 0.2 for 20 % less";
constexpr const char* Share = "is a fraction from 0 to 1, such as 0.2 for 20 %";

/// Numbers outside of these ranges do harm. The first entry that fits counts, the last one if none does.
constexpr Range Allowed[] = {
    {"Offset", -Any, Any, ""},
    {"CostToUnlockNextTier", -Any, Any, ""},  // -1 for the last tier
    // An upgrade or a paint job may have disadvantages, too.
    {"Increase", -Any, Any, ""},
    {"PartAttributes", -Any, Any, ""},
    {"MultiplierOverride", -Any, Any, ""},  // 0 or less for no change
    {"Discount", 0, 1, Less},
    {"Reduction", 0, 1, Less},
    {"Ratio", 0, 1, Share},
    {"Chance", 0, 1, Share},
    // Points can be negative.
    {"Score", -Any, Any, ""},
    {"ScoreDeprecation", -Any, Any, ""},
    {"KillBonus", -Any, Any, ""},
    // Milliseconds would be a date in some 50,000 years, which the game can't calculate with.
    {"Unix", -Any, 250'000'000'000, "is a date in seconds since 1970 (as `date +%s` prints it)"},
    {"", 0, Any, "can't be negative"},
};

constexpr const char* LargeBonus = "is unusually large. It is a fraction, such as 0.5 for 50 % more";
constexpr const char* LargeFactor = "is unusually large. It is a factor, such as 1.5 for 50 % more";

/// Numbers outside of these ranges are allowed, but probably mistakes.
constexpr Range Plausible[] = {
    {"KillBonus", -Any, Any, ""},  // points
    {"Bonus", -Any, 5, LargeBonus},
    // The bonuses of an event
    {"LiveOpsInfo", -Any, Any, ""},
    {"Rush", -Any, 5, LargeBonus},
    {"MultiplierOverride", -Any, 20, LargeFactor},
    {"ultiplier", -Any, 20, LargeFactor},  // also "max_health_multiplier"
    {"Unix", -Any, 4'102'444'800, "is a date after 2100"},
    {"", -Any, Any, ""},
};

/// The same for aircraft. They and their upgrades cost the same for players of all tiers.
constexpr Range PlausibleForAircraft[] = {
    {"TierMultiplier", 0, 0, "has no effect on the prices of aircraft and upgrades"},
    {"", -Any, Any, ""},
};

using Ranges = std::span<const Range>;

const Range& RangeOf(std::string_view name, Ranges ranges) {
    if (name.starts_with("ScorePer")) name = "Score";
    return *std::ranges::find_if(ranges, [&](const Range& range) { return name.ends_with(range.ending); });
}

/// Returns the number, which may also be written as text.
std::optional<double> NumberIn(const Engine::Json& value) {
    if (value.is_number()) return value.get<double>();
    return value.is_string() ? Engine::ParseNumber(value.get_ref<const std::string&>()) : std::nullopt;
}

/// Calls `report` for each number outside of its range. `around` is the range of the member that contains the part. It
/// holds unless the name has a range of its own.
template <class Report>
void Check(const Engine::Json& part, std::string_view name, Ranges ranges, const Range& around, const Report& report) {
    const Range& own = RangeOf(name, ranges);
    const Range& range = &own == &ranges.back() ? around : own;
    if (part.is_array()) {
        for (const Engine::Json& element : part) Check(element, name, ranges, range, report);
    } else if (part.is_object()) {
        for (const auto& [key, member] : part.get_ref<const Engine::Json::object_t&>()) {
            Check(member, key, ranges, range, report);
        }
    } else if (const auto number = NumberIn(part); number && (*number < range.least || *number > range.most)) {
        report(Engine::JsonError(std::string(name) + " " + range.wish, &part));
    }
}

}  // namespace

void CheckNumbers(const Engine::Json& part) {
    Check(part, "", Allowed, std::end(Allowed)[-1], [](const Engine::JsonError& error) { throw error; });
}

std::set<std::string> FindDoubtfulNumbers(const std::filesystem::path& file, std::string_view text,
                                          const Engine::Json& document) {
    const Ranges ranges = file.stem() == "aircraftdata" ? Ranges(PlausibleForAircraft) : Ranges(Plausible);
    std::set<std::string> warnings;
    Check(document, "", ranges, ranges.back(), [&](const Engine::JsonError& error) {
        const int line = Engine::LineOf(error.part, document, text);
        warnings.insert(file.string() + ":" + std::to_string(line) + ": " + error.what());
    });
    return warnings;
}

}  // namespace Stratolance
