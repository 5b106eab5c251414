/*
 * Checks how a ConfigurationManager collects named scopes from a chain of sources: the remote
 * service, then the cache on disk, then the files built into the game. Start assembles this chain
 * around a local HTTP server, and Fetch turns the outcome into a short text that names the source
 * of each scope. A successful remote fetch also fills the cache some frames later, which later
 * fetches in the same test rely on. Counted reads the metrics that record successes, fallbacks and
 * failures. The last tests cover a source that never answers, the comparison of versions, and the
 * path of the shipped files.
 */
#include "platform/more/configuration/ConfigurationManager.h"

#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "engine/net/HttpListener.h"
#include "platform/more/configuration/BuildConfigurationProvider.h"
#include "platform/more/configuration/RemoteConfigurationProvider.h"
#include "support/Await.h"

using namespace Harrowen::Platform;
using namespace Harrowen::Platform::Configuration;
using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// The order of the members matters: the server comes before the network, which needs its port, and
// the logger comes before the objects that are given it.
struct ConfigurationManagerTest : testing::Test {
    Engine::World world;
    Engine::HttpAnswer answer{.body = R"({"configurations": {"a": {"size": 1}}})"};
    std::vector<Engine::HttpCall> asked;
    Engine::HttpListener server{"127.0.0.1", 0, [this](const Engine::HttpCall& call) {
                                    asked.push_back(call);
                                    return answer;
                                }};
    PlatformLogger logger{PlatformThreading(), {}, [] { return LogIdentity(); }};
    PlatformNetworking network{Hosts(), logger, {.ExponentialBackoffMaxAttempts = 1}};
    PlatformIdentification identification{{}, world.Options().data / "p", PlatformPlayer(world.Options().data / "p")};
    PlatformApplicationEvents application{logger};
    PlatformDeviceInfo device{application};
    PlatformMetrics metrics{{}, logger};
    const std::filesystem::path built = world.Options().data / "built";
    /// Cache folder of the current player.
    std::filesystem::path cache = world.Options().data / "cache";

    ConfigurationManagerTest() {
        // The constructor's body runs before any test calls Start, so the file of keys is in place
        // when the providers are made.
        std::filesystem::create_directories(world.Options().data / "settings");
        Engine::ReplaceFile(world.Options().data / "settings/ConfigurationCacheKeys.json",
                            R"({"Key": "AAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAA=",
                                "InitializationVector": "AAAAAAAAAAAAAAAAAAAAAA=="})");
        // This folder exists from the start while the cache folder doesn't. A miss is thus
        // reported as FileNotFound for the built files, but as DirectoryNotFound for a cache that
        // was never written.
        std::filesystem::create_directories(built);
    }
    PlatformServiceHosts Hosts() const {
        PlatformServiceHosts hosts;
        hosts.ConfigurationHost = "http://127.0.0.1:" + std::to_string(server.Port());
        return hosts;
    }
    // The version goes to both the reader and the writer of the cache, so a second Start with
    // another version behaves like an updated game that finds old files.
    std::unique_ptr<ConfigurationManager> Start(const std::string& version = "1.4.0") {
        // The folder is looked up at each call and not when the manager is made. A test can
        // therefore change to another player by assigning to cache.
        const auto files = [this] { return ScopeFiles(cache); };
        ConfigurationManager::Providers providers;
        // The order in this list is the order in which sources are asked: a later one is needed
        // just for scopes that the earlier ones couldn't provide.
        providers.push_back(std::make_unique<RemoteConfigurationProvider>(
            RemoteConfigurationProvider::Services{network, identification, device, logger, nullptr},
            [] { return true; }));
        providers.push_back(std::make_unique<DiskCacheProvider>(logger, files, version));
        providers.push_back(std::make_unique<BuildConfigurationProvider>(logger, built));
        // Without the fetch on start, the first request that the server records is the one the
        // test makes itself.
        return std::make_unique<ConfigurationManager>(
            ConfigurationOptions{.DisableFetchOnInit = true}, std::move(providers),
            std::make_unique<DiskCacheWriter>(logger, files, version), logger, metrics);
    }
    /// Returns the fetched scopes as text, such as "a=1 from Remote", or the error.
    std::string Fetch(const ConfigurationManager& manager, std::vector<std::string> names) {
        const auto fetching = manager.FetchScopes(std::move(names));
        const Result<Scopes>& result = Support::Await(world, fetching);
        // Runs some frames, so that the scopes are written to the cache.
        for (int frame = 0; frame < 3; ++frame) world.RunFrame(0.001);
        std::string text;
        if (!result.IsSuccessful()) {
            // The result holds its exception as a pointer, so it has to be thrown again to get at
            // the text.
            try {
                std::rethrow_exception(result.Exception());
            } catch (const std::exception& error) {
                return error.what();
            }
        }
        for (const std::string& name : result.Value().ScopesFound()) {
            const ConfigScope& scope = *result.Value().GetConfigScope(name);
            text += name + "=" + Engine::JsonText(scope.RawScope["size"]) + " from " +
                    std::string(Engine::EnumName(scope.ConfigSource)) + ";";
        }
        return text;
    }
    /// Returns the counter's values and tags since the last call.
    std::vector<std::string> Counted(const std::string& name) {
        // Take also resets the counter, so a second call returns just what was added in between,
        // and nothing if there was no change.
        const auto metric = metrics.CreateCounter("harrowen.platform.sdk.configuration.manager." + name)->Take();
        std::vector<std::string> counted;
        for (const MetricPoint& point : metric ? metric->DataPoints : std::vector<MetricPoint>()) {
            std::string text = std::to_string(point.Value);
            // The names of the tags are dropped and their values follow the count, as in "1
            // scopenotfoundonremote b remote".
            for (const auto& [tag, value] : point.Attributes) text += " " + value;
            counted.push_back(text);
        }
        return counted;
    }
};

