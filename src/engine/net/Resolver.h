#pragma once

#include <functional>
#include <string>
#include <vector>

namespace Engine::Detail {

/// Looks a host up without making anyone wait for a name server that doesn't answer, not even the program's end. The
/// callback gets the addresses in their text form, or an error, on a thread of its own.
void ResolveHost(std::string host, bool onlyIpV4,
                 std::function<void(std::vector<std::string> addresses, std::string error)> done);

}  // namespace Engine::Detail
