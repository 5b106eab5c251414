#pragma once

#include "engine/net/HttpListener.h"
#include "standins/metagame/Metagame.h"

namespace Stratolance::Local {

/// Handles a store's report that a player has paid (PUT /iap), or that a subscription was renewed (POST /events/iap).
/// The store proves itself with the key, "name:password". Blanks and line breaks around it don't count.
Engine::HttpAnswer TakePurchaseReport(Metagame& metagame, const std::string& key, const Engine::HttpCall& call);

/// Handles the same report from a player's own game, on a server that takes no money. The game proves itself with the
/// player's id and chat password.
Engine::HttpAnswer TakeOwnPurchase(Metagame& metagame, const Engine::HttpCall& call);

}  // namespace Stratolance::Local
