#include "screens/leaderboard/LeaderboardViewController.h"

#include "core/audio/FeedbackManager.h"
#include "data/RemoteConfigCollection.h"
#include "data/economy/NewEconomyConfiguration.h"
#include "data/progress/LeaguesData.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/leaderboards/MetagameLeaderboardsCache.h"
#include "metagame/player/MetagameTogglesCache.h"

namespace Stratolance {
namespace {

const Engine::RegisterComponents<LeaderboardView> leaderboardViewRegistered;

/// The rows of a board, with a league's separators between them. It keeps a copy: the cache replaces its boards at any
/// time.
template <class Entry>
class LeaderboardRows final : public Engine::IRecyclingListSource {
public:
    LeaderboardRows(LeaderboardView& view, std::vector<Entry> leaders, std::string ownId, LeagueZones zones = {})
        : view(view), leaders(std::move(leaders)), ownId(std::move(ownId)), zones(zones) {}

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
        const int above = (zones.promoted > 0 && index > zones.promoted) + (zones.demoted > 0 && index > Demotion());
        const Entry& entry = leaders[size_t(index - above)];
        auto& row = list.TakeCell(*view.rowTemplate);
        row.Setup(entry, entry.id == ownId);
        return &row;
    }
    int IndexOfRow(int row) const {
        return row + (zones.promoted > 0 && row >= zones.promoted) +
               (zones.demoted > 0 && row >= Rows() - zones.demoted);
    }

private:
    int Rows() const { return int(leaders.size()); }
    int Demotion() const { return Rows() - zones.demoted + (zones.promoted > 0); }
    bool IsPromotion(int index) const { return zones.promoted > 0 && index == zones.promoted; }
    bool IsSeparator(int index) const { return IsPromotion(index) || (zones.demoted > 0 && index == Demotion()); }

    LeaderboardView& view;
    std::vector<Entry> leaders;
    std::string ownId;
    LeagueZones zones;
};

}  // namespace

void LeaderboardView::Describe(Engine::Fields& fields) {
    TopBarView::Describe(fields);
    fields("globalTab", globalTab)("regionalTab", regionalTab)("leagueTab", leagueTab)("clanTab", clanTab);
    fields("scoreHeadingText", scoreHeadingText)("messageText", messageText)("list", list);
    fields("rowTemplate", rowTemplate)("separatorTemplate", separatorTemplate)("playerEntryView", playerEntryView);
}

void LeaderboardView::SetBoard(const PlayerLeaderboard& board, LeagueZones zones) {
    auto rows = std::make_unique<LeaderboardRows<PlayerEntry>>(*this, board.leaders, board.player.id, zones);
    const int own = rows->IndexOfRow(std::max(0, int(board.player.position) - 1));
    playerEntryView->Setup(board.player, true);
    ShowList(std::move(rows), int64_t(board.leaders.size()) < board.player.position, own);
}

void LeaderboardView::SetBoard(const ClanLeaderboard& board, bool hasClan) {
    playerEntryView->Setup(board.clan, true);
    const int64_t position = board.clan.position;
    ShowList(std::make_unique<LeaderboardRows<ClanEntry>>(*this, board.leaders, board.clan.id),
             (position == 0 && hasClan) || int64_t(board.leaders.size()) < position, std::max(0, int(position) - 1));
}

void LeaderboardView::ShowList(std::unique_ptr<Engine::IRecyclingListSource> source, bool ownRowPinned, int ownIndex) {
    const bool empty = source->GetNumberOfCells(*list) == 0;
    messageText->Owner().SetActive(false);
    list->Owner().SetActive(true);
    playerEntryView->Owner().SetActive(ownRowPinned);
    list->SetSource(std::move(source));
    list->Reload();
    if (!ownRowPinned && !empty) list->JumpTo(ownIndex, 0.5f);
}

void LeaderboardView::SetMessage(const std::string& text) {
    list->Owner().SetActive(false);
    playerEntryView->Owner().SetActive(false);
    messageText->Owner().SetActive(true);
    messageText->SetText(text);
}

void LeaderboardViewController::Present() {
    TopBarViewControllerImplementation::Present();
    const std::pair<Tab*, LeaderboardType> tabs[] = {{view->globalTab.Get(), LeaderboardType::Global},
                                                     {view->regionalTab.Get(), LeaderboardType::Regional},
                                                     {view->leagueTab.Get(), LeaderboardType::League},
                                                     {view->clanTab.Get(), LeaderboardType::Clans}};
    for (auto& [tab, type] : tabs) {
        subscriptions += tab->OnClick.Subscribe([this, type = type](Tab&) {
            FeedbackManager::PlayGeneralToggleSwitch();
            OpenTab(type);
        });
    }
    OpenTab(currentLeaderboard);
    subscriptions += caches.leaderboards->AddCacheObserverCallback(
        [this](const auto&) {
            if (waitingForData) OpenTab(currentLeaderboard);
        },
        true);
}

bool LeaderboardViewController::IsEnabled(LeaderboardType type) const {
    const LeaderboardToggles& toggles = caches.featureToggles->Toggles().leaderboards;
    if (type == LeaderboardType::Regional) return toggles.regionalEnabled;
    if (type == LeaderboardType::League) return toggles.leagueEnabled;
    if (type == LeaderboardType::Clans) return toggles.clansEnabled;
    return toggles.globalEnabled;
}

void LeaderboardViewController::OpenTab(LeaderboardType type) {
    using Dravo::LocalizationManager;
    if (type == LeaderboardType::Global || type == LeaderboardType::Power) {
        const auto economy = configs.NewEconomyConfiguration();
        type = economy && economy->IsPowerLeaderboardEnable() ? LeaderboardType::Power : LeaderboardType::Global;
    }
    currentLeaderboard = type;
    view->globalTab->SetIsSelected(type == LeaderboardType::Global || type == LeaderboardType::Power);
    view->regionalTab->SetIsSelected(type == LeaderboardType::Regional);
    view->leagueTab->SetIsSelected(type == LeaderboardType::League);
    view->clanTab->SetIsSelected(type == LeaderboardType::Clans);
    view->scoreHeadingText->SetText(LocalizationManager::GetLocalizedStringWithPreprocessing(
        type == LeaderboardType::Power ? "power_label" : "points", Dravo::LocalizationPreprocess::AllUpperCase));

    const PlayerLeaderboard* board = caches.leaderboards->GetLeaderboard(type);
    const ClanLeaderboard* clans = caches.leaderboards->GetClanLeaderboard();
    waitingForData = type == LeaderboardType::Clans ? !clans : !board;
    if (!IsEnabled(type)) return view->SetMessage(LocalizationManager::GetLocalizedString("leaderboardUnavailable"));
    if (waitingForData) return view->SetMessage(LocalizationManager::GetLocalizedString("leaderboardLoading"));
    if (type == LeaderboardType::Clans && clans->leaders.empty()) {
        return view->SetMessage(LocalizationManager::GetLocalizedString("leaderboardNoClans"));
    }
    if (type == LeaderboardType::Clans) return view->SetBoard(*clans, caches.clan->HasClan());
    view->SetBoard(*board, type == LeaderboardType::League
                               ? LeagueZones(*board, caches.player->League(), configs.Leagues().MaxBracketSize())
                               : LeagueZones());
}

}  // namespace Stratolance
