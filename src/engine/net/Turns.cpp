#include "engine/net/Turns.h"

#include <algorithm>
#include <chrono>

#include "engine/base/Log.h"
#include "engine/world/World.h"

namespace Engine {
namespace {

struct TurnsOwner {
    explicit TurnsOwner(World& world) : turns(std::make_shared<Turns>(world)) {}
    std::shared_ptr<Turns> turns;
};
const WorldLocal<TurnsOwner> turnsOwner;

}  // namespace

/// The account or address to which the time of requests is charged.
struct Turns::Client {
    std::string name;
    /// Seconds that the main thread has worked for this client. Decreases with time.
    double used = 0;
};

class Turns::Line {
public:
    explicit Line(std::shared_ptr<Client> client) : client(std::move(client)) {}

    std::shared_ptr<Client> client;
    std::deque<std::function<void()>> work;
};

std::shared_ptr<Turns> Turns::Current() {
    return turnsOwner->turns;
}

std::shared_ptr<Turns::Client> Turns::Find(const std::string& who) {
    auto& client = clients[who];
    if (!client) client = std::make_shared<Client>(Client{.name = who});
    return client;
}

std::shared_ptr<Turns::Line> Turns::Open(const std::string& who) {
    std::lock_guard guard(lock);
    return std::make_shared<Line>(Find(who));
}

void Turns::Add(const std::shared_ptr<Line>& line, std::function<void()> work) {
    std::lock_guard guard(lock);
    if (line->work.empty()) waiting.push_back(line);
    line->work.push_back(std::move(work));
    Post();
}

void Turns::Post() {
    if (std::exchange(posted, true)) return;
    world.Post([weak = weak_from_this()] {
        if (const auto self = weak.lock()) self->Work();
    });
}

/// Runs waiting requests for up to 10 ms, so that the rest of the frame isn't delayed any longer.
void Turns::Work() {
    constexpr std::chrono::milliseconds Longest(10);
    Forget();
    std::function<void()> work;
    auto now = std::chrono::steady_clock::now();
    for (const auto end = now + Longest; now < end;) {
        current = Next(work);
        if (!current) return;
        whoseTurn = current->client->name;
        try {
            work();
        } catch (...) {
            LogCurrentException("while serving a client");
        }
        work = nullptr;
        const auto before = std::exchange(now, std::chrono::steady_clock::now());
        current->client->used += std::chrono::duration<double>(now - before).count();
        current = nullptr;
        whoseTurn.clear();
    }
    std::lock_guard guard(lock);
    posted = false;
    if (!waiting.empty()) Post();
}

std::shared_ptr<Turns::Line> Turns::Next(std::function<void()>& work) {
    /// In seconds. Clients who have used less count as equal. Otherwise known clients would wait until each of many
    /// newcomers had used as much time as they have.
    constexpr double Little = 0.25;
    std::lock_guard guard(lock);
    const auto next =
        std::ranges::min_element(waiting, {}, [&](auto& line) { return std::max(line->client->used, Little); });
    if (next == waiting.end()) {
        posted = false;
        return nullptr;
    }
    auto line = *next;
    work = std::move(line->work.front());
    line->work.pop_front();
    waiting.erase(next);
    if (!line->work.empty()) waiting.push_back(line);
    return line;
}

void Turns::CountFor(const std::string& who) {
    if (!current || whoseTurn == who) return;
    std::lock_guard guard(lock);
    current->client = Find(who);
    whoseTurn = who;
}

bool Turns::IsBusy() const {
    std::lock_guard guard(lock);
    return !waiting.empty();
}

/// Runs once per second. The time charged to each client halves about every ten seconds.
void Turns::Forget() {
    constexpr double Kept = 0.93, Nothing = 1e-6;
    const int64_t now =
        std::chrono::duration_cast<std::chrono::seconds>(std::chrono::steady_clock::now().time_since_epoch()).count();
    if (std::exchange(lastForgotten, now) == now) return;
    std::lock_guard guard(lock);
    std::erase_if(clients, [](auto& entry) {
        Client& client = *entry.second;
        client.used *= Kept;
        return client.used < Nothing && entry.second.use_count() == 1;
    });
}

}  // namespace Engine
