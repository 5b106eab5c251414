/*
 * Runs a radar: it holds a pooled pin for each shown RadarEntity and moves the map, the pins and
 * the player's marker in each late frame. Setup has to come first, since it supplies the camera,
 * team and map data and subscribes to new entities; until then frames are skipped. Pins stand at
 * map coordinates times scale below a display that is shifted against the middle. Everything in a
 * frame must therefore share one scale, so Zoom changes it last, using the distances gathered on
 * the way.
 */
#include "match/hud/radar/RadarSystem.h"

#include <algorithm>

#include "engine/render/Camera.h"
#include "engine/ui/SpriteStore.h"
#include "libs/pools/PoolFactory.h"

namespace Stratolance::Match {

using Engine::Quaternion;
using Engine::Vector2;
using Engine::Vector3;

namespace {
const Engine::RegisterComponents<RadarSystem> registered;

/// Height in pixels at which the map is loaded, for all zoom levels.
constexpr float MapPictureHeight = 768;
/// Share of the radar's radius within which pins can stand.
constexpr float PinnedShare = 0.93f;

Vector2 OnGround(const Engine::Entity& entity) {
    const Vector3 place = entity.Position();
    return {place.x, place.z};
}

/// Returns a rotation on the screen, counter-clockwise.
Quaternion Turn(float degrees) {
    return Quaternion::AngleAxis(degrees, Vector3::Forward);
}
}  // namespace

void RadarSystem::Describe(Engine::Fields& fields) {
    fields("map", map)("maskPivot", maskPivot)("display", display)("playerPivot", playerPivot)("pinPrefab", pinPrefab);
}

void RadarSystem::Setup(TeamComponent& playerTeam, Engine::Camera& camera, RadarType type,
                        const std::string& mapTextureId, bool battleZoneEnabled, float battleZoneRadius) {
    mapData = &MapTextures::Current().Get(mapTextureId);
    playerTeamComponent = &playerTeam;
    playerCamera = &camera;
    radarType = type;
    scale = Scale.max;
    // Only the radar that turns with the camera is round. A zone radius of 0 makes the map leave
    // out the zone.
    const auto& picture = Engine::SpriteStore::Of(GetWorld()).Get(mapData->mapTexture, MapPictureHeight);
    map->SetContent({picture.texture, mapData->offset, mapData->size, battleZoneEnabled ? battleZoneRadius : 0,
                     radarType == RadarType::DynamicOrientation});
    // A tap on the full map closes it, so it has to reach what is behind the map.
    map->SetRaycastTarget(type != RadarType::FullMap);

    pinPool = Framework::Pool::PoolFactory::TemplatePool(*pinPrefab, PinPoolSize, &display->Owner());
    // Entities enabled before this call have already raised OnShow, so they are collected here.
    // Later ones arrive through the subscription below.
    for (RadarEntity* entity : ComponentsContainer<RadarEntity>::ListIterator()) {
        if (entity->Initialized()) HandleShowEntity(*entity);
    }
    shown = RadarEntity::OnShow().Subscribe([this](RadarEntity& entity) { HandleShowEntity(entity); });
}

void RadarSystem::OnDestroy() {
    // The pins go first, as they refer to objects of the pool.
    pins.clear();
    pinPool.Clear();
}

void RadarSystem::HandleShowEntity(RadarEntity& entity) {
    Pin fresh{pinPool.Get(), &entity, {}};
    fresh.pin->Owner().SetLocalScale({entity.scale, entity.scale, 1});
    fresh.pin->Setup(playerTeamComponent->team, entity, scale);
    fresh.subscriptions += entity.OnHide.Subscribe([this, &entity] { HandleHideEntity(entity); });
    // The callbacks test their reference, because the pin's object can be gone while the entity
    // still raises events.
    fresh.subscriptions += entity.OnFlashRadarPin.Subscribe([pin = fresh.pin] {
        if (pin) pin->FlashPin();
    });
    fresh.subscriptions += entity.OnImagesChanged.Subscribe([this, &entity, pin = fresh.pin] {
        if (pin) pin->UpdateSprites(playerTeamComponent->team, entity);
    });
    pins.push_back(std::move(fresh));
}

void RadarSystem::HandleHideEntity(const RadarEntity& entity) {
    auto place = std::find_if(pins.begin(), pins.end(), [&](const Pin& pin) { return pin.entity == &entity; });
    // An entity without a pin is ignored.
    if (place == pins.end()) return;
    if (place->pin) pinPool.Release(place->pin);
    pins.erase(place);
}

float RadarSystem::Range() const {
    // A width of 200 units at a scale of 0.1 gives 100 * 0.93 / 0.1 = 930 metres.
    return map->GetRect().Width() / 2 * PinnedShare / scale;
}

void RadarSystem::OnLateFrame() {
    if (!playerCamera || !mapData || !playerTeamComponent) return;
    const Engine::Entity& eye = playerCamera->Owner();
    // The full map stays centred on its texture, while the other types follow the camera.
    const Vector2 place = OnGround(eye), middle = radarType == RadarType::FullMap ? mapData->offset : place;
    const Vector3 nose = eye.Forward();
    // With x before z, the angle runs clockwise from north: a nose along +x gives 90 degrees.
    const float yaw = std::atan2(nose.x, nose.z) * Engine::RadiansToDegrees;
    const float turn = radarType == RadarType::DynamicOrientation ? yaw : 0;
    // Fits the whole texture into the width, regardless of the zoom limits: 200 units for 4000
    // metres give 0.05.
    if (radarType == RadarType::FullMap) scale = map->GetRect().Width() / mapData->size;

    maskPivot->Owner().SetLocalRotation(Turn(turn));
    display->Owner().SetLocalPosition({-middle.x * scale, -middle.y * scale, 0});
    // Keep the player's own marker on the map.
    const float range = Range();
    // This matters only on the full map. On the other types, place and middle are the same.
    const Vector2 marker{Engine::Clamp(place.x, middle.x - range, middle.x + range),
                         Engine::Clamp(place.y, middle.y - range, middle.y + range)};
    playerPivot->Owner().SetLocalPosition({marker.x * scale, marker.y * scale, 0});
    playerPivot->Owner().SetLocalRotation(Turn(-yaw));
    distances.clear();
    for (const Pin& pin : pins) {
        if (!pin.pin) continue;
        if (pin.pin->FollowPin()) distances.push_back(Distance(OnGround(pin.entity->Owner()), middle));
        // The opposite turn cancels the rotation of maskPivot, so fixed pictures stay upright.
        UpdatePin(pin, middle, Turn(-turn));
    }
    // Runs before Zoom, so the background uses the same scale as the pins just placed.
    map->Show({middle, scale, turn, yaw, place, playerCamera->fieldOfView});
    SortByHeight();
    if (radarType != RadarType::FullMap) Zoom();
}

void RadarSystem::UpdatePin(const Pin& pin, Vector2 middle, Quaternion upright) {
    RadarEntity& entity = *pin.entity;
    pin.pin->UpdatePin(entity, scale, upright);
    if (radarType == RadarType::FullMap) return;
    const Vector2 way = OnGround(entity.Owner()) - middle;
    const float range = Range();
    const bool round = radarType == RadarType::DynamicOrientation;
    // A round radar pulls the pin in along its direction, a square one limits each axis. With a
    // range of 100, the offset (300, 400) becomes (60, 80) on the round one and (100, 100) on the
    // square one.
    const Vector2 held = round ? Normalized(way) * std::min(Length(way), range)
                               : Vector2{Engine::Clamp(way.x, -range, range), Engine::Clamp(way.y, -range, range)};
    const bool outside = round ? Length(way) > range : held != way;
    pin.pin->SetOutOfRange(outside && entity.showOutOfRange);
    // Inside the range, the position set by RadarPin::UpdatePin stands.
    if (!outside) return;
    // A round radar doesn't clip its pins, so hidden ones are moved far away.
    const Vector2 place = entity.showOutOfRange ? middle + held : Vector2{1e6f, 1e6f};
    pin.pin->Owner().SetLocalPosition({place.x * scale, place.y * scale, 0});
}

/// Draws higher objects over lower ones. Runs only once a second, because reordering makes the UI sort all its widgets.
void RadarSystem::SortByHeight() {
    constexpr float Seconds = 1;
    sinceSorting += GetWorld().Time().Delta();
    if (sinceSorting < Seconds) return;
    sinceSorting = 0;
    radarPinHeights.clear();
    // The player's marker is sorted among the pins, by the height of the camera.
    radarPinHeights.emplace_back(playerCamera->Owner().Position().y, &playerPivot->Owner());
    for (const Pin& pin : pins) {
        if (pin.pin) radarPinHeights.emplace_back(pin.entity->Owner().Position().y, &pin.pin->Owner());
    }
    std::sort(radarPinHeights.begin(), radarPinHeights.end(),
              [](const auto& a, const auto& b) { return a.first < b.first; });
    for (size_t i = 0; i < radarPinHeights.size(); ++i) {
        Engine::Entity& entity = *radarPinHeights[i].second;
        // Going up from index 0, a move never disturbs the entries already placed. Entries that
        // are in place are left alone to spare the UI work.
        if (entity.SiblingIndex() != int(i)) entity.SetSiblingIndex(int(i));
    }
}

void RadarSystem::Zoom() {
    const float size = map->GetRect().Width();
    // With no pins to follow, the radar zooms out fully.
    float target = Scale.min;
    if (!distances.empty()) {
        // Index of the fourth nearest pin, or of the farthest one if there are fewer than four.
        const size_t wanted = std::min(PinsDesired, distances.size()) - 1;
        // Puts just this one distance in its sorted place, which is cheaper than a full sort. The
        // order of the others is lost, but the list is refilled in each frame.
        std::nth_element(distances.begin(), distances.begin() + ptrdiff_t(wanted), distances.end());
        // Scale at which that pin would stand right at the edge: a width of 200 and a distance of
        // 2000 metres give 0.05. The minimum of 1 metre prevents a division by zero.
        target = Engine::Clamp(size / (2 * std::max(distances[wanted], 1.0f)), Scale.min, Scale.max);
    }
    // Closes a share of the gap in each frame, about 2 percent at 0.02 seconds, so the zoom glides
    // instead of jumping.
    scale = Engine::Lerp(scale, target, GetWorld().Time().Delta());
}

}  // namespace Stratolance::Match
