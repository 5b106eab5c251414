/*
 * Runs a LocalChat with real connections on the loopback interface and checks who may log in,
 * listen and read the history, what becomes of the messages, and how much a single address may
 * take up. Guests answers the chat's questions about players, keeps its messages and holds the
 * clock, so a test moves time by changing a number. The chat shares the thread with the tests:
 * their waits call its Update before each check, and a wait without it would leave the chat idle.
 * What clients receive is collected in Client, where the tests look it up.
 */
#include "standins/chat/LocalChat.h"

#include <set>

#include <gmock/gmock.h>

#include "engine/base/Crypto.h"
#include "engine/base/Uuid.h"
#include "engine/net/TcpConnection.h"
#include "engine/net/WebRequest.h"
#include "engine/world/World.h"
#include "libs/mqtt/Mqtt.h"
#include "support/Await.h"
#include "support/LogLines.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

using namespace Stratolance;
using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

// Knows any player whose password is "secret of " and the id. Just "host" is in a party, and
// players may enter the general room and the clan room with their own id. Keep, Forget and Recall
// ignore the room, so the messages of all rooms share one list.
struct Guests final : IChatGuests {
    Engine::Json Describe(const std::string& id) override {
        return {{"publicID", id}, {"name", "Real " + id}, {"partyID", id == "host" ? "CODE" : ""}};
    }
    bool LetsIn(const std::string& id, const std::string& password) override { return password == "secret of " + id; }
    bool MayEnter(const std::string& id, const std::string& room) override {
        return room == "general" || room == "clan/" + id;
    }
    int64_t UnixNow() override { return now; }
    // Compares strictly: a message of eve sent in the very second of hiddenUntil stays visible.
    bool Hides(const std::string& id, int64_t time) override { return id == "eve" && time < hiddenUntil; }
    void Keep(const std::string&, const ChatEntry& entry) override { kept.push_back(entry); }
    void Forget(const std::string&, const ChatEntry& entry) override {
        std::erase_if(kept, [&](auto& one) { return one.payload == entry.payload; });
    }
    std::vector<ChatEntry> Recall(const std::string&) override { return kept; }

    std::vector<ChatEntry> kept;

    int64_t now = 1'700'000'000, hiddenUntil = 0;
};

class LocalChatTest : public testing::Test {
protected:
    static constexpr const char* General = "chat/stratolance/room/general";

    // The callbacks capture this, so a Client must stay where it was created. That is why the
    // crowd below holds pointers.
    struct Client {
        explicit Client(MqttLib::MqttLogin login) : mqtt(std::move(login)) {}
        explicit Client(const std::string& id)
            : Client({.clientId = id, .username = "stratolance:" + id, .password = "secret of " + id}) {}

        // The subscriptions come after the fields that their callbacks write to, so they end first
        // when the client is destroyed.
        MqttLib::Mqtt mqtt;
        std::vector<Engine::Json> heard;
        bool in = false, out = false;
        int confirmed = 0;
        Engine::Subscription one = mqtt.Connected.Subscribe([this] { in = true; });
        Engine::Subscription two = mqtt.ConnectionLost.Subscribe([this](auto*) { out = true; });
        Engine::Subscription three = mqtt.Subscribed.Subscribe([this](int) { ++confirmed; });
        Engine::Subscription four = mqtt.PublishArrived.Subscribe(
            [this](MqttLib::PublishArrivedArgs& args) { heard.push_back(Engine::ParseJson(args.payload)); });
    };

    // Use this instead of Support::RunUntil in the fixture's tests, as it updates the chat too.
    // The default argument is evaluated at the call, so place is that of the caller.
    template <class Condition>
    void RunUntil(Condition condition, Support::Place place = Support::Place::current()) {
        const auto holds = [&] {
            chat.Update();
            return condition();
        };
        Support::RunUntil(world, holds, place);
    }
    // Works once for each client, because it waits for exactly one confirmation. The chat confirms
    // a room that the player may not enter as well, so returning from here doesn't mean that the
    // client will hear anything.
    void Enter(Client& client, const std::string& topic) {
        client.mqtt.InitClient("127.0.0.1", chat.Port(), false);
        RunUntil([&] { return client.in; });
        client.mqtt.Subscribe(topic, MqttLib::QoS::BestEfforts);
        RunUntil([&] { return client.confirmed == 1; });
    }
    // Returns without waiting for the chat, so the caller has to wait for an effect of the
    // message.
    static void Say(Client& client, const std::string& topic, const Engine::Json& message) {
        client.mqtt.Publish(topic, Engine::JsonText(message), MqttLib::QoS::BestEfforts, false);
    }
    // The login is the user name, a colon and the password, as in "stratolance:ann:secret of ann".
    // The limit of 2 matters to the test of hidden messages.
    Engine::WebResponse History(const std::string& room, const std::string& login) {
        const Engine::WebRequest request{
            .url = "http://127.0.0.1:" + std::to_string(chat.HistoryPort()) + "/history/" + room + "?limit=2",
            .headers = {{"Authorization", "Basic " + Engine::Base64(login)}}};
        const auto task = request.Send();
        RunUntil([&] { return task.Done(); });
        return task.Result();
    }

