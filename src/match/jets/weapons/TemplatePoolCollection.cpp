/*
 * Builds the pools of short-lived match objects from content templates and lends out their copies.
 * Explosions and wrecks return through a finish event that is subscribed once, when the copy is
 * made. Trails have no such event here, so each loan is tied to the end of its missile's
 * explosion. Pools for missile types are keyed by the id without its tier.
 */
#include "match/jets/weapons/TemplatePoolCollection.h"

#include "data/items/ConsumableCollection.h"
#include "match/jets/weapons/MissileTemplateData.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<AreaExplosionPool, AerialExplosionPool, BrokenJetPool, MissileExplosionPool,
                                 MissileTrailPool, TemplatePoolCollection>
    registered;

TemplatePoolCollection& TemplatePoolCollection::Current() {
    auto& collections = ComponentsContainer<TemplatePoolCollection>::ListIterator();
    if (collections.empty()) throw std::logic_error("the match scene has no pools");
    return *collections.front();
}

namespace {

/// Creates a pool whose explosions return to it when they are over.
TemplatePool<AerialExplosion> MakeExplosions(Engine::Entity& owner, const std::string& path, int size,
                                             TemplatePool<AerialExplosion>& home,
                                             Engine::Subscriptions& subscriptions) {
    // The handler must release into the pool's final place, not into the temporary returned here.
    // Callers therefore pass the variable they assign the result to, and it must not move
    // afterwards.
    return {owner, path, size, [&home, &subscriptions](AerialExplosion& explosion) {
                subscriptions +=
                    explosion.ExplosionFinished.Subscribe([&home, &explosion] { home.Release(explosion); });
            }};
}

int SizeFor(const MissileTemplates& templates, int usual) {
    // With a usual size of 4, an overwrite of 10 gives 10 and an overwrite of 0 gives 4.
    return templates.overwritePoolSize >= 1 ? templates.overwritePoolSize : usual;
}

}  // namespace

void AreaExplosionPool::Describe(Engine::Fields& fields) {
    fields("poolSize", poolSize)("areaExplosionTemplate", areaExplosionTemplate);
}
void AreaExplosionPool::OnCreate() {
    pool = TemplatePool<AreaExplosion>(Owner(), areaExplosionTemplate, poolSize, [this](AreaExplosion& explosion) {
        subscriptions += explosion.OnExplosionFinished.Subscribe([this, &explosion] { pool.Release(explosion); });
    });
}

void AerialExplosionPool::Describe(Engine::Fields& fields) {
    fields("poolSize", poolSize)("explosionTemplates", explosionTemplates);
}
void AerialExplosionPool::OnCreate() {
    // Sized before the loop because the handlers keep references to the elements. Growing the
    // vector later would leave them dangling.
    pools.resize(explosionTemplates.size());
    for (size_t i = 0; i < pools.size(); ++i) {
        pools[i] = MakeExplosions(Owner(), explosionTemplates[i], poolSize, pools[i], subscriptions);
    }
}
void AerialExplosionPool::OnDestroy() {
    for (auto& pool : pools) pool.Clear();
}
AerialExplosion* AerialExplosionPool::GetRandom() {
    if (pools.empty()) return nullptr;
    return &pools[size_t(GetWorld().Randoms().Range(0, int(pools.size())))].Get();
}

void BrokenJetPool::Describe(Engine::Fields& fields) {
    fields("poolSize", poolSize)("jetExplosionTemplate", jetExplosionTemplate);
}
void BrokenJetPool::OnCreate() {
    // Without a template the pool stays in its default state and cannot create copies, which is
    // why Get tests the same string.
    if (jetExplosionTemplate.empty()) return;
    pool = TemplatePool<IBrokenJet>(Owner(), jetExplosionTemplate, poolSize, [this](IBrokenJet& wreck) {
        subscriptions += wreck.ExplosionFinished().Subscribe([this, &wreck] { pool.Release(wreck); });
    });
}
IBrokenJet* BrokenJetPool::Get() {
    return jetExplosionTemplate.empty() ? nullptr : &pool.Get();
}

void MissileExplosionPool::OnCreate() {
    // This switches off the whole pool, even for types with an overwritePoolSize of their own.
    if (poolSize < 1) return;
    for (const MissileTemplates& one : MissileTemplateData::Current().Data()) {
        if (one.explosionTemplate.empty()) continue;
        // References to map values stay valid while further types are inserted, so the handlers
        // can hold on to this one.
        auto& pool = pools[one.missileId];
        pool = MakeExplosions(Owner(), one.explosionTemplate, SizeFor(one, poolSize), pool, subscriptions);
    }
}
void MissileExplosionPool::OnDestroy() {
    for (auto& [type, pool] : pools) pool.Clear();
}
AerialExplosion* MissileExplosionPool::Get(std::string_view missileId) {
    if (pools.empty()) return nullptr;
    auto pool = pools.find(Consumable::RemoveTierFromId(missileId));
    // Null tells the caller that the type has no explosion of its own; MissileAnimationSystem then
    // picks a random general one.
    return pool == pools.end() ? nullptr : &pool->second.Get();
}

void MissileTrailPool::OnCreate() {
    if (poolSize < 1) return;
    for (const MissileTemplates& one : MissileTemplateData::Current().Data()) {
        if (one.trailTemplate.empty()) continue;
        pools[one.missileId] =
            TemplatePool<IParticleEffect>(Owner(), one.trailTemplate, SizeFor(one, poolSize), [](IParticleEffect&) {});
    }
}
void MissileTrailPool::OnDestroy() {
    // Loans end before the pools are cleared, so that a missile finishing later doesn't return a
    // trail to a cleared pool.
    lent.clear();
    for (auto& [type, pool] : pools) pool.Clear();
}
IParticleEffect* MissileTrailPool::Get(std::string_view missileId, MissileComponent& missile) {
    if (pools.empty()) return nullptr;
    auto pool = pools.find(Consumable::RemoveTierFromId(missileId));
    if (pool == pools.end()) return nullptr;
    IParticleEffect& trail = pool->second.Get();
    // The missile is the key, so it can hold one trail at a time. The subscription is stored in
    // the loan and ends with it.
    Lent& loan = lent[&missile];
    loan = {&pool->second, &trail, missile.OnExplosionFinished.Subscribe([this, &missile] {
                // Moved out before the erase, because the entry owns the subscription whose
                // handler is running. The local copy keeps it alive until the handler returns.
                const Lent back = std::move(lent[&missile]);
                lent.erase(&missile);
                if (!back.trail) return;
                // Removes leftover particles, which would otherwise show up at the next missile
                // that borrows this trail.
                back.trail->Clear();
                back.pool->Release(*back.trail);
            })};
    return &trail;
}

}  // namespace Stratolance::Match
