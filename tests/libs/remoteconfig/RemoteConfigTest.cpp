/*
 * Tests RemoteConfig against a faked download. The fixture writes a settings file with an address,
 * then gives Initialize a function that stores each request and its answer callback instead of
 * contacting a server. A test ends a download by calling the stored callback, and then checks what
 * Get returns, which events were heard and what was reported. The last two tests do without the
 * fixture because they need a world that has no configured address.
 */
#include "libs/remoteconfig/RemoteConfig.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/Files.h"
#include "engine/device/Device.h"

using namespace Dravo;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct Section {
    int size = 1;
    std::string name = "none";
    void Describe(Engine::Fields& fields) { fields("size", size)("name", name); }
};

class RemoteConfigTest : public testing::Test {
protected:
    RemoteConfigTest() {
        std::filesystem::create_directories(world.Options().data / "settings");
        Engine::ReplaceFile(world.Options().data / "settings/RemoteConfigData.json",
                            R"({"access": {"productionUrl": "https://config", "productionPassword": "secret"}})");
        // Stands in for the class that takes reports: it keeps the first argument of each "send"
        // call and answers every call with a null value.
        Engine::Device::Of(world).SetClass("MonitoringWrapper", [&](auto method, auto& arguments, auto&) {
            if (method == "send") reports.push_back(arguments[0].template get<std::string>());
            return Engine::Json();
        });
        auto listen = [&](Engine::Event<>& event, const char* name) {
            // The name is captured as a pointer, which stays valid because the callers pass string
            // literals.
            subscriptions += event.Subscribe([this, name] { heard.push_back(name); });
        };
        // Subscribing here, before a test calls Start, lets the events of the first download be
        // heard too.
        listen(RemoteConfig::DownloadStarted(), "started");
        listen(RemoteConfig::DownloadFinished(), "finished");
        listen(RemoteConfig::DownloadFailed(), "failed");
        listen(RemoteConfig::Changed(), "changed");
        listen(RemoteConfig::ConfigUnchanged(), "unchanged");
    }
    void Start() {
        RemoteConfig::Initialize([this](RemoteConfig::Request request, auto answer) {
            requests.push_back(std::move(request));
            answers.push_back(std::move(answer));
        });
        // Tests look at requests[0] right after Start, so a frame has to pass here.
        world.RunFrame(0.01);
    }
    // Lets the given time pass while the world is paused, in frames of one second, and then
    // resumes. A fraction counts as a whole second.
    void Resume(double seconds) {
        world.OnPause(true);
        for (; seconds > 0; seconds -= 1) world.RunFrame(1);
        world.OnPause(false);
    }

    Engine::World world;
    std::vector<RemoteConfig::Request> requests;
    // Filled together with requests, so answers[i] ends the download of requests[i].
    std::vector<std::function<void(bool, std::string)>> answers;
    std::vector<std::string> heard, reports;
    // Declared last and so destroyed first, while the list that the handlers write to still
    // exists.
    Engine::Subscriptions subscriptions;
};

}  // namespace

TEST_F(RemoteConfigTest, DownloadsAndStoresADocument) {
    // Before any download, the fallback of the caller applies (7), not the default of Section (1).
    EXPECT_EQ(RemoteConfig::Get<Section>("box", {.size = 7}).size, 7);
    RemoteConfig::AddCustomParameters({{"a", "1"}, {"b", "2"}});
    // Repeating "a" replaces its earlier value instead of appending a parameter, so "b" is still
    // the last one below.
    RemoteConfig::AddCustomParameters({{"a", "3"}});
    Start();
    ASSERT_EQ(requests.size(), 1u);
    EXPECT_EQ(requests[0].path, "/config");
    EXPECT_EQ(requests[0].password, "secret");
    EXPECT_EQ(requests[0].queryParameters.back(), std::pair(std::string("b"), std::string("2")));
    EXPECT_EQ(requests[0].queryParameters.size(), 15u);

    // "bad" holds a text where a number belongs. Only that section falls back to 7, and it causes
    // the second report. The absent "other" falls back without a report.
    answers[0](true, R"({"box": {"size": 3}, "bad": {"size": "many"}})");
    EXPECT_EQ(RemoteConfig::Get<Section>("box", {.size = 7}).size, 3);
    EXPECT_EQ(RemoteConfig::Get<Section>("other", {.size = 7}).size, 7);
    EXPECT_EQ(RemoteConfig::Get<Section>("bad", {.size = 7}).size, 7);
    EXPECT_THAT(reports, ElementsAre("RemoteConfig.download", "RemoteConfig.failToDeserializeResponse"));
    EXPECT_THAT(heard, ElementsAre("started", "changed", "finished"));
    // The document is stored as it was received, including the section that can't be read.
    EXPECT_THAT(world.GetPreferences().GetString("RemoteConfig.CacheData"), testing::HasSubstr("many"));
}

