/*
 * Tests small value types of the platform that need neither a running world nor a server. Each
 * test makes its own values, so no state passes between them and their order does not matter. Most
 * checks sit on an edge, such as the longest text allowed, a number without a service or a field
 * left out.
 */
#include <gtest/gtest.h>

#include "platform/api/Audience.h"
#include "platform/api/HarrowenPlatformOptions.h"
#include "platform/api/InstallEvent.h"
#include "platform/api/PlatformService.h"
#include "platform/api/configuration/ABTest.h"
#include "platform/api/configuration/ConfigScope.h"
#include "platform/api/notifications/Notification.h"

using namespace Harrowen::Platform;
using namespace Harrowen::Platform::Notifications;

namespace {

// Gives an empty text for a notification that could be built and the error otherwise. The tests
// compare only the end of it, as other words may come first.
std::string Refusal(const NotificationBuilder& builder) {
    const Result<Notification> result = builder.Build();
    return result.IsSuccessful() ? "" : Result<>::Error(result.Exception()).ToString();
}

TEST(PlatformModels, RefuseNotificationsThatNoDeviceCouldShow) {
    // Both texts have exactly the greatest length allowed, so one more letter is too much.
    const std::string title(50, 't'), text(150, 'd');
    // Adds a trigger, so that its absence does not hide the fault under test.
    auto at = [](std::string title, std::string text) {
        return NotificationBuilder::Create(title, text).WithDateTimeTrigger(Engine::DateTime());
    };
    EXPECT_EQ(Refusal(at(title, text)), "");
    // The description is empty as well, yet the length is reported: lengths are checked before
    // emptiness. The next line shows the same with the title empty.
    EXPECT_TRUE(Refusal(at(title + "t", "")).ends_with("Title exceeded the maximum size of 50 characters."));
    EXPECT_TRUE(Refusal(at("", text + "d")).ends_with("Description exceeded the maximum size of 150 characters."));
    EXPECT_TRUE(Refusal(at("", text)).ends_with("Title cannot be null or empty."));
    EXPECT_TRUE(Refusal(at(title, "")).ends_with("Description cannot be null or empty."));
    EXPECT_TRUE(Refusal(NotificationBuilder::Create(title, text)).ends_with("without a trigger"));
    auto picture = at(title, text).WithImageURL("http://x/y.png", NotificationImageFallback::ShowWithoutImage);
    EXPECT_TRUE(Refusal(picture).ends_with("Style must be BigPictureStyle when ImageURL is provided."));
    EXPECT_EQ(Refusal(picture.WithStyle(NotificationStyle::BigPictureStyle)), "");
}

TEST(PlatformModels, FindServicesByName) {
    // Ties the number 19 to its name, so a service inserted before it would be noticed.
    EXPECT_EQ(PlatformServices::ToCanonicalString(PlatformService(19)), "Notifications");
    EXPECT_EQ(PlatformServices::ToCanonicalString(PlatformService::Wallet), "Wallet");
    // A number without a service throws instead of giving an empty name.
    EXPECT_THROW(PlatformServices::ToCanonicalString(PlatformService(32)), std::out_of_range);
}

TEST(PlatformModels, ReadIncompleteConfigurations) {
    using namespace Configuration;
    const Scopes scopes({{"shop", {"shop", {{"id", 5}}, ConfigSource::DiskCache, 1}}});
    ASSERT_TRUE(scopes.GetConfigScope("shop"));
    EXPECT_EQ(scopes.GetConfigScope("shop")->Parse<Audience>().Id, 5);
    // The scope holds an object and not a list, which gives an empty vector and no exception.
    EXPECT_EQ(scopes.GetConfigScope("shop")->Parse<std::vector<int>>().size(), 0u);
    EXPECT_EQ(scopes.GetConfigScope("  "), nullptr);
    // The extra parentheses keep the macro from splitting the braces at their comma.
    EXPECT_FALSE((ConfigScope{" ", Engine::Json::object()}.IsValid()));
}

TEST(PlatformModels, ChooseTheEnvironmentByTheTypeOfBuild) {
    using enum PlatformEnvironment;
    EXPECT_EQ(HarrowenPlatformOptions().Environment, Production);
    // Development wins over staging, and alpha over production. With no kind named at all, a build
    // that is not for retail counts as staging.
    const std::pair<PlatformEnvironmentEvaluator, PlatformEnvironment> cases[] = {
        {{.IsDevelopment = true, .IsStaging = true}, Development},
        {{.IsStaging = true}, Staging},
        {{.IsAlpha = true, .IsProduction = true}, Alpha},
        {{.IsProduction = true, .IsRetailBuild = false}, Production},
        {{.IsRetailBuild = false}, Staging}};
    for (const auto& [build, environment] : cases) EXPECT_EQ(build.DetermineEnvironment(), environment);
}

TEST(PlatformModels, CountAPlayerOnceForATest) {
    ABTestTest test{"price", "", 2, "running"};
    EXPECT_TRUE(test.IsTrackable());
    // The test has no group yet, which is printed as (undef).
    EXPECT_EQ(test.ToString(), "price:2=(undef)");
    test.Burn();
    // Burning turns version 2 into -2. The second call must leave it there; merely changing the
    // sign would make the test trackable again.
    test.Burn();
    EXPECT_EQ(test.version, -2);
    EXPECT_FALSE(test.IsTrackable());
    // A positive version is not enough, as the test has to be running too.
    EXPECT_FALSE((ABTestTest{"price", "a", 3, "finished"}.IsTrackable()));
}

}  // namespace
