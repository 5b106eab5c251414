/*
 * Runs RemoteConfig without a real network. The function passed to its constructor stores the
 * parameters of the latest request and keeps the answer callbacks, so a test chooses when and with
 * which text a request is answered. The config's events go to one list of texts, which shows their
 * order. Start has to come first, because it creates the config and brings about its first
 * request. Calling it again in the same world imitates a restart with the preferences of the last
 * run.
 */
#include "platform/more/remoteconfig/RemoteConfig.h"

#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "engine/device/Device.h"
#include "platform/core/Support.h"

using namespace Harrowen::Platform;
using testing::ElementsAre;

namespace {

struct RemoteConfigTest : testing::Test {
    // Members are created from top to bottom, and later ones use earlier ones: the identification
    // reads the world's options, and the device information needs the application events. The
    // config comes last, so it is destroyed before the services it was given.
    Engine::World world;
    PlatformLogger logger = Support::QuietLogger();
    PlatformIdentification identification{{.Environment = PlatformEnvironment::Staging},
                                          world.Options().data / "p",
                                          PlatformPlayer(world.Options().data / "p")};
    PlatformApplicationEvents application{logger};
    PlatformDeviceInfo device{application};
    TrackingTransparencyService tracking{PlatformThreading()};
    // Callbacks stay here after use and after a second Start, so an index counts requests over the
    // whole test.
    std::vector<std::function<void(bool, const std::string&)>> answers;
    Harrowen::SecureNetworking::Values parameters;
    std::vector<std::string> heard;
    std::unique_ptr<RemoteConfig> config;

    void Start() {
        config = std::make_unique<RemoteConfig>(
            RemoteConfigApiCredentials{"https://config", "user", "secret"},
            RemoteConfig::Services{device, identification, tracking},
            [this](const RemoteConfigApiCredentials&, const std::string&, const auto& sent, auto answer) {
                parameters = sent;
                answers.push_back(std::move(answer));
            });
        config->ConfigChanged.Add([this] { heard.push_back("changed"); });
        config->ConfigUnchanged.Add([this] { heard.push_back("unchanged"); });
        config->DownloadFinished.Add([this] { heard.push_back("finished"); });
        config->DownloadFailed.Add([this](const std::string& text) { heard.push_back("failed " + text); });
        world.RunFrame(0.01);
    }
    void Resume(int seconds) {
        world.OnPause(true);
        // One frame of a second for each second of the pause lets the world's time pass before it
        // resumes.
        for (; seconds > 0; --seconds) world.RunFrame(1);
        world.OnPause(false);
    }
};

TEST_F(RemoteConfigTest, KeepsADocumentBetweenRuns) {
    std::vector<std::string> device;
    Engine::Device::Of(world).SetClass("RemoteConfigWrapper", [&](auto method, const auto& arguments, const auto&) {
        device.push_back(std::string(method) + Engine::JsonText(arguments));
        return Engine::Json();
    });
    Start();
    ASSERT_EQ(answers.size(), 1u);
    EXPECT_THAT(parameters, testing::Contains(std::pair<std::string, std::string>("project_environment", "staging")));
    answers[0](true, R"({"size": 3})");
    EXPECT_EQ(config->Get("size", 1), 3);
    EXPECT_EQ(config->Get("other", 1), 1);
    // The section is a number, so reading it as a list gives an empty list instead of an error.
    EXPECT_EQ(config->Get<std::vector<int>>("size").size(), 0u);
    // A pause of 600 seconds brings no new request, yet a further one of only 70 does. So the time
    // adds up over both pauses.
    Resume(600);
    EXPECT_EQ(answers.size(), 1u);
    Resume(70);
    answers.at(1)(true, R"({"size": 3})");
    EXPECT_THAT(heard, ElementsAre("changed", "finished", "unchanged", "finished"));

    // This request gets no answer, so the 3 can only come from the document saved by the first
    // run.
    Start();
    EXPECT_EQ(config->Get("size", 1), 3);
    // There is one SetData per start. The second answer of the first run had the same text and was
    // not passed on again.
    EXPECT_THAT(device, ElementsAre("Init[]", R"(SetData["{\"size\": 3}"])", "Init[]", R"(SetData["{\"size\": 3}"])"));
    EXPECT_TRUE(world.GetPreferences().Has("RemoteConfig.CacheData.Staging"));
}

TEST_F(RemoteConfigTest, KeepsItsDocumentAfterAnInvalidAnswer) {
    Start();
    answers[0](true, R"({"size": 3})");
    // These are a text that isn't JSON, an empty text, JSON that isn't an object, and a good
    // document from a failed request.
    const std::pair<bool, const char*> bad[] = {{true, "<html>"}, {true, ""}, {true, "[1]"}, {false, R"({"size": 4})"}};
    for (const auto& [success, text] : bad) {
        config->ForceUpdate();
        // While a forced update is waiting, the default 1 is returned. The failed answer then
        // brings back the old 3.
        EXPECT_EQ(config->Get("size", 1), 1);
        heard.clear();
        answers.back()(success, text);
        EXPECT_THAT(heard, ElementsAre(std::string("failed ") + text));
        EXPECT_EQ(config->Get("size", 1), 3);
    }
    config->ForceUpdate();
    config->ForceUpdate();
    const size_t before = answers.size();
    answers.back()(true, R"({"size": 5})");  // This answer is outdated, because a newer request has been sent.
    EXPECT_EQ(config->Get("size", 1), 1);
    // The answer with 5 was dropped and made one further request go out. Only the answer to that
    // one, 6, is used.
    ASSERT_EQ(answers.size(), before + 1);
    answers.back()(true, R"({"size": 6})");
    EXPECT_EQ(config->Get("size", 1), 6);
}

TEST_F(RemoteConfigTest, ReadsSectionsThatAreTexts) {
    Start();
    answers[0](true, R"({"size": "[1, 2]", "name": "wings", "count": "3"})");
    EXPECT_THAT(config->Get<std::vector<int>>("size"), ElementsAre(1, 2));
    EXPECT_EQ(config->Get<std::string>("name"), "wings");
    // The requested type decides how a text is read: the same "3" is a text here and a number in
    // the next line.
    EXPECT_EQ(config->Get<std::string>("count"), "3");
    EXPECT_EQ(config->Get("count", 1), 3);
}

TEST_F(RemoteConfigTest, StartsWithoutADamagedDocument) {
    // The document breaks off in the middle. It has to be in the preferences before Start, where
    // the config reads it.
    world.GetPreferences().SetString("RemoteConfig.CacheData.Staging", R"({"size": )");
    Start();
    EXPECT_EQ(config->Get("size", 1), 1);
    EXPECT_EQ(config->Data(), "");
}

}  // namespace
