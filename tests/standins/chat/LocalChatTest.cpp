#include "standins/chat/LocalChat.h"

#include <gmock/gmock.h>

#include "engine/base/Crypto.h"
#include "engine/net/TcpConnection.h"
#include "engine/net/WebRequest.h"
#include "engine/world/World.h"
#include "libs/mqtt/Mqtt.h"
#include "support/Await.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

struct Guests final : IChatGuests {
    Engine::Json Describe(const std::string& id) override {
        return {{"publicID", id}, {"name", "Real " + id}, {"partyID", ""}};
    }
    bool LetsIn(const std::string& id, const std::string& password) override { return password == "secret of " + id; }
    bool MayEnter(const std::string& id, const std::string& room) override {
        return room == "general" || room == "clan/" + id;
    }
    Engine::Json SomebodyIn(const std::string&) override { return nullptr; }
    int64_t UnixNow() override { return now; }

    int64_t now = 1'700'000'000;
};

class LocalChatTest : public testing::Test {
protected:
    static constexpr const char* General = "chat/stratolance/room/general";

    struct Client {
        explicit Client(MqttLib::MqttLogin login) : mqtt(std::move(login)) {}
        explicit Client(const std::string& id)
            : Client({.clientId = id, .username = "stratolance:" + id, .password = "secret of " + id}) {}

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

    template <class Condition>
    void RunUntil(Condition condition) {
        Support::RunUntil(world, [&] {
            chat.Update();
            return condition();
        });
    }
    void Enter(Client& client, const std::string& topic) {
        client.mqtt.InitClient("127.0.0.1", chat.Port(), false);
        RunUntil([&] { return client.in; });
        client.mqtt.Subscribe(topic, MqttLib::QoS::BestEfforts);
        RunUntil([&] { return client.confirmed == 1; });
    }
    static void Say(Client& client, const std::string& topic, const Engine::Json& message) {
        client.mqtt.Publish(topic, Engine::JsonText(message), MqttLib::QoS::BestEfforts, false);
    }
    int HistoryStatus(const std::string& room, const std::string& login) {
        const Engine::WebRequest request{.url = chat.HistoryUrl() + "/history/" + room + "?limit=40",
                                         .headers = {{"Authorization", "Basic " + Engine::Base64(login)}}};
        const auto task = request.Send();
        RunUntil([&] { return task.Done(); });
        return task.Result().status;
    }

    Engine::World world;
    Guests guests;
    LocalChat chat{{.longestText = 20}, guests};
};

TEST_F(LocalChatTest, AsksWhoSomebodyIs) {
    Client talker("talker"), listener("listener");
    Enter(talker, General);
    Enter(listener, General);
    Say(talker, General, {{"type", 1}, {"message", "hi"}, {"timestamp", 9e15}, {"player", {{"publicID", "listener"}}}});
    RunUntil([&] { return !listener.heard.empty(); });
    EXPECT_EQ(listener.heard[0]["player"]["name"], "Real talker");
    EXPECT_EQ(listener.heard[0]["timestamp"], guests.UnixNow());

    // Nothing of this is passed on: news that only servers tell, invitations without a party, what is empty or too
    // long, what is no message, and other people's rooms.
    Say(talker, General, {{"type", 1}, {"message", "  "}});
    Say(talker, General, {{"type", 200}, {"message", ""}});
    Say(talker, General, {{"type", 1}, {"message", std::string(21, 'x')}});
    Say(talker, General, 5);
    Say(talker, "chat/stratolance/room/clan/listener", {{"type", 1}, {"message", "let me in"}});
    Say(talker, General, {{"type", 102}, {"message", "ok"}});
    RunUntil([&] { return listener.heard.size() == 2; });
    EXPECT_EQ(listener.heard[1]["type"], 1);
    EXPECT_EQ(listener.heard[1]["message"], "ok");

    EXPECT_EQ(HistoryStatus(General, "stratolance:talker:secret of talker"), 200);
    EXPECT_EQ(HistoryStatus(General, "stratolance:talker:talker"), 403);
    EXPECT_EQ(HistoryStatus("chat/stratolance/room/clan/listener", "stratolance:talker:secret of talker"), 403);
}

TEST_F(LocalChatTest, KeepsOthersOut) {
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

    // Nobody can fill a room.
    for (int i = 0; i < 50; ++i) Say(member, "chat/stratolance/room/clan/member", {{"type", 1}, {"message", "spam"}});
    member.mqtt.Subscribe(General, MqttLib::QoS::BestEfforts);
    RunUntil([&] { return member.confirmed == 2; });
    EXPECT_LT(member.heard.size(), 10u);
}

TEST_F(LocalChatTest, SilentVisitorsTakeNoPlaceFromOthers) {
    std::atomic<int> ended = 0;
    std::deque<Engine::TcpConnection> silent;
    for (int i = 0; i < 250; ++i) {
        silent.emplace_back(Engine::TcpOptions{.host = "127.0.0.1", .port = chat.Port()},
                            Engine::TcpHandlers{.closed = [&](auto&) { ++ended; }});
    }
    Client talker("talker");
    Enter(talker, General);
    RunUntil([&] { return ended >= 50; });
    guests.now += 11;
    RunUntil([&] { return ended == 250; });
    EXPECT_FALSE(talker.out);
}

}  // namespace
