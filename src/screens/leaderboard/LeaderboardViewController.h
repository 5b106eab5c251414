#pragma once

#include "metagame/leaderboards/Leaderboard.h"
#include "screens/common/TopBarViewController.h"
#include "screens/leaderboard/LeaderboardEntryView.h"
#include "screens/leaderboard/LeagueInfoPanel.h"
#include "screens/leaderboard/LeagueZones.h"
#include "ui/framework/tabs/Tab.h"

namespace Stratolance {

class LeaderboardView final : public TopBarView {
public:
    Engine::Ref<Tab> globalTab, regionalTab, leagueTab, clanTab, stratoCupTab;
    /// On the clans' tab.
    Engine::Ref<ClanBadgeView> clanBadgeView;
    Engine::Ref<LeagueInfoPanel> leagueDetailsPanel;
    Engine::Ref<Engine::Text> scoreHeadingText, messageText;
    Engine::Ref<Engine::RecyclingList> list;
    Engine::Ref<LeaderboardEntryView> rowTemplate;
    Engine::Ref<LeaderboardClanEntryView> clanRowTemplate;
    Engine::Ref<LeaderboardLeagueZoneSeparator> separatorTemplate;
    // The player's own row, or his clan's, while the list doesn't have it
    Engine::Ref<LeaderboardEntryView> playerEntryView;
    Engine::Ref<LeaderboardClanEntryView> clanEntryView;
    /// With their ids.
    Engine::Event<const std::string&> OnPlayerRowClicked, OnClanRowClicked;

    void Describe(Engine::Fields& fields) override;
    void SetBoard(const PlayerLeaderboard& board, LeagueZones zones);
    void SetBoard(const ClanLeaderboard& board, bool hasClan, const ClanBadgeCollection& badges);
    /// Instead of a board.
    void SetMessage(const std::string& text);

private:
    /// The own row is null when the list has it.
    void ShowList(std::unique_ptr<Engine::IRecyclingListSource> source, const LeaderboardRow* ownRow, int ownIndex);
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
    void SetupTabs();
    void SetupLeague();
    void HandlePlayerChange();
    bool IsEnabled(LeaderboardType type) const;
    /// The player has another flag since.
    bool IsOfOldCountry(const PlayerLeaderboard& board) const;

    LeaderboardType currentLeaderboard;
    /// The open tab has no board yet.
    bool waitingForData = false;
    /// A clan is being fetched.
    bool clanRowClickDisabled = false;
    // As shown
    std::string country;
    League league;
    Engine::DateTime weekEnds;
    /// The page has shown the result of the player's last week.
    bool knewResult = false;
};

}  // namespace Stratolance
