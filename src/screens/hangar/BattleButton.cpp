/*
 * Shows the reward bonuses on the battle button and counts down the player's own multiplier. Setup
 * writes the list of bonuses once per call. SetMultiplierPanel stores its arguments, so that
 * OnFixedStep can call it again with the same values while the remaining time shrinks.
 */
#include "screens/hangar/BattleButton.h"

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "libs/clock/AppDateTime.h"
#include "libs/localization/CapitalText.h"
#include "libs/localization/LocalizationManager.h"
#include "libs/localization/WithColon.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<BattleButton> registered;
}

void BattleButton::Setup(double softMultiplier, double xpMultiplier) {
    const bool hasBonus = softMultiplier > 1 || xpMultiplier > 1;
    constexpr float RoomForBonus = 18;
    containerWithBonus->SetActive(hasBonus);
    // Sets an absolute position, 18 with a bonus line and 0 without, so repeated calls don't add
    // up.
    buttonText->GetRect().SetAnchoredPosition({0, hasBonus ? RoomForBonus : 0});
    std::string text = Dravo::WithColon(CapitalText("rewards"));
    // Adds only multipliers above 1: with 1.5 for soft and 1 for xp, the text gets the soft part
    // alone.
    const auto add = [&](double multiplier, const char* icon) {
        if (multiplier > 1)
            text += " " + FormatUtils::FormatDecimal(multiplier, 2) + "x" + TextUtils::GetIconMesh(icon);
    };
    add(softMultiplier, TextUtils::IconSoft);
    add(xpMultiplier, TextUtils::IconXp);
    bonusText->SetText(text);
}

void BattleButton::SetMultiplierPanel(double multiplier, Engine::DateTime activeUntil) {
    multiplierFactor = multiplier;
    multiplierActiveUntil = activeUntil;
    const Engine::TimeSpan left = activeUntil - AppDateTime::UtcNow();
    const bool active = multiplier > 1 && left > Engine::TimeSpan();
    multiplierPanel->SetActive(active);
    if (!active) {
        // The default value makes OnFixedStep return at once, so an expired panel isn't updated
        // again until a new multiplier is set.
        multiplierActiveUntil = {};
        return;
    }
    multiplierText->SetText(FormatUtils::FormatDecimal(multiplier, 1) + "x" +
                            TextUtils::GetIconMesh(TextUtils::IconBonusRewards) + " " + CapitalText("rewards") + " " +
                            TextUtils::GetIconMesh(TextUtils::IconClock, true) + " " +
                            FormatUtils::TimeSpanShort(left));
}

void BattleButton::OnFixedStep() {
    if (multiplierActiveUntil == Engine::DateTime()) return;
    const int64_t second = int64_t(GetWorld().Time().Now());
    // Redraws only in the first step of a new second. Going from 41.98 to 42.00, exchange stores
    // 42 and returns 41, which differ; at 42.02 it returns 42 and nothing happens.
    if (std::exchange(shownSecond, second) != second) SetMultiplierPanel(multiplierFactor, multiplierActiveUntil);
}

void BattleButton::Describe(Engine::Fields& fields) {
    fields("button", button)("buttonText", buttonText)("bonusText", bonusText)("containerWithBonus",
                                                                               containerWithBonus);
    fields("multiplierPanel", multiplierPanel)("multiplierText", multiplierText);
}

}  // namespace Stratolance
