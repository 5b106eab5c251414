/*
 * Runs the platform's social services from end to end: each player has an Engine world of their
 * own, and the services run in another world. Play starts a player's platform with the social
 * hosts pointed at one local server, then waits until clans are ready. Calls made through a player
 * return tasks, and RunUntil steps all worlds until a condition holds, which is how Await, Get,
 * Works and ErrorOf obtain results. SocialGameTest adds a chat broker and starts both players in
 * its constructor, while tests on the plain fixture must call Play before they use a player.
 */
#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "platform/HarrowenPlatformBuilder.h"
#include "platform/core/Support.h"
#include "platform/more/MoreServices.h"
#include "platform/more/chat/ChatClient.h"
#include "platform/more/chat/ChatManagementClient.h"
#include "platform/more/clans/ClanBuilder.h"
#include "platform/more/clans/ClanError.h"
#include "platform/more/clans/ClansCenter.h"
#include "platform/more/friends/FriendsService.h"
#include "platform/more/leaderboards/LeaderboardsService.h"
#include "platform/more/mailbox/MailboxService.h"
#include "platform/services/deeplink/DeepLinkService.h"
#include "standins/platform/more/LocalServices.h"
#include "support/Await.h"
#include "support/Mosquitto.h"

using namespace Harrowen::Platform;
using testing::ElementsAre;

namespace {

// Keeps one list in order of arrival: message texts, plus "left " and the room id when a room is
// left. Joins and blocked messages leave no entry.
struct Listener : IChatRoomObserver {
    std::vector<std::string> heard;
    void OnMessageReceived(const ChatMessage& message) override { heard.push_back(message.Message); }
    void OnRoomJoined(const std::string&) override {}
    void OnRoomLeft(const std::string& roomId) override { heard.push_back("left " + roomId); }
    void OnMessageBlocked(const ChatMessage&, BlockReason) override {}
};

/// A player on a machine of their own. "anna->Friends" is her friends service; everything that follows in the same
/// expression runs on her machine.
struct Player {
    Engine::World world;
    std::shared_ptr<Support::RememberedAnalytics> analytics = std::make_shared<Support::RememberedAnalytics>();
    // One entry per claimed invite link. False covers both a failed claim and a repeated one; the
    // analytics events tell them apart.
    std::vector<bool> claims;
    // Counts successful starts of clans over all runs of the player's game; it is not reset by
    // End.
    int clansReady = 0;
    std::shared_ptr<Listener> listener = std::make_shared<Listener>();
    std::unique_ptr<HarrowenPlatform> platform;

    ~Player() { End(); }
    // The platform is destroyed while the player's own world is current. Without a running
    // platform this does nothing, so Play can call it before the first start.
    void End() {
        const Engine::World::Use here(world);
        platform.reset();
    }
    const std::string& Id() const { return platform->Identification().Player().AccountId(); }

    // Returned by value from Player's operator->, so it lives until the end of the full
    // expression. In Get(anna->Friends->...), her world therefore stays current during the call
    // and also while Get waits.
    struct Turn {
        Engine::World::Use here;
        const OptionalServices& services;
        const OptionalServices* operator->() const { return &services; }
    };
    // Braces evaluate from left to right, so the world is current before Services() is called. The
    // player must have been started with Play, as platform is null until then.
    Turn operator->() { return {Engine::World::Use(world), platform->Services()}; }
};

/// Two players of a game that uses all social services.
struct SocialServicesTest : testing::Test {
    Engine::World world;
    std::unique_ptr<Stratolance::LocalServices> services;
    Player anna, ben;

    // Call StopServing before serving again: the new services are built before the assignment
    // would destroy the old ones. Every start names the same accounts.json, and the recovery test
    // expects friends, clans and scores to be there after a restart.
    void Serve(uint16_t port = 0) {
        const Engine::World::Use here(world);
        services = std::make_unique<Stratolance::LocalServices>(world.Options().data / "accounts.json", port);
    }
    void StopServing() {
        const Engine::World::Use here(world);
        services.reset();
    }
    // Stops the services while their world is current, which plain member destruction would not
    // do. The players are members, so they end after this, with no server left to answer them.
    ~SocialServicesTest() override { StopServing(); }

