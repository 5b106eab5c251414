/*
 * Follows a clan of two players on a local server from its foundation through applications,
 * approval and chat to a war and its rewards. Each player has a world of their own, and Until()
 * advances both until a condition holds. The server and both worlds read the same movable clock,
 * so a test can jump to the start or the end of a war instead of waiting. The tests begin with
 * FoundAndApply(), which leaves Anna with a clan and Ben with an open application.
 */
#include "core/utilities/ClanUtils.h"
#include "metagame/PlayedGame.h"
#include "metagame/chat/ChatClient.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/clans/MetagameClanRequestor.h"
#include "metagame/clanwars/MetagameClanWarsCache.h"
#include "metagame/clanwars/MetagameClanWarsRequestor.h"
#include "metagame/player/MetagamePlayerRequestor.h"
#include "protocol/social/join_clan.pb.h"
#include "support/MovedClock.h"

using namespace Stratolance;

namespace {

/// A player in a world of their own.
struct Pilot {
    explicit Pilot(const LocalServer& server) : game(world, server) {
        chat.Connect();
        // Gives the player enough experience and money to found a clan.
        game.requestors.player->ChangeXP(1'000'000);
        game.requestors.player->ChangeSoftCurrency(1'000'000);
    }
    void Do(const std::function<void()>& action) {
        Engine::World::Use use(world);
        action();
    }
    bool Hears(const std::string& text) {
        const Engine::World::Use use(world);  // The list of muted players belongs to this world.
        // Messages without a text never match, and those of muted players are left out by
        // GetMessages().
        return std::ranges::any_of(chat.GetMessages(ChatTopic::Clan),
                                   [&](const ChatMessage& message) { return message.message == text; });
    }
    const MetagameClanCache& Clan() const { return *game.caches.clan; }

    struct RealTime : Engine::World {
        // The server gets the same function as its clock. If the two sides disagreed about the
        // time, a client would expect wars to begin or end at another moment than the server.
        RealTime() : World({.content = "content"}) { Time().SetWallClock(&Support::MovedClock::Now); }
    } world;
    PlayedGame game;
    ChatClient chat{game.caches, game.configs};
};

class ClanLifeTest : public testing::Test {
protected:
    template <class Condition>
    bool Until(Condition condition) {
        const auto step = [this] {
            // The frame runs inside Do(), so that callbacks called during it find the player's own
            // world as the current one.
            for (Pilot* one : {&anna, &ben}) one->Do([one] { one->world.RunFrame(0.01); });
        };
        return Support::StepUntil(step, condition);
    }
    /// Anna founds a clan, and Ben applies to join it.
    void FoundAndApply() {
        anna.Do([&] {
            anna.game.requestors.clan->CreateClan(
                {.name = "Night Watch",
                 .description = "Two friends",
                 .language = "en",
                 .allowApplication = true,
                 .badge = ClanUtils::RandomizeBadge(anna.game.collections.clanBadges)},
                "NWT", [] {}, anna.game.failure);
        });
        // Waiting for a failure too ends the wait as soon as the server refuses the clan, and the
        // next line then shows the error.
        ASSERT_TRUE(Until([&] { return anna.Clan().HasClan() || !anna.game.failures.empty(); }));
        ASSERT_THAT(anna.game.failures, testing::IsEmpty());
        ben.Do([&] {
            ben.game.requestors.clan->JoinClan(
                anna.Clan().ClanId(), "", [&](const protos::JoinClanResponse& reply) { applied = reply.success(); });
        });
        const std::string benId = ben.game.caches.player->PlayerId();
        // Ben's answer and Anna's news of the application arrive on different connections, in
        // either order. Approving him makes sense only when Anna's clan lists the application.
        ASSERT_TRUE(
            Until([&] { return applied && anna.Clan().PlayerClan().GetApplicationByPlayerId(benId) != nullptr; }));
    }

