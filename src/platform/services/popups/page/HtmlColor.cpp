/*
 * Turns a page's colour text into a colour: names are matched without regard to case, and
 * hexadecimal digits are first brought to eight, red to opacity, so that one conversion handles
 * each supported length.
 */
#include "platform/services/popups/page/HtmlColor.h"

#include <algorithm>
#include <charconv>

#include "engine/base/Text.h"

namespace Harrowen::Platform::Popups {
namespace {

constexpr std::pair<std::string_view, uint32_t> ColorNames[] = {
    {"aqua", 0x00FFFF},   {"black", 0x000000},  {"blue", 0x0000FF},  {"cyan", 0x00FFFF},   {"fuchsia", 0xFF00FF},
    {"gray", 0x808080},   {"green", 0x008000},  {"grey", 0x808080},  {"lime", 0x00FF00},   {"magenta", 0xFF00FF},
    {"maroon", 0x800000}, {"navy", 0x000080},   {"olive", 0x808000}, {"orange", 0xFFA500}, {"purple", 0x800080},
    {"red", 0xFF0000},    {"silver", 0xC0C0C0}, {"teal", 0x008080},  {"white", 0xFFFFFF},  {"yellow", 0xFFFF00}};

}  // namespace

std::optional<Engine::Color> ParseHtmlColor(std::string_view text) {
    if (!text.starts_with('#')) {
        const auto found = std::ranges::find_if(
            ColorNames, [text](const auto& named) { return Engine::EqualIgnoringCase(named.first, text); });
        return found == std::end(ColorNames) ? std::nullopt : std::optional(Engine::Color::Rgb(found->second));
    }
    std::string digits;
    // Up to four digits are doubled: "#f80" gives "ff8800", which then becomes "ff8800ff".
    for (const char digit : text.substr(1)) digits.append(text.size() <= 5 ? 2 : 1, digit);
    if (digits.size() == 6) digits += "ff";
    uint32_t value = 0;
    const char* end = digits.data() + digits.size();
    // Other lengths end here, as does a non-hexadecimal character, where from_chars stops early.
    if (digits.size() != 8 || std::from_chars(digits.data(), end, value, 16).ptr != end) return std::nullopt;
    // The lowest byte is the opacity: 80 gives 128/255.
    return Engine::Color::Rgb(value >> 8, float(value & 255) / 255);
}

}  // namespace Harrowen::Platform::Popups
