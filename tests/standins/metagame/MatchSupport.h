#pragma once

#include "protocol/account_match/end_local_match.pb.h"
#include "protocol/account_match/find_match.pb.h"
#include "protocol/account_match/match_found.pb.h"
#include "standins/metagame/Support.h"

namespace Stratolance::Local {

inline constexpr const char* MatchFoundRoute = "client.matchmakingHandler.matchFound";
inline constexpr const char* MatchLocalRoute = "client.matchmakingHandler.matchLocal";

/// Base of tests in which a player flies matches.
struct MatchTestBase : MetagameTest {
    Client client = NewPlayer();

    protos::MatchInfo FindMatch(const std::string& mode = "deathmatch") {
        protos::FindMatchArgs args;
        args.set_game_mode(mode);
        args.add_missiles("missile_fast_1");
        args.add_countermeasures("flare_1");
        client.Ask<protos::Response>("matchmakingHandler.findMatch", args);
        auto push = LastPush<protos::MatchLocalPush>(client.playerId, MatchLocalRoute);
        return push ? push->match_info() : protos::MatchInfo();
    }
    /// Plays a match of five minutes and reports it.
    protos::EndLocalMatchResponse Fly(int score) {
        const protos::EndLocalMatchArgs report = Report(FindMatch(), score);
        now += 300;
        return client.Ask<protos::EndLocalMatchResponse>("localMatchHandler.endLocalMatch", report);
    }
    /// Makes a report in which the player's team has won and the player is its best member.
    protos::EndLocalMatchArgs Report(const protos::MatchInfo& match, int score) {
        protos::EndLocalMatchArgs args;
        protos::EndMatchArgs& report = *args.mutable_result();
        report.set_game_mode(match.gamemode_key());
        report.set_map(match.environment_key());
        report.add_winners(0);
        auto& result = *report.add_teams()->add_players();
        result.set_player_id(client.playerId);
        result.set_score(score);
        result.set_kills(8);
        Protocol::Set(*result.mutable_consumables_used(), std::string("missile_fast_1"), 5);
        return args;
    }
};

}  // namespace Stratolance::Local
