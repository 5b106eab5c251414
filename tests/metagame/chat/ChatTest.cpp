/*
 * Lets two players chat through a local server, each with a world, a game and a chat client of
 * their own. The fixture's Until() advances both worlds in turn until a condition holds, so that a
 * message can travel from one client over the server to the other. Do() makes a player's world the
 * current one while an action runs. Other tests connect with a certificate, interrupt the login at
 * many moments, and check single messages and sorted lists without any server.
 */
#include "engine/base/Files.h"
#include "engine/net/Listen.h"
#include "metagame/PlayedGame.h"
#include "metagame/chat/ChatClient.h"
#include "metagame/party/MetagamePartyCache.h"
#include "metagame/party/MetagamePartyRequestor.h"
#include "protocol/social/create_party.pb.h"
#include "support/Await.h"
#include "support/TemporaryFolder.h"

using namespace Stratolance;
using testing::Contains;
using testing::Each;
using testing::IsEmpty;
using testing::Not;

namespace {

/// A player who chats, in a world of their own.
struct Talker {
    /// The certificate belongs to a server on another machine.
    explicit Talker(const LocalServer& server, const std::filesystem::path& certificate = {})
        : game(world, server.Port(), {.certificate = Install(certificate)}) {
        chat.Connect();
    }

    /// Installs the certificate in the data folder, as friends do by hand.
    std::filesystem::path Install(const std::filesystem::path& certificate) const {
        // Without a certificate nothing is written, and the game gets an empty path. This method
        // runs while game is being initialised, so it may use world, but neither game nor chat.
        if (certificate.empty()) return {};
        const std::filesystem::path data = world.Options().data;
        // Creates the data folder as well, which both the settings file and the copied certificate
        // need.
        std::filesystem::create_directories(data / "settings");
        Engine::ReplaceFile(data / "settings" / "MetagameServers.json", R"({"production": "127.0.0.1"})");
        std::filesystem::copy_file(certificate, data / "zorv-cert.crt");
        return data / "zorv-cert.crt";
    }

    std::vector<std::string> Texts(ChatTopic topic) {
        const Engine::World::Use use(world);  // The list of muted players belongs to this world.
        std::vector<std::string> texts;
        // A message without a text still adds an empty string, so an empty result means that no
        // message is visible in the topic.
        for (const ChatMessage& message : chat.GetMessages(topic)) texts.push_back(message.message.value_or(""));
        return texts;
    }
    bool Has(ChatTopic topic, const std::string& text) { return testing::Matches(Contains(text))(Texts(topic)); }
    void Do(const std::function<void()>& action) {
        Engine::World::Use use(world);
        action();
    }
    void Frame() {
        Do([this] { world.RunFrame(0.01); });
    }

    // The world has to stay the first member: game is built with it, and Install() reads its
    // options even before that.
    struct RealTime : Engine::World {
        RealTime() : World({.content = "content"}) {
            Time().SetWallClock([] { return Engine::DateTime::SystemNow(); });
        }
    } world;
    PlayedGame game;
    ChatClient chat{game.caches, game.configs};
};

class ChatTest : public testing::Test {
protected:
    template <class Condition>
    bool Until(Condition condition) {
        // Both worlds advance in each step, even if only one player is waiting, because the other
        // one's requests and answers need frames too.
        const auto step = [this] {
            for (Talker* one : {&anna, &ben}) one->Frame();
        };
        return Support::StepUntil(step, condition);
    }

