#pragma once

#include "engine/base/Time.h"
#include "protocol/account_match/split_server.pb.h"

/// By the world's wall clock, which is not the one that servers correct.
namespace Protocol::SplitServerExtension {

/// In whole seconds; negative when the clock is behind the server's creation.
Engine::TimeSpan GetAge(const protos::SplitServer& server);
Engine::DateTime GetCreationDate(const protos::SplitServer& server);

}  // namespace Protocol::SplitServerExtension
