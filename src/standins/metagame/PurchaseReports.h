#pragma once

#include "engine/net/HttpListener.h"
#include "standins/metagame/Metagame.h"

namespace Stratolance::Local {

/// A store reports what a player paid (PUT /iap) or that his subscription goes on (POST /events/iap).
Engine::HttpAnswer TakePurchaseReport(Metagame& metagame, const std::string& key, const Engine::HttpCall& call);

/// A player's own game does, on a server that takes no money. It proves who he is by his id and his chat's password.
Engine::HttpAnswer TakeOwnPurchase(Metagame& metagame, const Engine::HttpCall& call);

}  // namespace Stratolance::Local
