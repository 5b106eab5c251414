/*
 * Wraps phrases and icon names in the tags that text widgets turn into icons, colours, sizes and
 * spacing. Phrases go into the markup unchanged, so tags inside them take effect as well.
 */
#include "core/utilities/TextUtils.h"

#include <algorithm>

#include "core/utilities/ColorUtils.h"
#include "core/utilities/FormatUtils.h"
#include "data/economy/CurrenciesData.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance {

using Engine::Format;

std::string TextUtils::GetIconMesh(std::string_view name, bool tint) {
    return Format(tint ? "<sprite name=\"{0}\" tint=1>" : "<sprite name=\"{0}\">", name);
}

std::string TextUtils::GetIconMeshWithColor(std::string_view name, Engine::Color color) {
    return Format("<sprite name=\"{0}\" color=#{1}>", name, ColorUtils::ToHex(color));
}

std::string TextUtils::GetCurrencyIcon(std::string_view type) {
    // Types other than "hard" and "soft" already are the name of an icon.
    return GetIconMesh(type == "hard" ? IconHard : type == "soft" ? IconSoft : type);
}

std::string TextUtils::GetShardIconName(const Shard& shard) {
    return shard.GetShardIconName();
}
std::string TextUtils::GetShardIcon(const Shard& shard) {
    return GetIconMesh(GetShardIconName(shard));
}

std::string TextUtils::SetColor(std::string_view phrase, std::string_view colorHex) {
    return Format("<color={0}{1}>{2}</color>", colorHex.starts_with('#') ? "" : "#", colorHex, phrase);
}

std::string TextUtils::SetSize(std::string_view phrase, Engine::FormatValue size) {
    return Format("<size={0}>{1}</size>", size, phrase);
}

std::string TextUtils::SetCharSpacing(std::string_view phrase, Engine::FormatValue pixelsToSubtract) {
    // The format supplies the minus sign, so callers pass a positive number: 2 gives "-2px".
    return Format("<cspace=-{0}px>{1}</cspace>", pixelsToSubtract, phrase);
}

std::string TextUtils::GetFirstWord(std::string_view phrase) {
    // Without a space, find returns npos and substr keeps the whole phrase.
    return std::string(phrase.substr(0, phrase.find(' ')));
}

std::string TextUtils::DisplayRateInHours(double ratePerSeconds) {
    const double perHour = ratePerSeconds * 3600;
    // Slow rates are turned round: 0.0001 per second is 0.36 an hour, which shows as 1 every 2
    // hours 46 minutes 40 seconds. A rate of 0 must not count as slow, since 1 / perHour would
    // divide by zero.
    const bool isSlow = perHour > 0 && perHour < 1;
    return LocalizationManager::GetLocalizedString(
        "xEveryY", FormatUtils::FormatDecimal(isSlow ? 1 : perHour, 2),
        FormatUtils::TimeSpanLong(Engine::TimeSpan::FromHours(isSlow ? 1 / perHour : 1)));
}

}  // namespace Stratolance
