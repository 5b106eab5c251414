#include <numeric>

#include "data/Services.h"
#include "data/progress/LeaderboardData.h"
#include "data/progress/LeagueZones.h"
#include "data/progress/LeaguesData.h"
#include "engine/base/Text.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/economy/get_league_info.pb.h"
#include "protocol/economy/set_league_score.pb.h"
#include "standins/metagame/Boards.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/Neighbours.h"
#include "standins/metagame/Routes.h"

namespace Stratolance::Local {
namespace {

std::string CountryBoard(const Account& player) {
    return "xp/" + Engine::ToLower(player.player.player_flag_id());
}

protos::PlayerEntry DescribePlace(Request& request, const BoardPlace& place) {
    protos::PlayerEntry entry;
    entry.set_position(place.position);
    entry.set_score(place.score);
    entry.set_player_id(place.id);
    if (const Account* player = request.Find(place.id)) {
        entry.set_name(player->player.player_name());
        entry.set_country_code(player->player.player_flag_id());
        entry.set_xp(player->XP());
        entry.set_clan_tag(ClanTagOf(request, *player));
        entry.set_has_div_aduz_pass(player->HasDivAduzPass());
    }
    return entry;
}

protos::PlayerLeaderboard DescribeTop(Request& request, const std::string& board, int count) {
    protos::PlayerLeaderboard reply;
    *reply.mutable_player() = DescribePlace(request, Boards::PlaceOf(request, board, request.Player().Id()));
    for (auto& place : Boards::Top(request, board, count)) *reply.add_leaders() = DescribePlace(request, place);
    return reply;
}

/// Returns the number of players on a leaderboard, without simulated ones.
int CountRealPlayers(Request& request, const std::string& board) {
    auto rows = request.database.Run(
        "SELECT COUNT(*) FROM score JOIN account ON account.id = score.id WHERE board = ? AND token IS NOT NULL",
        board);
    return rows.Next() ? int(rows.Number(0)) : 0;
}

/// Returns the name of the player's leaderboard in a league, for the week that starts at the given time, in Unix
/// seconds. Each league has as many leaderboards as its players need. Players who aren't on one yet get one that has
/// room.
std::string LeagueBoardName(Request& request, const Account& player, int64_t week, int64_t leagueIndex) {
    const std::string first = "league/" + std::to_string(week) + "/" + std::to_string(leagueIndex);
    // The others are called first/2, first/3 and so on. '0' is the character that follows '/'.
    auto own = request.database.Run("SELECT board FROM score WHERE id = ?1 AND board >= ?2 AND board < ?2 || '0'",
                                    player.Id(), first);
    if (own.Next()) return own.Text(0);
    const int most = std::max(request.content.configs.Leagues().MaxBracketSize(), 1);
    const auto isFull = [&](const std::string& board) { return CountRealPlayers(request, board) >= most; };
    // Usually only the last one has room. There may be thousands, so it is found by halving. This can miss a place that
    // a player has left, which a simulated one takes.
    const auto nameOf = [&](int number) { return number == 1 ? first : first + "/" + std::to_string(number); };
    int full = 0, free = 1;
    while (isFull(nameOf(free))) full = std::exchange(free, 2 * free);
    while (free - full > 1) {
        const int middle = std::midpoint(full, free);
        (isFull(nameOf(middle)) ? full : free) = middle;
    }
    return nameOf(free);
}

/// The player's weekly leaderboard in their league. Adds the player, and simulated ones until it is full.
struct LeagueBoard {
    LeagueBoard(Request& request, const Account& player, Engine::DateTime time) {
        const LeaguesData& leagues = request.content.configs.Leagues();
        const auto [first, last] = leagues.GetPeriodForTimestamp(time);
        start = first.ToUnixSeconds();
        end = last.ToUnixSeconds();
        name = LeagueBoardName(request, player, start, player.player.league_index());
        // The higher the league, the better its players. A few battles a day are enough to win the lowest league, but
        // not the highest.
        constexpr int64_t BestOfLowest = 7700, MorePerDivision = 3080;
        const int64_t best = BestOfLowest + player.player.league_index() * MorePerDivision;
        Boards::AddScore(request, name, player.Id(), 0);
        rivals = Neighbours::Choose(request, name, leagues.MaxBracketSize());
        const size_t wanted = size_t(std::max(leagues.MaxBracketSize() - CountRealPlayers(request, name), 0));
        while (rivals.size() > wanted) {  // real players take the places of simulated ones
            request.database.Run("DELETE FROM score WHERE board = ? AND id = ?", name, rivals.back());
            rivals.pop_back();
        }
        for (const std::string& id : rivals) {
            const Account* rival = request.Find(id);
            if (!rival) continue;
            // Nobody has more points than experience.
            const int64_t most = Neighbours::ExperienceGained(*rival, start, std::min(UnixNow(), end));
            request.SetScore(name, id, std::min(Neighbours::PointsOf(name, id, start, end, best), most));
        }
    }

