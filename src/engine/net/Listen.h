#pragma once

#include <cstdint>
#include <string>

namespace Engine {

/// A non-blocking TCP socket that waits for programs on this machine; port 0 takes a free one. The caller closes it.
/// Throws std::invalid_argument for an address that others reach, std::system_error when it can't be had.
int ListenOnThisMachine(const std::string& address, uint16_t port);
uint16_t PortOf(int socket);
/// The next client's socket, non-blocking; -1 when nobody waits.
int AcceptClient(int socket);

}  // namespace Engine
