/*
 * Announces an entity to the radars of its world when it is enabled and withdraws it through
 * OnHide when it is disabled. In between, it tells which of two pictures a viewer gets, judged by
 * team.
 */
#include "match/hud/radar/RadarEntity.h"

#include "engine/world/World.h"

namespace Stratolance::Match {
namespace {
const Engine::RegisterComponents<RadarEntity> registered;
const Engine::WorldLocal<Engine::Event<RadarEntity&>> onShow;
}  // namespace

Engine::Event<RadarEntity&>& RadarEntity::OnShow() {
    return *onShow;
}

const Engine::Sprite& RadarEntity::Choose(Team viewer, const Engine::Sprite& ally, const Engine::Sprite& enemy) const {
    // Without a team component IsAlly is false, so such an entity shows its enemy picture to every
    // viewer.
    return IsAlly(viewer) ? ally : enemy;
}

void RadarEntity::SetFixedSprites(const std::string& ally, const std::string& enemy) {
    allyFixedSprite = allyOutOfRange = allyFlashSprite = ally;
    enemyFixedSprite = enemyOutOfRange = enemyFlashSprite = enemy;
    OnImagesChanged();
}

void RadarEntity::Describe(Engine::Fields& fields) {
    fields("allyFixedSprite", allyFixedSprite)("enemyFixedSprite", enemyFixedSprite)("allySprite", allySprite);
    fields("enemySprite", enemySprite)("allyOutOfRange", allyOutOfRange)("enemyOutOfRange", enemyOutOfRange);
    fields("allyFlashSprite", allyFlashSprite)("enemyFlashSprite", enemyFlashSprite);
    fields("follow", follow)("scale", scale)("showOutOfRange", showOutOfRange);
}

void RadarEntity::OnEnable() {
    // The event goes out before the flag is set, so a listener still reads false from
    // Initialized().
    OnShow()(*this);
    initialized = true;
}

void RadarEntity::OnDisable() {
    initialized = false;
    OnHide();
}

}  // namespace Stratolance::Match
