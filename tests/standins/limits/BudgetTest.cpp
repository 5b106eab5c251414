/*
 * Checks an allowance against a clock that the test moves by hand: use empties it, time refills it
 * up to its ceiling, and players don't share it.
 */
#include "standins/limits/Budget.h"

#include <gtest/gtest.h>

using namespace Stratolance;

namespace {

TEST(BudgetTest, AllowancesArePerPlayerAndRefillWithTime) {
    int64_t now = 1000;
    Budget budget({.reports = {2, 60}, .experience = {100, 100}}, [&] { return now; });
    const auto reports = [&](const char* who) { return budget.Allows(&ServerLimits::reports, who); };
    EXPECT_TRUE(reports("ann") && reports("ann"));
    EXPECT_FALSE(reports("ann"));
    EXPECT_TRUE(reports("ben"));
    // A minute brings back one of Ann's two reports, not both.
    now += 60;
    EXPECT_TRUE(reports("ann"));
    EXPECT_FALSE(reports("ann"));
    now += 24 * 3600;
    EXPECT_TRUE(reports("ann") && reports("ann"));
    EXPECT_FALSE(reports("ann")) << "it doesn't pile up";

    // Share grants what is left: 70 of 100, then 30 of the 70 asked for, then 0.
    EXPECT_EQ(budget.Share(&ServerLimits::experience, "ann", 70), 70);
    EXPECT_EQ(budget.Share(&ServerLimits::experience, "ann", 70), 30);
    EXPECT_EQ(budget.Share(&ServerLimits::experience, "ann", 70), 0);
}

}  // namespace
