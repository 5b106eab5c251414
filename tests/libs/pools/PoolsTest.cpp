/*
 * Checks the pools that hand out elements and take them back, first with plain numbers and then
 * with entities and components. The number pools record each call of their handlers, so the tests
 * see the order of getting, releasing and destroying. The others are judged by what is active or
 * enabled after each step.
 */
#include <gtest/gtest.h>

#include "engine/world/World.h"
#include "libs/pools/ObjectPool.h"
#include "libs/pools/PoolFactory.h"
#include "libs/pools/UIObjectPool.h"

using namespace Engine;
using namespace Stratolance::Framework::Pool;

namespace {
// Serves as its own canvas. Canvas is const but returns a changeable component, hence the cast.
class Marker : public Component, public IPooledUiCanvas {
public:
    Component& Canvas() const override { return const_cast<Marker&>(*this); }
};

// Makes the numbers 1, 2, 3 and so on, and notes what the pool does with them. The handlers keep a
// pointer to this object, so it has to outlive its pools.
struct Numbers {
    int made = 0;
    std::vector<std::string> calls;

    ObjectPool<int> Pool(int capacity, int maxSize) {
        auto note = [this](const char* what) {
            return [this, what](int& n) { calls.push_back(what + std::to_string(n)); };
        };
        return {{[this] { return ++made; }, note("get"), note("release"), note("destroy")}, capacity, maxSize};
    }
};
using Calls = std::vector<std::string>;
}  // namespace

TEST(ObjectPool, ReturnsTheMostRecentlyReleasedElement) {
    Numbers numbers;
    auto pool = numbers.Pool(3, 3);
    EXPECT_EQ(numbers.made, 3);
    // The pool made 1, 2 and 3 in advance and hands out the last one first.
    EXPECT_EQ(pool.Get(), 3);
    pool.Release(3);
    EXPECT_EQ(pool.Get(), 3);
    EXPECT_EQ(numbers.calls, (Calls{"get3", "release3", "get3"}));
}

TEST(ObjectPool, KeepsNoMoreElementsThanItsMaximum) {
    Numbers numbers;
    {
        auto pool = numbers.Pool(3, 2);
        int element = pool.Get();
        // With 3 handed out, 1 and 2 already fill the maximum of 2. So 3 is destroyed, without a
        // call of the release handler.
        pool.Release(element);
        EXPECT_EQ(numbers.calls, (Calls{"get3", "destroy3"}));
        numbers.calls.clear();
    }
    EXPECT_EQ(numbers.calls, (Calls{"destroy1", "destroy2"}));

    // This pool keeps nothing. The count goes on from 3, so the first element is 4, and as that is
    // destroyed on its release, the next is 5.
    auto none = numbers.Pool(0, 0);
    EXPECT_EQ(none.Get(), 4);
    none.Release(4);
    EXPECT_EQ(none.Get(), 5);
}

TEST(PoolFactory, StartsWithInactiveCopies) {
    World world;
    Entity& original = Entity::Create("Missile");
    Entity& parent = Entity::Create("Missiles");
    original.Add<Marker>();
    auto pool = PoolFactory::TemplatePool(*original.Get<Marker>(), 6, &parent);
    ASSERT_EQ(parent.ChildCount(), 6);
    for (int i = 0; i < 6; ++i) EXPECT_FALSE(parent.Child(i).ActiveSelf());
    EXPECT_NE(parent.Child(0).Name(), parent.Child(1).Name());

    Ref<Marker> marker = pool.Get();
    EXPECT_EQ(&marker->Owner(), &parent.Child(5));
    EXPECT_TRUE(marker->Owner().ActiveSelf());
    pool.Release(marker);
    EXPECT_FALSE(marker->Owner().ActiveSelf());
    parent.DestroyNow();
    // The marker was destroyed together with its parent. Releasing it and clearing the pool must
    // cope with that.
    pool.Release(marker);
    pool.Clear();

    auto entities = PoolFactory::TemplatePool(original, 1);
    EXPECT_TRUE(entities.Get()->ActiveSelf());
}

TEST(PoolFactory, HidesOnlyTheCanvasOfInterfaceElements) {
    World world;
    auto pool = PoolFactory::UiCanvasTemplatePool(Entity::Create("Pin").Add<Marker>(), 1);
    Ref<Marker> marker = pool.Get();
    EXPECT_TRUE(marker->Enabled());
    pool.Release(marker);
    EXPECT_FALSE(marker->Enabled());
    EXPECT_TRUE(marker->Owner().ActiveSelf());
}

TEST(UIObjectPool, ShowsOnlyTheRequestedNumberOfRows) {
    World world;
    Entity& original = Entity::Create("Row");
    original.Add<Marker>();
    Entity& parent = Entity::Create("Rows");
    Marker& first = Entity::Create("first", &parent).Add<Marker>();
    int made = 0;
    Stratolance::Utils::UIObjectPool<Marker> rows(original, parent, [&](Marker&) { ++made; });
    // The child that was already there becomes the first row and is passed to the function like a
    // new one.
    EXPECT_EQ(made, 1);
    rows.SetNumberOfActiveComponents(3);
    EXPECT_EQ(rows.GetComponents()[0].Get(), &first);
    EXPECT_EQ(made, 3);
    rows.SetNumberOfActiveComponents(1);
    EXPECT_TRUE(first.IsActiveAndEnabled());
    EXPECT_FALSE(rows.GetComponents()[1]->IsActiveAndEnabled());
    // The second row was only hidden, so it is shown again and the number made stays at 3.
    rows.SetNumberOfActiveComponents(2);
    EXPECT_TRUE(rows.GetComponents()[1]->IsActiveAndEnabled());
    EXPECT_EQ(made, 3);
}
