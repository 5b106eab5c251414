#pragma once

#include "metagame/leaderboards/Leaderboard.h"
#include "screens/common/TopBarViewController.h"
#include "screens/leaderboard/LeaderboardEntryView.h"
#include "screens/leaderboard/LeagueZones.h"
#include "ui/framework/tabs/Tab.h"

namespace Stratolance {

class LeaderboardView final : public TopBarView {
public:
    Engine::Ref<Tab> globalTab, regionalTab, leagueTab, clanTab;
    Engine::Ref<Engine::Text> scoreHeadingText, messageText;
    Engine::Ref<Engine::RecyclingList> list;
    Engine::Ref<LeaderboardEntryView> rowTemplate;
    Engine::Ref<LeaderboardLeagueZoneSeparator> separatorTemplate;
    /// The player's own row while the list doesn't have it.
    Engine::Ref<LeaderboardEntryView> playerEntryView;

    void Describe(Engine::Fields& fields) override;
    void SetBoard(const PlayerLeaderboard& board, LeagueZones zones);
    void SetBoard(const ClanLeaderboard& board, bool hasClan);
    /// Instead of a board.
    void SetMessage(const std::string& text);

private:
    void ShowList(std::unique_ptr<Engine::IRecyclingListSource> source, bool ownRowPinned, int ownIndex);
};

/// The best players of the world, of the player's country and of his league, and the best clans. The hangar fetches the
/// boards; this screen shows them as they come.
class LeaderboardViewController final : public TopBarViewControllerImplementation<LeaderboardView> {
public:
    LeaderboardViewController(const ScreenServices& services, LeaderboardType initial)
        : TopBarViewControllerImplementation(services, "leaderboards"), currentLeaderboard(initial) {}

private:
    void Present() override;
    void OpenTab(LeaderboardType type);
    bool IsEnabled(LeaderboardType type) const;

    LeaderboardType currentLeaderboard;
    /// The open tab has no board yet.
    bool waitingForData = false;
};

}  // namespace Stratolance
