/*
 * Connects the missile controls on the HUD with the jet's launchers. Presses travel through the
 * input component, while the selected slot is kept in the reload component, which this code both
 * reads and sets. Changes of the slots arrive as an event; ammunition, charges and target lock are
 * instead polled in OnFrame, which does nothing until Setup has supplied the components.
 */
#include "match/hud/controls/MissileButtonView.h"

#include "core/audio/AudioManager.h"
#include "core/audio/FeedbackManager.h"
#include "engine/base/Format.h"

namespace Stratolance::Match {

using Engine::Color;

namespace {
const Engine::RegisterComponents<MissileSwitchView, MissileButtonView, MissileNameSubView> registered;

constexpr Color Grey{0.5f, 0.5f, 0.5f, 1};
/// Fill amount of a loaded launcher, whose image is half a circle.
constexpr float FullCharge = 0.5f;
/// Seconds since the last change of target. This value lets aim assist choose another target at once.
constexpr float LongEnough = 9999;
}  // namespace

void MissileSwitchView::Describe(Engine::Fields& fields) {
    fields("missileSwapButton", missileSwapButton)("secondaryMissileImage", secondaryMissileImage);
    fields("secondaryMissileSwitchImage", secondaryMissileSwitchImage);
}

void MissileButtonView::Describe(Engine::Fields& fields) {
    fields("missileLaunchButton", missileLaunchButton)("buttonImage", buttonImage)("missileImage", missileImage);
    fields("overlayImage", overlayImage)("lockImage", lockImage)("chargeImages", chargeImages)("ammoText", ammoText);
    fields("textColor", textColor);
}

// Clearing the subscriptions first lets Setup run again for other components without handling a
// press twice. The last call applies the slots that exist already, since the event reports only
// later changes.
void MissileButtonView::Setup(InputComponent& input, MissileReloadComponent& missileReload, TargetComponent& target,
                              JetMissileSystem& missileSystem, MissileSwitchView& switchView,
                              std::function<void()> onSwap) {
    inputComponent = &input;
    missileReloadComponent = &missileReload;
    targetComponent = &target;
    jetMissileSystem = &missileSystem;
    missileSwitch = &switchView;
    swapMissileClickCallback = std::move(onSwap);
    subscriptions.Clear();
    subscriptions += missileReload.OnSlotsChanged.Subscribe([this] { HandleSlotsChanged(); });
    subscriptions += missileLaunchButton->OnClick.Subscribe([this] { HandleLaunchPressed(); });
    subscriptions += missileSwitch->missileSwapButton->OnClick.Subscribe([this] { ChangeMissile(); });
    subscriptions += missileSystem.OnShot.Subscribe(
        [this](MissileComponent&, int32_t) { targetComponent->timeUnlocking = LongEnough; });
    HandleSlotsChanged();
}

// Keeps both indices within the slots. If slot 3 is selected and two slots remain, 3 % 2 selects
// slot 1. The return for an empty list must come before the remainders, which would divide by
// zero.
void MissileButtonView::HandleSlotsChanged() {
    const int count = int(missileReloadComponent->Slots().size());
    missileSwitch->missileSwapButton->Owner().SetActive(count > 1);
    if (count == 0) return Owner().SetActive(false);
    const int current = missileReloadComponent->CurrentSlotIndex();
    if (current >= count) missileReloadComponent->SetCurrentSlotIndex(current % count);
    nextSlotIndex %= count;
}

// The request is passed on even if no missile is ready. Only the haptic effect depends on
// readyToShoot, which dates from the last update in OnFrame.
void MissileButtonView::HandleLaunchPressed() {
    if (readyToShoot) FeedbackManager::PlayHaptic(Engine::HapticPreset::Selection);
    inputComponent->ShootMissile(missileReloadComponent->CurrentSlotIndex());
    OnMissileButtonPressed();
}

void MissileButtonView::Fire() {
    missileLaunchButton->Click();
}

// Goes round in a circle: with three slots and slot 2 selected, slot 0 follows and nextSlotIndex
// becomes 1. Both indices are updated before the callback runs, so it can read the new selection.
void MissileButtonView::ChangeMissile() {
    const int count = int(missileReloadComponent->Slots().size());
    if (count == 0) return;
    const int slot = (missileReloadComponent->CurrentSlotIndex() + 1) % count;
    missileReloadComponent->SetCurrentSlotIndex(slot);
    nextSlotIndex = (slot + 1) % count;
    inputComponent->ChangeMissile(slot);
    if (swapMissileClickCallback) swapMissileClickCallback();
}

void MissileButtonView::ChangeMissileIconAndColor(const Engine::Sprite& sprite, Color color) {
    missileImage->SetPicture(sprite);
    overlayImage->SetColor(color.WithAlpha(0.4f));
    // Stored only; OnFrame applies it to the text, dimmed while no missile is ready.
    textColor = color;
}

void MissileButtonView::ChangeSecondaryMissileIconAndColor(const Engine::Sprite& sprite, Color color) {
    missileSwitch->secondaryMissileImage->SetPicture(sprite);
    missileSwitch->secondaryMissileSwitchImage->SetColor(color);
}

void MissileButtonView::OnFrame() {
    // The exchange flips the flag and returns its old value, so updates alternate with skipped
    // frames. Before Setup, the first condition ends the test and the flag stays as it is.
    if (!missileReloadComponent || std::exchange(skipsFrame, !skipsFrame)) return;
    auto& slots = missileReloadComponent->Slots();
    const int current = missileReloadComponent->CurrentSlotIndex();
    if (current < 0 || size_t(current) >= slots.size()) return;
    const auto& slot = slots[size_t(current)];
    const int32_t tick = NetTime::Now().tick;
    readyToShoot = !slot.Empty() && missileReloadComponent->GetReadyCharge(tick);
    buttonImage->SetColor(readyToShoot ? Color::White : Grey);
    missileImage->SetColor(readyToShoot ? Color::White : Grey);
    ammoText->SetColor(readyToShoot ? textColor : textColor * 0.75f);
    lockImage->SetEnabled(readyToShoot && targetComponent->HasLock());
    ShowCharges(tick);
    ShowAmmo(slot);
}

void MissileButtonView::ShowCharges(int32_t tick) {
    auto& charges = missileReloadComponent->charges;
    for (size_t i = 0; i < chargeImages.size(); ++i) {
        float fill = 0;
        if (i < charges.size()) {
            // A charge with equal ticks counts as loaded, which also avoids dividing by zero.
            // Otherwise the fill grows with time: from tick 100 to 160, tick 130 gives 30 / 60 *
            // 0.5 = 0.25.
            const float reload = float(charges[i].readyTick - charges[i].startTick);
            fill = reload == 0
                       ? FullCharge
                       : Engine::Clamp(float(tick - charges[i].startTick) / reload * FullCharge, 0.0f, FullCharge);
        }
        // The image still holds the fill of the previous update, so this must come before
        // SetFillAmount. It is true only in the update that completes the reload, which keeps the
        // sound from repeating. The exact comparison works because the clamp returns FullCharge
        // itself once the time is up.
        const bool completed = chargeImages[i]->FillAmount() < FullCharge && fill == FullCharge;
        if (completed && jetMissileSystem->Enabled()) AudioManager::SendAudioEvent(AudioEvents::SfxMissileCooldown);
        chargeImages[i]->SetFillAmount(fill);
    }
}

void MissileButtonView::ShowAmmo(const MissileReloadComponent::Slot& slot) {
    // Unlimited ammunition gets a number of its own, so that a change from unlimited to 3
    // missiles, -1 to 3, is noticed and the text is set again.
    const int ammo = slot.infinite ? -1 : slot.ammo;
    if (ammo == shownAmmo) return;
    shownAmmo = ammo;
    ammoText->SetText(slot.infinite ? "∞" : Engine::Format("{0}", ammo));
}

void MissileNameSubView::Describe(Engine::Fields& fields) {
    fields("missileNameLabel", missileNameLabel);
}

}  // namespace Stratolance::Match
