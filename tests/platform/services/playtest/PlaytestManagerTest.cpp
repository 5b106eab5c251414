/*
 * Plays whole recordings against a local service and checks what arrives there and what stays on
 * the disk. A test typically writes the experiments into the service's folder, starts a Tester
 * with the service's address, sends a game event that triggers a recording, and ends it in some
 * way. Experiments, reports and pictures travel in the background, so the tests keep running
 * frames until the service lists the recording or the local folder of recordings is empty. Calling
 * BeginTesting again stands for the next start of the game, which has to deal with whatever the
 * previous one left behind.
 */
#include <thread>

#include <gmock/gmock.h>

#include "engine/device/Device.h"
#include "engine/input/Input.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/PictureFile.h"
#include "platform/services/playtest/Tester.h"

using namespace Harrowen::Platform;
using testing::AllOf;
using testing::Contains;
using testing::Not;
namespace fs = std::filesystem;

namespace {

/// A service with the given experiments, and the folder in which it stores recordings.
struct Service {
    // Must stay declared before `services`. Members are initialized in this order, and the local
    // service is built from a path inside this folder, which Prepare has to create and fill first.
    const fs::path folder;
    Stratolance::LocalServices services;

    Service(const Engine::World& world, const char* experiments)
        : folder(Prepare(world.Options().data / "service", experiments)), services(folder / "services.json") {}
    // Static, so that a test which stops and restarts the service can prepare the folder without
    // creating a Service.
    static fs::path Prepare(const fs::path& folder, const char* experiments) {
        fs::create_directories(folder / "playtests");
        Engine::ReplaceFile(folder / "playtests/experiments.json", experiments);
        return folder;
    }
};

// Only a Begin event with the mode "cup" starts this experiment. The target of 90 lines is half of
// the 180 lines of the screen opened below, which gives the factor 0.5 and pictures of 160 x 90.
// At 10 pictures a second, the 1.5 seconds played in the test make about 15.
constexpr const char* Match = R"([{
    "id": "game:match", "triggers": {"Begin": {"mode": "cup"}}, "stoppers": {"End": {}}, "aborters": {"Leave": {}},
    "attrs": {"min_duration": 1, "max_duration": 60, "fps": 10, "chunk_length": 4000, "target_resolution": 90,
              "discard_bg": false, "upload_without_wifi": true}}])";

// The parameter chooses the clock: true lets the world follow real time, false lets the frames
// themselves advance it. Only the second way gives numbers of pictures that do not depend on the
// machine's speed.
class PlaytestTest : public testing::TestWithParam<bool> {
protected:
    // The members below are already built when this body runs, so `world` can be used. The screen
    // is filled with pure red whenever the interface is drawn, which gives the recorded picture a
    // colour that the test can recognize.
    PlaytestTest() {
        Engine::GraphicsDevice& device = Engine::GraphicsDevice::OpenOffscreen(world, 320, 180);
        device.OnDrawInterface.Add([&device] {
            Engine::CommandList list;
            list.SetTarget(device.Screen());
            list.ClearTarget(Engine::Color{1, 0, 0, 1});
            list.Run();
        });
    }
    // Counts time on the world's clock instead of counting frames, so it works with both kinds of
    // clock. The last frame may run a little past the end.
    void Play(double seconds) {
        for (double end = world.Time().RealSinceStart() + seconds; world.Time().RealSinceStart() < end;) {
            world.RunFrame();
        }
    }
    /// Waits until the service has one finished recording, and returns it.
    Engine::Json WaitForRecording(Tester& tester) {
        Engine::Json found;
        Support::RunUntil(world, [&] {
            found = tester.Get(service.services.Url() + "/playtests/recordings");
            // The size is compared first, because an empty list has no element 0 to look at.
            return found.size() == 1 && found[0]["recording"]["finished"] == true;
        });
        return found[0];
    }

