#pragma once

#include <string>
#include <vector>

#include "standins/metagame/records.pb.h"

namespace Stratolance::Local {

class Account;
class Request;

/// The last matches of each player, which everybody may look at. They aren't part of his account, which is read
/// whenever a board shows him.
namespace PlayedMatches {

/// Describes a match for the history of a player who flew in it.
localserver::PlayedMatch Describe(const std::string& matchId, const protos::EndMatchArgs& report,
                                  const std::string& playerId);
/// Keeps what the history and the details of a match show.
void Add(Request& request, Account& player, localserver::PlayedMatch match);
/// The newest first.
std::vector<localserver::PlayedMatch> Of(Request& request, Account& player);

}  // namespace PlayedMatches

}  // namespace Stratolance::Local
