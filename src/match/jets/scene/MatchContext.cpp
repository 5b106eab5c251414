/*
 * Gives access to the current world's shared match context, and fills the physics table that says
 * which layers collide.
 */
#include "match/jets/scene/MatchContext.h"

#include "data/game/GameUtils.h"
#include "engine/physics/Physics.h"
#include "match/net/Router.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<MatchContext> registered;

MatchContext& MatchContext::Current() {
    auto& contexts = ComponentsContainer<MatchContext>::ListIterator();
    if (contexts.empty()) throw std::logic_error("there is no match scene");
    // The oldest context wins if there are several.
    return *contexts.front();
}

void MatchContext::Describe(Engine::Fields& fields) {
    fields("clock", clock)("router", router);
}

void SetUpLayers(Engine::World& world) {
    auto& physics = Engine::Physics::Of(world);
    auto touches = [](Layer a, Layer b) {
        // The cases list a pair only under its lower layer: a plane and a bullet touch through the
        // Plane case, so Bullet needs to name only Echo.
        if (a > b) std::swap(a, b);
        switch (a) {
            case Layer::Default:
            case Layer::Water:
                return b == Layer::Plane || b == Layer::Bullet || b == Layer::Missile;
            case Layer::Plane:
                return b == Layer::Plane || b == Layer::Bullet || b == Layer::Missile;
            case Layer::Bullet:
                return b == Layer::Echo;
            default:
                return false;
        }
    };
    for (int a = 0; a <= int(Layer::Echo); ++a) {
        // Starting at a sets each pair once, including a layer with itself. A layer numbered above
        // Echo would be left out.
        for (int b = a; b <= int(Layer::Echo); ++b) physics.SetLayersTouch(a, b, touches(Layer(a), Layer(b)));
    }
}

}  // namespace Stratolance::Match
