#include "engine/world/FramePacer.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

namespace Engine {

/// Plays for ten minutes on a simulated display, which can keep one finished image waiting. If none waits when the
/// display refreshes, it shows the last one again.
struct Playing {
    double framesPerSecond = 0;
    int repeatedImages = 0;

    /// Without a refresh rate, the display never makes the game wait.
    Playing(int rate, double refreshRate, double otherWait = 0) {
        constexpr double Seconds = 600;
        std::minstd_rand random(1);
        std::uniform_real_distribution<double> work(0.002, 0.005), oversleep(0.00005, 0.00015);
        const double refresh = refreshRate > 0 ? 1 / refreshRate : 2 * Seconds;
        double time = 0, nextRefresh = refresh / 3;
        bool isWaiting = false;
        int frames = 0;
        const auto refreshUntil = [&](double end) {
            for (; nextRefresh <= end; nextRefresh += refresh) {
                repeatedImages += !std::exchange(isWaiting, false);
            }
        };
        FramePacer pacer;
        for (; time < Seconds; ++frames) {
            time += work(random);
            const double finished = time;
            time += otherWait;
            refreshUntil(time);
            if (isWaiting && refreshRate > 0) refreshUntil(time = nextRefresh);
            isWaiting = true;
            pacer.HandleDisplayWait(time - finished);
            const double due = pacer.NextFrame(time, rate);
            if (due > time) time = due + oversleep(random);
        }
        framesPerSecond = frames / Seconds;
    }
};

TEST(FramePacer, ADisplayShowsHardlyAnImageTwice) {
    struct Row {
        int rate;
        double refreshRate;
    };
    for (const Row& row : {Row{60, 59.95}, Row{60, 60}, Row{75, 74.97}, Row{120, 119.88}, Row{144, 143.9}}) {
        EXPECT_LE(Playing(row.rate, row.refreshRate).repeatedImages, 20) << row.refreshRate;
    }
}

TEST(FramePacer, KeepsThePlayersRateIfNothingWaitsForADisplay) {
    for (int rate : {30, 60, 144}) EXPECT_NEAR(Playing(rate, 0).framesPerSecond, rate, 0.01);
    // A graphics card that draws for a long time isn't a slow display.
    EXPECT_NEAR(Playing(60, 0, 0.006).framesPerSecond, 60, 0.2);
}

}  // namespace Engine
