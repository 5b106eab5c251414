/*
 * Offers a player without a clan two ways to get one, and moves on to the clan's own screen as
 * soon as the clan cache reports a clan. Presenting wires the buttons, sets the price of founding
 * a clan, observes the player and clan caches and starts a routine for the war countdown. Rank
 * limits come from the configs and are checked at each report of the player cache. The search
 * screen leaves its work to the search widget, which gets the controller itself.
 */
#include "screens/clans/JoinClanViewController.h"

#include "core/utilities/TextUtils.h"
#include "data/RemoteConfigCollection.h"
#include "data/economy/PurchasableData.h"
#include "data/progress/RankData.h"
#include "data/social/ClanData.h"
#include "data/social/ClanWarsData.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/clans/MetagameClanCache.h"
#include "screens/clans/ClanViewController.h"
#include "screens/clans/ClanWarTexts.h"
#include "screens/clans/CreateClanViewController.h"

namespace Stratolance {

const Engine::RegisterComponents<JoinClanView, SearchClanView> registered;

void JoinClanView::Describe(Engine::Fields& fields) {
    TopBarView::Describe(fields);
    fields("joinButton", joinButton)("createButton", createButton)("createDescription", createDescription);
    fields("lockedJoinDescription", lockedJoinDescription)("lockedCreateDescription", lockedCreateDescription);
    fields("nextWarPanel", nextWarPanel)("nextWarTimer", nextWarTimer);
}

void JoinClanView::Lock(Engine::Button& button, Engine::Text& description, const Rank& minRank) {
    button.Owner().SetActive(false);
    description.Owner().SetActive(true);
    description.SetText(Dravo::LocalizationManager::GetLocalizedString(
        "unlocksAtRank", TextUtils::GetIconMesh(minRank.Sprite()), minRank.AbbreviationDisplayNoGrade()));
}

// The panel is switched before the text is set, and an empty value leaves the old text in the
// hidden panel.
void JoinClanView::SetNextWar(std::optional<Engine::TimeSpan> left) {
    nextWarPanel->SetActive(left.has_value());
    if (left) nextWarTimer->SetText(ClanWarTexts::Countdown("clanWarsStartsIn", *left));
}

void JoinClanViewController::Present() {
    TopBarViewControllerImplementation::Present();
    subscriptions += view->joinButton->OnClick.Subscribe(
        [this] { PresentViewController(factory.CreateSearchClanViewController()); });
    subscriptions += view->createButton->OnClick.Subscribe(
        [this] { PresentViewController(factory.CreateCreateClanViewController()); });
    // If the configs don't contain this product, the cost text stays as it is. Otherwise the price
    // is worked out for the player's tier.
    if (const Product* product = configs.Purchasables().GetProductById("clan.create")) {
        view->SetCost(PriceTag(PurchaseInfo(product->price, caches.player->Tier())));
    }
    subscriptions += caches.player->AddCacheObserverCallback([this](const MetagamePlayerCache&) { LockButtons(); });
    subscriptions += caches.clan->AddCacheObserverCallback([this](const MetagameClanCache& clan) {
        if (!clan.HasClan()) return;
        // In the next frame, because the cache may report this while the screen is still being presented.
        Engine::CallLater(*view, 0,
                          [this] { wireframe.PresentViewController(factory.CreatePlayerClanViewController()); });
    });
    view->StartRoutine(ShowNextWar());
}

void JoinClanViewController::LockButtons() {
    const ClanData& clans = configs.Clans();
    const RankData& ranks = configs.Ranks();
    const Rank* join = ranks.GetByIndex(clans.JoinClanConfig().minRankIndex);
    const Rank* create = ranks.GetByIndex(clans.CreateClanConfig().minRankIndex);
    // Locking needs the rank for its picture and name, so an index without a rank in the configs
    // leaves the button as it is.
    if (join && !caches.player->HasEnoughRank(clans.JoinClanConfig().minRankIndex)) view->LockJoinButton(*join);
    if (create && !caches.player->HasEnoughRank(clans.CreateClanConfig().minRankIndex)) view->LockCreateButton(*create);
}

// Reads the configs and the clock anew in each round, so changed events or a war that starts or
// ends show up without presenting the screen again.
Engine::Routine JoinClanViewController::ShowNextWar() {
    for (;;) {
        const Engine::DateTime now = AppDateTime::UtcNow();
        std::optional<Engine::DateTime> next;
        bool isOngoing = false;
        for (const ClanWar& war : configs.ClanWars().Events()) {
            // One war that hasn't ended yet is enough to hide the countdown, whatever the other
            // wars' dates are.
            isOngoing |= war.LastEndDate() > now;
            // Keeps the earliest start. With wars that start in 5 and 2 hours, next ends up 2
            // hours from now.
            next = next ? std::min(*next, war.NextStartDate()) : war.NextStartDate();
        }
        // Without any configured war next stays empty, which also hides the panel.
        view->SetNextWar(next && !isOngoing ? std::optional(*next - now) : std::nullopt);
        co_await Engine::Seconds(0.2f);
    }
}

void SearchClanViewController::Present() {
    TopBarViewControllerImplementation::Present();
    view->clanSearch->Setup(*this, *this);
}

}  // namespace Stratolance
