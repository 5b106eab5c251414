#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "match/jets/weapons/AreaExplosion.h"
#include "match/jets/weapons/Bullets.h"
#include "match/jets/weapons/Effects.h"
#include "match/jets/weapons/Missiles.h"
#include "match/jets/weapons/TemplatePool.h"

namespace Stratolance::Match {

// Get returns an inactive object. Place it, then activate its entity. It returns to the pool by itself when it is
// finished. If the match isn't drawn, the pools of visible effects are empty and return null.

class AreaExplosionPool : public Engine::Component {
public:
    AreaExplosion& Get() { return pool.Get(); }
    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnDestroy() override { pool.Clear(); }

private:
    int poolSize = 4;
    std::string areaExplosionTemplate = "match/AreaExplosion";
    TemplatePool<AreaExplosion> pool;
    Engine::Subscriptions subscriptions;
};

class AerialExplosionPool : public Engine::Component {
public:
    AerialExplosion* GetRandom();
    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnDestroy() override;

private:
    int poolSize = 4;
    std::vector<std::string> explosionTemplates;
    std::vector<TemplatePool<AerialExplosion>> pools;
    Engine::Subscriptions subscriptions;
};

/// Wrecks of jets.
class BrokenJetPool : public Engine::Component {
public:
    IBrokenJet* Get();
    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnDestroy() override { pool.Clear(); }

private:
    int poolSize = 4;
    std::string jetExplosionTemplate;
    TemplatePool<IBrokenJet> pool;
    Engine::Subscriptions subscriptions;
};

/// Explosions for the types of missiles that have their own.
class MissileExplosionPool : public Engine::Component {
public:
    AerialExplosion* Get(std::string_view missileId);
    void Describe(Engine::Fields& fields) override { fields("poolSize", poolSize); }
    void OnCreate() override;
    void OnDestroy() override;

private:
    int poolSize = 0;
    std::map<std::string, TemplatePool<AerialExplosion>, std::less<>> pools;
    Engine::Subscriptions subscriptions;
};

/// Trails for the types of missiles that have their own. A trail returns to the pool after its missile's explosion.
class MissileTrailPool : public Engine::Component {
public:
    IParticleEffect* Get(std::string_view missileId, MissileComponent& missile);
    void Describe(Engine::Fields& fields) override { fields("poolSize", poolSize); }
    void OnCreate() override;
    void OnDestroy() override;

private:
    int poolSize = 0;
    std::map<std::string, TemplatePool<IParticleEffect>, std::less<>> pools;
    struct Lent {
        TemplatePool<IParticleEffect>* pool;
        Engine::Ref<IParticleEffect> trail;
        Engine::Subscription finished;
    };
    std::map<const MissileComponent*, Lent> lent;
};

/// The pools for everything in a match that appears and disappears quickly. A match's scene has one, with the pools on
/// the same entity.
class TemplatePoolCollection : public GameComponent<TemplatePoolCollection> {
public:
    /// Throws if the scene has none.
    static TemplatePoolCollection& Current();

    AerialExplosionPool& AerialExplosion() const { return *aerialExplosionPool; }
    AreaExplosionPool& AreaExplosion() const { return *areaExplosionPool; }
    BrokenJetPool& BrokenJet() const { return *brokenJetPool; }
    MissileExplosionPool& MissileExplosion() const { return *missileExplosionPool; }
    MissilePool& Missile() const { return *missilePool; }
    BulletPool& Bullet() const { return *bulletPool; }
    MissileTrailPool& MissileTrail() const { return *missileTrailPool; }

private:
    Companion<AerialExplosionPool> aerialExplosionPool{this};
    Companion<AreaExplosionPool> areaExplosionPool{this};
    Companion<BrokenJetPool> brokenJetPool{this};
    Companion<MissileExplosionPool> missileExplosionPool{this};
    Companion<MissilePool> missilePool{this};
    Companion<BulletPool> bulletPool{this};
    Companion<MissileTrailPool> missileTrailPool{this};
};

}  // namespace Stratolance::Match
