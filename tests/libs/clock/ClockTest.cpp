#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "engine/device/Device.h"
#include "engine/net/UdpSocket.h"
#include "libs/clock/AppDateTime.h"
#include "libs/clock/GameServerTime.h"
#include "libs/clock/SafeDateTime.h"
#include "support/Await.h"
#include "support/HttpServer.h"
#include "support/LogLines.h"
#include "support/TemporaryFolder.h"

using namespace Dravo;
using Engine::DateTime;
using Engine::TimeSpan;

namespace {

/// Returns a reply in the format of time servers.
std::string NtpReply(uint32_t seconds, uint32_t fraction = 0, char mode = 4) {
    std::string reply(48, '\0');
    reply[0] = char(0x20 | mode);
    for (int i = 0; i < 4; ++i) {
        reply[40 + i] = char(seconds >> (24 - 8 * i));
        reply[44 + i] = char(fraction >> (24 - 8 * i));
    }
    return reply;
}
std::string NtpReply(DateTime time) {
    return NtpReply(uint32_t((time - DateTime(1900, 1, 1)).Ticks() / TimeSpan::TicksPerSecond));
}

/// A time server that answers every request with the same reply. Doesn't answer if the reply is empty.
struct NtpServer {
    Engine::UdpSocket socket;
    std::string reply;
    std::vector<std::string> requests;

    int Port() const { return socket.Port(); }
    Engine::Task<> Serve() {
        for (;;) {
            auto request = co_await socket.Receive(TimeSpan::FromSeconds(60));
            if (!request) co_return;
            requests.push_back(request->bytes);
            if (!reply.empty()) socket.Send(request->address, request->port, reply);
        }
    }
};

const DateTime Today(2030, 5, 1, 12);

/// Starts the game several times on one device.
struct ClockTest : testing::Test {
    const Support::TemporaryFolder folder;
    std::unique_ptr<Engine::World> world;
    std::unique_ptr<NtpServer> ntp;
    Support::HttpServer http;
    DateTime device = Today, deviceStart = Today.AddDays(-1);

    ClockTest() { Restart(); }
    ~ClockTest() { ntp.reset(); }

    void Restart() {
        ntp.reset();
        world.reset();
        world = std::make_unique<Engine::World>(
            Engine::WorldOptions{.content = folder, .data = folder / "data", .realTime = true});
        world->Time().SetWallClock([this] { return device; });
        Engine::Device::Current().SetClass("DeviceInfo", [this](std::string_view method, auto&, auto&) {
            return method == "getSystemBootTime" ? Engine::Json(deviceStart.ToUnixMilliseconds()) : Engine::Json();
        });
        ntp = std::make_unique<NtpServer>();
        ntp->Serve();
        Engine::Json settings{{"ntpServers", {"127.0.0.1"}}, {"ntpPort", ntp->Port()}, {"timeServiceUrl", http.Url()}};
        std::filesystem::create_directories(folder / "settings");
        Engine::ReplaceFile(folder / "settings/ClockData.json", settings.dump());
    }
    void SetDevicesClock(TimeSpan forward) {
        device = device + forward;
        deviceStart = deviceStart + forward;
    }
    void WaitForTheTime() {
        Support::RunUntil(*world, [] { return AppDateTime::Validated(); });
    }
};

}  // namespace

TEST_F(ClockTest, StandsStillUntilAServerSendsTheTime) {
    EXPECT_EQ(AppDateTime::UtcNow(), Today);
    device = Today.AddHours(1);
    EXPECT_EQ(AppDateTime::UtcNow(), Today);
    std::vector<bool> changes;
    auto subscription = AppDateTime::OnValidationChanged().Subscribe([&](bool valid) { changes.push_back(valid); });

    ntp->reply = NtpReply(Today.AddDays(2));
    WaitForTheTime();
    EXPECT_EQ(AppDateTime::UtcNow(), Today.AddDays(2));
    device = device.AddMinutes(5);
    EXPECT_EQ(AppDateTime::UtcNow(), Today.AddDays(2).AddMinutes(5));
    EXPECT_EQ(changes, std::vector<bool>{true});
    EXPECT_EQ(ntp->requests.at(0), '\x23' + std::string(47, '\0'));

    Restart();  // No server answers after this restart.
    EXPECT_TRUE(AppDateTime::Validated());
    EXPECT_EQ(AppDateTime::UtcNow(), Today.AddDays(2).AddMinutes(5));
}

