/*
 * Shows the jet's enhancements and lets the player activate them. The views copy no state: they
 * keep an enhancement's id and ask JetEnhancementSystem for its slot in each frame, while a click
 * goes to InputComponent. Icons of active enhancements are switched by the system's events
 * instead. EnhancementsView connects the menu button with both panels, and its Setup has to run
 * before anything is updated, as OnFrame does nothing without a system.
 */
#include "match/hud/controls/EnhancementViews.h"

#include "core/audio/AudioManager.h"
#include "core/audio/FeedbackManager.h"
#include "engine/base/Format.h"
#include "match/hud/display/Seconds.h"

namespace Stratolance::Match {

using State = EnhancementComponent::State;

namespace {
const Engine::RegisterComponents<EnhancementButton, EnhancementsPanelView, ActiveEnhancementView,
                                 ActiveEnhancementsPanelView, EnhancementsMenuButton, EnhancementsView>
    registered;

// An unknown id gives an empty sprite. Callers test for it and skip the Setup of that button or
// icon.
Engine::Sprite IconOf(const ConsumableCollection& consumables, const std::string& id) {
    auto consumable = consumables.GetById(id);
    return consumable ? Engine::Sprite(consumable->consumableDisplayInfo->Icon()) : Engine::Sprite();
}
}  // namespace

// EnhancementButton

void EnhancementButton::Describe(Engine::Fields& fields) {
    fields("button", button)("icon", icon)("cooldownText", cooldownText)("amountText", amountText);
}

void EnhancementButton::Setup(InputComponent& input, JetEnhancementSystem& system, std::string enhancementId,
                              const Engine::Sprite& sprite) {
    inputComponent = &input;
    enhancementSystem = &system;
    id = std::move(enhancementId);
    icon->SetPicture(sprite);
    click = button->OnClick.Subscribe([this] { HandleClick(); });
}

void EnhancementButton::HandleClick() {
    auto slot = enhancementSystem->GetSlot(id);
    // The slot is read before the activation can change it. Only a usable enhancement is felt as a
    // haptic, but the request below is sent in either case.
    if (slot && slot->state == State::Ready && slot->amount > 0)
        FeedbackManager::PlayHaptic(Engine::HapticPreset::Selection);
    inputComponent->ActivateEnhancement(id);
}

void EnhancementButton::OnFrame() {
    auto slot = enhancementSystem ? enhancementSystem->GetSlot(id) : nullptr;
    if (!slot) return;
    const bool ready = slot->state == State::Ready && slot->amount > 0;
    button->SetInteractable(ready);
    // The cooldown starts when the effect ends.
    const auto& times = slot->enhancement;
    // The timer counts the ticks since the current state began, so the effect's time is added only
    // while it lasts. With an effect of 5 seconds and a cooldown of 20, the button shows 23 two
    // seconds after activation, and 18 two seconds after the effect has ended.
    const int64_t total = times.cooldownTime + (slot->state == State::Active ? times.effectTime : 0);
    // A slot that is ready or used up has nothing to wait for. Its 0 hides the text below.
    const int seconds = ready || slot->amount < 1 ? 0 : SecondsOfTicks(Clock::ToTicks(float(total)) - slot->timer);
    // Both remembered values start at -1, so the first frame writes the texts. Later they are
    // formatted again only when a number changes.
    if (seconds != shownSeconds) {
        shownSeconds = seconds;
        cooldownText->Owner().SetActive(seconds > 0);
        cooldownText->SetText(Engine::Format("{0}", seconds));
    }
    if (slot->amount != shownAmount) {
        shownAmount = slot->amount;
        amountText->SetText(Engine::Format("{0}", shownAmount));
    }
    SetIconAlpha(ready ? ReadyIconAlpha : CooldownIconAlpha);
}

void EnhancementButton::SetIconAlpha(float alpha) {
    const float before = icon->Alpha();
    // The sound belongs to the end of the cooldown. OnFrame passes only 0.5 or 1, so an icon below
    // 1 that gets another value has just become ready. The way from 1 to 0.5 is silent, and so are
    // frames that repeat 0.5. The old alpha must therefore be read before SetColor.
    if (before < 1 && before != alpha && enhancementSystem && enhancementSystem->Enabled()) {
        AudioManager::SendAudioEvent(AudioEvents::SfxEnhancementCooldown);
    }
    icon->SetColor(Engine::Color::White.WithAlpha(alpha));
}

// EnhancementsPanelView

void EnhancementsPanelView::Setup(InputComponent& input, JetEnhancementSystem& system,
                                  const ConsumableCollection& consumables) {
    auto& slots = system.Slots();
    // Button i belongs to slot i, which Fire relies on, too. Buttons without a slot are hidden,
    // and slots beyond the last button get none.
    for (size_t i = 0; i < buttons.size(); ++i) {
        if (i >= slots.size()) {
            buttons[i]->SetVisibility(false);
        } else if (auto icon = IconOf(consumables, slots[i].enhancement.id)) {
            buttons[i]->SetVisibility(true);
            buttons[i]->Setup(input, system, slots[i].enhancement.id, icon);
        }
    }
}

void EnhancementsPanelView::Fire(int slotIndex) {
    if (slotIndex < 0 || size_t(slotIndex) >= buttons.size()) return;
    auto& button = buttons[size_t(slotIndex)];
    // The button's own entity is asked, not the panel's: Setup has hidden the buttons that have no
    // slot.
    if (button && button->Owner().ActiveSelf()) button->SimulateClick();
}

// Active enhancements

void ActiveEnhancementView::Setup(JetEnhancementSystem& system, std::string enhancementId,
                                  const Engine::Sprite& sprite) {
    enhancementSystem = &system;
    id = std::move(enhancementId);
    icon->SetPicture(sprite);
}

void ActiveEnhancementView::OnEnable() {
    // An icon that appears again would otherwise start with the clock of its last use until the
    // next OnFrame.
    clockImage->SetFillAmount(0);
}

void ActiveEnhancementView::OnFrame() {
    auto slot = enhancementSystem ? enhancementSystem->GetSlot(id) : nullptr;
    if (!slot) return;
    const int ticks = Clock::ToTicks(float(slot->enhancement.effectTime));
    // Halfway through an effect the clock is filled to 0.5. The test for ticks prevents a division
    // by zero for effects without a duration.
    clockImage->SetFillAmount(slot->state == State::Active && ticks > 0 ? float(slot->timer) / float(ticks) : 0);
}

void ActiveEnhancementsPanelView::Setup(JetEnhancementSystem& system, const ConsumableCollection& consumables) {
    enhancementIds.clear();
    for (auto& slot : system.Slots()) enhancementIds.push_back(slot.enhancement.id);
    for (size_t i = 0; i < items.size(); ++i) {
        // Icons start hidden and appear when the system reports an activation.
        items[i]->Owner().SetActive(false);
        if (i >= enhancementIds.size()) continue;
        if (auto icon = IconOf(consumables, enhancementIds[i])) items[i]->Setup(system, enhancementIds[i], icon);
    }
    // Without this, a second Setup would leave the old handlers in place beside the new ones.
    subscriptions.Clear();
    subscriptions +=
        system.OnEnhancementActivated.Subscribe([this](const std::string& id, IEnhancementEffect*) { Show(id, true); });
    subscriptions += system.OnEnhancementDeactivated.Subscribe(
        [this](const std::string& id, IEnhancementEffect*) { Show(id, false); });
}

void ActiveEnhancementsPanelView::Show(const std::string& id, bool shown) {
    // Ids and items are paired by their index, so only the part that both lists have can be
    // searched.
    for (size_t i = 0; i < std::min(enhancementIds.size(), items.size()); ++i) {
        if (enhancementIds[i] == id) items[i]->Owner().SetActive(shown);
    }
}

// Enhancements menu

void EnhancementsMenuButton::Describe(Engine::Fields& fields) {
    fields("button", button)("buttonBg", buttonBg)("icon", icon)("amount", amount);
    fields("activeColor", activeColor)("idleColor", idleColor)("activeBg", activeBg)("idleBg", idleBg);
    fields("activeIcon", activeIcon)("idleIcon", idleIcon);
}

void EnhancementsMenuButton::Setup(std::function<void()> onClick) {
    click = button->OnClick.Subscribe(std::move(onClick));
    // Applies the pictures and the colour for the current state, so the button looks right before
    // the first click.
    SetActiveState(active);
}

void EnhancementsMenuButton::SetActiveState(bool value) {
    active = value;
    icon->SetPicture(active ? activeIcon : idleIcon);
    buttonBg->SetPicture(active ? activeBg : idleBg);
    amount->SetColor(active ? activeColor : idleColor);
}

void EnhancementsMenuButton::SetAmount(int value) {
    // exchange stores the new amount and returns the old one, so the text is written only on a
    // change, although OnFrame of EnhancementsView calls this in every frame.
    if (std::exchange(shownAmount, value) != value) amount->SetText(Engine::Format("{0}", value));
}

void EnhancementsView::Describe(Engine::Fields& fields) {
    fields("button", button)("buttonsPanelView", buttonsPanelView);
    fields("activeEnhancementsPanelView", activeEnhancementsPanelView);
}

void EnhancementsView::Setup(InputComponent& input, JetEnhancementSystem& system,
                             const ConsumableCollection& consumables) {
    enhancementSystem = &system;
    button->Setup([this] {
        // Panel and button each flip a state of their own. They must agree before the first click,
        // or the button would look active while the panel is closed.
        buttonsPanelView->Toggle();
        button->ToggleActiveState();
    });
    buttonsPanelView->Setup(input, system, consumables);
    activeEnhancementsPanelView->Setup(system, consumables);
}

void EnhancementsView::HideButtonsPanel() {
    // Sets both states instead of flipping them, so it can be called when the panel is already
    // closed.
    buttonsPanelView->Hide();
    button->SetInactiveState();
}

void EnhancementsView::OnFrame() {
    if (!enhancementSystem) return;
    button->SetAmount(enhancementSystem->TotalAmount());
    button->SetInteractable(enhancementSystem->Enabled());
    // Only the panel as a whole is switched here. The icons in it follow the events in
    // ActiveEnhancementsPanelView.
    activeEnhancementsPanelView->SetVisibility(enhancementSystem->HasActiveEnhancements());
}

void EnhancementsPanelView::Describe(Engine::Fields& fields) {
    fields("buttons", buttons);
}
void ActiveEnhancementView::Describe(Engine::Fields& fields) {
    fields("clockImage", clockImage)("icon", icon);
}
void ActiveEnhancementsPanelView::Describe(Engine::Fields& fields) {
    fields("items", items);
}

}  // namespace Stratolance::Match