TEST_F(ConfigurationManagerTest, FillsGapsOfTheServiceFromOtherSources) {
    const auto manager = Start();
    // Both scopes come from the service and are written to the cache, which prepares the gap in
    // the second half of the test.
    answer.body = R"({"configurations": {"a": {"size": 1}, "b": {"size": 2}}})";
    EXPECT_EQ(Fetch(*manager, {"a", "b"}), "a=1 from Remote;b=2 from Remote;");
    EXPECT_THAT(Counted("success"), ElementsAre("1"));
    EXPECT_THAT(Counted("fallback"), ElementsAre());
    // The names of the scopes travel in one query value, joined by a comma and a space.
    EXPECT_THAT(asked[0].query, testing::IsSupersetOf({std::pair<std::string, std::string>("platform", "android"),
                                                       {"environment", "production"},
                                                       {"configurationScopes", "a, b"}}));

    // Now the service knows neither b nor c. The cache still has b from the first fetch, and c
    // exists just as a built file, so each of the three scopes comes from a different source.
    answer.body = R"({"configurations": {"a": {"size": 3}}})";
    Engine::ReplaceFile(built / "c.json", R"({"size": 4})");
    EXPECT_EQ(Fetch(*manager, {"a", "b", "c"}), "a=3 from Remote;b=2 from DiskCache;c=4 from LocalJsonFiles;");
    EXPECT_THAT(Counted("success"), ElementsAre());
    // An incomplete answer of the service counts as an error and not as a success, although the
    // fetch as a whole finds everything.
    EXPECT_THAT(Counted("error"), ElementsAre("1"));
    EXPECT_THAT(Counted("fallback"), ElementsAre("1 diskcache", "1 localjsonfiles"));
    // One failure is counted for each scope that a source was asked for and lacked: b and c at the
    // service, and c again in the cache. The cache isn't asked for a, which the service delivered.
    EXPECT_THAT(Counted("failure"), ElementsAre("1 scopenotfoundonremote b remote", "1 scopenotfoundonremote c remote",
                                                "1 filenotfound c diskcache"));
}

TEST_F(ConfigurationManagerTest, AsksOtherSourcesOnlyOnceForARepeatedName) {
    const auto manager = Start();
    Fetch(*manager, {"b", "b", "c", "b"});
    // The name b is requested three times, yet the leading 1 means that the built files were
    // searched for it once.
    EXPECT_THAT(Counted("failure"), testing::Contains("1 filenotfound b localjsonfiles"));
}