    /// Moves the clock to a time between two wars of the calendar.
    struct MondayNoon {
        // Days count from Sunday as 0, so Wednesday (3) adds 8 - 3 = 5 days, Sunday adds 1 and
        // Monday none. On a Monday afternoon the offset is negative and the clock moves back, for
        // example by 10800 seconds at 15:00.
        MondayNoon() {
            const auto now = Engine::DateTime::SystemNow();
            const auto monday = now.Date().AddDays(double((8 - now.DayOfWeek()) % 7));
            Support::MovedClock::seconds = int64_t((monday.AddHours(12) - now).TotalSeconds());
        }
        // The offset is shared by the whole process, so it would otherwise leak into later tests.
        ~MondayNoon() { Support::MovedClock::seconds = 0; }
    } begin;
    // The member begin stands before these, so the clock is already moved when the server and the
    // players start, and it is put back only after they are gone.
    LocalServer server{{.content = "content", .forTesters = true, .clock = &Support::MovedClock::Now}};
    Pilot anna{server}, ben{server};
    bool applied = false;
};

TEST_F(ClanLifeTest, ApplicantsBecomeMembersOnceApproved) {
    FoundAndApply();
    EXPECT_FALSE(ben.Clan().HasClan());
    EXPECT_EQ(ben.game.caches.player->ClanId(), "");

    anna.Do([&] { anna.game.requestors.clan->ApproveClanMemberApplication(ben.game.caches.player->PlayerId()); });
    // Ben sends no request here; the server has to tell him of the approval by itself.
    ASSERT_TRUE(Until([&] { return ben.Clan().HasClan(); }));
    // Ben can use the clan's chat room without another login.
    ASSERT_TRUE(Until([&] {
        // Sent again in each step, because a message that leaves before Ben has entered the room
        // may be lost.
        ben.Do([&] { ben.chat.SendMessage("here I am", ChatTopic::Clan); });
        return anna.Hears("here I am");
    }));
}

TEST_F(ClanLifeTest, AWarBringsBoxesAndHonor) {
    FoundAndApply();
    anna.Do([&] { anna.game.requestors.clan->ApproveClanMemberApplication(ben.game.caches.player->PlayerId()); });
    ASSERT_TRUE(Until([&] { return ben.Clan().HasClan(); }));
    auto& wars = *ben.game.requestors.clanWars;
    const MetagameClanWarsCache& known = *ben.game.caches.clanWars;
    bool finished = false;
    // The three requests leave together and build on each other, so their order matters. Only the
    // last one reports back, which is enough to know that the war is over.
    ben.Do([&] {
        wars.CreateClanWar(0, 0, 60);
        wars.AddWarPoints(1'000'000);
        wars.FinishClanWar([&] { finished = true; });
    });
    ASSERT_TRUE(Until([&] { return finished; }));
    ben.Do([&] { wars.GetHistory(); });
    ASSERT_TRUE(Until([&] { return known.HistoryEntries() && !known.HistoryEntries()->empty(); }));
    const std::string war = known.HistoryEntries()->front().warId;
    // The entry in the history isn't enough for GetWar(), which returns null until the war itself
    // has been fetched by its id.
    ben.Do([&] { wars.UpdateInfoById(war); });
    ASSERT_TRUE(Until([&] { return known.GetWar(war) != nullptr; }));
    EXPECT_EQ(known.GetWar(war)->status, ClanWarStatus::Victory);
    EXPECT_GT(known.NextEventTimeLeft()->TotalSeconds(), 0) << "the next event is in the future";
    // Players who didn't request it also receive the clan's new score.
    ASSERT_TRUE(Until([&] { return anna.Clan().PlayerClan().warRetrospective.ends_with('w'); }));
    EXPECT_GT(anna.Clan().PlayerClan().score, 0);

    // -1 means that no answer has come yet, since 0 boxes is a valid answer. The second claim
    // starts in the callback of the first one, so the server has surely paid out by then and must
    // give nothing more.
    int boxes = -1, again = -1;
    ben.Do([&] {
        wars.ClaimRewards(war, [&](const protos::ClanWarRewards& rewards) {
            boxes = rewards.lootboxes_size();
            wars.ClaimRewards(war, [&](const protos::ClanWarRewards& more) { again = more.lootboxes_size(); });
        });
    });
    ASSERT_TRUE(Until([&] { return again >= 0; }));
    EXPECT_EQ(boxes, 3);
    EXPECT_EQ(again, 0);

    // Ben sends his request before he learns that he was removed from the clan.
    again = -1;
    bool isSentAway = false;
    anna.Do([&] {
        anna.game.requestors.clan->KickMember(ben.game.caches.player->PlayerId(), [&] { isSentAway = true; });
        // Advances Anna's world alone. Ben's world stands still, so his cache still says that he
        // is a member when he claims the rewards.
        Support::RunUntil(anna.world, [&] { return isSentAway; });
    });
    ben.Do([&] { wars.ClaimRewards(war, [&](const protos::ClanWarRewards& none) { again = none.lootboxes_size(); }); });
    ASSERT_TRUE(Until([&] { return again == 0; }));
    // By the time his claim is answered, the news of his removal must have reached him as well.
    EXPECT_FALSE(ben.Clan().HasClan());
}

TEST_F(ClanLifeTest, AClanGrowsAndWinsBoxesInAWar) {
    FoundAndApply();
    // Together with a bot, they have enough members for a war.
    const std::string benId = ben.game.caches.player->PlayerId(), annaId = anna.game.caches.player->PlayerId();
    // The bot's application is expected at the front of the list. If it were Ben's, the loop below
    // would approve him twice and the clan would stay too small.
    const std::string neighbour = anna.Clan().PlayerClan().membersApplications.front().playerId;
    ASSERT_NE(neighbour, benId);
    for (const std::string& id : {benId, neighbour}) {
        anna.Do([&] { anna.game.requestors.clan->ApproveClanMemberApplication(id); });
    }
    ASSERT_TRUE(Until([&] { return ben.Clan().HasClan() && ben.Clan().PlayerClan().members.size() == 3; }));

    const auto say = [](Pilot& one, const char* text) { one.Do([&] { one.chat.SendMessage(text, ChatTopic::Clan); }); };
    ASSERT_TRUE(Until([&] { return anna.chat.IsConnected(); }));
    say(anna, "Welcome");
    ASSERT_TRUE(Until([&] { return ben.Hears("Welcome"); }));
    ben.Do([&] { ben.chat.MutePlayer(annaId, "Anna"); });
    say(anna, "Can you hear me?");
    // Anna sees her own message only after it was handled, so Ben's next message is certain to
    // come later.
    ASSERT_TRUE(Until([&] { return anna.Hears("Can you hear me?"); }));
    // That a message is missing can't be waited for. Once Ben hears his own later message, Anna's
    // earlier one has had its chance to appear, and only the muting can hide it.
    say(ben, "How quiet it is");
    ASSERT_TRUE(Until([&] { return ben.Hears("How quiet it is"); }));
    EXPECT_FALSE(ben.Hears("Can you hear me?"));
    ben.Do([&] { ChatUtils::UnmutePlayer(annaId); });
    say(anna, "And now?");
    ASSERT_TRUE(Until([&] { return ben.Hears("And now?"); }));

    // Their games fetch the war by themselves.
    for (Pilot* one : {&anna, &ben}) one->game.ticks.Initialize();
    // Moves the clock just past the date. The cast cuts off fractions, so with 90.6 seconds left
    // the clock moves by 90 + 1 = 91 seconds; without the additional second it would stop short of
    // the date.
    const auto waitFor = [](Engine::DateTime date) {
        Support::MovedClock::seconds += int64_t((date - Support::MovedClock::Now()).TotalSeconds()) + 1;
    };
    const MetagameClanWarsCache& known = *ben.game.caches.clanWars;
    ben.Do([&] { waitFor(*known.NextEventDate()); });
    ASSERT_TRUE(Until([&] { return known.IsClanWarOngoing() && anna.game.caches.clanWars->IsClanWarOngoing(); }));
    ben.Do([&] {
        ben.game.requestors.clanWars->AddWarPoints(1'000'000, ben.game.Success(), ben.game.failure);
        ben.game.Finish();
    });
    // The points have to be added before this, while the war is still running. Its result is found
    // by the games themselves, as nobody requests it here.
    waitFor(known.CurrentWar()->endDate);
    const auto isWon = [](const Pilot& one) {
        return one.game.caches.clanWars->CurrentWar()->status == ClanWarStatus::Victory;
    };
    ASSERT_TRUE(Until([&] { return isWon(anna) && isWon(ben); }));

    const std::string before = ben.game.Balance();
    int boxes = -1;
    ben.Do([&] {
        ben.game.requestors.clanWars->ClaimRewards(
            known.CurrentWar()->warId,
            [&](const protos::ClanWarRewards& rewards) { boxes = rewards.lootboxes_size(); });
    });
    ASSERT_TRUE(Until([&] { return boxes >= 0; }));
    EXPECT_GT(boxes, 0);
    EXPECT_EQ(boxes, known.CurrentWar()->rewardCount);
    // The claim also has to change the balance in Ben's own game, without another login.
    EXPECT_NE(ben.game.Balance(), before);
}

}  // namespace
