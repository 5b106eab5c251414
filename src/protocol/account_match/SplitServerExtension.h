#pragma once

#include "engine/base/Time.h"
#include "protocol/account_match/split_server.pb.h"

/// The age of a game server, according to the device's clock. The clock isn't corrected by time servers.
namespace Protocol::SplitServerExtension {

/// Returns whole seconds. Negative if the device's clock is wrong and shows a time before the server's creation.
Engine::TimeSpan GetAge(const protos::SplitServer& server);
Engine::DateTime GetCreationDate(const protos::SplitServer& server);

}  // namespace Protocol::SplitServerExtension