TEST_F(ClockTest, IgnoresChangesOfTheDevicesClock) {
    ntp->reply = NtpReply(Today);
    AppDateTime::Initialize();
    WaitForTheTime();
    ntp->reply.clear();
    world->OnPause(true);
    SetDevicesClock(TimeSpan::FromHours(1));
    world->OnPause(false);
    EXPECT_TRUE(AppDateTime::Invalid());
    EXPECT_EQ(AppDateTime::UtcNow(), Today);

    // The clock repeats its request until a server answers.
    Support::RunUntil(*world, [&] { return ntp->requests.size() == 2; });
    world->RunFrame(11);
    ntp->reply = NtpReply(Today.AddMinutes(1));
    WaitForTheTime();
    EXPECT_EQ(AppDateTime::UtcNow(), Today.AddMinutes(1));
}

TEST_F(ClockTest, RequestsTheTimeFromAWebServiceAsWell) {
    http.Answer("/", {.body = " " + std::to_string(Today.AddDays(1).ToUnixSeconds()) + "\n"});
    AppDateTime::Initialize();
    WaitForTheTime();
    EXPECT_EQ(AppDateTime::UtcNow(), Today.AddDays(1));
}

TEST_F(ClockTest, LogsOneFailureUntilTheGameReturnsToTheForeground) {
    Support::LogLines& lines = Support::LogLines::Of(*world);
    AppDateTime::Initialize();
    for (int start = 0; start < 2; ++start) {
        std::vector<std::string> log;
        Support::RunUntil(*world, [&] { return !(log = lines.Take()).empty(); });
        EXPECT_THAT(log,
                    testing::ElementsAre(testing::StartsWith("warning: Core: error while getting remote clock: ")));
        const size_t requests = http.Requests().size();
        world->RunFrame(11);
        Support::RunUntil(*world, [&] { return http.Requests().size() > requests; });
        world->RunFor(0.2);
        EXPECT_THAT(lines.Take(), testing::IsEmpty());
        world->OnPause(false);
    }
}

TEST_F(ClockTest, FollowsTheGamesServer) {
    ntp->reply = NtpReply(Today);
    AppDateTime::Initialize();
    WaitForTheTime();
    GameServerTime::Tell(Today.AddMinutes(-10));  // This server's clock is slow, and so are all dates that it sends.
    world->RunFor(0.2);
    EXPECT_EQ(AppDateTime::UtcNow(), Today.AddMinutes(-10));

    // The clock stays right if somebody sets the device's clock while the game is running.
    SetDevicesClock(TimeSpan::FromHours(3));
    world->RunFor(0.2);
    EXPECT_EQ(AppDateTime::UtcNow(), Today.AddMinutes(-10));
}

TEST_F(ClockTest, NoServerCanStopTheGameFromStarting) {
    const DateTime end = DateTime::MaxValue().AddMinutes(-1);
    ntp->reply = NtpReply(Today);
    AppDateTime::Initialize();
    WaitForTheTime();
    GameServerTime::Tell(end);
    world->RunFor(0.2);
    EXPECT_EQ(AppDateTime::UtcNow(), Today);

    // An earlier version has stored such a time.
    auto& stored = world->GetPreferences();
    stored.SetString("AppDateTimeServerOffset", (end - device).ToString());
    stored.SetString("AppDateTime_LatestValidTime", end.ToString("o"));
    stored.Save();
    device = device.AddMinutes(5);
    Restart();
    EXPECT_EQ(AppDateTime::UtcNow(), device);
    ntp->reply = NtpReply(Today.AddMinutes(5));
    WaitForTheTime();
    EXPECT_EQ(AppDateTime::UtcNow(), Today.AddMinutes(5));
}

TEST_F(ClockTest, UsesTheDevicesClockIfTheGameHasItsOwnServer) {
    ntp->reply = NtpReply(Today.AddDays(1));
    GameServerTime::UseDeviceClock();
    EXPECT_EQ(AppDateTime::UtcNow(), Today);
    SetDevicesClock(TimeSpan::FromHours(3));
    world->OnPause(false);
    world->RunFor(0.2);
    EXPECT_EQ(AppDateTime::UtcNow(), Today.AddHours(3));
    EXPECT_TRUE(ntp->requests.empty());
}

