#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Engine {

constexpr std::string_view NilUuid = "00000000-0000-0000-0000-000000000000";

/// A new random one, such as "3f2b8c1e-90d4-4a57-b6e2-0c1d5e7f8a9b".
std::string NewUuid();
/// The same for things that are sorted by their ids when they are of the same second: it begins with the time.
std::string NewUuid(int64_t unixMilliseconds);
/// Whether text has that form; letters of either case.
bool IsUuid(std::string_view text);

}  // namespace Engine
