#include "libs/remotelog/RemoteSender.h"

#include <algorithm>
#include <fstream>

#include "engine/base/Files.h"
#include "engine/base/Log.h"

namespace Dravo {
namespace {

// Indexed by LogRequest::Kind.
constexpr const char* Routes[] = {"log/new", "session/new", "session/end"};
constexpr char KindTags[] = {'L', 'N', 'E'};

constexpr size_t MostKept = 1000;

std::string LineOf(const LogRequest& request) {
    return KindTags[request.kind] + request.data + "\n";
}

std::string WithoutEndingSlash(std::string url) {
    while (url.ends_with('/')) url.pop_back();
    return url;
}

void WarnOfLoss(const std::exception& error) {
    Engine::Log(Engine::LogLevel::Warning, std::string("The rest of the remote log is lost: ") + error.what());
}

}  // namespace

ServerRequestCache::ServerRequestCache(const std::filesystem::path& folder) : filePath(folder / "local_requests.txt") {
    Engine::RemoveLink(filePath);
}

void ServerRequestCache::Cache(const LogRequest& request) {
    if (lines == 0) return Replace({request});
    std::ofstream file(filePath, std::ios::app);
    file << LineOf(request) << std::flush;
    if (!file) throw std::system_error(errno, std::generic_category(), "can't write " + filePath.string());
    if (++lines > 2 * MostKept) Replace(GetPendingRequests());
}

void ServerRequestCache::Replace(const std::vector<LogRequest>& requests) {
    if (requests.empty()) return ClearCache();
    lines = std::min(requests.size(), MostKept);
    std::string text;
    for (size_t i = requests.size() - lines; i < requests.size(); ++i) text += LineOf(requests[i]);
    Engine::ReplaceFile(filePath, text, Engine::PrivateFile);
}

std::vector<LogRequest> ServerRequestCache::GetPendingRequests() const {
    std::vector<LogRequest> requests;
    const std::string text = Engine::ReadFile(filePath).value_or("");
    for (size_t begin = 0; begin < text.size();) {
        const size_t end = text.find('\n', begin);
        if (end == text.npos) break;  // the last line wasn't written completely
        const auto tag = std::ranges::find(KindTags, text[begin]);
        if (tag != std::end(KindTags)) {
            requests.push_back({LogRequest::Kind(tag - KindTags), text.substr(begin + 1, end - begin - 1), true});
        }
        begin = end + 1;
    }
    return requests;
}

void ServerRequestCache::ClearCache() {
    lines = 0;
    std::error_code ignored;
    std::filesystem::remove(filePath, ignored);
}

RemoteSender::RemoteSender(std::string url, const std::filesystem::path& folder)
    : webServerUrl(WithoutEndingSlash(std::move(url))), cache(folder) {
    std::vector<LogRequest> rest = cache.GetPendingRequests();
    kept = rest.size();
    try {
        cache.Replace(rest);
    } catch (const std::exception& error) {
        WarnOfLoss(error);
    }
    std::ranges::move(rest, std::back_inserter(requests));
    thread = std::thread([this] { Work(); });
}

RemoteSender::~RemoteSender() {
    {
        const std::lock_guard guard(lock);
        isEnding = true;
        client.EndBy(std::chrono::steady_clock::now() + std::chrono::seconds(1));
    }
    changed.notify_one();
    thread.join();
    try {
        cache.Replace(failed);
    } catch (const std::exception& error) {
        WarnOfLoss(error);
    }
}

void RemoteSender::Send(LogRequest::Kind kind, const Engine::Json& record) {
    {
        const std::lock_guard guard(lock);
        requests.push_back({kind, Engine::JsonText(record)});
    }
    changed.notify_one();
}

void RemoteSender::Work() {
    const Engine::TimeSpan timeout = Engine::TimeSpan::FromSeconds(10);
    std::unique_lock guard(lock);
    while (true) {
        changed.wait(guard, [this] { return isEnding || !requests.empty(); });
        if (requests.empty()) return;
        LogRequest request = std::move(requests.front());
        requests.pop_front();
        guard.unlock();
        const bool isTaken = client.Put(webServerUrl + "/" + Routes[request.kind], request.data, timeout);
        isTaken ? Forget(request) : Keep(request);
        guard.lock();
        if (isTaken) {
            RetryPendingRequests();
        } else {
            failed.push_back(std::move(request));
        }
    }
}

/// Stores the record in the file, because the game may crash before the server can be reached again.
void RemoteSender::Keep(LogRequest& request) {
    if (request.isKept) return;
    try {
        cache.Cache(request);
        request.isKept = true;
        ++kept;
    } catch (const std::exception&) {
        // The destructor tries again and logs the failure.
    }
}

/// The file is deleted when its last record has been sent. Until then it may contain sent records, which the server
/// recognizes by their ids.
void RemoteSender::Forget(const LogRequest& request) {
    if (request.isKept && --kept == 0) cache.ClearCache();
}

/// Sends the failed records again: first log messages, then session starts, then session ends.
void RemoteSender::RetryPendingRequests() {
    std::ranges::stable_sort(failed, {}, &LogRequest::kind);
    std::ranges::move(std::exchange(failed, {}), std::back_inserter(requests));
}

}  // namespace Dravo
