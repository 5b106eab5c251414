#pragma once

#include <string>

namespace Engine {

/// Returns the secret with which this world's ReliableHosts sign their datagrams. Set it before you create a host; both
/// sides need the same one. Datagrams without a valid signature are ignored, but their content isn't encrypted. If the
/// secret is empty, anyone can connect.
std::string& DatagramKey();

}  // namespace Engine
