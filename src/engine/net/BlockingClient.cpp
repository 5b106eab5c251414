/*
 * Runs blocking PUT requests on one curl handle, which is kept between calls so that its
 * connection can be reused. Put resets the handle, sets its options again, waits for the transfer
 * and reduces the outcome to true or false. Meanwhile curl calls OnProgress, which compares the
 * clock with the atomic deadline, so another thread can end a running request.
 */
#include "engine/net/BlockingClient.h"

#include <cmath>

#include <curl/curl.h>

#include "engine/net/Transfers.h"

namespace Engine {

static_assert(sizeof(curl_off_t) == sizeof(int64_t));

BlockingClient::BlockingClient() : easy(curl_easy_init()) {}

BlockingClient::~BlockingClient() {
    curl_easy_cleanup(easy);
}

bool BlockingClient::Put(const std::string& url, const std::string& body, TimeSpan timeout) {
    if (std::chrono::steady_clock::now() >= end.load()) return false;
    curl_easy_reset(easy);  // keeps the connection open
    curl_easy_setopt(easy, CURLOPT_URL, url.c_str());
    curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(easy, CURLOPT_CUSTOMREQUEST, "PUT");
    curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(body.size()));
    // Curl keeps only this pointer, so the body must stay unchanged until the transfer has ended.
    curl_easy_setopt(easy, CURLOPT_POSTFIELDS, body.data());
    // Rounds up to at least 1, because curl takes 0 as no limit: 0.2 ms becomes 1.
    curl_easy_setopt(easy, CURLOPT_TIMEOUT_MS, std::max(1L, long(std::ceil(timeout.TotalMilliseconds()))));
    curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
    // Without this, curl wouldn't call OnProgress.
    curl_easy_setopt(easy, CURLOPT_NOPROGRESS, 0L);
    curl_easy_setopt(easy, CURLOPT_XFERINFOFUNCTION, &OnProgress);
    curl_easy_setopt(easy, CURLOPT_XFERINFODATA, this);
    // Discards the body of the answer.
    curl_easy_setopt(
        easy, CURLOPT_WRITEFUNCTION, +[](char*, size_t, size_t length, void*) -> size_t { return length; });
    Detail::ApplyTls(easy, {});
    Detail::BypassProxyOnThisMachine(easy);
    curl_slist* headers = curl_slist_append(curl_slist_append(nullptr, "Content-Type:"), "Expect:");
    curl_easy_setopt(easy, CURLOPT_HTTPHEADER, headers);
    const CURLcode result = curl_easy_perform(easy);
    curl_slist_free_all(headers);
    long status = 0;
    curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
    return result == CURLE_OK && status >= 200 && status < 300;
}

// Any result but 0 makes curl abort the transfer, so Put returns false.
int BlockingClient::OnProgress(void* self, int64_t, int64_t, int64_t, int64_t) {
    return std::chrono::steady_clock::now() >= static_cast<BlockingClient*>(self)->end.load();
}

}  // namespace Engine
