#include "libs/barrier/TaskBarrier.h"

#include <stdexcept>

#include <gtest/gtest.h>

using Dravo::TaskBarrier;

TEST(TaskBarrier, CallsBackWheneverACheckFindsAllTasksDone) {
    int runs = 0;
    TaskBarrier barrier({"a", "b"}, {[&] { ++runs; }});
    barrier.TaskDone("a");
    barrier.TaskDone("x");
    EXPECT_EQ(runs, 0);
    barrier.TaskDone("b");
    EXPECT_EQ(runs, 1);
    barrier.TaskDone("b");
    EXPECT_EQ(runs, 2);
    barrier.AddTask("b");
    barrier.RemoveTask("b");
    EXPECT_EQ(runs, 2);
    barrier.DestroyCompletionAfterExecution();
    barrier.AddCompletion([&] { runs += 10; });
    EXPECT_EQ(runs, 13);
    barrier.TaskDone("a");
    EXPECT_EQ(runs, 13);
}

TEST(TaskBarrier, CallsBackOnlyWhenAskedInManualMode) {
    int runs = 0;
    TaskBarrier barrier({"a"});
    barrier.ExecuteCompletionManually();
    barrier.AddCompletion([&] { ++runs; });
    barrier.ExecuteCompletion();
    barrier.TaskDone("a");
    EXPECT_EQ(runs, 0);
    barrier.ExecuteCompletion();
    EXPECT_EQ(runs, 1);
}

TEST(TaskBarrier, KeepsItsCallbacksIfOneFails) {
    int runs = 0;
    bool broken = true;
    TaskBarrier barrier({"a"});
    barrier.DestroyCompletionAfterExecution();
    barrier.AddCompletion([&] {
        if (broken) throw std::runtime_error("broken");
    });
    barrier.AddCompletion([&] { ++runs; });
    EXPECT_THROW(barrier.TaskDone("a"), std::runtime_error);
    EXPECT_EQ(runs, 0);
    broken = false;
    barrier.TaskDone("a");
    EXPECT_EQ(runs, 1);
}

TEST(TaskBarrier, ReportsTheStatusOfItsTasks) {
    std::vector<std::string> reports;
    TaskBarrier barrier;
    barrier.AddStatusCallback([&](const std::string& status) { reports.push_back(status); });
    barrier.AddTask("connection");
    barrier.TaskDone("connection");
    barrier.AddTask("player_account");
    barrier.TaskDone("unknown");
    barrier.SetVerbose(false);
    barrier.TaskDone("player_account");
    EXPECT_EQ(reports, (std::vector<std::string>{"| CONNECTION:False |", "| CONNECTION:True |",
                                                 "| connection:True | PLAYER_ACCOUNT:False |"}));
}