    // Must be declared before `service`, whose initializer asks the world for its data folder. The
    // service is then also destroyed before the world.
    Engine::World world{{.content = "content", .realTime = GetParam()}};
    Service service{world, Match};
};

// Follows one recording from its trigger to the files in the service's folder, with a player who
// logs in after testing began and a touch that never ends.
TEST_P(PlaytestTest, UploadsRecordingsToTheService) {
    Tester tester(world, service.services.Url());
    tester.BeginTesting();
    // Lets frames pass before the login, so that the player's id checked below can't come from the
    // moment when testing began.
    Play(0.1);
    PlayerAccount player;  // This player logs in later.
    player.Id = "of the login";
    tester.identification.UpdatePlayer(player);
    const auto begin = [&] { tester.Send("Begin", {{"mode", "cup"}, {"map", "islands"}}); };
    bool isStarted = false;
    const auto started = tester.playtest->OnStart.Subscribe([&] { isStarted = true; });
    // The experiments arrive from the service in the background, and an event sent before them
    // starts nothing. So the event is repeated until the recording has started. The league event
    // doesn't meet the condition on the mode, whereas the additional "map" of the cup event does
    // no harm.
    Support::RunUntil(world, [&] {
        tester.Send("Begin", {{"mode", "league"}});
        if (!isStarted) begin();
        return isStarted;
    });
    Play(0.5);
    // On a screen of 320 x 180, the position is stored as 80 / 320 = 0.25 and 135 / 180 = 0.75.
    // The finger is never lifted, so the later frames of the recording contain the touch as well.
    Engine::Input::Current().Queue().Push(Engine::TouchChange{3, Engine::TouchPhase::Began, {80, 135}});
    tester.Send("Shot", {{"weapon", "gun"}});
    begin();  // Has no effect, because a recording is already running.
    Play(1);
    tester.Send("End");

    const Engine::Json found = WaitForRecording(tester);
    EXPECT_EQ(found["experiment"], "game:match");
    const Engine::Json& recording = found["recording"];
    EXPECT_EQ(recording["platform"], "linux");
    EXPECT_EQ(recording["playerID"], player.Id);
    EXPECT_EQ(recording["rejected"], false);
    EXPECT_FALSE(recording.contains("interrupted"));
    // The recording ran for 0.5 + 1 seconds, that is 1500 milliseconds. The bound leaves a margin
    // of 100.
    EXPECT_GE(recording["total_time"], 1400);
    EXPECT_EQ(recording["metadata"]["original_width"], 320);
    EXPECT_EQ(recording["metadata"]["rescaling"], 0.5);

    const fs::path folder = service.folder / "playtests/recordings/game:match" / recording["id"].get<std::string>();
    const Engine::Json data = Engine::ParseJson(*Engine::ReadFile(folder / "metadata.json"))["data"];
    // By hand, 1.5 seconds at 10 frames a second give 15 entries. In real time a slow machine may
    // record fewer, so a third of that is enough.
    ASSERT_GE(data.size(), GetParam() ? 5u : 15u);
    if (GetParam()) {
        EXPECT_LE(found["pictures"].size(), data.size()) << "a slow machine may skip some pictures";
    } else {
        EXPECT_EQ(found["pictures"].size(), data.size());
    }
    // The service stores the pictures unpacked, under the numbers they had in the archives. The
    // "720p" belongs to the fixed part of the name and says nothing about the size, which is 90
    // lines here.
    const std::string first = *Engine::ReadFile(folder / "0001_rgb@720p.jpg");
    const auto picture = Engine::DecodePicture(std::as_bytes(std::span(first)));
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->width, 160);
    EXPECT_EQ(picture->height, 90);
    // JPEG doesn't keep colours exactly, so the pixel in the middle is compared with bounds
    // instead of pure red.
    const Engine::Color color = Engine::UnpackColor(picture->At(80, 45));
    EXPECT_GT(color.r, 0.95f);
    EXPECT_LT(color.g, 0.05f);

    int shots = 0, touches = 0;
    for (const Engine::Json& frame : data) {
        EXPECT_TRUE(frame.contains("timestamp") && frame.contains("metrics"));
        // Events and touches are stored only in the frames that had some, unlike the timestamp and
        // the metrics. The single shot must therefore appear in exactly one entry.
        if (frame.contains("quarn_events") && frame["quarn_events"].contains("Shot")) ++shots;
        if (!frame.contains("touches")) continue;
        EXPECT_EQ(frame["touches"][0], Engine::ParseJson(R"({"NormalizedPosition":{"x":0.25,"y":0.75},"FingerId":3})"));
        ++touches;
    }
    EXPECT_EQ(shots, 1);
    // The touch lasts for the final second, so about 10 of the entries made by hand contain it.
    EXPECT_GE(touches, GetParam() ? 2 : 9);
    EXPECT_THAT(tester.events->names,
                AllOf(Contains("Playtest:RecordingStarted"), Contains("Playtest:RecordingStopped")));

    // Nothing is left to upload at the next start.
    Support::RunUntil(world, [&] { return fs::is_empty(tester.recordings); });
}

