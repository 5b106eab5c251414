#pragma once

#include "engine/ui/Graphic.h"
#include "match/control/ships/Ship.h"

namespace Engine {
class Texture;
}

namespace Stratolance::Match {

/// Background of a radar: a round or square part of the map, with the battle zone, the remaining paths of the ships,
/// and the camera's field of view.
class RadarMap final : public Engine::Graphic {
public:
    struct Content {
        std::shared_ptr<Engine::Texture> texture;
        /// Centre and side of the area that the texture shows, in metres.
        Engine::Vector2 offset;
        float size = 0;
        /// Radius of the battle zone around the origin, in metres. 0 if there is none.
        float battleZoneRadius = 0;
        bool round = true;
    };
    struct View {
        /// Point of the map in the middle of the radar, in metres.
        Engine::Vector2 middle;
        /// UI units per metre.
        float scale = 0.1f;
        /// turn: rotation of the map, counter-clockwise. heading: direction of the camera, clockwise from north. Both
        /// in degrees. eye: position of the camera on the map.
        float turn = 0, heading = 0;
        Engine::Vector2 eye;
        /// Degrees.
        float fieldOfView = 60;
        friend bool operator==(const View&, const View&) = default;
    };

    RadarMap() { raycastTarget = false; }
    void SetContent(Content value);
    void SetShips(std::vector<Engine::Ref<Ship>> value) { ships = std::move(value); }
    void Show(const View& value);

    void OnDraw(Engine::Brush& brush) override;
    void Describe(Engine::Fields& fields) override;

private:
    /// Converts a point of the map to units relative to the middle of the radar.
    Engine::Vector2 Place(Engine::Vector2 onMap) const;
    Engine::Vector2 TextureAt(Engine::Vector2 place) const;
    bool Holds(Engine::Vector2 place, float radius) const;
    void DrawGround(Engine::Brush& brush, float radius) const;
    /// Draws the map's texture. If plain, fills the area with the colour in the texture's corner instead.
    void DrawGround(Engine::Brush& brush, float radius, bool plain) const;
    void DrawGrid(Engine::Brush& brush, float radius) const;
    void DrawZone(Engine::Brush& brush, float radius) const;
    void DrawShipPaths(Engine::Brush& brush, float radius) const;
    void DrawCone(Engine::Brush& brush, float radius) const;

    Content content;
    View view;
    std::vector<Engine::Ref<Ship>> ships;
    Engine::Color groundColor{0.75f, 0.85f, 1, 1}, lineColor{1, 1, 1, 0.22f}, coneColor{0.6f, 0.9f, 1, 0.28f},
        zoneColor{1, 0.35f, 0.3f, 0.9f}, pathColor{1, 1, 1, 0.7f};
};

}  // namespace Stratolance::Match
