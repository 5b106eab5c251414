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

/// A small map with everything that has a RadarEntity. It zooms so that the nearest of them stay on it.
class RadarSystem final : public PlayerHudSubView, public Engine::IPointerClick {
public:
    /// Units per metre.
    static constexpr FloatRange Scale{0.01f, 0.1f};
    /// So many of the nearest pins stay on it.
    static constexpr size_t PinsDesired = 4;

    /// Touched.
    Engine::Event<> OnClick;

    /// The zone is a circle around the middle of the map. Throws std::out_of_range when there is no such map.
    void Setup(TeamComponent& playerTeam, Engine::Camera& camera, RadarType type, const std::string& mapTextureId,
               bool battleZoneEnabled, float battleZoneRadius);

    /// Whose ways it shows.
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
    /// Metres from the middle to the edge.
    float Range() const;

    Engine::Ref<RadarMap> map;
    /// Turns with the camera; the pins stand on the display below it, which moves.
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
    // Kept for their memory
    std::vector<float> distances;
    std::vector<std::pair<float, Engine::Entity*>> radarPinHeights;
    float sinceSorting = 0;
    Engine::Subscription shown;
};

}  // namespace Stratolance::Match
