/*
 * Runs a Mailbox against a local HTTP server and checks its list, its stored read marks and its
 * reaction to failures. The fixture writes the service address into the settings, and LoadMails()
 * then fetches the news while the world runs. OnMailUpdate increases a counter, which the tests
 * wait for before they look at the list.
 */
#include "libs/mailbox/Mailbox.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/Files.h"
#include "libs/installation/PlayerProfile.h"
#include "support/Await.h"
#include "support/HttpServer.h"
#include "support/LogLines.h"

using namespace Dravo;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class MailboxTest : public testing::Test {
protected:
    // The members exist before this body runs, so the mailbox is constructed before its settings
    // file is written and the file has to be in place before LoadMails().
    MailboxTest() {
        std::filesystem::create_directories(world.Options().data / "settings");
        Engine::ReplaceFile(world.Options().data / "settings/MailboxData.json",
                            Engine::JsonText({{"productionUrl", server.Url("/api/")}}));
        subscription = mailbox.OnMailUpdate.Subscribe([this](auto&) { ++updates; });
        PlayerProfile::SetPlayerId("me & you");
    }
    // Writes the list compactly: "a! b " means that a is new and b has been read.
    std::string News() const {
        std::string text;
        for (auto& mail : mailbox.GetMails()) text += mail.id + (mail.isNew ? "! " : " ");
        return text;
    }

    Engine::World world;
    Support::HttpServer server;
    Mailbox mailbox{"game", {{"platform", "linux"}}};
    int updates = 0;
    // Declared last and therefore destroyed first, while the mailbox and the counter used by its
    // callback still exist.
    Engine::Subscription subscription;
};

constexpr const char* Path = "/api/public/game/news";
// Only a and b are usable. The null, the entry without an id and the one without a releaseEpoch
// are left out, without spoiling the rest.
constexpr const char* SomeNews = R"([{"id": "a", "type": "x", "releaseEpoch": 100}, null,
    {"id": "b", "type": "y", "releaseEpoch": 50}, {"type": "y", "releaseEpoch": 9}, {"id": "c", "type": "y"}])";

}  // namespace

TEST_F(MailboxTest, RemembersWhichMailsWereRead) {
    server.Answer(Path, {.body = SomeNews});
    // Read marks are kept per type. Mail a is new because 100 is above the 80 stored for x, and b
    // because nothing is stored for y.
    world.GetPreferences().SetString("Dravo.Mailbox.lastSeen.x", "80");
    mailbox.LoadMails();
    Support::RunUntil(world, [&] { return updates == 1; });
    EXPECT_EQ(News(), "a! b! ");
    EXPECT_THAT(server.Requests()[0].target, HasSubstr("?player=me%20%26%20you&platform=linux&region="));
    // Reading a raises the mark of x to its epoch, 100, and leaves b of type y new.
    mailbox.ReadMails({mailbox.GetMails()[0]});
    EXPECT_EQ(News(), "a b! ");
    EXPECT_EQ(world.GetPreferences().GetString("Dravo.Mailbox.lastSeen.x"), "100");
    // Unlike the news, this page doesn't lie below the "/api/" of the configured address.
    EXPECT_EQ(mailbox.GetMainHtmlUri(), server.Url("/public/game/html"));
}

TEST_F(MailboxTest, RetriesWhileTheServiceIsDown) {
    server.Answers(Path, {{.status = 503}, {.status = 503}, {.status = 503}, {.body = SomeNews}, {.status = 404}});
    auto requests = [&] { return server.Requests().size(); };
    mailbox.LoadMails();
    mailbox.LoadMails();  // Does nothing, because a request is already running.
    for (size_t failures = 1; failures <= 3; ++failures) {
        Support::RunUntil(world, [&] { return requests() == failures; });
        // The answer travels in real time, so these frames really sleep. They add 0.05 seconds to
        // the world's clock.
        for (int i = 0; i < 50; ++i) world.RunFrame(0.001), std::this_thread::sleep_for(std::chrono::milliseconds(1));
        // The pause doubles after each failure: 1, 2 and 4 seconds. For the first one, the clock
        // stands at 0.85 seconds when no new request may exist yet, and at 1.15 when the next one
        // is due.
        double wait = double(1 << (failures - 1));
        world.RunFor(wait - 0.2);
        EXPECT_EQ(requests(), failures);
        world.RunFor(0.3);
    }
    Support::RunUntil(world, [&] { return updates == 1; });
    mailbox.LoadMails();
    Support::RunUntil(world, [&] { return requests() == 5; });
    // A 404 isn't retried, unlike a 503: five seconds bring no sixth request.
    world.RunFor(5);
    EXPECT_EQ(requests(), 5u);
}

TEST_F(MailboxTest, KeepsTheListIfTheAnswerIsDamaged) {
    server.Answers(Path, {{.body = SomeNews}, {.body = "<html>"}});
    mailbox.LoadMails();
    Support::RunUntil(world, [&] { return updates == 1; });
    auto& log = Support::LogLines::Of(world);
    mailbox.LoadMails();
    std::vector<std::string> lines;
    // The error line is the signal to wait for here. The assignment keeps the lines for the check
    // below.
    Support::RunUntil(world, [&] { return !(lines = log.Take()).empty(); });
    EXPECT_THAT(lines, ElementsAre("error: [DravoMailbox] Failed to deserialize mail JSON: <html>"));
    EXPECT_EQ(News(), "a! b! ");
}