    int Size(Request& request) const { return int(Boards::Size(request, name)); }
    /// Returns the number of players without points.
    int CountIdle(Request& request) const {
        auto rows = request.database.Run("SELECT COUNT(*) FROM score WHERE board = ? AND value = 0", name);
        return rows.Next() ? int(rows.Number(0)) : 0;
    }

    std::string name;
    int64_t start = 0, end = 0;
    /// Ids of the simulated players.
    std::vector<std::string> rivals;
};

/// Returns how many places of a league's leaderboard the game gets. It computes from them who is promoted and demoted.
/// So only players without points are left out, and only if that doesn't move the limits of the zones.
int PlacesToShow(Request& request, const LeagueBoard& board, const League& league) {
    const int size = board.Size(request), active = size - board.CountIdle(request);
    const auto limitsOfZones = [&](int places) {
        const LeagueZones zones(places, places - active, league, request.content.configs.Leagues().MaxBracketSize());
        return std::pair(zones.promoted, zones.demoted > 0 ? places - zones.demoted : -1);
    };
    int places = std::max(request.content.configs.Leaderboard().LeaderboardSize(), active + 1);
    while (places < size && limitsOfZones(places) != limitsOfZones(size)) places *= 2;
    return std::min(places, size);
}

/// After a change of league, moves the points that the player has already won in a week to the new league's
/// leaderboard.
void MovePointsToNewLeague(Request& request, const Account& player, int64_t week, int64_t formerLeague) {
    const std::string former = LeagueBoardName(request, player, week, formerLeague);
    const int64_t points = Boards::PlaceOf(request, former, player.Id()).score;
    request.database.Run("DELETE FROM score WHERE board = ? AND id = ?", former, player.Id());
    Boards::AddScore(request, LeagueBoardName(request, player, week, player.player.league_index()), player.Id(),
                     points);
}

/// Undoes all changes of league since the given period, so that it can be settled again. The player keeps the rewards.
void Reopen(Request& request, Account& player, const localserver::SettledLeague& settled) {
    const int64_t next = player.record.league_period();
    const int now = player.player.league_index();
    player.player.set_league_index(settled.league_index());
    player.player.clear_league_progress_result();
    if (now != settled.league_index()) MovePointsToNewLeague(request, player, next, now);
    player.record.set_league_period(settled.period());
}

/// Returns a permanent leaderboard. Updates the simulated players first, because a game can stay open for days.
protos::PlayerLeaderboard DescribeStandings(Request& request, const std::string& board) {
    Neighbours::LiveOn(request);
    return DescribeBoard(request, board);
}

protos::PlayerLeaderboard GetGlobal(Request& request, const protos::Response&) {
    return DescribeStandings(request, Boards::Experience);
}
protos::PlayerLeaderboard GetRegional(Request& request, const protos::Response&) {
    return DescribeStandings(request, CountryBoard(request.Player()));
}
protos::PlayerLeaderboard GetTotalPower(Request& request, const protos::Response&) {
    UpdateStandings(request, request.Player());  // upgrades and new aircraft count at once
    return DescribeStandings(request, Boards::Power);
}
protos::PlayerLeaderboard GetLeague(Request& request, const protos::Response&) {
    const LeagueBoard board(request, request.Player(), Services::UtcNow());
    const int league = request.Player().player.league_index();
    for (const std::string& id : board.rivals) {
        // Simulated players on this leaderboard must show the same league in their profiles.
        if (Account* neighbour = request.Find(id)) neighbour->player.set_league_index(league);
    }
    const League rules = request.content.configs.Leagues().GetByIndex(league);
    return DescribeTop(request, board.name, PlacesToShow(request, board, rules));
}

protos::GetLeagueInfoResponse GetLeagueInfo(Request& request, const protos::Response&) {
    protos::GetLeagueInfoResponse reply;
    Account& player = request.Player();
    SettleLeague(request, player);
    if (player.player.has_league_progress_result()) *reply.mutable_result() = player.player.league_progress_result();
    player.player.clear_league_progress_result();
    return reply;
}

}  // namespace

int DivisionCount(const LeaguesData& leagues) {
    size_t count = 0;
    for (auto& tier : leagues.Leagues()) count += tier.divisions.size();
    return int(count);
}

protos::PlayerLeaderboard DescribeBoard(Request& request, const std::string& board) {
    return DescribeTop(request, board, request.content.configs.Leaderboard().LeaderboardSize());
}

void UpdateStandings(Request& request, const Account& player) {
    int64_t power = 0;
    for (auto& owned : player.player.aircrafts()) power += player.AttributesOf(owned.aircraft_id()).GetAircraftPower();
    request.SetScore(Boards::Experience, player.Id(), player.XP());
    request.SetScore(CountryBoard(player), player.Id(), player.XP());
    request.SetScore(Boards::Power, player.Id(), power);
}

void LeaveStandings(Request& request, const Account& player) {
    request.database.Run("DELETE FROM score WHERE board = ? AND id = ?", CountryBoard(player), player.Id());
}

void CountMatchForLeague(Request& request, const Account& player, int score) {
    Boards::AddScore(request, LeagueBoard(request, player, Services::UtcNow()).name, player.Id(), score);
}

void SettleLeague(Request& request, Account& player) {
    const LeaguesData& leagues = request.content.configs.Leagues();
    const auto [first, last] = leagues.GetPeriodForTimestamp(Services::UtcNow());
    const int64_t current = first.ToUnixSeconds(), before = player.record.league_period();
    auto& settled = *player.record.mutable_settled_leagues();
    const auto find = [&](int64_t period) {
        return std::ranges::find(settled, period, &localserver::SettledLeague::period);
    };
    // The clock was ahead when this week was settled. That counts only at its real end. If the clock is right, the
    // operator has made the periods longer, and nobody loses a league by that.
    const bool wasSetBack = player.record.clock().set_back_to() != 0;
    if (const auto early = find(current); current < before && wasSetBack && early != settled.end()) {
        return Reopen(request, player, *early);
    }
    // Without this, the right week would be settled twice, or one in which nobody played.
    if (current < before && !WasClockAhead(player.record.clock(), last.ToUnixSeconds() - current)) return;
    player.record.set_league_period(current);
    if (before == 0 || before >= current) return;

    const LeagueBoard board(request, player, Engine::DateTime::FromUnixSeconds(before));
    const BoardPlace place = Boards::PlaceOf(request, board.name, player.Id());
    const int index = player.player.league_index();
    const League league = leagues.GetByIndex(index);
    const int size = board.Size(request);
    const LeagueZones zones(size, board.CountIdle(request), league, leagues.MaxBracketSize());
    const bool promoted = place.position <= zones.promoted && index + 1 < DivisionCount(leagues);
    const bool demoted = place.position > size - zones.demoted && index > 0;
    player.player.set_league_index(promoted ? index + 1 : demoted ? index - 1 : index);
    if (promoted || demoted) MovePointsToNewLeague(request, player, current, index);
    protos::LeagueProgressResult& result = *player.player.mutable_league_progress_result();
    result.Clear();  // it may contain an older result that the game never asked for
    result.set_previous_league_index(index);
    result.set_current_league_index(player.player.league_index());
    const auto known = find(before);
    const bool wasRewarded = known != settled.end() && known->is_rewarded();
    if (promoted && !wasRewarded) *result.mutable_rewards() = player.OfOwnTier(RewardsOf(league.promotionReward));
    player.Grant(result.rewards());
    localserver::SettledLeague& now = known != settled.end() ? *known : AddToLast(settled);
    now.set_period(before);
    now.set_league_index(index);
    now.set_is_rewarded(promoted || wasRewarded);
}

void AddLeagueTests(Routes& routes) {
    routes.Add(
        "leaguesCheatsHandler.setLeagueScore", +[](Request& request, const protos::SetLeagueScore& args) {
            const Account& player = request.Player();
            request.SetScore(LeagueBoard(request, player, Services::UtcNow()).name, player.Id(), args.score());
            return protos::Response();
        });
    routes.Add(
        "leaguesCheatsHandler.setLeagueIndex", +[](Request& request, const protos::SetLeagueScore& args) {
            const int last = DivisionCount(request.content.configs.Leagues()) - 1;
            request.Player().player.set_league_index(int(std::clamp<int64_t>(args.score(), 0, last)));
            return protos::Response();
        });
}

void AddLeaderboardRoutes(Routes& routes) {
    routes.Add("leaderboardHandler.getGlobalPlayerLeaderboard", GetGlobal);
    routes.Add("leaderboardHandler.getRegionalPlayerLeaderboard", GetRegional);
    routes.Add("leaderboardHandler.getTotalPowerLeaderboard", GetTotalPower);
    routes.Add("leaderboardHandler.getLeagueLeaderboard", GetLeague);
    routes.Add("leaguesHandler.getLeagueInfo", GetLeagueInfo);
}

}  // namespace Stratolance::Local
