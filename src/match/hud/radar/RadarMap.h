#pragma once

#include "engine/ui/Graphic.h"
#include "match/control/ships/Ship.h"

namespace Engine {
class Texture;
}

namespace Stratolance::Match {

/// The ground below a radar's pins: a round or square part of a map, with the battle zone, the ways that ships still
/// have before them, and what the camera sees.
class RadarMap final : public Engine::Graphic {
public:
    struct Content {
        std::shared_ptr<Engine::Texture> texture;
        /// Of the texture, in metres: its middle and its side.
        Engine::Vector2 offset;
        float size = 0;
        /// Of the zone around the origin; 0 for none.
        float battleZoneRadius = 0;
        bool round = true;
    };
    struct View {
        /// What lies in the middle, in metres.
        Engine::Vector2 middle;
        /// Units per metre.
        float scale = 0.1f;
        /// By which the map is turned, counter-clockwise; and where the camera stands and looks, on the map.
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
    /// A place on the map in units around the rectangle's middle.
    Engine::Vector2 Place(Engine::Vector2 onMap) const;
    Engine::Vector2 TextureAt(Engine::Vector2 place) const;
    bool Holds(Engine::Vector2 place, float radius) const;
    void DrawGround(Engine::Brush& brush, float radius) const;
    /// The map's picture, or the ground as it is in its corner.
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