    /// Starts or restarts the player's game.
    void Play(Player& player, const ChatOptions& chat = {}) {
        // Only the first player starts the server. Later ones join it, which is how Anna and Ben
        // meet.
        if (!services) Serve();
        // The old run must end first; otherwise the new platform would be built while the old one
        // is still alive.
        player.End();
        const Engine::World::Use here(player.world);
        const auto settings = player.world.Options().data / "settings";
        std::filesystem::create_directories(settings);
        Engine::ReplaceFile(settings / "DeepLinkConfig.json", R"({"domains": ["go.example.com"]})");
        PlatformServiceHosts hosts;
        // A host missing from this list keeps its default and would not reach the local server.
        for (std::string* host : {&hosts.AuthenticationHost, &hosts.DeepLinkHost, &hosts.LeaderboardsHost,
                                  &hosts.FriendsHost, &hosts.ClansHost, &hosts.ClanRecommendationHost,
                                  &hosts.MailboxHost, &hosts.ChatAuthHost, &hosts.ChatHistoryHost}) {
            *host = services->Url();
        }
        ChatManagementOptions management;
        management.ServiceUsername = "admin";
        management.ServicePassword = "secret";
        // The counter survives restarts, so the wait below compares it with this value. On a
        // player's second start it is already 1, and waiting for a count above 0 would end at
        // once.
        const int readyBefore = player.clansReady;
        player.platform = HarrowenPlatformBuilder({})
                              .WithServices(MoreServices())
                              .WithServiceHosts(hosts)
                              .WithNetworkingOptions({.ExponentialBackoffMaxAttempts = 1})
                              .WithAnalytics(player.analytics)
                              .WithDeepLink()
                              .WithLeaderboards()
                              .WithMailbox()
                              .WithChat(chat)
                              .WithChatManagement(management)
                              .WithFriends({[&player](const Result<FriendshipStarted>& claimed) {
                                  // Value() is read only after a success. The reference to the
                                  // player stays valid because Player's destructor ends the
                                  // platform before the fields go.
                                  player.claims.push_back(claimed.IsSuccessful() && claimed.Value().IsFirstTime);
                              }})
                              .WithClans({[&player](ClansCenter* clans, const std::exception_ptr&) {
                                  // Adds 1 only if clans started. After a failed start the count
                                  // stays put, and Play waits until RunUntil gives up.
                                  player.clansReady += clans != nullptr;
                              }})
                              .Build();
        RunUntil([&] { return player.clansReady > readyBefore; });
    }

    template <class Condition>
    void RunUntil(Condition condition, Support::Place place = Support::Place::current()) {
        // A request travels from a player's world to the services' world and back, so all three
        // must advance even when only one player waits.
        const auto step = [this] {
            for (Engine::World* one : {&world, &anna.world, &ben.world}) one->RunFrame(0.001);
        };
        if (!Support::StepUntil(step, condition)) Support::GiveUp(place);
    }
    // Judges nothing: a failed Result is returned as it is, and an exception from the task reaches
    // the caller. The return type is exactly that of Result(), so copy the value if it must
    // outlast a temporary task.
    template <class T>
    decltype(auto) Await(const Engine::Task<T>& task, Support::Place place = Support::Place::current()) {
        RunUntil([&] { return task.Done(); }, place);
        return task.Result();
    }
    // For calls that must succeed. A failure is recorded at the expectation but doesn't end the
    // function, so use Works or ErrorOf where a failure is expected.
    template <class T>
    T Get(const Engine::Task<Result<T>>& task, Support::Place place = Support::Place::current()) {
        const Result<T> result = Await(task, place);
        EXPECT_TRUE(result.IsSuccessful()) << Result<>::Error(result.Exception()).ToString();
        return result.Value();
    }
    template <class T>
    bool Works(const Engine::Task<Result<T>>& task, Support::Place place = Support::Place::current()) {
        return Await(task, place).IsSuccessful();
    }
    // A success is returned as NotInitialized, so a test that expects Forbidden, for example,
    // fails if the call goes through. It can't be used to expect NotInitialized itself.
    Clans::ClanErrorType ErrorOf(const Engine::Task<Result<>>& task, Support::Place place = Support::Place::current()) {
        const Result<> result = Await(task, place);
        return result.IsSuccessful() ? Clans::ClanErrorType::NotInitialized : Clans::ErrorOf(result.Exception()).Error;
    }
};

}  // namespace

