#pragma once

#include <string>

namespace Engine {

/// Puts a picture on the desktop's clipboard, where it stays until something else is copied or the program ends. `png`
/// is the content of a PNG file. Throws std::runtime_error if there is no X server. On Wayland desktops, XWayland
/// passes the picture on.
void CopyPicture(std::string png);

}  // namespace Engine
