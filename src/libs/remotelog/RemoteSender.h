#pragma once

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/net/BlockingClient.h"
#include "libs/remotelog/DevLog.h"

namespace Dravo {

/// A record that is being sent to the log server.
struct LogRequest {
    enum Kind { Log, NewSession, EndSession } kind = Log;
    std::string data;
    /// True if the record is stored in the cache file.
    bool isKept = false;
};

/// Stores records in the file "local_requests.txt" until the log server accepts them, so that they survive a crash. If
/// there are too many, the oldest are deleted. Not thread-safe. Writing throws std::system_error on failure.
class ServerRequestCache {
public:
    explicit ServerRequestCache(const std::filesystem::path& folder);

    /// Adds a record to the file.
    void Cache(const LogRequest& request);
    /// Replaces all records in the file.
    void Replace(const std::vector<LogRequest>& requests);
    /// Returns the records in the order in which they were added.
    std::vector<LogRequest> GetPendingRequests() const;
    void ClearCache();

private:
    std::filesystem::path filePath;
    size_t lines = 0;
};

/// Sends records to the log server one after another, on its own thread. Records that can't be sent are stored and sent
/// again after the next success. Can be called on any thread.
class RemoteSender {
public:
    /// Starts with the records that a previous run left in the folder.
    RemoteSender(std::string webServerUrl, const std::filesystem::path& folder);
    /// Tries to send the remaining records for up to a second.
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
    // Used only by the thread once it is running
    ServerRequestCache cache;
    size_t kept = 0;
    Engine::BlockingClient client;
    std::mutex lock;
    std::condition_variable changed;
    std::deque<LogRequest> requests;
    std::vector<LogRequest> failed;
    bool isEnding = false;
    std::thread thread;  // last member, because the thread uses the others
};

}  // namespace Dravo
