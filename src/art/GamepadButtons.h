#pragma once

#include <string_view>

#include "engine/generate/Painter.h"

namespace Art {
using namespace Engine;

/// Draws a button of a gamepad as its maker marks it: "Xbox-South" is a green A. Families are Xbox, Playstation, Switch
/// and Generic; the buttons South, East, West, North, Up, Down, Left, Right, Left- and RightShoulder, Left- and
/// RightTrigger, Left- and RightStickPress, Start and Select. An unknown name gives an empty round button.
void DrawGamepadButton(Painter& painter, std::string_view name);

}  // namespace Art