TEST_F(ConfigurationManagerTest, UsesTheLastValidConfiguration) {
    // These are answers that can't be used: text that isn't JSON, JSON of the wrong shape at each
    // level, no configurations at all, and failing statuses. None of them may replace the copy in
    // the cache.
    const Engine::HttpAnswer answers[] = {{.body = "<html>Log in to this hotspot</html>"},
                                          {.body = "[]"},
                                          {.body = R"({"configurations": [1]})"},
                                          {.body = R"({"configurations": {"a": "text"}})"},
                                          {.body = "{}"},
                                          {.status = 503, .body = "busy"},
                                          {.status = 404}};
    // The built file has another size, so the text shows whether the cache was really preferred to
    // it: 1 is the cached value, 9 the built one.
    Engine::ReplaceFile(built / "a.json", R"({"size": 9})");
    auto manager = Start();
    EXPECT_EQ(Fetch(*manager, {"a"}), "a=1 from Remote;");
    for (const auto& bad : answers) {
        answer = bad;
        EXPECT_EQ(Fetch(*manager, {"a"}), "a=1 from DiskCache;") << bad.body;
    }

    // The cache contains half of a file, a file of another program, or one of another version.
    const std::string whole = Engine::ReadFile(cache / "a").value();
    for (const std::string& damaged : {whole.substr(0, whole.size() / 2), std::string("{}"), std::string()}) {
        Engine::ReplaceFile(cache / "a", damaged);
        // The service still answers with the last bad status, so a damaged file counts as a miss
        // and the built file is next.
        EXPECT_EQ(Fetch(*manager, {"a"}), "a=9 from LocalJsonFiles;");
    }
    // With the intact content back in place, the version is the one thing left that can make the
    // new manager reject the file. It was stored by 1.4.0 and is read by 1.4.1, and it is also
    // deleted.
    Engine::ReplaceFile(cache / "a", whole);
    manager = Start("1.4.1");
    EXPECT_EQ(Fetch(*manager, {"a"}), "a=9 from LocalJsonFiles;");
    EXPECT_FALSE(std::filesystem::exists(cache / "a"));
}

TEST_F(ConfigurationManagerTest, KeepsConfigurationsOfPlayersSeparate) {
    const auto manager = Start();
    const std::filesystem::path first = cache;
    // This fetch starts for the first player and ends after the change to the second. Its scopes
    // must go to the folder that was current when it began.
    const auto late = manager->FetchScopes({"a"});
    cache = world.Options().data / "another player";
    Support::Await(world, late);
    answer = {.status = 503};
    // The second player has no cache folder, which shows that the late result wasn't written
    // there. The first player's folder does hold it, as the last fetch proves.
    EXPECT_THAT(Fetch(*manager, {"a"}), HasSubstr("[DirectoryNotFound:"));
    cache = first;
    EXPECT_EQ(Fetch(*manager, {"a"}), "a=1 from DiskCache;");
}

TEST_F(ConfigurationManagerTest, ReportsWhyAScopeIsMissing) {
    const auto manager = Start();
    answer = {.status = 404, .body = R"({"code": 5, "message": "missing", "details": [
        {"@type": "type.googleapis.com/google.rpc.RequestInfo", "requestId": "r1"}]})"};
    // If no source has the scope, the message lists the reason of each: the service's own error
    // with its details, the missing cache folder, and the missing built file.
    EXPECT_THAT(Fetch(*manager, {"a"}),
                AllOf(HasSubstr("[RemoteRequestFailed:'[Configuration][Source=Remote] Request Failed. Exception: "
                                "ConfigurationApiException: missing. Code=NotFound (5)\nDetails:\n\n"
                                "type.googleapis.com/google.rpc.RequestInfo:\nRequestID = r1\n"),
                      HasSubstr("[DirectoryNotFound:"), HasSubstr("FileName:a.json']")));
    EXPECT_THAT(Fetch(*manager, {}), HasSubstr("Scopes Cannot be null or empty"));
    std::filesystem::create_directories(cache);
    // Seen from the folder of built files, "../secret.json" is exactly this existing file. It
    // still has to be reported as not found, because the name of a scope must not lead out of the
    // folder.
    Engine::ReplaceFile(cache.parent_path() / "secret.json", "{}");
    EXPECT_THAT(Fetch(*manager, {"../secret"}), HasSubstr("FileName:../secret.json"));
}

TEST_F(ConfigurationManagerTest, ProvidesScopesForTheOlderInterface) {
    const auto manager = Start();
    answer.body = R"({"configurations": {"client-config": {"size": 5}}})";
    // The fields of the "client-config" scope are read into this type through Describe.
    struct Section {
        int size = 0;
        void Describe(Engine::Fields& f) { f("size", size); }
    };
    int fetched = 0;
    manager->FetchFromRemote<Section>([&](const Result<Section>& result) { fetched = result.Value().size; });
    // The fetch has only been started, so there is no value yet and the second part of the pair
    // says so. The value can be read once the callback has run.
    EXPECT_FALSE(manager->GetByType<Section>().second);
    Support::RunUntil(world, [&] { return fetched != 0; });
    EXPECT_EQ(manager->Get<Section>().size, 5);
    // Scopes fetched in this way aren't written to the cache, so its folder hasn't been created.
    EXPECT_FALSE(std::filesystem::exists(cache));
}

