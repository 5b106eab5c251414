/*
 * Draws the row of player icons for one side and runs their respawn countdowns. The container
 * hands out icons by index, and an icon then counts down by itself in OnFrame until StopCountdown
 * or the end of its time.
 */
#include "match/hud/progress/UiTeamContainer.h"

#include "engine/base/Format.h"
#include "engine/world/World.h"

namespace Stratolance::Match {
namespace {
const Engine::RegisterComponents<PlayerJetIcon, UiTeamContainer> registered;
/// Alpha of a player's icon while they wait for their next jet.
constexpr float WaitingAlpha = 0.2f;
}  // namespace

// PlayerJetIcon

void PlayerJetIcon::Describe(Engine::Fields& fields) {
    fields("canvasGroup", iconGroup)("timerLabel", timerLabel)("flagImage", flagImage);
}

void PlayerJetIcon::SetCountdown(float seconds) {
    iconGroup->SetAlpha(WaitingAlpha);
    timerLabel->Owner().SetActive(true);
    waiting = true;
    // Stores the end time rather than the seconds left, so uneven frames don't add up to an error.
    countdownUntil = GetWorld().Time().Now() + double(seconds);
    SetTimer(seconds);
}

void PlayerJetIcon::StopCountdown() {
    iconGroup->SetAlpha(1);
    timerLabel->Owner().SetActive(false);
    waiting = false;
}

void PlayerJetIcon::SetTimer(float seconds) {
    const int whole = int(std::ceil(seconds));
    // Rounds up, so 4.2 shows 5, and rewrites the label when the whole second changes.
    if (std::exchange(shownSeconds, whole) != whole) timerLabel->SetText(Engine::Format("{0}<size=16>s</size>", whole));
}

void PlayerJetIcon::OnFrame() {
    if (!waiting) return;
    const float left = float(countdownUntil - GetWorld().Time().Now());
    if (left >= 0) return SetTimer(left);
    // The alpha stays low here; StopCountdown restores it.
    timerLabel->Owner().SetActive(false);
    waiting = false;
}

// UiTeamContainer

void UiTeamContainer::SetNumberOfPlayers(int count) {
    for (size_t i = 0; i < playerJetIcons.size(); ++i) playerJetIcons[i]->Owner().SetActive(int(i) < count);
}

void UiTeamContainer::SetPlayerFlag(const Engine::Sprite& sprite) {
    flagSprites.push_back(sprite);
    if (flagSprites.size() <= playerJetIcons.size()) playerJetIcons[flagSprites.size() - 1]->SetFlagSprite(sprite);
}

// Moves the icons on screen but leaves playerJetIcons as it is, so Icon still finds a player by
// the same index afterwards.
void UiTeamContainer::SortPlayers(const std::vector<int>& order) {
    for (size_t i = 0; i < order.size(); ++i) {
        if (auto icon = Icon(order[i])) icon->Owner().SetSiblingIndex(int(i));
    }
}

PlayerJetIcon* UiTeamContainer::Icon(int index) const {
    return index >= 0 && size_t(index) < playerJetIcons.size() ? playerJetIcons[size_t(index)].Get() : nullptr;
}

}  // namespace Stratolance::Match
