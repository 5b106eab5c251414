#pragma once

#include "libs/persistence/FilePersistency.h"
#include "platform/services/metagameconnection/Hooks.h"
#include "platform/services/metagameconnection/IMetagameClient.h"

namespace Harrowen::Authentication {

using MetagameBase::HookPool;
using MetagameBase::MetagameError;
using MetagameBase::MetagameReply;

/// Who the player is to the metagame server. The token is a secret: never log or show it.
struct Player {
    std::string id;
    std::string securityToken;

    void Describe(Engine::Fields& fields);
    bool operator==(const Player&) const = default;
};

/// Creates the player's account and logs it in. What the game itself tells and wants to know at a login goes through
/// hooks, called in the order in which they were added.
class MetagameAuthenticationClient : public Engine::Object {
public:
    /// The persistency holds the player, in a file of its own.
    MetagameAuthenticationClient(MetagameBase::IMetagameClient& client, FilePersistency persistency)
        : client(client), persistency(std::move(persistency)) {}

    /// Methods without parameters whose message goes with the request for an account.
    HookPool createArgHooks;
    /// Methods that take the Player and whose message goes with the login.
    HookPool authenticateArgHooks;
    /// Methods that take the Player, the server's time (int64_t) and the messages of the reply, as far as they want
    /// them.
    HookPool createHooks, authenticateHooks;

    /// Logs in the stored player. Fails when there is none, or when the file can't be read.
    Engine::Task<MetagameReply<Player>> Authenticate();
    /// Makes an account and stores its player in place of any other.
    Engine::Task<MetagameReply<Player>> Create();
    /// Logs in another player, without storing it.
    Engine::Task<std::optional<MetagameError>> Authenticate(Player player);

private:
    std::optional<MetagameError> Welcome(const HookPool& hooks, const std::string& payload, const Player& player,
                                         int64_t time) const;

    MetagameBase::IMetagameClient& client;
    FilePersistency persistency;
};

}  // namespace Harrowen::Authentication
