/*
 * Joins and leaves chat rooms at the broker depending on whether somebody observes them. The first
 * observer of a room makes Subscribe join it, and the removal of the last one makes Unsubscribe
 * leave it; roomObservers and subscribedRooms record both sides. Joining is asynchronous and other
 * calls may run meanwhile, so Subscribe compares the counter roomsForgotten before and after the
 * wait. Observers are called through Tell, which keeps their standard exceptions from disturbing
 * the client.
 */
#include <algorithm>

#include "engine/base/Text.h"
#include "engine/mqtt/MqttConnection.h"
#include "platform/more/chat/ChatClient.h"

/// The part of ChatClient that manages rooms and their observers.
namespace Harrowen::Platform {

using ChatRequests::Fail;
using Engine::Task;

void ChatClient::Tell(IChatRoomObserver& observer, const char* what,
                      const std::function<void(IChatRoomObserver&)>& call) const {
    const PlatformLogger log = logger;  // a copy, because the observer may destroy the client
    try {
        call(observer);
    } catch (const std::exception& error) {
        log.LogError(std::string("Observer threw exception in ") + what + ": " + error.what());
    }
}

// Does nothing for a room without observers. Each observer is called through Tell, so one that
// throws a standard exception doesn't keep the message from the others.
void ChatClient::TellObservers(const std::string& roomId, const char* what,
                               const std::function<void(IChatRoomObserver&)>& call) const {
    const auto found = roomObservers.find(roomId);
    if (found == roomObservers.end()) return;
    const Engine::Ref<const ChatClient> self = this;
    // The copied shared pointers also keep the observers alive during the loop. An observer that
    // is unsubscribed by an earlier one is therefore still called in this round.
    const auto observers = found->second;  // a copy, because observers may subscribe or unsubscribe during the calls
    for (const auto& observer : observers) {
        if (!self) return;
        Tell(*observer, what, call);
    }
}

// Unlike JoinChatRoom, which returns a failed Result, this method reports failures by throwing. A
// failed join is wrapped as the inner exception, and the observer is then not added.
Task<std::shared_ptr<ChatRoomSubscription>> ChatClient::Subscribe(std::string roomId,
                                                                  std::shared_ptr<IChatRoomObserver> observer,
                                                                  Token token) {
    const std::string operation = "Subscribe";
    if (!observer) {
        throw ChatException(ChatErrorType::InvalidInput, "Observer cannot be null", {},
                            {{"operation", operation}, {"parameter", "observer"}});
    }
    // Trimming serves only this check. A room id with blanks around it is used unchanged.
    if (Engine::Trim(roomId).empty()) {
        throw ChatException(ChatErrorType::InvalidInput, "Room ID cannot be null or empty", {},
                            {{"operation", operation}, {"parameter", "roomId"}});
    }
    if (roomId.find_first_of("+#") != std::string::npos) {  // wildcards would subscribe to the rooms of all players
        throw ChatException(ChatErrorType::InvalidInput, "Room ID cannot contain wildcards", {},
                            {{"operation", operation}, {"parameter", "roomId"}});
    }
    bool hasJoined = false;
    // The condition is tested again after each wait, because another Subscribe may have joined the
    // same room in the meantime.
    while (!subscribedRooms.contains(roomId)) {
        const int before = roomsForgotten;
        const Result<> joined = co_await JoinChatRoom(roomId, token);
        if (!joined.IsSuccessful()) {
            throw ChatException(ChatErrorType::NetworkError,
                                "Failed to automatically join room '" + roomId + "' when subscribing observer",
                                joined.Exception(), {{"operation", operation}, {"roomId", roomId}});
        }
        // If the counter was 4 before the wait and an Unsubscribe raised it to 5, the join may
        // have been undone. The loop then joins again unless the room has been recorded by now.
        if (before != roomsForgotten) continue;  // the broker may have removed the client from this room, too
        // When two calls wait for the same room, only the first to get here inserts it. The second
        // gets false, so its observer isn't told about the join.
        hasJoined = subscribedRooms.insert(roomId).second;
        logger.LogDebug("Automatically joined room '" + roomId + "' via Subscribe");
    }
    auto& observers = roomObservers[roomId];
    // Duplicates are not filtered: an observer added twice is called twice for each message and
    // has to be removed twice.
    observers.push_back(observer);
    logger.LogDebug("Added observer to room '" + roomId + "'. Total observers: " + std::to_string(observers.size()));
    // Created before the observer is told, because the observer may destroy the client during that
    // call, and "this" must not be used afterwards.
    auto place = std::make_shared<ChatRoomSubscription>(this, roomId, observer);
    if (hasJoined) Tell(*observer, "OnRoomJoined", [&](IChatRoomObserver& one) { one.OnRoomJoined(roomId); });
    co_return place;
}

void ChatClient::Unsubscribe(const std::string& roomId, const std::shared_ptr<IChatRoomObserver>& observer) {
    if (!observer) {
        throw ChatException(ChatErrorType::InvalidInput, "Observer cannot be null", {},
                            {{"operation", "Unsubscribe"}, {"parameter", "observer"}});
    }
    const auto found = roomObservers.find(roomId);
    if (found == roomObservers.end()) {
        logger.LogDebug("Attempted to unsubscribe from room '" + roomId + "' but no observers exist");
        return;
    }
    auto& observers = found->second;
    // Removes one entry at most. An observer that isn't in the list changes nothing.
    if (const auto place = std::ranges::find(observers, observer); place != observers.end()) observers.erase(place);
    logger.LogDebug("Removed observer from room '" + roomId +
                    "'. Remaining observers: " + std::to_string(observers.size()));
    if (!observers.empty()) return;
    // This destroys the list behind the reference "observers", which must not be used from here
    // on.
    roomObservers.erase(found);
    if (!subscribedRooms.erase(roomId)) return;
    // Tells a Subscribe that is waiting for a join to check its room again. Both the entry and the
    // counter are updated before the observer is called, so the observer finds the room already
    // forgotten.
    ++roomsForgotten;
    // Not awaited: the observer is told right away, and LeaveChatRoom logs standard exceptions
    // itself.
    LeaveChatRoom(roomId);
    logger.LogDebug("Automatically left room '" + roomId + "' (no more observers)");
    Tell(*observer, "OnRoomLeft", [&](IChatRoomObserver& one) { one.OnRoomLeft(roomId); });
}

Task<Result<>> ChatClient::JoinChatRoom(std::string roomId, Token token) {
    const ChatException::Facts facts{{"operation", "JoinChatRoom"}, {"roomId", roomId}};
    if (!IsConnected() || !connection) {
        co_return Fail(ChatErrorType::NotConnected, "ChatClient is not connected", {}, facts);
    }
    std::exception_ptr failure;
    try {
        // Cancelling the token ends only the wait. The broker may still complete the subscription
        // afterwards.
        co_await ChatRequests::UnlessCancelled(connection->Subscribe(TopicOf(roomId)), std::move(token));
        co_return Result<>::Success();
    } catch (const Engine::TaskCancelled&) {
        co_return Fail(ChatErrorType::OperationCancelled, "Join chat room was cancelled", {}, facts);
    } catch (...) {
        // Also catches exceptions that aren't derived from std::exception; MessageOf gives
        // "unknown" for those.
        failure = std::current_exception();
    }
    logger.LogError("Failed to join chat room " + roomId + " - " + MessageOf(failure));
    co_return Fail(ChatErrorType::NetworkError, "Failed to join chat room " + roomId, failure, facts);
}

// The room id is taken by value, because the coroutine can outlive the string that the caller of
// Unsubscribe passed.
Task<> ChatClient::LeaveChatRoom(std::string roomId) {
    if (!IsConnected() || !connection) co_return;  // the broker has already removed the client from its rooms
    try {
        co_await connection->Unsubscribe(TopicOf(roomId));
    } catch (const Engine::TaskCancelled&) {
        // The connection is gone, so the broker has removed the client as well.
    } catch (const std::exception& error) {
        logger.LogError("Failed to leave chat room " + roomId + " - " + error.what());
    }
}

}  // namespace Harrowen::Platform
