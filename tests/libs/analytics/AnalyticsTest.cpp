#include "libs/analytics/Analytics.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "engine/world/World.h"
#include "libs/analytics/Monitor.h"

using namespace Dravo;
using testing::ElementsAre;

namespace {
class FakeAnalytics : public IAnalytics {
public:
    bool Initialized() const override { return true; }
    bool IsEnabled() const override { return true; }
    std::string AdId() const override { return "ad"; }
    std::string ActivationDate() const override { return "today"; }
    bool IsFirstSession() const override { return true; }
    std::string FirstInstallId() const override { return "fiu"; }
    void AddTrackingConsentListener(std::function<void(bool)> listener) override { listener(true); }
    void Initialize() override {}
    void SendEvent(const std::string& id, const AnalyticsParameters& parameters, bool) override {
        events.push_back(id + Engine::ToJsonText(parameters));
    }
    void SendEvent(const google::protobuf::Message&, bool) override {}

    std::vector<std::string> events;
};
}  // namespace

TEST(Analytics, DropsEventsUntilSomebodyTakesThem) {
    Engine::World world;
    Analytics::SendEvent("early");
    EXPECT_THROW(Analytics::Initialize(), std::logic_error);
    FakeAnalytics fake;
    Analytics::Install(&fake);
    Analytics::SendEvent("late", {{"a", "1"}});
    EXPECT_EQ(Analytics::FirstInstallId(), "fiu");
    Analytics::Install(nullptr);
    EXPECT_FALSE(Analytics::IsEnabled());
    EXPECT_THAT(fake.events, ElementsAre(R"(late{"a":"1"})"));
}

TEST(Monitor, MergesParameters) {
    Engine::World world;
    std::vector<std::string> calls;
    Engine::Device::Of(world).SetClass("MonitoringWrapper", [&](auto method, auto& arguments, auto&) {
        calls.push_back(std::string(method) + Engine::JsonText(arguments));
        return Engine::Json();
    });
    Monitor monitor("Remote", {{"a", "1"}, {"b", "2"}});
    monitor.LogEvent("failed", {{"b", "3"}, {"c", "4"}, {"d", ""}});
    monitor.LogEvent("again");
    EXPECT_THAT(calls, ElementsAre("Init[]", R"(send["Remote.failed",{"a":"1","b":"3","c":"4"}])",
                                   R"(send["Remote.again",{"a":"1","b":"2"}])"));
}
