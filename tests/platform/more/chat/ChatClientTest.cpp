/*
 * Drives ChatClient and ChatManagementClient through real connections: chat goes to a local
 * Mosquitto broker or a scripted TCP server, while registration, room rights and history go to a
 * local HTTP server. The fixture's HTTP handler notes each request in asked and replies with
 * answer, which tests change between calls. Make builds a player, Connect must succeed before
 * rooms can be used, and a Listener collects what the player hears. Waiting is done by Await,
 * RunUntil and Hear, which take the world because the client's work advances with it.
 */
#include "platform/more/chat/ChatClient.h"

#include <gmock/gmock.h>

#include "engine/base/Preferences.h"
#include "engine/net/HttpListener.h"
#include "platform/more/chat/ChatManagementClient.h"
#include "support/Await.h"
#include "support/Mosquitto.h"
#include "support/TcpServer.h"

using namespace Harrowen::Platform;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using Broker = Support::Mosquitto;

namespace {

// Turns each callback into one line of text, so that a test can compare the whole sequence,
// including its order, with a single ElementsAre.
struct Listener : IChatRoomObserver {
    std::vector<std::string> heard;
    // Lets a test act from inside the join callback. The default is a lambda that does nothing,
    // because calling an empty std::function throws.
    std::function<void()> onJoined = [] {};
    void OnMessageReceived(const ChatMessage& message) override { heard.push_back(message.Message); }
    void OnRoomJoined(const std::string& roomId) override {
        heard.push_back("joined " + roomId);
        onJoined();
    }
    void OnRoomLeft(const std::string& roomId) override { heard.push_back("left " + roomId); }
    void OnMessageBlocked(const ChatMessage& message, BlockReason reason) override {
        heard.push_back("blocked " + message.Message + " " + std::string(Engine::EnumName(reason)));
    }
};

// Returns one MQTT packet including its two header bytes, or an empty string once the connection
// yields fewer than two. Callers use the empty string as the end of the conversation.
std::string ReadPacket(Support::ServerConnection& connection) {
    const std::string head = connection.Read(2);  // All packets here are short, so their length fits into one byte.
    return head.size() < 2 ? "" : head + connection.Read(size_t(head[1]));
}

struct ChatTest : testing::Test {
    Engine::World world;
    std::vector<std::string> asked;
    Engine::HttpAnswer answer{.body = "{}"};
    // Query parameters are appended as " name=value" and the body comes last, so an unescaped
    // question mark in a path would show up as a separate parameter. The handler reads answer anew
    // for every request.
    Engine::HttpListener http{"127.0.0.1", 0, [this](const Engine::HttpCall& call) {
                                  std::string line = call.method + " " + call.path;
                                  for (const auto& [name, value] : call.query) line += " " + name + "=" + value;
                                  asked.push_back(line + (call.body.empty() ? "" : " " + call.body));
                                  authorization = call.Header("Authorization");
                                  return answer;
                              }};
    std::string authorization;
    PlatformLogger logger{PlatformThreading(), {}, [] { return LogIdentity(); }};
    // Hosts() reads the port of http, so http has to be declared, and thereby started, before
    // network. A single attempt lets error replies reach the test without repeated requests.
    PlatformNetworking network{Hosts(), logger, {.ExponentialBackoffMaxAttempts = 1}};
    PlatformMetrics metrics{{}, logger};

    struct Player {
        PlatformIdentification identification;
        std::shared_ptr<ChatClient> chat;
        std::shared_ptr<Listener> listener = std::make_shared<Listener>();
        const std::string& Id() const { return identification.Player().AccountId(); }
    };