INSTANTIATE_TEST_SUITE_P(Worlds, PlaytestTest, testing::Bool(),
                         [](const auto& world) { return world.param ? "InRealTime" : "ByHand"; });

/// Recordings that must not be uploaded are deleted, however they end.
TEST(PlaytestEndTest, DeletesUnwantedRecordings) {
    // A recording that was too short is not rejected but marked as interrupted; the others are
    // rejected without that mark. In the last case the manager is destroyed while it records, so
    // it sends no event about the end, and the test can only look for the event of the start.
    struct {
        const char* name;
        double seconds;
        std::function<void(Tester&)> end;
        bool isRejected;
        const char* event;
    } cases[] = {
        {"too short", 0.5, [](Tester& one) { one.Send("End"); }, false, "Playtest:RecordingStopped"},
        {"aborted", 2, [](Tester& one) { one.Send("Leave"); }, true, "Playtest:RecordingAborted"},
        {"no memory", 2, [](Tester& one) { one.application.ReceiveLowMemory(15); }, true,
         "Playtest:FinishedPlaytestByLowMemoryWarning"},
        {"no consent", 2, [](Tester& one) { one.consent.ForbidDataCollection(); }, true, "Playtest:RecordingAborted"},
        {"another player", 2, [](Tester& one) { one.playtest.reset(); }, true, "Playtest:RecordingStarted"},
    };
    for (const auto& [name, seconds, end, isRejected, event] : cases) {
        SCOPED_TRACE(name);
        Engine::World world({.content = "content"});
        const Service service(world, R"([{"id": "e", "triggers": {"Begin": {}}, "stoppers": {"End": {}},
            "aborters": {"Leave": {}}, "attrs": {"min_duration": 1, "max_duration": 60}}])");
        Tester tester(world, service.services.Url());
        tester.BeginTesting();
        tester.StartRecording("Begin");
        // The minimum is 1 second. Two seconds are long enough, so in those cases the way of
        // ending must be what rejects the recording, not its length.
        world.RunFor(seconds);
        end(tester);
        Engine::Json found;
        // The report must arrive even in the last case, in which the manager no longer exists when
        // the test begins to wait.
        Support::RunUntil(world, [&] {
            found = tester.Get(service.services.Url() + "/playtests/recordings");
            return found.size() == 1 && found[0]["recording"]["finished"] == true;
        });
        EXPECT_EQ(found[0]["recording"]["rejected"], isRejected);
        EXPECT_EQ(found[0]["recording"].contains("interrupted"), !isRejected);
        EXPECT_TRUE(found[0]["pictures"].empty());
        Support::RunUntil(world, [&] { return fs::is_empty(tester.recordings); });
        EXPECT_TRUE(tester.events->Has(event));
        // This world never opens a graphics device. The manager tells so in an event and records
        // nevertheless.
        EXPECT_TRUE(tester.events->Has("Playtest:UnsupportedGraphicsDevice"));
    }
}

