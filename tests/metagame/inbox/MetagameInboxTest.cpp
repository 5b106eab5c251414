/*
 * Fetches an inbox and claims gifts from it, checking the order of the messages, the handling of
 * repeated claims and the payment.
 */
#include "metagame/Support.h"
#include "metagame/inbox/MetagameInboxCache.h"
#include "metagame/inbox/MetagameInboxRequestor.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "protocol/economy/inbox.pb.h"
#include "protocol/economy/rewards.pb.h"

using namespace Stratolance;
using testing::ElementsAre;

using MetagameInboxTest = MetagameTest;

TEST_F(MetagameInboxTest, ClaimsEachGiftOnce) {
    protos::GetPlayerInboxResponse reply;
    // The newer message comes second here but must be listed first. Its claim time is the first
    // day of year 1 in Unix seconds, which counts as not claimed.
    ASSERT_TRUE(Protocol::FromJson(R"({"inboxes": [
        {"inboxId": "old", "createdAt": "100", "claimedAt": "0", "rewards": {"soft": "7"}},
        {"inboxId": "new", "createdAt": "200", "claimedAt": "-62135596800", "rewards": {"soft": "5"}, "messageType": "mass",
         "metadata": {"linkUrl1": "https://example.org"}}]})",
                                   reply));
    requestors.inbox->GetAll(success, failure);
    Answer(reply);
    EXPECT_FALSE(caches.inbox->Dirty());
    EXPECT_EQ(caches.inbox->InboxMessages()[0].inboxId, "new");
    EXPECT_TRUE(caches.inbox->InboxMessages()[0].HasLink());

    // Only the two claims of the new gift get through, and they share one request. The others fail
    // without asking the server.
    for (const char* id : {"old", "new", "new", "none"}) requestors.inbox->Claim(id, success, failure);
    EXPECT_EQ(failures.size(), 2u);
    EXPECT_THAT(client.Routes(), ElementsAre("metagame.inboxHandler.claimMass"));
    // The answer is empty, so the 5 soft currency comes from the stored message.
    Answer(protos::Rewards());
    EXPECT_EQ(successes, 3) << "both callers that claimed the new gift receive the answer";
    EXPECT_EQ(caches.player->SoftCurrency(), 5);
    EXPECT_TRUE(caches.inbox->GetById("new")->IsClaimed());
}
