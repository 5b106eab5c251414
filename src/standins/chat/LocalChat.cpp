#include "standins/chat/LocalChat.h"

#include <algorithm>
#include <iterator>

#include "engine/base/Crypto.h"
#include "engine/base/Expression.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/base/Time.h"
#include "engine/base/Uuid.h"
#include "engine/world/World.h"

namespace Stratolance {

using MqttLib::MessageType;
using MqttLib::MqttConnectionResponse;
using MqttLib::MqttMessage;

namespace {

constexpr size_t MostRooms = 1000, MostRoomsOfOne = 16, LongestFromPlayer = 16 * 1024;
constexpr size_t MostUnsent = 1 << 20;
constexpr int64_t UserMessage = 1, PartyInvitation = 200;
constexpr std::string_view Everybody = "general";
/// Time that games have to enter a room after it was opened or renamed.
constexpr int64_t SecondsToEnter = 60;

/// Removes characters with which a message could disturb others: line breaks, invisible ones that change the writing
/// direction, and heaps of accents.
std::string ForOthers(const std::string& text) {
    static const Engine::Expression breaks(R"([\p{Cc}\p{Zl}\p{Zp}]+)"), hidden(R"(\p{Bidi_Control}+)"),
        heaps(R"((\p{M}{4})\p{M}+)");
    return heaps.Replace(hidden.Replace(breaks.Replace(Engine::ValidUtf8(text), " "), ""), "$1");
}

/// True for messages from the server, such as who has joined, and false for those that players wrote.
bool IsNews(const ChatEntry& entry) {
    return entry.payload.find(R"("player":{)") == std::string::npos;  // quotes in players' texts are escaped
}

}  // namespace

struct LocalChat::Visitor {
    Visitor(std::unique_ptr<Engine::AcceptedStream> accepted, Engine::Turns& turns, int64_t now)
        : stream(std::move(accepted)), line(turns.Open(stream->Address())), since(now), lastHeard(now) {}

    void Send(const MqttMessage& message) { unsent += Serialise(message); }

