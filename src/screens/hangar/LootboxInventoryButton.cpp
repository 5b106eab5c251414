/*
 * Shows the state of a lootbox on a button with a small text tray: ready to open, unlocking with a
 * countdown, or idle. The three Setup methods choose the state and pass style and text to
 * ShowTray. They also set unlocksAt, which tells OnFixedStep whether there is a countdown to
 * refresh.
 */
#include "screens/hangar/LootboxInventoryButton.h"

#include "core/audio/AudioManager.h"
#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "libs/clock/AppDateTime.h"
#include "libs/localization/CapitalText.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance {
namespace {

const Engine::RegisterComponents<LootboxInventoryButton> registered;

std::string UnlockCountdown(Engine::DateTime unlocksAt) {
    return TextUtils::GetIconMesh(TextUtils::IconClock) + " " +
           FormatUtils::TimeSpanShort(unlocksAt - AppDateTime::UtcNow());
}

}  // namespace

void LootboxInventoryButton::SetupOpen() {
    // A default time means no countdown. Otherwise OnFixedStep could overwrite the label with the
    // time left from an earlier unlocking state.
    unlocksAt = {};
    ShowTray("button-green", CapitalText("openExclamation"));
}

void LootboxInventoryButton::SetupUnlocking(Engine::DateTime unlockTime) {
    unlocksAt = unlockTime;
    ShowTray("nav", UnlockCountdown(unlocksAt));
}

void LootboxInventoryButton::SetupIdle() {
    unlocksAt = {};
    ShowTray("nav", "");
}

// Empty text hides the tray, which is how SetupIdle gets a plain button.
void LootboxInventoryButton::ShowTray(const char* style, const std::string& text) {
    button->SetStyle(style);
    rightTrayPanel->SetActive(!text.empty());
    rightTrayText->SetText(text);
}

void LootboxInventoryButton::OnFixedStep() {
    // Once the time has passed, the text is no longer updated. The button doesn't change to the
    // open state by itself; that takes a call to SetupOpen.
    if (unlocksAt != Engine::DateTime() && unlocksAt >= AppDateTime::UtcNow()) {
        rightTrayText->SetText(UnlockCountdown(unlocksAt));
    }
}

void LootboxInventoryButton::OnCreate() {
    button->OnClick.Add([this] {
        OnClickAction();
        AudioManager::SendAudioEvent(AudioEvents::SfxGeneralButton);
    });
}

void LootboxInventoryButton::Describe(Engine::Fields& fields) {
    fields("button", button)("rightTrayPanel", rightTrayPanel)("rightTrayText", rightTrayText);
    fields("supplyRushHighlight", supplyRushHighlight)("badge", badge);
}

}  // namespace Stratolance
