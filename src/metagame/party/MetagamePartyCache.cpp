/*
 * Turns the server's party message into the local Party and stores it together with its id.
 * UpdateParty replaces both before it notifies the observers, so they never see a new id with an
 * old party.
 */
#include "metagame/party/MetagamePartyCache.h"

#include "protocol/social/party.pb.h"

namespace Stratolance {

Party::Party(const protos::Party& message)
    : gameMode(message.game_mode()), region(message.region()), leaderId(message.leader_id()) {
    for (auto& one : message.members()) {
        Member member{one.player_id(), Profile(one.profile()), {}};
        // The presence of the ready data is what makes a member ready. Present but empty lists
        // still count as ready.
        if (one.has_ready_data()) {
            const protos::ReadyData& ready = one.ready_data();
            member.readyData = ConsumableLoadouts{
                .missiles = {ready.missiles().begin(), ready.missiles().end()},
                .countermeasures = {ready.countermeasures().begin(), ready.countermeasures().end()},
                .enhancements = {ready.enhancements().begin(), ready.enhancements().end()},
            };
        }
        members.push_back(std::move(member));
    }
}

void MetagamePartyCache::UpdateParty(const std::string& newPartyId, std::optional<Stratolance::Party> newParty) {
    partyId = newPartyId;
    party = std::move(newParty);
    NotifyObservers();
}

}  // namespace Stratolance
