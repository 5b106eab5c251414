/*
 * Tests the MQTT library from the bottom up: the bytes of messages, the matching of topics, the
 * log file and finally whole clients. The client tests connect to a real broker or to small
 * servers that send prepared answers and misbehave on purpose. Servers work in real time while the
 * client's timers follow the world's clock, so tests wait with RunUntil() for network events and
 * use RunFrame() to let time pass.
 */
#include "libs/mqtt/Mqtt.h"

#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "engine/world/World.h"
#include "libs/mqtt/Log.h"
#include "support/Await.h"
#include "support/LocalServer.h"
#include "support/LogLines.h"
#include "support/TcpServer.h"

using namespace MqttLib;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

namespace {

// Takes ints so that values above 127, such as 0xC2, can be listed without a cast.
std::string Bytes(std::initializer_list<int> values) {
    std::string bytes;
    for (int value : values) bytes += char(value);
    return bytes;
}

// Feeds the bytes one by one, so the reader has to assemble a message from fragments. If none
// results, the check fails and an empty message lets the caller continue.
MqttMessage ReadWhole(const std::string& bytes) {
    MessageReader reader(100'000);
    for (char byte : bytes) reader.Add({&byte, 1});
    auto message = reader.Next();
    EXPECT_TRUE(message);
    return message.value_or(MqttMessage());
}

TEST(MqttMessageTest, MatchesTheProtocolsWireFormat) {
    const MqttMessage login{.msgType = MessageType::CONNECT,
                            .login = {.clientId = "abc", .username = "James", .password = "1234"}};
    const std::string connect = Serialise(login);
    // The length 30 is made of 12 bytes of fixed fields, which end with the keep-alive time of 30
    // seconds, and three texts with two length bytes each: "abc" takes 5, "James" 7 and "1234" 6.
    // The flags 0xC2 announce a user name, a password and a clean session.
    EXPECT_EQ(connect.substr(0, 14), Bytes({0x10, 30, 0, 6}) + "MQIsdp" + Bytes({3, 0xC2, 0, 30}));
    EXPECT_EQ(ReadWhole(connect).login.password, "1234");
    // A password is never sent without a user name.
    EXPECT_EQ(Serialise({.msgType = MessageType::CONNECT, .login = {.username = "  ", .password = "1"}})[11], 0x02);

    MqttMessage text{.msgType = MessageType::PUBLISH, .topic = "t", .payload = std::string(318, 'x')};
    // Lengths are written in groups of seven bits, the lowest first, with the top bit set if
    // another byte follows. The topic takes 3 bytes and the payload 318, and 321 is 2 * 128 + 65,
    // hence 0xC1 and 0x02.
    EXPECT_EQ(Serialise(text).substr(0, 6), Bytes({0x30, 0xC1, 0x02, 0, 1, 't'}));
    text.msgQos = QoS::AtLeastOnce;
    text.messageID = 0x0102;
    // Above the lowest quality, a message number stands between topic and payload. Reading the
    // payload back shows that the number isn't mistaken for a part of it.
    EXPECT_EQ(ReadWhole(Serialise(text)).messageID, 0x0102);
    EXPECT_EQ(ReadWhole(Serialise(text)).payload, text.payload);
    // The 8 bytes that follow are two for the message number, two for the topic's length, three
    // for "a/b" and one for the requested quality.
    EXPECT_EQ(Serialise({.msgType = MessageType::SUBSCRIBE,
                         .msgQos = QoS::AtLeastOnce,
                         .messageID = 1,
                         .subscriptions = {{"a/b", QoS::BestEfforts}}}),
              Bytes({0x82, 8, 0, 1, 0, 3}) + "a/b" + Bytes({0}));
    // The client stays connected if the server refuses one of two topics.
    EXPECT_EQ(ReadWhole(Bytes({0x90, 4, 0, 5, 0x80, 1})).messageID, 5);
}

TEST(MqttMessageTest, RefusesInvalidMessages) {
    for (const std::string& bytes : {
             Bytes({0x00, 0}),                          // The message type 0 is reserved.
             Bytes({0x30, 0xFF, 0xFF, 0xFF, 0xFF, 1}),  // The length has no last byte.
             Bytes({0x30, 0xFF, 0xFF, 0x7F}),           // The length exceeds the limit.
             Bytes({0x30, 3, 0, 9, 't'}),               // The topic is longer than the message.
             Bytes({0x36, 2, 0, 0}),                    // This quality of service doesn't exist.
             Bytes({0x90, 1, 0}),                       // The message number is incomplete.
         }) {
        // The bytes FF FF 7F stand for a length of 2,097,151, far above this limit of 1000. Next()
        // has to throw as soon as it knows the length, instead of waiting for a body that may
        // never come.
        MessageReader reader(1000);
        reader.Add(bytes);
        EXPECT_THROW((void)reader.Next(), MqttException) << testing::PrintToString(bytes);
    }
}

TEST(TopicTreeTest, FindsMatchingSubscribers) {
    TopicTree<int> tree;
    tree.Add("a/+", 1);
    tree.Add("a/#", 2);
    tree.Add("a/+/c", 3);
    tree.Add("a/b", 2);
    tree.Add("a/b", 2);
    // "+" stands for exactly one level and "#" for the rest of the topic. Subscriber 2 matches
    // through "a/#" and "a/b" but is returned once. In this tree "a/#" doesn't match "a" itself,
    // as the last of these checks shows.
    EXPECT_THAT(tree.CollectMatches("a/b"), UnorderedElementsAre(1, 2));
    EXPECT_THAT(tree.CollectMatches("a/b/c"), UnorderedElementsAre(2, 3));
    EXPECT_THAT(tree.CollectMatches("a"), IsEmpty());
    // Subscriber 2 was never added under "a/+", so this changes nothing and 1 stays.
    tree.Remove("a/+", 2);
    // Takes away one of the two ways to reach 2, which is still found through "a/b" until
    // RemoveAll().
    tree.Remove("a/#", 2);
    EXPECT_THAT(tree.CollectMatches("a/b"), UnorderedElementsAre(1, 2));
    tree.RemoveAll(2);
    EXPECT_THAT(tree.CollectMatches("a/b"), ElementsAre(1));
}

TEST(MqttLogTest, OverwritesTheOldestLines) {
    Engine::World world;
    const std::filesystem::path folder = world.Options().data;
    FileLog log(folder, "chat");
    // Messages of this level are still written, as the loop below relies on it. Lower ones such as
    // DEBUG are dropped.
    log.loggingLevel = LogLevel::ERROR;
    log.maxSize = 1;
    log.Write(LogLevel::DEBUG, "unheard");
    log.Write(LogLevel::CRITICAL, "first");
    EXPECT_THAT(*Engine::ReadFile(log.Filename()),
                testing::AllOf(testing::StartsWith("#\n# Creating new log\n#\n"),
                               testing::EndsWith("[CRITICAL]first\n"), testing::Not(testing::HasSubstr("unheard"))));
    // Even without prefixes, these 30 lines have 10 * 52 + 20 * 53 = 1580 bytes, so the file can
    // stay below 1200 only if old lines give way. The newest line has to survive.
    for (int i = 0; i < 30; ++i) log.Write(LogLevel::ERROR, std::string(50, 'x') + std::to_string(i));
    const std::string text = *Engine::ReadFile(log.Filename());
    EXPECT_LT(text.size(), 1200u);
    EXPECT_THAT(text, testing::HasSubstr("x29\n"));
}

class MqttTest : public testing::Test {
protected:
    Engine::World world;

    // A client that records what its Mqtt object reports. The callbacks capture this, so a Client
    // must not be moved after its construction. The subscriptions are declared after the values
    // they change and are therefore destroyed before them.
    struct Client {
        explicit Client(const std::string& id) : mqtt({.clientId = id, .username = id, .password = id}) {}
        void Connect(int port) {
            mqtt.InitClient("127.0.0.1", port, false, [this](NetWorkState state) { states.push_back(state); });
        }

        Mqtt mqtt;
        std::vector<NetWorkState> states;
        std::vector<std::string> heard;
        int connected = 0, lost = 0, acknowledged = 0;
        Engine::Subscription one = mqtt.Connected.Subscribe([this] { ++connected; });
        Engine::Subscription two = mqtt.ConnectionLost.Subscribe([this](auto*) { ++lost; });
        Engine::Subscription three = mqtt.Published.Subscribe([this](int) { ++acknowledged; });
        Engine::Subscription four = mqtt.PublishArrived.Subscribe([this](PublishArrivedArgs& args) {
            heard.push_back(args.topic + ": " + args.payload);
            args.accepted = true;
        });
    };
};

TEST_F(MqttTest, WorksWithARealBroker) {
    Support::LocalServer broker("mosquitto", {"-p", "{port}"});
    Client speaker("speaker"), listener("listener");
    // Without a connection, publishing throws instead of keeping the message for later.
    EXPECT_THROW(speaker.mqtt.Publish("news", "", QoS::BestEfforts, false), MqttException);
    for (Client* client : {&speaker, &listener}) client->Connect(broker.Port());
    Support::RunUntil(world, [&] { return speaker.connected && listener.connected; });
    // Success isn't a state of its own in this list: it is reported through the Connected event.
    EXPECT_THAT(speaker.states, ElementsAre(NetWorkState::CONNECTING));

    int confirmed = 0;
    auto onSubscribed = listener.mqtt.Subscribed.Subscribe([&](int id) { confirmed = id; });
    const int asked = listener.mqtt.Subscribe("news/#", QoS::OnceAndOnceOnly);
    // The broker passes messages on to the subscriptions it knows, so publishing before this
    // confirmation could lose some.
    Support::RunUntil(world, [&] { return confirmed == asked; });
    for (QoS qos : {QoS::BestEfforts, QoS::AtLeastOnce, QoS::OnceAndOnceOnly}) {
        speaker.mqtt.Publish("news/today", std::to_string(int(qos)), qos, false);
    }
    // Three messages arrive but two are acknowledged, because BestEfforts has no acknowledgement.
    // The order isn't checked, as the three qualities take a different number of steps to deliver.
    Support::RunUntil(world, [&] { return listener.heard.size() == 3 && speaker.acknowledged == 2; });
    EXPECT_THAT(listener.heard, UnorderedElementsAre("news/today: 0", "news/today: 1", "news/today: 2"));

    broker.Stop();
    Support::RunUntil(world, [&] { return listener.lost == 1; });
    EXPECT_FALSE(listener.mqtt.IsConnected());
}

TEST_F(MqttTest, ReportsErrors) {
    Client client("one");
    // Nothing is expected to listen on port 1, so the connection itself fails.
    client.Connect(1);
    Support::RunUntil(world, [&] { return !client.states.empty(); });
    EXPECT_THAT(client.states, ElementsAre(NetWorkState::ERROR));

    // This server accepts the connection, but never answers.
    Support::TcpServer silent([](Support::ServerConnection& connection) { connection.Read(1'000'000); });
    client.states.clear();
    client.Connect(silent.Port());
    // IsConnected() is already true when the connection stands, before the server has accepted the
    // login.
    Support::RunUntil(world, [&] { return client.mqtt.IsConnected(); });
    // Moves the client's clock past its time limit in a single frame, so the test needn't wait for
    // real.
    world.RunFrame(8.1);
    Support::RunUntil(world, [&] { return !client.states.empty(); });
    // CONNECTING is missing here, so an open connection without an answer isn't enough to report
    // it.
    EXPECT_THAT(client.states, ElementsAre(NetWorkState::TIMEOUT));

    Support::TcpServer refusing([](Support::ServerConnection& connection) {
        connection.Write(
            Serialise({.msgType = MessageType::CONNACK, .response = MqttConnectionResponse::NotAuthorized}));
        connection.Read(1'000'000);
    });
    client.Connect(refusing.Port());
    Support::RunUntil(world, [&] { return client.lost == 1; });
    // A refused login counts as a lost connection, without a Connected event before it.
    EXPECT_EQ(client.connected, 0);
}

TEST_F(MqttTest, GoesOnAfterAnExceptionOfAListener) {
    Support::LogLines& lines = Support::LogLines::Of(world);
    Support::TcpServer server([](Support::ServerConnection& connection) {
        connection.Write(Serialise({.msgType = MessageType::CONNACK}));
        const std::string news = Serialise({.msgType = MessageType::PUBLISH, .topic = "news", .payload = "text"});
        MessageReader reader(1000);
        for (std::string byte = connection.Read(1); !byte.empty(); byte = connection.Read(1)) {
            reader.Add(byte);
            const auto message = reader.Next();
            // Bytes are added singly, so one of them completes at most one message and a single
            // Next() per byte is enough. Two copies are sent to show that the client goes on after
            // the first failure.
            if (message && message->msgType == MessageType::SUBSCRIBE) connection.Write(news + news);
        }
    });
    Client client("one");
    client.Connect(server.Port());
    Support::RunUntil(world, [&] { return client.connected == 1; });
    const auto fail = [](PublishArrivedArgs&) { throw MqttException("no room"); };
    const auto failing = client.mqtt.PublishArrived.Subscribe(fail);
    // The same function fails a second time here, as the listener of this one subscription.
    client.mqtt.Subscribe({"news", QoS::BestEfforts},
                          std::make_shared<const std::function<void(PublishArrivedArgs&)>>(fail));
    Support::RunUntil(world, [&] { return client.heard.size() == 2; });
    EXPECT_TRUE(client.mqtt.IsConnected());
    // Two messages meet two failing listeners, which makes four lines. Other lines in the log are
    // ignored.
    const std::vector<std::string> told = lines.Take();
    EXPECT_EQ(std::ranges::count_if(told,
                                    [](const std::string& line) {
                                        return line.starts_with(
                                                   "error: MqttLib: Uncaught exception from user "
                                                   "delegate: ") &&
                                               line.ends_with("no room");
                                    }),
              4);
}

TEST_F(MqttTest, ResendsUnacknowledgedMessagesAndSendsKeepAlives) {
    // The server's callback fills the list on another thread while the test counts, so both take
    // the lock. List and lock are declared before the server and thus outlive it.
    std::mutex lock;
    std::vector<MqttMessage> received;
    Support::TcpServer server([&](Support::ServerConnection& connection) {
        // Sent without waiting for the login. No acknowledgement follows for the published
        // message, which forces the client to repeat it.
        connection.Write(Serialise({.msgType = MessageType::CONNACK}));
        MessageReader reader(1000);
        for (std::string byte = connection.Read(1); !byte.empty(); byte = connection.Read(1)) {
            reader.Add(byte);
            std::lock_guard guard(lock);
            while (auto message = reader.Next()) received.push_back(*message);
        }
    });
    Client client("one");
    client.Connect(server.Port());
    Support::RunUntil(world, [&] { return client.connected == 1; });
    client.mqtt.Publish("t", "text", QoS::AtLeastOnce, false);
    // Tells repeated messages from first ones by their duplicate flag.
    const auto count = [&](MessageType type, bool again) {
        std::lock_guard guard(lock);
        return std::ranges::count_if(received,
                                     [&](auto& one) { return one.msgType == type && one.isDuplicate == again; });
    };
    // Seven seconds are enough for one repetition but not for a keep-alive.
    for (int second = 0; second < 7; ++second) world.RunFrame(1);
    Support::RunUntil(world, [&] { return count(MessageType::PUBLISH, true) == 1; });
    EXPECT_EQ(count(MessageType::PINGREQ, false), 0);
    // Brings the total to 32 seconds, beyond the keep-alive time of 30, so one ping is due.
    for (int second = 0; second < 25; ++second) world.RunFrame(1);
    Support::RunUntil(world, [&] { return count(MessageType::PINGREQ, false) == 1; });
}

}  // namespace
