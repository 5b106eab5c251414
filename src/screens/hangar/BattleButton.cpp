#include "screens/hangar/BattleButton.h"

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<BattleButton> registeredBattleButton;
}

void BattleButton::Setup(double softMultiplier, double xpMultiplier) {
    const bool hasBonus = softMultiplier > 1 || xpMultiplier > 1;
    constexpr float RoomForBonus = 18;
    containerWithBonus->SetActive(hasBonus);
    buttonText->GetRect().SetAnchoredPosition({0, hasBonus ? RoomForBonus : 0});
    std::string text = Dravo::LocalizationManager::GetLocalizedStringWithPreprocessing(
                           "rewards", Dravo::LocalizationPreprocess::AllUpperCase) + ":";
    const auto add = [&](double multiplier, const char* icon) {
        if (multiplier > 1) text += " " + FormatUtils::FormatDecimal(multiplier, 2) + "x" + TextUtils::GetIconMesh(icon);
    };
    add(softMultiplier, TextUtils::IconSoft);
    add(xpMultiplier, TextUtils::IconXp);
    bonusText->SetText(text);
}

void BattleButton::Describe(Engine::Fields& fields) {
    fields("button", button)("buttonText", buttonText)("bonusText", bonusText)("containerWithBonus", containerWithBonus);
}

}  // namespace Stratolance
