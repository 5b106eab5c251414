#pragma once

#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/world/Task.h"

namespace Dravo::Core::Ntp {

/// Gets the time from a server. The owner calls Sync and checks Ready later.
class ServerClock : public Engine::Object {
public:
    /// Raised in the frame in which the answer arrives.
    Engine::Event<> OnReady;

    /// Sends a request without waiting. Answers to earlier calls are ignored from now on.
    void Sync();
    /// Lets the next failure be logged. Later ones aren't, because owners repeat their requests until a server answers.
    void LogNextFailure() { logsFailure = true; }
    /// True if the last Sync has been answered.
    bool Ready() const { return ready; }
    /// Time that the server sent in its last answer. It doesn't advance.
    Engine::DateTime ServerTime() const { return serverTime; }
    /// False if no server is configured.
    virtual bool HasServer() const = 0;

protected:
    /// Throws if the server doesn't answer or its answer is invalid.
    virtual Engine::Task<Engine::DateTime> Ask() = 0;
    virtual void Finished(const std::string& error) { (void)error; }
    /// Logs a warning, unless there was one since the start or the last call of LogNextFailure.
    void LogFailure(const std::string& message);

private:
    Engine::Task<> Await(Engine::Task<Engine::DateTime> answer);

    /// Number of requests so far. Answers to all requests except the latest are ignored.
    int questions = 0;
    bool ready = false;
    bool logsFailure = true;
    Engine::DateTime serverTime;
};

/// Requests the time from public time servers over UDP. Each request goes to the next server in the list.
class NtpClock : public ServerClock {
public:
    explicit NtpClock(std::vector<std::string> servers, int port = 123) : servers(std::move(servers)), port(port) {}
    bool HasServer() const override { return !servers.empty(); }

protected:
    Engine::Task<Engine::DateTime> Ask() override;

private:
    /// Returns the address of a server.
    Engine::Task<std::string> AcquireServer(std::string host);

    std::vector<std::string> servers;
    int port;
    size_t lastServer = 0;
};

/// Requests the time from a web service that returns the Unix time in seconds.
class HTTPClock : public ServerClock {
public:
    explicit HTTPClock(std::string serverUrl) : serverUrl(std::move(serverUrl)) {}
    bool HasServer() const override { return !serverUrl.empty(); }

protected:
    Engine::Task<Engine::DateTime> Ask() override;
    void Finished(const std::string& error) override;

private:
    std::string serverUrl;
};

}  // namespace Dravo::Core::Ntp
