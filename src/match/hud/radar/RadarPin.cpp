/*
 * Keeps the four pictures of one marker in step with an entity: their place, rotation, sprite,
 * team colour and visibility. Setup brings the pin to a known state, after which UpdatePin has to
 * follow the entity's movement. SetOutOfRange swaps the normal pictures for the one at the edge,
 * and FlashPin blinks the flash picture for a moment.
 */
#include "match/hud/radar/RadarPin.h"

#include "engine/ui/Tween.h"

namespace Stratolance::Match {

using Engine::Quaternion;
using Engine::Vector3;

const Engine::RegisterComponents<RadarPin> registered;

void RadarPin::Describe(Engine::Fields& fields) {
    fields("fixedImage", fixedImage)("directionalImage", directionalImage)("outOfRangeImage", outOfRangeImage);
    fields("flashImage", flashImage)("allyColor", allyColor)("enemyColor", enemyColor);
}

void RadarPin::Setup(Team viewer, const RadarEntity& entity, float scale) {
    followPin = entity.follow;
    UpdatePin(entity, scale, Quaternion::Identity);
    UpdateSprites(viewer, entity);
    // The opposite value is stored first, because SetOutOfRange returns early if nothing changes.
    // Otherwise a reused pin could keep the visibility of its last entity.
    outOfRange = true;
    SetOutOfRange(false);
}

void RadarPin::UpdatePin(const RadarEntity& entity, float scale, Quaternion upright) {
    const Vector3 place = entity.Owner().Position();
    // This is relative to the map's origin, not to the radar's middle. The parent is shifted
    // instead.
    Owner().SetLocalPosition({place.x * scale, place.z * scale, 0});
    fixedImage->Owner().SetLocalRotation(upright);
    outOfRangeImage->Owner().SetLocalRotation(upright);
    flashImage->Owner().SetLocalRotation(upright);
    // Headings run clockwise but screen rotations counter-clockwise, hence the minus. This picture
    // ignores upright, so it turns along with the map.
    directionalImage->Owner().SetLocalRotation(
        Quaternion::AngleAxis(-entity.Owner().Rotation().EulerAngles().y, Vector3::Forward));
}

void RadarPin::UpdateSprites(Team viewer, const RadarEntity& entity) {
    const Engine::Color color = entity.IsAlly(viewer) ? allyColor : enemyColor;
    auto show = [color](Engine::Image& image, const Engine::Sprite& sprite) {
        image.SetPicture(sprite);
        // An image without a picture would be a plain rectangle.
        image.SetColor(color.WithAlpha(sprite ? 1 : 0));
    };
    show(*fixedImage, entity.GetFixedSprite(viewer));
    show(*directionalImage, entity.GetDirectionalSprite(viewer));
    show(*outOfRangeImage, entity.GetOutOfRangeSprite(viewer));
    show(*flashImage, entity.GetFlashSprite(viewer));
    // Also ends the display of a flash that is running when the pictures change.
    flashImage->Owner().SetActive(false);
}

void RadarPin::SetOutOfRange(bool value) {
    if (std::exchange(outOfRange, value) == value) return;
    fixedImage->Owner().SetActive(!value);
    directionalImage->Owner().SetActive(!value);
    outOfRangeImage->Owner().SetActive(value);
}

void RadarPin::FlashPin() {
    constexpr float Seconds = 1.2f;
    constexpr int Flashes = 6;
    // An older flash has to go first, or its completion would hide the image in the middle of the
    // new one.
    Engine::KillTweens(*flashImage);
    flashImage->Owner().SetActive(true);
    flashImage->SetAlpha(0);
    Engine::Fade(*flashImage, 1, Seconds).SetEase(Engine::Ease::Flash, Flashes).OnComplete([this] {
        flashImage->Owner().SetActive(false);
    });
}

}  // namespace Stratolance::Match
