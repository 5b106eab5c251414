/*
 * Runs a screen that leaves the aircraft in view and adds just the player's name, rank and
 * aircraft name. The controller turns the hangar camera when it is constructed, fills the view in
 * Present and sets the menu's audio state, which Dismiss sets back. In the view, a click on the
 * transparent button fades in the close button for a short time.
 */
#include "screens/hangar/ScreenshotViewController.h"

#include "core/audio/AudioManager.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/progress/RankData.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/clans/MetagameClanCache.h"
#include "screens/hangar/scene/HangarController.h"

namespace Stratolance {

const Engine::RegisterComponents<ScreenshotView> registered;

void ScreenshotView::Describe(Engine::Fields& fields) {
    fields("transparentButton", transparentButton)("closeButtonCanvas", closeButtonCanvas)("closeButton", closeButton);
    fields("playerNameView", playerNameView)("rankName", rankName)("aircraftName", aircraftName);
}

void ScreenshotView::OnEnable() {
    RegularView::OnEnable();
    // The close button starts invisible, whatever alpha an earlier showing left behind.
    closeButtonCanvas->SetAlpha(0);
    click = transparentButton->OnClick.Subscribe([this] { ShowCloseButton(); });
}

void ScreenshotView::OnDisable() {
    RegularView::OnDisable();
    click = {};
}

void ScreenshotView::ShowCloseButton() {
    constexpr float FadeSeconds = 0.333f, VisibleSeconds = 2;
    // exchange sets the flag and returns its old value, so clicks during the animation neither
    // restart nor prolong it. One run takes 0.333 + 2 + 0.333, or about 2.67 seconds. The last
    // step of the sequence clears the flag, without which no later click would show the button.
    if (std::exchange(isAnimating, true)) return;
    Engine::Sequence()
        .Append(Engine::Fade(*closeButtonCanvas, 1, FadeSeconds))
        .Wait(VisibleSeconds)
        .Append(Engine::Fade(*closeButtonCanvas, 0, FadeSeconds))
        .Call([this] { isAnimating = false; });
}

void ScreenshotView::Setup(const std::string& playerName, const std::string& clanTag, bool hasDivAduz,
                           const Engine::Sprite& flag, const std::string& rankText, const Engine::Sprite& rankSprite,
                           const std::string& aircraft) {
    playerNameView->Setup(playerName, hasDivAduz, clanTag, flag, rankSprite);
    rankName->SetText(rankText);
    aircraftName->SetText(aircraft);
}

ScreenshotViewController::ScreenshotViewController(const ScreenServices& services) : ScreenServices(services) {
    // Without a hangar the screen still opens, but no camera moves.
    if (HangarController* hangar = HangarController::Find()) hangar->CameraFocusManager->ChangeFocusToScreenshotView();
}

void ScreenshotViewController::Present() {
    CloseOnClick({view->closeButton});
    const MetagamePlayerCache& player = *caches.player;
    // Both the rank and the aircraft can be null. Their texts are then empty, and the rank gets an
    // empty sprite.
    const Rank* rank = player.Rank();
    const Aircraft* aircraft = configs.Aircrafts().GetAircraftById(caches.aircrafts->SelectedAircraftId());
    view->Setup(player.Name(), caches.clan->Tag(), player.HasDivAduzPass(),
                Engine::Sprite(collections.flags.GetByCountryCode(player.CountryCode()).Sprite()),
                rank ? rank->AbbreviationDisplay() : "", rank ? Engine::Sprite(rank->Sprite()) : Engine::Sprite(),
                aircraft ? aircraft->GetNameLocalized() : "");
    AudioManager::SetStateForEvent(AudioManager::StateMenuName, AudioManager::StateMenuHangar);
}

void ScreenshotViewController::Dismiss() {
    // Counterpart of the last step in Present. Both must use the same state name, or the menu
    // would keep the hangar's audio state after this screen.
    AudioManager::SetStateForEvent(AudioManager::StateMenuName, AudioManager::StateMenuNormal);
}

void ScreenshotViewController::Back() {
    AudioManager::SendAudioEvent(AudioEvents::ScreenClose);
    PresentHangar(*this);
}

}  // namespace Stratolance
