#include "screens/rewards/RewardsSummaryViewController.h"

#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "metagame/aircraft/MetagameAircraftRequestor.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/requests/MetagameRequestorCollection.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<RewardsSummaryView, StratoConquestRewardsSummaryView> registered;
}

RewardsSummaryViewController::RewardsSummaryViewController(const ScreenServices& services, bool speedUpAnimation)
    : RewardsSummaryViewController(services, speedUpAnimation, Engine::MakeView<RewardsSummaryView>()) {}

RewardsSummaryViewController::RewardsSummaryViewController(const ScreenServices& services, bool speedUpAnimation,
                                                           RewardsSummaryView& view)
    : ViewControllerImplementation(view), ScreenServices(services), speedUpAnimation(speedUpAnimation) {
    UseAutomaticSounds = false;
}

void RewardsSummaryViewController::Present() {
    LootboxRewardCeremony& ceremony = *view->ceremony;
    subscriptions += ceremony.AfterRewardAnimation.Subscribe([this] {
        view->tapToContinueText->SetActive(true);
        const bool canFly = shownAircraft && requestors && !caches.aircrafts->IsSelected(shownAircraft->id);
        view->flyButton->Owner().SetActive(canFly);
    });
    subscriptions += view->screenButton->OnClick.Subscribe([this] { HandleScreenTap(); });
    subscriptions += view->flyButton->OnClick.Subscribe([this] { Fly(); });
    for (const RewardAircraft& one : rewards.aircrafts) {
        if (const Aircraft* aircraft = configs.Aircrafts().GetAircraftById(one.aircraftId)) {
            newAircraft.push_back(aircraft);
        }
    }
    if (newAircraft.empty()) {
        ceremony.ShowSummary(rewards, collections, configs, speedUpAnimation);
        pagesLeft = ceremony.SummaryPages() - 1;
        return;
    }
    ceremony.AddRewardsToSummary(rewards, collections, configs);
    // If new aircraft are the only rewards, the player has seen everything before the summary.
    const bool isAll = rewards.ToRewardsDictionary().size() == newAircraft.size();
    pagesLeft = isAll ? 0 : ceremony.SummaryPages();
    subscriptions += ceremony.AfterBaseAnimation.Subscribe([this] { ShowNext(); });
    ceremony.StartCeremony(speedUpAnimation);
}

void RewardsSummaryViewController::ShowNext() {
    view->tapToContinueText->SetActive(false);
    view->flyButton->Owner().SetActive(false);
    shownAircraft = nullptr;
    if (!newAircraft.empty()) {
        shownAircraft = newAircraft.front();
        newAircraft.pop_front();
        return view->ceremony->DisplayAircraftReward(*shownAircraft, false);
    }
    --pagesLeft;
    view->ceremony->DisplaySummaryPage(speedUpAnimation);
}

void RewardsSummaryViewController::HandleScreenTap() {
    LootboxRewardCeremony& ceremony = *view->ceremony;
    if (shownAircraft && ceremony.IsAnimatingReward()) return ceremony.SkipCurrentAnimation();
    if (!ceremony.CeremonyStarted() || ceremony.IsAnimatingReward()) return;
    // Taps do nothing until the first aircraft appears.
    if (!newAircraft.empty() && !shownAircraft) return;
    if (newAircraft.empty() && pagesLeft == 0) return Close();
    ShowNext();
}

void RewardsSummaryViewController::Fly() {
    requestors->aircraft->SelectAircraft(shownAircraft->id);
    HandleScreenTap();
}

void RewardsSummaryView::Describe(Engine::Fields& fields) {
    RegularView::Describe(fields);
    fields("screenButton", screenButton)("ceremony", ceremony)("tapToContinueText", tapToContinueText);
    fields("flyButton", flyButton);
}

}  // namespace Stratolance
