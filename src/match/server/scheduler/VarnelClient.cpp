/*
 * Keeps the room scheduler informed through the library if it opens, and otherwise through PUT
 * requests that carry the room's whole state. Initialize chooses the path, and calls before it
 * only log an error. On the HTTP path, answers drive the connection's progress and can ask the
 * room to terminate.
 */
#include "match/server/scheduler/VarnelClient.h"

#include <cmath>

#include "engine/base/Uuid.h"
#include "libs/logging/Logger.h"

namespace Stratolance::Match {

void VarnelClient::Initialize(Options given) {
    // A second call is ignored along with its options.
    if (std::exchange(initialized, true)) return;
    options = std::move(given);
    hasLibrary = VarnelLibrary::Open();
    if (hasLibrary) {
        const bool started = VarnelLibrary::Start(options.apiEndpoint, options.scheduler, options.roomId);
        started ? LogStart() : LogFailedStart();
    } else {
        // Requests identify the room by this id, so it is settled before the first one and then
        // kept.
        if (options.roomId.empty()) options.roomId = Engine::NewUuid();
        Send();
    }
    if (options.autoPing) PingRegularly();
}

void VarnelClient::LogStart() const {
    Logger::GetLogger()->LogInfo("Varnel client initialized successfully");
}

void VarnelClient::LogFailedStart() const {
    Logger::LogError("Varnel client failed to initialize 😿 : {endpoint}", options.apiEndpoint);
}

Engine::Task<> VarnelClient::PingRegularly() {
    for (;;) {
        // Whole seconds, at least one: 2.7 becomes 2, and 0.4 becomes 1 rather than a loop without
        // pause.
        co_await Engine::Delay(Engine::TimeSpan::FromSeconds(std::max(1.0f, std::floor(options.pingInterval))));
        Ping();
    }
}

bool VarnelClient::IsInitialized() const {
    if (!initialized) Logger::LogError("Varnel: calling methods before initialization!");
    return initialized;
}

void VarnelClient::Ping() {
    if (!IsInitialized()) return;
    hasLibrary ? VarnelLibrary::Ping() : Send();
}

void VarnelClient::UpdateStatus(Status value) {
    if (!IsInitialized()) return;
    // The library takes the status directly; the stored one serves only Send, which repeats it in
    // later pings.
    if (hasLibrary) return VarnelLibrary::Report(value);
    status = value;
    Send();
}

void VarnelClient::Send() {
    Engine::Json room{
        {"id", options.roomId}, {"scheduler", options.scheduler}, {"metadata", Engine::ParseJson(options.metadata)}};
    if (status) room["status"] = Engine::EnumName(*status);
    requests.Send({.url = options.apiEndpoint + "/rooms",
                   .method = "PUT",
                   .headers = {{"Content-Type", "application/json"}},
                   .body = Engine::JsonText(room)},
                  [this](const Engine::WebResponse& response) { HandleAnswer(response); });
}

void VarnelClient::HandleAnswer(const Engine::WebResponse& response) {
    if (!response.Ok()) {
        // Logs on transitions only: repeated failures in Failed or Lost stay silent, so an outage
        // doesn't fill the log with a line per ping.
        if (progress == Starting) {
            LogFailedStart();
            progress = Failed;
        } else if (progress == Started) {
            Logger::GetLogger()->LogWarning("Lost the room scheduler: {error}", response.error);
            progress = Lost;
        }
        return;
    }
    const auto before = std::exchange(progress, Started);
    if (before == Lost) {
        Logger::GetLogger()->LogInfo("The room scheduler answers again");
    } else if (before != Started) {
        LogStart();
    }
    // Reporting Terminating sends a request whose answer comes back here; this check keeps that
    // from repeating endlessly, and keeps a late answer from replacing Terminated.
    if (terminating || status == Status::Terminated) return;
    // Parses without exceptions: malformed text yields a value that isn't an object, and a missing
    // key yields null, so neither terminates the room.
    auto answer = Engine::Json::parse(response.body, nullptr, false);
    terminating = answer.is_object() && answer.value("terminate", Engine::Json()) == true;
    if (terminating) UpdateStatus(Status::Terminating);
}

}  // namespace Stratolance::Match