    // Each of these uses the ones above it: the budget reads the clock of the guests, and the chat
    // works with both. The chat is therefore created last and destroyed first.
    Engine::World world;
    Guests guests;
    Budget budget{{}, [this] { return guests.now; }};
    LocalChat chat{{.longestText = 20}, guests, budget};
};

TEST_F(LocalChatTest, TakesTheSendersProfileFromTheServer) {
    Client talker("talker"), listener("listener");
    Enter(talker, General);
    Enter(listener, General);
    // The talker claims to be the listener and to write in the far future. The chat replaces both
    // with what Guests says.
    Say(talker, General, {{"type", 1}, {"message", "hi"}, {"timestamp", 9e15}, {"player", {{"publicID", "listener"}}}});
    RunUntil([&] { return !listener.heard.empty(); });
    EXPECT_EQ(listener.heard[0]["player"]["name"], "Real talker");
    EXPECT_EQ(listener.heard[0]["timestamp"], guests.UnixNow());

    // The chat drops all of these: empty and long texts, invitations without a party, malformed messages, messages to
    // private rooms, and news that only servers may send.
    Say(talker, General, {{"type", 1}, {"message", "  "}});
    Say(talker, General, {{"type", 200}, {"message", ""}});
    Say(talker, General, {{"type", 1}, {"message", std::string(21, 'x')}});
    Say(talker, General, 5);
    Say(talker, "chat/stratolance/room/clan/listener", {{"type", 1}, {"message", "let me in"}});
    Say(talker, General, {{"type", 102}, {"message", "ok"}});
    // Messages of one connection arrive in order. Once "ok" is heard the chat has dealt with those
    // before it, and a count of 2 shows that it dropped them.
    RunUntil([&] { return listener.heard.size() == 2; });
    // It was sent with type 102 and comes out as an ordinary message.
    EXPECT_EQ(listener.heard[1]["type"], 1);
    EXPECT_EQ(listener.heard[1]["message"], "ok");

    EXPECT_EQ(History(General, "stratolance:talker:secret of talker").status, 200);
    // A wrong password and a room that the player may not enter give the same status.
    EXPECT_EQ(History(General, "stratolance:talker:talker").status, 403);
    EXPECT_EQ(History("chat/stratolance/room/clan/listener", "stratolance:talker:secret of talker").status, 403);
}

TEST_F(LocalChatTest, HiddenMessagesTakeNoPlaceInTheHistory) {
    Client ann("ann"), eve("eve");
    Enter(ann, General);
    Enter(eve, General);
    const auto say = [&](Client& client, const char* text) {
        const size_t heard = ann.heard.size();
        Say(client, General, {{"type", 1}, {"message", text}});
        RunUntil([&] { return ann.heard.size() > heard; });
    };
    say(ann, "hello");
    say(eve, "you fools");
    chat.Announce("general", {{"type", 100}, {"actor", {{"publicID", "eve"}}}});
    const auto history = [&] { return History(General, "stratolance:ann:secret of ann").body; };
    // Of the three entries the history returns the latest two, which are eve's message and the
    // news about her.
    EXPECT_THAT(history(), HasSubstr("you fools"));
    // Moves the clock on by a second and hides what eve wrote before it. Her first message is from
    // 1,700,000,000 and the limit is 1,700,000,001, so it disappears and "hello" takes its place
    // among the two. Her next message has the time of the limit itself and is shown.
    guests.hiddenUntil = ++guests.now;
    EXPECT_THAT(history(), AllOf(HasSubstr("hello"), HasSubstr("actor"), Not(HasSubstr("you fools"))));
    say(eve, "I'm sorry");
    EXPECT_THAT(history(), HasSubstr("I'm sorry"));
}

TEST_F(LocalChatTest, DisconnectsUnwantedPlayersAtOnce) {
    Client ann("ann"), eve("eve");
    Enter(ann, General);
    Enter(eve, General);
    // The function gets the id and the address of a player and returns true for those who have to
    // go.
    chat.SendAway([](const std::string& playerId, const std::string& address) {
        EXPECT_EQ(address, "127.0.0.1");
        return playerId == "eve";
    });
    RunUntil([&] { return eve.out; });
    EXPECT_FALSE(ann.out);
}

