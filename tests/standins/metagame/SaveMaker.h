#pragma once

#include <filesystem>

#include "protocol/Message.h"

namespace Stratolance::Local {

/// Saves a data folder with an account and a clan in which every field has a value:
/// - metagame_server.sqlite, the server's database
/// - auth.json, the player's login
/// - account.json and clan.json, the same records in readable form
void MakeSave(const std::filesystem::path& folder);

/// Gives every empty field an example value by which it can be recognised.
void FillUp(Protocol::Message& message);

}  // namespace Stratolance::Local
