#include "libs/remotelog/RemoteSender.h"

#include <algorithm>

#include "engine/base/Files.h"
#include "engine/base/Log.h"

namespace Dravo {
namespace {

// By LogRequest::Kind
constexpr const char* Routes[] = {"log/new", "session/new", "session/end"};
constexpr char KindTags[] = {'L', 'N', 'E'};

}  // namespace

void ServerRequestCache::Cache(std::vector<LogRequest> requests) const {
    constexpr size_t Most = 1000;
    if (requests.empty()) return;
    std::vector<LogRequest> all = GetPendingRequests();
    std::ranges::move(requests, std::back_inserter(all));
    std::string lines;
    for (size_t i = all.size() > Most ? all.size() - Most : 0; i < all.size(); ++i) {
        lines += KindTags[all[i].kind] + all[i].data + "\n";
    }
    Engine::ReplaceFile(filePath, lines, Engine::PrivateFile);
}

std::vector<LogRequest> ServerRequestCache::GetPendingRequests() const {
    std::vector<LogRequest> requests;
    const std::string text = Engine::ReadFile(filePath).value_or("");
    for (size_t begin = 0; begin < text.size();) {
        const size_t end = std::min(text.find('\n', begin), text.size());
        const auto tag = std::ranges::find(KindTags, text[begin]);
        if (tag != std::end(KindTags)) {
            requests.push_back({LogRequest::Kind(tag - KindTags), text.substr(begin + 1, end - begin - 1)});
        }
        begin = end + 1;
    }
    return requests;
}

void ServerRequestCache::ClearCache() const {
    std::error_code ignored;
    std::filesystem::remove(filePath, ignored);
}

RemoteSender::RemoteSender(std::string url, const std::filesystem::path& folder)
    : webServerUrl(std::move(url)), cache(folder) {
    std::ranges::move(cache.GetPendingRequests(), std::back_inserter(requests));
    cache.ClearCache();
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
        cache.Cache(std::move(failed));
    } catch (const std::exception& error) {
        Engine::Log(Engine::LogLevel::Warning, std::string("The rest of the remote log is lost: ") + error.what());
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
        guard.lock();
        if (isTaken) {
            RetryPendingRequests();
        } else {
            failed.push_back(std::move(request));
        }
    }
}

/// Logs first, then the sessions that began, then those that ended.
void RemoteSender::RetryPendingRequests() {
    std::ranges::stable_sort(failed, {}, &LogRequest::kind);
    std::ranges::move(std::exchange(failed, {}), std::back_inserter(requests));
}

}  // namespace Dravo