// The time since the last download counts, not the length of one pause: 600 seconds are too few,
// but the 70 after them lead to a request.
TEST_F(RemoteConfigTest, DownloadsAgainOnlyAfterALongPause) {
    Start();
    answers[0](true, "{}");
    Resume(600);
    EXPECT_EQ(requests.size(), 1u);
    Resume(70);
    ASSERT_EQ(requests.size(), 2u);
    // Drops the events up to the start of the second download. Its answer equals the first
    // document, hence "unchanged" in place of "changed".
    heard.clear();
    answers[1](true, "{}");
    Resume(661);
    answers[2](false, "");
    EXPECT_THAT(heard, ElementsAre("unchanged", "finished", "started", "failed"));
}

// A forced update during a download sends no second request at once. The open answer is discarded
// when it arrives (size stays 1 instead of 3), and only then does the next request follow.
TEST_F(RemoteConfigTest, IgnoresTheOlderAnswerAfterAForcedUpdate) {
    Start();
    RemoteConfig::ForceUpdate();
    EXPECT_EQ(requests.size(), 1u);
    answers[0](true, R"({"box": {"size": 3}})");
    ASSERT_EQ(requests.size(), 2u);
    EXPECT_EQ(RemoteConfig::Get<Section>("box").size, 1);
    answers[1](true, R"({"box": {"size": 4}, "rest": ")" + std::string(1 << 20, '.') + "\"}");
    EXPECT_EQ(RemoteConfig::Get<Section>("box").size, 4);
    EXPECT_EQ(requests.size(), 2u);
}

TEST_F(RemoteConfigTest, KeepsTheLastDocumentIfADownloadFails) {
    Start();
    answers[0](true, R"({"box": {"size": 3}})");
    // Each body comes with a success flag of true, so the failure has to be found in the body:
    // empty, not JSON, JSON but not an object, or cut off.
    for (const char* body : {"", "<html>Log in to this hotspot</html>", "[1]", R"({"box": )"}) {
        heard.clear();
        RemoteConfig::ForceUpdate();
        // While the forced download runs, Get gives the default 1. The stored 3 returns once the
        // download has failed.
        EXPECT_EQ(RemoteConfig::Get<Section>("box").size, 1);
        answers.back()(true, body);
        EXPECT_THAT(heard, ElementsAre("started", "failed")) << body;
        EXPECT_EQ(RemoteConfig::Get<Section>("box").size, 3);
    }
}

TEST(RemoteConfig, DownloadsNothingWithoutAnAddress) {
    Engine::World world;
    int started = 0;
    auto subscription = RemoteConfig::DownloadStarted().Subscribe([&] { ++started; });
    RemoteConfig::Initialize();
    world.RunFrame(0.01);
    EXPECT_EQ(started, 0);
}

TEST(RemoteConfig, DropsValuesOfAnotherServer) {
    Engine::World world;
    // Leaves a document from an earlier run in the preferences, with no note of the server it came
    // from.
    world.GetPreferences().SetString("RemoteConfig.CacheData", R"({"box": {"size": 3}})");
    std::function<void(bool, std::string)> answer;
    RemoteConfig::Initialize([&](const auto&, auto given) { answer = std::move(given); });
    world.RunFrame(0.01);
    const auto size = [] { return RemoteConfig::Get<Section>("box").size; };
    EXPECT_EQ(size(), 1) << "without a service, the default applies";
    int changes = 0;
    auto subscription = RemoteConfig::Changed().Subscribe([&] { ++changes; });
    RemoteConfig::SetService("https://friend");
    EXPECT_EQ(size(), 1) << "the new service hasn't answered yet";
    ASSERT_TRUE(answer);
    answer(true, R"({"box": {"size": 3}})");
    EXPECT_EQ(size(), 3);
    EXPECT_EQ(changes, 1) << "notifies even if the new service sends the same values as the old one";
    // Naming the same address again keeps the values, whereas the change of address above dropped
    // them until an answer came.
    RemoteConfig::SetService("https://friend");
    EXPECT_EQ(size(), 3);
    answer(true, R"({"box": {"size": 4}, "rest": ")" + std::string(1 << 20, '.') + "\"}");
    EXPECT_EQ(size(), 3) << "a server can't fill the player's disk";
}
