/*
 * Converts colours to and from hexadecimal text.
 */
#include "core/utilities/ColorUtils.h"

#include <cmath>

#include "engine/base/Format.h"
#include "engine/base/Json.h"

namespace Stratolance {

std::string ColorUtils::ToHex(Engine::Color color) {
    // Clamping comes first, so that values outside 0 to 1 can't wrap around in the byte. 0.5
    // becomes 128, or "80".
    auto channel = [](float value) { return uint8_t(std::lround(std::clamp(value, 0.0f, 1.0f) * 255)); };
    return Engine::Format("{0:X2}{1:X2}{2:X2}", channel(color.r), channel(color.g), channel(color.b));
}

Engine::Color ColorUtils::ToColor(std::string_view htmlColor) {
    if (htmlColor.starts_with('#')) htmlColor.remove_prefix(1);
    std::string digits = "#";
    // Short forms have each digit doubled: "f80" becomes "#ff8800".
    for (char digit : htmlColor) digits += std::string(htmlColor.size() <= 4 ? 2 : 1, digit);
    try {
        return Engine::FromJson<Engine::Color>(Engine::Json(digits));
    } catch (const Engine::JsonError&) {
        return {1, 0, 1, 1};
    }
}

}  // namespace Stratolance
