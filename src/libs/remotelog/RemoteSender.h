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
    /// The file has it.
    bool isKept = false;
};

/// "local_requests.txt" keeps what the server hasn't taken, also over a crash. The oldest records go when there are too
/// many. One thread at a time. Writing throws std::system_error.
class ServerRequestCache {
public:
    explicit ServerRequestCache(const std::filesystem::path& folder) : filePath(folder / "local_requests.txt") {}

    /// Adds one to those that are there.
    void Cache(const LogRequest& request);
    /// In place of those that are there.
    void Replace(const std::vector<LogRequest>& requests);
    /// In the order in which they were added.
    std::vector<LogRequest> GetPendingRequests() const;
    void ClearCache();

private:
    std::filesystem::path filePath;
    size_t lines = 0;
};

/// Brings records to the log's server, from a thread of its own, one at a time. What the server doesn't take is kept,
/// and sent again after the next record that it takes. Any thread may call it.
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
    void Keep(LogRequest& request);
    void Forget(const LogRequest& request);
    void RetryPendingRequests();

    const std::string webServerUrl;
    // Only the thread uses these two, once it runs.
    ServerRequestCache cache;
    size_t kept = 0;
    Engine::BlockingClient client;
    std::mutex lock;
    std::condition_variable changed;
    std::deque<LogRequest> requests;
    std::vector<LogRequest> failed;
    bool isEnding = false;
    std::thread thread;  // last: it uses the rest
};

}  // namespace Dravo
