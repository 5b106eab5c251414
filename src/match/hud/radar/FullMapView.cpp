/*
 * Opens and closes the full map with a short fade. The controller's Setup gives the view a tap
 * handler that leads back to HideView, so a tap on the background and the toggle close the map the
 * same way.
 */
#include "match/hud/radar/FullMapView.h"

#include "core/audio/AudioManager.h"

namespace Stratolance::Match {
namespace {
const Engine::RegisterComponents<FullMapView> registered;
constexpr float FullMapFadeSeconds = 0.2f;
}  // namespace

void FullMapView::Describe(Engine::Fields& fields) {
    fields("mapGroup", mapGroup)("backgroundInputBlocker", backgroundInputBlocker)("radarSystem", radarSystem);
}

void FullMapView::Setup(TeamComponent& playerTeam, Engine::Camera& playerCamera, RadarType radarType,
                        const std::string& mapTextureId, std::function<void()> onBackgroundTap) {
    radarSystem->Setup(playerTeam, playerCamera, radarType, mapTextureId, false, 0);
    inputBlockerHandler = std::move(onBackgroundTap);
    mapGroup->SetAlpha(0);
}

void FullMapView::FadeIn() {
    // Needs Setup first: calling an empty inputBlockerHandler would throw.
    backgroundTap = backgroundInputBlocker->OnClick.Subscribe([this] { inputBlockerHandler(); });
    // Stops a fade-out still in progress, whose completion would otherwise hide the map again.
    fading.Kill();
    mapGroup->Owner().SetActive(true);
    OnCoversHud(true);
    fading = Engine::Fade(*mapGroup, 1, FullMapFadeSeconds);
}

void FullMapView::FadeOut() {
    // Taps during the fade-out no longer reach the handler, so they can't restart it.
    backgroundTap.Reset();
    fading.Kill();
    fading = Engine::Fade(*mapGroup, 0, FullMapFadeSeconds);
    // The entity stays active until the fade ends, or the map would vanish at once.
    fading.OnComplete([this] {
        mapGroup->Owner().SetActive(false);
        OnCoversHud(false);
    });
}

void FullMapViewController::Setup(TeamComponent& playerTeam, Engine::Camera& playerCamera, RadarType radarType,
                                  const std::string& mapTextureId) {
    view->Setup(playerTeam, playerCamera, radarType, mapTextureId, [this] { HideView(); });
}

void FullMapViewController::ToggleView() {
    if (IsPresented()) {
        HideView();
    } else {
        ShowView();
    }
}

void FullMapViewController::ShowView() {
    AudioManager::SendAudioEvent(AudioEvents::SfxMapButton);
    view->FadeIn();
}

}  // namespace Stratolance::Match
