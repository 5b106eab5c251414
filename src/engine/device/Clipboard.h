#pragma once

#include <string>

namespace Engine {

/// For the player to paste into another program. Without a display there is no clipboard.
void CopyToClipboard(const std::string& text);

}  // namespace Engine
