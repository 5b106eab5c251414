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

/// A message as JSON, and when it was said, in Unix seconds.
struct ChatEntry {
    std::string payload;
    int64_t timestamp = 0;
};

/// Who plays, for the chat to ask.
class IChatGuests {
public:
    virtual ~IChatGuests() = default;

    /// As others see him, with the code of his party; null for one who may not write.
    virtual Engine::Json Describe(const std::string& playerId) = 0;
    /// He is here now, and this is the password that he got with his login.
    virtual bool LetsIn(const std::string& playerId, const std::string& password) = 0;
    /// Of the rooms, whose names follow the prefix.
    virtual bool MayEnter(const std::string& playerId, const std::string& room) = 0;
    /// Returns somebody whom nobody plays and who could talk in the room at that time, in Unix seconds. Null if there
    /// was nobody.
    virtual Engine::Json SomebodyIn(const std::string& room, int64_t when) = 0;
    virtual int64_t UnixNow() = 0;

    // What was said is there again after the chat's end, if somebody keeps it

    virtual void Keep(const std::string& room, const ChatEntry& entry) { (void)room, (void)entry; }
    /// Deletes an entry for which the room has no space any more.
    virtual void Forget(const std::string& room, const ChatEntry& entry) { (void)room, (void)entry; }
    /// The oldest first.
    virtual std::vector<ChatEntry> Recall(const std::string& room) {
        (void)room;
        return {};
    }
};

/// The chat of everybody who plays on one server: a small MQTT broker and the service that tells what was said
/// before. What players claim of themselves doesn't count: the chat asks for it. It belongs to one world, where it does
/// what they ask when they have their turn.
class LocalChat {
public:
    struct Options {
        std::string address = "127.0.0.1";
        /// 0 takes a free one.
        uint16_t port = 0, historyPort = 0;
        /// Encrypts everything.
        std::shared_ptr<const Engine::ServerIdentity> identity;
        /// Of all topics and of the players' names here.
        std::string prefix = "stratolance";
        size_t longestText = 200;
        /// What is said by itself, by language; "" for all.
        std::map<std::string, std::vector<std::string>> smallTalk;
    };

    /// Throws when a port can't be had.
    LocalChat(Options options, IChatGuests& guests, Budget& budget);
    ~LocalChat();

    uint16_t Port() const { return port.Port(); }
    std::string HistoryUrl() const;

    /// Moves everything: several times a second, and whenever poll() tells that one of the files is ready.
    void Update();
    std::vector<pollfd> Files() const;
    /// Something has happened there: a message without what all have.
    void Announce(const std::string& room, Engine::Json message);
    /// Moves what was said to a room with another name. The visitors have to enter it themselves.
    void Rename(const std::string& room, const std::string& newName);
    /// Those of whom it is true. His id is empty before he has logged in.
    void SendAway(const std::function<bool(const std::string& playerId, const std::string& address)>& isUnwanted);

private:
    struct Visitor;
    using VisitorPtr = std::shared_ptr<Visitor>;
    using Visitors = std::list<VisitorPtr>;
    struct Room {
        std::deque<ChatEntry> entries;  // the oldest first
        /// When somebody speaks there by himself.
        int64_t nextTalk = 0;
        /// Before a line comes again all others have been said.
        std::vector<std::string> unsaid;
    };

    void Accept();
    /// False when there is none.
    bool MakeRoom(const std::string& newcomer);
    void Receive(const VisitorPtr& visitor);
    /// False when nothing has come, or he leaves.
    bool ReceiveBytes(Visitor& visitor);
    /// What has arrived whole, as much as may wait for its turn.
    void TakeMessages(const VisitorPtr& visitor);
    void Answer(Visitor& visitor, MqttLib::MqttMessage& message);
    MqttLib::MqttConnectionResponse LogIn(Visitor& visitor, const MqttLib::MqttLogin& login);
    void Take(Visitor& visitor, const MqttLib::MqttMessage& message);
    void Say(Visitor& visitor, const MqttLib::MqttMessage& message);
    void Write(Visitor& visitor);
    bool MayWrite(const Visitor& visitor, const MqttLib::MqttMessage& message);

    /// Without the prefix; empty for what is no room.
    std::string RoomOf(const std::string& topic) const;
    Room& Enter(const std::string& room);
    bool IsEmpty(const std::string& room) const;
    void Talk(const std::string& room, int64_t when);
    std::string NextLine(Room& room, const std::vector<std::string>& lines) const;
    void Publish(const std::string& room, Engine::Json message, int64_t when);
    /// Forgets the oldest entries that are too many. News and what players write don't push each other out.
    void Trim(const std::string& name, Room& room);
    Engine::HttpAnswer AnswerHistory(const Engine::HttpCall& call);

    const Options options;
    IChatGuests& guests;
    Budget& budget;
    const std::shared_ptr<Engine::Turns> turns = Engine::Turns::Current();
    Engine::ListeningPort port;
    Visitors visitors;  // who came first stands first
    std::map<std::string, Room> rooms;
    int64_t lastIdTime = 0;        // Unix milliseconds
    Engine::HttpListener history;  // last: its calls use the rest
};

}  // namespace Stratolance
