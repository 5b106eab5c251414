/*
 * Sends HTTP and file requests with libcurl and reports the outcome as a WebResponse. Send copies
 * the request into a Transfer on the main thread and posts its start to the network thread, where
 * curl's callbacks collect headers and body. Finish or Cancel ends the transfer, whichever runs
 * first; the curl handle becomes null at that moment, so the other one returns without effect.
 * Pieces for the received callback are posted back to the main thread, and atomic counters carry
 * the progress.
 */
#include "engine/net/WebRequest.h"

#include <cstring>
#include <map>

#include <curl/curl.h>

#include "engine/base/Files.h"
#include "engine/net/Transfers.h"
#include "engine/world/World.h"

namespace Engine {
namespace {

bool SameName(std::string_view a, std::string_view b) {
    return a.size() == b.size() && strncasecmp(a.data(), b.data(), a.size()) == 0;
}

const std::pair<std::string, std::string>* FindHeader(const WebHeaders& headers, std::string_view name) {
    for (auto& header : headers) {
        if (SameName(header.first, name)) return &header;
    }
    return nullptr;
}

std::string_view Trimmed(std::string_view text) {
    size_t first = text.find_first_not_of(" \t\r\n");
    if (first == std::string_view::npos) return {};
    return text.substr(first, text.find_last_not_of(" \t\r\n") - first + 1);
}

/// Returns false for text with a line break, which would let a value add headers or a second request.
bool FitsOneLine(std::string_view text) {
    // The explicit length of 3 makes the null part of the set. A null must not pass either, since
    // curl reads these strings only up to it.
    return text.find_first_of(std::string_view("\r\n\0", 3)) == std::string_view::npos;
}

/// Returns true if the caller has set headers that may identify the player. Redirects aren't followed then, because
/// curl would send these headers to any server that it is redirected to. The headers listed here hold nothing secret,
/// or curl doesn't forward them.
bool HasOwnHeaders(const WebHeaders& headers) {
    for (auto& [name, value] : headers) {
        bool isKnown = false;
        for (const char* known : {"Accept", "Authorization", "Content-Type", "User-Agent", "Range", "If-None-Match"}) {
            isKnown = isKnown || SameName(name, known);
        }
        if (!isKnown) return true;
    }
    return false;
}

/// Limits for the unpacked answer: a few compressed bytes can become very many.
constexpr int64_t MostInMemory = 64 << 20, MostInFile = int64_t(4) << 30;

/// Certificate files from TrustServer, by the part of the URL before the path.
const WorldLocal<std::map<std::string, std::filesystem::path>> trustedServers;

std::filesystem::path CertificatesOf(const std::string& url) {
    const size_t host = url.find("://");
    if (host == url.npos || trustedServers->empty()) return {};
    const auto found = trustedServers->find(url.substr(0, url.find_first_of("/?#", host + 3)));
    return found == trustedServers->end() ? std::filesystem::path() : found->second;
}

/// A request that is running. Used only on the network thread.
class Transfer : public std::enable_shared_from_this<Transfer> {
public:
    // The token is read before the request is moved away. This relies on source being declared
    // before request, because members are initialized in that order.
    explicit Transfer(WebRequest sent) : source(sent.cancel), request(std::move(sent)) {}
    ~Transfer() { curl_slist_free_all(headers); }

    void Start(std::shared_ptr<Detail::Transfers> owner);
    void Cancel();

    TaskSource<WebResponse> source;
    std::shared_ptr<Detail::PostQueue> mainThread = Detail::CurrentPostQueue();

private:
    template <class... Value>
    void Set(CURLoption option, Value... value) {
        curl_easy_setopt(easy, option, value...);
    }
    bool SetHeaders();
    void SetMethod();
    void Finish(int result);
    /// Adds a piece of the answer's body. Throws if it is too long or can't be saved.
    void TakeBody(std::string_view piece);

    static size_t OnHeader(char* data, size_t, size_t length, void* self);
    static size_t OnBody(char* data, size_t, size_t length, void* self);
    static int OnProgress(void* self, curl_off_t expected, curl_off_t received, curl_off_t, curl_off_t sent);

