/*
 * Tests the parts of a recording one at a time: the settings of an experiment, the trigger that
 * turns game events into starts and stops, the cache that keeps data and archives of pictures on
 * the disk, the uploader, and the recorders that supply the data of a frame. In the tests of the
 * cache, another CacheManager over the same folder often plays the next start of the game, and
 * finds the recordings by searching that folder. Searching, packing and uploading go on in the
 * background, so their results are awaited together with the world.
 */
#include <random>
#include <thread>

#include <gmock/gmock.h>

#include "engine/base/Zip.h"
#include "engine/device/MachineInfo.h"
#include "engine/net/HttpListener.h"
#include "platform/services/playtest/Tester.h"
#include "platform/services/playtest/recording/AnalyticsRecorder.h"
#include "platform/services/playtest/recording/MetricsRecorder.h"
#include "platform/services/playtest/recording/screencapture/CaptureReaders.h"

using namespace Harrowen::Platform;
using namespace Harrowen::Platform::Playtest;
using testing::ElementsAre;
namespace fs = std::filesystem;

namespace {

RawActiveExperiment Experiment(const char* json) {
    return Engine::FromJson<RawActiveExperiment>(json);
}

TEST(ExperimentMetadataTest, UsesDefaultsForMissingFields) {
    Engine::World world;
    // The chunk_length of 0 and the negative fps are present but useless, so they get the
    // defaults, just like the missing resolution. The missing recording id is replaced by a new
    // one of 36 characters, the length of a UUID written with hyphens.
    const ExperimentMetadata made(
        Experiment(R"({"id": "e", "attrs": {"min_duration": 10, "max_duration": 300, "chunk_length": 0, "fps": -3}})"));
    EXPECT_EQ(made.RecordingId.size(), 36u);
    EXPECT_EQ(made.MinDuration, 10);
    EXPECT_EQ(made.MaxDuration, 300);
    EXPECT_EQ(made.ChunkSize, 512000);
    EXPECT_EQ(made.FrameRate, 5);
    EXPECT_EQ(made.TargetResolution, 144);

    // What ToState writes must be read back without loss, because the next start knows a recording
    // only from its stored state.
    const ExperimentMetadata again("e", made.RecordingId, made.ToState());
    EXPECT_EQ(again.ToState(), made.ToState());
    // A number written as text is converted, while true is not accepted as a size nor 3 as a flag.
    // Without a finish time the start time is used, so such a recording lasts 0 seconds. Without a
    // maximum the duration is practically unlimited, close to the largest float.
    const ExperimentMetadata odd(
        "e", "r",
        Engine::ParseJson(R"({"StartTime": 5, "TargetResolution": "720", "ChunkSize": true, "Finished": 3})"));
    EXPECT_EQ(odd.FinishTime, 5);
    EXPECT_EQ(odd.TargetResolution, 720);
    EXPECT_EQ(odd.ChunkSize, 512000);
    EXPECT_FALSE(odd.Finished);
    EXPECT_GT(odd.MaxDuration, 3e38f);

    // Both ids become names of folders, so an id that is empty, contains a separator or means the
    // same or the parent folder is refused.
    for (const char* id : {"", "..", "a/b", "."}) {
        EXPECT_THROW(ExperimentMetadata(id, "r"), std::invalid_argument) << id;
        EXPECT_THROW(ExperimentMetadata("e", id), std::invalid_argument) << id;
    }
    // The shorter side decides, whatever the orientation, and the result is cut to two decimals:
    // 144 / 1080 = 0.133 gives 0.13, and 720 / 1080 = 0.667 gives 0.66, not 0.67. A target above
    // the screen's size never enlarges the picture.
    EXPECT_EQ(ExperimentMetadata::CalculateRescalingFactor(1920, 1080, 144), 0.13f);
    EXPECT_EQ(ExperimentMetadata::CalculateRescalingFactor(1080, 1920, 720), 0.66f);
    EXPECT_EQ(ExperimentMetadata::CalculateRescalingFactor(1280, 720, 1080), 1.0f);
}

TEST(PlaytestAnalyticsTriggerTest, FollowsTheRulesOfTheExperiments) {
    Engine::World world;
    const auto events = std::make_shared<Tester::Events>();
    PlaytestAnalyticsTrigger trigger(events);
    std::vector<std::string> told;
    trigger.OnTriggered.Add(
        [&](const RawActiveExperiment& one, const std::string& event) { told.push_back("start " + one.Id + event); });
    trigger.OnStopped.Add([&](const std::string& event) { told.push_back("stop " + event); });
    trigger.OnAborted.Add([&](const std::string& event) { told.push_back("abort " + event); });
    // The first experiment is ignored because its id is empty. Otherwise the plain A in the first
    // frame would start it, as it sets no condition.
    trigger.AddExperiments({Experiment(R"({"id": "", "triggers": {"A": {}}})"),
                            Experiment(R"({"id": "1", "triggers": {"A": {"level": "3"}}, "stoppers": {"B": {}}})"),
                            Experiment(R"({"id": "2", "triggers": {"A": {"level": "3"}, "C": {}},
                                           "stoppers": {"D": {}}, "aborters": {"D": {"now": "yes"}}})")});
    // Each row holds the events sent before one frame and what the trigger tells in that frame.
    // Parameters are compared as text, so "03" is not "3". If an event fits two experiments, the
    // one added first wins. While experiment 1 runs, the C and D of the other are ignored, and if
    // D both aborts and stops, the abort is told first. Each row needs at least one event, since
    // the first labels a failure.
    struct {
        std::vector<std::pair<const char*, AnalyticsParameters>> events;
        std::vector<std::string> told;
    } frames[] = {
        {{{"A", {}}, {"A", {{"level", "03"}}}, {"B", {}}}, {}},
        {{{"A", {{"level", "3"}, {"more", "x"}}}, {"C", {}}}, {"start 1A"}},  // The second event comes too late.
        {{{"C", {}}, {"D", {}}}, {}},
        {{{"B", {}}}, {"stop B"}},
        {{{"C", {}}}, {"start 2C"}},
        {{{"D", {{"now", "yes"}}}}, {"abort D", "stop D"}},
        {{{"D", {}}}, {}},
    };
    for (const auto& frame : frames) {
        told.clear();
        // Games may send events on any thread.
        std::thread([&] {
            for (const auto& [event, parameters] : frame.events) events->SendEvent(event, parameters, false);
        }).join();
        EXPECT_TRUE(told.empty()) << "the trigger fires in the next frame";
        world.RunFrame(0.01);
        EXPECT_EQ(told, frame.told) << frame.events[0].first;
    }
}

TEST(CacheManagerTest, InterruptedRecordingsCanBeRead) {
    Engine::World world;
    const PlatformLogger logger = Support::QuietLogger();
    const fs::path folder = world.Options().data / "recordings";
    // A picture has 400 bytes. An archive is closed once it has reached the 1000 bytes, which
    // happens with the third picture at 1200, so the fourth goes into a second archive.
    const ExperimentMetadata metadata(Experiment(
        R"({"id": "e", "RecordingId": "r", "attrs": {"min_duration": 1, "max_duration": 9, "chunk_length": 1000}})"));
    const std::string picture(400, 'x');
    {
        // The cache is destroyed at the end of this block without StopRecording, as if the game
        // had been interrupted.
        CacheManager cache(folder, logger);
        cache.StartRecording(metadata);
        EXPECT_THROW(cache.StartRecording(metadata), std::system_error) << "the recording already exists";
        for (int frame = 1; frame <= 4; ++frame) {
            // The values are JSON already and are inserted as they are: "5" becomes the number 5,
            // not a string.
            const DataPayload data[] = {{"timestamp", "5"}, {"touches", "[1]"}};
            cache.CacheDataRecording(data);
            // A frame without data adds no entry, so four entries are expected below, not eight.
            cache.CacheDataRecording({});
            // Numbers are filled up to four digits, and longer ones such as 12345 keep all of
            // theirs.
            cache.CacheScreenRecording(frame == 4 ? 12345 : frame, "jpg", std::as_bytes(std::span(picture)));
        }
    }
    // Three remains of earlier starts: a recording with nothing but an empty folder for pictures,
    // an experiment without recordings, and a recording whose state can't be parsed. The search
    // deletes the first two but returns the third, because its files may still be worth reporting.
    fs::create_directories(folder / "a/empty/0001");
    fs::create_directories(folder / "b");
    fs::create_directories(folder / "c/r");
    Engine::ReplaceFile(folder / "c/r/experiment_state.json", "{no state");

    const CacheManager cache(folder, logger);
    const auto searching = cache.TryGetCachedRecordings();
    std::vector<std::string> found;
    // Joins both ids, so "er" is the recording r of the experiment e.
    for (const auto& one : Support::Await(world, searching)) found.push_back(one->ExperimentId + one->RecordingId);
    EXPECT_THAT(found, testing::UnorderedElementsAre("er", "cr"));
    EXPECT_FALSE(fs::exists(folder / "b"));
    EXPECT_FALSE(fs::exists(folder / "a/empty"));

    EXPECT_EQ(Engine::ParseJson(*Engine::ReadFile(*cache.GetCachedMetadataPath(metadata)))["data"],
              Engine::ParseJson(R"([{"timestamp":5,"touches":[1]},{"timestamp":5,"touches":[1]},
                                    {"timestamp":5,"touches":[1]},{"timestamp":5,"touches":[1]}])"));
    std::vector<std::vector<std::string>> chunks;
    for (const fs::path& path : cache.GetCachedChunkPaths(metadata)) {
        auto& names = chunks.emplace_back();
        for (const auto& [name, content] : Engine::ReadZip(*Engine::ReadFile(path), 10000)) {
            names.push_back(name);
            EXPECT_EQ(content, picture);
        }
    }
    EXPECT_THAT(chunks, ElementsAre(ElementsAre("0001_rgb@720p.jpg", "0002_rgb@720p.jpg", "0003_rgb@720p.jpg"),
                                    ElementsAre("12345_rgb@720p.jpg")));
}

/// The program ended while it was deleting the pictures of a complete archive.
TEST(CacheManagerTest, ACompleteArchiveReplacesItsRemainingPictures) {
    Engine::World world;
    const fs::path folder = world.Options().data / "recordings", chunk = folder / "e/r/0001";
    fs::create_directories(chunk);
    for (const char* name : {"1.jpg", "2.jpg", "3.jpg"}) Engine::ReplaceFile(chunk / name, "picture");
    // Packed while all three pictures exist. One is deleted afterwards, so if the archive were
    // made again from the folder, it would contain just two.
    Engine::ZipFolder(chunk, folder / "e/r/0001.zip");
    fs::remove(chunk / "1.jpg");
    // The CacheManager is a temporary that is destroyed at the end of this statement, so the
    // search must not depend on it while it is awaited.
    const auto searching = CacheManager(folder, Support::QuietLogger()).TryGetCachedRecordings();
    ASSERT_EQ(Support::Await(world, searching).size(), 1u);
    EXPECT_EQ(Engine::ReadZip(*Engine::ReadFile(folder / "e/r/0001.zip"), 10000).size(), 3u);
    EXPECT_FALSE(fs::exists(chunk));
}

TEST(CacheManagerTest, PlayersFoldersAreNotTreatedAsRecordings) {
    Engine::World world;
    const fs::path folder = world.Options().data / "recordings", home = world.Options().data / "home";
    // Both files lie as deep as the files of a recording would, below folders that could pass for
    // an experiment and a recording. Only the contents show that they are something else.
    const fs::path files[] = {folder / "family/2024/letter.txt", home / "photos/2024/05/sea.jpg"};
    for (const fs::path& file : files) {
        fs::create_directories(file.parent_path());
        Engine::ReplaceFile(file, "precious");
    }
    // The folder of recordings may itself be a link to a folder full of other files, which must
    // survive the search too.
    fs::create_directory_symlink(home, world.Options().data / "link");
    for (const fs::path& recordings : {folder, world.Options().data / "link"}) {
        const auto searching = CacheManager(recordings, Support::QuietLogger()).TryGetCachedRecordings();
        EXPECT_TRUE(Support::Await(world, searching).empty());
    }
    for (const fs::path& file : files) EXPECT_EQ(Engine::ReadFile(file), "precious");
}

TEST(CacheManagerTest, DeletesTheOldestRecordingsIfThereAreTooMany) {
    Engine::World world;
    const fs::path folder = world.Options().data / "recordings";
    // Each recording takes a little more than 30,000 bytes. Three fit below this limit, but the
    // fourth and the fifth each force the oldest one out.
    constexpr int64_t Most = 100'000;
    CacheManager cache(folder, Support::QuietLogger(), Most);
    std::string picture(30'000, 0);  // Random bytes can't be compressed.
    // The generator starts with its default seed, so each run of the test uses the same bytes.
    std::ranges::generate(picture, [random = std::minstd_rand()]() mutable { return char(random() >> 8); });
    const auto pictures = [&](const std::string& recording) {
        return cache.GetCachedChunkPaths(ExperimentMetadata("e", recording)).size();
    };
    // The ids are deliberately out of order, so that deleting by name instead of by age would
    // remove the wrong recordings.
    for (const char* id : {"4", "1", "3", "2", "5"}) {
        // The joined text is a temporary, which lives until the end of this declaration. That is
        // long enough, as Experiment parses it at once.
        const ExperimentMetadata metadata(
            Experiment((R"({"id": "e", "attrs": {"min_duration": 1, "max_duration": 9}, "RecordingId": ")" +
                        std::string(id) + "\"}")
                           .c_str()));
        cache.StartRecording(metadata);
        cache.SaveExperimentState(metadata);
        cache.CacheScreenRecording(1, "jpg", std::as_bytes(std::span(picture)));
        cache.StopRecording(ExperimentResult::Completed);
        // Each recording is packed completely before the next one starts, so their ages follow the
        // order of the loop.
        const auto packed = cache.WaitForCompressionComplete();
        Support::Await(world, packed);
    }
    EXPECT_THAT((std::vector{pictures("4"), pictures("1"), pictures("3"), pictures("2"), pictures("5")}),
                ElementsAre(0u, 0u, 1u, 1u, 1u));
    // The pictures of a deleted recording are gone, but its state remains, marked as rejected, for
    // the next start to find.
    const auto searching = CacheManager(folder, Support::QuietLogger()).TryGetCachedRecordings();
    std::vector<std::string> rejected;
    for (const auto& one : Support::Await(world, searching)) {
        if (one->Rejected) rejected.push_back(one->RecordingId);
    }
    EXPECT_THAT(rejected, testing::UnorderedElementsAre("4", "1")) << "the service is told that these were deleted";
}

/// The game ends while the last pictures are being archived.
TEST(CacheManagerTest, DiscardedRecordingsNeverReturn) {
    Engine::World world;
    const fs::path folder = world.Options().data / "recordings";
    const PlatformLogger logger = Support::QuietLogger();
    // With a chunk_length of 1, the first picture fills an archive, so packing begins at once. The
    // test depends on that and asserts it below.
    const ExperimentMetadata metadata(
        Experiment(R"({"id": "e", "attrs": {"min_duration": 1, "max_duration": 9, "chunk_length": 1}})"));
    CacheManager cache(folder, logger);
    cache.StartRecording(metadata);
    cache.CacheScreenRecording(1, "jpg", std::as_bytes(std::span("picture")));
    ASSERT_TRUE(cache.IsCompressing());
    cache.StopRecording(ExperimentResult::Aborted);
    cache.ClearCache();
    // Searches right after the clean-up. Packing that was still under way must not bring the
    // folder back.
    const auto searching = CacheManager(folder, logger).TryGetCachedRecordings();
    EXPECT_TRUE(Support::Await(world, searching).empty());
}

TEST(AWSS3UploaderTest, UploadsLongRecordingsToTheLocalService) {
    Engine::World world;
    const Stratolance::LocalServices services(world.Options().data / "services.json");
    Tester tester(world, services.Url());
    const fs::path file = world.Options().data / "metadata.json";
    // 3 << 20 is 3,145,728 characters, so the upload has a body of more than three megabytes.
    Engine::ReplaceFile(file, Engine::JsonText({{"data", {std::string(3 << 20, 'x')}}}));
    const auto metadata = std::make_shared<ExperimentMetadata>("e", "r");
    // The uploader and its router are temporaries that are gone before the upload is awaited, so
    // the task must keep what it needs.
    const auto uploading = AWSS3Uploader(tester.network, tester.logger)
                               .UploadFilesAsync({file}, metadata, {tester.network, tester.logger}, {});
    EXPECT_TRUE(Support::Await(world, uploading));
}

TEST(AWSS3UploaderTest, TriesEachFileFourTimes) {
    Engine::World world;
    std::vector<std::string> puts;
    std::string signature;
    // Filled in when the port is known, which is after the listener has opened. The handler refers
    // to this variable, so no request may be made before that.
    std::string url;
    // Plays two roles: a GET asks for the address to which a file may be uploaded, and any other
    // request is the upload itself. The port 0 lets the system choose a free one.
    const Engine::HttpListener service("127.0.0.1", 0, [&](const Engine::HttpCall& call) {
        const std::string name = call.path.substr(call.path.rfind('/') + 1);
        if (call.method == "GET") {
            // %2B and %3D are the encoded forms of + and =. If the uploader encoded the address
            // again, the service would read a%2Bb%3D instead of a+b=.
            return Engine::HttpAnswer{.body = Engine::JsonText({{"url", url + "/" + name + "?signature=a%2Bb%3D"}})};
        }
        puts.push_back(name + call.body);
        signature = call.Query("signature");
        // The current upload is already in the list, so `tries` is 1 for the first attempt. The
        // file late.zip is refused three times and accepted at the fourth.
        const auto tries = std::ranges::count(puts, name + call.body);
        const int status = name == "gone.zip"                                       ? 404
                           : name == "bad.zip" || (name == "late.zip" && tries < 4) ? 403
                                                                                    : 200;
        return Engine::HttpAnswer{.status = status};
    });
    url = "http://127.0.0.1:" + std::to_string(service.Port());
    Tester tester(world, url);
    const fs::path folder = world.Options().data;
    std::vector<fs::path> files;
    for (const char* name : {"late.zip", "gone.zip", "bad.zip", "good.json"}) {
        files.push_back(folder / name);
        Engine::ReplaceFile(files.back(), "!");
    }
    const auto metadata = std::make_shared<ExperimentMetadata>("e", "r");
    const AWSS3Uploader uploader(tester.network, tester.logger);
    const PlaytestAPIRouter api(tester.network, tester.logger);
    const auto uploading = uploader.UploadFilesAsync(files, metadata, api, {});
    EXPECT_FALSE(Support::Await(world, uploading));
    // The uploader goes through all files before it repeats the failed ones, so one bad file
    // doesn't hold up the others. That makes 4 + 3 + 3 + 3 = 13 uploads, with good.json only in
    // the first round.
    EXPECT_THAT(puts,
                ElementsAre("late.zip!", "gone.zip!", "bad.zip!", "good.json!", "late.zip!", "gone.zip!", "bad.zip!",
                            "late.zip!", "gone.zip!", "bad.zip!", "late.zip!", "gone.zip!", "bad.zip!"));
    EXPECT_EQ(signature, "a+b=") << "the signature is sent exactly as the storage service wrote it";
    std::vector<bool> left;
    // Accepted files are deleted. So is the one answered with 404, although it counts as failed,
    // whereas the one refused with 403 is kept.
    for (const fs::path& file : files) left.push_back(fs::exists(file));
    EXPECT_THAT(left, ElementsAre(false, false, true, false));

    // Cancelled before the upload begins, so the result must be a failure. The test uses the one
    // file that still exists.
    Engine::CancelSource end;
    end.Cancel();
    const auto cancelled = uploader.UploadFilesAsync({files[2]}, metadata, api, end.Token());
    EXPECT_FALSE(Support::Await(world, cancelled));
}

TEST(ScreenCaptureTest, CreatesPicturesOfTheRightSize) {
    struct {
        Resolution screen;
        int target;
        Resolution picture;
    } cases[] = {{{1920, 1080}, 144, {256, 144}}, {{1080, 1920}, 144, {144, 256}}, {{1080, 1920}, 4000, {1080, 1920}}};
    // The shorter side gets the target size and the other follows: 1920 * 144 / 1080 = 256. A
    // target of 4000 exceeds the screen, so the picture keeps the screen's size.
    for (const auto& [screen, target, picture] : cases) {
        EXPECT_EQ(ScreenCaptureRecorder::RecordingResolution(screen, target), picture);
    }
    EXPECT_EQ(AsyncGPUCaptureReader::MaxPendingRequests({256, 144}, 2048, 0), 2);
    EXPECT_EQ(AsyncGPUCaptureReader::MaxPendingRequests({2000, 1000}, 200, 0), 1);
    // With 0 as the second argument, the number of pixels decides. 4000 x 2000 makes 8,000,000,
    // which still allows two requests, and one more row allows just one.
    EXPECT_EQ(AsyncGPUCaptureReader::MaxPendingRequests({4000, 2000}, 0, 0), 2);
    EXPECT_EQ(AsyncGPUCaptureReader::MaxPendingRequests({4000, 2001}, 0, 0), 1);
}

TEST(MetricsRecorderTest, ReportsTheDevicesLoad) {
    Engine::World world;
    const ExperimentMetadata metadata("e", "r");
    const auto record = [&](MetricsRecorder& recorder) {
        return Engine::ParseJson(std::string(recorder.RecordData().Data));
    };
    const int processors = std::max(Engine::MachineInfo::Get().processorCount, 1);
    const double memory = Engine::MachineInfo::Get().memoryMegabytes;
    ProcessUsage usage;
    // The recorder asks through this function, so changing `usage` between frames changes what the
    // system seems to report.
    MetricsRecorder recorder([&] { return usage; });
    recorder.StartRecording(metadata);
    world.RunFrame(1 / 60.0);
    EXPECT_EQ(record(recorder), Engine::ParseJson(R"({"FPS":60,"CPUUsage":0.0,"MemoryUsage":0.0})"));
    // The first number is the processor time used per processor and second. Half a second gives 50
    // percent, two seconds are limited to 100, and a counter that runs backwards gives 0 instead
    // of a negative load.
    for (const auto& [seconds, percent] : {std::pair(0.5, 50.0), {2.0, 100.0}, {-1.0, 0.0}}) {
        // The counter adds up the time of all processors over the 101 frames of 0.01 seconds
        // below, hence the factors. An eighth of the memory makes 12.5 percent.
        usage = {usage.ProcessorSeconds + seconds * processors * 1.01, memory / 8};
        for (int i = 0; i < 101; ++i) world.RunFrame(0.01);
        EXPECT_NEAR(double(record(recorder)["CPUUsage"]), percent, 1.5);
        EXPECT_EQ(record(recorder)["MemoryUsage"], 12.5);
    }

    // If the system reports no usage, it is estimated from the frame times. These frames take half of their time.
    MetricsRecorder without([] { return std::optional<ProcessUsage>(); });
    // A frame may take 1/60 of a second at this rate, and the frames below take 1/120.
    world.Time().SetTargetFrameRate(60);
    without.StartRecording(metadata);
    for (int i = 0; i < 130; ++i) world.RunFrame(1 / 120.0);
    EXPECT_NEAR(double(record(without)["CPUUsage"]), 61.55, 0.05);
}

TEST(AnalyticsRecorderTest, SkipsEventsThatAreTooFrequent) {
    Engine::World world;
    const auto events = std::make_shared<Tester::Events>();
    AnalyticsRecorder recorder(events);
    recorder.StartRecording(ExperimentMetadata("e", "r"));
    // Each row lists the events of one frame and the data stored for it. An event sent twice in a
    // frame is left out, and B stays out in the next frame although it comes just once. If nothing
    // remains, the data is empty text, not an empty object.
    struct {
        std::vector<const char*> events;
        const char* data;
    } frames[] = {{{"A"}, R"({"A":{"n":"1"}})"},
                  {{}, ""},
                  {{"A", "B", "B"}, R"({"A":{"n":"1"}})"},
                  {{"B"}, ""},
                  {{"A", "A", "C"}, R"({"C":{"n":"1"}})"}};
    for (const auto& frame : frames) {
        for (const char* event : frame.events) events->SendEvent(event, {{"n", "1"}}, false);
        EXPECT_EQ(recorder.RecordData().Data, frame.data);
    }
    // The events are shared and live longer than a recording, so the recorder has to remove itself
    // from their loggers when it stops.
    recorder.StopRecording(ExperimentResult::Completed);
    EXPECT_TRUE(events->loggers.empty());
}

}  // namespace
