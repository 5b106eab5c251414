#pragma once

#include "metagame/requests/MetagameRequestor.h"

namespace protos {
class CreatePartyResponse;
class Party;
}  // namespace protos

namespace Stratolance {

/// The player's party. What fails here never restarts the game.
class MetagamePartyRequestor final : public MetagameRequestor {
public:
    explicit MetagamePartyRequestor(const MetagameServices& services);

    void CreateParty(const std::string& gameMode, const std::string& region,
                     OnSuccess<protos::CreatePartyResponse> success = {}, OnFailure failure = {});
    void JoinParty(const std::string& partyId, OnSuccess<> success = {}, OnFailure failure = {});
    void KickPartyMember(const std::string& memberId, OnSuccess<> success = {}, OnFailure failure = {});
    void LeaveParty(OnSuccess<> success = {}, OnFailure failure = {});
    /// Whether the player waits for the match, with his loadouts.
    void SetReady(bool ready, OnSuccess<> success = {}, OnFailure failure = {});
    void SetGameMode(const std::string& gameMode, OnSuccess<> success = {}, OnFailure failure = {});

    /// The connection has broken. The server may keep the player's place until he is back.
    void AwaitParty() { confirmed = false; }
    /// He has logged in again.
    void LosePartyUnlessConfirmed();

private:
    /// What says what it does, for the log.
    static OnFailure LogFailure(const char* what, OnFailure failure);
    void EnterParty(const std::string& partyId, const protos::Party& party);
    void LoseParty();

    /// The server has told of the party since the connection began.
    bool confirmed = false;
    Engine::Subscription partyUpdates;
};

}  // namespace Stratolance