TEST_F(LocalChatTest, LimitsMessagesPerAddress) {
    std::vector<std::unique_ptr<Client>> crowd;
    for (int i = 0; i < 10; ++i) {
        crowd.push_back(std::make_unique<Client>("eve " + std::to_string(i)));
        Enter(*crowd.back(), General);
    }
    for (auto& one : crowd) {
        for (int i = 0; i < 6; ++i) Say(*one, General, {{"type", 1}, {"message", "spam"}});
        // This request follows the six messages on the same connection, so its confirmation shows
        // that the chat has got to them.
        one->mqtt.Subscribe(General, MqttLib::QoS::BestEfforts);
        RunUntil([&] { return one->confirmed == 2; });
    }
    // Ten players send 6 messages each, 60 in all, but they share an address and 30 get through.
    // The last player entered before the first message was sent and so hears them all.
    EXPECT_EQ(crowd.back()->heard.size(), 30u);
    guests.now += 8;
    // Nobody has written anything since, so these two are from the 30 that were held back.
    // Messages over the limit wait for their turn.
    RunUntil([&] { return crowd.back()->heard.size() == 32; });
}

TEST(ChatPlacesTest, AnAddressWithManyConnectionsGivesWay) {
    Engine::World world;
    Support::LogLines& log = Support::LogLines::Of(world);
    Guests guests;
    Budget budget({.chatters = 3}, [&] { return guests.now; });
    LocalChat chat({}, guests, budget);
    // The sockets stay open until the end, as a closed one would give its place back to the chat.
    std::vector<int> open;
    /// Returns false if the chat refuses the connection.
    const auto enter = [&](const char* from, const std::string& id) {
        sockaddr_in own{.sin_family = AF_INET}, to{.sin_family = AF_INET, .sin_port = htons(chat.Port())};
        ::inet_pton(AF_INET, from, &own.sin_addr);
        ::inet_pton(AF_INET, "127.0.0.1", &to.sin_addr);
        const int file = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
        ::bind(file, reinterpret_cast<sockaddr*>(&own), sizeof own);
        EXPECT_EQ(::connect(file, reinterpret_cast<sockaddr*>(&to), sizeof to), 0);
        MqttLib::MqttMessage login{.msgType = MqttLib::MessageType::CONNECT};
        login.login = {.clientId = id, .username = "stratolance:" + id, .password = "secret of " + id};
        const std::string bytes = Serialise(login);
        ::send(file, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        char answer[16];
        ssize_t count = -1;
        // The receiving must not block, since the chat is updated on this same thread. Data means
        // that the chat has answered, while 0 or an error other than EAGAIN means that it closed
        // the connection.
        Support::RunUntil(world, [&] {
            chat.Update();
            return (count = ::recv(file, answer, sizeof answer, MSG_DONTWAIT)) >= 0 || errno != EAGAIN;
        });
        open.push_back(file);
        return count > 0;
    };
    EXPECT_TRUE(enter("127.0.0.9", "a") && enter("127.0.0.9", "b") && enter("127.0.0.9", "c"));
    EXPECT_FALSE(enter("127.0.0.9", "d"));
    EXPECT_TRUE(enter("127.0.0.2", "ann"));
    EXPECT_FALSE(enter("127.0.0.3", "ben") && enter("127.0.0.4", "cem")) << "each address has one connection by then";
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("--chatters"))) << "although several were refused";
    // An hour later a refusal is logged again.
    guests.now += 3600;
    EXPECT_FALSE(enter("127.0.0.5", "dan"));
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("--chatters")));
    for (const int file : open) ::close(file);
}

TEST_F(LocalChatTest, GivesMessagesAscendingIds) {
    Client ann("ann"), eve("eve");
    Enter(ann, General);
    Enter(eve, General);
    const std::string id = Engine::NewUuid();  // games show only one of two messages with the same id
    for (Client* client : {&ann, &eve, &ann, &eve}) {
        const size_t heard = ann.heard.size();
        Say(*client, General, {{"type", 1}, {"message", "hi"}, {"id", id}});
        RunUntil([&] { return ann.heard.size() > heard; });
    }
    for (size_t i = 1; i < ann.heard.size(); ++i) {
        // The clock stands still, so the four messages have the same time and their order shows in
        // the ids alone. The clients sent one and the same id, which the chat must have replaced.
        EXPECT_EQ(ann.heard[i]["timestamp"], ann.heard[0]["timestamp"]);
        EXPECT_LT(ann.heard[i - 1]["id"], ann.heard[i]["id"]);
    }
}