// A stored answer other than consent must keep the manager from recording, yet later consent must
// take effect without a restart.
TEST(PlaytestEndTest, RecordsNothingUntilThePlayerConsents) {
    // NotApplicable is stored if the player was in a country without a law on consent at an earlier start.
    for (const auto stored : {DataCollectionConsentStatus::Denied, DataCollectionConsentStatus::NotApplicable}) {
        SCOPED_TRACE(int(stored));
        Engine::World world({.content = "content"});
        // Written before the Tester exists, like a value left by an earlier start.
        world.GetPreferences().SetInt("ZORV_PLAYER_CONSENT_VALUE", int(stored));
        // Places the device in Germany, where the law requires consent, so a stored NotApplicable
        // no longer fits. Other questions to the device get an empty answer.
        Engine::Device::Of(world).SetClass("DeviceInfo", [](std::string_view method, const auto&, const auto&) {
            return method == "getRegionCode" ? Engine::Json("DE") : Engine::Json();
        });
        const Service service(world, R"([{"id": "e", "triggers": {"Begin": {}},
            "attrs": {"min_duration": 1, "max_duration": 60}}])");
        Tester tester(world, service.services.Url());
        tester.BeginTesting();
        int started = 0;
        const auto counting = tester.playtest->OnStart.Subscribe([&] { ++started; });
        // Sleeping gives the service at least 100 milliseconds of real time to deliver the
        // experiments. Without that, the count of 0 could merely mean that there was no experiment
        // to start yet.
        for (int i = 0; i < 100; ++i) {
            tester.Send("Begin");
            world.RunFrame(0.02);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        EXPECT_EQ(started, 0);
        tester.consent.ConsentToDataCollection();
        // The same event now starts a recording, which shows that the experiment was usable and
        // that the consent was what it lacked.
        tester.StartRecording("Begin");
    }
}

// When the player refuses, one recording has ended and may still be uploading while a second one
// is running. Neither may send more pictures.
TEST(PlaytestEndTest, StopsTheUploadsOfAllRecordingsIfThePlayerRefuses) {
    Engine::World world({.content = "content"});
    // With a chunk_length of 1, each picture already fills an archive of its own, so the ten
    // seconds below leave many separate uploads for the refusal to interrupt.
    const Service service(world, R"([{"id": "e", "triggers": {"Begin": {}}, "stoppers": {"End": {}}, "aborters": {},
        "attrs": {"min_duration": 1, "max_duration": 60, "chunk_length": 1, "upload_without_wifi": true}}])");
    Tester tester(world, service.services.Url());
    tester.BeginTesting();
    tester.StartRecording("Begin");
    world.RunFor(10);
    tester.Send("End");
    tester.StartRecording("Begin");
    tester.consent.ForbidDataCollection();
    const auto countPictures = [&] {
        std::error_code missing;
        // If the service has stored nothing yet, the folder doesn't exist. The error code then
        // makes this an empty range, so the count is 0 and no exception is thrown.
        const fs::recursive_directory_iterator files(service.folder / "playtests/recordings", missing);
        return std::ranges::count_if(files, [](auto& file) { return file.path().extension() == ".jpg"; });
    };
    const auto before = countPictures();
    // Gives the uploads half a second of real time to go on wrongly, while the world's clock
    // advances by only 0.1 seconds.
    for (int frame = 0; frame < 100; ++frame) {
        world.RunFrame(0.001);
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    EXPECT_LE(countPictures(), before + 1) << "only the picture that was on its way may still arrive";
}

