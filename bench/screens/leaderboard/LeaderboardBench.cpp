/*
 * Times one frame of a fast scroll through a leaderboard of 500 made-up pilots. The message, the
 * board and the view are set up once; each pass then moves the list, runs a frame and paints the
 * interface.
 */
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "engine/ui/InterfaceTree.h"
#include "engine/ui/MakeView.h"
#include "engine/ui/Screen.h"
#include "protocol/social/leaderboard.pb.h"
#include "screens/leaderboard/LeaderboardViewController.h"
#include "support/Allocations.h"

using namespace Stratolance;

namespace {

/// Measures a frame while the player scrolls quickly through 500 rows: new rows are filled, laid out and drawn.
void ScrollALeaderboard(benchmark::State& state) {
    Engine::World world{{.content = "content"}};
    Engine::Screen::Of(world).SetSize({1280, 720});
    RemoteConfigCollection configs;
    GameCollections collections{configs};
    protos::PlayerLeaderboard message;
    for (int i = 1; i <= 500; ++i) {
        auto& entry = *message.add_leaders();
        entry.set_player_id("player" + std::to_string(i));
        entry.set_name("Pilot " + std::to_string(i));
        // The country alternates from row to row and the tag changes on every third one (3, 6, 9),
        // so neighbouring rows differ.
        entry.set_country_code(i % 2 ? "de" : "br");
        entry.set_clan_tag(i % 3 ? "ACE" : "");
        entry.set_position(i);
        // Scores fall from 999,999 to 999,500, in agreement with the positions.
        entry.set_score(1'000'000 - i);
    }
    auto& view = Engine::MakeView<LeaderboardView>();
    view.Owner().SetActive(true);
    view.SetBoard(PlayerLeaderboard(message, collections.flags, configs.Ranks()), {});
    float position = 0;
    Run(state, [&] {
        position += 400;
        // Past the end, the scroll starts again at the top, so the passes never run out of rows.
        if (position > view.list->ScrollSize()) position = 0;
        view.list->SetScrollPosition(position);
        world.RunFrame(0.016);
        benchmark::DoNotOptimize(Engine::InterfaceTree::Of(world).Paint().vertices.size());
    });
}
BENCHMARK(ScrollALeaderboard)->Unit(benchmark::kMicrosecond);

}  // namespace
