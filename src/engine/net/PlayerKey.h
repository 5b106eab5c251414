#pragma once

#include <filesystem>

namespace Engine {

/// Whether a certificate file also holds the key with which its owner proves to the server that he may come in. Its own
/// certificate is then the file's first.
bool HoldsPlayerKey(const std::filesystem::path& certificates);

}  // namespace Engine
