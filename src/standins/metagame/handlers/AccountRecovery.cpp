/*
 * Links identities from outside providers to player accounts and lets whoever holds the right
 * token get back into the account. A link is a row of the `identity` table with the provider, the
 * user, the player and the hash of the token given when linking. Linking and unlinking act on the
 * player of the request, while the lookup goes by what the caller sends and ends by adding a
 * device to the account it finds. Both linking and lookup go through FindLinkedPlayer.
 */
#include "engine/base/Crypto.h"
#include "protocol/platform/account_recovery/associate_account_response.pb.h"
#include "protocol/platform/account_recovery/associate_account_to_player_args.pb.h"
#include "protocol/platform/account_recovery/dissociate_account_from_player_args.pb.h"
#include "protocol/platform/account_recovery/get_player_by_provider_args.pb.h"
#include "protocol/platform/account_recovery/player_info_response.pb.h"
#include "protocol/platform/account_recovery/simple_response.pb.h"
#include "standins/metagame/Routes.h"

namespace Stratolance::Local {
namespace {

/// Returns the hash of a provider's token. This server can't ask the provider who owns a token, so the player has to
/// present the one with which they linked the identity.
std::string SecretOf(const std::string& token) {
    return Engine::Hex(Engine::Sha256(token));
}

struct LinkedPlayer {
    /// Null if the identity isn't linked, or if the account can't be decoded.
    Account* account = nullptr;
    // Hash stored when the identity was linked. Empty if the identity is free.
    std::string secret;
    /// True if the identity isn't linked, or only to a deleted account.
    bool isFree = true;
};

// If a row exists but its account can't be found, `account` is null and `isFree` is false. The
// identity then stays taken, so nobody else can link it.
LinkedPlayer FindLinkedPlayer(Request& request, const std::string& provider, const std::string& user) {
    auto rows =
        request.database.Run("SELECT player, secret FROM identity WHERE provider = ? AND user = ?", provider, user);
    if (!rows.Next()) return {};
    Account* account = request.Find(rows.Text(0));
    if (account && account->record.disabled()) return {};
    return {account, rows.Text(1), false};
}

protos::PlayerInfoResponse GetPlayerByProvider(Request& request, const protos::GetPlayerByProviderArgs& args) {
    const LinkedPlayer linked = FindLinkedPlayer(request, args.provider_name(), args.provider_user_id());
    protos::PlayerInfoResponse reply;
    // An unknown identity and a wrong token get the same empty reply, without a player ID.
    if (!linked.account || linked.secret != SecretOf(args.provider_user_token())) return reply;
    reply.set_player_id(linked.account->Id());
    reply.set_player_security_token(AddDevice(request, linked.account->Id()));
    return reply;
}

protos::AssociateAccountResponse AssociateAccount(Request& request, const protos::AssociateAccountToPlayerArgs& args) {
    const Account& player = request.Player();
    constexpr size_t Longest = 200;
    const auto isName = [](const std::string& name) { return !name.empty() && name.size() <= Longest; };
    if (!isName(args.provider_name()) || !isName(args.provider_user_id())) {
        throw Refusal(Codes::BadRequest, "There is no identity to link");
    }
    const LinkedPlayer linked = FindLinkedPlayer(request, args.provider_name(), args.provider_user_id());
    // Players may link their own identity again, which stores the hash of a new token. The test
    // compares pointers, so it needs Find to return the same object as Player().
    if (!linked.isFree && linked.account != &player)
        throw Refusal(Codes::BadRequest, "The identity belongs to another player");
    // A player can link one identity of each provider.
    request.database.Run("DELETE FROM identity WHERE provider = ? AND player = ?", args.provider_name(), player.Id());
    // The DELETE above matches only rows of this player. A row of a deleted account may still hold
    // the identity, and OR REPLACE lets the new link take its place.
    request.database.Run("INSERT OR REPLACE INTO identity(provider, user, secret, player) VALUES(?, ?, ?, ?)",
                         args.provider_name(), args.provider_user_id(), SecretOf(args.provider_user_token()),
                         player.Id());
    protos::AssociateAccountResponse reply;
    reply.set_player_id(player.Id());
    return reply;
}

// Needs no token. It also succeeds if the player has linked no identity of this provider.
protos::SimpleResponse DissociateAccount(Request& request, const protos::DissociateAccountFromPlayerArgs& args) {
    const std::string& player = request.Player().Id();
    if (args.player_id() != player) throw Refusal(Codes::BadRequest, "Only players themselves can do that");
    request.database.Run("DELETE FROM identity WHERE provider = ? AND player = ?", args.provider_name(), player);
    return {};
}

}  // namespace

void AddAccountRecoveryRoutes(Routes& routes) {
    routes.Add("accountRecoveryHandler.getPlayerByProvider", GetPlayerByProvider);
    routes.Add("accountRecoveryHandler.associateAccountToPlayer", AssociateAccount);
    routes.Add("accountRecoveryHandler.dissociateAccountFromPlayer", DissociateAccount);
}

}  // namespace Stratolance::Local
