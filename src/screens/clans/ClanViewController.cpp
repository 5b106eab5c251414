/*
 * Presents a clan's page in one of two modes. With foreignClan set, the page shows a private copy
 * of that clan, which the join and cancel handlers edit themselves. Without it, Clan() reads the
 * player's clan from the cache, and an observer redraws the page through ShowClan whenever the
 * cache reports a clan. Button handlers send requests through requestors->clan; on the player's
 * own page the visible result comes back through that observer rather than from the handler. The
 * free OpenClan functions are the way in for other screens: they load a clan if needed and present
 * the matching page.
 */
#include "screens/clans/ClanViewController.h"

#include <algorithm>

#include "analytics/MMPAttributionManager.h"
#include "core/audio/AudioManager.h"
#include "core/audio/FeedbackManager.h"
#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/progress/RankData.h"
#include "data/social/ClanData.h"
#include "engine/base/Humanizer.h"
#include "engine/base/Text.h"
#include "libs/clock/AppDateTime.h"
#include "libs/localization/CapitalText.h"
#include "metagame/clans/MetagameClanRequestor.h"
#include "metagame/reports/ReportInfo.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "protocol/social/clan.pb.h"
#include "protocol/social/join_clan.pb.h"
#include "screens/clans/ClanWarsInfoPopupViewController.h"
#include "screens/clans/ClanWarsViewController.h"
#include "screens/clans/CreateClanViewController.h"
#include "screens/clans/JoinClanViewController.h"
#include "screens/profile/PlayerProfileViewController.h"
#include "screens/reports/ReportViewController.h"
#include "ui/framework/popups/ButtonOptionPopupViewController.h"

