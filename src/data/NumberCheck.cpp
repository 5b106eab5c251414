#include "data/NumberCheck.h"

#include <limits>
#include <optional>
#include <string>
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

/// The first entry that fits counts.
constexpr Range Ranges[] = {
    {"Offset", -Any, Any, ""},
    {"CostToUnlockNextTier", -Any, Any, ""},  // -1 for the last tier
    // An upgrade or a paint job may have disadvantages, too.
    {"Increase", -Any, Any, ""},
    {"PartAttributes", -Any, Any, ""},
    {"MultiplierOverride", -Any, 20, "is a factor up to 20, or 0 for no change"},
    {"Discount", 0, 1, Less},
    {"Reduction", 0, 1, Less},
    {"Ratio", 0, 1, Share},
    {"Chance", 0, 1, Share},
    {"KillBonus", 0, Any, "can't be negative"},  // points
    {"Bonus", 0, 5, "is a fraction from 0 to 5, such as 0.5 for 50 % more"},
    {"ultiplier", 0, 20, "is a factor from 0 to 20, such as 1.5 for 50 % more"},  // also "max_health_multiplier"
    // Milliseconds would be a date in some 50,000 years.
    {"Unix", -Any, 4'102'444'800, "is a date in seconds since 1970 (as `date +%s` prints it), and at most in 2100"},
    {"", 0, Any, "can't be negative"},
};
constexpr const Range* Usual = std::end(Ranges) - 1;

const Range& RangeOf(std::string_view name) {
    for (const Range& range : Ranges) {
        if (name.ends_with(range.ending)) return range;
    }
    return *Usual;
}

/// Returns the number, which may also be written as text.
std::optional<double> NumberIn(const Engine::Json& value) {
    if (value.is_number()) return value.get<double>();
    return value.is_string() ? Engine::ParseNumber(value.get_ref<const std::string&>()) : std::nullopt;
}

/// The range is the one of the member that contains the part. It holds unless the name has a range of its own.
void Check(const Engine::Json& part, std::string_view name, const Range& around) {
    const Range& own = RangeOf(name);
    const Range& range = &own == Usual ? around : own;
    if (part.is_array()) {
        for (const Engine::Json& element : part) Check(element, name, range);
    } else if (part.is_object()) {
        for (const auto& [key, member] : part.get_ref<const Engine::Json::object_t&>()) Check(member, key, range);
    } else if (const auto number = NumberIn(part); number && (*number < range.least || *number > range.most)) {
        throw Engine::JsonError(std::string(name) + " " + range.wish, &part);
    }
}

}  // namespace

void CheckNumbers(const Engine::Json& part) {
    Check(part, "", *Usual);
}

}  // namespace Stratolance