TEST_F(SocialServicesTest, RanksPlayersByTheirOwnScores) {
    Play(anna);
    Play(ben);
    EXPECT_EQ(Get(anna->Leaderboards->Fetch("league").UpsertScore(anna.Id(), 10)).rank, 1);
    // Ben's 20 beats Anna's 10, so he takes rank 1 and she drops to 2, as checked below.
    EXPECT_EQ(Get(ben->Leaderboards->Fetch("league").UpsertScore(ben.Id(), 20)).rank, 1);
    EXPECT_FALSE(Works(ben->Leaderboards->Fetch("league").UpsertScore(anna.Id(), 1)));
    EXPECT_EQ(Get(ben->Leaderboards->Fetch("league").FetchEntity(anna.Id())).rank, 2);
    EXPECT_EQ(Get(anna->Leaderboards->Fetch("league").FetchTopEntities(1)).at(0).id, ben.Id());
    EXPECT_EQ(Get(anna->Leaderboards->Fetch("league").FetchEntitiesAroundEntity(anna.Id())).size(), 2u);
}

TEST_F(SocialServicesTest, PlayersBecomeFriendsByALink) {
    Play(anna);
    Play(ben);
    const std::string link = Get(anna->Friends->GenerateInviteLink(false));
    // Opens the same link on Ben's machine and returns the outcome of that claim. The size is
    // taken before the event is raised, so an earlier claim can't be mistaken for the new one.
    const auto open = [&] {
        const size_t before = ben.claims.size();
        const Engine::World::Use here(ben.world);
        ben.world.OnOpenedByLink.Raise(link);
        RunUntil([&] { return ben.claims.size() > before; });
        return ben.claims.back();
    };
    EXPECT_TRUE(open());
    // This false is a failed claim, not a repeated success: the events below show one LinkClaimed
    // and one LinkClaimFailed.
    EXPECT_FALSE(open());
    EXPECT_EQ(ben.analytics->events["friends:LinkClaimed"].size(), 1u);
    EXPECT_EQ(ben.analytics->events["friends:LinkClaimFailed"].size(), 1u);

    EXPECT_EQ(Get(anna->Friends->ListAllRelationships()).Items.Friends.at(0).AccountId, ben.Id());
    // A block ends the friendship for both sides. Ben can neither invite Anna nor lift the block,
    // because it is hers.
    EXPECT_TRUE(Works(anna->Friends->CreateBlockRelationship(ben.Id())));
    EXPECT_FALSE(Works(ben->Friends->CreateRelationshipInvite(anna.Id())));
    EXPECT_TRUE(Get(ben->Friends->ListAllRelationships()).Items.Friends.empty());
    EXPECT_FALSE(Works(ben->Friends->DestroyBlockRelationship(anna.Id())));

    EXPECT_TRUE(Works(anna->Friends->DestroyBlockRelationship(ben.Id())));
    EXPECT_TRUE(Works(anna->Friends->CreateRelationshipInvite(ben.Id())));
    EXPECT_EQ(Get(ben->Friends->ListAllRelationships()).Items.Incoming.at(0).AccountId, anna.Id());
    // They were friends before the block, so this acceptance is no longer the first.
    EXPECT_FALSE(Get(ben->Friends->AcceptRelationshipInvite(anna.Id())).IsFirstTime);
}

