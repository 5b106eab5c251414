/*
 * Shows the old and the new rank with the promotion's rewards, and closes on a click or on Select
 * in the Dialogue action map. Show fills the view, OnEnable starts the animations, and Present
 * takes over the input. Present and Dismiss form a pair: the first stores the current action map
 * and the second restores it.
 */
#include "screens/ranks/RankUpViewController.h"

#include "core/audio/AudioManager.h"
#include "core/utilities/FormatUtils.h"
#include "data/economy/Reward.h"
#include "data/progress/RankData.h"

namespace Stratolance {

const Engine::RegisterComponents<RankUpView> registered;

static constexpr uint32_t RankUpOpenedSound = AudioEvents::RankUpOpen, RankUpClosedSound = AudioEvents::RankUpClose;

void RankUpView::Describe(Engine::Fields& fields) {
    fields("closeButton", closeButton)("backdrop", backdrop)("oldRankText", oldRankText)("newRankText", newRankText);
    fields("oldRankIcon", oldRankIcon)("newRankIcon", newRankIcon)("rays", rays);
    fields("oldGrade", oldGrade)("newGrade", newGrade)("rewardText", rewardText);
}

void RankUpView::Show(const Rank& oldRank, const Rank& newRank) {
    oldRankText->SetText(oldRank.FullName());
    oldRankIcon->SetPicture(Engine::Sprite(oldRank.Sprite()));
    oldGrade->SetPicture(Engine::Sprite(oldRank.GradeSprite()));
    newRankText->SetText(newRank.FullName());
    newRankIcon->SetPicture(Engine::Sprite(newRank.Sprite()));
    newGrade->SetPicture(Engine::Sprite(newRank.GradeSprite()));
    rewardText->SetText(FormatUtils::ParseRewardsString(newRank.RewardForPromotion()));
}

void RankUpView::OnEnable() {
    RegularView::OnEnable();
    newRankIcon->Owner().SetLocalScale(Engine::Vector3{2.2f, 2.2f, 1});
    // The icon starts at 2.2 times its size and shrinks to 1. Delay and move take half a second
    // each, so it settles after one second.
    Engine::Scale(newRankIcon->Owner(), 1, 0.5f).SetDelay(0.5f).SetEase(Engine::Ease::OutBack);
    Engine::Turn(rays->Owner(), {0, 0, 360}, 24).SetEase(Engine::Ease::Linear).SetLoops(-1);
}

void RankUpViewController::Present() {
    AudioManager::SendAudioEvent(RankUpOpenedSound);
    CloseOnClick({view->closeButton, view->backdrop});
    // The keys and buttons that continue a dialog also close this popup, but not in its first second: the player may
    // have meant the button of the page on which it opens.
    auto manager = ControllerInputManager::Instance();
    // Has to be read before the switch, or Dismiss would restore Dialogue instead of the earlier
    // actions.
    actionsBefore = manager->CurrentActionMap();
    manager->SwitchCurrentActionMap(ActionMap::Dialogue);
    // readable is computed once, when subscribing. If the popup opens at 12.0, a press at 12.6 is
    // ignored and one at 13.0 closes it. Unscaled time keeps the wait independent of the game's
    // time scale.
    subscriptions += manager->PlayerInputActions().Dialogue.Select.OnPerformed.Subscribe(
        [this, readable = view->GetWorld().Time().UnscaledNow() + 1](const auto&) {
            if (view->GetWorld().Time().UnscaledNow() >= readable) Close();
        });
}

void RankUpViewController::Dismiss() {
    ControllerInputManager::Instance()->SwitchCurrentActionMap(actionsBefore);
    AudioManager::SendAudioEvent(RankUpClosedSound);
}

}  // namespace Stratolance