    PlatformServiceHosts Hosts() const {
        PlatformServiceHosts hosts;
        hosts.ChatAuthHost = hosts.ChatHistoryHost = "http://127.0.0.1:" + std::to_string(http.Port());
        return hosts;
    }
    static ChatOptions To(const Broker& broker) { return To(broker.server.Port(), broker.certificate); }
    static ChatOptions To(int port, const Support::TestCertificate& certificate) {
        ChatOptions options;
        // The two base addresses stay unset, so registration uses the hosts from Hosts() and
        // arrives at the local HTTP server. Only the chat connection itself goes to the given
        // port.
        options.CustomServer = {.Host = "localhost",
                                .Port = port,
                                .HistoryBaseUrl = {},
                                .ChatAuthBaseUrl = {},
                                .CaFile = certificate.CaFile()};
        // Without retries a failed connection or message is reported at once. Tests about retrying
        // switch them on again with short, explicit intervals.
        options.Retry.Connection.Enabled = options.Retry.Message.Enabled = false;
        return options;
    }
    // The name selects the data folder. Making a second player with the same name therefore yields
    // the same stored identity and muted players, which is how a restarted client is simulated.
    Player Make(const std::string& name, const ChatOptions& options) {
        const auto folder = world.Options().data / name;
        Player player{{{.ProjectId = "game"}, folder, PlatformPlayer(folder)}, nullptr};
        player.chat = std::make_shared<ChatClient>(
            options, ChatClient::Services{network, player.identification, logger, metrics});
        return player;
    }
    // Failures arrive in two ways: stored in a result or thrown while waiting. Both become the
    // text of the ChatException, and success becomes "none". The requires check lets it also
    // accept results that have no Exception(). Exceptions of other types, such as TaskCancelled,
    // pass through to the caller.
    template <class T>
    std::string FailureOf(const Engine::Task<T>& task, Support::Place place = Support::Place::current()) {
        try {
            const auto result = Support::Await(world, task, place);
            if constexpr (requires { result.Exception(); }) {
                if (!result.IsSuccessful()) std::rethrow_exception(result.Exception());
            }
            return "none";
        } catch (const ChatException& error) {
            return error.ToString();
        }
    }
    std::string Connect(Player& player, const std::string& name) {
        return FailureOf(player.chat->Connect(name, "secret"));
    }
    std::string Say(Player& player, const std::string& room, const std::string& text) {
        return FailureOf(player.chat->SendMessage({.RoomId = room, .Message = text, .Metadata = {}}));
    }
    // Looks only at the newest entry, so it waits for the text to be last. If another entry may
    // follow immediately, the text can be missed and the wait goes on.
    void Hear(const Player& player, const std::string& text, Support::Place place = Support::Place::current()) {
        Support::RunUntil(
            world, [&] { return !player.listener->heard.empty() && player.listener->heard.back() == text; }, place);
    }
};

}  // namespace

TEST_F(ChatTest, PlayersTalkInTheirRooms) {
    const Broker broker;
    Player ace = Make("ace", To(broker)), bea = Make("bea", To(broker));
    // The question mark in the name must remain part of the path. Otherwise the request below
    // would end at "ace" and list the rest as a query.
    ASSERT_EQ(Connect(ace, "ace?1"), "none");
    EXPECT_THAT(asked, ElementsAre(R"(PUT /api/v1/game/game/player/ace?1/register {"password":"secret"})"));
    answer.status = 409;  // The player is already registered.
    // Connecting works despite the 409, so a player who registered earlier can log in again. A
    // 403, in contrast, stops the login in later tests.
    ASSERT_EQ(Connect(bea, "bea"), "none");

    auto room = Support::Await(world, ace.chat->Subscribe("lobby/1", ace.listener));
    const auto other = Support::Await(world, bea.chat->Subscribe("lobby/1", bea.listener));
    EXPECT_EQ(Say(ace, "lobby/1", "hello"), "none");
    Hear(ace, "hello");
    Hear(bea, "hello");
    EXPECT_THAT(ace.listener->heard, ElementsAre("joined lobby/1", "hello"));

    // A muted player's messages still reach others. The list of muted players survives the client.
    bea.chat->MutePlayer(ace.Id());
    // Muting oneself shows that a sender's own messages pass through the same filter: they come
    // back as blocked, not as received.
    ace.chat->MutePlayer(ace.Id());
    EXPECT_EQ(Say(ace, "lobby/1", "psst"), "none");
    Hear(ace, "blocked psst CustomFilter");
    // This message also serves as a marker. Ace has already got "psst" back from the broker, so
    // once bea hears "who?", a missing "psst" in her list means that it was filtered, not that it
    // is late.
    EXPECT_EQ(Say(bea, "lobby/1", "who?"), "none");
    Hear(bea, "who?");
    Hear(ace, "who?");
    EXPECT_THAT(bea.listener->heard, ElementsAre("joined lobby/1", "hello", "who?"));
    EXPECT_THAT(ace.listener->heard, ElementsAre("joined lobby/1", "hello", "blocked psst CustomFilter", "who?"));
    EXPECT_TRUE(Make("bea", To(broker)).chat->IsPlayerMuted(ace.Id()));

    room->Dispose();
    // Disposing twice is allowed. Afterwards bea's "bye" proves that the room still works for her,
    // while ace hears nothing after leaving.
    room->Dispose();
    EXPECT_EQ(ace.listener->heard.back(), "left lobby/1");
    EXPECT_EQ(Say(bea, "lobby/1", "bye"), "none");
    Hear(bea, "bye");
    EXPECT_EQ(ace.listener->heard.back(), "left lobby/1");
}

