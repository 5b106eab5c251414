/*
 * Fills and runs the popup that compares the player's previous league with the current one. The
 * controller's constructor passes both leagues to the view, whose Setup fixes the status that
 * picks the text, the rays and the animation. Enabling the view blocks taps, plays the animation
 * and starts the routine that unblocks them. A tap then goes through OnScreenTap to HandleTap,
 * which either closes the popup or shows the rewards first. Dismiss marks the change as
 * acknowledged.
 */
#include "screens/ranks/LeagueChangeViewController.h"

#include "core/audio/AudioManager.h"
#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/GameCollections.h"
#include "protocol/economy/league.pb.h"
#include "screens/rewards/RewardsSummaryViewController.h"

namespace Stratolance {

const Engine::RegisterComponents<LeagueCard, LeagueChangeView> registered;

static constexpr uint32_t LeagueChangeOpenedSound = AudioEvents::LeagueOpen,
                          LeagueChangeClosedSound = AudioEvents::LeagueClose;
static constexpr float SecondsBeforeTaps = 2;

void LeagueCard::Setup(const League& league, const LeagueCollection& looks) {
    // A server may have more leagues than the game has medals.
    const bool isKnown = size_t(league.tierIndex) < looks.Leagues().size();
    // A negative tierIndex becomes a huge size_t, so it counts as unknown as well. Without a look,
    // the title falls back on tierId and still shows the division.
    const LeagueData* look = isKnown ? &looks.Leagues()[size_t(league.tierIndex)] : nullptr;
    leagueImage->SetPicture(Engine::Sprite(look ? look->Sprite() : ""));
    divisionImage->SetPicture(Engine::Sprite(looks.GetDivisionSprite(league.division)));
    leagueTitle->SetText((look ? look->NameLocalized() : league.tierId) + " " +
                         FormatUtils::DecimalToRoman(league.division));
}

void LeagueChangeView::Describe(Engine::Fields& fields) {
    fields("previousLeague", previousLeague)("currentLeague", currentLeague)("previousReward", previousReward);
    fields("currentReward", currentReward)("infoText", infoText)("continueText", continueText)("rays", rays);
    fields("backdrop", backdrop);
}

void LeagueChangeView::Setup(const League& previous, const League& current, const LeagueCollection& looks) {
    previousLeague->Setup(previous, looks);
    currentLeague->Setup(current, looks);
    previousReward->SetText(FormatUtils::FormatInteger(previous.winMatchBonusReward.currency.soft));
    currentReward->SetText(TextUtils::GetCurrencyIcon("soft") + " " +
                           FormatUtils::FormatInteger(current.winMatchBonusReward.currency.soft));
    // Animate reads this status when the view is enabled, so Setup has to come first. Until then
    // the status is UNCHANGED, which plays no animation.
    status = current > previous   ? PromotionStatus::PROMOTED
             : current < previous ? PromotionStatus::DEMOTED
                                  : PromotionStatus::UNCHANGED;
    infoText->SetText(
        Dravo::LocalizationManager::GetLocalizedString(status == PromotionStatus::PROMOTED  ? "leaguePromotion"
                                                       : status == PromotionStatus::DEMOTED ? "leagueDemotion"
                                                                                            : "leagueNoChange"));
    rays->Owner().SetActive(status == PromotionStatus::PROMOTED);
}

void LeagueChangeView::OnEnable() {
    RegularView::OnEnable();
    continueText->SetAlpha(0);
    // Back in the controller checks the same flag, so going back can't skip the wait either.
    backdrop->SetInteractable(false);
    click = backdrop->OnClick.Subscribe([this] { OnScreenTap(); });
    Animate();
    StartRoutine(AcceptTaps());
}

void LeagueChangeView::Animate() {
    Engine::Entity& card = currentLeague->Owner();
    if (status == PromotionStatus::UNCHANGED) return;
    // The card moves up after a promotion and down after a demotion.
    const float from = status == PromotionStatus::PROMOTED ? -160 : 160;
    auto& rect = *card.Get<Engine::RectTransform>();
    // The resting place is read before the card is shifted, since it is the target of the move.
    // With a resting y of 40, a promotion starts at -120 and a demotion at 200. Delay and move
    // take 1.1 seconds together, so the card is at rest before taps are accepted.
    const float place = rect.AnchoredPosition().y;
    rect.SetAnchoredPosition({rect.AnchoredPosition().x, place + from});
    Engine::MoveAnchoredY(rect, place, 0.7f).SetDelay(0.4f).SetEase(Engine::Ease::OutBack);
    if (status == PromotionStatus::PROMOTED) {
        Engine::Turn(rays->Owner(), {0, 0, 360}, 24).SetEase(Engine::Ease::Linear).SetLoops(-1);
    }
}

Engine::Routine LeagueChangeView::AcceptTaps() {
    co_await Engine::Seconds{SecondsBeforeTaps};
    backdrop->SetInteractable(true);
    Engine::Fade(*continueText, 1, 0.3f);
}

LeagueChangeViewController::LeagueChangeViewController(const ScreenServices& services) : ScreenServices(services) {
    view->Setup(caches.player->PreviousLeague(), caches.player->League(), collections.leagues);
}

void LeagueChangeViewController::Present() {
    AudioManager::SendAudioEvent(LeagueChangeOpenedSound);
    subscriptions += view->OnScreenTap.Subscribe([this] { HandleTap(); });
}

void LeagueChangeViewController::HandleTap() {
    const protos::LeagueProgressResult* result = caches.player->LeagueResult();
    const Reward reward = result ? Reward::BuildReward(result->rewards()) : Reward();
    // Either currency is enough for the summary: 500 soft and 0 hard opens it, while 0 of both
    // closes the popup at once.
    if (reward.currency.soft <= 0 && reward.currency.hard <= 0) return Close();
    // A second tap while the summary is open must not present another one or start a second
    // closing routine.
    if (IsPresentingViewController()) return;
    auto summary = factory.CreateRewardsSummaryViewController(true);
    summary->SetRewards(reward);
    PresentViewController(std::move(summary));
    view->StartRoutine(CloseAfterRewards());
}

// Has to start after the summary is presented. Otherwise the wait would end at once and close the
// popup too early.
Engine::Routine LeagueChangeViewController::CloseAfterRewards() {
    co_await Engine::Until{[this] { return !IsPresentingViewController(); }};
    co_await Engine::EndOfFrame();
    Close();
}

void LeagueChangeViewController::Dismiss() {
    AudioManager::SendAudioEvent(LeagueChangeClosedSound);
    caches.player->AcknowledgeLeagueChanged();
}

}  // namespace Stratolance