TEST_F(ClockTest, AcceptsOnlyValidAnswers) {
    Core::Ntp::NtpClock clock({"127.0.0.1"}, ntp->Port());
    const std::pair<std::string, std::optional<DateTime>> replies[] = {
        {NtpReply(3'758'096'384, 2'147'483'648), DateTime(1900, 1, 1).AddSeconds(3'758'096'384.5)},
        {NtpReply(100), DateTime(2036, 2, 7, 6, 28, 16).AddSeconds(100)},
        {NtpReply(0), std::nullopt},
        {NtpReply(3'758'096'384, 0, 3), std::nullopt},
        {NtpReply(3'758'096'384).substr(0, 47), std::nullopt},
    };
    for (auto& [reply, time] : replies) {
        ntp->reply = reply;
        ntp->requests.clear();
        clock.Sync();
        EXPECT_FALSE(clock.Ready());
        Support::RunUntil(*world, [&] { return !ntp->requests.empty(); });
        world->RunFor(0.2);
        EXPECT_EQ(clock.Ready(), time.has_value());
        EXPECT_EQ(clock.ServerTime(), time.value_or(clock.ServerTime()));
    }

    Support::LogLines& lines = Support::LogLines::Of(*world);
    Core::Ntp::HTTPClock web(http.Url("/time"));
    for (const char* answer : {"noon", "99999999999999", "99999999999999999999", "-5"}) {
        http.Answer("/time", {.body = answer});
        web.LogNextFailure();
        web.Sync();
        std::vector<std::string> log;
        Support::RunUntil(*world, [&] { return !(log = lines.Take()).empty(); });
        EXPECT_EQ(
            log[0],
            std::string("warning: Core: error while getting remote clock: failed to parse text to date ") + answer);
        EXPECT_FALSE(web.Ready());
    }
}

TEST_F(ClockTest, LibrariesHaveAClockOfTheirOwn) {
    using Harrowen::Services::SafeDateTime;
    std::vector<std::string> messages;
    auto keep = [&](const Harrowen::Services::SafeDateTimeClockSyncData& end) { messages.push_back(end.message); };
    Engine::Subscriptions subscriptions;
    subscriptions += SafeDateTime::NtpClock().OnFinishSync.Subscribe(keep);
    subscriptions += SafeDateTime::HttpClock().OnFinishSync.Subscribe(keep);
    http.Answer("/", {.body = "noon"});
    Support::RunUntil(*world, [&] { return !messages.empty(); });
    EXPECT_FALSE(SafeDateTime::Validated());
    ntp->reply = NtpReply(Today.AddDays(3));
    world->RunFrame(11);
    Support::RunUntil(*world, [] { return SafeDateTime::Validated(); });
    EXPECT_EQ(SafeDateTime::UtcNow(), Today.AddDays(3));
    EXPECT_EQ(messages.at(0),
              "[SafeDateTime] HttpClock - error while getting remote clock: failed to parse text to date noon");
    EXPECT_NE(std::find(messages.begin(), messages.end(), ""), messages.end());

    Restart();
    EXPECT_TRUE(SafeDateTime::Validated());
    EXPECT_FALSE(AppDateTime::Validated());
    device = Today.AddHours(1);
    world->OnPause(false);
    EXPECT_FALSE(SafeDateTime::Validated());
    EXPECT_EQ(SafeDateTime::UtcNow(), Today.AddDays(3));
}

TEST(AppDateTime, FollowsTheClockOfASteppedWorld) {
    Engine::World world({.content = "content"});
    DateTime now = Today;
    world.Time().SetWallClock([&] { return now; });
    EXPECT_EQ(AppDateTime::UtcNow(), Today);
    now = Today.AddDays(1);
    world.RunFrame(1);
    world.OnPause(false);
    EXPECT_EQ(AppDateTime::UtcNow(), now);
}

TEST(DateTimeExtensions, CountsWholeSecondsSince1970) {
    DateTime date = DateTime::UnixEpoch().AddMilliseconds(1999);
    EXPECT_EQ(DateTimeExtensions::ToEpoch(date), 1);
    EXPECT_EQ(DateTimeExtensions::ToMillis(date), 1999);
    EXPECT_EQ(DateTimeExtensions::ToEpoch(DateTime::UnixEpoch().AddMilliseconds(-1999)), -1);
    EXPECT_EQ(DateTimeExtensions::FromEpoch(0), DateTime::UnixEpoch());
}
