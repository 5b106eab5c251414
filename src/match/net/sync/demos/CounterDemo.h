/*
 * Declares the counter component and the two calls that connect its copies. The component holds
 * the number and the label, while the calls carry only a Uid and, on the way back, the new number.
 * Their three Should functions decide where each call runs and whether the server takes it from a
 * client.
 */
#pragma once

#include "engine/ui/text/Text.h"
#include "match/net/sync/SyncBehaviour.h"
#include "match/net/sync/SyncRPC.h"

/// A demo of remote calls: clients ask the server to count up, and the server sends the new number to everyone.
namespace Demos::Source {

/// The counter, on a synchronised object. Buttons call its Handle… functions.
class RPCHandlerComponent : public SyncKit::SyncBehaviour {
public:
    void HandleClientRPC();
    void HandleClientServerRPC();
    void HandleServerRPC();

    void ClientRequestIncrementCountRPC();
    void ServerIncrementCounter();
    void DispatchServerCountSyncRPC();
    // Changes this copy only; ServerIncrementCounter starts the routine that informs the clients.
    void IncrementServer() { SetServerCount(serverCount + 1); }
    void SyncServerCount(int count) { SetServerCount(count); }
    int ServerCount() const { return serverCount; }
    void SetServerCount(int count);

    void Describe(Engine::Fields& fields) override { fields("syncRPCDelay", syncRPCDelay); }
    void OnCreate() override;
    // Writes nothing, so the number is not part of the component's synchronised state.
    // SyncServerCountRPC carries it instead.
    void OnSerialize(SyncKit::Scheme&, bool, uint64_t, std::optional<SyncKit::SyncFilter>&) override {}

private:
    Engine::Routine DelayedDispatchServerCountSyncRPC(float delay);

    Engine::Ref<Engine::Text> serverText;
    int serverCount = 0;
    // Seconds between an increment on the server and the call that reports it.
    float syncRPCDelay = 1;
};

// Goes from a client to the server and runs only there, so the server does not pass it on to other
// clients.
class RequestIncrementCountRPC : public SyncKit::SyncRPC {
public:
    // Leaves the Uid at its default until OnSerialize reads the real one.
    RequestIncrementCountRPC() = default;
    explicit RequestIncrementCountRPC(const SyncKit::Uid& objectUid) : objectUid(objectUid) {}

    void OnSerialize(SyncKit::Scheme& scheme, uint64_t, std::optional<SyncKit::SyncFilter>&) override {
        scheme.Set(objectUid);
    }
    void OnExecute(float delay) override;
    bool ShouldServerExecute() const override { return true; }
    bool ShouldClientExecute() const override { return false; }
    bool ShouldServerAcceptClientRequests() const override { return true; }

private:
    SyncKit::Uid objectUid;
};

// Runs on clients only. SyncServer drops it when a client sends it, before reading its data, so
// clients cannot set each other's numbers.
class SyncServerCountRPC : public SyncKit::SyncRPC {
public:
    SyncServerCountRPC() = default;
    SyncServerCountRPC(const SyncKit::Uid& targetObjectUid, int32_t serverCount)
        : targetObjectUid(targetObjectUid), serverCount(serverCount) {}

    void OnSerialize(SyncKit::Scheme& scheme, uint64_t, std::optional<SyncKit::SyncFilter>&) override {
        scheme.SetAll(targetObjectUid, serverCount);
    }
    void OnExecute(float delay) override;
    bool ShouldServerExecute() const override { return false; }
    bool ShouldClientExecute() const override { return true; }
    bool ShouldServerAcceptClientRequests() const override { return false; }

private:
    SyncKit::Uid targetObjectUid;
    int32_t serverCount = 0;
};

}  // namespace Demos::Source
