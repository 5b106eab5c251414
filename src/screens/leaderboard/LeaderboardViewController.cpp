/*
 * Fills the leaderboard screen: a tab picks a board, OpenTab() reads it from the cache, and the
 * view shows it as a list of recycled rows or puts a message in its place. SetBoard() copies the
 * entries into a LeaderboardRows source and hands it to ShowList(), along with the player's or
 * clan's own row if that must stand outside the list. Later changes come through cache observers:
 * HandlePlayerChange() compares the player with the saved country, name, league and week, and
 * waitingForData tells the leaderboards observer whether to open the tab again.
 */
#include "screens/leaderboard/LeaderboardViewController.h"

#include "core/audio/FeedbackManager.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/progress/LeaguesData.h"
#include "data/progress/ScoreData.h"
#include "libs/localization/CapitalText.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/leaderboards/MetagameLeaderboardRequestor.h"
#include "metagame/leaderboards/MetagameLeaderboardsCache.h"
#include "metagame/player/MetagameTogglesCache.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/clans/ClanViewController.h"
#include "screens/profile/PlayerProfileViewController.h"

namespace Stratolance {
namespace {

const Engine::RegisterComponents<LeaderboardView> registered;

/// Supplies the list with the rows of a board and, in leagues, the separators between zones. Copies the entries,
/// because the cache can replace its boards at any time.
template <class Entry>
class LeaderboardRows final : public Engine::IRecyclingListSource {
public:
    using ShowEntry = std::function<LeaderboardRow&(const Entry& entry, bool isOwn)>;

    LeaderboardRows(LeaderboardView& view, std::vector<Entry> leaders, std::string ownId, ShowEntry showEntry,
                    LeagueZones zones = {})
        : view(view),
          leaders(std::move(leaders)),
          ownId(std::move(ownId)),
          showEntry(std::move(showEntry)),
          zones(zones) {}

    // One cell for each entry, plus one for each zone that has players: 10 entries with 3 promoted
    // and 2 demoted make 12 cells. Without zones, cells and entries have the same indexes.
    int GetNumberOfCells(Engine::RecyclingList&) override {
        return Rows() + (zones.promoted > 0) + (zones.demoted > 0);
    }
    float GetCellViewSize(Engine::RecyclingList&, int index) override {
        return IsSeparator(index) ? LeaderboardLeagueZoneSeparator::Height : LeaderboardEntryView::Height;
    }
    Engine::RecyclingListCell* GetCellView(Engine::RecyclingList& list, int index, int) override {
        if (IsSeparator(index)) {
            auto& separator = list.TakeCell(*view.separatorTemplate);
            separator.Setup(IsPromotion(index));
            return &separator;
        }
        // Subtracts the separators above the cell to find its entry. With 10 entries, 3 promoted
        // and 2 demoted, the separators are cells 3 and 9. So cell 4 has one above it and shows
        // leaders[3], while cell 10 has two and shows leaders[8].
        const int above = (zones.promoted > 0 && index > zones.promoted) + (zones.demoted > 0 && index > Demotion());
        const Entry& entry = leaders[size_t(index - above)];
        return &showEntry(entry, entry.id == ownId);
    }
    // Reverses the lookup in GetCellView(): turns the index of an entry into that of its cell.
    // With 10 entries, 3 promoted and 2 demoted, row 2 stays cell 2, row 3 becomes cell 4 and row
    // 8 becomes cell 10. Must change together with the separator positions below, or the list
    // would scroll to the wrong row.
    int IndexOfRow(int row) const {
        return row + (zones.promoted > 0 && row >= zones.promoted) +
               (zones.demoted > 0 && row >= Rows() - zones.demoted);
    }

private:
    int Rows() const { return int(leaders.size()); }
    // Cell of the separator above the demoted players. The promotion separator, if there is one,
    // pushes it down by one: 10 - 2 + 1 = 9.
    int Demotion() const { return Rows() - zones.demoted + (zones.promoted > 0); }
    bool IsPromotion(int index) const { return zones.promoted > 0 && index == zones.promoted; }
    bool IsSeparator(int index) const { return IsPromotion(index) || (zones.demoted > 0 && index == Demotion()); }

