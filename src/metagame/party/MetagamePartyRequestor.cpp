/*
 * Sends the player's party actions to the server and keeps the party cache in line with the
 * answers and the server's updates. A party enters the cache through EnterParty, which also passes
 * its mode on to the match parameters. It leaves through LoseParty, or through LeaveParty if the
 * player chose to go. The withdrawals counter makes older ready requests harmless once the player
 * has left or is no longer ready.
 */
#include "metagame/party/MetagamePartyRequestor.h"

#include "engine/base/Text.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/matchmaking/MetagameMatchParamsCache.h"
#include "metagame/party/MetagamePartyCache.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/social/create_party.pb.h"
#include "protocol/social/join_party.pb.h"
#include "protocol/social/kick_party_member.pb.h"
#include "protocol/social/set_game_mode.pb.h"
#include "protocol/social/set_ready_data.pb.h"
#include "protocol/social/update_party.pb.h"

namespace Stratolance {

MetagamePartyRequestor::MetagamePartyRequestor(const MetagameServices& services) : MetagameRequestor(services) {
    partyUpdates = client.Subscribe<protos::UpdatePartyPush>(
        "client.partyHandler.updateParty", [this](const protos::UpdatePartyPush& push) {
            // An update without a party means that the player is no longer in one.
            if (!push.has_party()) return LoseParty();
            // The id is missing in updates of a known party.
            EnterParty(push.party_id().empty() ? caches.party->PartyId() : std::string(push.party_id()), push.party());
        });
}

void MetagamePartyRequestor::EnterParty(const std::string& partyId, const protos::Party& party) {
    // Both updates and answers pass through here, so the flag tells that the server itself has
    // named a party.
    confirmed = true;
    caches.party->UpdateParty(partyId, Party(party));
    caches.matchParams->UpdateCache(party);
}

// Drops a party that is still in the cache although the server hasn't confirmed any. Without a
// cached party, OnKicked isn't raised.
void MetagamePartyRequestor::LosePartyUnlessConfirmed() {
    if (!confirmed && caches.party->HasParty()) LoseParty();
}

void MetagamePartyRequestor::LoseParty() {
    // Raise the event before the cache is cleared, so that its handlers can still read the party
    // that was lost.
    caches.party->OnKicked();
    caches.party->UpdateParty("", {});
}

void MetagamePartyRequestor::CreateParty(const std::string& gameMode, const std::string& region,
                                         OnSuccess<protos::CreatePartyResponse> success, OnFailure failure) {
    auto created = [=, this](const protos::CreatePartyResponse& reply) {
        EnterParty(reply.party_id(), reply.party());
        success(reply);
    };
    protos::CreatePartyArgs args;
    args.set_game_mode(gameMode);
    args.set_region(region);
    Request<protos::CreatePartyResponse>(
        "metagame.partyHandler.createParty", args, created,
        LogFailure(std::move(failure), "<PartyRequestor> Failed to create party: [{0}] {1}"),
        {.shouldHandleError = false});
}

void MetagamePartyRequestor::JoinParty(const std::string& partyId, OnSuccess<> success, OnFailure failure) {
    // The lambda takes its own copy of failure here, before the original is moved into LogFailure
    // below.
    auto joined = [=, this](const protos::JoinPartyResponse& reply) {
        // A reply without a party is reported as a failure, and the cache keeps its current state.
        if (!reply.has_party()) return Fail(failure, MetagameClientErrors::BadRequest);
        // If the player has typed the id in small letters, an update has already brought the one that the server uses.
        const std::string known = caches.party->PartyId();
        // If an update has stored "AB12" and the player typed "ab12", "AB12" is kept. With an
        // unrelated known id, the typed one is used.
        EnterParty(Engine::EqualIgnoringCase(known, partyId) ? known : partyId, reply.party());
        success();
    };
    protos::JoinPartyArgs args;
    args.set_party_id(partyId);
    Request<protos::JoinPartyResponse>(
        "metagame.partyHandler.joinParty", args, joined,
        LogFailure(std::move(failure), "<PartyRequestor> Failed to join party: [{0}] {1}"),
        {.shouldHandleError = false});
}

void MetagamePartyRequestor::KickPartyMember(const std::string& memberId, OnSuccess<> success, OnFailure failure) {
    protos::KickPartyMemberArgs args;
    args.set_member_id(memberId);
    Request("metagame.partyHandler.kickPartyMember", args, std::move(success),
            LogFailure(std::move(failure), "<PartyRequestor> Failed to kick party member: [{0}] {1}"),
            {.shouldHandleError = false});
}

void MetagamePartyRequestor::LeaveParty(OnSuccess<> success, OnFailure failure) {
    // Count the withdrawal when the request is made, not when it is answered: a ready request may
    // be sent again in between.
    ++withdrawals;
    auto left = [=, this] {
        // The player leaves by choice, so OnKicked isn't raised.
        caches.party->UpdateParty("", {});
        success();
    };
    Request("metagame.partyHandler.leaveParty", protos::Response(), left,
            LogFailure(std::move(failure), "<PartyRequestor> Failed to leave party: [{0}] {1}"),
            {.shouldHandleError = false});
}

void MetagamePartyRequestor::SetReady(bool ready, OnSuccess<> success, OnFailure failure) {
    protos::SetReadyDataArgs args;
    // For a player who isn't ready, the arguments stay without ready data, the same form in which
    // a party message marks a member as not ready.
    if (ready) {
        const MetagameConsumablesCache& loadouts = *caches.consumables;
        auto fill = [](auto* list, const auto& loadout) { list->Assign(loadout.begin(), loadout.end()); };
        protos::ReadyData& data = *args.mutable_ready_data();
        fill(data.mutable_countermeasures(), loadouts.CountermeasureLoadout());
        fill(data.mutable_enhancements(), loadouts.EnhancementLoadout());
        fill(data.mutable_missiles(), loadouts.MissileLoadout());
    } else {
        ++withdrawals;
    }
    // After a lost connection, unanswered requests are sent again. If the player is no longer ready, the party mustn't
    // start a match with them.
    const auto unlessWithdrawn = [this, args, before = withdrawals]() -> Quenza::Body {
        // If the player became ready at a count of 4 and LeaveParty then made it 5, a repeated
        // request carries no ready data. Becoming ready again doesn't lower the count, so the
        // older request stays withdrawn while the new one compares 5 with 5.
        return withdrawals == before ? args : protos::SetReadyDataArgs();
    };
    RequestWithLatest("metagame.partyHandler.setReadyData", unlessWithdrawn, std::move(success),
                      LogFailure(std::move(failure), "<PartyRequestor> Failed to set ready data: [{0}] {1}"),
                      {.shouldHandleError = false});
}

// Changes nothing locally. The new mode reaches the cache when a party update arrives and passes
// through EnterParty.
void MetagamePartyRequestor::SetGameMode(const std::string& gameMode, OnSuccess<> success, OnFailure failure) {
    protos::SetGameModeArgs args;
    args.set_game_mode(gameMode);
    Request("metagame.partyHandler.setGameMode", args, std::move(success), std::move(failure),
            {.shouldHandleError = false});
}

}  // namespace Stratolance