TEST(PlaytestEndTest, UploadsInterruptedRecordingsAtTheNextStart) {
    Engine::World world({.content = "content"});
    const Service service(world, R"([{"id": "e", "triggers": {"Begin": {}}, "stoppers": {}, "aborters": {},
        "attrs": {"min_duration": 1, "max_duration": 60, "upload_without_wifi": true}}])");
    Tester tester(world, service.services.Url());
    tester.BeginTesting();
    tester.StartRecording("Begin");
    world.RunFor(2);
    // Quitting is what keeps the recording. Without this event, destroying the manager during a
    // recording rejects it and deletes its files, as the case "another player" above shows.
    world.OnQuit.Raise();
    tester.playtest.reset();
    ASSERT_FALSE(fs::is_empty(tester.recordings));

    // The manager was destroyed, so this creates a new one, which finds the files of the earlier
    // start.
    tester.BeginTesting();
    tester.application.ReceiveLowMemory(15);  // ends only new recordings
    Engine::Json found;
    Support::RunUntil(world, [&] {
        found = tester.Get(service.services.Url() + "/playtests/recordings");
        return found.size() == 1 && !found[0]["pictures"].empty();
    });
    // The experiment names no rate, so the default of 5 pictures a second applies, and 2 seconds
    // give 10.
    EXPECT_GE(found[0]["pictures"].size(), 10u);
    EXPECT_EQ(found[0]["recording"]["finished"], true);
    EXPECT_GE(found[0]["recording"]["total_time"], 1900);
    EXPECT_EQ(found[0]["recording"]["rejected"], false);

    // The viewer needs the pictures in the order of their numbers.
    const fs::path folder = service.folder / "playtests/recordings/e" / found[0]["recording"]["id"].get<std::string>();
    // Sorted as text, "10000" would come before "9999", because 1 is less than 9. The service must
    // compare the numbers instead.
    for (const char* name : {"10000_rgb@720p.jpg", "9999_rgb@720p.jpg"}) Engine::ReplaceFile(folder / name, "");
    found = tester.Get(service.services.Url() + "/playtests/recordings");
    EXPECT_EQ(found[0]["pictures"].back(), "10000_rgb@720p.jpg");
}

// Events and pictures must wait on the disk while nobody answers, and be delivered either as soon
// as the service returns or at the next start.
TEST(PlaytestEndTest, ReportsRecordingsMadeWhileTheServiceWasDown) {
    struct {
        const char* name;
        double seconds;
        /// When the service is available again, relative to the end of the recording.
        enum { BeforeTheEnd, AfterTheEnd } back;
        bool hasPictures;
    } cases[] = {{"as it began", 2, cases->BeforeTheEnd, true},
                 {"until the next start", 2, cases->AfterTheEnd, true},
                 {"and it was too short", 0.5, cases->AfterTheEnd, false}};
    for (const auto& [name, seconds, back, hasPictures] : cases) {
        SCOPED_TRACE(name);
        Engine::World world({.content = "content"});
        const fs::path folder = Service::Prepare(world.Options().data / "service",
                                                 R"([{"id": "e", "triggers": {"Begin": {}}, "stoppers": {"End": {}},
            "aborters": {}, "attrs": {"min_duration": 1, "max_duration": 60, "upload_without_wifi": true}}])");
        // Held by a pointer, so that the test can stop the service and later start another one
        // over the same folder.
        auto services = std::make_unique<Stratolance::LocalServices>(folder / "services.json");
        const std::string url = services->Url();
        // The Tester keeps using the first address, so the restarted service has to listen on the
        // same port. It is the number after the last colon of the address.
        const auto port = uint16_t(std::stoi(url.substr(url.rfind(':') + 1)));
        Tester tester(world, url);
        tester.BeginTesting();
        tester.Get(url + "/config?tenant_id=t");
        // The service has answered the earlier request for the experiments, too. Leaves time to receive the answer.
        for (int frame = 0; frame < 60; ++frame) {
            world.RunFrame(0.001);
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        // The experiments must have arrived by now, or no event could start a recording while the
        // service is away.
        services.reset();
        tester.StartRecording("Begin");
        world.RunFor(seconds);
        const auto comeBack = [&] {
            services = std::make_unique<Stratolance::LocalServices>(folder / "services.json", port);
        };
        // The struct has no name, so its enumerators are reached through the array.
        if (back == cases->BeforeTheEnd) comeBack();
        tester.Send("End");
        // Lets the manager handle the end. In the cases with AfterTheEnd this happens while the
        // service is still away.
        world.RunFor(0.5);
        if (back == cases->AfterTheEnd) {
            comeBack();
            tester.BeginTesting();
        }
        Support::RunUntil(world, [&] { return fs::is_empty(tester.recordings); });
        const Engine::Json found = tester.Get(url + "/playtests/recordings");
        ASSERT_EQ(found.size(), 1u);
        EXPECT_EQ(found[0]["recording"]["finished"], true);
        // The recording that was too short is reported as finished too, only without pictures.
        EXPECT_EQ(found[0]["pictures"].empty(), !hasPictures);
    }
}

