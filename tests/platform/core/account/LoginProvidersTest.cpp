/*
 * Runs the login providers against a scripted device. AddClass registers a class whose methods
 * reply from answers and whose callbacks are kept in listeners; a test starts a login, calls the
 * stored listener to play the device's reply, and reads the outcome with Told. A listener exists
 * only after the provider has made its call, so the login must come first. Other tests cover the
 * names of providers, logins in an editor, the stored test identity and what gets logged.
 */
#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "engine/device/Device.h"
#include "engine/net/HttpListener.h"
#include "platform/core/Support.h"
#include "platform/core/account/recovery/providers/FacebookProvider.h"
#include "platform/core/account/recovery/providers/GooglePlayGamesProvider.h"
#include "platform/core/account/recovery/providers/GoogleSignInProvider.h"
#include "platform/core/account/recovery/providers/SimpleProviders.h"
#include "support/Await.h"
#include "support/LogLines.h"

using namespace Harrowen::Platform;

namespace {

struct LoginProvidersTest : testing::Test {
    Engine::World world;
    const PlatformLogger logger = Support::QuietLogger();
    /// Results of the device's methods by name, and the listeners of calls that answer later.
    std::map<std::string, Engine::Json, std::less<>> answers;
    std::map<std::string, Engine::DeviceListener, std::less<>> listeners;

    void AddClass(const std::string& name) {
        Engine::Device::Of(world).SetClass(
            name, [this](std::string_view method, const auto&, const Engine::DeviceListener& listener) {
                // Keeps the latest listener for each method, so a repeated login replaces the one
                // before.
                if (listener) listeners[std::string(method)] = listener;
                const auto answer = answers.find(method);
                // A method without a prepared answer returns null JSON, so a test lists just the
                // answers it depends on.
                return answer == answers.end() ? Engine::Json() : answer->second;
            });
    }
    /// Returns the user's id, or the reason for a failed login.
    std::string Told(const Engine::Task<ProviderLogin>& login, Support::Place place = Support::Place::current()) {
        const ProviderLogin& told = Support::Await(world, login, place);
        return told.player ? told.player->id : told.problem;
    }
};

}  // namespace

TEST_F(LoginProvidersTest, FindsProvidersByAllTheirNames) {
    const std::pair<const char*, std::optional<ProviderType>> cases[] = {
        {"GOOGLEPLAY", ProviderType::GooglePlayGames},
        {"googleplaygames", ProviderType::GooglePlayGames},
        {"appleid", ProviderType::SignInWithApple},
        {"dummyemail", ProviderType::Dummy},
        {"deviceid", ProviderType::DeviceId},
        {"twitter", std::nullopt},
        {"", std::nullopt}};
    for (const auto& [name, type] : cases) EXPECT_EQ(ProviderTypes::From(name), type) << name;
    // Each type's canonical name must lead back to the same type, which also catches a type that
    // was added without a name.
    for (ProviderType type : ProviderTypes::All) {
        EXPECT_EQ(ProviderTypes::From(ProviderTypes::ToCanonicalString(type)), type);
    }
}

TEST_F(LoginProvidersTest, ReturnsTheSocialNetworksUser) {
    const TrackingTransparencyService tracking{PlatformThreading()};
    const UserAcquisition::Facebook facebook(logger);
    // The device has no FacebookSdk class yet, which leaves the provider disabled; the one used
    // below is created after AddClass.
    EXPECT_FALSE(FacebookProvider(logger, tracking, facebook).IsEnabled());

    AddClass("FacebookSdk");
    FacebookProvider provider(logger, tracking, facebook);
    // Login has to run before the listener is called, since that call is what stores the listener
    // under logInWithReadPermissions.
    auto logInWith = [&](const char* result) {
        auto login = provider.Login();
        EXPECT_TRUE(provider.IsWaitingLoginResponse());
        listeners["logInWithReadPermissions"]("onLogin", {Engine::ParseJson(result)});
        return Told(login);
    };
    // The device claims a logged-in user, but getCurrentAccessToken still returns null, so the
    // cases below go through the full login.
    answers["isLoggedIn"] = true;
    // The first case has both an error and a cancellation, and the error wins. A token of blanks
    // counts as missing, like an empty user id.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"error": "no network", "cancelled": true})", "no network"},
        {R"({"cancelled": true})", "Login process was cancelled"},
        {R"({"accessToken": {"userId": "7", "tokenString": " "}})", "Token was null"},
        {R"({"accessToken": {"userId": "", "tokenString": "t"}})", "UserID was null"},
        {R"({"accessToken": {"userId": "7", "tokenString": "t"}})", "7"}};
    for (const auto& [result, told] : cases) EXPECT_EQ(logInWith(result), told);

    // A user who is already logged in isn't asked again.
    answers["getCurrentAccessToken"] = {{"userId", "8"}, {"tokenString", "t"}};
    EXPECT_EQ(Told(provider.Login()), "8");
}

