/*
 * Lets curl run many transfers on the network thread without blocking it. Start hands over a
 * handle; curl then asks through OnSocket and OnTimer to be woken, and each wake-up goes through
 * Act to ReportFinished, which calls the callbacks of completed transfers. The map running holds
 * the handles until End or EndAll frees them. ApplyTls and BypassProxyOnThisMachine only set
 * options on a handle, so call them before Start.
 */
#include "engine/net/Transfers.h"

#include <cstdlib>

#include <curl/curl.h>
#include <sys/epoll.h>

#include "engine/net/PlayerKey.h"
#include "engine/world/World.h"

namespace Engine::Detail {
namespace {
struct Owner {
    // The curl handles may only be touched on the network thread, so the end of the world is
    // passed on to it. Others may still hold the Transfers afterwards; Ended tells them.
    ~Owner() {
        transfers->Thread()->Run([this] { transfers->EndAll(); });
    }
    std::shared_ptr<Transfers> transfers = std::make_shared<Transfers>();
};
WorldLocal<Owner> owner;
}  // namespace

std::shared_ptr<Transfers> Transfers::Current() {
    return owner->transfers;
}

Transfers::Transfers() : thread(NetworkThread::Current()) {
    // The static variable initializes curl once per process, even if several threads get here at
    // the same time.
    static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
    multi = ready == CURLE_OK ? curl_multi_init() : nullptr;
    if (!multi) throw std::runtime_error("can't start the web client");
    curl_multi_setopt(multi, CURLMOPT_SOCKETFUNCTION, &OnSocket);
    curl_multi_setopt(multi, CURLMOPT_SOCKETDATA, this);
    curl_multi_setopt(multi, CURLMOPT_TIMERFUNCTION, &OnTimer);
    curl_multi_setopt(multi, CURLMOPT_TIMERDATA, this);
}

// Frees no curl handles: the last reference may be dropped on another thread, so EndAll has to do
// that beforehand.
Transfers::~Transfers() = default;

void Transfers::EndAll() {
    while (!running.empty()) End(running.begin()->first);
    curl_multi_cleanup(std::exchange(multi, nullptr));
}

// Sends nothing yet. Adding the handle makes curl set a timer through OnTimer, and the transfer
// begins when that fires.
void Transfers::Start(void* easy, std::function<void(int)> finished) {
    curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(easy, CURLOPT_QUICK_EXIT, 1L);  // don't wait for name servers that don't answer
    running[easy] = std::move(finished);
    curl_multi_add_handle(multi, easy);
}

void Transfers::End(void* easy) {
    // Taking the entry out first makes a second End for the same handle do nothing. The handle
    // must leave multi before it is freed.
    auto entry = running.extract(easy);
    if (entry.empty()) return;
    curl_multi_remove_handle(multi, easy);
    curl_easy_cleanup(easy);
}

int Transfers::OnSocket(void*, int socket, int what, void* self, void*) {
    auto& transfers = *static_cast<Transfers*>(self);
    if (what == CURL_POLL_REMOVE) {
        transfers.thread->Unwatch(socket);
        return 0;
    }
    uint32_t events = (what & CURL_POLL_IN ? uint32_t(EPOLLIN) : 0) | (what & CURL_POLL_OUT ? uint32_t(EPOLLOUT) : 0);
    transfers.thread->Watch(socket, events, [&transfers, socket](uint32_t happened) {
        int action = (happened & EPOLLIN ? CURL_CSELECT_IN : 0) | (happened & EPOLLOUT ? CURL_CSELECT_OUT : 0) |
                     (happened & (EPOLLERR | EPOLLHUP) ? CURL_CSELECT_ERR : 0);
        transfers.Act(socket, action);
    });
    return 0;
}

int Transfers::OnTimer(void*, long milliseconds, void* self) {
    auto& transfers = *static_cast<Transfers*>(self);
    // Curl has a single timer, and each call replaces it. Counting up before the check for -1 also
    // cancels the old one. For example, if timer 4 is due in 200 ms and curl then asks for 50 ms,
    // that is timer 5, and number 4 does nothing when it fires.
    uint64_t mine = ++transfers.timer;
    if (milliseconds < 0) return 0;
    transfers.thread->PostAfter(TimeSpan::FromMilliseconds(double(milliseconds)),
                                [weak = transfers.weak_from_this(), mine] {
                                    auto transfers = weak.lock();
                                    if (transfers && transfers->multi && transfers->timer == mine)
                                        transfers->Act(CURL_SOCKET_TIMEOUT, 0);
                                });
    return 0;
}

void Transfers::Act(int socket, int events) {
    int active = 0;
    curl_multi_socket_action(multi, socket, events, &active);
    ReportFinished();
}

void Transfers::ReportFinished() {
    int left = 0;
    while (CURLMsg* message = curl_multi_info_read(multi, &left)) {
        if (message->msg != CURLMSG_DONE) continue;
        int result = message->data.result;
        auto found = running.find(message->easy_handle);
        if (found == running.end()) continue;
        // The callback may call End, which erases this entry, so it is moved out before it runs.
        // The result was copied for the same reason: the message doesn't outlive the handle.
        auto finished = std::exchange(found->second, nullptr);
        if (finished) finished(result);
    }
}

void ApplyTls(void* easy, const TlsOptions& options) {
    if (!options.caFile.empty()) {
        curl_easy_setopt(easy, CURLOPT_CAINFO, options.caFile.c_str());
        // Without this, curl could also accept authorities from the system's directory.
        curl_easy_setopt(easy, CURLOPT_CAPATH, nullptr);
        if (HoldsPlayerKey(options.caFile)) {
            curl_easy_setopt(easy, CURLOPT_SSLCERT, options.caFile.c_str());
            curl_easy_setopt(easy, CURLOPT_SSLKEY, options.caFile.c_str());
        }
    }
    if (!options.pinnedKeys.empty()) {
        std::string keys;
        // Two keys A and B give "sha256//A;sha256//B". Curl checks them even if checkCertificate
        // is false.
        for (auto& key : options.pinnedKeys) keys += (keys.empty() ? "sha256//" : ";sha256//") + key;
        curl_easy_setopt(easy, CURLOPT_PINNEDPUBLICKEY, keys.c_str());
    }
    curl_easy_setopt(easy, CURLOPT_SSL_VERIFYPEER, options.checkCertificate ? 1L : 0L);
    curl_easy_setopt(easy, CURLOPT_SSL_VERIFYHOST, options.checkCertificate ? 2L : 0L);
    // This is the lowest version allowed; newer ones can still be negotiated.
    curl_easy_setopt(easy, CURLOPT_SSLVERSION, long(CURL_SSLVERSION_TLSv1_2));
}

void BypassProxyOnThisMachine(void* easy) {
    const char* variable = std::getenv("no_proxy");
    if (!variable || !*variable) variable = std::getenv("NO_PROXY");
    // The option replaces the variable, so it has to repeat the player's own exceptions. "*" only works alone.
    std::string direct = variable ? variable : "";
    if (direct != "*") direct = "localhost,127.0.0.0/8,::1," + direct;
    curl_easy_setopt(easy, CURLOPT_NOPROXY, direct.c_str());
}

std::string TransferError(int result, const char* details) {
    return details && *details ? details : curl_easy_strerror(CURLcode(result));
}

}  // namespace Engine::Detail
