/*
 * Runs the button for the jet's countermeasure. In each frame, OnFrame copies the amount from
 * CountermeasureComponent, looks up the countermeasure's type until it is known, and then updates
 * the button in one of two ways: by the missiles that follow the jet, or by the times of immunity
 * and cooldown. Clicks go to InputComponent and are reported by OnFlareUsed. Setup must come
 * first, and the consumables passed to it must outlive the button, which keeps only a pointer.
 */
#include "match/hud/controls/FlareButton.h"

#include "core/audio/FeedbackManager.h"
#include "data/RemoteConfigCollection.h"
#include "data/match/CountermeasureData.h"
#include "engine/base/Format.h"
#include "match/hud/display/Seconds.h"
#include "match/jets/scene/MatchContext.h"
#include "match/jets/state/MissileComponent.h"

namespace Stratolance::Match {

using Engine::Color;

namespace {
const Engine::RegisterComponents<FlareButton> registered;
constexpr Color Green{0, 1, 0, 1};
}  // namespace

void FlareButton::Describe(Engine::Fields& fields) {
    fields("button", button)("buttonBg", buttonBg)("icon", icon)("amountText", amountText)("cooldownText",
                                                                                           cooldownText);
    fields("highlight", highlight)("baseBg", baseBg)("normalBg", normalBg)("highlightBg", highlightBg);
    fields("disabledColor", disabledColor);
}

void FlareButton::Setup(const ConsumableCollection& consumables, InputComponent& input,
                        CountermeasureComponent& component, TargetableComponent& jet) {
    consumableCollection = &consumables;
    inputComponent = &input;
    countermeasureComponent = &component;
    targetableComponent = &jet;
    // Drops the handler of an earlier Setup, so that one click doesn't use the countermeasure
    // twice.
    subscriptions.Clear();
    subscriptions += button->OnClick.Subscribe([this] { HandleButtonClick(); });
}

void FlareButton::SetAmount(int amount) {
    amountText->SetText(Engine::Format("{0}", amount));
}

void FlareButton::SetIcon(const Engine::Sprite& sprite) {
    if (sprite) icon->SetPicture(sprite);
}

void FlareButton::Fire() {
    button->Click();
}

void FlareButton::HandleButtonClick() {
    // UpdateFlare enables the button by missiles alone, so a click can come during the cooldown.
    // It then gives no haptic, but the request and the event still go out. The test comes first
    // because using the countermeasure may start the cooldown.
    if (countermeasureComponent->cooldownTimeInTicks < 1) FeedbackManager::PlayHaptic(Engine::HapticPreset::Selection);
    inputComponent->UseCountermeasure();
    OnFlareUsed();
}

/// Looks up the countermeasure, whose catalogue may arrive after Setup.
void FlareButton::LazySetup() {
    auto consumable = consumableCollection->GetById(countermeasureComponent->countermeasureId);
    // The type stays empty, so OnFrame tries again in the next frame.
    if (!consumable) return;
    archetype = consumable->archetype;
    SetIcon(consumable->consumableDisplayInfo->FlatIcon());
    auto countermeasure = MatchConfigs().PlayerCountermeasure().Get(consumable->id);
    maxDistance = countermeasure ? countermeasure->maxDistance : 0;
}

void FlareButton::OnFrame() {
    if (!countermeasureComponent || !targetableComponent) return;
    const int amount = countermeasureComponent->amount;
    if (std::exchange(knownAmount, amount) != amount) SetAmount(amount);
    // Comes before EffectOf, so that a type found now already counts in this frame. Without an
    // effect, both comparisons below are false and the button keeps its look.
    if (archetype.empty()) LazySetup();
    const std::optional<CountermeasureEffect> effect = CountermeasureType::EffectOf(archetype);
    if (effect == CountermeasureEffect::Deflect) UpdateFlare();
    if (effect == CountermeasureEffect::Hide) UpdateChaff();
}

void FlareButton::ShowSeconds(int ticks, Color color) {
    const int seconds = SecondsOfTicks(ticks);
    if (seconds == shownSeconds) return;
    shownSeconds = seconds;
    cooldownText->Owner().SetActive(seconds > 0);
    cooldownText->SetText(Engine::Format("{0}", seconds));
    cooldownText->SetColor(color);
}

void FlareButton::ShowBackground(const Engine::Sprite& sprite) {
    if (buttonBg->GetPicture() != sprite) buttonBg->SetPicture(sprite);
}

void FlareButton::UpdateFlare() {
    ShowSeconds(countermeasureComponent->cooldownTimeInTicks, Color::White);
    const MissileComponent* missile = targetableComponent->ClosestMissile();
    // Being in range only changes the look. With a range of 800 metres, a missile predicted at
    // 1000 enables the button, and one at 700 also lights it up. The pointer is tested first,
    // since there may be no missile.
    const bool inRange =
        missile && Distance(missile->PredictedPosition(), targetableComponent->Owner().Position()) <= maxDistance;
    highlight->SetActive(inRange);
    button->SetInteractable(missile != nullptr);
    ShowBackground(inRange ? highlightBg : normalBg);
    icon->SetColor(missile ? Color::White : disabledColor);
}

void FlareButton::UpdateChaff() {
    const int immunity = countermeasureComponent->immunityTimeInTicks;
    const int cooldown = countermeasureComponent->cooldownTimeInTicks;
    highlight->SetActive(false);
    // Immunity goes before cooldown when both are running: its seconds are shown in green, and the
    // cooldown's seconds follow in white once it has ended.
    if (immunity > 0) {
        ShowSeconds(immunity, Green);
    } else {
        ShowSeconds(cooldown, Color::White);
    }
    // Half brightness during immunity, three quarters during the rest of the cooldown, and full
    // when the button can be used again. Missiles play no part here, unlike in UpdateFlare.
    const float brightness = immunity > 0 ? 0.5f : cooldown > 0 ? 0.75f : 1;
    button->SetInteractable(immunity < 1 && cooldown < 1);
    ShowBackground(baseBg);
    icon->SetColor({brightness, brightness, brightness, 1});
    buttonBg->SetColor({brightness, brightness, brightness, 1});
    amountText->SetAlpha(brightness);
}

}  // namespace Stratolance::Match