TEST_F(SocialServicesTest, RanksDecideWhatClanMembersMayDo) {
    using namespace Clans;
    Play(anna);
    Play(ben);
    // Private makes JoinClan below end in PendingApproval. The clan built without this setting in
    // the recovery test approves at once.
    const Clan clan =
        Get(anna->Clans->CreateClan(ClanBuilder("Wolves").WithPrivacySettings(PrivacySettings::Private).Build()));
    EXPECT_EQ(anna.analytics->events["Clans:ClanCreatedSucceeded"].at(0)["clanId"], clan.Id);
    EXPECT_FALSE(Works(ben->Leaderboards->Fetch("clans").UpsertScore(clan.Id, 9)));
    EXPECT_EQ(Get(anna->Leaderboards->Fetch("clans").UpsertScore(clan.Id, 7)).rank, 1);

    EXPECT_EQ(Get(ben->Clans->SearchClans({"wolv"})).at(0).ClanID, clan.Id);
    EXPECT_EQ(Get(ben->Clans->GetClanRecommendation({})).at(0).ClanName, "Wolves");
    EXPECT_EQ(Get(ben->Clans->JoinClan(clan.Id, "Member", "hi")), JoinClanResult::PendingApproval);
    EXPECT_EQ(ErrorOf(ben->Clans->UpdateClan(clan)), ClanErrorType::Forbidden);
    EXPECT_EQ(ErrorOf(ben->Clans->ApproveMembership(clan.Id, ben.Id())), ClanErrorType::Forbidden);
    // Anna does have a membership; the missing one is Ben's, who has only applied.
    EXPECT_EQ(ErrorOf(ben->Clans->RemoveMember(clan.Id, anna.Id())), ClanErrorType::MembershipNotFound);
    EXPECT_TRUE(Get(ben->Clans->GetPlayerMemberships(ben.Id())).empty());
    EXPECT_EQ(Get(ben->Clans->GetPlayerMembershipRequests(ben.Id())).at(0).Message, "hi");

    // Clans->Player() is checked after a restart, so the checks cover what a login loads and not
    // what earlier calls left in memory.
    Play(ben);
    EXPECT_FALSE(ben->Clans->Player().IsMember(clan.Id)) << "they have only applied";
    Play(anna);
    EXPECT_TRUE(anna->Clans->Player().IsOwner(clan.Id));
    EXPECT_TRUE(anna->Clans->Player().IsMember(clan.Id));
    EXPECT_EQ(anna->Clans->Player().GetOwnedClans().at(0).ClanName, "Wolves");
    EXPECT_EQ(Get(anna->Clans->GetPlayerMemberships(anna.Id())).at(0).MembershipLevel, "Owner");
    EXPECT_EQ(Get(anna->Clans->GetClanMembershipRequests(clan.Id)).at(0).MemberID, ben.Id());
    EXPECT_TRUE(Works(anna->Clans->ApproveMembership(clan.Id, ben.Id())));
    EXPECT_EQ(ErrorOf(anna->Clans->DenyMembership(clan.Id, ben.Id())), ClanErrorType::AlreadyProcessed);
    // One promotion takes Ben from Member to level 2, the highest he can be given, so the next one
    // fails. Ownership passes to him only when Anna leaves.
    EXPECT_TRUE(Works(anna->Clans->PromoteMember(clan.Id, ben.Id())));
    EXPECT_EQ(ErrorOf(anna->Clans->PromoteMember(clan.Id, ben.Id())), ClanErrorType::MaxLevelReached);
    EXPECT_EQ(Get(anna->Clans->GetClanById(clan.Id)).Roster.at(1).MembershipLevel, 2);
    EXPECT_TRUE(Works(anna->Clans->LeaveClan(clan.Id)));
    EXPECT_EQ(anna.analytics->events["Clans:ClanOwnershipTransferredSucceeded"].at(0)["previousOwnerId"], anna.Id());

    Play(ben);
    EXPECT_TRUE(ben->Clans->Player().IsOwner(clan.Id));
    EXPECT_EQ(Get(ben->Clans->GetPlayerMemberships(ben.Id())).at(0).ClanID, clan.Id);
    // The analytics outlive restarts and hold a sync from each of Ben's three starts. Only the
    // last one came after he joined the clan.
    EXPECT_EQ(ben.analytics->events["Clans:PlayerSyncSucceeded"].back()["clanNames"], "Wolves");
}

TEST_F(SocialServicesTest, ReturnsTheClansOfAPlayerWhoLoggedInLater) {
    Play(anna);
    EXPECT_EQ(anna->Clans->Player().PublicID, anna.Id());
    EXPECT_FALSE(anna->Clans->Initialize().IsSuccessful());
    const std::string other = "4f0bd9f2-3c1e-4f6c-9d2e-0a6c1f1f2a11";
    // Needed because the platform is used directly here, without the operator-> that makes Anna's
    // world current.
    const Engine::World::Use here(anna.world);
    anna.platform->Account().SwitchAccount(other);
    // Play brought the count to 1; the change of account must start clans a second time.
    RunUntil([&] { return anna.clansReady == 2; });
    EXPECT_EQ(anna->Clans->Player().PublicID, other);
}

