/*
 * Runs a mosquitto client on its own thread and turns its callbacks into tasks and posted
 * messages. The constructor creates State and starts Run, which connects and then calls
 * mosquitto_loop until the connection ends. Callbacks arrive inside that loop: the broker's answer
 * settles `login`, confirmations settle entries of `waiting`, and messages are posted to the
 * world. Ask adds those entries from the caller's thread, so both sides take `lock`. The
 * destructor cancels open tasks, then joins the thread or leaves it behind with its share of
 * State.
 */
#include "engine/mqtt/MqttConnection.h"

#include <atomic>
#include <chrono>
#include <csignal>
#include <cstring>
#include <map>
#include <thread>

#include <mosquitto.h>

#include "engine/net/PlayerKey.h"
#include "engine/world/World.h"

namespace Engine {
namespace {

constexpr int KeepAliveSeconds = 15;
constexpr std::chrono::seconds AnswerPatience{100}, FarewellPatience{1};
// In MQTT 3.1.1, the broker answers a subscription with a level from 0 to 2, or with 0x80 for a
// failure.
constexpr int Refusal = 0x80;

constexpr const char* NoAnswer = "The broker doesn't answer";

std::string TextOfError(int code) {
    // For this code the reason is in errno, so call this directly after the failed call, before
    // another one changes it.
    return code == MOSQ_ERR_ERRNO ? std::strerror(errno) : mosquitto_strerror(code);
}
void Check(int code) {
    if (code != MOSQ_ERR_SUCCESS) throw std::runtime_error(TextOfError(code));
}

}  // namespace

/// Shared with the connection's thread, which may outlive the MqttConnection if the broker can't be reached.
struct MqttConnection::State {
    World& world;
    // MqttConnection owns the listener. Messages that were posted before its end but run
    // afterwards find nothing here and are dropped.
    const std::weak_ptr<const Listener> listener;
    std::string host;
    int port;
    mosquitto* client = nullptr;
    std::thread thread;
    std::atomic<bool> isConnected{false};
    TaskSource<MqttConnectResult> login;

    std::mutex lock;
    // The following members are protected by the lock.
    bool isReached = false, isEnding = false;
    struct Request {
        TaskSource<> answered;
        std::chrono::steady_clock::time_point end = std::chrono::steady_clock::now() + AnswerPatience;
    };
    /// Requests that the broker hasn't confirmed yet, by their number.
    std::map<int, Request> waiting;

    State(const MqttLogin& login, const std::shared_ptr<const Listener>& listener)
        : world(World::Current()), listener(listener), host(login.host), port(login.port) {
        // Runs once per process. A failure is kept and makes each later connection throw as well.
        static const int prepared = mosquitto_lib_init();
        Check(prepared);
        // The client stores `this` for its callbacks, so a State must stay at its address. That is
        // why it can't be copied.
        client = mosquitto_new(login.clientId.c_str(), true, this);
        if (!client) throw std::runtime_error(std::strerror(errno));
        try {
            Configure(login);
        } catch (...) {
            // The destructor doesn't run if the constructor throws, so the client has to be freed
            // here.
            mosquitto_destroy(client);
            throw;
        }
    }
    ~State() { mosquitto_destroy(client); }
    State(const State&) = delete;
    State& operator=(const State&) = delete;

    void Configure(const MqttLogin& login) {
        Check(mosquitto_threaded_set(client, true));
        Check(mosquitto_username_pw_set(client, login.userName.c_str(), login.password.c_str()));
        if (login.caFile.empty()) {
            Check(mosquitto_int_option(client, MOSQ_OPT_TLS_USE_OS_CERTS, 1));
        } else {
            const char* file = login.caFile.c_str();
            // If HoldsPlayerKey agrees, the same file serves as authorities, client certificate
            // and private key. Otherwise the client shows no certificate.
            const char* own = HoldsPlayerKey(login.caFile) ? file : nullptr;
            Check(mosquitto_tls_set(client, file, nullptr, own, own, nullptr));
        }
        mosquitto_connect_callback_set(
            client, [](mosquitto*, void* state, int answer) { static_cast<State*>(state)->OnAnswer(answer); });
        mosquitto_subscribe_callback_set(client, [](mosquitto*, void* state, int id, int count, const int* granted) {
            static_cast<State*>(state)->OnDone(id, count > 0 && granted[0] < Refusal);
        });
        mosquitto_unsubscribe_callback_set(
            client, [](mosquitto*, void* state, int id) { static_cast<State*>(state)->OnDone(id, true); });
        mosquitto_message_callback_set(client, [](mosquitto*, void* state, const mosquitto_message* message) {
            static_cast<State*>(state)->OnMessage(*message);
        });
    }

    void OnAnswer(int answer) {
        isConnected = answer == 0;
        // Answers from 0 to 5 complete the task, even refusals: 4 gives BadUserNameOrPassword. An
        // unknown number makes it fail.
        if (answer >= 0 && answer <= int(MqttConnectResult::NotAuthorized)) {
            login.Complete(MqttConnectResult(answer));
        } else {
            login.Fail("The broker sent an unknown answer to the login");
        }
    }
    void OnDone(int id, bool isAccepted) {
        std::lock_guard guard(lock);
        const auto found = waiting.find(id);
        // This is no error: FailOverdue or the destructor may have removed the request before its
        // confirmation came.
        if (found == waiting.end()) return;
        if (isAccepted)
            found->second.answered.Complete();
        else
            found->second.answered.Fail("The broker refused the request");
        waiting.erase(found);
    }
    void OnMessage(const mosquitto_message& message) const {
        // Topic and payload are copied, because mosquitto frees the message after the callback.
        world.Post([listener = listener, topic = std::string(message.topic),
                    payload = std::string(static_cast<const char*>(message.payload), size_t(message.payloadlen))] {
            if (const auto hears = listener.lock()) (*hears)(topic, payload);
        });
    }

