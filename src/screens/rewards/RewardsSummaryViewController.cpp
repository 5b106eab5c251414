#include "screens/rewards/RewardsSummaryViewController.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<RewardsSummaryView> registeredSummary;
}

RewardsSummaryViewController::RewardsSummaryViewController(const ScreenServices& services, bool speedUpAnimation)
    : ScreenServices(services), speedUpAnimation(speedUpAnimation) {
    UseAutomaticSounds = false;
}

void RewardsSummaryViewController::Present() {
    view->ceremony->ShowSummary(rewards, collections, configs, speedUpAnimation);
    pagesLeft = view->ceremony->SummaryPages() - 1;
    subscriptions += view->screenButton->OnClick.Subscribe([this] { HandleScreenTap(); });
}

void RewardsSummaryViewController::HandleScreenTap() {
    LootboxRewardCeremony& ceremony = *view->ceremony;
    if (!ceremony.CeremonyStarted() || ceremony.IsAnimatingReward()) return;
    if (pagesLeft == 0) return SelfDismiss();
    --pagesLeft;
    ceremony.DisplaySummaryPage(speedUpAnimation);
}

}  // namespace Stratolance
