#pragma once

#include "data/KnownNames.h"

namespace protos {
class PlayerEndMatchResult;
}

namespace Stratolance::Local {

// Quests and missions of the battle pass count what players do in matches. MatchGoals.cpp lists all these goals.

/// Returns what a match adds to the score of a quest. 0 if the kind is unknown.
int CountForQuest(std::string_view kind, const protos::PlayerEndMatchResult& result, bool won);
/// Returns what a match adds to the score of a mission. 0 if the type is unknown.
int CountForMission(std::string_view type, const protos::PlayerEndMatchResult& result, bool won);

KnownNames QuestKinds();
KnownNames MissionTypes();

}  // namespace Stratolance::Local