/// A provider that never answers.
struct SilentProvider final : IConfigurationProvider {
    // The source is never completed, so tasks taken from it stay pending until a time limit or a
    // cancellation ends the wait.
    Engine::TaskSource<GetScopesResponse> never;
    // Inside this class the plain name ConfigSource means the method, so the type has to be
    // written with its namespace.
    Configuration::ConfigSource ConfigSource() const override { return Configuration::ConfigSource::Remote; }
    Engine::Task<GetScopesResponse> GetScopes(std::vector<std::string>, const GetScopesArguments&) override {
        return never.GetTask();
    }
};

TEST_F(ConfigurationManagerTest, WaitsThreeSecondsForTheService) {
    Engine::ReplaceFile(built / "a.json", R"({"size": 9})");
    ConfigurationManager::Providers providers;
    providers.push_back(std::make_unique<SilentProvider>());
    providers.push_back(std::make_unique<BuildConfigurationProvider>(logger, built));
    auto manager = std::make_unique<ConfigurationManager>(ConfigurationOptions{.DisableFetchOnInit = true},
                                                          std::move(providers), nullptr, logger, metrics);
    // The three fetches differ in how they wait: one with the default limit and all sources, one
    // with a limit of 9 seconds, and one that asks the remote source alone and has nothing to fall
    // back on.
    const auto fetching = manager->FetchScopes({"a"}), abandoned = manager->FetchScopes({"a"}, {.TimeoutInSeconds = 9}),
               fromOne = manager->FetchScopes({"a"}, ConfigSource::Remote);
    for (int second = 0; second < 2; ++second) world.RunFrame(1);
    EXPECT_FALSE(fetching.Done());
    // Each frame advances the time by a second. After 2 seconds the first fetch is still waiting;
    // after 6 it has given up on the silent source and taken the built file, while the limit of 9
    // isn't reached.
    for (int second = 0; second < 4; ++second) world.RunFrame(1);
    ASSERT_TRUE(fetching.Done());
    EXPECT_TRUE(fetching.Result().IsSuccessful());
    // A timeout concerns the whole request, so it is counted once without the name of a scope.
    // There are two because the fetch with the longer limit is still waiting.
    EXPECT_THAT(Counted("failure"),
                testing::UnorderedElementsAre("1 timeoutexception unspecifiedscope "
                                              "harrowen.platform.configuration.providers.silentprovider",
                                              "1 timeoutexception unspecifiedscope remote"));
    // Destroying the manager must cancel the fetch that is still open. The world then runs past
    // its limit, so that anything left waiting would come due, and the task has to report the
    // cancellation.
    manager.reset();
    world.RunFor(9);
    EXPECT_THROW((void)abandoned.Result(), Engine::TaskCancelled);
}

// Versions are compared part by part, and a missing part isn't zero: "1.4" differs from "1.4.0".
// Stored texts such as "1.4-beta" and "7" never count as another version here, whereas a running
// "development" does differ from a stored "1.4".
TEST(DiskCacheTest, RecognisesOtherVersionsOfTheGame) {
    struct Case {
        const char *stored, *running;
        bool isOther;
    } cases[] = {{"1.4.0", "1.4.0", false},  {"1.4.0", "1.4.1", true},     {"1.4", "1.4.0", true},
                 {"1.4-beta", "2.0", false}, {"1.4", "development", true}, {"7", "1.4", false}};
    for (const Case& one : cases) EXPECT_EQ(IsOfAnotherVersion(one.stored, one.running), one.isOther) << one.stored;
}

TEST(ConfigurationManagerSettingsTest, FindsTheScopesThatShipWithTheGame) {
    ConfigurationManagerSettings settings;
    settings.ConfigsFolderPath = "Assets/Game/Resources/Configuration/Resources";
    // The result starts after the first folder called Resources, keeps a later one of the same
    // name, and ends with the environment. A path without such a folder can't be converted and
    // throws.
    EXPECT_EQ(settings.GetConfigsFolderPathFromResources("staging"), "Configuration/Resources/staging");
    settings.ConfigsFolderPath = "Assets/Game";
    EXPECT_THROW(settings.GetConfigsFolderPathFromResources("staging"), std::runtime_error);
}

}  // namespace
