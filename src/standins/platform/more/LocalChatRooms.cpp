/*
 * Answers requests about chat rooms by turning them into commands for the broker, and records what
 * is said in the rooms. Admit checks who asks and starts Register, Authorize or Unauthorize, whose
 * answers follow once the broker has replied. The times when access ends are kept in "chat.json"
 * and shared by all of this: Authorize sets them, Unauthorize zeroes them, EndRights acts on them,
 * and History checks them before it shows messages. KeepUp runs beside the requests, so that
 * messages arrive and access ends without any request.
 */
#include "standins/platform/more/LocalChatRooms.h"

#include <algorithm>

#include "engine/base/Crypto.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "standins/platform/KeptState.h"
#include "standins/platform/more/ChatBroker.h"

namespace Stratolance {
namespace {

using Engine::HttpAnswer;
using Engine::Json;
using Engine::Task;

// This limit holds for each topic separately.
constexpr size_t LongestHistory = 200;
// Access that runs out is taken back at the next look, so a player may keep it about a second
// longer.
const Engine::TimeSpan BetweenLooks = Engine::TimeSpan::FromSeconds(1);

/// A chat message with its topic. The other fields are named as in the JSON that players send.
struct Said {
    std::string id, topic, player_id, message;
    int64_t timestamp = 0;
    bool should_moderate = false;
    Engine::OrderedMap<std::string, Json> metadata;
    void Describe(Engine::Fields& fields) {
        fields("id", id)("timestamp", timestamp)("topic", topic)("player_id", player_id)("message", message);
        fields("should_moderate", should_moderate)("metadata", metadata);
    }
};

struct ChatState {
    /// When each player's access to a room ends, in seconds since 1970, by their user name at the broker and the room's
    /// topic.
    Engine::OrderedMap<std::string, Engine::OrderedMap<std::string, int64_t>> rights;
    /// The latest messages by topic, the oldest first.
    Engine::OrderedMap<std::string, std::vector<Said>> history;
    void Describe(Engine::Fields& fields) { fields("rights", rights)("history", history); }
};

/// Returns the topic by which the chat's clients know a room.
std::string TopicOf(const std::string& game, const std::string& room) {
    return "chat/" + game + "/room/" + room;
}

/// Adds commands that give or take the rights to read and write in a room. Each player has a role of their own, with
/// the same name as their account.
void AddRightCommands(std::vector<Json>& commands, const char* command, const std::string& account,
                      const std::string& topic) {
    // The first right covers a subscription to exactly this topic, the second covers messages that
    // the player sends to it. Each room therefore adds two commands to the batch.
    for (const char* deed : {"subscribeLiteral", "publishClientSend"}) {
        commands.push_back(
            {{"command", command}, {"rolename", account}, {"acltype", deed}, {"topic", topic}, {"allow", true}});
    }
}

// Returns nothing if there is no folder or the file can't be read, which turns the chat off.
std::optional<BrokerAccess> ReadAccess(const std::filesystem::path& folder) {
    const auto file = folder / "chat-broker.json";
    const auto text = folder.empty() ? std::nullopt : Engine::ReadFile(file);
    if (!text) return std::nullopt;
    return Engine::FromJson<BrokerAccess>(Engine::ParseJson(*text, file.string()));
}

}  // namespace

struct LocalChatRooms::Rooms : Engine::Object {
    const std::string administrator;
    KeptState<ChatState> state;
    // The broker's listener writes to the state, so the broker is declared after it: it is created
    // later and destroyed earlier.
    ChatBroker broker;

    Rooms(const BrokerAccess& access, const std::filesystem::path& folder)
        : administrator("Basic " + Engine::Base64(access.userName + ":" + access.password)),
          state(folder, "chat.json"),
          broker(access, [this](const std::string& topic, const std::string& payload) { Remember(topic, payload); }) {}

    void Remember(const std::string& topic, const std::string& payload) {
        Said said;
        try {
            said = Engine::FromJson<Said>(payload);
        } catch (const Engine::JsonError&) {
            return;  // not a chat message
        }
        // The topic under which the message arrived replaces whatever the sender wrote into the
        // JSON.
        said.topic = topic;
        std::vector<Said>& messages = state->history[topic];
        messages.push_back(std::move(said));
        // One message is added at a time, so removing one is enough: the 201st pushes out the
        // first.
        if (messages.size() > LongestHistory) messages.erase(messages.begin());
        state.Save();
    }

