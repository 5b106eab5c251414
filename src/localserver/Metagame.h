#pragma once

#include <filesystem>
#include <map>
#include <string>

#include "localserver/Routes.h"

namespace Stratolance::Local {

/// The metagame of everybody who plays on this machine, without the network. It belongs to one world.
class Metagame {
public:
    /// An empty path keeps nothing beyond the end.
    explicit Metagame(const std::filesystem::path& database) : database(database) {}

    /// For one connection, of whom playerId tells who has logged in on it. What changed is kept before this returns, and
    /// a request that comes again with its key gets the reply of the first time.
    Quenza::QuenzaServerReply Answer(std::string& playerId, const Quenza::QuenzaServerRequest& sent);

    PushToPlayer push = [](auto&, auto&, auto&) {};

private:
    ServerContent content;
    Database database;
    Routes routes;
};

}  // namespace Stratolance::Local
