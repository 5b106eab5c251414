/*
 * Shows a player's profile as three tabs, with a separate page for the details of one match. The
 * controller builds the local player's profile from the caches and requests the profile of another
 * player, keeps it in metagameProfile and passes it to the view with the match history.
 * ShowProfile is where both ways meet, and it needs metagameProfile to be filled first. In the
 * view, one of six parts is visible at a time, and whether match details are open is read from
 * that visibility rather than from a flag.
 */
#include "screens/profile/PlayerProfileViewController.h"

#include "core/audio/FeedbackManager.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/leaderboards/MetagameLeaderboardsCache.h"
#include "metagame/player/MetagamePlayerRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "protocol/account_match/end_match.pb.h"
#include "protocol/account_match/match_history.pb.h"
#include "screens/clans/ClanViewController.h"
#include "screens/profile/ChangeNameViewController.h"
#include "screens/ranks/LeagueProgressionViewController.h"
#include "screens/ranks/RanksViewController.h"
#include "screens/reports/ReportViewController.h"
#include "screens/workshop/WorkshopViewController.h"

namespace Stratolance {

// A constant at namespace scope has internal linkage, so other files of the namespace can use the
// same name for their own registration. It takes effect during static initialization, without a
// call.
const Engine::RegisterComponents<PlayerProfileView> registered;

/// Replaces the names of the other players in a match, because only those who took part may see them.
static void HideOtherPlayers(protos::EndMatchArgs& result, const std::string& playerId) {
    // Counts only the others and runs on across the teams, so no two share a number. If the player
    // is third in the first team, the two before them become 1 and 2, and the next one becomes 3.
    int number = 0;
    for (auto& team : *result.mutable_teams()) {
        for (auto& player : *team.mutable_players()) {
            if (player.player_id() == playerId) continue;
            player.mutable_display_info()->set_name(
                Dravo::LocalizationManager::GetLocalizedString("profileOtherPlayer", ++number));
            player.mutable_display_info()->clear_clan_badge();
        }
    }
}

void PlayerProfileView::Describe(Engine::Fields& fields) {
    TopBarView::Describe(fields);
    fields("tabsGroup", tabsGroup)("mainTab", mainTab)("collectionTab", collectionTab)("historyTab", historyTab);
    fields("mainTabGroup", mainTabGroup)("collectionTabGroup", collectionTabGroup);
    fields("historyTabGroup", historyTabGroup)("matchDetailsView", matchDetailsView);
    fields("loadingScreen", loadingScreen)("errorScreen", errorScreen);
}

void PlayerProfileView::Show(Engine::Entity* part, bool withTabs) {
    // The tabs are switched apart from the six parts below, because they accompany three of those
    // parts and are hidden for the loading, error and match details parts.
    tabsGroup->SetActive(withTabs);
    // The parts are compared by address, so part must be one of these six. With another entity, or
    // null, all six would be hidden.
    for (Engine::Entity* one : {loadingScreen.Get(), errorScreen.Get(), &mainTabGroup->Owner(),
                                &collectionTabGroup->Owner(), &historyTabGroup->Owner(), &matchDetailsView->Owner()}) {
        one->SetActive(one == part);
    }
}

void PlayerProfileView::SetupProfileData(const ScreenServices& services, const MetagameProfile& profile, bool isMe,
                                         const protos::MatchHistory& history) {
    // The exchange returns the old value, so the main tab is selected only for the first profile,
    // which also takes the loading screen away. Later calls refresh the contents of all three tabs
    // and leave the visible part alone, even if that is the match details.
    if (!std::exchange(hasProfile, true)) HandleTabSelected(PlayerProfileTab::Main);
    mainTabGroup->Setup(services, profile, isMe);
    collectionTabGroup->Setup(services, profile);
    historyTabGroup->Setup(services, history);
}

void PlayerProfileView::HandleTabSelected(PlayerProfileTab tab) {
    // The value of the enum is the index here, so this order must match PlayerProfileTab. History
    // is 2 and picks historyTabGroup.
    Engine::Component* const groups[] = {mainTabGroup.Get(), collectionTabGroup.Get(), historyTabGroup.Get()};
    Show(&groups[size_t(tab)]->Owner(), true);
    mainTab->SetIsSelected(tab == PlayerProfileTab::Main);
    collectionTab->SetIsSelected(tab == PlayerProfileTab::Collection);
    historyTab->SetIsSelected(tab == PlayerProfileTab::History);
}

void PlayerProfileView::SetupAndShowMatchDetailsView(const ScreenServices& services, const Match::MatchResult& result,
                                                     const std::string& playerId) {
    // Leaves out withTabs, so the tabs disappear while the details are open. HideMatchDetailsView
    // brings them back by selecting the history tab.
    Show(&matchDetailsView->Owner());
    matchDetailsView->SetupViews(services, result, playerId);
}

void PlayerProfileViewController::Present() {
    TopBarViewControllerImplementation::Present();
    ListenToButtons();
    // The local player's profile is drawn at once from the caches and redrawn when the player,
    // clan or aircraft cache reports a change.
    if (IsMe()) {
        ShowOwnProfile();
        subscriptions += caches.player->AddCacheObserverCallback([this](const auto&) { ShowOwnProfile(); }, true);
        subscriptions += caches.clan->AddCacheObserverCallback([this](const auto&) { ShowOwnProfile(); }, true);
        subscriptions += caches.aircrafts->AddCacheObserverCallback([this](const auto&) { ShowOwnProfile(); }, true);
    } else {
        // The loading part stays until FetchProfile ends in a profile or in the error part.
        view->SetupLoading();
        FetchProfile();
    }
    // Needed for both kinds of profile, because the world rank comes from the leaderboard and not
    // from the profile.
    subscriptions += caches.leaderboards->AddCacheObserverCallback([this](const auto&) { ShowWorldRank(); });
}

void PlayerProfileViewController::ListenToButtons() {
    const std::pair<Tab*, PlayerProfileTab> tabs[] = {{view->mainTab.Get(), PlayerProfileTab::Main},
                                                      {view->collectionTab.Get(), PlayerProfileTab::Collection},
                                                      {view->historyTab.Get(), PlayerProfileTab::History}};
    for (auto& [tab, id] : tabs) {
        // Copies id into the handler, because the array it comes from is gone by the time of a
        // click.
        subscriptions += tab->OnClick.Subscribe([this, id = id](Tab&) { view->HandleTabSelected(id); });
    }
    subscriptions += view->historyTabGroup->OnEntryClicked.Subscribe(
        [this](const std::string& matchId) { HandleMatchHistoryEntryClick(matchId); });

    const PlayerProfileMainTab& main = *view->mainTabGroup;
    subscriptions += main.editNameButton->OnClick.Subscribe([this] { EditName(); });
    subscriptions += main.playerRankButton->OnClick.Subscribe(
        [this] { PresentViewController(factory.CreateRanksViewController()); });
    subscriptions += main.playerLeagueButton->OnClick.Subscribe(
        [this] { PresentViewController(factory.CreateLeagueProgressionViewController()); });
    subscriptions += main.selectedAircraftPaintJobButton->OnClick.Subscribe([this] { OpenCustomization(false); });
    for (Engine::Button* button : {main.selectedAircraftDecal1Button.Get(), main.selectedAircraftDecal2Button.Get()}) {
        subscriptions += button->OnClick.Subscribe([this] { OpenCustomization(true); });
    }
    subscriptions += main.joinClanButton->OnClick.Subscribe([this] { OpenClan(*this, *this); });
    subscriptions += main.clanProfileButton->OnClick.Subscribe([this, button = main.clanProfileButton] {
        // The buttons are connected before another player's profile has arrived, so the handler
        // must cope with an empty metagameProfile. A player without a clan has no id to open.
        if (!metagameProfile || !metagameProfile->HasClan()) return;
        // Disabled before the call and enabled again by the callback given to OpenClan, so that
        // further clicks in between don't open the clan again.
        button->SetInteractable(false);
        OpenClan(*this, *this, metagameProfile->clan->id, [button] { button->SetInteractable(true); });
    });
    subscriptions += main.reportButton->OnClick.Subscribe([this] {
        // The report needs the player's name, which is known only once the profile is there.
        if (!metagameProfile) return;
        PresentViewController(factory.CreateReportViewController(
            ReportInfo::CreatePlayerReportInfo(playerId, metagameProfile->playerName)));
    });
}

void PlayerProfileViewController::FetchProfile() {
    const OnSuccess<MetagameProfile> success = WhileAlive([this](const MetagameProfile& profile) {
        // Stored before the history is requested, because ShowProfile reads it in each of the
        // three outcomes below: the cached history is still valid, the request succeeds or the
        // request fails. A missing history therefore doesn't keep the profile from being shown.
        // Only a failed request for the profile itself leads to the error part.
        metagameProfile = profile;
        if (!caches.player->IsMatchHistoryInvalid(playerId)) return ShowProfile();
        requestors->player->GetMatchHistory(playerId, WhileAlive([this] { ShowProfile(); }),
                                            WhileAlive([this](const auto&) { ShowProfile(); }));
    });
    requestors->player->GetProfile(playerId, success, WhileAlive([this](const auto&) { view->SetupError(); }));
}

void PlayerProfileViewController::FetchOwnHistory() {
    // Several cache observers call ShowOwnProfile, which comes here whenever the history is
    // missing. The flag keeps those calls from sending a second request while the first is under
    // way.
    if (std::exchange(isFetchingHistory, true)) return;
    requestors->player->GetMatchHistory(playerId, WhileAlive([this] { isFetchingHistory = false; }));
}

void PlayerProfileViewController::ShowOwnProfile() {
    // The cached history is removed after each match.
    if (!caches.player->GetMatchHistoryByPlayerId(playerId)) FetchOwnHistory();
    // Builds the profile anew from the caches each time, so nothing of the former one remains. It
    // is shown even if the history is still being fetched.
    metagameProfile.emplace(caches);
    ShowProfile();
}

void PlayerProfileViewController::ShowProfile() {
    // Sorted on each call, because the callers may just have replaced the profile. metagameProfile
    // must hold a value here.
    metagameProfile->SortAirplanesByWinsLosses();
    const protos::MatchHistory* history = caches.player->GetMatchHistoryByPlayerId(playerId);
    // Without a cached history the tab gets an empty one, so the view never has to handle null.
    view->SetupProfileData(*this, *metagameProfile, IsMe(), history ? *history : protos::MatchHistory());
}

void PlayerProfileViewController::ShowWorldRank() {
    const PlayerLeaderboard* board = caches.leaderboards->GetLeaderboard(LeaderboardType::Global);
    // Without a loaded leaderboard, or if the player isn't among its leaders, the rank on the main
    // tab stays as it is.
    if (!board) return;
    for (auto& leader : board->leaders) {
        if (leader.id == playerId) return view->mainTabGroup->SetupLeaderboardRank(leader.position);
    }
}

void PlayerProfileViewController::HandleMatchHistoryEntryClick(const std::string& matchId) {
    FeedbackManager::PlayGeneralToggleSwitch();
    // Takes the result by value, so that names can be replaced in a copy. An answer is also
    // accepted while the details are already open: after two quick clicks the first answer opens
    // the page and the second one replaces its content.
    const OnSuccess<protos::EndMatchArgs> success = WhileAlive([this](protos::EndMatchArgs result) {
        // The player may have opened another tab meanwhile.
        if (!view->historyTabGroup->Owner().ActiveSelf() && !view->MatchDetailsOpen()) return;
        if (!IsMe()) HideOtherPlayers(result, playerId);
        view->SetupAndShowMatchDetailsView(*this, Match::MatchResult(result), playerId);
    });
    requestors->player->GetMatchDetails(
        matchId, success, WhileAlive([this](const MetagameError& error) {
            // A bad request is taken to mean that the match no longer exists. It gets its own
            // message and a new history, while other errors leave the list alone.
            const bool isGone = error.code == MetagameClientErrors::BadRequest;
            wireframe.DisplayToast(
                Dravo::LocalizationManager::GetLocalizedString(isGone ? "profileMatchGone" : "unexpectedErrorMessage"),
                6);
            // The server has removed the match, so its list of matches has changed.
            if (isGone) requestors->player->GetMatchHistory(playerId, WhileAlive([this] { ShowProfile(); }));
        }));
}

void PlayerProfileViewController::EditName() {
    PresentViewController(factory.CreateChangeNameViewController());
}

void PlayerProfileViewController::OpenCustomization(bool decals) {
    auto workshop = factory.CreateWorkshopViewController();
    // The reference is taken before the pointer is moved away, because the page is chosen after
    // the workshop has been presented.
    WorkshopViewController& shown = *workshop;
    wireframe.PresentViewController(std::move(workshop));
    if (decals) {
        shown.ShowDecals();
    } else {
        shown.ShowPaintJobs();
    }
}

void PlayerProfileViewController::HandleBackClick() {
    // From the match details, back leads to the history tab. Only when they are closed does the
    // click reach the base class.
    if (view->MatchDetailsOpen()) return view->HideMatchDetailsView();
    TopBarViewControllerImplementation::HandleBackClick();
}

void PlayerProfileViewController::HandleTopBar(const std::string& button) {
    // This button opens the player's own profile, which is already open.
    if (button != "changeName" || !IsMe()) TopBarViewControllerImplementation::HandleTopBar(button);
}

}  // namespace Stratolance
