/*
 * Times ray and sphere casts, line-of-sight tests and physics steps in a world like that of a
 * dogfight. Battle fills a world with terrain, aircraft and bullets, and its Move shifts them
 * before each round, so that queries and steps work on colliders that have just changed. The time
 * of Move is therefore part of those results, and OnlyMove shows it alone. The terrain is built
 * once and shared, which keeps the hundred worlds of Rooms affordable.
 */
#include "engine/physics/Physics.h"

#include "support/Allocations.h"

using namespace Engine;

namespace {
enum Layers { Default = 0, Aircraft = 2, Bullets = 4 };

/// Returns a terrain of 10 km with hills of up to 500 m, shared by all worlds.
const std::shared_ptr<const HeightField>& Island() {
    static const auto island = [] {
        // 513 samples a side give 512 cells of about 19.5 m over 10 km. The rows run along x, so
        // the sample at (x, z) has the index z * 513 + x.
        constexpr int Samples = 513;
        std::vector<float> heights;
        heights.reserve(Samples * Samples);
        for (int z = 0; z < Samples; ++z) {
            for (int x = 0; x < Samples; ++x) {
                heights.push_back(400 * std::sin(float(x) * 0.05f) * std::cos(float(z) * 0.04f) +
                                  100 * std::sin(float(x) * 0.31f + float(z) * 0.17f));
            }
        }
        Rect area{-5000, -5000, 10000, 10000};
        return std::make_shared<const HeightField>(area, Samples, Samples, std::move(heights));
    }();
    return island;
}

/// A world with the colliders of a dogfight. All of them move between steps.
class Battle {
public:
    Battle(int targets, int bullets) {
        Entity::Create("ground").Add<HeightFieldCollider>().SetField(Island());
        // Bullets do not touch each other. With 300 of them this spares the engine up to 44,850
        // pairs.
        Physics::Current().SetLayersTouch(Bullets, Bullets, false);
        // The three shapes take turns: 41 targets become 14 spheres, 14 boxes and 13 capsules.
        for (int i = 0; i < targets; ++i) {
            Entity& entity = Add(Aircraft);
            if (i % 3 == 0) {
                entity.Add<SphereCollider>().SetRadius(8);
            } else if (i % 3 == 1) {
                entity.Add<BoxCollider>().SetSize({12, 4, 16});
            } else {
                entity.Add<CapsuleCollider>().SetHeight(16);
            }
        }
        for (int i = 0; i < bullets; ++i) {
            auto& sphere = Add(Bullets).Add<SphereCollider>();
            sphere.SetTrigger(true);
            sphere.SetRadius(1);
        }
    }

    /// Moves all colliders by one tick.
    void Move() {
        // A flyer beyond 3,000 m on x or z still moves there, but turns round for the next tick.
        // At x = 2998 and 300 m/s it goes to 3005.5, and one tick later it is back at 2998 and
        // keeps its new course.
        for (Flyer& flyer : flyers) {
            Vector3 position = flyer.body->Owner().Position() + flyer.velocity * 0.025f;
            if (std::abs(position.x) > 3000 || std::abs(position.z) > 3000) flyer.velocity = -flyer.velocity;
            // Bullets move through their body and aircraft through their entity, so both ways of
            // moving a collider are measured.
            if (flyer.body->Owner().Layer() == Bullets) {
                flyer.body->MovePosition(position);
            } else {
                flyer.body->Owner().SetPosition(position);
            }
        }
    }
    // Returns a random point 20 to 800 m above the ground, within the area that the flyers keep
    // to.
    Vector3 Somewhere() {
        Random& random = world.Randoms();
        float x = random.Range(-3000.0f, 3000.0f), z = random.Range(-3000.0f, 3000.0f);
        return {x, Island()->HeightAt(x, z) + random.Range(20.0f, 800.0f), z};
    }

    // Declared before the flyers and built before the constructor's body, which creates its
    // entities in it.
    World world;

private:
    struct Flyer {
        // Not owned: the body belongs to its entity in the world.
        RigidBody* body;
        Vector3 velocity;
    };