TEST_F(ChatTest, RefusesInvalidRequests) {
    const Broker broker;
    Player ace = Make("ace", To(broker));
    // Before connecting, the two calls fail differently: Subscribe wraps the cause in a
    // NetworkError, while SendMessage reports NotConnected directly.
    EXPECT_THAT(FailureOf(ace.chat->Subscribe("lobby/1", ace.listener)),
                testing::AllOf(HasSubstr("[NetworkError]"), HasSubstr("InnerException: ChatClient is not connected")));
    EXPECT_THAT(Say(ace, "lobby/1", "hello"), HasSubstr("[NotConnected]"));
    ASSERT_EQ(Connect(ace, "ace"), "none");
    // In MQTT, + and # are wildcards. A room name containing them would subscribe to the messages
    // of other rooms, so they are refused like a blank name.
    for (const char* name : {" ", "+", "#", "lobby/#"}) {
        EXPECT_THAT(FailureOf(ace.chat->Subscribe(name, ace.listener)), HasSubstr("[InvalidInput]")) << name;
    }
    EXPECT_THAT(FailureOf(ace.chat->Subscribe("lobby/1", nullptr)), HasSubstr("Observer cannot be null"));
    EXPECT_THAT(ace.listener->heard, IsEmpty());

    const Broker closed(Broker::Nobody);
    Player bea = Make("bea", To(closed));
    EXPECT_THAT(Connect(bea, "bea"), HasSubstr("MQTT connection failed: NotAuthorized"));
    // The client doesn't connect to a server whose certificate it can't verify.
    ChatOptions options = To(broker);
    // Only the certificate authority is wrong here: host and port still belong to the broker that
    // accepted ace, so the failure can't come from an unreachable server.
    options.CustomServer->CaFile = closed.certificate.CaFile();
    Player carl = Make("carl", options);
    EXPECT_THAT(Connect(carl, "carl"), HasSubstr("[Unknown]"));
    EXPECT_EQ(carl.chat->ConnectionStatus(), ChatConnectionStatus::Disconnected);
}

TEST_F(ChatTest, DoesNotEnterARoomThatTheBrokerRefuses) {
    const auto certificate = std::make_shared<Support::TestCertificate>();
    // Plays a broker that accepts the login but refuses the subscription, following the MQTT
    // packet layout.
    Support::TcpServer broker(
        [](Support::ServerConnection& connection) {
            ReadPacket(connection);
            // The explicit length of 4 is needed because the packet ends in two zero bytes, at
            // which a plain C string would stop.
            connection.Write(std::string("\x20\x02\0\0", 4));
            const std::string request = ReadPacket(connection);
            // A SUBACK must repeat the packet identifier, which is in bytes 2 and 3 of the
            // request; 0x80 then means failure. For identifier 1 the reply is 90 03 00 01 80. The
            // size check skips the reply if the client hung up early.
            if (request.size() > 4) connection.Write("\x90\x03" + request.substr(2, 2) + "\x80");
            // Keeps reading until the client closes, so the connection stays open and the refused
            // subscription is the only thing that goes wrong.
            while (!ReadPacket(connection).empty()) {
            }
        },
        certificate);
    Player ace = Make("ace", To(broker.Port(), *certificate));
    ASSERT_EQ(Connect(ace, "ace"), "none");
    EXPECT_THAT(FailureOf(ace.chat->Subscribe("secret", ace.listener)), HasSubstr("Failed to join chat room secret"));
    EXPECT_THAT(ace.listener->heard, IsEmpty());
}

