/*
 * Moves entities with tweens that start on request or on enabling and are killed on disabling.
 * RotateAnimation loops without end, while ParticleCollectAnimation shows its particle only for a
 * flight.
 */
#include "ui/framework/widgets/MotionAnimations.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<RotateAnimation, ParticleCollectAnimation> registered;
}

// RotateAnimation

void RotateAnimation::OnEnable() {
    const float degrees = revolutionTime < 0 ? -360 : 360;
    tween = Engine::Turn(Owner(), {0, 0, degrees}, std::abs(revolutionTime));
    tween.SetEase(Engine::Ease::Linear).SetLoops(-1);
}

// ParticleCollectAnimation

void ParticleCollectAnimation::OnEnable() {
    defaultSprite = particle->GetPicture();
    particle->Owner().SetActive(false);
}

void ParticleCollectAnimation::SetSprite(const Engine::Sprite& sprite) {
    particle->SetPicture(sprite ? sprite : defaultSprite);
}

void ParticleCollectAnimation::PlayAnimation(Engine::Vector3 start, Engine::Vector3 end, float duration) {
    using Engine::Ease;
    // An earlier flight would otherwise go on moving the same entity.
    flight.Kill();
    Engine::Entity& entity = particle->Owner();
    entity.SetPosition(start);
    entity.SetActive(true);
    auto across = Engine::Animate(
        entity, [&entity] { return entity.Position().x; },
        [&entity](float x) {
            // Reads the position anew on each step and replaces x alone, so that the vertical
            // tweens running alongside keep their y.
            const Engine::Vector3 place = entity.Position();
            entity.SetPosition({x, place.y, place.z});
        },
        end.x, duration);
    // With a duration of 1 and y going from 0 to 20, the particle rises to 100 by 0.5 and falls to
    // 20 by 1.
    const float half = duration / 2;
    Engine::Sequence arc;
    arc.Append(across.SetEase(Ease::OutSine))
        .Insert(0, Engine::MoveY(entity, start.y + JumpHeight, half).SetEase(Ease::OutSine))
        .Insert(half, Engine::MoveY(entity, end.y, half).SetEase(Ease::InSine))
        .OnComplete([&entity] { entity.SetActive(false); });
    flight = arc;
}

}  // namespace Stratolance
