/*
 * Shows rewards as pages of cards, which the view's ceremony draws. Present starts the summary and
 * notes how many pages are still to come. From then on, a tap on the screen and the back action
 * lead to the same handler, which shows the next page or, when none is left, closes the screen.
 */
#include "screens/rewards/RewardsSummaryViewController.h"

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
    subscriptions += ceremony.AfterRewardAnimation.Subscribe([this] { view->tapToContinueText->SetActive(true); });
    subscriptions += view->screenButton->OnClick.Subscribe([this] { HandleScreenTap(); });
    ceremony.ShowSummary(rewards, collections, configs, speedUpAnimation);
    // The first page is already being shown, so three pages give 2 here: two taps show the rest,
    // and the third tap closes.
    pagesLeft = ceremony.SummaryPages() - 1;
}

void RewardsSummaryViewController::HandleScreenTap() {
    LootboxRewardCeremony& ceremony = *view->ceremony;
    // Taps before the ceremony starts or during an animation are dropped, so they can't use up a
    // page.
    if (!ceremony.CeremonyStarted() || ceremony.IsAnimatingReward()) return;
    if (pagesLeft == 0) return Close();
    view->tapToContinueText->SetActive(false);
    --pagesLeft;
    ceremony.DisplaySummaryPage(speedUpAnimation);
}

void RewardsSummaryView::Describe(Engine::Fields& fields) {
    RegularView::Describe(fields);
    fields("screenButton", screenButton)("ceremony", ceremony)("tapToContinueText", tapToContinueText);
}

}  // namespace Stratolance
