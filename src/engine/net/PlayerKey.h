#pragma once

#include <filesystem>

namespace Engine {

/// Returns true if a certificate file also contains a player's private key, with which its owner proves that they may
/// connect. The player's own certificate then comes first in the file.
bool HoldsPlayerKey(const std::filesystem::path& certificates);

}  // namespace Engine
