/*
 * Loads the news from a local HTTP server into a mailbox and follows its unread counts and update
 * notifications from the first download until everything is read.
 */
#include <gtest/gtest.h>

#include "engine/base/Files.h"
#include "metagame/news/MailboxWrapper.h"
#include "support/Await.h"
#include "support/HttpServer.h"

using namespace Stratolance;

TEST(MailboxWrapperTest, CountsUnreadMails) {
    Engine::World world;
    Support::HttpServer server;
    std::filesystem::create_directories(world.Options().data / "settings");
    // The mailbox takes the address of its server from this file, so it must be written before
    // Initialize.
    Engine::ReplaceFile(world.Options().data / "settings/MailboxData.json",
                        Engine::JsonText({{"productionUrl", server.Url("/api/")}}));
    // The part of the type before the colon sorts a mail into the personal, community or news
    // count.
    server.Answer("/api/public/stratolance/news", {.body = R"([
        {"id": "a", "type": "claim:message", "releaseEpoch": 100},
        {"id": "b", "type": "community:message", "releaseEpoch": 100},
        {"id": "c", "type": "news:resource", "releaseEpoch": 100}])"});
    MailboxWrapper mailbox;
    int updates = 0;
    const auto counting = mailbox.OnMailboxUpdated.Subscribe([&] { ++updates; });
    EXPECT_EQ(mailbox.UnreadCount(), 0);

    mailbox.Initialize();
    // A second call starts no second download: a single update is counted below.
    mailbox.Initialize();
    Support::RunUntil(world, [&] { return updates > 0; });
    EXPECT_EQ(updates, 1);
    EXPECT_EQ(mailbox.UnreadPersonalCount(), 1);
    EXPECT_EQ(mailbox.UnreadCommunityCount(), 1);
    EXPECT_EQ(mailbox.UnreadNewsCount(), 2);
    // The total is the sum of the three counts, 1 + 1 + 2 = 4, and not the number of mails in the
    // list.
    EXPECT_EQ(mailbox.UnreadCount(), 4);

    // Reading everything clears the counts in one go and notifies once, not once per mail.
    mailbox.ReadAll();
    EXPECT_EQ(mailbox.UnreadCount(), 0);
    EXPECT_EQ(updates, 2);
}