/// The service has already received the recording's pictures.
TEST(PlaytestEndTest, ReportsTheEndOfARecordingUploadedInTwoStarts) {
    Engine::World world({.content = "content"});
    // Without any experiment nothing new can be recorded, so a report can only come from the files
    // written below.
    const Service service(world, "[]");
    Tester tester(world, service.services.Url());
    const auto made =
        Engine::WebRequest{
            .url = service.services.Url() + "/experiments/e/recordings",
            .method = "POST",
            .body = R"({"recording": {"id": "r", "adid": "", "tenant_id": "", "platform": "", "total_time": 0}})"}
            .Send();
    ASSERT_EQ(Support::Await(world, made).status, 200);
    // The folders are named after the experiment and the recording, and must match the ids sent to
    // the service above.
    const fs::path rest = tester.recordings / "e/r";
    fs::create_directories(rest);
    // No archive is left and the state says that the recording is finished, so the report of its
    // end is all that remains to be sent.
    Engine::ReplaceFile(rest / "metadata.json", R"({"data": []})");
    Engine::ReplaceFile(rest / "experiment_state.json", R"({"Finished": true, "UploadWithoutWiFi": true})");
    tester.BeginTesting();
    Support::RunUntil(world, [&] {
        return tester.Get(service.services.Url() + "/playtests/recordings")[0]["recording"]["finished"] == true;
    });
}

TEST(PlaytestEndTest, KeepsTheRecordingIfTheGameIsKilled) {
    Engine::World world({.content = "content"});
    const Service service(world, R"([{"id": "e", "triggers": {"Begin": {}}, "stoppers": {}, "aborters": {},
        "attrs": {"min_duration": 1, "max_duration": 60, "upload_without_wifi": true}}])");
    Tester tester(world, service.services.Url());
    tester.BeginTesting();
    tester.StartRecording("Begin");
    world.RunFor(2);
    const fs::path left = world.Options().data / "left";
    // Copies the files in the middle of the recording, which is the state in which a killed
    // process would leave them. The manager is then destroyed in the regular way, and the copy
    // takes the place of what it cleaned up.
    fs::copy(tester.recordings, left, fs::copy_options::recursive);
    tester.playtest.reset();
    // The clean-up runs in the background. If the copy were moved here earlier, it could be
    // deleted as well.
    Support::RunUntil(world, [&] { return fs::is_empty(tester.recordings); });
    fs::remove_all(tester.recordings);
    fs::rename(left, tester.recordings);

    const std::string player = tester.identification.Player().AccountId();
    PlayerAccount next;
    next.Id = "somebody else";
    tester.identification.UpdatePlayer(next);
    tester.BeginTesting();
    Engine::Json found;
    Support::RunUntil(world, [&] {
        found = tester.Get(service.services.Url() + "/playtests/recordings");
        // Destroying the manager has already reported this recording as rejected. The restored
        // files carry the same id, so the list keeps one element and the test waits until the
        // rejection is withdrawn.
        return found.size() == 1 && !found[0]["pictures"].empty() && found[0]["recording"]["rejected"] == false;
    });
    EXPECT_EQ(found[0]["recording"]["finished"], true);
    // Lower than the 1900 after a regular quit, because just what was on the disk at the time of
    // the copy counts.
    EXPECT_GE(found[0]["recording"]["total_time"], 1700);
    EXPECT_EQ(found[0]["recording"]["playerID"], player) << "the player who was recorded, not the current one";
}