TEST_F(ChatTest, RejoinsItsRoomsAfterALostConnection) {
    Broker broker;
    ChatOptions options = To(broker);
    options.Retry.Connection = {.Enabled = true, .MaxRetries = 2, .RetryIntervalInMilliseconds = 1};
    Player ace = Make("ace", options);
    ASSERT_EQ(Connect(ace, "ace"), "none");
    Support::Await(world, ace.chat->Subscribe("lobby/1", ace.listener));  // lasts without the returned object, too
    broker.server.Stop();
    // The client may need a moment to notice that the broker is gone, so messages are sent until
    // one fails. Connecting earlier could still meet the old connection.
    Support::RunUntil(world, [&] { return Say(ace, "lobby/1", "lost") != "none"; });
    EXPECT_THAT(Connect(ace, "ace"), HasSubstr("Failed to connect after 2 attempts"));
    broker.server.Start();
    ASSERT_EQ(Connect(ace, "ace"), "none");
    EXPECT_EQ(Say(ace, "lobby/1", "again"), "none");
    Hear(ace, "again");
    // Ace hears "again" without another Subscribe, so the client renewed the subscription itself.
    // The observer isn't told a second time that it joined.
    EXPECT_THAT(ace.listener->heard, ElementsAre("joined lobby/1", "again"));
    EXPECT_EQ(FailureOf(ace.chat->Disconnect()), "none");
    EXPECT_EQ(ace.chat->ConnectionStatus(), ChatConnectionStatus::Disconnected);
}

TEST_F(ChatTest, StaysInARoomThatAnotherObserverLeaves) {
    const Broker broker;
    Player ace = Make("ace", To(broker));
    ASSERT_EQ(Connect(ace, "ace"), "none");
    const auto hasty = std::make_shared<Listener>();
    hasty->onJoined = [&] { ace.chat->Unsubscribe("lobby", hasty); };
    // Both subscriptions start before either is awaited. The first observer leaves from within its
    // join callback, while the second is still relying on the same room; that must not end the
    // room for both.
    const auto first = ace.chat->Subscribe("lobby", hasty), second = ace.chat->Subscribe("lobby", ace.listener);
    const auto room = Support::Await(world, second);
    // The lambda refers to local variables of this test, so it is dropped as soon as it has done
    // its work.
    hasty->onJoined = nullptr;
    EXPECT_EQ(Say(ace, "lobby", "hello"), "none");
    Hear(ace, "hello");
}

TEST_F(ChatTest, UsesTheIdentityOfAPlayerWhoLoggedInLater) {
    const Broker broker;
    Player ace = Make("ace", To(broker));
    ASSERT_EQ(Connect(ace, "ace"), "none");
    const auto room = Support::Await(world, ace.chat->Subscribe("lobby", ace.listener));
    ace.chat->MutePlayer("rude");
    // Bound once and checked after each change of identity. The client must therefore refill this
    // same set for the new player and not hand out another one.
    const std::set<std::string>& muted = ace.chat->MutedPlayers();
    // The identity comes from this network header. The player's own identification stays
    // unchanged, which is why ace.Id() can restore the first identity later.
    network.SetPlatformHeader(PlatformHeaders::PlayerId, "other");
    ASSERT_EQ(Connect(ace, "other"), "none");
    EXPECT_THAT(muted, IsEmpty());
    std::string speaker;
    const auto hearing =
        ace.chat->OnNewMessage.Subscribe([&](const ChatMessage& message) { speaker = message.PlayerId; });
    // The room was joined under the first identity and still delivers after the switch, now with
    // "other" as the speaker.
    EXPECT_EQ(Say(ace, "lobby", "hello"), "none");
    Hear(ace, "hello");
    EXPECT_EQ(speaker, "other");
    // Muted as "other", so it must be absent when the first player's list, with just "rude",
    // returns below.
    ace.chat->MutePlayer("loud");
    network.SetPlatformHeader(PlatformHeaders::PlayerId, ace.Id());
    ASSERT_EQ(Connect(ace, "ace"), "none");
    EXPECT_THAT(muted, ElementsAre("rude"));
    // The argument is a reference into the very set from which it is removed, so UnmutePlayer must
    // not use it after erasing the element.
    ace.chat->UnmutePlayer(*muted.begin());
    EXPECT_THAT(muted, IsEmpty());
}

