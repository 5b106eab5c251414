/*
 * Draws entities between two stored poses of their sources. Late in each frame, TakePlaces shifts
 * the poses if the tick has changed, then OnLateFrame blends them by the time since that tick.
 * Both steps use ticksBetween, so it must be updated first.
 */
#include "match/jets/player/SmoothMotion.h"

#include "match/jets/scene/BetweenTicks.h"

namespace Stratolance::Match {

using Engine::Entity;

const Engine::RegisterComponents<SmoothMotion> registered;

void SmoothMotion::Add(Entity& source, Entity& shown) {
    Mover mover{&source, &shown, source.Get<Engine::Camera>(), shown.Get<Engine::Camera>()};
    // Equal poses keep the shown entity at its source until a later tick brings a second pose.
    mover.before = mover.now = mover.Read();
    movers.push_back(mover);
}

void SmoothMotion::Remove(const Entity& shown) {
    std::erase_if(movers, [&](const Mover& mover) { return mover.shown.Get() == &shown; });
}

SmoothMotion::Pose SmoothMotion::Mover::Read() const {
    return {source->Position(), source->Rotation(), camera ? camera->fieldOfView : 0};
}

void SmoothMotion::TakePlaces(bool ticked) {
    // If an entity has moved farther than anything can fly in that time, it was placed somewhere else. Then show it
    // there at once, even in a paused match.
    const float jump = 100.0f * float(ticksBetween);
    std::erase_if(movers, [](const Mover& mover) { return !mover.source || !mover.shown; });
    for (Mover& mover : movers) {
        const Pose pose = mover.Read();
        const bool jumped = Distance(pose.position, mover.now.position) >= jump;
        if (!ticked && !jumped) continue;
        // After a jump both poses are the same, so nothing is drawn in the gap. Otherwise the old
        // pose must move to before ahead of being overwritten.
        mover.before = jumped ? pose : mover.now;
        mover.now = pose;
    }
}

void SmoothMotion::OnLateFrame() {
    const int32_t now = NetTime::Now().tick;
    const bool ticked = now != tick;
    // A frame can span several ticks. The minimum of 1 keeps the division below valid if the tick
    // goes back.
    if (ticked) ticksBetween = std::max(now - std::exchange(tick, now), 1);
    TakePlaces(ticked);
    // Example: if two ticks passed and the frame falls exactly on the tick, the lag is one tick
    // and the share is 1 - 1/2 = 0.5, the pose of the tick in between.
    const float share = 1 - SecondsBehind() / (float(ticksBetween) * Clock::DeltaTime);
    for (Mover& mover : movers) {
        if (!mover.shown) continue;
        mover.shown->SetPlace(Lerp(mover.before.position, mover.now.position, share),
                              Lerp(mover.before.rotation, mover.now.rotation, share));
        if (!mover.camera || !mover.shownCamera) continue;
        mover.shownCamera->fieldOfView = Engine::Lerp(mover.before.fieldOfView, mover.now.fieldOfView, share);
    }
}

}  // namespace Stratolance::Match
