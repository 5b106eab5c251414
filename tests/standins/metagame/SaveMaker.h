#pragma once

#include <filesystem>

#include "protocol/Message.h"

namespace Stratolance::Local {

/// Plays a little with an account and a clan, puts one of everything into them, and leaves the data folder there:
/// metagame_server.sqlite as the server kept it, auth.json with the player's login, and account.json and clan.json,
/// which say what the records hold.
void MakeSave(const std::filesystem::path& folder);

/// Gives every field that the message lacks something by which it is known again.
void FillUp(Protocol::Message& message);

}  // namespace Stratolance::Local