namespace {

/// Adds chat to the social services.
struct SocialGameTest : SocialServicesTest {
    Support::Mosquitto broker{Support::Mosquitto::KnownClients};

    // The broker's file has to be written before the first Play, which starts the services on the
    // same data folder.
    SocialGameTest() {
        Engine::ReplaceFile(world.Options().data / "chat-broker.json",
                            Engine::JsonText({{"port", broker.server.Port()},
                                              {"caFile", broker.certificate.CaFile().string()},
                                              {"userName", "admin"},
                                              {"password", "secret"}}));
        ChatOptions chat;
        chat.CustomServer.emplace();
        chat.CustomServer->Host = "localhost";
        chat.CustomServer->Port = broker.server.Port();
        chat.CustomServer->CaFile = broker.certificate.CaFile();
        // With retries off, sending fails while the broker is down, and the tests decide
        // themselves when to connect again.
        chat.Retry.Connection.Enabled = chat.Retry.Message.Enabled = false;
        Play(anna, chat);
        Play(ben, chat);
    }
    bool Connects(Player& player) { return Works(player->Chat->Connect(player.Id(), "password of " + player.Id())); }
    bool Says(Player& player, const std::string& room, const std::string& text) {
        return Works(player->Chat->SendMessage({.RoomId = room, .Message = text, .Metadata = {}}));
    }
    // Looks at the last entry only: after "hello" and "again", "hello" no longer counts. A text
    // that is already last counts at once.
    static bool Hears(const Player& player, const std::string& text) {
        return !player.listener->heard.empty() && player.listener->heard.back() == text;
    }
    void Hear(const std::string& text, Support::Place place = Support::Place::current()) {
        RunUntil([&] { return Hears(anna, text) && Hears(ben, text); }, place);
    }
    std::vector<std::string> History(Player& player, const std::string& room) {
        std::vector<std::string> texts;
        for (const ChatMessage& message : Get(player->Chat->GetMessageHistory(room, player.Id()))) {
            texts.push_back(message.Message);
        }
        return texts;
    }
};

}  // namespace

