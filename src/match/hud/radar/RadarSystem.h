#pragma once

#include <vector>

#include "core/preferences/Settings.h"
#include "data/aircraft/AircraftAttributes.h"
#include "engine/ui/Pointer.h"
#include "libs/pools/ObjectPool.h"
#include "match/hud/display/PlayerHudSubView.h"
#include "match/hud/radar/MapTextures.h"
#include "match/hud/radar/RadarMap.h"
#include "match/hud/radar/RadarPin.h"

namespace Engine {
class Camera;
}

namespace Stratolance::Match {

/// Small map that shows everything with a RadarEntity. It zooms to keep the nearest entities visible.
class RadarSystem final : public PlayerHudSubView, public Engine::IPointerClick {
public:
    /// Limits of the zoom, in UI units per metre.
    static constexpr FloatRange Scale{0.01f, 0.1f};
    /// Number of nearest pins that the zoom tries to keep visible.
    static constexpr size_t PinsDesired = 4;

    /// Raised when the player touches the radar.
    Engine::Event<> OnClick;

    /// Sets the map and the battle zone, a circle around the map's origin. Throws std::out_of_range if there is no such
    /// map.
    void Setup(TeamComponent& playerTeam, Engine::Camera& camera, RadarType type, const std::string& mapTextureId,
               bool battleZoneEnabled, float battleZoneRadius);

    /// Sets the ships whose paths are shown.
    void SetShips(std::vector<Engine::Ref<Ship>> ships) { map->SetShips(std::move(ships)); }

    void Describe(Engine::Fields& fields) override;
    void OnLateFrame() override;
    void OnDestroy() override;
    void OnPointerClick(const Engine::PointerData&) override { OnClick(); }

private:
    static constexpr int PinPoolSize = 6;
    struct Pin {
        Engine::Ref<RadarPin> pin;
        RadarEntity* entity;
        Engine::Subscriptions subscriptions;
    };

    void HandleShowEntity(RadarEntity& entity);
    void HandleHideEntity(const RadarEntity& entity);
    void UpdatePin(const Pin& pin, Engine::Vector2 middle, Engine::Quaternion upright);
    void Zoom();
    void SortByHeight();
    /// Returns the distance from the middle to the edge, in metres.
    float Range() const;

    Engine::Ref<RadarMap> map;
    /// maskPivot turns with the camera. display, below it, contains the pins and moves with the map.
    Engine::Ref<Engine::RectTransform> maskPivot, display;
    Engine::Ref<Engine::RectTransform> playerPivot;
    Engine::Ref<RadarPin> pinPrefab;

    Engine::Ref<Engine::Camera> playerCamera;
    Engine::Ref<TeamComponent> playerTeamComponent;
    RadarType radarType = RadarType::DynamicOrientation;
    const MapTextureData* mapData = nullptr;
    float scale = Scale.max;
    std::vector<Pin> pins;
    Framework::Pool::ObjectPool<Engine::Ref<RadarPin>> pinPool{{}, 0, 0};
    // Reused in each frame to avoid allocations
    std::vector<float> distances;
    std::vector<std::pair<float, Engine::Entity*>> radarPinHeights;
    float sinceSorting = 0;
    Engine::Subscription shown;
};

}  // namespace Stratolance::Match