TEST_F(LocalChatTest, NewsDontDisplacePlayersMessages) {
    Client ann("ann");
    Enter(ann, General);
    Say(ann, General, {{"type", 1}, {"message", "we meet at eight"}});
    RunUntil([&] { return !ann.heard.empty(); });
    for (int i = 0; i < 300; ++i) chat.Announce("general", {{"type", 100}, {"actor", {{"publicID", "eve"}}}});
    // The 300 news push out each other but not the older message of the player, which is still the
    // first entry.
    ASSERT_EQ(guests.kept.size(), 1 + budget.Limits().keptNews);
    EXPECT_THAT(guests.kept[0].payload, HasSubstr("we meet at eight"));
    // If the renamed room began to count anew, the next news would be kept in addition and the
    // list would grow by one.
    chat.Rename("general", "moved");
    chat.Announce("moved", {{"type", 100}, {"actor", {{"publicID", "ben"}}}});
    EXPECT_EQ(guests.kept.size(), 1 + budget.Limits().keptNews) << "the renamed room keeps its messages";
}

TEST_F(LocalChatTest, RefusesWrongLoginsAndPrivateRooms) {
    // The first login has the right password for b but the client id of a. In the second the
    // password is wrong.
    for (const MqttLib::MqttLogin& login : {
             MqttLib::MqttLogin{.clientId = "a", .username = "stratolance:b", .password = "secret of b"},
             MqttLib::MqttLogin{.clientId = "a", .username = "stratolance:a", .password = "a"},
         }) {
        Client stranger(login);
        stranger.mqtt.InitClient("127.0.0.1", chat.Port(), false);
        RunUntil([&] { return stranger.out; });
        EXPECT_FALSE(stranger.in);
    }
    Client spy("spy"), member("member");
    Enter(spy, "chat/stratolance/room/clan/member");
    Enter(member, "chat/stratolance/room/clan/member");
    Say(member, "chat/stratolance/room/clan/member", {{"type", 1}, {"message", "secret"}});
    RunUntil([&] { return !member.heard.empty(); });
    EXPECT_THAT(spy.heard, IsEmpty());

    // The number of messages is limited, so that nobody can fill a room.
    for (int i = 0; i < 50; ++i) Say(member, "chat/stratolance/room/clan/member", {{"type", 1}, {"message", "spam"}});
    // The confirmation comes after the 50 messages were sent on the same connection, so the chat
    // has had them by then. Fewer than 10 of the 51 messages in the room have been passed on.
    member.mqtt.Subscribe(General, MqttLib::QoS::BestEfforts);
    RunUntil([&] { return member.confirmed == 2; });
    EXPECT_LT(member.heard.size(), 10u);
}

TEST_F(LocalChatTest, CleansTextsAndHidesPartyCodes) {
    Client host("host"), listener("listener");
    Enter(host, General);
    Enter(listener, General);
    // The three line breaks and the invisible U+202E, which reverses the direction of text, shrink
    // to a single space, while "<3" is kept. The literal is split because the b is a hexadecimal
    // digit and would otherwise be read as part of the escape before it.
    Say(host, General,
        {{"type", 1},
         {"message",
          "a\n\n\n\xE2\x80\xAE"
          "b <3"}});
    // An invitation may have no text. The talker's was dropped in the first test, whereas the host
    // has a party and gets through.
    Say(host, General, {{"type", 200}, {"message", ""}});
    RunUntil([&] { return listener.heard.size() == 2; });
    EXPECT_EQ(listener.heard[0]["message"], "a b <3");
    EXPECT_EQ(listener.heard[0]["player"]["partyID"], "") << "only invited players may know the code";
    EXPECT_EQ(listener.heard[1]["player"]["partyID"], "CODE");
}

TEST_F(LocalChatTest, DisconnectsVisitorsWhoDontLogIn) {
    // Declared before the connections, so it still exists when they are destroyed along with their
    // handlers.
    std::atomic<int> ended = 0;
    // A deque leaves its elements in place as it grows, so open connections aren't moved.
    std::deque<Engine::TcpConnection> silent;
    for (int i = 0; i < 250; ++i) {
        silent.emplace_back(Engine::TcpOptions{.host = "127.0.0.1", .port = chat.Port()},
                            Engine::TcpHandlers{.closed = [&](auto&) { ++ended; }});
    }
    Client talker("talker");
    Enter(talker, General);
    // At least 50 of the 250 have to go while the clock still stands, so silent visitors are
    // limited in number and not just in time. The others are gone 11 seconds later, while the
    // talker, who has logged in, stays.
    RunUntil([&] { return ended >= 50; });
    guests.now += 11;
    RunUntil([&] { return ended == 250; });
    EXPECT_FALSE(talker.out);
}

}  // namespace