    Task<> KeepUp();
    Task<> EndRights();
    Task<HttpAnswer> Register(std::string account, std::string password, bool mayChange);
    Task<HttpAnswer> Authorize(std::string account, std::vector<std::string> topics, int64_t until);
    Task<HttpAnswer> Unauthorize(std::string account, std::vector<std::string> topics);
};

/// Stays connected even without requests, to receive what players write, and ends expired access.
Task<> LocalChatRooms::Rooms::KeepUp() {
    std::string problem;
    for (;;) {
        std::string now;
        try {
            co_await broker.Connect();
            co_await EndRights();
        } catch (const std::exception& error) {
            now = error.what();
        }
        // A lasting problem is logged once, not every second. A look without problems clears the
        // text, so the same problem is logged again if it returns later.
        if (now != problem && !now.empty()) Engine::Log(Engine::LogLevel::Warning, "The chat doesn't work: " + now);
        problem = now;
        co_await Engine::Delay(BetweenLooks);
    }
}

/// Takes access to rooms from players whose time is up.
Task<> LocalChatRooms::Rooms::EndRights() {
    // Accounts and topics are copied because requests can change the rights while this task waits
    // for the broker.
    std::vector<std::pair<std::string, std::string>> ended;
    std::vector<Json> commands;
    for (const auto& [account, topics] : state->rights) {
        for (const auto& [topic, until] : topics) {
            // The end itself no longer counts as access: with an end of 1000, access is over when
            // the clock shows 1000. History draws the line at the same second.
            if (until > SecondsNow()) continue;
            ended.emplace_back(account, topic);
            AddRightCommands(commands, "removeRoleACL", account, topic);
        }
    }
    if (ended.empty()) co_return;
    // If this fails, the exception skips the removal below. The entries stay, and the next look
    // sends the commands again.
    co_await broker.Command(std::move(commands));
    for (const auto& [account, topic] : ended) {
        auto& topics = state->rights[account];
        const int64_t* until = topics.Find(topic);
        if (until && *until <= SecondsNow()) topics.erase(topic);  // otherwise access was renewed meanwhile
    }
    state.Save();
}

// The parameters are copies because the task goes on after Admit has returned and its local
// strings are gone.
Task<HttpAnswer> LocalChatRooms::Rooms::Register(std::string account, std::string password, bool mayChange) {
    // If a player's role changes, the broker closes their connection only if it was assigned by a separate command.
    std::vector<Json> commands{{{"command", "createRole"}, {"rolename", account}},
                               {{"command", "createClient"}, {"username", account}, {"password", password}},
                               {{"command", "addClientRole"}, {"username", account}, {"rolename", account}}};
    // Only one command decides about the answer; errors of the others, such as for a role that
    // already exists, are ignored. For a player it is "createClient" at index 1, so a known
    // account gives 409 and keeps its password. For the administrator it is index 3, the
    // "setClientPassword" added below, which works for new and known accounts alike.
    const size_t decisive = mayChange ? commands.size() : 1;
    if (mayChange) {
        commands.push_back({{"command", "setClientPassword"}, {"username", account}, {"password", password}});
    }
    const std::vector<std::string> problems = co_await broker.Command(std::move(commands));
    co_return problems.at(decisive).empty() ? Reply(Json::object()) : Refuse(409, "the player is known");
}

Task<HttpAnswer> LocalChatRooms::Rooms::Authorize(std::string account, std::vector<std::string> topics, int64_t until) {
    // The role may be missing if the player hasn't registered yet. Creating it here lets access be
    // given before registration.
    std::vector<Json> commands{{{"command", "createRole"}, {"rolename", account}}};
    for (const std::string& topic : topics) {
        // The end is recorded and saved before the broker is asked. Whatever becomes of the
        // commands, EndRights will find the entry and take the rights back in time.
        state->rights[account][topic] = until;
        AddRightCommands(commands, "addRoleACL", account, topic);
    }
    state.Save();
    // The broker reports an error for rights that the player already has. It doesn't matter.
    co_await broker.Command(std::move(commands));
    co_return Reply(Json::object());
}

Task<HttpAnswer> LocalChatRooms::Rooms::Unauthorize(std::string account, std::vector<std::string> topics) {
    if (auto* rights = state->rights.Find(account)) {
        for (const std::string& topic : topics) {
            // An end of 0 has always passed, so History refuses the player at once and EndRights
            // removes the rights. If the broker can't be reached now, KeepUp repeats the attempt.
            // Rooms that the player was never given are skipped.
            if (int64_t* until = rights->Find(topic)) *until = 0;
        }
    }
    co_await EndRights();
    co_return Reply(Json::object());
}

LocalChatRooms::LocalChatRooms(const std::filesystem::path& folder)
    : rooms([&]() -> std::unique_ptr<Rooms> {
          const auto access = ReadAccess(folder);
          return access ? std::make_unique<Rooms>(*access, folder) : nullptr;
      }()) {
    if (rooms) rooms->KeepUp();
}

// Defined here because the header only declares Rooms, and deleting it needs the whole type.
LocalChatRooms::~LocalChatRooms() = default;

std::optional<HttpAnswer> LocalChatRooms::Answer(const ServiceCall& call) {
    // Paths of other shapes get no answer here. The pattern fixes the positions that Admit reads:
    // the game at 3, the player at 5 and the deed at 6.
    const bool admits = call.Is("api/*/game/*/player/*/*");
    if (!admits && !call.Is("v2/history/*/*/*/*/**")) return std::nullopt;
    if (!rooms) return Refuse(404, "chat-broker.json names no broker");
    return admits ? Admit(call) : History(call);
}

HttpAnswer LocalChatRooms::Admit(const ServiceCall& call) const {
    const std::string &game = call.path[3], &player = call.path[5], &deed = call.path[6];
    const std::string account = game + ":" + player;
    const bool isAdministrator = call.http.Header("Authorization") == rooms->administrator;
    if (call.http.method != "PUT" || game.empty() || player.empty()) return Refuse(404, "no such route");
    // Registering is the only deed open to players, and only for their own account. The others
    // need the administrator's login.
    if (deed == "register") {
        if (!isAdministrator && call.player.empty()) return Refuse(401, "wrong player or token");
        if (!isAdministrator && call.player != player) return Refuse(403, "another player");
        const std::string password = TextOf(call.body, "password");
        if (password.empty()) return Refuse(400, "no password");
        return {.later = rooms->Register(account, password, isAdministrator)};
    }
    if (!isAdministrator) return Refuse(401, "wrong service account");
    const Json names = call.body.value("rooms", Json::array());
    std::vector<std::string> topics;
    for (const Json& name : names) {
        const std::string room = name.is_string() ? name.get<std::string>() : "";
        // "+" and "#" are wildcards in MQTT, so a name with one of them could stand for many
        // rooms. One bad name refuses the whole request before any right is given.
        if (room.empty() || room.find_first_of("+#") != std::string::npos) return Refuse(400, "no room's name");
        topics.push_back(TopicOf(game, room));
    }
    const Json until = call.body.value("expiresAt", Json());
    // "authorize" without a whole number as its end falls through to the refusal below, as unknown
    // deeds do. "unauthorize" needs no end.
    if (deed == "authorize" && until.is_number_integer()) {
        return {.later = rooms->Authorize(account, topics, until.get<int64_t>())};
    }
    if (deed != "unauthorize") return Refuse(400, "no expiry");
    return {.later = rooms->Unauthorize(account, topics)};
}

HttpAnswer LocalChatRooms::History(const ServiceCall& call) const {
    if (call.player.empty()) return Refuse(401, "wrong player or token");
    std::string topic;
    // The rest of the path is the topic: "v2/history/chat/g/room/r" gives "chat/g/room/r", with
    // the game at index 3.
    for (size_t i = 2; i < call.path.size(); ++i) topic += (topic.empty() ? "" : "/") + call.path[i];
    const auto* rights = rooms->state->rights.Find(call.path[3] + ":" + call.player);
    const int64_t* until = rights ? rights->Find(topic) : nullptr;
    if (!until || *until <= SecondsNow()) return Refuse(403, "not let into this room");
    const auto from = QueryNumber(call.http, "from", 0);
    // This is a copy, so the filters below don't shorten the stored history.
    std::vector<Said> said = rooms->state->history[topic];
    std::erase_if(said, [from](const Said& message) { return message.timestamp < from; });
    // The newest messages are kept. With 120 messages and a limit of 50, the first 70 are erased;
    // a negative limit gives none, and one above 120 gives all.
    const int64_t most = std::clamp<int64_t>(QueryNumber(call.http, "limit", 50), 0, int64_t(said.size()));
    said.erase(said.begin(), said.end() - most);
    return Reply(Engine::ToJson(said));
}

}  // namespace Stratolance
