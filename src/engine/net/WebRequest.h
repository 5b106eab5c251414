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
    ConnectionError,      // no whole answer: no network, no such host or file, a time-out, a bad certificate…
    ProtocolError,        // the server answered with a status of 400 or more
    DataProcessingError,  // the answer could not be decoded, was too long, or could not be written to the file
};

struct WebResponse {
    WebResult result = WebResult::Success;
    int status = 0;     // HTTP status; 0 when there was no answer, and for files
    std::string error;  // what went wrong; empty after success
    bool timedOut = false;
    std::string address;  // where it came from: the address that was asked may have redirected
    WebHeaders headers;
    std::string body;  // also that of an error; empty when it went to a file

    bool Ok() const { return result == WebResult::Success; }
    /// The first header of that name, in any letter case.
    std::optional<std::string_view> Header(std::string_view name) const;
};

/// Bytes so far, to look at while the request runs.
struct WebProgress {
    std::atomic<int64_t> received{0};
    std::atomic<int64_t> expected{0};  // 0 while unknown
    std::atomic<int64_t> sent{0};
};

/// One request to http://, https:// or file://. Fill it in and send it; it can be sent again.
struct WebRequest {
    std::string url;
    std::string method = "GET";
    WebHeaders headers;  // a later one replaces an earlier one of the same name
    std::string body;
    std::filesystem::path file;  // where the body of a successful answer goes, whole or not at all; empty: to memory
    TimeSpan timeout;            // for the whole request; zero: none
    int64_t longestBody = 0;     // bytes that an answer in memory may have; 0: the usual limit
    TlsOptions tls;
    CancelToken cancel;  // then the await throws TaskCancelled
    std::shared_ptr<WebProgress> progress;
    /// Gets the body of a successful answer piece by piece, as it arrives, on the main thread; the response then has
    /// none. For answers that go on for long.
    std::function<void(std::string_view piece)> received;

    /// Main thread only. Failures are told by the response; it never throws.
    Task<WebResponse> Send() const;
};

/// From now on requests of this world to the server, such as "https://192.168.1.5:8091", believe the certificates in
/// the file, unless they name others themselves. Main thread only.
void TrustServer(std::string server, std::filesystem::path certificates);

/// Percent-escapes everything but letters, digits and -._~.
std::string EscapeUrl(std::string_view text);

}  // namespace Engine
