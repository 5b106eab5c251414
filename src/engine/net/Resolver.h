#pragma once

#include <functional>
#include <string>
#include <vector>

namespace Engine::Detail {

/// Looks up the IP addresses of a host name. The callback receives them, or an error, on a separate thread. Without an
/// error, the list is empty if the name has no address. A name server that doesn't answer blocks nothing, not even the
/// end of the program.
void ResolveHost(std::string host, bool onlyIpV4,
                 std::function<void(std::vector<std::string> addresses, std::string error)> done);

}  // namespace Engine::Detail
