/*
 * Tests asset handles, downloads with retries, the queue of bundle labels, scene loading and load
 * progress. Most tests share a fixture that writes a catalog to a temporary folder, starts a world
 * on it and points the asset source at a local HTTP server. That server has no answer for the one
 * downloadable file until a test calls Serve, so a test chooses when downloads stop failing.
 * Loading advances as the world runs, which is why the tests wait through Support helpers instead
 * of checking at once.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/Crypto.h"
#include "engine/base/Files.h"
#include "libs/analytics/SentEvents.h"
#include "libs/assets/AddressableAssetHandle.h"
#include "libs/assets/AddressablesUtils.h"
#include "libs/assets/AsyncLoader.h"
#include "libs/assets/BundlesController.h"
#include "support/Await.h"
#include "support/HttpServer.h"
#include "support/TemporaryFolder.h"

using namespace Engine;
using namespace Stratolance;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

/// A world in which the label "aircraft" has one file of two megabytes to download.
class LibsAssetsTest : public testing::Test {
protected:
    // Runs while the world member is being initialized, so it may use only members declared above
    // that one: model, name and content.
    const std::filesystem::path& WriteContent() const {
        std::filesystem::create_directories(content / "assets");
        // The three plain labels have no asset, so there is nothing to download for them. Model is
        // listed with its size and hash but its file is not written here, so it has to come from
        // the server.
        Json catalog = {
            {"labels", {"environment", "hangar_prefabs", "paintjobs"}},
            {"assets", {{"Model", {{"size", model.size()}, {"sha256", name}, {"labels", {"aircraft", "server"}}}}}}};
        ReplaceFile(content / "assets/Catalog.json", JsonText(catalog));
        return content;
    }
    void Serve() { server.Answer("/" + name, {.body = model}); }

    // The padding is whitespace inside an empty JSON array, so the file stays valid JSON while
    // growing to just over 2,000,000 bytes, shown as 2 MB in the progress texts.
    const std::string model = R"({"name": "Model", "children": [)" + std::string(2'000'000, ' ') + "]}";
    const std::string name = Hex(Sha256(model));
    const Support::TemporaryFolder content;
    World world{{.content = WriteContent()}};
    Support::HttpServer server;
    Support::SentEvents analytics;
    // Declared last so that its initializer runs when the world, the server and the analytics
    // already exist, and before the body of the test.
    bool configured = [&] {
        // This call reads the settings, which name no source. Otherwise they would replace the source set below.
        Dravo::HarrowAddressables::GetDownloadSizeAsync("aircraft");
        Assets::Of(world).SetSource(server.Url());
        return true;
    }();
};

}  // namespace

TEST_F(LibsAssetsTest, HandlesShareAnAssetAndReportItsFailure) {
    AddressableAssetHandle<Sprite> icon("icon-soft"), copy = icon, other("icon-soft");
    EXPECT_EQ(Support::Await(world, icon.Task()).Name(), "icon-soft");
    EXPECT_EQ(icon.HandleStatus(), AssetStatus::Succeeded);
    EXPECT_EQ(icon.LoadProgress()->LoadProgress(), 1);
    EXPECT_EQ(icon, other);
    // The vector holds the same handle twice, so disposing must cope with repeats. It also
    // invalidates copy, which shares its state with icon, but not other, which was created
    // separately for the same asset.
    std::vector handles{icon, icon};
    DisposeAndClear(handles);
    EXPECT_FALSE(copy.IsValid());
    EXPECT_TRUE(other.IsValid());

    AddressableAssetHandle<EntityTemplate> missing("Nowhere");
    EXPECT_FALSE(Support::Await(world, missing.Task()));
    world.RunFrame(0.01);
    // Just one event is expected, so the successful load of the icon reported nothing.
    ASSERT_EQ(analytics.all.size(), 1u);
    EXPECT_EQ(analytics.all[0].id, "rassets:failed");
    auto& parameters = analytics.all[0].parameters;
    EXPECT_EQ(parameters.at("method-name"), "LoadAssetAsync");
    EXPECT_EQ(parameters.at("type"), "Engine::EntityTemplate");
    EXPECT_EQ(parameters.at("key-value"), "Nowhere");
    EXPECT_EQ(parameters.at("exception-message"), "there is no asset Nowhere");
}

TEST_F(LibsAssetsTest, RetriesDownloadsAndPausesAfterEightFailures) {
    auto progress = std::make_shared<AsyncOperationLoadProgress>("aircraft");
    int aborted = 0, succeeded = 0;
    Subscription subscription = progress->OnAborted.Subscribe([&] { ++aborted; });
    AddressablesUtils::StartAddressablesDownloads("aircraft", progress, [&] { ++succeeded; });
    // With nothing served, the download gives up after eight requests and signals the abort once.
    // Three more seconds of running must not bring a ninth request, as it now waits for Resume.
    Support::RunUntil(world, [&] { return aborted == 1; });
    EXPECT_EQ(server.Requests().size(), 8u);
    EXPECT_EQ(progress->LoadProgress(), 0);
    EXPECT_EQ(progress->GetDescription(), "0/2 MB");
    world.RunFor(3);
    EXPECT_EQ(server.Requests().size(), 8u);

    // The file must be available before resuming, or the next request would fail too. One further
    // request then completes the download, which gives 8 + 1 = 9.
    Serve();
    progress->Resume();
    Support::RunUntil(world, [&] { return succeeded == 1; });
    EXPECT_EQ(server.Requests().size(), 9u);
    EXPECT_EQ(progress->LoadProgress(), 1);
    EXPECT_EQ(progress->GetDescription(), "2/2 MB");
    EXPECT_EQ(analytics.all.front().id, "rassets:failed");
    EXPECT_THAT(analytics.all.front().parameters.at("exception-message"), HasSubstr("can't download Model"));
    EXPECT_EQ(analytics.all.back().id, "rassets:completed");
    EXPECT_EQ(analytics.all.back().parameters.at("type"), "generic-handler");
}

TEST_F(LibsAssetsTest, DownloadsLabelsOneByOneAndContinuesAfterFailures) {
    auto& bundles = Entity::Create("Bundles").Add<BundlesController>();
    std::vector<std::string> finished;
    Subscription observer = bundles.AddObserver([&](const std::string& label) { finished.push_back(label); });
    // An empty list counts as cached. In the next check aircraft alone makes the answer false, as
    // environment has no files, and an unknown label is an error rather than false.
    EXPECT_TRUE(Support::Await(world, bundles.AreBundlesCached({})));
    EXPECT_FALSE(Support::Await(world, bundles.AreBundlesCached({"environment", "aircraft"})));
    EXPECT_THROW(Support::Await(world, bundles.AreBundlesCached({"nothing"})), std::runtime_error);

    bundles.StartDownload();
    EXPECT_EQ(bundles.QueueSize(), 4);
    // Environment finishes without a request, so the eight requests are the failed attempts for
    // aircraft, which stays the current label and holds up the two behind it.
    Support::RunUntil(world, [&] { return server.Requests().size() == 8; });
    EXPECT_THAT(finished, ElementsAre("environment"));
    EXPECT_EQ(bundles.CurrentDownloadKey(), "aircraft");
    EXPECT_EQ(bundles.CurrentDownloadProgress(), "0/2 MB");
    // Nothing calls a resume here: the controller goes on by itself after its pause, and finds the
    // file this time.
    Serve();
    // The download continues half a minute after the last failure, which may arrive late.
    ASSERT_TRUE(Support::StepUntil([&] { world.RunFor(1); }, [&] { return finished.size() == 4; }));
    EXPECT_THAT(finished, ElementsAre("environment", "aircraft", "hangar_prefabs", "paintjobs"));
    EXPECT_TRUE(Support::Await(world, bundles.AreBundlesCached({"aircraft"})));
    Support::Await(world, AddressablesUtils::PreloadServer());
}

TEST_F(LibsAssetsTest, LoadsScenesInGroups) {
    for (const char* scene : {"One", "Two"}) world.GetScenes().Define(scene, [](Scene&) {});
    AsyncLoader loader;
    std::vector<std::string> loaded;
    auto data = [&](const char* scene) {
        // The scene name is captured by value because the callback runs after this lambda has
        // returned, when its parameter is gone.
        return AsyncOperationData{scene, 0, [&, scene](auto&) { loaded.push_back(scene); }};
    };
    auto progress = loader.LoadSceneAsyncHighPriority("scenes", data("One"));
    EXPECT_EQ(Assets::Of(world).Priority(), LoadingPriority::High);
    EXPECT_EQ(progress->LoadProgress(), 0);
    // The group "scenes" is still loading, so its name can't be used again yet. The same scene is
    // accepted under another group name, and the high priority drops back to normal once both are
    // loaded.
    EXPECT_THROW(loader.LoadSceneAsync("scenes", {data("Two")}), std::logic_error);
    loader.LoadSceneAsync("more", {data("Two")});
    Support::RunUntil(world, [&] { return loaded.size() == 2; });
    EXPECT_EQ(progress->LoadProgress(), 1);
    EXPECT_EQ(Assets::Of(world).Priority(), LoadingPriority::Normal);
    EXPECT_TRUE(world.GetScenes().Find("One"));
}

TEST(LoadProgress, IsTheMeanOfItsParts) {
    LoadProgressMap map{std::make_shared<CompletedLoadProgress>("a"), std::make_shared<ZeroLoadProgress>("b")};
    EXPECT_EQ(map.LoadProgress(), 0.5f);
    // Has the same name as the zero part, so adding it replaces that part: the mean stays (1 + 0)
    // / 2 = 0.5, where a third part would make it 1/3. It counts as zero until Continue creates
    // the inner progress, and then the mean is (1 + 1) / 2 = 1.
    auto later =
        std::make_shared<LoadProgressWrapper>("b", [] { return std::make_shared<CompletedLoadProgress>("c"); });
    map.AddLoadProgress(later);
    EXPECT_EQ(map.LoadProgress(), 0.5f);
    later->Continue();
    EXPECT_EQ(map.LoadProgress(), 1);
    // The part is still found under "b", although it now reports the name of the inner progress.
    EXPECT_EQ(map.TryGetLoadProgress("b")->LoadName(), "c");
}
