#pragma once

#include <string>

namespace Engine {

/// What this world's reliable hosts sign their datagrams with, from when they are made. Both sides must have the same;
/// whoever doesn't know it reaches nobody, even if he hears all that they say. Empty: everybody may come.
std::string& DatagramKey();

}  // namespace Engine
