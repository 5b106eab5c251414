/*
 * Tests three independent helpers: a proxy that passes calls through an interceptor, a logger with
 * a replaceable text modifier, and an asset search that finds nothing here. Doubler is the target
 * of the proxied calls, and Gate decides whether they get there.
 */
#include <gtest/gtest.h>

#include "libs/toolbox/AssetFinder.h"
#include "libs/toolbox/CallProxy.h"
#include "libs/toolbox/Logger.h"
#include "support/LogLines.h"

using namespace Dravo::Toolbox;

namespace {
class Doubler : public ICallTarget {
public:
    int calls = 0;
    Engine::Json Call(std::string_view method, const std::vector<Engine::Json>& args) override {
        // Counted before the name is checked, so a call that throws counts too.
        ++calls;
        if (method != "Double") throw std::invalid_argument("no such method");
        return args.at(0).get<int>() * 2;
    }
};

class Gate : public IInterceptor {
public:
    bool open = true;
    // Proceed passes the call on to the target. Without it, the target is not reached and the
    // caller gets null.
    Engine::Json Intercept(Invocation& invocation) override { return open ? invocation.Proceed() : Engine::Json(); }
};
}  // namespace

TEST(Proxy, TheInterceptorDecidesAboutEachCall) {
    Doubler target;
    Gate gate;
    Proxy proxy(target, gate);
    EXPECT_EQ(proxy.Invoke("Double", {21}), 42);
    EXPECT_THROW(proxy.Invoke("Halve"), std::invalid_argument);
    gate.open = false;
    EXPECT_TRUE(proxy.Invoke("Double", {21}).is_null());
    // "Double" and the failed "Halve" arrived; the call at the closed gate did not.
    EXPECT_EQ(target.calls, 2);
}

TEST(ToolboxLogger, AppliesTheModifierToMessages) {
    Engine::World world;
    Support::LogLines& lines = Support::LogLines::Of(world);
    // The modifier stays set until ResetModifier. It changes the message but not the level in
    // front of it: "warning: <a>".
    Logger::SetLogModifier([](const std::string& text) { return "<" + text + ">"; });
    Logger::LogWarning("a");
    Logger::ResetModifier();
    Logger::Log("b");
    EXPECT_EQ(lines.Take(), (std::vector<std::string>{"warning: <a>", "info: b"}));
}

TEST(AssetFinder, FindsNothingWithoutAnEditor) {
    EXPECT_TRUE(AssetFinder<Doubler>::FindAssets("a").empty());
    EXPECT_EQ(AssetFinder<Doubler>::FindFirstAsset(), nullptr);
}
