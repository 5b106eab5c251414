#pragma once

#include "data/KnownNames.h"

namespace protos {
class PlayerEndMatchResult;
}

namespace Stratolance::Local {

/// Something that players do in matches, and that quests or missions of the battle pass count. MatchGoals.cpp lists all
/// goals.
struct MatchGoal {
    /// Kind of quest that counts it, as in quests.json. Empty if there is none.
    std::string_view quest;
    /// Type of mission that counts it, as in battle-passes.json. Empty if there is none.
    std::string_view mission;
    int (*count)(const protos::PlayerEndMatchResult& result, bool won);
};

/// Returns what a match adds to the score of a quest. 0 if the kind is unknown.
int CountForQuest(std::string_view kind, const protos::PlayerEndMatchResult& result, bool won);
/// Returns what a match adds to the score of a mission. 0 if the type is unknown.
int CountForMission(std::string_view type, const protos::PlayerEndMatchResult& result, bool won);

KnownNames QuestKinds();
KnownNames MissionTypes();

}  // namespace Stratolance::Local
