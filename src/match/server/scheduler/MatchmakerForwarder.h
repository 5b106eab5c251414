#pragma once

#include "match/server/requests/RequestQueue.h"
#include "match/server/scheduler/StatusForwarder.h"

namespace Stratolance::Match {

/// Reports the room's status to the matchmaker, which never shuts a room down. Does nothing if its URL is empty.
class MatchmakerForwarder : public IForwarder {
public:
    bool Terminate() const override { return false; }
    void Initialize() override {}
    void Ping() override {}
    void SetOccupied() override { Send("startMatch"); }
    void SetReady() override { Send("resyncRoom"); }
    void SetTerminated() override { Send("deregisterRoom"); }

private:
    struct RequestMetadata {
        std::string host, region;
        void Describe(Engine::Fields& fields) { fields("host", host)("region", region); }
    };
    struct Request {
        std::string id, gameId, roomType;
        RequestMetadata metadata;
        void Describe(Engine::Fields& fields) {
            fields("id", id)("gameId", gameId)("roomType", roomType)("metadata", metadata);
        }
    };

    void Send(std::string_view operation);

    RequestQueue requests;
};

}  // namespace Stratolance::Match
