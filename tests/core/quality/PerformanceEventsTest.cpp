/*
 * Checks which calls reach the platform's performance service and when. A fake device class
 * records them as text, while a starter component runs the routine that starts the service during
 * the first frame. Context, quality and load state set before that are held back and handed over
 * together; afterwards they are sent at once. If the start fails, nothing is sent.
 */
#include "core/quality/PerformanceEvents.h"

#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "engine/world/World.h"

using namespace Stratolance;
using Performance::Events;

namespace {
struct Starter final : Engine::Component {
    void OnCreate() override { StartRoutine(Events::InitPlatformMonitor()); }
};

struct PerformanceEventsTest : testing::Test {
    Engine::World world;
    std::vector<std::string> calls;
    std::string error;

    PerformanceEventsTest() {
        // Answers for the service. The start call returns the error text and is not recorded, so a
        // test can make it fail by setting the text before the first frame. For startLoading only
        // the name is recorded. The 7 it returns is the handle that stopLoading has to pass back.
        Engine::Device::Current().SetClass(
            "PerformanceTelemetry", [this](std::string_view method, const std::vector<Engine::Json>& arguments, auto&) {
                std::string call(method);
                for (auto& argument : arguments) call += " " + argument.dump();
                if (method == "start") return Engine::Json(error);
                calls.push_back(method == "startLoading" ? std::string(method) : call);
                return Engine::Json(7);
            });
        Engine::Entity::Create("Starter").Add<Starter>();
    }
    // Hands out the recorded calls and empties the list, so each check sees only what happened
    // since the previous one.
    std::vector<std::string> Calls() { return std::exchange(calls, {}); }
};
using Texts = std::vector<std::string>;

TEST_F(PerformanceEventsTest, HandsOverWhatHappenedBeforeTheServiceStarted) {
    Events::PopLoadState();  // Does nothing, because no load state was pushed.
    Events::PushLoadState();
    Events::SetContext(QualityContext::HangarOutdoors, 30);
    Events::SetQuality(QualityLevel::High, 1);
    EXPECT_EQ(Calls(), Texts{});
    world.RunFrame(0);
    // The frame rate is sent as a code, not as a number of frames: 30 becomes 1 here and 45
    // becomes 0 further down.
    EXPECT_EQ(Calls(), (Texts{R"(setAnnotation {"context":1,"targetFramerate":1})",
                              R"(setFidelityParameters {"level":3,"renderScale":1.0})", "startLoading"}));
    {
        // Load states nest. The inner one starts and ends without a call, because only the
        // outermost push and pop reach the service.
        const auto inner = Events::PushScopedLoadState();
    }
    EXPECT_EQ(Calls(), Texts{});
    Events::PopLoadState();
    EXPECT_EQ(Calls(), Texts{"stopLoading 7"});
    Events::SetContext(QualityContext::Game, 45);
    EXPECT_EQ(Calls(), Texts{R"(setAnnotation {"context":2,"targetFramerate":0})"});
}

TEST_F(PerformanceEventsTest, SendsNothingIfTheServiceFails) {
    error = "Forbidden";
    world.RunFrame(0);
    Events::PushLoadState();
    Events::SetQuality(QualityLevel::Low, 1);
    EXPECT_EQ(Calls(), Texts{});
}
}  // namespace
