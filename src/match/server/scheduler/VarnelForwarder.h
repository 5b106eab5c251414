/*
 * Adapts the forwarder interface to VarnelClient; the only state it adds is the metadata.
 */
#pragma once

#include "match/server/scheduler/StatusForwarder.h"
#include "match/server/scheduler/VarnelClient.h"

namespace Stratolance::Match {

/// Reports the room's status to the room scheduler.
class VarnelForwarder : public IForwarder {
public:
    bool Terminate() const override { return client.Terminating(); }
    void SetMetadata(std::string json) override {
        // Passes a copy first, because the move below leaves json without a usable value.
        client.SetMetadata(json);
        metadata = std::move(json);
    }
    void Initialize() override;
    void Ping() override { client.Ping(); }
    void SetOccupied() override { client.UpdateStatus(VarnelClient::Status::Occupied); }
    void SetReady() override { client.UpdateStatus(VarnelClient::Status::Ready); }
    void SetTerminated() override { client.UpdateStatus(VarnelClient::Status::Terminated); }

private:
    VarnelClient client;
    // Initialize puts this into the Options it builds, which would otherwise contain the default
    // "{}".
    std::string metadata = "{}";
};

}  // namespace Stratolance::Match