TEST_F(SocialGameTest, RecoversEverythingAfterAllServersWereDown) {
    EXPECT_TRUE(Works(anna->Friends->CreateRelationshipInvite(ben.Id())));
    EXPECT_TRUE(Get(ben->Friends->AcceptRelationshipInvite(anna.Id())).IsFirstTime);
    const std::string clan = Get(anna->Clans->CreateClan(Clans::ClanBuilder("Wolves").Build())).Id;
    EXPECT_EQ(Get(ben->Clans->JoinClan(clan, "Member", "")), Clans::JoinClanResult::Approved);
    EXPECT_TRUE(Works(anna->Leaderboards->Fetch("league").UpsertScore(anna.Id(), 20)));
    EXPECT_TRUE(Works(ben->Leaderboards->Fetch("league").UpsertScore(ben.Id(), 10)));

    // The game's server admits both players to the clan's room, but only Anna to the council's.
    const int later = int(Engine::DateTime::SystemNow().ToUnixSeconds()) + 3600;
    EXPECT_TRUE(Works(anna->ChatManagement->Authorize(anna.Id(), {clan, "council"}, later)));
    EXPECT_TRUE(Works(anna->ChatManagement->Authorize(ben.Id(), {clan}, later)));
    ASSERT_TRUE(Connects(anna));
    ASSERT_TRUE(Connects(ben));
    // Subscribe reports a refusal by an exception from Await and not by a failed Result, hence the
    // EXPECT_THROW for the council's room.
    const auto hers = Await(anna->Chat->Subscribe(clan, anna.listener));
    const auto his = Await(ben->Chat->Subscribe(clan, ben.listener));
    EXPECT_TRUE(Says(anna, clan, "hello"));
    Hear("hello");
    EXPECT_THROW(Await(ben->Chat->Subscribe("council", ben.listener)), ChatException);
    EXPECT_FALSE(Works(ben->Chat->GetMessageHistory("council", ben.Id())));

    broker.server.Stop();
    // Must be read before StopServing, which leaves services null.
    const std::string url = services->Url();
    StopServing();
    EXPECT_FALSE(Works(ben->Friends->ListAllRelationships()));
    // A client may need some frames to notice the lost connection, so both keep sending until both
    // fail in the same round. Ben tries only once Anna has failed.
    RunUntil([&] { return !Says(anna, clan, "lost") && !Says(ben, clan, "lost"); });
    EXPECT_FALSE(Connects(ben));
    broker.server.Start();
    Serve(uint16_t(std::stoi(url.substr(url.rfind(':') + 1))));

    // The players connect again but don't subscribe again. Hearing "again" below shows that their
    // subscriptions came back with the connection.
    ASSERT_TRUE(Connects(anna));
    ASSERT_TRUE(Connects(ben));
    EXPECT_TRUE(Says(ben, clan, "again"));
    Hear("again");
    // The history is polled, as it may lag behind delivery. Each check runs frames of its own
    // through Get.
    RunUntil([&] { return History(ben, clan).size() == 2; });
    EXPECT_THAT(History(anna, clan), ElementsAre("hello", "again"));
    EXPECT_EQ(Get(ben->Friends->ListAllRelationships()).Items.Friends.at(0).AccountId, anna.Id());
    EXPECT_EQ(Get(ben->Clans->GetClanById(clan)).Roster.size(), 2u);
    EXPECT_EQ(Get(ben->Leaderboards->Fetch("league").FetchTopEntities()).at(1).id, ben.Id());

    EXPECT_TRUE(Works(anna->Friends->CreateBlockRelationship(ben.Id())));
    EXPECT_TRUE(Works(ben->Friends->CreateBlockRelationship(anna.Id())));
    EXPECT_TRUE(Get(ben->Friends->ListAllRelationships()).Items.Friends.empty());
    anna->Chat->MutePlayer(ben.Id());
    EXPECT_TRUE(Says(ben, clan, "pst"));
    // Only Ben is awaited, since Anna has muted him. Once he has heard "pst", the later "silence"
    // reaching Anna shows that "pst" was dropped and isn't merely late.
    RunUntil([&] { return Hears(ben, "pst"); });
    EXPECT_TRUE(Says(anna, clan, "silence"));
    Hear("silence");
    EXPECT_THAT(anna.listener->heard, ElementsAre("hello", "again", "silence"));
    EXPECT_THAT(ben.listener->heard, ElementsAre("hello", "again", "pst", "silence"));
}

TEST_F(SocialGameTest, PlayersRemovedFromARoomReceiveNoMoreMessages) {
    const int later = int(Engine::DateTime::SystemNow().ToUnixSeconds()) + 3600;
    EXPECT_TRUE(Works(anna->ChatManagement->Authorize(anna.Id(), {"bar"}, later)));
    const auto letIn = [&] {
        EXPECT_TRUE(Works(anna->ChatManagement->Authorize(ben.Id(), {"bar"}, later)));
        // A failed ASSERT leaves only this lambda; the test itself continues.
        ASSERT_TRUE(Connects(anna));
        ASSERT_TRUE(Connects(ben));
        // The loop variable is a pointer: (*player)-> goes through the player's world, while
        // player->listener is plain field access.
        for (const auto& player : {&anna, &ben}) Await((*player)->Chat->Subscribe("bar", player->listener));
        EXPECT_TRUE(Says(anna, "bar", "hello"));
        Hear("hello");
    };
    const auto putOut = [&] {
        EXPECT_TRUE(Works(anna->ChatManagement->Unauthorize(ben.Id(), {"bar"})));
        EXPECT_TRUE(Says(anna, "bar", "a secret"));
        // Once Anna has her own message, the broker has handed it out. Ben's sends are then
        // repeated until one is refused.
        RunUntil([&] { return Hears(anna, "a secret"); });
        RunUntil([&] { return !Says(ben, "bar", "still here"); });
        // Searches the whole list, because other entries may follow and the listener is kept for
        // both rounds.
        EXPECT_THAT(ben.listener->heard, testing::Not(testing::Contains("a secret")));
    };
    letIn();
    putOut();
    // The restart cuts all connections. The second round shows that Ben can be admitted again and
    // that removing him still works afterwards.
    broker.server.Stop();
    broker.server.Start();
    letIn();
    putOut();
}
