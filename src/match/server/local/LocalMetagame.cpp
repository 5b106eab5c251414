/*
 * Answers a match server's calls to the metagame within the same process. Answer judges a call by
 * the end of its route: requests for a match go to DescribeNextMatch, results are logged, and
 * other calls just get an empty reply.
 */
#include "match/server/local/LocalMetagame.h"

#include "data/ContentConfiguration.h"
#include "data/match/EnvironmentData.h"
#include "data/match/GamemodesUtils.h"
#include "libs/logging/Logger.h"
#include "match/server/local/BotMatch.h"
#include "protocol/account_match/end_match.pb.h"

namespace Stratolance::Match {

Engine::Task<std::string> LocalMetagame::Answer(std::string route, std::string bytes) {
    if (route.ends_with(".getMatchInfo")) return DescribeNextMatch();
    if (route.ends_with(".endMatch")) {
        auto result = Protocol::Decode<protos::EndMatchArgs>(bytes);
        if (result) Logger::GetLogger()->LogInfo("The match has ended: {result}", Protocol::ToText(*result));
    }
    Engine::TaskSource<std::string> reply;
    reply.Complete(std::string());
    return reply.GetTask();
}

Engine::Task<std::string> LocalMetagame::DescribeNextMatch() {
    // Give the first player's friends time to connect.
    co_await Engine::Delay(Engine::TimeSpan::FromSeconds(2));
    protos::GetMatchInfoResponse reply;
    protos::MatchInfo& next = *reply.mutable_match_info();
    // Fills the gaps in a copy. The stored match keeps them, so a missing map is chosen anew for
    // each request.
    next = match;
    if (next.gamemode_key().empty()) next.set_gamemode_key(std::string(GamemodesUtils::DeathmatchKey));
    if (next.environment_key().empty()) {
        next.set_environment_key(room.Configs().EnvironmentData().GetRandomEnvironmentKey());
    }
    // Comes after the defaults above, because DescribeMatch derives the number of jets from the
    // game mode. Given players are kept as they are, whoever is in the room.
    if (next.players().empty()) {
        next = DescribeMatch(room.Configs(), next.gamemode_key(), next.environment_key(), room.PlayerIds());
    }
    const ContentConfiguration content;
    reply.set_config(Engine::JsonText(content.Metagame()));
    *reply.mutable_client_config() = content.ClientConfig();
    co_return Protocol::Encode(reply);
}

}  // namespace Stratolance::Match