TEST_F(ChatTest, DoesNotRepeatRequestsOfAPlayerWhoLoggedOut) {
    Broker broker;
    ChatOptions options = To(broker);
    // Half a second between attempts leaves time to change the player while the old requests are
    // waiting for their next try.
    options.Retry.Connection =
        options.Retry.Message = {.Enabled = true, .MaxRetries = 3, .RetryIntervalInMilliseconds = 500};
    Player ace = Make("ace", options);
    broker.server.Stop();
    bool hasFailed = false;
    const auto watching = ace.chat->OnConnectionStatusChanged.Subscribe(
        [&](auto, ChatConnectionStatus now) { hasFailed |= now == ChatConnectionStatus::Disconnected; });
    const auto connecting = ace.chat->Connect("ace", "secret");
    const auto sending = ace.chat->SendMessage({.RoomId = "lobby", .Message = "hello", .Metadata = {}});
    // Waits for the first attempt to fail. Only then are the broker's return and the new player
    // certain to fall between two attempts.
    Support::RunUntil(world, [&] { return hasFailed; });
    broker.server.Start();
    network.SetPlatformHeader(PlatformHeaders::PlayerId, "other");
    ASSERT_EQ(Connect(ace, "other"), "none");
    // Requests of the former player end in TaskCancelled, which FailureOf doesn't turn into text,
    // hence the direct checks.
    EXPECT_THROW(Support::Await(world, connecting), Engine::TaskCancelled);
    EXPECT_THROW(Support::Await(world, sending), Engine::TaskCancelled);

    network.SetPlatformHeader(PlatformHeaders::PlayerId, "third");
    // This login is overtaken during registration, before any chat connection exists. Here the
    // caller gets a ChatException about the cancelled registration and not a TaskCancelled.
    const auto registering = ace.chat->Connect("third", "secret");
    network.SetPlatformHeader(PlatformHeaders::PlayerId, "other");
    ASSERT_EQ(Connect(ace, "other"), "none");
    EXPECT_THAT(FailureOf(registering), HasSubstr("Register was cancelled"));
}

TEST_F(ChatTest, IgnoresTheLoginOfAPlayerWhoLoggedOutDuringALongFrame) {
    const Broker broker;
    Player ace = Make("ace", To(broker));
    const auto connecting = ace.chat->Connect("ace", "secret");
    Support::RunUntil(world, [&] { return ace.chat->ConnectionStatus() == ChatConnectionStatus::Connecting; });
    // Sleeping, unlike RunUntil, doesn't advance the world. The accepted login is thus still
    // unprocessed when the player changes in the next line.
    std::this_thread::sleep_for(std::chrono::milliseconds(200));  // the broker accepts the login meanwhile
    network.SetPlatformHeader(PlatformHeaders::PlayerId, "other");
    // The new player can't get in either, so if the client were connected at the end, it could
    // only be through the outdated login.
    answer.status = 403;
    EXPECT_THAT(Connect(ace, "other"), HasSubstr("Register failed: "));
    EXPECT_FALSE(ace.chat->IsConnected());
}

TEST_F(ChatTest, DoesNotConnectPlayersWhoCannotBeRegistered) {
    const Broker broker;
    Player ace = Make("ace", To(broker));
    answer.status = 403;
    EXPECT_THAT(Connect(ace, "ace"), HasSubstr("Register failed: "));
    EXPECT_EQ(ace.chat->ConnectionStatus(), ChatConnectionStatus::Disconnected);
    // The client may be destroyed while it connects.
    const auto connecting = ace.chat->Connect("ace", "secret");
    // The task outlives its client and must still finish, with a cancellation, or the wait below
    // would never end.
    ace.chat.reset();
    EXPECT_THROW(Support::Await(world, connecting), Engine::TaskCancelled);
}

