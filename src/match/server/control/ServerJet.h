#pragma once

#include "match/control/jets/MatchJet.h"
#include "match/server/room/ServerData.h"

namespace Stratolance::Match {

/// A jet on the match server, flown by a player or a bot. Sends its state to the players' games.
class ServerJet : public MatchJet {
public:
    ServerJet(const ServerData& match, const Gamemode& gamemode, int jetIndex, Engine::Entity& parent);

    /// Completes when the jet is ready to fly.
    Engine::Task<> Prepare(GameplayJetData data);

    void LetPlayerFly(const Peer& peer);
    void LetBotFly();
    void Revive(int32_t invulnerabilityTick);

private:
    Engine::Ref<Router> router;
};

}  // namespace Stratolance::Match