    // The server stands before the players because they connect to its port while they are
    // constructed. Members are destroyed in reverse order, so it also outlives them.
    LocalServer server{{.content = "content"}};
    Talker anna{server}, ben{server};
};

TEST_F(ChatTest, PlayersMeetInTheRooms) {
    ASSERT_TRUE(Until([&] { return anna.chat.IsConnected() && ben.chat.IsConnected(); }));
    EXPECT_THAT(anna.Texts(ChatTopic::Clan), IsEmpty());

    int sent = 0, refused = 0;
    anna.Do([&] {
        anna.chat.SendMessage(" <b>hello</b> ", ChatTopic::Global, ChatMessageType::User, [&] { ++sent; });
        anna.chat.SendMessage("nobody", ChatTopic::Party, ChatMessageType::User, {}, [&] { ++refused; });
    });
    // No frame has run since the two calls, so both callbacks were called inside SendMessage().
    // The first one therefore doesn't wait for the message to come back from the server. The
    // second message is refused because Anna has no party yet.
    EXPECT_EQ(sent, 1);
    EXPECT_EQ(refused, 1);
    ASSERT_TRUE(Until([&] { return ben.Has(ChatTopic::Global, " <b>hello</b> "); }));
    EXPECT_GT(ben.chat.GetUnreadMessagesCountByTopic(ChatTopic::Global), 0);
    EXPECT_GE(ben.chat.GetUnreadMessagesCount(), ben.chat.GetUnreadMessagesCountByTopic(ChatTopic::Global));

    const std::string annasId = anna.game.caches.player->PlayerId();
    ben.Do([&] { ben.chat.MutePlayer(annasId, "Anna"); });
    // Muting takes effect without another frame, as Has() asks the client for its visible messages
    // anew each time.
    EXPECT_FALSE(ben.Has(ChatTopic::Global, " <b>hello</b> "));
    // Removing an id that isn't on the list must leave the others muted.
    ben.Do([] { ChatUtils::UnmutePlayer("somebody else"); });
    ben.Do([&] { EXPECT_TRUE(ChatUtils::IsMuted(annasId)); });
    ben.Do([] { ChatUtils::UnmuteAll(); });
    ben.Do([&] { EXPECT_FALSE(ChatUtils::IsMuted(annasId)); });
    EXPECT_TRUE(ben.Has(ChatTopic::Global, " <b>hello</b> "))
        << "after unmuting, her earlier messages are visible again";
}

TEST_F(ChatTest, ThePartysRoomExistsAsLongAsTheParty) {
    ASSERT_TRUE(Until([&] { return anna.chat.IsConnected() && ben.chat.IsConnected(); }));
    anna.Do([&] { anna.game.requestors.party->CreateParty("payload", "eu"); });
    ASSERT_TRUE(Until([&] { return anna.game.caches.party->HasParty(); }));
    const std::string code = anna.game.caches.party->PartyId();
    anna.Do([&] { anna.chat.SendMessage("", ChatTopic::Global, ChatMessageType::PartyInvite); });
    const auto invited = [&] {
        // The invitation was sent without a text. What Ben needs is the party's id, which arrives
        // with the sender's data and has to equal the code he joins with below.
        const auto& messages = ben.chat.GetMessages(ChatTopic::Global);
        return !messages.empty() && messages.back().type == ChatMessageType::PartyInvite &&
               messages.back().player->partyID == code;
    };
    ASSERT_TRUE(Until(invited));

    // Messages of players who aren't in the room yet reach nobody, and nobody is told who joins. So the test repeats
    // its message until it arrives.
    const auto isInTheRoom = [&](Talker& one, const char* text) {
        one.Do([&] { one.chat.SendMessage(text, ChatTopic::Party); });
        return anna.Has(ChatTopic::Party, text);
    };
    ASSERT_TRUE(Until([&] { return isInTheRoom(anna, "anybody here?"); }));
    ben.Do([&] { ben.game.requestors.party->JoinParty(code); });
    ASSERT_TRUE(Until([&] {
        const auto news = anna.chat.GetMessages(ChatTopic::Party);
        // Anna's own entry and repeated messages have other types or come earlier, so exactly one
        // notice is expected, the one about Ben.
        return std::ranges::count(news, ChatMessageType::PartyMemberJoined, &ChatMessage::type) == 1;
    }));
    ASSERT_TRUE(Until([&] { return isInTheRoom(ben, "here I am"); }));
    // Anna wrote this before Ben asked to join, so newcomers have to see what was said before
    // their time.
    ASSERT_TRUE(Until([&] { return ben.Has(ChatTopic::Party, "anybody here?"); }));
    // Sets the number of unread messages back, so that the last check of this test can tell
    // whether reloaded messages are wrongly counted as new.
    ben.Do([&] { ben.chat.MarkMessagesAsRead(ChatTopic::Party); });
    anna.Do([&] { anna.game.requestors.party->LeaveParty(); });
    EXPECT_TRUE(Until([&] { return anna.Texts(ChatTopic::Party).empty(); }));
    // The room has another name now, and its messages are loaded anew.
    const std::string bensId = ben.game.caches.party->Party()->members.back().playerId;
    ASSERT_TRUE(Until([&] {
        return ben.game.caches.party->Party()->leaderId == bensId && ben.Has(ChatTopic::Party, "anybody here?");
    }));
    EXPECT_LE(ben.chat.GetUnreadMessagesCountByTopic(ChatTopic::Party), 1) << "only Anna's departure is new";
}

TEST(FriendsTest, ChatWithTheServersCertificate) {
    const Support::TemporaryFolder folder;
    Engine::MakeServerCertificate({"127.0.0.1"}, folder / "server.crt", folder / "server.key");
    const LocalServer server(
        {.content = "content",
         .identity = std::make_shared<Engine::ServerIdentity>(folder / "server.crt", folder / "server.key")});
    Talker anna(server, folder / "server.crt");
    const auto frame = [&] { anna.Frame(); };
    ASSERT_TRUE(Support::StepUntil(frame, [&] { return anna.chat.IsConnected(); }));
    anna.Do([&] { anna.chat.SendMessage("hello", ChatTopic::Global); });
    ASSERT_TRUE(Support::StepUntil(frame, [&] { return anna.Has(ChatTopic::Global, "hello"); }));
    // The history of the rooms is loaded over HTTPS.
    anna.Do([&] {
        anna.chat.Disconnect();
        anna.chat.Connect();
    });
    EXPECT_TRUE(Support::StepUntil(frame, [&] { return anna.Has(ChatTopic::Global, "hello"); }));
}

TEST_F(ChatTest, PlayersMayMinimiseTheGameAtAnyMoment) {
    // Each round minimises the game one frame later, with one more answer still unread. The last one is the history of
    // the rooms.
    const auto frames = [&](int count) {
        for (int i = 0; i < count; ++i) {
            anna.Frame();
            // Gives the server's threads real time to answer between two frames; a frame of the
            // world alone takes hardly any.
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
    };
    int news = 0;
    auto subscription = anna.chat.UpdatedChatMessageList.Subscribe([&](ChatTopic) { ++news; });
    // Round 0 pauses the game again without a single frame after resuming, round 3 after three
    // frames, and so on. The loop ends when a round is long enough for a list of messages to be
    // reported. The limit of 200 keeps a login that never succeeds from looping forever.
    for (int moment = 0; news == 0; ++moment) {
        ASSERT_LT(moment, 200);
        anna.Do([&] { anna.chat.OnPause(true); });
        frames(2);
        // The loop's condition has just found news to be 0, so a change could only come from the
        // frames in which the game was paused.
        ASSERT_EQ(news, 0) << "a cancelled task must not continue";
        anna.Do([&] { anna.chat.OnPause(false); });
        frames(moment);
    }
}

TEST(ChatMessageTest, ValidatesItsFields) {
    Engine::World world;
    using enum ChatMessageType;
    const ChatMessage::UserInfo somebody{.publicID = "1"};
    // Most rejected rows lack or change one field of an accepted one. A user's message needs a
    // player and mustn't be blocked, and a removal from the clan needs both the actor and the
    // target. Fields that aren't named keep their defaults.
    const struct {
        ChatMessage message;
        bool valid;
    } cases[] = {
        {{.type = User, .player = somebody}, true},
        {{.type = User}, false},
        {{.blocked = true, .type = User, .player = somebody}, false},
        {{.type = ClanMemberKicked, .actor = somebody}, false},
        {{.type = ClanMemberKicked, .actor = somebody, .target = somebody}, true},
        {{.type = ClanPromoted, .message = ""}, false},
        {{.type = System, .player = somebody}, false},
        {{.type = ChatMessageType(99), .player = somebody}, false},
    };
    for (auto& [message, valid] : cases) EXPECT_EQ(message.IsValid(), valid) << int(message.type);

    // Only the author, whose public id is "1", is told that the message was blocked.
    const ChatMessage own{.blocked = true, .player = somebody, .blockedReason = "hate"};
    EXPECT_TRUE(own.IsAuthorAndIsBlocked("1"));
    EXPECT_FALSE(own.IsAuthorAndIsBlocked("2"));
    EXPECT_THAT(own.GetRedactedMessageWithSuffix(), testing::HasSubstr("moderator"));
}

TEST(ChatMessageTest, ListsAreSortedAndHaveNoDuplicates) {
    ChatMessageList list;
    // Add() returns whether the message was new to the list.
    const auto add = [&](const char* id, int64_t time) { return list.Add({.id = id, .timestamp = time}); };
    EXPECT_TRUE(add("b", 2));
    EXPECT_TRUE(add("z", 1));
    EXPECT_TRUE(add("a", 2));
    EXPECT_FALSE(add("b", 3));  // The history contains the same message with a new date.
    std::string order;
    for (auto& message : list.Messages()) order += message.id;
    // The time decides first and the id second: z has time 1, while a and b share time 2, although
    // b was added before a.
    EXPECT_EQ(order, "zab");
    // Trimming drops the oldest messages: of z, a and b, the last two remain.
    list.Trim(2);
    EXPECT_EQ(list.Messages().front().id, "a");
}

}  // namespace
