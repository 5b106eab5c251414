/*
 * Counts down to the next jet and handles the button that skips the wait. Setup or SetupPractice
 * decides whether skipping is free, SetTimer starts the countdown, and OnFrame lowers it and
 * raises OnCountdown whenever the whole second changes. RespawnSfx listens to that event to play
 * its sound. The button raises OnInstantRespawnClick, while the key either clicks the button or,
 * if the respawn costs money, raises OnPaidRespawnKey.
 */
#include "match/hud/death/RespawnView.h"

#include "core/audio/AudioManager.h"
#include "core/audio/FeedbackManager.h"
#include "core/input/ControllerInputManager.h"
#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/economy/PurchasableData.h"
#include "engine/ui/Pointer.h"
#include "libs/localization/CapitalText.h"

namespace Stratolance::Match {
namespace {
const Engine::RegisterComponents<RespawnView, RespawnSfx> registered;
}  // namespace

// RespawnView

void RespawnView::Describe(Engine::Fields& fields) {
    fields("respawnViewContainer", respawnViewContainer)("timerText", timerText)("instantRespawn", instantRespawn);
    fields("instantRespawnPrice", instantRespawnPrice)("countdown", countdown)("lastJetLost", lastJetLost);
}

void RespawnView::Setup(const Product& instantRespawnPurchase, int tier) {
    const Price& price = instantRespawnPurchase.price;
    const int64_t value = price.Value(tier);
    isFree = value == 0;
    // SetupPractice may have hidden the price before.
    instantRespawnPrice->Owner().SetActive(true);
    instantRespawnPrice->SetText(value == 0 ? CapitalText("free")
                                            : TextUtils::GetCurrencyIcon(price.Currency().type) + " " +
                                                  FormatUtils::FormatInteger(value));
}

void RespawnView::SetupPractice() {
    isFree = true;
    instantRespawnPrice->Owner().SetActive(false);
}

// Undoes what ShowLastJetLost and an earlier click on the button have changed.
void RespawnView::Show(bool instantRespawnEnabled) {
    respawnViewContainer->SetActive(true);
    countdown->SetActive(true);
    lastJetLost->Owner().SetActive(false);
    instantRespawn->SetInteractable(instantRespawnEnabled);
    // The player may still be clicking to fire the gun.
    Engine::InterfaceInput::Of(GetWorld()).LetSettle(instantRespawn->Owner());
}

void RespawnView::ShowLastJetLost() {
    respawnViewContainer->SetActive(true);
    countdown->SetActive(false);
    lastJetLost->Owner().SetActive(true);
}

void RespawnView::HandleInstantRespawn() {
    FeedbackManager::PlayRespawnButton();
    instantRespawn->SetInteractable(false);  // prevents paying twice
    // Raised last, so a listener that calls Show can enable the button again.
    OnInstantRespawnClick();
}

void RespawnView::OnEnable() {
    RegularView::OnEnable();
    subscriptions += instantRespawn->OnClick.Subscribe([this] { HandleInstantRespawn(); });
    auto& actions = ControllerInputManager::Instance()->PlayerInputActions().GameplayUI;
    subscriptions += actions.TakeUIAction.OnPerformed.Subscribe([this](const Engine::InputAction&) {
        // The key counts only while the button could be clicked as well: countdown on screen,
        // button enabled, no other screen on top.
        if (!countdown->ActiveInHierarchy() || !instantRespawn->CanInteract() || IsCovered()) return;
        // A free respawn goes through the button's own click, so it gets the same sound and the
        // same lock as the pointer. A paid one leaves the button enabled.
        isFree ? instantRespawn->Click() : OnPaidRespawnKey();
    });
}

void RespawnView::OnDisable() {
    RegularView::OnDisable();
    // Without this, the next OnEnable would add a second set of handlers, and one click would be
    // handled twice.
    subscriptions.Clear();
}

void RespawnView::SetTimer(float value) {
    timer = value;
    // Shows the new time at once but leaves lastValue alone, so OnCountdown is still left to
    // OnFrame.
    timerText->SetText(Engine::Format("{0}", int(std::ceil(value))));
}

void RespawnView::OnFrame() {
    timer = std::max(timer - GetWorld().Time().Delta(), 0.0f);
    // Rounds up: 2.1 seconds read as 3, and 0 appears only when the time is over.
    const int seconds = int(std::ceil(timer));
    // Stores the new second and compares the old one in one step. As lastValue starts at -1, the
    // first frame gets through.
    if (std::exchange(lastValue, seconds) == seconds) return;
    timerText->SetText(Engine::Format("{0}", seconds));
    OnCountdown(seconds, respawnViewContainer->ActiveSelf() && countdown->ActiveSelf());
}

// RespawnSfx

void RespawnSfx::OnEnable() {
    subscription = Owner().GetInParents<RespawnView>(true)->OnCountdown.Subscribe([](int seconds, bool visible) {
        // 0 is excluded, so the moment of the respawn itself is silent.
        if (visible && seconds >= 1 && seconds <= 3) AudioManager::SendAudioEvent(AudioEvents::SfxDeathCount);
    });
}

}  // namespace Stratolance::Match
