#pragma once

#include <functional>
#include <string>

namespace Engine {

/// Puts a picture on the desktop's clipboard, where it stays until something else is copied or the program ends.
/// `makePng` returns the content of a PNG file. It is called on another thread, because a large picture takes seconds.
/// Programs that paste the picture wait for it. Throws std::runtime_error if there is no X server. On Wayland desktops,
/// XWayland passes the picture on.
void CopyPicture(std::function<std::string()> makePng);

}  // namespace Engine