/// A handler may restart the game, which destroys the manager.
TEST(PlaytestEndTest, CanBeDestroyedByAHandlerOfAbortedRecordings) {
    const std::function<void(Tester&)> ends[] = {[](Tester& one) { one.application.ReceiveLowMemory(15); },
                                                 [](Tester& one) { one.consent.ForbidDataCollection(); }};
    for (const auto& end : ends) {
        Engine::World world({.content = "content"});
        const Service service(world, R"([{"id": "e", "triggers": {"Begin": {}},
            "attrs": {"min_duration": 1, "max_duration": 60}}])");
        Tester tester(world, service.services.Url());
        tester.BeginTesting();
        tester.StartRecording("Begin");
        // The manager is destroyed while it is still raising its own event, so after the handlers
        // return it must not touch its members any more.
        tester.playtest->OnAbort.Add([&] { tester.playtest.reset(); });
        end(tester);
        EXPECT_FALSE(tester.playtest);
        // Runs some frames, in which any callback that the destroyed manager had left behind would
        // be called.
        world.RunFor(0.1);
    }
}

TEST(PlaytestEndTest, AnInvalidExperimentDoesNotBlockOthers) {
    Engine::World world({.content = "content"});
    // The id of the first experiment would lead out of the folder of recordings. The second names
    // a recording whose folder will already exist. The third is valid although it shares the
    // second one's id.
    const Service service(world, R"([
        {"id": "..", "triggers": {"Bad": {}}, "stoppers": {}, "aborters": {},
         "attrs": {"min_duration": 1, "max_duration": 60}},
        {"id": "e", "triggers": {"Again": {}}, "stoppers": {}, "aborters": {}, "RecordingId": "known",
         "attrs": {"min_duration": 1, "max_duration": 60}},
        {"id": "e", "triggers": {"Begin": {}}, "stoppers": {}, "aborters": {"Leave": {}},
         "attrs": {"min_duration": 1, "max_duration": 60}}])");
    Tester tester(world, service.services.Url());
    tester.BeginTesting();
    // Shows that the valid experiment was accepted in spite of its neighbours, before the bad ones
    // are triggered.
    tester.StartRecording("Begin");
    tester.Send("Leave");
    world.RunFor(0.1);

    const fs::path known = tester.recordings / "e/known/metadata.json", other = world.Options().data / "other";
    // Has to happen before "Again" is sent, so that the recording "known" already exists when it
    // should start.
    fs::create_directories(known.parent_path());
    Engine::ReplaceFile(known, "{}");
    Engine::ReplaceFile(other, "stays");
    int starts = 0;
    const auto started = tester.playtest->OnStart.Subscribe([&] { ++starts; });
    // "Bad" comes twice, to show that a failed start leaves the manager able to handle the next
    // event.
    for (const char* event : {"Bad", "Again", "Bad"}) {
        tester.Send(event);
        world.RunFor(0.1);
    }
    EXPECT_EQ(starts, 0);
    tester.StartRecording("Begin");
    // Destroying the manager deletes the running recording. That must not affect the older
    // recording of the same experiment or files outside the folder.
    tester.playtest.reset();
    EXPECT_TRUE(fs::exists(other));
    EXPECT_EQ(Engine::ReadFile(known), "{}");
}

}  // namespace
