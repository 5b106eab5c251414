/*
 * Takes Facebook through a login without a device library, the initialization, several login
 * answers and a login with a tracking preference. The device class keeps the listeners it
 * receives, and the test calls them later in place of the library. The callbacks append to one
 * string, which shows their order as well as their number.
 */
#include "platform/core/useracquisition/Facebook.h"

#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "platform/core/Support.h"

using namespace Harrowen::Platform::UserAcquisition;

TEST(Facebook, InitializesTheLibraryOnceAndAlwaysAnswersLogins) {
    Engine::World world;
    std::string heard;
    auto logIn = [&heard](Facebook& facebook) {
        facebook.LogInWithReadPermissions({"email"}, [&heard](const FacebookLoginResult& result) {
            heard += result.AccessToken ? result.AccessToken->UserId : result.Error.empty() ? "cancelled" : "failed";
        });
    };
    Facebook facebook(Support::QuietLogger());
    // The device has no such class yet, so the login is answered with an error at once and isn't
    // left open.
    logIn(facebook);
    EXPECT_EQ(heard, "failed");
    EXPECT_FALSE(facebook.IsInitialized() || facebook.GetCurrentAccessToken());

    int starts = 0;
    std::string preference;
    Engine::DeviceListener start, login;
    Engine::Device::Of(world).SetClass(
        "FacebookSdk", [&](std::string_view method, const auto& arguments, const Engine::DeviceListener& listener) {
            if (method == "init") start = listener, ++starts;
            if (method == "logInWithReadPermissions") login = listener;
            if (method == "loginWithTrackingPreference")
                login = listener, preference = arguments.at(0).template get<std::string>();
            return method == "getCurrentProfile" ? Engine::ParseJson(R"({"firstName": "Ann"})") : Engine::Json();
        });
    heard.clear();
    // Both callbacks wait for a single start of the library and then run in the order of the
    // calls. After that, Init runs its callback at once.
    facebook.Init([&] { heard += "one,"; });
    facebook.Init([&] { heard += "two,"; });
    EXPECT_EQ(heard, "");
    start("onInitComplete", {});
    facebook.Init([&] { heard += "three;"; });
    EXPECT_EQ(heard, "one,two,three;");
    EXPECT_EQ(starts, 1);

    heard.clear();
    // An object with neither a token nor a cancellation counts as failed, and so does an answer
    // that isn't an object. Each login is answered exactly once.
    for (const char* answer : {R"({"accessToken": {"userId": "me,"}})", R"({"cancelled": true})", "{}", "[]"}) {
        logIn(facebook);
        login("onLogin", {Engine::ParseJson(answer)});
    }
    EXPECT_EQ(heard, "me,cancelledfailedfailed");

    std::string nonce;
    facebook.LoginWithTrackingPreference(FacebookLoginTracking::LIMITED, {}, [&](const FacebookLoginResult& result) {
        nonce = result.AuthenticationToken->Nonce;
    });
    EXPECT_EQ(preference, "LIMITED");
    login("onLogin", {Engine::ParseJson(R"({"authenticationToken": {"tokenString": "t", "nonce": "once"}})")});
    EXPECT_EQ(nonce, "once");
    EXPECT_EQ(facebook.GetMobileCurrentProfile()->FirstName, "Ann");
}
