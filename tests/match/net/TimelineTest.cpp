/*
 * Checks a timeline of values by tick: how it is listed, interpolated, replayed tick by tick and
 * pruned. The fixture turns each of these walks into a short text such as "a10 b14 ", so that a
 * whole walk can be compared at once. Ranges include their start and leave out their end. The last
 * test compares listing and removal with a standard container.
 */
#include <gtest/gtest.h>

#include <map>

#include "match/net/Timeline.h"

using namespace Stratolance::Match;

namespace {
struct TimelineTest : testing::Test {
    Engine::World world;
    Timeline<std::string> timeline;

    void Add(std::initializer_list<std::pair<int, const char*>> points) {
        for (auto [tick, data] : points) timeline.Add(tick, data);
    }
    std::string Walk(int t0 = INT32_MIN, int t1 = INT32_MAX) const {
        std::string text;
        for (auto [tick, data] : timeline.GetRange(t0, t1)) text += fmt::format("{}{} ", data, tick);
        return text;
    }
    std::string Lerp(float t) const {
        // Stays "none" if the timeline has nothing to interpolate and doesn't call back.
        std::string text = "none";
        timeline.Lerp(t, [&](auto a, auto b, float factor) { text = fmt::format("{} {} {}", a.data, b.data, factor); });
        return text;
    }
    std::string Simulate(int t0, int t1) const {
        std::string text;
        timeline.Simulate(t0, t1, [&](int tick, const std::string& data) { text += fmt::format("{}{} ", data, tick); });
        return text;
    }
};
}  // namespace

TEST_F(TimelineTest, AnEmptyTimelineDoesNothing) {
    timeline.Prune(5);
    timeline.RemoveBefore(5);
    EXPECT_EQ(Walk() + Simulate(0, 9) + Lerp(3), "none");
    EXPECT_EQ(timeline.GetSize(), 0);
}

// A lone point is paired with itself. Before the first point there is no result, but after the
// last one the final pair is extended: (16 - 10) / (14 - 10) = 1.5.
TEST_F(TimelineTest, InterpolatesBetweenNeighbours) {
    Add({{10, "a"}});
    EXPECT_EQ(Lerp(20), "a a 1");
    Add({{14, "b"}});
    EXPECT_EQ(Lerp(9.5f), "none");
    EXPECT_EQ(Lerp(10), "a b 0");
    EXPECT_EQ(Lerp(12), "a b 0.5");
    EXPECT_EQ(Lerp(16), "a b 1.5");
}

TEST_F(TimelineTest, KeepsAValueUntilTheNextPoint) {
    Add({{10, "a"}, {14, "b"}});
    // The replay starts at tick 10 because nothing is known at 8 and 9, and it stops before 16.
    EXPECT_EQ(Simulate(8, 16), "a10 a11 a12 a13 b14 b15 ");
    EXPECT_EQ(Simulate(12, 13), "a12 ");
    EXPECT_EQ(Simulate(16, 12), "");
}

TEST_F(TimelineTest, ListsTheNewestOfATickFirstButAppliesTheOldest) {
    Add({{5, "a"}, {5, "b"}});
    // Two points of one tick have no distance to divide by, so the factor is 1. Once c exists, the
    // pair is a and c, the neighbours in listed order.
    EXPECT_EQ(Lerp(5), "b a 1");
    Add({{9, "c"}});
    EXPECT_EQ(Walk(5, 10), "b5 a5 c9 ");
    EXPECT_EQ(Walk(5, 9), "b5 a5 ");
    EXPECT_EQ(Lerp(5), "a c 0");
    EXPECT_EQ(Simulate(5, 9), "a5 a6 a7 a8 ");
}

TEST_F(TimelineTest, PruningKeepsTheCurrentValue) {
    Add({{3, "a"}, {5, "b"}, {8, "c"}});
    timeline.Prune(3);
    EXPECT_EQ(Walk(), "a3 b5 c8 ");
    // At tick 7 the value is still b from tick 5, so Prune keeps that point. RemoveBefore has no
    // such exception and drops it.
    timeline.Prune(7);
    EXPECT_EQ(Walk(), "b5 c8 ");
    timeline.RemoveBefore(8);
    EXPECT_EQ(Walk(), "c8 ");
}

TEST_F(TimelineTest, MayChangeWhileItIsIterated) {
    Add({{1, "a"}, {4, "b"}});
    std::string seen;
    for (auto [tick, data] : timeline.GetRange(0, 9)) {
        // The point is added ahead of the current position, so the running loop must still reach
        // it.
        if (data == "a") timeline.Add(3, "new");
        seen += data;
    }
    EXPECT_EQ(seen, "anewb");

    int calls = 0;
    timeline.Simulate(1, 100, [&](int tick, const std::string&) {
        ++calls;
        // Clearing ends the replay at once: ticks 1 to 5 make five calls, although the range goes
        // up to 100.
        if (tick == 5) timeline.Clear();
    });
    EXPECT_EQ(calls, 5);
}

/// Compares the timeline with a plain sorted map over many random changes.
TEST_F(TimelineTest, BehavesLikeAMultimap) {
    Engine::Random random(7);
    Timeline<int> tested;
    std::multimap<int, int> expected;  // A multimap keeps equal keys in the order of insertion.
    for (int i = 0; i < 20000; ++i) {
        // The base tick rises by one in 50 rounds and is shifted by -5 to 5, which yields many
        // equal ticks and many points added out of order.
        int tick = i / 50 + random.Range(-5, 6);
        if (random.Range(0, 10) > 0) {
            tested.Add(tick, i);
            expected.emplace(tick, i);
        } else {
            tested.RemoveBefore(tick - 20);
            expected.erase(expected.begin(), expected.lower_bound(tick - 20));
        }
        int t0 = tick - random.Range(0, 10), t1 = tick + random.Range(0, 10);
        std::vector<int> found, wanted;
        for (auto point : tested.GetRange(t0, t1)) found.push_back(point.data);
        for (auto at = expected.lower_bound(t0); at != expected.lower_bound(std::max(t0, t1));) {
            // Goes through one tick at a time and backwards within it, because the timeline lists
            // the newest point of a tick first.
            auto next = expected.upper_bound(at->first);
            for (auto one = next; one != at;) wanted.push_back((--one)->second);
            at = next;
        }
        ASSERT_EQ(found, wanted);
    }
    EXPECT_EQ(tested.GetSize(), int(expected.size()));
}
