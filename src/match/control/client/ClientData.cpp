/*
 * Keeps one ClientData per world and, when a ClientContext is created, copies its configs and
 * collections into the MatchContext on the same entity.
 */
#include "match/control/client/ClientData.h"

#include "engine/world/World.h"
#include "match/jets/scene/MatchContext.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<ClientContext> registered;
static const Engine::WorldLocal<ClientData> clientData;

ClientData& ClientData::Current() {
    return *clientData;
}

int ClientData::PlayerJetIndex() const {
    auto& players = matchData.matchInfo.players();
    // Jets are made in the order of this list, so the position found here is also the jet's index.
    for (int i = 0; i < players.size(); ++i) {
        if (players[i].id() == playerId) return i;
    }
    return 0;
}

void ClientContext::OnCreate() {
    const ClientData& match = ClientData::Current();
    auto& context = *Get<MatchContext>();
    context.configs = match.configs;
    context.collections = match.collections;
    SetUpLayers(GetWorld());
}

}  // namespace Stratolance::Match
