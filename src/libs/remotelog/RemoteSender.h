#pragma once

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/net/BlockingClient.h"
#include "libs/remotelog/DevLog.h"

namespace Dravo {

/// One record on its way to the log's server.
struct LogRequest {
    enum Kind { Log, NewSession, EndSession } kind = Log;
    std::string data;
};

/// What the server hasn't got when a sender ends: "local_requests.txt" keeps it for the next one.
class ServerRequestCache {
public:
    explicit ServerRequestCache(const std::filesystem::path& folder) : filePath(folder / "local_requests.txt") {}

    /// Adds them to those that are there. The oldest go when there are too many.
    void Cache(std::vector<LogRequest> requests) const;
    /// In the order in which they were added.
    std::vector<LogRequest> GetPendingRequests() const;
    void ClearCache() const;

private:
    std::filesystem::path filePath;
};

/// Brings records to the log's server, from a thread of its own, one at a time. What the server doesn't take is sent
/// again after the next record that it takes. Any thread may call it.
class RemoteSender {
public:
    /// Begins with what the last one has left in the folder.
    RemoteSender(std::string webServerUrl, const std::filesystem::path& folder);
    /// Gives the server a last moment.
    ~RemoteSender();
    RemoteSender(const RemoteSender&) = delete;
    RemoteSender& operator=(const RemoteSender&) = delete;

    void SendLog(const DevLog& record) { Send(LogRequest::Log, Engine::ToJson(record, WithNames)); }
    void SendNewSession(const InitializeSessionLog& record) { Send(LogRequest::NewSession, Engine::ToJson(record)); }
    void SendEndSession(const EndSessionLog& record) { Send(LogRequest::EndSession, Engine::ToJson(record)); }

private:
    static constexpr Engine::JsonOptions WithNames{.enumNames = true};

    void Send(LogRequest::Kind kind, const Engine::Json& record);
    void Work();
    void RetryPendingRequests();

    const std::string webServerUrl;
    const ServerRequestCache cache;
    Engine::BlockingClient client;
    std::mutex lock;
    std::condition_variable changed;
    std::deque<LogRequest> requests;
    std::vector<LogRequest> failed;
    bool isEnding = false;
    std::thread thread;  // last: it uses the rest
};

}  // namespace Dravo