    const std::unique_ptr<Engine::AcceptedStream> stream;
    const std::shared_ptr<Engine::Turns::Line> line;
    const int64_t since;
    MqttLib::MessageReader reader{LongestFromPlayer};
    std::string unsent;
    /// Empty until the visitor has logged in.
    std::string playerId, password;
    std::set<std::string> rooms;
    /// Messages that exceed the visitor's limit. They are published later.
    std::deque<MqttMessage> waiting;
    int64_t lastHeard, longestSilence = 0;  // seconds
    int unanswered = 0;
    bool leaving = false;
};

LocalChat::LocalChat(Options chosen, IChatGuests& guests, Budget& budget)
    : options(std::move(chosen)),
      guests(guests),
      budget(budget),
      port(options.address, options.port, options.identity),
      history(
          options.address, options.historyPort, [this](const Engine::HttpCall& call) { return AnswerHistory(call); },
          options.identity, 0) {}

LocalChat::~LocalChat() = default;

void LocalChat::Update() {
    Accept();
    for (auto& visitor : visitors) {
        Receive(visitor);
        while (!visitor->waiting.empty() && MayWrite(*visitor, visitor->waiting.front())) {
            PublishFromPlayer(*visitor, visitor->waiting.front());
            visitor->waiting.pop_front();
        }
    }
    const int64_t now = guests.UnixNow();
    std::erase_if(rooms, [&](auto& entry) { return now >= entry.second.keptUntil && IsEmpty(entry.first); });
    for (auto& visitor : visitors) Write(*visitor);
    visitors.remove_if([](auto& visitor) { return visitor->leaving; });
}

std::vector<pollfd> LocalChat::Files() const {
    std::vector<pollfd> files{{port.File(), POLLIN, 0}};
    for (auto& visitor : visitors) {
        files.push_back({visitor->stream->File(), short(visitor->unsent.empty() ? POLLIN : POLLIN | POLLOUT), 0});
    }
    return files;
}

// Visitors

void LocalChat::Accept() {
    for (int come = 0; come < Engine::ListeningPort::MostAtOnce; ++come) {
        auto stream = port.Accept();
        if (!stream) return;
        if (visitors.size() >= budget.Limits().chatters && !MakeRoom(stream->Address())) {
            WarnOfLimit(budget, "--chatters", budget.Limits().chatters,
                        "A player can't enter the chat, because it is full");
            continue;
        }
        visitors.push_back(std::make_shared<Visitor>(std::move(stream), *turns, guests.UnixNow()));
    }
}

bool LocalChat::MakeRoom(const std::string& newcomer) {
    std::vector<Engine::TakenPlace> places;
    for (auto& visitor : visitors) places.push_back({visitor->stream->Address(), !visitor->playerId.empty()});
    const auto leaving = Engine::WhoGivesWayTo(newcomer, places);
    if (leaving) visitors.erase(std::next(visitors.begin(), ptrdiff_t(*leaving)));
    return leaving.has_value();
}

void LocalChat::TakeMessages(const VisitorPtr& visitor) {
    constexpr int MostUnanswered = 20;
    while (visitor->unanswered < MostUnanswered) {
        auto message = visitor->reader.Next();
        if (!message) return;
        ++visitor->unanswered;
        turns->Add(visitor->line, [this, weak = std::weak_ptr(visitor), message = std::move(*message)]() mutable {
            const VisitorPtr from = weak.lock();
            if (!from || from->leaving) return;
            --from->unanswered;
            Answer(*from, message);
        });
    }
}

void LocalChat::Receive(const VisitorPtr& visitor) {
    try {
        if (visitor->unanswered == 0) TakeMessages(visitor);  // messages that had to wait
        if (visitor->unanswered > 0 || !ReceiveBytes(*visitor)) return;
        TakeMessages(visitor);
    } catch (const MqttLib::MqttException& error) {
        Engine::Log(Engine::LogLevel::Warning, std::string("A chat client sent an invalid message: ") + error.what());
        visitor->leaving = true;
    }
}

bool LocalChat::ReceiveBytes(Visitor& visitor) {
    constexpr int64_t TimeToLogIn = 10;
    char bytes[16 * 1024];
    const ssize_t count = visitor.stream->Receive(bytes, sizeof bytes);
    const bool isQuiet = count < 0 && (errno == EAGAIN || errno == EINTR);
    // A game that is stepped by hand may be slow. This clock then stands still, too, so the visitor isn't late.
    const int64_t now = guests.UnixNow();
    const bool isStranger = visitor.playerId.empty();
    visitor.leaving |= (isStranger && now - visitor.since > TimeToLogIn) || (count <= 0 && !isQuiet) ||
                       (isQuiet && !isStranger && now - visitor.lastHeard > visitor.longestSilence);
    if (isQuiet || visitor.leaving) return false;
    visitor.lastHeard = now;
    visitor.reader.Add({bytes, size_t(count)});
    return true;
}

void LocalChat::Write(Visitor& visitor) {
    if (!visitor.unsent.empty()) {
        const ssize_t count = visitor.stream->Send(visitor.unsent);
        if (count > 0) visitor.unsent.erase(0, size_t(count));
        if (count < 0 && errno != EAGAIN && errno != EINTR) visitor.leaving = true;
    }
    if (visitor.unsent.size() > MostUnsent) visitor.leaving = true;
}

void LocalChat::Answer(Visitor& visitor, MqttMessage& message) {
    if (message.msgType == MessageType::CONNECT) {
        const MqttConnectionResponse response = LogIn(visitor, message.login);
        visitor.Send({.msgType = MessageType::CONNACK, .response = response});
        if (response != MqttConnectionResponse::Accepted) Write(visitor), visitor.leaving = true;
        return;
    }
    if (visitor.playerId.empty()) return void(visitor.leaving = true);
    switch (message.msgType) {
        case MessageType::SUBSCRIBE:
            if (message.subscriptions.size() > MostRoomsOfOne) return void(visitor.leaving = true);
            for (auto& [topic, quality] : message.subscriptions) {
                quality = MqttLib::QoS::BestEfforts;
                const std::string room = RoomOf(topic);
                if (room.empty() || visitor.rooms.size() >= MostRoomsOfOne) continue;
                if (rooms.size() >= MostRooms) std::erase_if(rooms, [&](auto& one) { return IsEmpty(one.first); });
                if (rooms.size() >= MostRooms && !rooms.contains(room)) continue;
                if (!guests.MayEnter(visitor.playerId, room)) continue;
                Enter(room);
                visitor.rooms.insert(room);
            }
            message.msgType = MessageType::SUBACK;
            message.msgQos = MqttLib::QoS::BestEfforts;
            return visitor.Send(message);
        case MessageType::UNSUBSCRIBE:
            for (auto& one : message.subscriptions) visitor.rooms.erase(RoomOf(one.topic));
            return visitor.Send({.msgType = MessageType::UNSUBACK, .messageID = message.messageID});
        case MessageType::PUBLISH:
            if (message.msgQos == MqttLib::QoS::AtLeastOnce) {
                visitor.Send({.msgType = MessageType::PUBACK, .messageID = message.messageID});
            }
            return PublishOrQueue(visitor, message);
        case MessageType::PINGREQ:
            return visitor.Send({.msgType = MessageType::PINGRESP});
        case MessageType::DISCONNECT:
            return void(visitor.leaving = true);
        default:
            return;
    }
}

MqttConnectionResponse LocalChat::LogIn(Visitor& visitor, const MqttLib::MqttLogin& login) {
    const std::string& playerId = login.clientId;
    if (!visitor.playerId.empty() || playerId.empty()) return MqttConnectionResponse::IdentifierRejected;
    if (login.username != options.prefix + ":" + playerId || !guests.LetsIn(playerId, login.password)) {
        return MqttConnectionResponse::BadUsernameOrPassword;
    }
    for (auto& other : visitors) {
        if (other->playerId == playerId) other->leaving = true;
    }
    visitor.playerId = playerId;
    turns->CountFor(playerId);
    visitor.password = login.password;
    visitor.longestSilence = std::clamp<int64_t>(login.keepAlive * 3 / 2, 10, 600);
    return MqttConnectionResponse::Accepted;
}

/// Publishes a message, or lets it wait if the player writes too quickly. Only if too many are waiting is it dropped.
void LocalChat::PublishOrQueue(Visitor& visitor, const MqttMessage& sent) {
    constexpr size_t MostWaiting = 10;
    if (!visitor.rooms.contains(RoomOf(sent.topic))) return;
    if (visitor.waiting.empty() && MayWrite(visitor, sent)) return PublishFromPlayer(visitor, sent);
    if (visitor.waiting.size() < MostWaiting) visitor.waiting.push_back(sent);
}

/// Publishes a player's message. The profile beside it comes from the server, not from the player.
void LocalChat::PublishFromPlayer(Visitor& visitor, const MqttMessage& sent) {
    const std::string room = RoomOf(sent.topic);
    if (!visitor.rooms.contains(room) || !guests.MayEnter(visitor.playerId, room)) return;
    Engine::Json message;
    try {
        message = Engine::ParseJson(sent.payload);
    } catch (const Engine::JsonError&) {
        return;
    }
    Engine::Json player = guests.Describe(visitor.playerId);
    if (!message.is_object() || player.is_null()) return;
    const auto textOf = [&](const char* name) {
        const auto member = message.find(name);
        return member != message.end() && member->is_string() ? member->get<std::string>() : std::string();
    };
    const auto type = message.find("type");
    const bool invites = type != message.end() && *type == PartyInvitation;
    const std::string text = ForOthers(textOf("message"));
    if (invites ? player["partyID"] == "" : Engine::Trim(text).empty()) return;
    if (Engine::Utf16Length(text) > options.longestText) return;
    // Anybody who knows the party's code can join, so only invitations contain it.
    if (!invites) player["partyID"] = "";
    const int64_t now = guests.UnixNow();
    Publish(room,
            {{"type", invites ? PartyInvitation : UserMessage},
             {"player", std::move(player)},
             {"message", invites ? "" : text}},
            now);
}

bool LocalChat::MayWrite(const Visitor& visitor, const MqttMessage& message) {
    const std::string& address = visitor.stream->Address();
    const bool isPublic = RoomOf(message.topic).starts_with(Everybody);
    const auto ofAddress = isPublic ? &ServerLimits::publicMessagesOfAddress : &ServerLimits::chatMessagesOfAddress;
    return budget.IsLeft(ofAddress, address) && budget.Allows(&ServerLimits::chatMessages, visitor.playerId) &&
           budget.Allows(ofAddress, address);
}

// Rooms

bool LocalChat::IsEmpty(const std::string& room) const {
    return std::ranges::none_of(visitors, [&](auto& one) { return one->rooms.contains(room); });
}

std::string LocalChat::RoomOf(const std::string& topic) const {
    const std::string base = "chat/" + options.prefix + "/room/";
    if (!topic.starts_with(base) || topic.find_first_of("+#") != std::string::npos) return {};
    return topic.substr(base.size());
}

/// Returns a room and opens it if necessary. A new room starts with its stored messages.
LocalChat::Room& LocalChat::Enter(const std::string& name) {
    const auto [room, isNew] = rooms.try_emplace(name);
    if (!isNew) return room->second;
    std::ranges::move(guests.Recall(name), std::back_inserter(room->second.entries));
    room->second.keptUntil = guests.UnixNow() + SecondsToEnter;
    return room->second;
}

void LocalChat::Announce(const std::string& room, Engine::Json message) {
    Enter(room);  // also without visitors, because those who come later can read it
    Publish(room, std::move(message), guests.UnixNow());
}

void LocalChat::Rename(const std::string& room, const std::string& newName) {
    auto moved = rooms.extract(room);
    if (!moved) return;
    moved.key() = newName;
    moved.mapped().keptUntil = guests.UnixNow() + SecondsToEnter;
    rooms.insert(std::move(moved));
}

void LocalChat::SendAway(const std::function<bool(const std::string&, const std::string&)>& isUnwanted) {
    for (auto& visitor : visitors) visitor->leaving |= isUnwanted(visitor->playerId, visitor->stream->Address());
}

void LocalChat::Publish(const std::string& name, Engine::Json message, int64_t when) {
    // Games sort messages of the same second by id, and show only one if two have the same id. So the server sets the
    // ids, not the players.
    lastIdTime = std::max(lastIdTime + 1, when * 1000);
    message["id"] = Engine::NewUuid(lastIdTime);
    message["blocked"] = false;
    message["timestamp"] = when;
    message["gameID"] = options.prefix;
    Room& room = rooms[name];
    room.entries.push_back({Engine::JsonText(message), when});
    guests.Keep(name, room.entries.back());
    const MqttMessage publication{.msgType = MessageType::PUBLISH,
                                  .topic = "chat/" + options.prefix + "/room/" + name,
                                  .payload = room.entries.back().payload};
    for (auto& visitor : visitors) {
        if (!visitor->rooms.contains(name)) continue;
        // The player may have left the clan or the party since they entered the room.
        if (guests.MayEnter(visitor->playerId, name)) {
            visitor->Send(publication);
        } else {
            visitor->rooms.erase(name);
        }
    }
    Trim(name, room);
}

void LocalChat::Trim(const std::string& name, Room& room) {
    const ServerLimits& limits = budget.Limits();
    const auto isFromPlayer = [](const ChatEntry& entry) { return !IsNews(entry); };
    const std::pair<bool (*)(const ChatEntry&), size_t> kinds[] = {{IsNews, limits.keptNews},
                                                                   {isFromPlayer, limits.keptMessages}};
    for (const auto& [isOfThem, most] : kinds) {
        for (auto count = size_t(std::ranges::count_if(room.entries, isOfThem)); count > most; --count) {
            const auto oldest = std::ranges::find_if(room.entries, isOfThem);
            guests.Forget(name, *oldest);
            room.entries.erase(oldest);
        }
    }
}

Engine::HttpAnswer LocalChat::AnswerHistory(const Engine::HttpCall& call) {
    constexpr std::string_view Base = "/history/";
    const std::string room = call.path.starts_with(Base) ? RoomOf(call.path.substr(Base.size())) : "";
    const auto asks = [&](const VisitorPtr& one) {
        const std::string login = options.prefix + ":" + one->playerId + ":" + one->password;
        return !one->playerId.empty() && call.Header("Authorization") == "Basic " + Engine::Base64(login);
    };
    const auto present = std::ranges::find_if(visitors, asks);
    if (present == visitors.end() || !(*present)->rooms.contains(room)) return {.status = 403, .body = "[]"};
    turns->CountFor((*present)->playerId);
    const auto& entries = rooms[room].entries;
    const int64_t limit = std::max<int64_t>(Engine::ParseInteger<int64_t>(call.Query("limit")).value_or(40), 0);
    const auto isHidden = [&](const ChatEntry& entry) {
        if (IsNews(entry)) return false;
        const Engine::Json message = Engine::ParseJson(entry.payload);
        return guests.Hides(message.at("player").at("publicID").get<std::string>(), entry.timestamp);
    };
    Engine::Json answer = Engine::Json::array();
    for (auto entry = entries.rbegin(); entry != entries.rend() && int64_t(answer.size()) < limit; ++entry) {
        if (isHidden(*entry)) continue;
        answer.push_back({{"payload", entry->payload},
                          {"topic", "chat/" + options.prefix + "/room/" + room},
                          {"timestamp", Engine::DateTime::FromUnixSeconds(entry->timestamp).ToString("o")}});
    }
    return {.body = Engine::JsonText(answer)};
}

}  // namespace Stratolance
