/*
 * Creates and runs the separate stages that show the aircraft of an arena fight.
 * AircraftBoothTable makes the booths from a template, gives each its own texture to render to and
 * places them apart from one another. A booth runs its attack sequence as a routine on itself and
 * reports back through callbacks, which is why Dismiss has to stop the routines before the booths
 * go. Effects are timed by a routine on the component that plays them.
 */
#include "screens/hangar/scene/AircraftBooths.h"

#include "engine/render/Particles.h"
#include "engine/ui/Tween.h"
#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"

namespace Stratolance {

const Engine::RegisterComponents<AircraftBoothView, AircraftBoothTable> registered;

// BoothVFX

float BoothVFX::EnableDuration(Engine::World& world) const {
    // An enableDuration of 1 gives 0.5 at a time scale of 2. The lower bound prevents a division
    // by zero when time stands still, and limits the result to 100 times enableDuration.
    return enableDuration / std::max(world.Time().Scale(), 0.01f);
}

void BoothVFX::Play(Engine::Component& host) {
    if (!isPlaying) playing = host.StartRoutine(Playing(host));
}

Engine::Routine BoothVFX::Playing(Engine::Component& host) {
    // Checked here as well as in Play, because a caller can also wait for this routine directly.
    if (isPlaying) co_return;
    Show(true);
    // A repeating effect has no timer. It stays visible until Stop.
    if (isLoop) co_return;
    co_await Engine::Seconds{EnableDuration(host.GetWorld())};
    Show(false);
}

void BoothVFX::Stop() {
    // The timer must end too. Otherwise it could run out during a later Play and hide the effect
    // too early.
    playing.Stop();
    Show(false);
}

void BoothVFX::Show(bool shown) {
    // Set even if there is no effect entity, so that IsPlaying and the timing work the same
    // without one.
    isPlaying = shown;
    if (!effect) return;
    effect->SetActive(shown);
    auto* particles = shown ? effect->Get<Engine::ParticleSystem>() : nullptr;
    if (particles) particles->Restart();
}

// AircraftBoothView

void AircraftBoothView::Describe(Engine::Fields& fields) {
    fields("BoothCamera", BoothCamera)("AircraftPivot", AircraftPivot)("DodgeVFX", DodgeVFX);
    fields("DamageLvl1VFX", DamageLvl1VFX)("DamageLvl2VFX", DamageLvl2VFX)("DamageLvl3VFX", DamageLvl3VFX);
    fields("ActiveTargetVFX", ActiveTargetVFX)("ActiveAttackerVFX", ActiveAttackerVFX);
    fields("BigExplosionVFX", BigExplosionVFX)("MissileAttackVFX", MissileAttackVFX);
}

void AircraftBoothView::StartAttackSequence(float fireRate, std::vector<TurnData> turns,
                                            std::function<void(const TurnData&)> attack,
                                            std::function<void(float)> progress) {
    StartRoutine(AttackSequence(fireRate, std::move(turns), std::move(attack), std::move(progress)));
}

Engine::Routine AircraftBoothView::AttackSequence(float fireRate, std::vector<TurnData> turns,
                                                  std::function<void(const TurnData&)> attack,
                                                  std::function<void(float)> progress) {
    // A pause left over from an earlier sequence must not hold up this one.
    attackSequencePaused = false;
    float elapsed = 0;
    // Each round loads first and attacks afterwards. After the last attack the weapons load once
    // more before the routine ends, and with no turns at all they load once without an attack. The
    // pause is also checked between rounds, because leftover time can be enough to skip the
    // loading loop.
    for (size_t next = 0;;) {
        while (attackSequencePaused) co_await Engine::NextFrame{};
        while (elapsed < fireRate) {
            // Frames still pass during a pause but add no time, so loading continues where it
            // stopped.
            if (!attackSequencePaused) {
                elapsed += GetWorld().Time().Delta();
                progress(elapsed / fireRate);
            }
            co_await Engine::NextFrame{};
        }
        if (next == turns.size()) co_return;
        // Keeps the surplus, so that long frames don't slow down the rate of fire. With a fireRate
        // of 1 and 1.05 seconds elapsed, the next round starts at 0.05.
        elapsed -= fireRate;
        attack(turns[next++]);
        // With a fireRate of 0, the loop would otherwise never let a frame pass.
        if (fireRate <= 0) co_await Engine::NextFrame{};
    }
}

void AircraftBoothView::StartIdleAnim(float tiltAngle, float bobHeight, float animationDuration,
                                      float speedMultiplier) {
    // A higher multiplier shortens the swing: with a duration of 2, a multiplier of 0.5 gives (1 -
    // 0.5 + 0.1) * 2 = 1.2 seconds, and 1 gives 0.2. It must stay below 1.1 for the time to be
    // positive.
    const float seconds = (1 - speedMultiplier + 0.1f) * animationDuration;
    for (Engine::Tween swing : {Engine::Rotate(*AircraftPivot, {0, 0, tiltAngle}, seconds),
                                Engine::MoveY(*AircraftPivot, AircraftPivot->Position().y + bobHeight, seconds)}) {
        swing.SetEase(Engine::Ease::InOutSine).SetLoops(-1, Engine::LoopType::Yoyo);
    }
}

Engine::Routine AircraftBoothView::DestroyAircraft(float delayToStart) {
    co_await Engine::Seconds{delayToStart};
    BigExplosionVFX.Play(*this);
    // The aircraft disappears halfway through the explosion, while the effect is still visible.
    co_await Engine::Seconds{BigExplosionVFX.EnableDuration(GetWorld()) * 0.5f};
    AircraftPivot->SetActive(false);
}

// AircraftBoothTable

AircraftBoothView& AircraftBoothTable::CreateBoothView(const std::string& playerId, const std::string& aircraftId) {
    Engine::TextureOptions picture;
    picture.width = 480;
    picture.height = 300;
    picture.format = Engine::TextureFormat::Rgba8;
    picture.target = true;
    Engine::Entity& place = Engine::MakeFromTemplate("arena/AircraftBooth", &Owner());
    place.SetLocalPosition(aircraftSpawnPos);
    auto& booth = *place.Get<AircraftBoothView>();
    booth.Setup(Engine::Texture::Create(picture));
    // Each pair of ids may be used once until Dismiss. A second booth for the same pair would take
    // over the entry, and Dismiss would no longer reach the first.
    booths[{playerId, aircraftId}] = &booth;
    // The booths stand on a diagonal: with a spacing of 1000, the first is at (0, 10000, 0) and
    // the second at (1000, 11000, 1000).
    aircraftSpawnPos += Engine::Vector3::One * spacing;
    return booth;
}

void AircraftBoothTable::Dismiss() {
    for (auto& [key, booth] : booths) {
        if (booth) {
            // The booth is destroyed at the end of the frame. Until then, its routines would still call back into
            // objects that are gone.
            booth->StopAllRoutines();
            booth->Owner().Destroy();
        }
        // Also done for entries whose booth is already gone, because creating them moved the
        // position too. After two booths it returns from (2000, 12000, 2000) to (0, 10000, 0).
        aircraftSpawnPos -= Engine::Vector3::One * spacing;
    }
    booths.clear();
}

void AircraftBoothTable::EnableLight(bool on) {
    // Repeated calls must stop here. A second call with on would look up the main camera while the
    // hangar's is disabled, and could lose the one that has to be enabled again later.
    if (!directionalLight || directionalLight->ActiveSelf() == on) return;
    if (on) hallCamera = Engine::Camera::Main();
    if (hallCamera) hallCamera->SetEnabled(!on);
    directionalLight->SetActive(on);
}

void BoothVFX::Describe(Engine::Fields& fields) {
    fields("effect", effect)("enableDuration", enableDuration)("isLoop", isLoop);
}
void AircraftBoothTable::Describe(Engine::Fields& fields) {
    fields("directionalLight", directionalLight)("spacing", spacing);
}

}  // namespace Stratolance
