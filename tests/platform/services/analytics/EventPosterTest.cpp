/*
 * Plays a game that starts several times beside a local event service, and checks that events
 * arrive once, in order and with the player's consent. The listener reads events while status is
 * 200 and otherwise just counts refusals, so a test can break and repair the service at will.
 * Start() replaces the poster, and what links one poster to the next is the file
 * analytics_events.txt in the world's data folder. Tests move the world's clock forward to give
 * the poster time to send.
 */
#include "platform/services/analytics/EventPoster.h"

#include <set>

#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "engine/net/HttpListener.h"
#include "support/Await.h"
#include "support/LogLines.h"

using namespace Harrowen::Platform;
using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// The order of the members matters: they are destroyed from the last to the first, so the poster
// goes before the consent that its callback reads, and the listener goes before the lists that its
// handler fills.
struct EventPosterTest : testing::Test {
    Engine::World world;
    int status = 200, refused = 0;
    std::vector<std::string> taken;
    std::set<std::string> known;
    Engine::HttpListener service{"127.0.0.1", 0, [this](const Engine::HttpCall& call) {
                                     if (status == 200) {
                                         const Engine::Json body = Engine::ParseJson(call.body);
                                         for (const auto& event : body["events"]) {
                                             // The game sends an event again if it got no answer, so the service
                                             // ignores ids that it knows.
                                             if (!known.insert(event["id"].get<std::string>()).second) continue;
                                             taken.push_back(event["header"]["DravoPlayerId"].get<std::string>() + " " +
                                                             event["event"].get<std::string>());
                                         }
                                     } else {
                                         ++refused;
                                     }
                                     return Engine::HttpAnswer{.status = status, .body = "{}"};
                                 }};
    DataCollectionConsentStatus consent = DataCollectionConsentStatus::Granted;
    std::unique_ptr<EventPoster> poster;

    /// Creates a new poster, as a new start of the game does.
    void Start() {
        // Destroys the old poster first. Assignment alone would build the new one while the old
        // one still lives, and two posters would share one file.
        poster.reset();
        // Consent is asked through a callback, so a test can change it while the poster runs.
        poster = EventPoster::To("http://127.0.0.1:" + std::to_string(service.Port()), [this] { return consent; });
        poster->Start("app", "installation");
        poster->SetHeader("DravoPlayerId", "ann");
    }
};

}  // namespace

TEST_F(EventPosterTest, KeepsEventsUntilTheServiceAcceptsThem) {
    status = 503;
    Start();
    poster->LogEvent("First", {{"jet", "Falcon"}}, true);
    world.RunFor(40);
    Start();
    // First is logged a second time with true as its last argument, and the list below has it
    // once: this call must add nothing, despite the restart and the different parameters.
    poster->LogEvent("First", {}, true);
    poster->LogEvent("Second", {}, false);
    status = 200;
    Support::RunUntil(world, [&] {
        world.RunFor(1);
        return taken.size() > 1;
    });
    // One more start shows that no further event turns up. A repeat under an old id would not show
    // here, as the service skips known ids.
    Start();
    world.RunFor(40);
    EXPECT_THAT(taken, ElementsAre("ann First", "ann Second"));
}

TEST_F(EventPosterTest, SendsNothingWithoutEncryptionToOtherMachines) {
    const auto accepts = [](const char* host) {
        return EventPoster::To(host, [] { return DataCollectionConsentStatus::Granted; }) != nullptr;
    };
    // The scheme is compared without regard to case. Plain HTTP is accepted for this machine, and
    // To returns null for any other host.
    EXPECT_TRUE(accepts("Https://events.test"));
    EXPECT_TRUE(accepts("HTTP://localhost:1"));
    EXPECT_FALSE(accepts("http://events.test"));
}

TEST_F(EventPosterTest, WarnsOnceUntilTheServiceWorksAgain) {
    auto& log = Support::LogLines::Of(world);
    Start();
    // The list of taken events is not cleared between the rounds, so sent is the total: 1 after
    // the first repair, 2 after the second. The second round shows that a success makes the poster
    // warn again.
    for (const size_t sent : {1, 2}) {
        const auto runUntil = [&](auto condition) {
            Support::RunUntil(world, [&] {
                world.RunFor(1);
                return condition();
            });
        };
        status = 404;
        refused = 0;
        poster->LogEvent("Event", {}, false);
        runUntil([&] { return refused > 2; });
        EXPECT_THAT(log.Take(), ElementsAre(AllOf(HasSubstr("http://127.0.0.1"), HasSubstr("404"))));
        status = 200;
        runUntil([&] { return taken.size() == sent; });
    }
}

/// Sessions may be short, so the poster doesn't wait for its next interval.
TEST_F(EventPosterTest, SendsLeftOverEventsAtOnce) {
    status = 503;
    Start();
    for (int i = 0; i < 40; ++i) poster->LogEvent("Event", {}, false);
    status = 200;
    Start();
    // Gives up once the clock passes 20, so a poster that holds events back fails the count below.
    Support::RunUntil(world, [&] { return taken.size() == 40 || world.Time().UnscaledNow() > 20; });
    EXPECT_EQ(taken.size(), 40u);
}

TEST_F(EventPosterTest, EventsSurviveACrash) {
    const std::filesystem::path file = world.Options().data / "analytics_events.txt";
    status = 503;
    Start();
    for (const char* event : {"First", "Second"}) {
        poster->LogEvent(event, {}, false);
        world.RunFor(4);
    }
    // Copied while the poster still lives, as a crash would leave the file. It is put back after
    // the reset, so nothing that the destructor writes can help the test.
    const std::string left = *Engine::ReadFile(file);
    poster.reset();
    // The added record breaks off inside a string. It must be skipped without losing the two whole
    // events before it.
    Engine::ReplaceFile(file, left + R"({"id": "cut o)");
    status = 200;
    Start();
    Support::RunUntil(world, [&] { return !taken.empty(); });
    EXPECT_THAT(taken, ElementsAre("ann First", "ann Second"));
}

TEST_F(EventPosterTest, NeverSendsOrChangesTheTargetOfALink) {
    const std::filesystem::path stranger = world.Options().data / "notes.json";
    // A complete event for the same player, so a poster that followed the link would send "ann
    // Secret", and one that wrote through it would change the notes.
    const std::string notes =
        Engine::JsonText({{"id", "1"}, {"event", "Secret"}, {"header", {{"DravoPlayerId", "ann"}}}}) + "\n";
    Engine::ReplaceFile(stranger, notes);
    std::filesystem::create_symlink(stranger, world.Options().data / "analytics_events.txt");
    Start();
    poster->LogEvent("First", {}, false);
    Support::RunUntil(world, [&] {
        world.RunFor(1);
        return !taken.empty();
    });
    EXPECT_THAT(taken, ElementsAre("ann First"));
    EXPECT_EQ(Engine::ReadFile(stranger), notes);
}

TEST_F(EventPosterTest, DeletesEventsOfAPlayerWhoDoesNotConsent) {
    // While consent is Unknown the event must wait unsent. Once it is Denied, both the waiting
    // event and the new one must go, from the file too; a missing file counts as empty.
    consent = DataCollectionConsentStatus::Unknown;
    Start();
    poster->LogEvent("Early", {}, false);
    world.RunFor(40);
    consent = DataCollectionConsentStatus::Denied;
    poster->LogEvent("Late", {}, false);
    world.RunFor(40);
    Start();
    EXPECT_THAT(taken, IsEmpty());
    EXPECT_EQ(Engine::ReadFile(world.Options().data / "analytics_events.txt").value_or(""), "");
}