    WebRequest request;
    WebResponse response;
    std::string statusLine;
    std::optional<FileReplacement> file;
    int64_t bodyLength = 0;              // without the pieces that request.received has processed
    std::atomic<int64_t> handedOver{0};  // bytes that request.received has processed since the last piece arrived
    std::string bodyError;
    std::shared_ptr<Detail::Transfers> transfers;
    // Null before Start and after Finish or Cancel, which both use this to end a transfer only
    // once.
    CURL* easy = nullptr;
    curl_slist* headers = nullptr;
    char details[CURL_ERROR_SIZE] = {};
};

void Transfer::Start(std::shared_ptr<Detail::Transfers> owner) {
    transfers = std::move(owner);
    if (transfers->Ended()) return;
    easy = curl_easy_init();
    Set(CURLOPT_ERRORBUFFER, details);
    Set(CURLOPT_URL, request.url.c_str());
    Set(CURLOPT_PROTOCOLS_STR, "http,https,file");
    // A server must not redirect to local files, or from https to an unencrypted connection.
    Set(CURLOPT_REDIR_PROTOCOLS_STR, SameName(request.url.substr(0, 6), "https:") ? "https" : "http,https");
    // With redirects off, a 302 reaches the caller as a successful response with status 302.
    Set(CURLOPT_FOLLOWLOCATION, HasOwnHeaders(request.headers) ? 0L : 1L);
    Set(CURLOPT_MAXREDIRS, 32L);
    // Otherwise a POST would become a GET without its content, and the answer to that would look like success.
    Set(CURLOPT_POSTREDIR, long(CURL_REDIR_POST_301 | CURL_REDIR_POST_302));
    Set(CURLOPT_ACCEPT_ENCODING, "");
    Set(CURLOPT_TCP_KEEPALIVE, 1L);
    Set(CURLOPT_HEADERFUNCTION, &OnHeader);
    Set(CURLOPT_HEADERDATA, this);
    Set(CURLOPT_WRITEFUNCTION, &OnBody);
    Set(CURLOPT_WRITEDATA, this);
    // Rounded up, because curl takes 0 as no timeout: 0.4 ms becomes 1 instead of 0.
    if (request.timeout > TimeSpan()) Set(CURLOPT_TIMEOUT_MS, long(std::ceil(request.timeout.TotalMilliseconds())));
    if (request.progress) {
        Set(CURLOPT_NOPROGRESS, 0L);
        Set(CURLOPT_XFERINFOFUNCTION, &OnProgress);
        Set(CURLOPT_XFERINFODATA, this);
    }
    Detail::ApplyTls(easy, request.tls);
    Detail::BypassProxyOnThisMachine(easy);
    SetMethod();
    bool sound = SetHeaders();
    // The callback keeps this object alive until the transfer ends.
    transfers->Start(easy, [self = shared_from_this()](int result) { self->Finish(result); });
    // A line break is reported only after the transfer was started, so that it ends on the usual
    // path: Finish hands the handle to End and completes the task with a ConnectionError.
    if (!sound) {
        std::strcpy(details, "line break in the method or a header");
        Finish(CURLE_BAD_FUNCTION_ARGUMENT);
    }
}

// A GET without a body is curl's default. Setting POST fields makes curl send a POST, so other
// methods with a body set the fields first and then replace the name. A DELETE without a body only
// gets its name.
void Transfer::SetMethod() {
    // With only the name set to HEAD, curl would wait for a body that never comes.
    if (request.method == "HEAD") return Set(CURLOPT_NOBODY, 1L);
    if (request.method == "GET" && request.body.empty()) return;
    if (request.method == "POST" || !request.body.empty() || request.method == "PUT" || request.method == "PATCH") {
        // Without the size, curl would measure the body up to its first null byte. It doesn't copy
        // the data either, so request.body must stay unchanged until the transfer ends.
        Set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
        Set(CURLOPT_POSTFIELDS, request.body.data());
    }
    if (request.method != "POST") Set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
}

bool Transfer::SetHeaders() {
    bool sound = FitsOneLine(request.method);
    auto add = [this](const std::string& line) { headers = curl_slist_append(headers, line.c_str()); };
    for (size_t i = 0; i < request.headers.size(); ++i) {
        auto& [name, value] = request.headers[i];
        WebHeaders later(request.headers.begin() + ptrdiff_t(i) + 1, request.headers.end());
        // Of the headers A: 1, B: 2 and a: 3, the first is skipped because a later one has the
        // same name; B: 2 and a: 3 are sent.
        if (FindHeader(later, name)) continue;
        sound = sound && FitsOneLine(name) && FitsOneLine(value);
        // curl takes a name followed by a semicolon as a header with an empty value; a bare colon
        // would remove the header instead.
        add(value.empty() ? name + ";" : name + ": " + value);
    }
    if (!FindHeader(request.headers, "Content-Type")) {
        add(request.body.empty() ? "Content-Type:" : "Content-Type: application/octet-stream");
    }
    add("Expect:");
    Set(CURLOPT_HTTPHEADER, headers);
    return sound;
}

size_t Transfer::OnHeader(char* data, size_t, size_t length, void* self) {
    auto& transfer = *static_cast<Transfer*>(self);
    std::string_view line = Trimmed({data, length});
    if (line.substr(0, 5) == "HTTP/") {  // after a redirect, only the headers of the final answer count
        transfer.statusLine = line;
        transfer.response.headers.clear();
    } else if (size_t colon = line.find(':'); colon != std::string_view::npos) {
        transfer.response.headers.emplace_back(line.substr(0, colon), Trimmed(line.substr(colon + 1)));
    }
    return length;
}

// Exceptions must not pass through curl, which is C code, so their text is kept for Finish.
// Returning 0 for a piece makes curl stop with a write error.
size_t Transfer::OnBody(char* data, size_t, size_t length, void* self) {
    auto& transfer = *static_cast<Transfer*>(self);
    try {
        transfer.TakeBody({data, length});
        return length;
    } catch (const std::exception& error) {
        transfer.bodyError = error.what();
        std::string().swap(transfer.response.body);
        return 0;
    }
}

void Transfer::TakeBody(std::string_view piece) {
    long status = 0;
    curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
    const bool toFile = status < 400 && !request.received && !request.file.empty();
    // For request.received only the backlog counts, so a stream can stay open as long as the main
    // thread keeps up. If 8 MB have arrived, 6 of them have been processed and 3 more arrive, the
    // length becomes 8 + 3 - 6 = 5.
    bodyLength += int64_t(piece.size()) - handedOver.exchange(0);
    const int64_t mostInMemory = request.longestBody > 0 ? request.longestBody : MostInMemory;
    if (bodyLength > (toFile ? MostInFile : mostInMemory)) throw std::length_error("the answer is too long");
    if (toFile) {
        if (!file) file.emplace(request.file);
        file->Write(piece);
    } else if (request.received && status < 400) {
        mainThread->Post([self = shared_from_this(), piece = std::string(piece)] {
            self->handedOver += int64_t(piece.size());
            if (!self->request.cancel.Cancelled()) self->request.received(piece);
        });
    } else {
        // Error answers end up here even if a file or callback is set, so the caller can read the
        // server's explanation.
        response.body += piece;
    }
}

int Transfer::OnProgress(void* self, curl_off_t expected, curl_off_t received, curl_off_t, curl_off_t sent) {
    WebProgress& progress = *static_cast<Transfer*>(self)->request.progress;
    progress.expected = expected;
    progress.received = received;
    progress.sent = sent;
    return 0;
}

void Transfer::Finish(int result) {
    if (!easy) return;
    // End may release the callback that holds the last reference to this object.
    auto keep = shared_from_this();
    long status = 0;
    curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
    response.status = int(status);
    const char* address = nullptr;
    if (curl_easy_getinfo(easy, CURLINFO_EFFECTIVE_URL, &address) == CURLE_OK && address) response.address = address;
    if (result == CURLE_OK && status < 400 && !request.file.empty()) {
        try {
            // An answer without a body never reached TakeBody and still yields an empty file.
            if (!file) file.emplace(request.file);
            file->Commit();
        } catch (const std::exception& error) {
            bodyError = error.what();
        }
    }
    // Checked first, because a failure in TakeBody also makes curl report a write error, which
    // would pass for a ConnectionError.
    if (!bodyError.empty()) {
        response.result = WebResult::DataProcessingError;
        response.error = bodyError;
    } else if (result == CURLE_OPERATION_TIMEDOUT) {
        response.result = WebResult::ConnectionError;
        response.error = "Request timeout";
        response.timedOut = true;
    } else if (result != CURLE_OK) {
        response.result =
            result == CURLE_BAD_CONTENT_ENCODING ? WebResult::DataProcessingError : WebResult::ConnectionError;
        response.error = Detail::TransferError(result, details);
    } else if (status >= 400) {
        response.result = WebResult::ProtocolError;
        response.error = statusLine;
    }
    transfers->End(std::exchange(easy, nullptr));
    file.reset();
    // Comes last, because the awaiting code may want to use the committed file at once.
    source.Complete(std::move(response));
}

void Transfer::Cancel() {
    if (!easy) return;
    auto keep = shared_from_this();
    transfers->End(std::exchange(easy, nullptr));
    file.reset();
    source.Cancel();
}

}  // namespace

std::optional<std::string_view> WebResponse::Header(std::string_view name) const {
    auto header = FindHeader(headers, name);
    return header ? std::optional<std::string_view>(header->second) : std::nullopt;
}

void TrustServer(std::string server, std::filesystem::path certificates) {
    (*trustedServers)[std::move(server)] = std::move(certificates);
}

Task<WebResponse> WebRequest::Send() const {
    auto transfers = Detail::Transfers::Current();
    WebRequest request = *this;
    if (request.tls.caFile.empty()) request.tls.caFile = CertificatesOf(url);
    auto transfer = std::make_shared<Transfer>(std::move(request));
    Task<WebResponse> task = transfer->source.GetTask();
    auto thread = transfers->Thread();
    thread->Post([transfer, transfers] { transfer->Start(transfers); });
    // Posted to the network thread, so that cancelling comes after the start and never interrupts the end.
    cancel.OnCancel(transfer, [running = transfer.get(), thread] {
        thread->Post([transfer = running->shared_from_this()] { transfer->Cancel(); });
    });
    return task;
}

std::string EscapeUrl(std::string_view text) {
    constexpr char Digits[] = "0123456789ABCDEF";
    std::string escaped;
    for (unsigned char c : text) {
        // strchr also finds the null at the end of its list, so a null byte counts as plain here
        // and is excluded by the next condition.
        bool plain = (c < 128 && std::isalnum(c)) || std::strchr("-._~", c);
        if (plain && c) {
            escaped += char(c);
        } else {
            // A slash is 47: 47 >> 4 is 2 and 47 & 15 is 15, which gives %2F. Characters beyond
            // ASCII are escaped byte by byte.
            escaped += {'%', Digits[c >> 4], Digits[c & 15]};
        }
    }
    return escaped;
}

}  // namespace Engine
