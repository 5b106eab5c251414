#pragma once

#include "data/progress/LeagueZones.h"
#include "metagame/leaderboards/Leaderboard.h"
#include "screens/common/TopBarViewController.h"
#include "screens/leaderboard/LeaderboardEntryView.h"
#include "screens/leaderboard/LeagueInfoPanel.h"
#include "ui/framework/tabs/Tab.h"

namespace Stratolance {

class LeaderboardView final : public TopBarView {
public:
    Engine::Ref<Tab> globalTab, regionalTab, leagueTab, clanTab, stratoCupTab;
    /// Badge of the player's clan, on the clan tab.
    Engine::Ref<ClanBadgeView> clanBadgeView;
    Engine::Ref<LeagueInfoPanel> leagueDetailsPanel;
    Engine::Ref<Engine::Text> scoreHeadingText, messageText;
    Engine::Ref<Engine::RecyclingList> list;
    Engine::Ref<LeaderboardEntryView> rowTemplate;
    Engine::Ref<LeaderboardClanEntryView> clanRowTemplate;
    Engine::Ref<LeaderboardLeagueZoneSeparator> separatorTemplate;
    // Row of the player or their clan, shown outside the list if the list doesn't contain it.
    Engine::Ref<LeaderboardEntryView> playerEntryView;
    Engine::Ref<LeaderboardClanEntryView> clanEntryView;
    /// Raised with the id of the player or clan.
    Engine::Event<const std::string&> OnPlayerRowClicked, OnClanRowClicked;

    void Describe(Engine::Fields& fields) override;
    void SetBoard(const PlayerLeaderboard& board, LeagueZones zones);
    void SetBoard(const ClanLeaderboard& board, bool hasClan, const ClanBadgeCollection& badges);
    /// Shows a message in place of a leaderboard.
    void SetMessage(const std::string& text);

private:
    /// ownRow is the player's or their clan's row, or null if the list contains it. The list then scrolls to ownIndex.
    void ShowList(std::unique_ptr<Engine::IRecyclingListSource> source, const LeaderboardRow* ownRow, int ownIndex);
};

/// Leaderboards of the best players worldwide, in the player's country and in their league, and of the best clans. The
/// hangar fetches them; this screen shows them as they arrive.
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
    /// True if the player has another flag on the board than now. The board may be older than their new flag, or the
    /// server may not know their country.
    bool IsOfOldCountry(const PlayerLeaderboard& board) const;

    LeaderboardType currentLeaderboard;
    /// True while the open tab waits for a leaderboard to arrive.
    bool waitingForData = false;
    /// True while a clan is being fetched. Further clicks on clans are ignored.
    bool clanRowClickDisabled = false;
    // Values that the screen shows now, to notice when they change
    std::string country, name;
    League league;
    Engine::DateTime weekEnds;
    /// True if the result of the player's last league week was available at the last update.
    bool knewResult = false;
};

}  // namespace Stratolance
