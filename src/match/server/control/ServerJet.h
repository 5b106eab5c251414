#pragma once

#include "match/control/jets/MatchJet.h"
#include "match/server/room/ServerData.h"

namespace Stratolance::Match {

/// One jet of a match on the match server, which tells the phones of it and gives its controls to one of them or to a
/// bot.
class ServerJet : public MatchJet {
public:
    ServerJet(const ServerData& match, const Gamemode& gamemode, int jetIndex, Engine::Entity& parent);

    /// Completes when it could fly.
    Engine::Task<> Prepare(GameplayJetData data);

    void LetPlayerFly(const Peer& peer);
    void LetBotFly();
    /// The bot only flies on.
    void HoldFire();
    void Revive(int32_t invulnerabilityTick);

private:
    Engine::Ref<Router> router;
};

}  // namespace Stratolance::Match
