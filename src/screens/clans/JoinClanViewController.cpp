#include "screens/clans/JoinClanViewController.h"

#include "core/utilities/TextUtils.h"
#include "data/RemoteConfigCollection.h"
#include "data/progress/RankData.h"
#include "data/social/ClanData.h"
#include "metagame/clans/MetagameClanCache.h"
#include "screens/clans/ClanViewController.h"
#include "screens/clans/CreateClanViewController.h"

namespace Stratolance {

static const Engine::RegisterComponents<JoinClanView> joinClanRegistered;

void JoinClanView::Describe(Engine::Fields& fields) {
    TopBarView::Describe(fields);
    fields("clanSearch", clanSearch)("createButton", createButton);
    fields("lockedCreateDescription", lockedCreateDescription);
}

void JoinClanViewController::Present() {
    TopBarViewControllerImplementation::Present();
    const int minRank = configs.Clans().CreateClanConfig().minRankIndex;
    const bool hasClan = caches.clan->HasClan(), hasRank = caches.player->HasEnoughRank(minRank);
    view->createButton->Owner().SetActive(hasRank && !hasClan);
    view->lockedCreateDescription->Owner().SetActive(!hasRank && !hasClan);
    if (const Rank* rank = configs.Ranks().GetByIndex(minRank)) {
        view->lockedCreateDescription->SetText(Dravo::LocalizationManager::GetLocalizedString(
            "unlocksAtRank", TextUtils::GetIconMesh(rank->Sprite()) + " " + rank->AbbreviationDisplayNoGrade()));
    }
    subscriptions += view->createButton->OnClick.Subscribe(
        [this] { PresentViewController(factory.CreateCreateClanViewController()); });
    subscriptions += caches.clan->AddCacheObserverCallback([this, hasClan](const MetagameClanCache& clan) {
        if (hasClan || !clan.HasClan()) return;
        view->StartRoutine(WaitUntilNoViewIsPresented(
            [this] { wireframe.PresentViewController(factory.CreatePlayerClanViewController()); }));
    });
    view->clanSearch->Setup(*this, *this);
}

}  // namespace Stratolance
