#include "standins/metagame/Neighbours.h"

#include <algorithm>

#include "data/aircraft/AircraftData.h"
#include "data/game/GameUtils.h"
#include "data/progress/LeaguesData.h"
#include "data/progress/RankData.h"
#include "engine/base/Uuid.h"
#include "engine/world/World.h"
#include "standins/metagame/Features.h"

namespace Stratolance::Local::Neighbours {
namespace {

/// The same for the same text on every machine.
Engine::Random RandomFor(const std::string& text) {
    uint64_t hash = 14'695'981'039'346'656'037u;
    for (const unsigned char letter : text) hash = (hash ^ letter) * 1'099'511'628'211u;
    return Engine::Random(hash);
}

void MakeNeighbour(Request& request) {
    const RemoteConfigCollection& configs = request.content.configs;
    Engine::Random& random = Engine::World::Current().Randoms();
    localserver::AccountRecord record;
    protos::AuthenticateResponse& player = *record.mutable_player();
    const float skill = random.Value();
    const auto& ranks = configs.Ranks().Ranks();
    const float mostXp = ranks.empty() ? 1000 : float(ranks.back().xpNeeded) * 1.5f;
    player.set_player_id(Engine::NewUuid());
    player.set_player_name(GameUtils::GetRandomBotName());
    player.set_player_flag_id(request.content.collections.flags.GetRandomFlag().CountryCode());
    player.set_player_xp(int64_t(skill * skill * mostXp) + 50);
    player.set_wins(int(player.player_xp() / 400));
    player.set_losses(int(player.player_xp() / 500) + 1);
    player.set_created_at_unix(UnixNow() - random.Range(10, 400) * 24 * 3600);
    player.set_league_index(random.Range(0, 4));
    Account& account = request.Add(std::move(record));
    const int tier = configs.Ranks().GetTierUnlockedByRank(account.Rank());
    for (const Aircraft* aircraft : configs.Aircrafts().GetAllAircraftsUntilTier(tier)) {
        if (!player.aircrafts().empty() && random.Value() > skill) continue;
        protos::Aircraft& owned = account.AddAircraft(aircraft->id);
        for (auto& part : *owned.mutable_upgrades()) {
            part.set_value(1 + int(skill * float(aircraft->MaxUpgrade() - 1) * random.Value() + 0.5f));
        }
    }
    account.SelectedAircraft().set_selected(true);
    UpdateStandings(request, account);
}

}  // namespace

void MoveIn(Request& request) {
    {
        auto rows = request.database.Run("SELECT 1 FROM account WHERE token IS NULL LIMIT 1");
        if (rows.Next()) return;
    }
    for (int i = 0; i < Count; ++i) MakeNeighbour(request);
}

std::vector<std::string> Choose(Request& request, const std::string& purpose, int count) {
    std::vector<std::string> ids;
    auto rows = request.database.Run("SELECT id FROM account WHERE token IS NULL ORDER BY id");
    while (rows.Next()) ids.push_back(rows.Text(0));
    RandomFor(purpose).Shuffle(ids);
    ids.resize(std::min(ids.size(), size_t(count)));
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
