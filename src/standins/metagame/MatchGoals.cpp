#include "standins/metagame/MatchGoals.h"

#include "protocol/account_match/end_match.pb.h"

namespace Stratolance::Local {
namespace {

using Result = protos::PlayerEndMatchResult;

/// Something that players do in matches, and that quests or missions of the battle pass count.
struct MatchGoal {
    /// Kind of quest that counts it, as in quests.json. Empty if there is none.
    std::string_view quest;
    /// Type of mission that counts it, as in battle-passes.json. Empty if there is none.
    std::string_view mission;
    int (*count)(const Result& result, bool won);
};

constexpr MatchGoal Goals[]{
    {"kill_jets", "getKills", [](const Result& result, bool) { return int(result.kills()); }},
    {"assist_kills", "", [](const Result& result, bool) { return int(result.assists()); }},
    {"destroy_ship_parts", "", [](const Result& result, bool) { return int(result.targets()); }},
    {"use_countermeasures", "", [](const Result& result, bool) { return int(result.evades_with_countermeasure()); }},
    {"", "evadeMissiles", [](const Result& result, bool) { return int(result.total_evades()); }},
    {"win_matches", "winGames", [](const Result&, bool won) { return int(won); }},
    {"play_matches", "", [](const Result&, bool) { return 1; }},
};

int Count(std::string_view MatchGoal::* name, std::string_view value, const Result& result, bool won) {
    for (const MatchGoal& goal : Goals) {
        if (!value.empty() && goal.*name == value) return goal.count(result, won);
    }
    return 0;
}

KnownNames NamesOfGoals(std::string_view MatchGoal::* name) {
    KnownNames names;
    for (const MatchGoal& goal : Goals) {
        if (!(goal.*name).empty()) names.push_back(goal.*name);
    }
    return names;
}

}  // namespace

int CountForQuest(std::string_view kind, const Result& result, bool won) {
    return Count(&MatchGoal::quest, kind, result, won);
}
int CountForMission(std::string_view type, const Result& result, bool won) {
    return Count(&MatchGoal::mission, type, result, won);
}

KnownNames QuestKinds() {
    return NamesOfGoals(&MatchGoal::quest);
}
KnownNames MissionTypes() {
    return NamesOfGoals(&MatchGoal::mission);
}

}  // namespace Stratolance::Local