    LeaderboardView& view;
    std::vector<Entry> leaders;
    std::string ownId;
    ShowEntry showEntry;
    LeagueZones zones;
};

}  // namespace

void LeaderboardView::Describe(Engine::Fields& fields) {
    TopBarView::Describe(fields);
    fields("globalTab", globalTab)("regionalTab", regionalTab)("leagueTab", leagueTab)("clanTab", clanTab);
    fields("stratoCupTab", stratoCupTab)("clanBadgeView", clanBadgeView)("leagueDetailsPanel", leagueDetailsPanel);
    fields("scoreHeadingText", scoreHeadingText)("messageText", messageText)("list", list);
    fields("rowTemplate", rowTemplate)("clanRowTemplate", clanRowTemplate)("separatorTemplate", separatorTemplate);
    fields("playerEntryView", playerEntryView)("clanEntryView", clanEntryView);
}

void LeaderboardView::SetBoard(const PlayerLeaderboard& board, LeagueZones zones) {
    // The source keeps this lambda and calls it whenever the list asks for a row, long after this
    // method has returned. So it must not capture board.
    const auto showEntry = [this](const PlayerEntry& entry, bool isOwn) -> LeaderboardRow& {
        auto& row = list->TakeCell(*rowTemplate);
        row.Setup(entry, isOwn);
        row.SetClickListener(&OnPlayerRowClicked);
        return row;
    };
    auto rows = std::make_unique<LeaderboardRows<PlayerEntry>>(*this, board.leaders, board.player.id, showEntry, zones);
    // Position 0 is treated like the first row. The index has to be taken before rows is moved
    // into ShowList().
    const int own = rows->IndexOfRow(std::max(0, int(board.player.position) - 1));
    playerEntryView->Setup(board.player, true);
    playerEntryView->SetClickListener(&OnPlayerRowClicked);
    // Positions start at 1: with 100 leaders, position 100 is in the list and position 101 needs
    // the row outside it.
    const bool pinned = int64_t(board.leaders.size()) < board.player.position;
    ShowList(std::move(rows), pinned ? playerEntryView.Get() : nullptr, own);
}

void LeaderboardView::SetBoard(const ClanLeaderboard& board, bool hasClan, const ClanBadgeCollection& badges) {
    // Captures badges by reference for use whenever a row is shown, so the collection must outlive
    // the source.
    const auto showEntry = [this, &badges](const ClanEntry& entry, bool isOwn) -> LeaderboardRow& {
        auto& row = list->TakeCell(*clanRowTemplate);
        row.Setup(entry, isOwn, badges);
        row.SetClickListener(&OnClanRowClicked);
        return row;
    };
    clanEntryView->Setup(board.clan, true, badges);
    clanEntryView->SetClickListener(&OnClanRowClicked);
    const int64_t position = board.clan.position;
    // A clan at position 0 is treated as absent from the list and gets the row outside it. Without
    // a clan, position 0 shows no such row and the list starts at the top.
    const bool pinned = (position == 0 && hasClan) || int64_t(board.leaders.size()) < position;
    ShowList(std::make_unique<LeaderboardRows<ClanEntry>>(*this, board.leaders, board.clan.id, showEntry),
             pinned ? clanEntryView.Get() : nullptr, std::max(0, int(position) - 1));
}

void LeaderboardView::ShowList(std::unique_ptr<Engine::IRecyclingListSource> source, const LeaderboardRow* ownRow,
                               int ownIndex) {
    // Has to be asked before the source is moved into the list. An empty board has no cell to jump
    // to.
    const bool empty = source->GetNumberOfCells(*list) == 0;
    messageText->Owner().SetActive(false);
    list->Owner().SetActive(true);
    // A null ownRow matches neither view, so both are hidden.
    playerEntryView->Owner().SetActive(ownRow == playerEntryView.Get());
    clanEntryView->Owner().SetActive(ownRow == clanEntryView.Get());
    list->SetSource(std::move(source));
    list->Reload();
    if (!ownRow && !empty) list->JumpTo(ownIndex, 0.5f);
}

void LeaderboardView::SetMessage(const std::string& text) {
    // The element type is spelled out because the three pointers have different types, from which
    // none could be deduced.
    for (Engine::Component* part :
         std::initializer_list<Engine::Component*>{list.Get(), playerEntryView.Get(), clanEntryView.Get()}) {
        part->Owner().SetActive(false);
    }
    messageText->Owner().SetActive(true);
    messageText->SetText(text);
}

void LeaderboardViewController::Present() {
    TopBarViewControllerImplementation::Present();
    const std::pair<Tab*, LeaderboardType> tabs[] = {{view->globalTab.Get(), LeaderboardType::Global},
                                                     {view->regionalTab.Get(), LeaderboardType::Regional},
                                                     {view->leagueTab.Get(), LeaderboardType::League},
                                                     {view->clanTab.Get(), LeaderboardType::Clans},
                                                     {view->stratoCupTab.Get(), LeaderboardType::StratoCup}};
    for (auto& [tab, type] : tabs) {
        // Copies type into the lambda, because the binding refers to the local array, which is
        // gone when a click arrives.
        subscriptions += tab->OnClick.Subscribe([this, type = type](Tab&) {
            if (type != LeaderboardType::Clans) FeedbackManager::PlayGeneralToggleSwitch();
            OpenTab(type);
        });
    }
    // These two save the values that HandlePlayerChange() compares with, so they run before its
    // observer is added.
    SetupTabs();
    SetupLeague();
    subscriptions += view->leagueDetailsPanel->leagueInfoButton->OnClick.Subscribe(
        [this] { PresentViewController(factory.CreateLeagueProgressionViewController()); });
    subscriptions += view->leagueDetailsPanel->leagueResultsButton->OnClick.Subscribe(
        [this] { PresentViewController(factory.CreateLeagueProcessingResultsPopup()); });
    subscriptions += view->OnPlayerRowClicked.Subscribe([this](const std::string& playerId) {
        PresentViewController(factory.CreatePlayerProfileViewController(playerId));
    });
    subscriptions += view->OnClanRowClicked.Subscribe([this](const std::string& clanId) {
        // The exchange tests and sets the flag in one step: the first click finds false and goes
        // on, and later ones return until the callback clears it.
        if (std::exchange(clanRowClickDisabled, true)) return;
        OpenClan(*this, *this, clanId, [this] { clanRowClickDisabled = false; });
    });
    OpenTab(currentLeaderboard);
    subscriptions += caches.player->AddCacheObserverCallback([this](const auto&) { HandlePlayerChange(); }, true);
    subscriptions += caches.leaderboards->AddCacheObserverCallback(
        [this](const auto&) {
            // The update may be about another board than the one that this tab waits for.
            if (waitingForData && caches.leaderboards->IsCurrent(currentLeaderboard)) OpenTab(currentLeaderboard);
        },
        true);
}

// Runs again when the country or name changes. It can hide the cup's tab, which OpenTab() shows
// again if that tab is the open one, so OpenTab() has to follow.
void LeaderboardViewController::SetupTabs() {
    country = caches.player->CountryCode();
    name = caches.player->Name();
    const FlagData& flag = collections.flags.GetByCountryCode(country);
    view->regionalTab->SetIcon(Engine::Sprite(flag.Sprite()));
    view->regionalTab->SetCaption(flag.CountryName());
    view->stratoCupTab->Owner().SetActive(IsEnabled(LeaderboardType::StratoCup));
    if (caches.clan->HasClan()) {
        const MetagameClan& clan = caches.clan->PlayerClan();
        view->clanBadgeView->Setup(clan.id, clan.badge, collections.clanBadges);
    } else {
        view->clanBadgeView->SetUnknown();
    }
}

void LeaderboardViewController::SetupLeague() {
    // League and week are saved before the early return. Otherwise a tier without an entry in the
    // collection would look like a change at each update of the player.
    league = caches.player->League();
    weekEnds = configs.Leagues().GetLeagueEndDateTime();
    const LeagueData* looks = collections.leagues.GetById(league.tierId);
    if (!looks) return;
    const Engine::Sprite picture(looks->Sprite());
    view->leagueTab->SetIcon(picture);
    view->leagueDetailsPanel->Setup(league, picture,
                                    Engine::Sprite(collections.leagues.GetDivisionSprite(league.division)), weekEnds,
                                    configs.Scores().MinMatchFinishedSoftCurrencyReward(caches.player->Tier(), true));
}

void LeaderboardViewController::HandlePlayerChange() {
    if (country != caches.player->CountryCode() || name != caches.player->Name()) {
        SetupTabs();
        // OpenTab() overwrites waitingForData, so the flag can only be raised after it. The
        // leaderboards observer then opens the tab again once its board is current.
        OpenTab(currentLeaderboard);
        // The boards with the new country or name will arrive soon.
        waitingForData = true;
    }
    const bool isSameWeek = weekEnds == configs.Leagues().GetLeagueEndDateTime();
    const bool hasResult = caches.player->LeagueChanged();
    // The exchange runs on each call, so knewResult follows hasResult. Only the step from false to
    // true counts as new: updates with false, true, true give false, true, false.
    const bool isNewResult = !std::exchange(knewResult, hasResult) && hasResult;
    if (isSameWeek && !isNewResult && league == caches.player->League()) return;
    SetupLeague();
    if (currentLeaderboard != LeaderboardType::League) return;
    OpenTab(LeaderboardType::League);
    // The cached board is still that of the old league or of last week.
    waitingForData = true;
}

bool LeaderboardViewController::IsEnabled(LeaderboardType type) const {
    const LeaderboardToggles& toggles = caches.featureToggles->Toggles().leaderboards;
    if (type == LeaderboardType::Regional) return toggles.regionalEnabled;
    if (type == LeaderboardType::League) return toggles.leagueEnabled;
    if (type == LeaderboardType::Clans) return toggles.clansEnabled;
    if (type == LeaderboardType::StratoCup) return requestors->leaderboard->IsEnabled(type);
    return toggles.globalEnabled;
}

// Compares addresses, so the board's flag must point into the same collection. With no country, or
// no player on the board, there is nothing to compare and the answer is false.
bool LeaderboardViewController::IsOfOldCountry(const PlayerLeaderboard& board) const {
    return !country.empty() && !board.player.id.empty() &&
           board.player.flag != &collections.flags.GetByCountryCode(country);
}

void LeaderboardViewController::OpenTab(LeaderboardType type) {
    using Dravo::LocalizationManager;
    // Global and Power share one tab, and the cache decides which of them it shows. The resolved
    // type is saved, so that later updates ask about the same board.
    if (type == LeaderboardType::Global || type == LeaderboardType::Power) type = caches.leaderboards->WorldType();
    currentLeaderboard = type;
    // The cup's page also leads here before the cup has started.
    if (type == LeaderboardType::StratoCup) view->stratoCupTab->Owner().SetActive(true);
    if (type == LeaderboardType::League) SetupLeague();
    view->globalTab->SetIsSelected(type == LeaderboardType::Global || type == LeaderboardType::Power);
    view->regionalTab->SetIsSelected(type == LeaderboardType::Regional);
    view->leagueTab->SetIsSelected(type == LeaderboardType::League);
    view->clanTab->SetIsSelected(type == LeaderboardType::Clans);
    view->stratoCupTab->SetIsSelected(type == LeaderboardType::StratoCup);
    view->leagueDetailsPanel->Owner().SetActive(type == LeaderboardType::League);
    view->scoreHeadingText->SetText(CapitalText(type == LeaderboardType::Power ? "power_label" : "points"));

    const PlayerLeaderboard* board = caches.leaderboards->GetLeaderboard(type);
    const ClanLeaderboard* clans = caches.leaderboards->GetClanLeaderboard();
    // Checks the pointer that belongs to the open tab. The code below dereferences that pointer
    // without another test, so the return for waitingForData must stay ahead of the SetBoard()
    // calls.
    waitingForData = type == LeaderboardType::Clans ? !clans : !board;
    // The server may not know the player's country. So its latest answer is shown in any case.
    const bool isCurrent = caches.leaderboards->IsCurrent(type);
    if (type == LeaderboardType::Regional && board && !isCurrent && IsOfOldCountry(*board)) waitingForData = true;
    if (!IsEnabled(type)) return view->SetMessage(LocalizationManager::GetLocalizedString("leaderboardUnavailable"));
    if (waitingForData) return view->SetMessage(LocalizationManager::GetLocalizedString("leaderboardLoading"));
    // A player with a clan goes on even if the list is empty, because their clan's own row can
    // still be shown.
    if (type == LeaderboardType::Clans && clans->leaders.empty() && !caches.clan->HasClan()) {
        return view->SetMessage(LocalizationManager::GetLocalizedString("leaderboardNoClans"));
    }
    if (type == LeaderboardType::Clans) {
        return view->SetBoard(*clans, caches.clan->HasClan(), collections.clanBadges);
    }
    // Only the league's board gets zones. The others pass empty ones and so have no separators.
    if (type != LeaderboardType::League) return view->SetBoard(*board, {});
    const int idle = int(std::ranges::count(board->leaders, 0, &PlayerEntry::score));
    view->SetBoard(*board, LeagueZones(int(board->leaders.size()), idle, caches.player->League(),
                                       configs.Leagues().MaxBracketSize()));
}

}  // namespace Stratolance
