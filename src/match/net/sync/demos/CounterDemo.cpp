/*
 * Runs a shared counter through two remote calls. A button handler executes
 * RequestIncrementCountRPC, whose OnExecute on the server raises the number there and starts a
 * delayed routine. The routine then executes SyncServerCountRPC, which sets the number on the
 * clients. Both calls find their counter again through the object's Uid.
 */
#include "match/net/sync/demos/CounterDemo.h"

#include "engine/base/Format.h"
#include "engine/world/World.h"
#include "libs/logging/Logger.h"
#include "match/net/sync/SyncManager.h"

namespace Demos::Source {

using Harrowen::Logging::Logger;
using SyncKit::SyncManager;

const Engine::RegisterComponents<RPCHandlerComponent> registered;
static const SyncKit::RegisterRPCs<RequestIncrementCountRPC, SyncServerCountRPC> registeredCalls;

namespace {
// Null if the object is gone or has no counter. Both OnExecute functions then do nothing.
RPCHandlerComponent* CounterOf(const SyncKit::Uid& uid) {
    SyncKit::SyncObject* object = SyncKit::SyncObject::GetByUid(uid);
    return object ? object->Get<RPCHandlerComponent>() : nullptr;
}

// Also logs an error when the answer is no, so callers can simply return.
bool IsServer() {
    if (SyncManager::Current().IsServer()) return true;
    Logger::LogError("Attempting to call Server RPC in non-server section.");
    return false;
}
}  // namespace

// The label is optional; without it the number is still counted but not shown.
void RPCHandlerComponent::OnCreate() {
    if (Engine::Entity* label = GetWorld().FindEntity("ServerCount")) serverText = label->Get<Engine::Text>();
}

void RPCHandlerComponent::HandleClientRPC() {
    if (!SyncManager::Current().IsClient()) {
        return Logger::LogError("Attempting to call Client RPC in non-client section.");
    }
    Logger::GetLogger()->LogInfo("Calling client rpc");
    ClientRequestIncrementCountRPC();
}

// Has no check of the role, unlike the other two handlers.
void RPCHandlerComponent::HandleClientServerRPC() {
    Logger::GetLogger()->LogInfo("Calling ClientServer rpc");
    ClientRequestIncrementCountRPC();
}

void RPCHandlerComponent::HandleServerRPC() {
    if (!IsServer()) return;
    Logger::GetLogger()->LogInfo("Calling server rpc");
    ClientRequestIncrementCountRPC();
}

void RPCHandlerComponent::ClientRequestIncrementCountRPC() {
    if (auto uid = GetUid()) RequestIncrementCountRPC(*uid).Execute();
}

void RPCHandlerComponent::ServerIncrementCounter() {
    if (!IsServer()) return;
    IncrementServer();
    StartRoutine(DelayedDispatchServerCountSyncRPC(syncRPCDelay));
}

Engine::Routine RPCHandlerComponent::DelayedDispatchServerCountSyncRPC(float delay) {
    co_await Engine::Seconds{delay};
    DispatchServerCountSyncRPC();
}

void RPCHandlerComponent::DispatchServerCountSyncRPC() {
    // Reads the number when the delay is over, not when the routine started. With a delay of 1
    // second, increments at 0 and 0.5 seconds from 0 both send 2.
    if (auto uid = GetUid()) SyncServerCountRPC(*uid, serverCount).Execute();
}

void RPCHandlerComponent::SetServerCount(int count) {
    serverCount = count;
    if (serverText) serverText->SetText(Engine::Format("Count: {0}", count));
}

void RequestIncrementCountRPC::OnExecute(float) {
    if (auto counter = CounterOf(objectUid)) counter->ServerIncrementCounter();
}

void SyncServerCountRPC::OnExecute(float) {
    if (auto counter = CounterOf(targetObjectUid)) counter->SetServerCount(serverCount);
}

}  // namespace Demos::Source
