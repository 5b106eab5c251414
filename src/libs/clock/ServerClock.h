#pragma once

#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/world/Task.h"

namespace Dravo::Core::Ntp {

/// Asks servers for the time. Its owner calls Sync and looks at the answer later.
class ServerClock : public Engine::Object {
public:
    /// Raised in the frame in which an answer arrives.
    Engine::Event<> OnReady;

    /// Returns at once. An answer to an earlier call doesn't count any more.
    void Sync();
    /// Whether the last Sync has its answer.
    bool Ready() const { return ready; }
    /// The last answer.
    Engine::DateTime ServerTime() const { return serverTime; }
    /// Whether there is anybody to ask.
    virtual bool HasServer() const = 0;

protected:
    /// Fails with the reason when there is no proper answer.
    virtual Engine::Task<Engine::DateTime> Ask() = 0;
    virtual void Finished(const std::string& error) { (void)error; }

private:
    Engine::Task<> Await(Engine::Task<Engine::DateTime> answer);

    /// How often it has asked: only the answer to the last question matters.
    int questions = 0;
    bool ready = false;
    Engine::DateTime serverTime;
};

/// Asks public time servers over UDP, every time the next one of the list.
class NtpClock : public ServerClock {
public:
    explicit NtpClock(std::vector<std::string> servers, int port = 123) : servers(std::move(servers)), port(port) {}
    bool HasServer() const override { return !servers.empty(); }

protected:
    Engine::Task<Engine::DateTime> Ask() override;

private:
    std::vector<std::string> servers;
    int port;
    size_t lastServer = 0;
};

/// Asks a web service that answers with the seconds since 1970.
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