namespace Stratolance {

using Dravo::LocalizationManager;

const Engine::RegisterComponents<ClanMemberItemView, ClanView> registered;

static constexpr uint32_t LeftSound = AudioEvents::ClanLeft, JoinedSound = AudioEvents::ApplicationSent,
                          AcceptedSound = AudioEvents::ApplicationAccepted,
                          RejectedSound = AudioEvents::ApplicationRejected;

// text is a localization key that is looked up here, so callers pass keys such as "clanGone" and
// not finished sentences.
static std::unique_ptr<ViewController> MakeNotice(const char* title, const char* text) {
    return ViewControllerFactory::CreateNoticePopup(
        {CapitalText(title), LocalizationManager::GetLocalizedString(text)});
}

void ClanMemberItemView::Describe(Engine::Fields& fields) {
    fields("profileButton", profileButton)("acceptButton", acceptButton)("rejectButton", rejectButton);
    fields("playerView", playerView)("roleText", roleText)("scoreText", scoreText)("highlight", highlight);
}

// Calls the base version first, so that the fields of TopBarView are described along with those of
// this view.
void ClanView::Describe(Engine::Fields& fields) {
    TopBarView::Describe(fields);
    fields("infoTab", infoTab)("searchTab", searchTab)("warsTab", warsTab);
    fields("clanInfo", clanInfo)("clanSearch", clanSearch)("clanWars", clanWars)("banner", banner);
    fields("statActiveSinceText", statActiveSinceText)("statLanguageText", statLanguageText);
    fields("statWarResultsText", statWarResultsText);
    fields("clanBadge", clanBadge)("clanNameText", clanNameText)("clanDescriptionText", clanDescriptionText);
    fields("statClanTypeText", statClanTypeText)("statHonorText", statHonorText)("statLeagueText", statLeagueText);
    fields("membersRowTitleText", membersRowTitleText)("clanEditButton", clanEditButton);
    fields("clanLeaveButton", clanLeaveButton)("clanVisitorJoinButton", clanVisitorJoinButton);
    fields("clanVisitorCancelJoinButton", clanVisitorCancelJoinButton);
    fields("clanVisitorJoinLockedText", clanVisitorJoinLockedText)("clanReportButton", clanReportButton);
    fields("pendingRowTitleText", pendingRowTitleText)("pendingGroupTransform", pendingGroupTransform);
    fields("clanMemberItemPrefab", clanMemberItemPrefab)("membersGroupTransform", membersGroupTransform);
}

// The order matters. The base call comes first because everything after it uses view. Both row
// pools must exist before ShowClan runs, since ShowMembers dereferences them without a check.
void ClanViewController::Present() {
    TopBarViewControllerImplementation::Present();
    members.emplace(MakeRows(*view->membersGroupTransform));
    applicants.emplace(MakeRows(*view->pendingGroupTransform));
    subscriptions += view->clanEditButton->OnClick.Subscribe(
        [this] { PresentViewController(factory.CreateCreateClanViewController()); });
    subscriptions += view->clanLeaveButton->OnClick.Subscribe([this] { HandleLeaveClan(); });
    subscriptions += view->clanVisitorJoinButton->OnClick.Subscribe([this] { HandleJoinClan(); });
    subscriptions += view->clanVisitorCancelJoinButton->OnClick.Subscribe([this] { HandleCancelJoinClan(); });
    SetupTabs();
    subscriptions += view->clanReportButton->OnClick.Subscribe([this] {
        FeedbackManager::PlayGeneralButton();
        PresentViewController(factory.CreateReportViewController(ReportInfo::CreateSquadronReportInfo(Clan())));
    });
    // A foreign clan has no observer, so this is the one full drawing of the page. Later changes,
    // such as an application by the player, are made in foreignClan and shown with ShowButtons.
    if (foreignClan) return ShowClan();
    // Runs again on later reports, so everything under ShowClan must be repeatable: it sets texts
    // and visibility afresh and reuses pooled rows instead of adding to what is there.
    subscriptions += caches.clan->AddCacheObserverCallback([this](const MetagameClanCache& cache) {
        if (cache.HasClan()) return ShowClan();
        // A player who is no longer in a clan has no clan page.
        // Called later, because the cache may report this while the screen is still being presented.
        Engine::CallLater(*view, 0, [this] { PresentHangar(*this); });
    });
}

void ClanViewController::HandleBackClick() {
    // From the page of their own clan the player always returns to the hangar.
    if (!foreignClan) return PresentHangar(*this);
    TopBarViewControllerImplementation::HandleBackClick();
}

// Prepares the tabs for both modes. Visitors see no tabs and no banner, but OpenTab still runs for
// them at the end, because it is what activates the clan's information and the report button.
void ClanViewController::SetupTabs() {
    const bool isOwn = !foreignClan;
    // The banner needs a reason to appear: either a date for the next event is known or a clan war
    // is running now.
    view->banner->Owner().SetActive(isOwn && (caches.clanWars->NextEventDate() || caches.clanWars->IsClanWarOngoing()));
    for (Tab* tab : {view->infoTab.Get(), view->searchTab.Get(), view->warsTab.Get()}) {
        tab->Owner().SetActive(isOwn);
        subscriptions += tab->OnClick.Subscribe([this](Tab& clicked) {
            // A press on the open tab does nothing, not even play the sound.
            if (clicked.IsSelected()) return;
            FeedbackManager::PlayGeneralButton();
            OpenTab(clicked);
        });
    }
    if (isOwn) {
        view->banner->Setup(*this);
        view->clanWars->Setup(*this, *this);
        subscriptions += view->banner->bannerInfoButton->OnClick.Subscribe([this] {
            FeedbackManager::PlayGeneralButton();
            PresentViewController(factory.CreateClanWarsInfoPopupViewController());
        });
    }
    OpenTab(*view->infoTab);
}

// Compares tabs by address, so tab must be one of the three tabs of this view. With any other
// object, all three contents would be hidden.
void ClanViewController::OpenTab(const Tab& tab) {
    const std::pair<Tab*, Engine::Entity*> tabs[] = {{view->infoTab.Get(), view->clanInfo.Get()},
                                                     {view->searchTab.Get(), &view->clanSearch->Owner()},
                                                     {view->warsTab.Get(), &view->clanWars->Owner()}};
    for (auto& [one, content] : tabs) {
        one->SetIsSelected(one == &tab);
        content->SetActive(one == &tab);
    }
    view->clanReportButton->Owner().SetActive(&tab == view->infoTab.Get());
    ChangeViewTitle(&tab == view->searchTab.Get() ? "clanSearch" : "clanInfo");
    // Sets up the search on the first visit to its tab and never again. The tab test comes first,
    // so opening another tab leaves hasSearched untouched. On the first visit exchange returns
    // false and Setup runs; on the second it returns true and the function returns. By then the
    // loop above has already activated the search content.
    if (&tab != view->searchTab.Get() || std::exchange(hasSearched, true)) return;
    view->clanSearch->Setup(*this, *this);
}

void ClanViewController::ShowStatistics() {
    const MetagameClan& clan = Clan();
    view->statActiveSinceText->SetText(
        Engine::HumanizeSince(clan.createdAt, AppDateTime::UtcNow(), FormatUtils::LocalCultureInfo()));
    view->statClanTypeText->SetText(
        LocalizationManager::GetLocalizedString(clan.autoJoin ? "clanTypeOpen" : "clanTypeByRequest"));
    const auto& languages = configs.Clans().Languages();
    // Matches the stored language value against the configured languages. A value that isn't
    // configured, including an empty one if none is configured, shows "-" instead of a name.
    const auto language = std::ranges::find(languages, clan.language, &LanguageConfig::value);
    view->statLanguageText->SetText(
        language == languages.end() ? "-" : LocalizationManager::GetLocalizedString(language->key));
    view->statHonorText->SetText(FormatUtils::HonorScoreWithIcon(clan.score));
    // The localization key is built from the league's value, so a league "gold" would look up
    // "goldLeague". A new league therefore needs a text under such a key.
    view->statLeagueText->SetText(LocalizationManager::GetLocalizedString(clan.league + "League"));

    constexpr size_t ShownWars = 5;
    std::string results;
    // Fills exactly five places, whatever the length of the history. With "wl" the icons are
    // check, close, minus, minus, minus: places beyond the end read as ' ' and get the neutral
    // icon, as does any letter other than 'w' and 'l'. Entries after the fifth aren't shown.
    for (size_t i = 0; i < ShownWars; ++i) {
        const char result = i < clan.warRetrospective.size() ? clan.warRetrospective[i] : ' ';
        results += result == 'w'   ? TextUtils::GetIconMeshWithColor("icon-check", Engine::Color::Rgb(0x37C871))
                   : result == 'l' ? TextUtils::GetIconMeshWithColor("icon-close", Engine::Color::Rgb(0xF0563F))
                                   : TextUtils::GetIconMeshWithColor("icon-minus", Engine::Color::Rgb(0x7F91B5));
        results += " ";
    }
    view->statWarResultsText->SetText(results);
}

// Draws everything that depends on the clan. ShowButtons can also be called alone, when only the
// player's relation to the clan has changed.
void ClanViewController::ShowClan() {
    const MetagameClan& clan = Clan();
    view->clanBadge->Setup(clan.id, clan.badge, collections.clanBadges);
    view->clanNameText->SetText(clan.NameAndTag());
    // Tags are removed, so markup that was typed into a description can't style the text on the
    // page.
    view->clanDescriptionText->SetText(Engine::WithoutTags(clan.description));
    view->clanDescriptionText->Owner().SetActive(!clan.description.empty());
    ShowStatistics();
    ShowMembers();
    ShowButtons();
}

// Builds a pool of rows under parent. The callback connects a row's buttons with the row itself
// and not with a player: the handlers read row.playerId when pressed, so they stay correct after
// the row has been reused for somebody else.
ClanViewController::Rows ClanViewController::MakeRows(Engine::RectTransform& parent) {
    return {view->clanMemberItemPrefab->Owner(), parent.Owner(), [this](ClanMemberItemView& row) {
                subscriptions += row.profileButton->OnClick.Subscribe([this, &row] { HandleProfile(row.playerId); });
                subscriptions += row.acceptButton->OnClick.Subscribe([this, &row] { HandleAccept(row); });
                subscriptions += row.rejectButton->OnClick.Subscribe([this, &row] {
                    AudioManager::SendAudioEvent(RejectedSound);
                    // Passes a copy of the id, because row.playerId is overwritten as soon as a
                    // refresh gives the row to another player.
                    requestors->clan->DenyClanMemberApplication(std::string(row.playerId));
                });
            }};
}

// Fills both lists. Applicants appear only if the local player's role may approve them. On a
// foreign page own is null, so decides is false, the title is hidden and the pool of applicants is
// set to zero rows.
void ClanViewController::ShowMembers() {
    const MetagameClan& clan = Clan();
    const MetagameClanMember* own = OwnMember();
    const bool decides = own && configs.Clans().CanRoleApproveNewMembers(own->roleIndex);
    const size_t applications = decides ? clan.membersApplications.size() : 0;
    view->pendingRowTitleText->Owner().SetActive(decides);
    view->pendingRowTitleText->SetText(LocalizationManager::GetLocalizedString("pendingCount", int(applications)));
    // The number of rows must be set before the loop, which indexes GetComponents() up to that
    // number.
    applicants->SetNumberOfActiveComponents(int(applications));
    for (size_t i = 0; i < applications; ++i) {
        ClanMemberItemView& row = *applicants->GetComponents()[i];
        ShowPlayer(row, clan.membersApplications[i]);
        row.roleText->SetText("");
        row.scoreText->Owner().SetActive(false);
        // HandleAccept disables both buttons of a row. Since rows are reused, they must be enabled
        // again here, or the next applicant in that row couldn't be accepted or rejected.
        row.acceptButton->SetInteractable(true);
        row.rejectButton->SetInteractable(true);
    }

    // Uses MemberCount() and not the number of rows, so the title can be right even while the list
    // of members is still incomplete.
    view->membersRowTitleText->SetText(
        LocalizationManager::GetLocalizedString("membersCount", MemberCount(), configs.Clans().MaxMembers()));
    members->SetNumberOfActiveComponents(int(clan.members.size()));
    for (size_t i = 0; i < clan.members.size(); ++i) {
        const MetagameClanMember& member = clan.members[i];
        ClanMemberItemView& row = *members->GetComponents()[i];
        ShowPlayer(row, member);
        // Role index 0 is shown without a label; higher indices show the localized name of the
        // role.
        row.roleText->SetText(member.roleIndex > 0 ? LocalizationManager::GetLocalizedString(
                                                         configs.Clans().GetRoleByIndex(member.roleIndex).key)
                                                   : "");
        row.scoreText->SetText(FormatUtils::FormatInteger(member.xp) + " " + TextUtils::GetIconMesh(TextUtils::IconXp));
        // Members share the prefab with applicants but have a pool of their own, so hiding these
        // buttons doesn't affect the rows of applicants.
        row.acceptButton->Owner().SetActive(false);
        row.rejectButton->Owner().SetActive(false);
    }
}

template <class Player>
void ClanViewController::ShowPlayer(ClanMemberItemView& row, const Player& player) {
    const Rank* rank = configs.Ranks().GetByXp(player.xp);
    // Ignores presses on the row for a moment if it now shows another player. Otherwise a double click would accept the
    // next applicant too.
    if (std::exchange(row.playerId, player.playerId) != player.playerId) {
        // Example: a row that showed "a" and now gets "b" stores "b", gets back "a", and settles.
        // A refresh that leaves "b" in place gets back "b" and doesn't interrupt presses. A row
        // used for the first time held an empty id, so it settles too.
        Engine::InterfaceInput::Current().LetSettle(row.Owner());
    }
    row.highlight->Owner().SetActive(player.playerId == caches.player->PlayerId());
    // An XP value without a matching rank gives a null rank, and the row then gets an empty
    // sprite.
    row.playerView->Setup(player.name, false, "",
                          Engine::Sprite(collections.flags.GetByCountryCode(player.flagId).Sprite()),
                          rank ? Engine::Sprite(rank->Sprite()) : Engine::Sprite());
}

const MetagameClanMember* ClanViewController::OwnMember() const {
    return foreignClan ? nullptr : Clan().GetMemberByPlayerId(caches.player->PlayerId());
}

// Chooses what a press on a row does. The options for managing members open only if the local
// player and the pressed player both belong to the shown clan. Applicants, and everybody on a
// foreign page, lead straight to the profile.
void ClanViewController::HandleProfile(const std::string& playerId) {
    const MetagameClanMember* member = OwnMember() ? Clan().GetMemberByPlayerId(playerId) : nullptr;
    if (member) return ShowMemberOptions(*member);
    PresentViewController(factory.CreatePlayerProfileViewController(playerId));
}

// Requires that OwnMember() isn't null, which HandleProfile has checked. The actions capture the
// id by value and not member, because member refers into the clan's data, which a refresh can
// replace while the popup is open.
void ClanViewController::ShowMemberOptions(const MetagameClanMember& member) {
    const ClanData& rules = configs.Clans();
    const int own = OwnMember()->roleIndex, other = member.roleIndex;
    const auto role = [&rules](int index) {
        return LocalizationManager::GetLocalizedString(rules.GetRoleByIndex(index).key);
    };
    ButtonOptionPopupData data{.popupTitle = Engine::WithoutTags(member.name)};
    std::vector<std::function<void()>> actions;
    // Adds a title and its action together, so that both lists keep the same order and the chosen
    // index fits both. If promotion isn't allowed but demotion and banning are, the titles are
    // profile, demote, ban, and index 1 runs the demotion.
    const auto offer = [&](std::string title, std::function<void()> action) {
        data.optionTitles.push_back(std::move(title));
        actions.push_back(std::move(action));
    };
    offer(LocalizationManager::GetLocalizedString("checkPlayerProfile"),
          [this, id = member.playerId] { PresentViewController(factory.CreatePlayerProfileViewController(id)); });
    const bool isOther = member.playerId != caches.player->PlayerId();
    // Promotion stops below the owner: if the next role is the owner's, the option is left out,
    // whatever the rules say about promoting. Nobody is offered changes to their own role.
    if (isOther && rules.HasNextRole(other) && !rules.IsNextRoleOwner(other) && rules.CanRolePromoteOther(own, other)) {
        offer(LocalizationManager::GetLocalizedString("promoteClanPlayer", role(other + 1)),
              [this, id = member.playerId] { requestors->clan->PromoteMember(id); });
    }
    if (isOther && rules.HasPreviousRole(other) && rules.CanRoleDemoteOther(own, other)) {
        offer(LocalizationManager::GetLocalizedString("demoteClanPlayer", role(other - 1)),
              [this, id = member.playerId] { requestors->clan->DemoteMember(id); });
    }
    if (isOther && rules.CanRoleBanOther(own, other)) {
        offer(LocalizationManager::GetLocalizedString("banFromClan"), [this, id = member.playerId] { AskToKick(id); });
        // The red option is identified by its title and not by its index, so this must copy the
        // title that was just added.
        data.redOptions = {data.optionTitles.back()};
    }
    // Runs the action only once the popup is gone, because opening a profile or asking for
    // confirmation presents another view on this screen. WhileAlive wraps the callback because it
    // uses this page.
    data.onChooseOption = WhileAlive([this, actions = std::move(actions)](const ChooseOptionInfo& chosen) {
        view->StartRoutine(WaitUntilNoViewIsPresented(actions[size_t(chosen.optionIndex)]));
    });
    auto popup = std::make_unique<ButtonOptionPopupViewController>();
    popup->SetupView(std::move(data));
    PresentViewController(std::move(popup));
}

void ClanViewController::AskToKick(const std::string& playerId) {
    const MetagameClanMember* member = Clan().GetMemberByPlayerId(playerId);
    // The member may have left the clan while the menu was open.
    if (!member) return;
    PresentViewController(factory.CreateConfirmKickMemberPopup(
        member->name, WhileAlive([this, playerId] { requestors->clan->KickMember(playerId); }), [] {}));
}

void ClanViewController::HandleAccept(ClanMemberItemView& row) {
    AudioManager::SendAudioEvent(AcceptedSound);
    // Prevents a second answer for the same applicant while the request is running. ShowMembers
    // enables the buttons again.
    row.acceptButton->SetInteractable(false);
    row.rejectButton->SetInteractable(false);
    // The answer updates the clan's cache, which refreshes this list. A full clan still lists the applicant.
    const OnSuccess<protos::Clan> answered = WhileAlive([this, id = row.playerId](const protos::Clan& clan) {
        const auto& applicants = clan.members_applications();
        // isLeft means that the applicant is still in the list of applications, so the approval
        // had no effect even though the request itself succeeded. The id was copied from the row,
        // which may show somebody else by now.
        const bool isLeft = std::ranges::any_of(applicants, [&](auto& one) { return one.player_id() == id; });
        if (isLeft) ShowClanError(*this);
    });
    requestors->clan->ApproveClanMemberApplication(row.playerId, answered, WhileAlive([this](const MetagameError&) {
                                                       ShowClanError(*this);
                                                       // The buttons of the row stay disabled until
                                                       // ShowMembers runs, so after an error the clan is
                                                       // requested again to bring the list up to date.
                                                       requestors->clan->GetClan(caches.clan->ClanId(), {});
                                                   }));
}

// Takes the larger of the reported count and the list's size, since either can be behind. With a
// count of 30 and a list that hasn't arrived, the result is 30; with a count of 30 and 31 listed
// members it is 31.
int ClanViewController::MemberCount() const {
    return std::max(Clan().membershipCount, int(Clan().members.size()));
}
bool ClanViewController::IsFull() const {
    return MemberCount() >= configs.Clans().MaxMembers();
}

// Derives the visibility of all buttons from the current state, so callers change the state first
// and then call this. A visitor without a clan or an application gets the join button if they have
// the rank and there is room. An applicant gets the cancel button instead. On the player's own
// page both visitor buttons and the locked text are hidden.
void ClanViewController::ShowButtons() {
    const MetagameClan& clan = Clan();
    const Rank* joinRank = configs.Ranks().GetByIndex(configs.Clans().JoinClanConfig().minRankIndex);
    const bool visits = foreignClan.has_value(), hasClan = caches.clan->HasClan();
    const bool applied = clan.GetApplicationByPlayerId(caches.player->PlayerId()) != nullptr;
    const bool isFull = IsFull();
    const bool hasRank = caches.player->HasEnoughRank(configs.Clans().JoinClanConfig().minRankIndex);
    const bool mayJoin = visits && !hasClan && !applied;

    view->clanEditButton->Owner().SetActive(!visits && clan.isOwnerPlayer);
    view->clanLeaveButton->Owner().SetActive(!visits);
    view->clanVisitorJoinButton->Owner().SetActive(mayJoin && hasRank && !isFull);
    // While a request to join is running the button stays visible but can't be pressed, which
    // prevents a second request.
    view->clanVisitorJoinButton->SetInteractable(!waiting);
    view->clanVisitorJoinButton->SetCaption(
        LocalizationManager::GetLocalizedString(clan.autoJoin ? "joinThisClan" : "applyToClan"));
    view->clanVisitorCancelJoinButton->Owner().SetActive(visits && applied);
    // A full clan is announced to every visitor, even one who already has a clan. The missing rank
    // is mentioned only to those who could otherwise join. If both apply, the text below says that
    // the clan is full.
    view->clanVisitorJoinLockedText->Owner().SetActive((visits && isFull) || (mayJoin && !hasRank));
    view->clanVisitorJoinLockedText->SetText(
        isFull || !joinRank
            ? LocalizationManager::GetLocalizedString("clanFull")
            : LocalizationManager::GetLocalizedString("unlocksAtRank", TextUtils::GetIconMesh(joinRank->Sprite()),
                                                      joinRank->AbbreviationDisplayNoGrade()));
}

// Can rely on foreignClan, because the join button is shown only to visitors. The flag waiting
// must be reset on each way out, here or in FailToJoin, or the button would stay disabled.
void ClanViewController::HandleJoinClan() {
    waiting = true;
    ShowButtons();
    const OnSuccess<protos::JoinClanResponse> answered = WhileAlive([this](const protos::JoinClanResponse& reply) {
        if (!reply.success()) return FailToJoin();
        waiting = false;
        ShowButtons();
        MMPAttributionManager::OnRequestedToJoinClan();
        AudioManager::SendAudioEvent(JoinedSound);
        // Approved players are members at once, so their own clan's page is opened through
        // wireframe instead of on top of this one.
        if (reply.approved()) return wireframe.PresentViewController(factory.CreatePlayerClanViewController());
        // The player must wait until a leader accepts them.
        MetagameClanMemberApplication own;
        own.playerId = caches.player->PlayerId();
        own.name = caches.player->Name();
        own.flagId = caches.player->CountryCode();
        own.xp = caches.player->XP();
        // Records the application in the page's own copy. ShowButtons then finds it and replaces
        // the join button with the cancel button, and OpenClan's closed callback receives the clan
        // with the application in it.
        foreignClan->membersApplications.push_back(own);
        ShowButtons();
        PresentWhenFree(MakeNotice("waitForApprovalTitle", "waitForApprovalMessage"));
    });
    requestors->clan->JoinClan(Clan().id, "", answered, WhileAlive([this](const MetagameError&) { FailToJoin(); }));
}

// Serves both a failed request and an answer that refuses the player, and lets them try again.
void ClanViewController::FailToJoin() {
    waiting = false;
    ShowButtons();
    ShowClanError(*this);
}

// Withdraws the application from the local copy right away, without waiting for an answer.
// ShowButtons must come after the removal, so that it offers joining again if rank and room allow
// it.
void ClanViewController::HandleCancelJoinClan() {
    std::erase_if(foreignClan->membersApplications,
                  [this](const auto& application) { return application.playerId == caches.player->PlayerId(); });
    AudioManager::SendAudioEvent(AudioEvents::ScreenClose);
    requestors->clan->CancelJoinClan(foreignClan->id);
    ShowButtons();
}

void ClanViewController::HandleLeaveClan() {
    const auto leave = [this] {
        AudioManager::SendAudioEvent(LeftSound);
        // Leaving updates the clan's cache, and this page then opens the hangar.
        requestors->clan->LeaveClan();
    };
    auto popup = factory.CreateConfirmLeaveClanPopup(Clan().name, leave, [] {});
    // Owners get a second line about what their leaving means, which differs between a clan with
    // other members and one where they are the last. Other members keep the text that the popup
    // was created with.
    if (Clan().isOwnerPlayer) {
        const char* loss = Clan().members.size() > 1 ? "leaveClanAsCommander" : "leaveClanAsLastMember";
        popup->UpdateText(LocalizationManager::GetLocalizedString("confirmLeaveClanMessage", Clan().name) + "\n" +
                          LocalizationManager::GetLocalizedString(loss));
    }
    PresentViewController(std::move(popup));
}

void ShowClanError(ViewController& screen) {
    screen.PresentWhenFree(MakeNotice("serverErrorTitle", "unexpectedErrorMessage"));
}

void OpenClan(ViewController& screen, const ScreenServices& services, const std::string& clanId,
              std::function<void()> opened, std::function<void(const MetagameClan&)> closed) {
    // The test for an empty id matters: a player without a clan may have an empty ClanId() too,
    // and two empty ids must not count as the player's own clan. An empty clanId only calls opened
    // and presents nothing.
    if (!clanId.empty() && clanId == services.caches.clan->ClanId()) {
        opened();
        return screen.PresentViewController(services.factory.CreatePlayerClanViewController());
    }
    if (clanId.empty()) return opened();
    // The answer can arrive after the screen has closed, so the screen is held as a Ref and tested
    // before use. The factory is captured by plain reference and must outlive the request.
    const auto received = [screen = Engine::Ref(&screen), &factory = services.factory, opened,
                           closed](const protos::Clan& clan) {
        if (!screen || !screen->View()) return;
        opened();
        // If the screen has presented something else while the clan was loading, the answer is
        // dropped rather than opening a page on top of it.
        if (screen->IsPresentingViewController()) return;
        // The clan may have been dissolved since the list was loaded.
        if (clan.id().empty()) return screen->PresentViewController(MakeNotice("clanInfo", "clanGone"));
        auto page = factory.CreateClanViewController(MetagameClan(clan));
        // The reference is to the controller itself, not to the unique_ptr, so it stays valid when
        // page is moved in the next line. Reading Clan() on dismissal, and not now, includes an
        // application that was made or withdrawn on the page.
        page->AfterDismiss.Add([closed, &page = *page] { closed(page.Clan()); });
        screen->PresentViewController(std::move(page));
    };
    services.requestors->clan->GetClan(clanId, received, [screen = Engine::Ref(&screen), opened](const MetagameError&) {
        if (!screen || !screen->View()) return;
        opened();
        ShowClanError(*screen);
    });
}

void OpenClan(ViewController& screen, const ScreenServices& services) {
    if (services.caches.clan->HasClan()) {
        screen.PresentViewController(services.factory.CreatePlayerClanViewController());
    } else {
        screen.PresentViewController(services.factory.CreateJoinClanViewController());
    }
}

}  // namespace Stratolance
