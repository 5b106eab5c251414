#pragma once

#include <atomic>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/net/Tls.h"
#include "engine/world/Task.h"

namespace Engine {

using WebHeaders = std::vector<std::pair<std::string, std::string>>;

enum class WebResult {
    Success,
    ConnectionError,      // no complete answer: no network, unknown host or file, timeout, invalid certificate…
    ProtocolError,        // the server answered with a status of 400 or more
    DataProcessingError,  // the answer couldn't be decoded or saved, or was too long
};

struct WebResponse {
    WebResult result = WebResult::Success;
    int status = 0;     // HTTP status; 0 for files and if there was no answer
    std::string error;  // error message; empty if the request succeeded
    bool timedOut = false;
    std::string address;  // URL that the answer came from; differs from WebRequest::url if redirected
    WebHeaders headers;
    std::string body;  // set even if the server reports an error; empty if the body was saved to a file

    bool Ok() const { return result == WebResult::Success; }
    /// Returns the first header with this name, ignoring case.
    std::optional<std::string_view> Header(std::string_view name) const;
};

/// Number of bytes transferred so far. May be read from any thread while the request runs.
struct WebProgress {
    std::atomic<int64_t> received{0};
    std::atomic<int64_t> expected{0};  // 0 if unknown
    std::atomic<int64_t> sent{0};
};

/// A request to an http://, https:// or file:// URL. Fill in the fields and call Send. You can send it several times.
struct WebRequest {
    std::string url;
    std::string method = "GET";
    WebHeaders headers;  // if a name occurs twice, only its last value is sent
    std::string body;
    // File for the body of a successful answer. It is only written if the answer is complete. If empty, the body stays
    // in memory.
    std::filesystem::path file;
    TimeSpan timeout;         // for the whole request; zero means no timeout
    int64_t longestBody = 0;  // most bytes of an answer in memory; 0 means 64 MB
    TlsOptions tls;
    CancelToken cancel;  // cancels the request; awaiting it then throws TaskCancelled
    std::shared_ptr<WebProgress> progress;
    /// If set, receives the body of a successful answer in pieces on the main thread as they arrive; WebResponse::body
    /// stays empty. Use it for large answers and for streams that stay open.
    std::function<void(std::string_view piece)> received;

    /// Sends the request. Errors are reported in the response, not thrown. Main thread only.
    Task<WebResponse> Send() const;
};

/// Trusts the certificates in the file for this world's requests to a server, such as "https://192.168.1.5:8091".
/// Requests with their own TlsOptions::caFile ignore this. Main thread only.
void TrustServer(std::string server, std::filesystem::path certificates);

/// Percent-encodes everything except letters, digits and -._~.
std::string EscapeUrl(std::string_view text);

}  // namespace Engine
