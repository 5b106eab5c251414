#pragma once

#include "metagame/requests/MetagameRequestor.h"

namespace protos {
class CreatePartyResponse;
class Party;
}  // namespace protos

namespace Stratolance {

/// Sends requests about the player's party. If one fails, the game doesn't restart, unlike with most other requestors.
class MetagamePartyRequestor final : public MetagameRequestor {
public:
    explicit MetagamePartyRequestor(const MetagameServices& services);

    void CreateParty(const std::string& gameMode, const std::string& region,
                     OnSuccess<protos::CreatePartyResponse> success = {}, OnFailure failure = {});
    void JoinParty(const std::string& partyId, OnSuccess<> success = {}, OnFailure failure = {});
    void KickPartyMember(const std::string& memberId, OnSuccess<> success = {}, OnFailure failure = {});
    void LeaveParty(OnSuccess<> success = {}, OnFailure failure = {});
    /// Reports to the server whether the player is ready for a match, with their loadouts.
    void SetReady(bool ready, OnSuccess<> success = {}, OnFailure failure = {});
    void SetGameMode(const std::string& gameMode, OnSuccess<> success = {}, OnFailure failure = {});

    /// Call it when the connection is lost. The server may keep the player's place in the party until they reconnect.
    void AwaitParty() { confirmed = false; }
    /// Call it after the player has logged in again. Removes the party if the server hasn't confirmed it since
    /// AwaitParty.
    void LosePartyUnlessConfirmed();

private:
    void EnterParty(const std::string& partyId, const protos::Party& party);
    void LoseParty();

    /// Whether the server has sent the party since the connection was established.
    bool confirmed = false;
    /// Number of calls of SetReady(false) and LeaveParty so far.
    int withdrawals = 0;
    Engine::Subscription partyUpdates;
};

}  // namespace Stratolance