    Entity& Add(int layer) {
        Entity& entity = Entity::Create("flyer");
        entity.SetLayer(layer);
        // Higher than all but the highest hills.
        Vector3 place = Somewhere();
        entity.SetPosition({place.x, world.Randoms().Range(300.0f, 1100.0f), place.z});
        // The course lies within a unit sphere and its height is dropped, so an aircraft flies
        // level at no more than 300 m/s. A bullet is four times as fast and covers up to 30 m in a
        // tick of 0.025 s.
        Vector3 course = world.Randoms().InsideUnitSphere();
        auto& body = entity.Add<RigidBody>();
        // Kinematic bodies go where the code puts them and are not driven by forces or gravity.
        body.SetKinematic(true);
        flyers.push_back({&body, {course.x * 300, 0, course.z * 300}});
        if (layer == Bullets) flyers.back().velocity = flyers.back().velocity * 4;
        return entity;
    }

    std::vector<Flyer> flyers;
};

/// Measures 10,000 casts of up to 2 km. The argument is the radius in metres; 0 casts rays.
void Casts(benchmark::State& state) {
    Battle battle(200, 0);
    struct Ray {
        Vector3 from, direction;
    };
    std::vector<Ray> rays(10000);
    for (Ray& ray : rays) {
        ray.from = battle.Somewhere();
        ray.direction = battle.Somewhere() - ray.from;
    }
    float radius = float(state.range(0));
    int hits = 0, rounds = 0;
    Run(state, [&] {
        battle.Move();
        ++rounds;
        for (const Ray& ray : rays) {
            RayHit hit;
            hits += Physics::Current().SphereCast(ray.from, radius, ray.direction, 2000, AllLayers, hit);
        }
    });
    // The mean number of hits in a round of 10,000 casts. A jump in it shows that a change altered
    // the results and not just the speed.
    state.counters["hits"] = double(hits) / rounds;
}
BENCHMARK(Casts)->Arg(0)->Arg(5)->Unit(benchmark::kMicrosecond);

void LinesOfSight(benchmark::State& state) {
    Battle battle(200, 0);
    // Each pair of neighbours forms a line, so 10,000 lines need 10,001 points.
    std::vector<Vector3> points(10001);
    for (Vector3& point : points) point = battle.Somewhere();
    int blocked = 0;
    Run(state, [&] {
        battle.Move();
        for (size_t i = 0; i < 10000; ++i) {
            // The mask holds only the Default layer, so aircraft do not block the view.
            blocked += Physics::Current().Blocked(points[i], points[i + 1], MaskOf(Default));
        }
    });
    benchmark::DoNotOptimize(blocked);
}
BENCHMARK(LinesOfSight)->Unit(benchmark::kMicrosecond);

/// Measures a physics step. The arguments are the numbers of moving targets and bullets.
void Step(benchmark::State& state) {
    Battle battle(int(state.range(0)), int(state.range(1)));
    Run(state, [&] {
        battle.Move();
        Physics::Current().Step(0.02f);
    });
}
BENCHMARK(Step)->Args({6, 300})->Args({41, 300})->Unit(benchmark::kMicrosecond);

/// Measures a tick of a hundred matches on one thread.
void Rooms(benchmark::State& state) {
    std::vector<std::unique_ptr<Battle>> rooms;
    for (int i = 0; i < 100; ++i) rooms.push_back(std::make_unique<Battle>(41, 300));
    Run(state, [&] {
        for (auto& room : rooms) {
            // Makes this room's world the current one until the end of the pass.
            // Physics::Current() in the next lines depends on it.
            World::Use use(room->world);
            room->Move();
            Physics::Current().Step(0.02f);
        }
    });
}
BENCHMARK(Rooms)->Unit(benchmark::kMicrosecond);

/// Moves the same entities without a physics step, as a baseline for Rooms.
void OnlyMove(benchmark::State& state) {
    Battle battle(6, 300);
    Run(state, [&] { battle.Move(); });
}
BENCHMARK(OnlyMove)->Unit(benchmark::kMicrosecond);
}  // namespace
