#include "screens/clans/ClanViewController.h"

#include <algorithm>

#include "core/audio/AudioManager.h"
#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/progress/RankData.h"
#include "data/social/ClanData.h"
#include "engine/base/Text.h"
#include "metagame/clans/MetagameClanRequestor.h"
#include "metagame/reports/ReportInfo.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "protocol/social/clan.pb.h"
#include "protocol/social/join_clan.pb.h"
#include "screens/clans/CreateClanViewController.h"
#include "screens/clans/JoinClanViewController.h"
#include "screens/profile/PlayerProfileViewController.h"
#include "screens/reports/ReportViewController.h"

namespace Stratolance {

using Dravo::LocalizationManager;

static const Engine::RegisterComponents<ClanMemberItemView, ClanView> clanPageRegistered;

static constexpr uint32_t LeftSound = 1209383352, JoinedSound = 731863259, AcceptedSound = 2834403755,
                          RejectedSound = 634887882;

void ClanMemberItemView::Describe(Engine::Fields& fields) {
    fields("profileButton", profileButton)("acceptButton", acceptButton)("rejectButton", rejectButton);
    fields("playerView", playerView)("roleText", roleText)("scoreText", scoreText);
}

void ClanView::Describe(Engine::Fields& fields) {
    TopBarView::Describe(fields);
    fields("clanBadge", clanBadge)("clanNameText", clanNameText)("clanDescriptionText", clanDescriptionText);
    fields("statClanTypeText", statClanTypeText)("statHonorText", statHonorText)("statLeagueText", statLeagueText);
    fields("membersRowTitleText", membersRowTitleText)("clanEditButton", clanEditButton);
    fields("clanLeaveButton", clanLeaveButton)("clanVisitorJoinButton", clanVisitorJoinButton);
    fields("clanVisitorCancelJoinButton", clanVisitorCancelJoinButton);
    fields("clanVisitorJoinLockedText", clanVisitorJoinLockedText)("clanReportButton", clanReportButton);
    fields("clanMemberItemPrefab", clanMemberItemPrefab)("membersGroupTransform", membersGroupTransform);
}

void ClanViewController::Present() {
    TopBarViewControllerImplementation::Present();
    subscriptions += view->clanEditButton->OnClick.Subscribe(
        [this] { PresentViewController(factory.CreateCreateClanViewController()); });
    subscriptions += view->clanLeaveButton->OnClick.Subscribe([this] { HandleLeaveClan(); });
    subscriptions += view->clanVisitorJoinButton->OnClick.Subscribe([this] { HandleJoinClan(); });
    subscriptions += view->clanVisitorCancelJoinButton->OnClick.Subscribe([this] { HandleCancelJoinClan(); });
    subscriptions += view->clanReportButton->OnClick.Subscribe([this] {
        PresentViewController(factory.CreateReportViewController(ReportInfo::CreateSquadronReportInfo(Clan())));
    });
    subscriptions += caches.clan->AddCacheObserverCallback(
        [this](const MetagameClanCache& cache) {
            // Whoever is in no clan any more has no page of his own.
            if (!foreignClan && !cache.HasClan()) return PresentHangar(*this);
            ShowClan();
        },
        true);
    ShowClan();
}

void ClanViewController::ShowClan() {
    const MetagameClan& clan = Clan();
    view->clanBadge->Setup(clan.id, clan.badge, collections.clanBadges);
    view->clanNameText->SetText(clan.NameAndTag());
    view->clanDescriptionText->SetText(Engine::WithoutTags(clan.description));
    view->statClanTypeText->SetText(LocalizationManager::GetLocalizedString(
        clan.autoJoin ? "clanTypeOpenToJoin" : "clanTypeApplicationRequired"));
    view->statHonorText->SetText(FormatUtils::HonorScoreWithIcon(clan.score));
    view->statLeagueText->SetText(LocalizationManager::GetLocalizedString(clan.league + "League"));
    ShowMembers();
    ShowButtons();
}

void ClanViewController::ShowMembers() {
    const MetagameClan& clan = Clan();
    view->membersRowTitleText->SetText(LocalizationManager::GetLocalizedString(
        "membersCount", std::max(clan.membershipCount, int(clan.members.size())), configs.Clans().MaxMembers()));
    Engine::Entity& list = view->membersGroupTransform->Owner();
    while (list.ChildCount() > 0) list.Child(0).DestroyNow();

    const MetagameClanMember* own = clan.GetMemberByPlayerId(caches.player->PlayerId());
    if (!foreignClan && own && configs.Clans().CanRoleApproveNewMembers(own->roleIndex)) {
        for (const MetagameClanMemberApplication& applicant : clan.membersApplications) {
            ClanMemberItemView& row = AddRow(applicant.playerId, applicant.name, applicant.flagId, applicant.xp, true);
            row.roleText->SetText("");
            // The answer changes the clan, and this list with it.
            subscriptions += row.acceptButton->OnClick.Subscribe([this, id = applicant.playerId, row = Engine::Ref(&row)] {
                AudioManager::SendAudioEvent(AcceptedSound);
                row->acceptButton->SetInteractable(false);
                row->rejectButton->SetInteractable(false);
                requestors->clan->ApproveClanMemberApplication(id, {}, WhileAlive([this](const MetagameError&) {
                                                                   ShowError();
                                                                   requestors->clan->GetClan(caches.clan->ClanId(), {});
                                                               }));
            });
            subscriptions += row.rejectButton->OnClick.Subscribe([this, id = applicant.playerId] {
                AudioManager::SendAudioEvent(RejectedSound);
                requestors->clan->DenyClanMemberApplication(std::string(id));
            });
        }
    }
    for (const MetagameClanMember& member : clan.members) {
        ClanMemberItemView& row = AddRow(member.playerId, member.name, member.flagId, member.xp, false);
        row.roleText->SetText(member.roleIndex > 0 ? LocalizationManager::GetLocalizedString(
                                                         configs.Clans().GetRoleByIndex(member.roleIndex).key)
                                                   : "");
    }
}

ClanMemberItemView& ClanViewController::AddRow(const std::string& playerId, const std::string& name,
                                               const std::string& flagId, int64_t xp, bool applies) {
    Engine::Entity& entity = view->clanMemberItemPrefab->Owner().Clone(&view->membersGroupTransform->Owner());
    entity.SetActive(true);
    ClanMemberItemView& row = *entity.Get<ClanMemberItemView>();
    const Rank* rank = configs.Ranks().GetByXp(xp);
    row.playerView->Setup(name, false, "", Engine::Sprite(collections.flags.GetByCountryCode(flagId).Sprite()),
                          rank ? Engine::Sprite(rank->Sprite()) : Engine::Sprite());
    row.scoreText->SetText(FormatUtils::FormatInteger(xp));
    row.scoreText->Owner().SetActive(!applies);
    row.acceptButton->Owner().SetActive(applies);
    row.rejectButton->Owner().SetActive(applies);
    subscriptions += row.profileButton->OnClick.Subscribe(
        [this, playerId] { PresentViewController(factory.CreatePlayerProfileViewController(playerId)); });
    return row;
}

void ClanViewController::ShowButtons() {
    const MetagameClan& clan = Clan();
    const Rank* joinRank = configs.Ranks().GetByIndex(configs.Clans().JoinClanConfig().minRankIndex);
    const bool visits = foreignClan.has_value(), hasClan = caches.clan->HasClan();
    const bool applied = clan.GetApplicationByPlayerId(caches.player->PlayerId()) != nullptr;
    const bool isFull = clan.membershipCount >= configs.Clans().MaxMembers();
    const bool hasRank = caches.player->HasEnoughRank(configs.Clans().JoinClanConfig().minRankIndex);
    const bool mayJoin = visits && requestors && !hasClan && !applied;

    view->clanEditButton->Owner().SetActive(!visits && clan.isOwnerPlayer);
    view->clanLeaveButton->Owner().SetActive(!visits);
    view->clanVisitorJoinButton->Owner().SetActive(mayJoin && hasRank && !isFull);
    view->clanVisitorJoinButton->SetInteractable(!waiting);
    view->clanVisitorCancelJoinButton->Owner().SetActive(visits && applied);
    view->clanVisitorJoinLockedText->Owner().SetActive((visits && isFull) || (mayJoin && !hasRank));
    view->clanVisitorJoinLockedText->SetText(
        isFull || !joinRank
            ? LocalizationManager::GetLocalizedString("clanFull")
            : LocalizationManager::GetLocalizedString("unlocksAtRank", TextUtils::GetIconMesh(joinRank->Sprite()) + " " +
                                                                           joinRank->AbbreviationDisplayNoGrade()));
}

void ClanViewController::HandleJoinClan() {
    waiting = true;
    ShowButtons();
    const OnSuccess<protos::JoinClanResponse> answered = WhileAlive([this](const protos::JoinClanResponse& reply) {
        waiting = false;
        ShowButtons();
        if (!reply.success()) return ShowError();
        AudioManager::SendAudioEvent(JoinedSound);
        if (reply.approved()) return wireframe.PresentViewController(factory.CreatePlayerClanViewController());
        // He waits for the leaders' answer.
        MetagameClanMemberApplication own;
        own.playerId = caches.player->PlayerId();
        own.name = caches.player->Name();
        foreignClan->membersApplications.push_back(own);
        ShowButtons();
        wireframe.DisplayToast(LocalizationManager::GetLocalizedString("waitForApprovalMessage"));
    });
    requestors->clan->JoinClan(Clan().id, "", answered, WhileAlive([this](const MetagameError&) {
                                   waiting = false;
                                   ShowButtons();
                                   ShowError();
                               }));
}

void ClanViewController::HandleCancelJoinClan() {
    std::erase_if(foreignClan->membersApplications,
                  [this](const auto& application) { return application.playerId == caches.player->PlayerId(); });
    AudioManager::SendAudioEvent(SoundEvents::ScreenClosed);
    requestors->clan->CancelJoinClan(foreignClan->id);
    ShowButtons();
}

void ClanViewController::HandleLeaveClan() {
    const auto leave = [this] {
        AudioManager::SendAudioEvent(LeftSound);
        // The hangar follows: the clan's cache tells this page.
        requestors->clan->LeaveClan();
    };
    PresentViewController(factory.CreateConfirmLeaveClanPopup(Clan().name, leave, [] {}));
}

void ClanViewController::ShowError() {
    wireframe.DisplayToast(LocalizationManager::GetLocalizedString("unexpectedErrorMessage"));
}

void OpenClan(ViewController& screen, const ScreenServices& services, const std::string& clanId,
              std::function<void()> opened) {
    if (!clanId.empty() && clanId == services.caches.clan->ClanId()) {
        opened();
        return screen.PresentViewController(services.factory.CreatePlayerClanViewController());
    }
    if (clanId.empty() || !services.requestors) return opened();
    const auto received = [screen = Engine::Ref(&screen), &factory = services.factory, opened](const protos::Clan& clan) {
        if (!screen || !screen->View()) return;
        opened();
        if (!screen->IsPresentingViewController()) {
            screen->PresentViewController(factory.CreateClanViewController(MetagameClan(clan)));
        }
    };
    services.requestors->clan->GetClan(clanId, received,
                                       [screen = Engine::Ref(&screen), opened](const MetagameError&) {
                                           if (screen && screen->View()) opened();
                                       });
}

bool OpenClan(ViewController& screen, const ScreenServices& services) {
    if (!services.requestors) return false;
    if (services.caches.clan->HasClan()) {
        screen.PresentViewController(services.factory.CreatePlayerClanViewController());
    } else {
        screen.PresentViewController(services.factory.CreateJoinClanViewController());
    }
    return true;
}

}  // namespace Stratolance
