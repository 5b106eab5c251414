#include "standins/metagame/Neighbours.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <set>

#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/PaintJobData.h"
#include "data/game/GameUtils.h"
#include "data/progress/LeaguesData.h"
#include "data/progress/RankData.h"
#include "engine/base/Random.h"
#include "engine/base/Uuid.h"
#include "engine/world/World.h"
#include "standins/metagame/Boards.h"
#include "standins/metagame/Features.h"

namespace Stratolance::Local::Neighbours {
namespace {

/// Average experience that a battle brings a neighbour.
constexpr int64_t ExperiencePerBattle = 700;

/// Returns a random generator that is seeded with the text. It gives the same numbers on every platform.
Engine::Random RandomFor(const std::string& text) {
    uint64_t hash = 14'695'981'039'346'656'037u;
    for (const unsigned char letter : text) hash = (hash ^ letter) * 1'099'511'628'211u;
    return Engine::Random(hash);
}

/// Returns how well a neighbour plays, from 0 to 1. It never changes.
double SkillOf(const std::string& id) {
    return double(RandomFor("skill" + id).Value());
}

/// Returns the experience that a neighbour should have at the given time, in Unix seconds. The best ones play as much
/// as somebody who comes every day, most of them rarely. All have better and worse weeks.
int64_t ExperienceOf(const Account& account, int64_t time) {
    constexpr double MostPerDay = 7000, LeastPerDay = 60;
    // The pace swings by 6/7 within about three months.
    constexpr double Swing = 12, Period = 14;  // days
    const double skill = SkillOf(account.Id());
    const double days = std::max(double(time - account.CreatedAtUnix()) / double(Day), 0.0);
    const double phase = double(RandomFor("mood" + account.Id()).Value()) * 2 * std::numbers::pi;
    const double played = days + Swing * (std::sin(days / Period + phase) - std::sin(phase));
    return int64_t((LeastPerDay + skill * skill * MostPerDay) * played);
}

/// Selects the neighbour's best aircraft, which others see in the profile. Experienced neighbours also get a paint job
/// for it.
void SelectBestAircraft(const RemoteConfigCollection& configs, Account& account) {
    constexpr int BattlesOfAVeteran = 100;
    auto& aircrafts = *account.player.mutable_aircrafts();
    const auto tierOf = [&](const auto& one) { return configs.Aircrafts().GetAircraftById(one.aircraft_id())->tier; };
    auto best = aircrafts.begin();
    for (auto one = aircrafts.begin(); one != aircrafts.end(); ++one) {
        if (tierOf(*one) > tierOf(*best)) best = one;
        one->set_selected(false);
    }
    best->set_selected(true);
    const auto paints = configs.PaintJobs().GetSkinsByAircraftId(best->aircraft_id());
    if (account.player.wins() + account.player.losses() < BattlesOfAVeteran || paints.empty()) return;
    const size_t choice = size_t(RandomFor("paint" + account.Id()).Range(0, int(paints.size())));
    const bool isThere = std::ranges::any_of(account.player.paint_jobs(),
                                             [&](const auto& one) { return one.aircraft_id() == best->aircraft_id(); });
    if (!isThere) account.AddPaintJob(paints[choice]->id, best->aircraft_id(), true);
}

/// Shares out the neighbour's victories and defeats among their aircraft. They like some better than others.
void ShareBattles(Account& account) {
    protos::AuthenticateResponse& player = account.player;
    const auto likingOf = [&](const protos::Aircraft& one) {
        return 0.1 + double(RandomFor("liking" + account.Id() + std::string(one.aircraft_id())).Value());
    };
    double all = 0, before = 0;
    for (auto& one : player.aircrafts()) all += likingOf(one);
    for (auto& one : *player.mutable_aircrafts()) {
        const double from = before / all, to = (before += likingOf(one)) / all;
        const auto share = [&](int64_t battles) {
            return int(std::lround(double(battles) * to) - std::lround(double(battles) * from));
        };
        one.set_wins(share(player.wins()));
        one.set_losses(share(player.losses()));
    }
}

/// Returns the average number of victories with each of the neighbour's aircraft. Their parts depend on it.
int AverageVictories(const Account& account) {
    return int(account.player.wins()) / std::max(account.player.aircrafts_size(), 1);
}

/// Gives the neighbour the battles, aircraft and upgrades that fit their experience. Better aircraft come later.
void UpdateAircraft(const RemoteConfigCollection& configs, Account& account) {
    const double skill = SkillOf(account.Id());
    protos::AuthenticateResponse& player = account.player;
    const int64_t battles = account.XP() / ExperiencePerBattle + 1;
    player.set_wins(int(double(battles) * (0.35 + 0.3 * skill)));
    player.set_losses(int(battles) - int(player.wins()));
    EraseIf(*player.mutable_aircrafts(),
            [&](const auto& one) { return !configs.Aircrafts().GetAircraftById(one.aircraft_id()); });
    const int tier = configs.Ranks().GetTierUnlockedByRank(account.Rank());
    for (const Aircraft* aircraft : configs.Aircrafts().GetAllAircraftsUntilTier(tier)) {
        const double wanted = double(RandomFor(account.Id() + aircraft->id).Value());
        if (player.aircrafts().empty() || wanted < 0.3 + skill * 0.7) account.AddAircraft(aircraft->id);
    }
    account.FlyKnownAircraft();
    ShareBattles(account);
    const double progress = std::min(double(AverageVictories(account)) / 60, 1.0);
    for (auto& one : *player.mutable_aircrafts()) {
        const Aircraft* model = configs.Aircrafts().GetAircraftById(one.aircraft_id());
        for (auto& part : *one.mutable_upgrades()) {
            const double share =
                progress * (0.5 + 0.5 * double(RandomFor(account.Id() + std::string(part.key())).Value()));
            part.set_value(std::max<int>(part.value(), 1 + int(share * double(model->MaxUpgrade() - 1) + 0.5)));
        }
    }
    SelectBestAircraft(configs, account);
}

std::string NewName(std::set<std::string>& taken) {
    while (true) {
        std::string name = GameUtils::GetRandomBotName();
        if (taken.insert(name).second) return name;
    }
}

/// Returns a random creation date for a neighbour who is new on the server.
int64_t EarlierDay() {
    return UnixNow() - Engine::World::Current().Randoms().Range(10, 120) * Day;
}

/// A third of the neighbours come from the new player's country.
void MakeNeighbour(Request& request, const std::string& country, std::set<std::string>& takenNames) {
    Engine::Random& random = Engine::World::Current().Randoms();
    localserver::AccountRecord record;
    protos::AuthenticateResponse& player = *record.mutable_player();
    player.set_player_id(Engine::NewUuid());
    player.set_player_name(NewName(takenNames));
    const bool countryman = random.Range(0, 3) == 0;
    player.set_player_flag_id(countryman ? country : request.content.collections.flags.GetRandomFlag().CountryCode());
    player.set_created_at_unix(EarlierDay());
    Account& account = request.Add(std::move(record));
    account.AddExperience(ExperienceOf(account, UnixNow()));
    account.player.set_league_index(int(SkillOf(account.Id()) * DivisionCount(request.content.configs.Leagues())));
    UpdateAircraft(request.content.configs, account);
    UpdateStandings(request, account);
}

}  // namespace

void MoveIn(Request& request, const std::string& country) {
    {
        auto rows = request.database.Run("SELECT 1 FROM account WHERE token IS NULL LIMIT 1");
        if (rows.Next()) return;
    }
    std::set<std::string> takenNames;
    for (int i = 0; i < Count; ++i) MakeNeighbour(request, country, takenNames);
}

void LiveOn(Request& request) {
    const BoardPlace last = Boards::PlaceOf(request, "neighbours", "day");
    if (last.score == Today()) return;
    request.SetScore("neighbours", "day", Today());
    for (const std::string& id : Choose(request, "", Count)) {
        Account* account = request.Find(id);
        if (!account) continue;
        // Negative if the neighbour gained too much while the clock was ahead
        account->AddExperience(ExperienceOf(*account, UnixNow()) - account->XP());
        UpdateAircraft(request.content.configs, *account);
        UpdateStandings(request, *account);
    }
}

void BeginAnew(Request& request) {
    for (const std::string& id : Choose(request, "", Count)) {
        Account* account = request.Find(id);
        if (account && account->CreatedAtUnix() > UnixNow()) account->player.set_created_at_unix(EarlierDay());
    }
    request.SetScore("neighbours", "day", 0);  // so that LiveOn runs again today
}

int64_t ExperienceGained(const Account& neighbour, int64_t start, int64_t end) {
    return ExperienceOf(neighbour, end) - ExperienceOf(neighbour, start);
}

bool IsNeighbour(Request& request, const std::string& playerId) {
    return request.database.Run("SELECT 1 FROM account WHERE id = ? AND token IS NULL", playerId).Next();
}

void FinishUpgrades(const RemoteConfigCollection& configs, Account& account) {
    // Average victories with each aircraft after which its missing parts begin to follow, and after which all are there
    constexpr double First = 20, Last = 60;
    const double share = std::clamp((double(AverageVictories(account)) - First) / (Last - First), 0.0, 1.0);
    for (auto& aircraft : *account.player.mutable_aircrafts()) {
        const Aircraft* model = configs.Aircrafts().GetAircraftById(aircraft.aircraft_id());
        for (auto& part : *aircraft.mutable_upgrades()) {
            if (model) part.set_value(std::max<int>(part.value(), 1 + int(share * (model->MaxUpgrade() - 1) + 0.5)));
        }
    }
}

std::vector<std::string> Choose(Request& request, const std::string& purpose, int count) {
    std::vector<std::string> ids;
    auto rows = request.database.Run("SELECT id FROM account WHERE token IS NULL ORDER BY id");
    while (rows.Next()) ids.push_back(rows.Text(0));
    RandomFor(purpose).Shuffle(ids);
    ids.resize(std::min(ids.size(), size_t(count)));
    return ids;
}

std::vector<std::string> Below(Request& request, const std::string& board, int64_t score, int count) {
    std::vector<std::string> ids;
    // A cross join lets SQLite begin with the neighbours, who are few, and not with the leaderboard.
    auto rows = request.database.Run(
        "SELECT score.id FROM account CROSS JOIN score ON board = ? AND score.id = account.id "
        "WHERE token IS NULL AND value < ? ORDER BY value DESC LIMIT ?",
        board, score, count);
    while (rows.Next()) ids.push_back(rows.Text(0));
    return ids;
}

int64_t PointsOf(const std::string& competition, const std::string& id, int64_t start, int64_t end, int64_t bestScore) {
    const double passed = std::clamp(double(UnixNow() - start) / double(std::max<int64_t>(end - start, 1)), 0.0, 1.0);
    const double talent = double(RandomFor(competition + id).Value());
    return int64_t(double(bestScore) * talent * talent * passed);
}

void Compete(Request& request, const std::string& board, int count, int64_t start, int64_t end, int64_t bestScore) {
    for (const std::string& id : Choose(request, board, count)) {
        request.SetScore(board, id, PointsOf(board, id, start, end, bestScore));
    }
}

}  // namespace Stratolance::Local::Neighbours