    /// Sends a request. The task completes when the broker confirms it.
    template <class Send>
    Task<> Ask(Send send) {
        const TaskSource<> answered;
        std::lock_guard guard(lock);  // the answer may arrive before the request's number is stored
        int id = 0;
        const int code = isConnected ? send(&id) : MOSQ_ERR_NO_CONN;
        if (code == MOSQ_ERR_SUCCESS)
            waiting.emplace(id, Request{answered});
        else
            answered.Fail(TextOfError(code));
        return answered.GetTask();
    }

    /// Gives up requests that the broker hasn't confirmed in time. Call it with the lock.
    void FailOverdue() {
        std::erase_if(waiting, [now = std::chrono::steady_clock::now()](const auto& entry) {
            if (entry.second.end > now) return false;
            entry.second.answered.Fail(NoAnswer);
            return true;
        });
    }

    void Run() {
        int code = mosquitto_connect(client, host.c_str(), port, KeepAliveSeconds);
        // If the loop below ends without an error code, time has run out, so that is the text to
        // begin with.
        std::string problem = code == MOSQ_ERR_SUCCESS ? NoAnswer : TextOfError(code);
        auto end = std::chrono::steady_clock::now() + AnswerPatience;
        bool isLeaving = false;
        // There is no deadline while the connection stands. Before the login is answered, 100
        // seconds count from the end of mosquitto_connect; after isEnding is noticed, one second
        // does.
        while (code == MOSQ_ERR_SUCCESS && ((isConnected && !isLeaving) || std::chrono::steady_clock::now() < end)) {
            {
                std::lock_guard guard(lock);
                isReached = true;
                if (isEnding && !isConnected) break;
                // Set only on the first pass that sees isEnding. Otherwise each further pass would
                // push the deadline back again.
                if (isEnding && !isLeaving) end = std::chrono::steady_clock::now() + FarewellPatience;
                isLeaving = isEnding;
                FailOverdue();
            }
            // Called without the lock, because OnDone takes it on this same thread and would block
            // forever. The wait of 100 ms lets the loop notice isEnding and overdue requests soon.
            code = mosquitto_loop(client, 100, 1);
            if (code != MOSQ_ERR_SUCCESS) problem = TextOfError(code);
        }
        std::lock_guard guard(lock);
        isConnected = false;
        if (isEnding) return;  // the destructor has cancelled all tasks
        login.Fail(problem);
        for (auto& [id, request] : waiting) request.answered.Fail(problem);
        waiting.clear();
    }
};

MqttConnection::MqttConnection(const MqttLogin& login, Listener listener)
    : listener(std::make_shared<Listener>(std::move(listener))), state(std::make_shared<State>(login, this->listener)) {
    // Signals are handled by the main thread. In this thread, writing to a broken connection must not end the program.
    sigset_t all, before;
    sigfillset(&all);
    // A new thread inherits the mask, so signals are blocked just before it starts and restored
    // right after.
    pthread_sigmask(SIG_SETMASK, &all, &before);
    // The thread holds its own share of State, which keeps the client alive even after a detach.
    state->thread = std::thread([state = state] { state->Run(); });
    pthread_sigmask(SIG_SETMASK, &before, nullptr);
}

MqttConnection::~MqttConnection() {
    bool isReached = false;
    {
        std::lock_guard guard(state->lock);
        state->isEnding = true;
        // Read under the lock with which Run sets it. If it is still false, Run finds isEnding on
        // its first pass and leaves without using the connection.
        isReached = state->isReached;
        state->login.Cancel();
        for (auto& [id, request] : state->waiting) request.answered.Cancel();
        state->waiting.clear();
    }
    if (isReached) {
        mosquitto_disconnect(state->client);
        state->thread.join();
    } else {
        state->thread.detach();  // reaching an unavailable host may take minutes
    }
}

Task<MqttConnectResult> MqttConnection::Connected() const {
    return state->login.GetTask();
}

bool MqttConnection::IsConnected() const {
    return state->isConnected;
}

Task<> MqttConnection::Subscribe(const std::string& topic) {
    // Capturing by reference works because Ask calls this before it returns.
    return state->Ask([&](int* id) { return mosquitto_subscribe(state->client, id, topic.c_str(), 0); });
}

Task<> MqttConnection::Unsubscribe(const std::string& topic) {
    return state->Ask([&](int* id) { return mosquitto_unsubscribe(state->client, id, topic.c_str()); });
}

void MqttConnection::Publish(const std::string& topic, const std::string& payload) {
    if (!state->isConnected) throw std::runtime_error(mosquitto_strerror(MOSQ_ERR_NO_CONN));
    Check(mosquitto_publish(state->client, nullptr, topic.c_str(), int(payload.size()), payload.data(), 0, false));
}

}  // namespace Engine
