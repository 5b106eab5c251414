/*
 * Keeps each player's inbox: GetInbox brings it up to date and returns it, ClaimMessage pays out
 * one letter, and SendToInbox lets other code post a letter with rewards. All of them work on the
 * inbox in the account's record, where claimed_at equal to Never marks a letter whose rewards are
 * still to be had. KeepLetters shifts expiry times when the player's clock requires it.
 */
#include "engine/base/Uuid.h"
#include "protocol/account_match/base.pb.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/NeighbourClans.h"
#include "standins/metagame/Routes.h"

namespace Stratolance::Local {
namespace {

protos::GetPlayerInboxResponse GetInbox(Request& request, const protos::Response&) {
    // These steps come before the inbox is read, so a letter that one of them posts is already in
    // this reply.
    SettleBattlePasses(request);
    SettleArena(request);
    SettleArmsRace(request);
    SettleCup(request);
    SettleClanWars(request);
    if (AnswerApplications(request, request.Player())) TellOfClan(request, request.Player().Id());
    localserver::AccountRecord& record = request.Player().record;
    // A letter that expires in the current second still stays, since only earlier times match.
    SortOut(*record.mutable_inbox()->mutable_inboxes(), *record.mutable_attic()->mutable_letters(),
            [](auto& message) { return message.expires_at() < UnixNow(); });
    return record.inbox();
}

protos::Rewards ClaimMessage(Request& request, const protos::ClaimInboxArgs& args) {
    for (auto& message : *request.Player().record.mutable_inbox()->mutable_inboxes()) {
        // A claimed letter no longer matches, so a second claim of the same id ends in the refusal
        // below.
        if (message.inbox_id() != args.inbox_id() || message.claimed_at() != Never) continue;
        message.set_claimed_at(UnixNow());
        request.Player().Grant(message.rewards());
        return message.rewards();
    }
    throw Refusal(Codes::BadRequest, "There is nothing to claim in message " + args.inbox_id());
}

}  // namespace

void SendToInbox(Account& player, const std::string& titleKey, const std::string& textKey,
                 const protos::Rewards& rewards, int64_t patience) {
    protos::InboxMessage& message = *player.record.mutable_inbox()->add_inboxes();
    message.set_inbox_id(Engine::NewUuid());
    message.set_player_id(player.Id());
    message.set_title(titleKey);
    message.set_message(textKey);
    message.set_message_type("personal");
    *message.mutable_rewards() = rewards;
    message.set_created_at(UnixNow());
    message.set_expires_at(UnixNow() + patience);
    message.set_claimed_at(Never);
}

void KeepLetters(const ServerContent&, Account& player, const PlayersClock& clock) {
    for (auto& letter : *player.record.mutable_inbox()->mutable_inboxes()) {
        // The time owed is counted from each letter's own creation, so older and newer letters can
        // be extended differently.
        letter.set_expires_at(letter.expires_at() + clock.OwedSince(letter.created_at()));
    }
}

void AddInboxRoutes(Routes& routes) {
    routes.Add("inboxHandler.getAll", GetInbox);
    routes.Add("inboxHandler.claim", ClaimMessage);
    routes.Add("inboxHandler.claimMass", ClaimMessage);
}

}  // namespace Stratolance::Local
