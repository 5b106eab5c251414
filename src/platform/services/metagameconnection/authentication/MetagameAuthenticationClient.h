#pragma once

#include "libs/persistence/FilePersistency.h"
#include "platform/services/metagameconnection/Hooks.h"
#include "platform/services/metagameconnection/IMetagameClient.h"

namespace Harrowen::Authentication {

using MetagameBase::HookPool;
using MetagameBase::MetagameError;
using MetagameBase::MetagameReply;

/// Identifies the player to the metagame server. The token is a secret: never log or show it.
struct Player {
    std::string id;
    std::string securityToken;

    void Describe(Engine::Fields& fields);
    bool operator==(const Player&) const = default;
};

/// Creates the player's account and logs it in. The game adds its own data to the requests, and reads its data from the
/// replies, through hooks. They are called in the order in which they were added.
class MetagameAuthenticationClient : public Engine::Object {
public:
    /// `persistency` is the file that stores the player.
    MetagameAuthenticationClient(MetagameBase::IMetagameClient& client, FilePersistency persistency)
        : client(client), persistency(std::move(persistency)) {}

    /// Methods without parameters. The messages that they return are sent with the request to create an account.
    HookPool createArgHooks;
    /// Methods that take the Player. The messages that they return are sent with the request to log in.
    HookPool authenticateArgHooks;
    /// Methods that read the reply to a request. Each may take the Player, the server's time (int64_t) and any message
    /// of the reply.
    HookPool createHooks, authenticateHooks;

    /// Logs in the stored player. Fails if none is stored, or if the file can't be read.
    Engine::Task<MetagameReply<Player>> Authenticate();
    /// Creates an account and stores its player. Replaces the stored player, if there is one. If the player can't be
    /// stored, fails with the metadata "problem": "notStored"; the next call then uses the same account.
    Engine::Task<MetagameReply<Player>> Create();
    /// Logs in another player without storing them.
    Engine::Task<std::optional<MetagameError>> Authenticate(Player player);

private:
    /// Returns the error. Empty if the player was stored.
    std::optional<MetagameError> Store(const Player& player);
    std::optional<MetagameError> HandleLoginReply(const HookPool& hooks, const std::string& payload,
                                                  const Player& player, int64_t time) const;

    MetagameBase::IMetagameClient& client;
    FilePersistency persistency;
    /// Player of a new account that couldn't be stored.
    std::optional<Player> unstored;
};

}  // namespace Harrowen::Authentication
