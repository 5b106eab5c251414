/*
 * Converts the page's length strings into numbers, with -1 for a missing or unusable one.
 */
#include "platform/services/popups/page/PopupConfig.h"

#include "engine/base/Format.h"
#include "engine/base/Text.h"

namespace Harrowen::Platform::Popups {
namespace {

float NumberWithout(const char* unit, const std::string& raw) {
    const auto value = Engine::ParseNumber(Engine::Trim(Engine::Replace(raw, unit, "")));
    if (!value) throw std::invalid_argument("\"" + raw + "\" isn't a length");
    return float(*value);
}

// "25%" gives 0.25. Blank text is a missing value and not an error, so it must not reach
// NumberWithout, which throws.
float PartOfParent(const std::string& raw) {
    return Engine::Trim(raw).empty() ? -1 : NumberWithout("%", raw) / 100;
}

}  // namespace

PositionConfig::Place PositionConfig::GetPosition() const {
    return {PartOfParent(X), PartOfParent(Y)};
}

SizeLength SizeConfig::ParseSize(const std::string& raw, float referenceWidth, float referenceHeight) {
    // Comes before the check of the reference size, because percentages don't need one.
    if (raw.find('%') != raw.npos) return {LengthType::Percentage, NumberWithout("%", raw) / 100};
    if (referenceWidth == -1 || referenceHeight == -1) return {};
    // With a reference height of 1080, "20vh" gives 0.2 * 1080 = 216. Text without a known unit,
    // such as "300px", ends in the default of -1 and doesn't throw.
    if (raw.find("vh") != raw.npos) return {LengthType::Fixed, NumberWithout("vh", raw) / 100 * referenceHeight};
    if (raw.find("vw") != raw.npos) return {LengthType::Fixed, NumberWithout("vw", raw) / 100 * referenceWidth};
    return {};
}

// Both axes get both references, because a width may be given in "vh".
SizeData SizeConfig::GetSize(float referenceWidth, float referenceHeight) const {
    return {ParseSize(Width, referenceWidth, referenceHeight), ParseSize(Height, referenceWidth, referenceHeight)};
}

SizeData SizeConfig::GetMaxSize(float referenceWidth, float referenceHeight) const {
    return {ParseSize(MaxWidth, referenceWidth, referenceHeight),
            ParseSize(MaxHeight, referenceWidth, referenceHeight)};
}

}  // namespace Harrowen::Platform::Popups
