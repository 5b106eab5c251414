#pragma once

#include <string>
#include <vector>

#include "standins/metagame/records.pb.h"

namespace Stratolance::Local {

class Account;
class Request;

/// The players' match histories, which everybody can see. They are stored apart from the accounts to keep those small:
/// an account is loaded for each leaderboard that shows it.
namespace PlayedMatches {

/// Creates the entry of a match for the history of one of its players.
localserver::PlayedMatch Describe(const std::string& matchId, const protos::EndMatchArgs& report,
                                  const std::string& playerId);
/// Adds a match to the player's history. Stores only what the game shows, and only the last 20 matches.
void Add(Request& request, Account& player, localserver::PlayedMatch match);
/// Returns the player's matches, newest first.
std::vector<localserver::PlayedMatch> Of(Request& request, Account& player);

}  // namespace PlayedMatches

}  // namespace Stratolance::Local
