#include "screens/rewards/RewardsSummaryViewController.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<RewardsSummaryView, StratoConquestRewardsSummaryView> registeredSummary;
}

RewardsSummaryViewController::RewardsSummaryViewController(const ScreenServices& services, bool speedUpAnimation)
    : RewardsSummaryViewController(services, speedUpAnimation, Engine::MakeView<RewardsSummaryView>()) {}

RewardsSummaryViewController::RewardsSummaryViewController(const ScreenServices& services, bool speedUpAnimation,
                                                           RewardsSummaryView& view)
    : ViewControllerImplementation(view), ScreenServices(services), speedUpAnimation(speedUpAnimation) {
    UseAutomaticSounds = false;
}

void RewardsSummaryViewController::Present() {
    view->ceremony->ShowSummary(rewards, collections, configs, speedUpAnimation);
    pagesLeft = view->ceremony->SummaryPages() - 1;
    subscriptions += view->ceremony->AfterRewardAnimation.Subscribe([this] { view->tapToContinueText->SetActive(true); });
    subscriptions += view->screenButton->OnClick.Subscribe([this] { HandleScreenTap(); });
}

void RewardsSummaryViewController::HandleScreenTap() {
    LootboxRewardCeremony& ceremony = *view->ceremony;
    if (!ceremony.CeremonyStarted() || ceremony.IsAnimatingReward()) return;
    if (pagesLeft == 0) return SelfDismiss();
    --pagesLeft;
    view->tapToContinueText->SetActive(false);
    ceremony.DisplaySummaryPage(speedUpAnimation);
}

}  // namespace Stratolance