TEST_F(ChatTest, ReadsTheHistory) {
    // The history is read over HTTP alone, so this player needs neither a broker nor a call of
    // Connect.
    Player ace = Make("ace", {});
    ace.chat->MutePlayer("rude");
    // Two of the four messages remain: the second is from a muted player and the third is marked
    // as blocked. The room is the topic without "chat/game/room/", giving "a/b"; a topic without
    // that prefix, such as "lobby/x", is kept whole. The unknown type "odd" is read as "text".
    answer.body = R"([{"id": "1", "topic": "chat/game/room/a/b", "player_id": "x", "message": "one", "type": "odd"},
                      {"id": "2", "topic": "chat/game/room/a/b", "player_id": "rude", "message": "two"},
                      {"id": "3", "topic": "chat/game/room/a/b", "player_id": "x", "message": "three", "blocked": true},
                      {"id": "4", "topic": "lobby/x", "player_id": "x", "message": "four"}])";
    const auto reading = ace.chat->GetMessageHistory("a/b", "me", 20, 0);
    const std::vector<ChatMessage> messages = Support::Await(world, reading).Value();
    EXPECT_THAT(asked, ElementsAre("GET /v2/history/chat/game/room/a/b from=0 userid=me limit=20"));
    ASSERT_EQ(messages.size(), 2u);
    EXPECT_EQ(messages[0].RoomId, "a/b");
    EXPECT_EQ(messages[0].Type, "text");
    EXPECT_EQ(messages[1].RoomId, "lobby/x");

    answer.body.clear();
    EXPECT_THAT(FailureOf(ace.chat->GetMessageHistory("a", "me")),
                HasSubstr("[Unknown]: An unexpected error occurred while processing message history"));
    answer.body = "nonsense";
    EXPECT_THAT(FailureOf(ace.chat->GetMessageHistory("a", "me")), HasSubstr("[SerializationFailed]"));
    // The body is still "nonsense", yet the status is what gets reported. It also stays at 404 for
    // the requests below.
    answer.status = 404;
    EXPECT_THAT(FailureOf(ace.chat->GetMessageHistory("a", "me")), HasSubstr("[statusCode, 404]"));
    EXPECT_THAT(FailureOf(ace.chat->GetMessageHistory("..", "me")), HasSubstr("[NetworkError]"));
    Engine::CancelSource cancel;
    const auto waiting = ace.chat->GetMessageHistory("a", "me", 50, {}, cancel.Token());
    // Cancelled before anyone waits for it. The exact text shows that the cancellation is reported
    // with the room, and not the 404 that the server would return.
    cancel.Cancel();
    EXPECT_EQ(FailureOf(waiting),
              "ChatException [OperationCancelled]: History request was cancelled | Context: [roomId, a]");
}

TEST_F(ChatTest, ReportsAnErrorInMiddlewareForTheHistory) {
    struct Broken : IChatMiddleware {
        // Global middleware also runs on messages from the history. Its exception must arrive
        // wrapped in a ChatException, since FailureOf would let a bare runtime_error through.
        bool Process(ChatMessage&) override { throw std::runtime_error("broken filter"); }
    };
    ChatOptions options;
    options.InitialGlobalMiddlewares = {std::make_shared<Broken>()};
    Player ace = Make("ace", options);
    answer.body = R"([{"id": "1", "topic": "chat/game/room/a", "player_id": "x", "message": "one"}])";
    EXPECT_THAT(FailureOf(ace.chat->GetMessageHistory("a", "me")),
                testing::AllOf(HasSubstr("[Unknown]"), HasSubstr("InnerException: broken filter")));
}

TEST_F(ChatTest, AServiceAccountAdmitsPlayersToRooms) {
    const Player ace = Make("ace", {});
    ChatManagementOptions options{
        .Initialized = {}, .ServiceUsername = "u", .ServicePassword = "p", .ChatAuthBaseUrl = {}};
    const ChatManagementClient client(options, network, ace.identification, logger);
    EXPECT_EQ(FailureOf(client.Register("a?b", "pw")), "none");
    // The header carries the service account's credentials from the options, not the password of
    // the player being registered.
    EXPECT_EQ(authorization, "Basic dTpw");
    EXPECT_EQ(FailureOf(client.Authorize("a", {"r", "s"}, 60)), "none");
    // An empty list of rooms is valid and is sent as an empty array, as the last request below
    // shows.
    EXPECT_EQ(FailureOf(client.Unauthorize("a", {})), "none");
    EXPECT_THAT(asked, ElementsAre(R"(PUT /api/v1/game/game/player/a?b/register {"password":"pw"})",
                                   R"(PUT /api/v1/game/game/player/a/authorize {"rooms":["r","s"],"expiresAt":60})",
                                   R"(PUT /api/v1/game/game/player/a/unauthorize {"rooms":[]})"));
    answer.status = 403;
    // The context gives the number of rooms, here 1, and not their names.
    EXPECT_THAT(FailureOf(client.Authorize("a", {"r"}, 60)),
                testing::AllOf(HasSubstr("[NetworkError]: Authorize failed: "), HasSubstr("[rooms, 1]")));
    options.ChatAuthBaseUrl = "";
    const ChatManagementClient nowhere(options, network, ace.identification, logger);
    EXPECT_THAT(FailureOf(nowhere.Register("a", "pw")), HasSubstr("[InvalidConfiguration]"));
}
