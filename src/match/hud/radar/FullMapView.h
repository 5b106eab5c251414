/*
 * Declares the full map's view and the controller that opens and closes it. The view owns the
 * radar, the fade and the tap subscription, while the controller decides between showing and
 * hiding by whether the map's entity is active.
 */
#pragma once

#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Tween.h"
#include "match/hud/radar/RadarSystem.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"

namespace Stratolance::Match {

/// Map of the whole battlefield. Closes when the player taps outside it.
class FullMapView final : public RegularView {
public:
    // The view fades mapGroup itself, in FadeIn and FadeOut.
    FullMapView() { fadesIn = false; }
    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }

    /// Raised with true when the map appears, and with false once it has faded out.
    Engine::Event<bool> OnCoversHud;

    void Setup(TeamComponent& playerTeam, Engine::Camera& playerCamera, RadarType radarType,
               const std::string& mapTextureId, std::function<void()> inputBlockerHandler);
    void SetShips(std::vector<Engine::Ref<Ship>> ships) { radarSystem->SetShips(std::move(ships)); }
    void FadeIn();
    void FadeOut();
    // Stays true during a fade-out, because the entity is switched off when the fade completes.
    bool IsPresented() const { return mapGroup->Owner().ActiveInHierarchy(); }

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Button> backgroundInputBlocker;
    Engine::Ref<RadarSystem> radarSystem;
    Engine::Ref<Engine::CanvasGroup> mapGroup;
    std::function<void()> inputBlockerHandler;
    // Held from FadeIn until FadeOut begins.
    Engine::Subscription backgroundTap;
    // Shared by both directions, so that starting one fade can stop the other.
    Engine::Tween fading;
};

class FullMapViewController final : public ViewControllerImplementation<FullMapView> {
public:
    void Setup(TeamComponent& playerTeam, Engine::Camera& playerCamera, RadarType radarType,
               const std::string& mapTextureId);
    void ToggleView();
    void ShowView();
    void HideView() { view->FadeOut(); }
    bool IsPresented() const { return view->IsPresented(); }
};

}  // namespace Stratolance::Match
