#pragma once

#include <deque>
#include <list>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include <poll.h>

#include "engine/base/Json.h"
#include "engine/net/HttpListener.h"
#include "engine/net/Turns.h"
#include "libs/mqtt/MqttMessage.h"
#include "standins/limits/Budget.h"

namespace Stratolance {

/// A chat message in JSON, and its time in Unix seconds.
struct ChatEntry {
    std::string payload;
    int64_t timestamp = 0;
};

/// Provides the chat with the players' profiles and permissions, and stores its messages.
class IChatGuests {
public:
    virtual ~IChatGuests() = default;

    /// Returns the player's profile as others see it, with the code of their party. Null if the player may not write.
    virtual Engine::Json Describe(const std::string& playerId) = 0;
    /// True if the player is connected to the game's server, and got this chat password from it.
    virtual bool LetsIn(const std::string& playerId, const std::string& password) = 0;
    /// True if the player may enter the room. Its name is the part of its MQTT topic after "room/".
    virtual bool MayEnter(const std::string& playerId, const std::string& room) = 0;
    virtual int64_t UnixNow() = 0;
    /// True if the history leaves out what the player wrote at this time, in Unix seconds. By default, it contains all
    /// messages.
    virtual bool Hides(const std::string& playerId, int64_t time) {
        (void)playerId, (void)time;
        return false;
    }

    // Storage of messages, so that they survive a restart. By default nothing is stored.

    virtual void Keep(const std::string& room, const ChatEntry& entry) { (void)room, (void)entry; }
    /// Deletes an entry because the room has too many.
    virtual void Forget(const std::string& room, const ChatEntry& entry) { (void)room, (void)entry; }
    /// Returns the room's entries, the oldest first.
    virtual std::vector<ChatEntry> Recall(const std::string& room) {
        (void)room;
        return {};
    }
};

/// The chat for all players on one server: a small MQTT broker, and an HTTP service that returns earlier messages. It
/// takes the sender's profile from IChatGuests, not from the message, so nobody can pretend to be somebody else. It
/// answers requests during the frames of the Engine::World in which it was created.
class LocalChat {
public:
    struct Options {
        /// IP address to listen on.
        std::string address = "127.0.0.1";
        /// 0 takes a free port.
        uint16_t port = 0, historyPort = 0;
        /// Encrypts all connections. If null, connections aren't encrypted.
        std::shared_ptr<const Engine::ServerIdentity> identity;
        /// Name of the game in all topics and user names.
        std::string prefix = "stratolance";
        size_t longestText = 200;
    };

    /// Throws if a port can't be opened.
    LocalChat(Options options, IChatGuests& guests, Budget& budget);
    ~LocalChat();

    uint16_t Port() const { return port.Port(); }
    uint16_t HistoryPort() const { return history.Port(); }

    /// Receives and sends messages. Call it several times a second, and whenever poll() reports that one of Files() is
    /// ready.
    void Update();
    std::vector<pollfd> Files() const;
    /// Posts news in a room, such as who has joined a clan. Adds the fields that all messages have, such as id and
    /// time.
    void Announce(const std::string& room, Engine::Json message);
    /// Moves the messages of a room to a room with another name. Visitors don't move with them; their games have to
    /// enter the new room.
    void Rename(const std::string& room, const std::string& newName);
    /// Disconnects all visitors for whom the function returns true. The player's id is empty before the login.
    void SendAway(const std::function<bool(const std::string& playerId, const std::string& address)>& isUnwanted);

private:
    struct Visitor;
    using VisitorPtr = std::shared_ptr<Visitor>;
    using Visitors = std::list<VisitorPtr>;
    struct Room {
        std::deque<ChatEntry> entries;  // the oldest first
        /// Until then, the room is kept although nobody has entered it yet. In Unix seconds.
        int64_t keptUntil = 0;
    };

    void Accept();
    /// Disconnects a visitor to make room for a new connection from this address. Returns false if no visitor has to
    /// give way.
    bool MakeRoom(const std::string& newcomer);
    void Receive(const VisitorPtr& visitor);
    /// Returns false if nothing has arrived, or if the visitor has to leave.
    bool ReceiveBytes(Visitor& visitor);
    /// Queues the messages that have arrived completely. Leaves the rest for later if too many are waiting.
    void TakeMessages(const VisitorPtr& visitor);
    void Answer(Visitor& visitor, MqttLib::MqttMessage& message);
    MqttLib::MqttConnectionResponse LogIn(Visitor& visitor, const MqttLib::MqttLogin& login);
    void PublishOrQueue(Visitor& visitor, const MqttLib::MqttMessage& message);
    void PublishFromPlayer(Visitor& visitor, const MqttLib::MqttMessage& message);
    void Write(Visitor& visitor);
    /// True if the limits allow the player another message. Counts that message.
    bool MayWrite(const Visitor& visitor, const MqttLib::MqttMessage& message);

    /// Returns the room's name without the prefix. Empty if the topic isn't a room.
    std::string RoomOf(const std::string& topic) const;
    Room& Enter(const std::string& room);
    bool IsEmpty(const std::string& room) const;
    void Publish(const std::string& room, Engine::Json message, int64_t when);
    /// Deletes the oldest entries if there are too many. News and players' messages are counted separately, so that
    /// neither displaces the others.
    void Trim(const std::string& name, Room& room);
    Engine::HttpAnswer AnswerHistory(const Engine::HttpCall& call);

    const Options options;
    IChatGuests& guests;
    Budget& budget;
    const std::shared_ptr<Engine::Turns> turns = Engine::Turns::Current();
    Engine::ListeningPort port;
    Visitors visitors;  // in the order of their arrival
    std::map<std::string, Room> rooms;
    int64_t lastIdTime = 0;        // Unix milliseconds
    Engine::HttpListener history;  // declared last, because its callbacks use the other members
};

}  // namespace Stratolance
