#include "engine/render/AbsoluteMouse.h"

#include <algorithm>
#include <cstdlib>

#include <linux/input-event-codes.h>

#include "engine/base/Text.h"

namespace Engine {
namespace {

/// Returns the rest of the line that begins with the given text. Empty if the device has no such line.
std::string Entry(std::string_view device, std::string_view start) {
    for (const std::string& line : Split(device, "\n")) {
        if (line.starts_with(start)) return line.substr(start.size());
    }
    return {};
}

/// Returns whether a bit is set in a mask that the kernel has written as hexadecimal words, the highest one first.
bool HasBit(const std::string& mask, size_t bit) {
    constexpr size_t BitsPerWord = 8 * sizeof(long);
    const std::vector<std::string> words = Split(mask, " ", false);
    const size_t index = bit / BitsPerWord;
    return index < words.size() &&
           (std::strtoull(words[words.size() - 1 - index].c_str(), nullptr, 16) >> bit % BitsPerWord & 1);
}

bool IsAbsoluteMouse(std::string_view device) {
    // Programs that change keys or stream games add such mice to computers with an ordinary one.
    if (Entry(device, "S: Sysfs=").starts_with("/devices/virtual/")) return false;
    const std::string keys = Entry(device, "B: KEY="), axes = Entry(device, "B: ABS=");
    const auto hasKey = [&keys](size_t key) { return HasBit(keys, key); };
    return hasKey(BTN_LEFT) && HasBit(axes, ABS_X) && HasBit(axes, ABS_Y) &&
           std::ranges::none_of(std::initializer_list<size_t>{BTN_TOOL_PEN, BTN_TOOL_FINGER, BTN_STYLUS}, hasKey);
}

}  // namespace

bool ListsAbsoluteMouse(std::string_view devices) {
    return std::ranges::any_of(Split(devices, "\n\n"), IsAbsoluteMouse);
}

}  // namespace Engine
