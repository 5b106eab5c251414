#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Engine {

constexpr std::string_view NilUuid = "00000000-0000-0000-0000-000000000000";

/// Returns a new random UUID, such as "3f2b8c1e-90d4-4a57-b6e2-0c1d5e7f8a9b".
std::string NewUuid();
/// Returns a new UUID that begins with the time, so that sorting by id also sorts by time.
std::string NewUuid(int64_t unixMilliseconds);
/// Returns true if the text has the form of a UUID, in upper or lower case.
bool IsUuid(std::string_view text);

}  // namespace Engine
