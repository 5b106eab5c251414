#pragma once

#include <string_view>

#include "engine/generate/Painter.h"

namespace Art {
using namespace Engine;

/// Draws a gamepad button with the label that its manufacturer uses: "Xbox-South" is a green A. The families are Xbox,
/// Playstation, Switch and Generic. The buttons are South, East, West, North, Up, Down, Left, Right, LeftShoulder,
/// RightShoulder, LeftTrigger, RightTrigger, LeftStickPress, RightStickPress, Start and Select. An unknown name gives
/// an empty round button.
void DrawGamepadButton(Painter& painter, std::string_view name);

}  // namespace Art
