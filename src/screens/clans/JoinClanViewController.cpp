#include "screens/clans/JoinClanViewController.h"

#include "core/utilities/TextUtils.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/progress/RankData.h"
#include "data/social/ClanData.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/clans/MetagameClanRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/clans/ClanViewController.h"
#include "screens/clans/CreateClanViewController.h"

namespace Stratolance {

static const Engine::RegisterComponents<ClanSearchItemView, JoinClanView> joinClanRegistered;

void JoinClanView::Describe(Engine::Fields& fields) {
    TopBarView::Describe(fields);
    fields("searchInput", searchInput)("searchButton", searchButton)("createButton", createButton);
    fields("lockedCreateDescription", lockedCreateDescription)("messageText", messageText);
    fields("clanItemPrefab", clanItemPrefab)("clansContainer", clansContainer);
}

void JoinClanViewController::Present() {
    TopBarViewControllerImplementation::Present();
    const int minRank = configs.Clans().CreateClanConfig().minRankIndex;
    const bool mayCreate = caches.player->HasEnoughRank(minRank);
    view->createButton->Owner().SetActive(mayCreate);
    view->lockedCreateDescription->Owner().SetActive(!mayCreate);
    if (const Rank* rank = configs.Ranks().GetByIndex(minRank)) {
        view->lockedCreateDescription->SetText(Dravo::LocalizationManager::GetLocalizedString(
            "unlocksAtRank", TextUtils::GetIconMesh(rank->Sprite()) + " " + rank->AbbreviationDisplayNoGrade()));
    }
    subscriptions += view->createButton->OnClick.Subscribe(
        [this] { PresentViewController(factory.CreateCreateClanViewController()); });
    subscriptions += view->searchButton->OnClick.Subscribe([this] { Search(); });
    subscriptions += caches.clan->AddCacheObserverCallback([this](const MetagameClanCache& clan) {
        if (!clan.HasClan()) return;
        view->StartRoutine(WaitUntilNoViewIsPresented(
            [this] { wireframe.PresentViewController(factory.CreatePlayerClanViewController()); }));
    });
    Search();
}

void JoinClanViewController::Search() {
    view->messageText->SetText(Dravo::LocalizationManager::GetLocalizedString("leaderboardLoading"));
    view->messageText->Owner().SetActive(true);
    const int search = ++searches;
    const OnSuccess<std::vector<MetagameClan>> found =
        WhileAlive([this, search](const std::vector<MetagameClan>& clans) {
            if (search == searches) ShowClans(clans);
        });
    const OnFailure failed = WhileAlive([this, search](const MetagameError&) {
        if (search == searches) ShowClans({});
    });
    const std::string name = view->searchInput->GetText();
    if (name.empty()) {
        requestors->clan->GetClanSuggestions(found, failed);
    } else {
        requestors->clan->SearchClan(name, "", "", found, failed);
    }
}

void JoinClanViewController::ShowClans(const std::vector<MetagameClan>& clans) {
    using Dravo::LocalizationManager;
    Engine::Entity& list = view->clansContainer->Owner();
    while (list.ChildCount() > 0) list.Child(0).DestroyNow();
    view->messageText->Owner().SetActive(clans.empty());
    view->messageText->SetText(LocalizationManager::GetLocalizedString("noClanFound"));
    for (const MetagameClan& clan : clans) {
        Engine::Entity& entity = view->clanItemPrefab->Owner().Clone(&list);
        entity.SetActive(true);
        const ClanSearchItemView& row = *entity.Get<ClanSearchItemView>();
        row.badgeView->Setup(clan.id, clan.badge, collections.clanBadges);
        row.nameText->SetText(clan.NameAndTag());
        row.clanTypeText->SetText(LocalizationManager::GetLocalizedString(
            clan.autoJoin ? "clanTypeOpenToJoin" : "clanTypeApplicationRequired"));
        row.membersText->SetText(
            LocalizationManager::GetLocalizedString("membersCount", clan.membershipCount, configs.Clans().MaxMembers()));
        subscriptions += row.button->OnClick.Subscribe([this, id = clan.id] {
            if (std::exchange(opening, true)) return;
            OpenClan(*this, *this, id, [this] { opening = false; });
        });
    }
}

}  // namespace Stratolance
