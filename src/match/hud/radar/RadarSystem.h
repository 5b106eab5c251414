#pragma once

#include <memory>
#include <string>

#include "core/preferences/Settings.h"
#include "engine/ui/Pointer.h"
#include "match/hud/display/PlayerHudSubView.h"
#include "match/jets/state/Identity.h"

namespace Engine {
class Camera;
}

namespace Stratolance::Match {

/// A small map with everything that has a RadarEntity. It zooms so that the nearest of them stay on it.
class RadarSystem final : public PlayerHudSubView, public Engine::IPointerClick {
public:
    /// Touched.
    Engine::Event<> OnClick;

    /// The zone is a circle around the middle of the map, which may be drawn. Throws std::out_of_range when there is no
    /// such map.
    void Setup(TeamComponent& playerTeam, Engine::Camera& playerCamera, RadarType radarType,
               const std::string& mapTextureId, bool battleZoneEnabled, float battleZoneRadius);

    RadarSystem();
    ~RadarSystem() override;
    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnDestroy() override;
    void OnFrame() override;
    void OnPointerClick(const Engine::PointerData&) override { OnClick(); }

private:
    class Display;
    std::unique_ptr<Display> display;
};

}  // namespace Stratolance::Match