TEST_F(LoginProvidersTest, TakesTheUserIdFromTheSignedToken) {
    // Each provider takes ownership of its bridge, so every use needs a new one.
    auto bridge = [&] { return std::make_unique<GoogleSignInAndroidBridge>(logger); };
    EXPECT_FALSE(GoogleSignInProvider(logger, bridge()).IsEnabled());

    AddClass("GoogleSignInAndroidEntry");
    answers = {{"initialize", true}, {"isAvailable", true}, {"isSignedIn", true}};
    GoogleSignInProvider provider(logger, bridge());
    const auto login = provider.Login();
    // The second login fails at once and leaves the first one pending, which is completed below.
    EXPECT_EQ(Told(provider.Login()), "Login already in progress");
    const char* token = "h.eyJzdWIiOiAicmVhbCJ9.s";  // The payload of this token is {"sub": "real"}.
    // The device reports the id "other", but the token's payload names "real", and the token
    // decides. Sign-in and sign-out events both arrive through the listener given to initialize.
    listeners["initialize"]("OnSignInSuccess", {"other", token});
    EXPECT_EQ(Told(login), "real");

    EXPECT_TRUE(provider.Logout());
    listeners["initialize"]("OnSignOutFailure", {"no"});
    // Gives the event a few frames to take effect; after a failed sign-out the user must still be
    // there.
    for (int i = 0; i < 3; ++i) world.RunFrame();
    EXPECT_EQ(provider.GetUserId(), "real");
    EXPECT_TRUE(provider.Logout());
    listeners["initialize"]("OnSignOutSuccess", {});
    for (int i = 0; i < 3; ++i) world.RunFrame();
    EXPECT_FALSE(provider.IsLogged());
}

TEST_F(LoginProvidersTest, RefusesLoginsInAnEditor) {
    GoogleSignInEditorBridge bridge(logger);
    EXPECT_FALSE(bridge.IsAvailable());
    EXPECT_THAT(Told(bridge.SignIn()), testing::HasSubstr("not available in the editor"));
    EXPECT_EQ(Support::Await(world, bridge.SignOut()), "");
    GoogleSignInProvider provider(logger, std::make_unique<GoogleSignInEditorBridge>(logger));
    // A missing platform is reported as the result of the login, not as an exception, and having
    // no bridge at all gives the same answer.
    EXPECT_EQ(Told(provider.Login()), "Google Sign-In is not available on this platform");
    GoogleSignInProvider withoutBridge(logger);
    EXPECT_EQ(Told(withoutBridge.Login()), "Google Sign-In is not available on this platform");
}

TEST_F(LoginProvidersTest, KeepsATestIdentityUntilTheLogout) {
    const std::filesystem::path path = world.Options().data / "tester.json";
    const Harrowen::FilePersistency file(path);
    // The lambda captures nothing, so the coroutine doesn't depend on the closure's lifetime. It
    // returns the identity "me" with the token "t".
    auto ask = []() -> Engine::Task<ProviderLogin> { co_return ProviderLogin{{{"me", "t", {}}}, {}}; };
    // Without a function to ask for an identity the provider is disabled.
    EXPECT_FALSE(DummyProvider({}, file).IsEnabled());
    DummyProvider first(ask, file);
    EXPECT_EQ(Told(first.Login()), "me");
    // A new provider on the same file finds the identity, so the login is kept in the file and not
    // just in the first object.
    EXPECT_TRUE(DummyProvider(ask, file).IsLogged());
    first.Logout();
    EXPECT_FALSE(DummyProvider(ask, file).IsLogged());
    // Unreadable JSON counts as not logged in and must not throw from IsLogged.
    Engine::ReplaceFile(path, "{");
    EXPECT_FALSE(DummyProvider(ask, file).IsLogged());
}

TEST_F(LoginProvidersTest, LogsGrantedPermissionsButNoSecrets) {
    // Port 0 lets the system choose a free port, which service.Port() then tells. The word SECRET
    // marks the values that must not reach the log.
    Engine::HttpListener service("127.0.0.1", 0, [](const Engine::HttpCall&) {
        return Engine::HttpAnswer{
            .body = R"({"token": "SECRET", "accessToken": "SECRET", "metadata": {"name": "Ace", "level": 3}})"};
    });
    PlatformServiceHosts hosts;
    hosts.AuthenticationHost = "http://127.0.0.1:" + std::to_string(service.Port());
    // Logs from the Debug level on, because the absence of SECRET would prove little if the
    // detailed records were suppressed.
    const PlatformLogger talkative(PlatformThreading(), {PlatformLogLevel::Debug, false}, [] { return LogIdentity(); });
    Support::LogLines& lines = Support::LogLines::Of(world);

    AddClass("PlayGamesPlatform");
    answers = {{"isAuthenticated", true}, {"getUserId", "ace"}};
    GooglePlayGamesProvider provider(talkative, {{hosts, talkative}, "game", talkative});
    const auto login = provider.LoginWithScopes({"EMAIL", "PROFILE"});
    // The request for server access may be made some frames after the login starts, so its
    // listener has to be awaited before it is called.
    Support::RunUntil(world, [&] { return listeners.contains("requestServerSideAccess"); });
    // The access code is marked as secret as well, while the granted scopes beside it are expected
    // in the log.
    listeners["requestServerSideAccess"]("onAccess", {"SECRET", {"EMAIL", "PROFILE"}});
    EXPECT_EQ(Told(login), "ace");
    std::string log;
    for (const std::string& line : lines.Take()) log += line;
    EXPECT_THAT(log, testing::HasSubstr(R"("grantedScopes":"EMAIL, PROFILE")"));
    EXPECT_THAT(log, testing::HasSubstr(R"("metadata":"name:Ace, level:3")"));
    EXPECT_THAT(log, testing::Not(testing::HasSubstr("SECRET")));
}
