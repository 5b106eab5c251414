/*
 * Runs one thread that waits in epoll for file descriptors, posted actions and timers. Other
 * threads add work under a lock and write to an eventfd, which ends the wait. Each round of Serve
 * then handles the ready files, runs what is due, calls the afterWork handler and checks whether
 * to end. Handlers and actions run without the lock, so they may post more work. End joins the
 * thread before the containers are emptied and the descriptors are closed.
 */
#include "engine/net/NetworkThread.h"

#include <csignal>
#include <future>
#include <system_error>

#include <sys/epoll.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include "engine/world/World.h"

namespace Engine {
namespace {
using SteadyClock = std::chrono::steady_clock;

/// Ends the thread with the world, even if other code still holds the NetworkThread object.
struct ThreadOwner {
    explicit ThreadOwner(World& world) : thread(std::make_shared<NetworkThread>(world)) {}
    ~ThreadOwner() { thread->End(); }
    std::shared_ptr<NetworkThread> thread;
};
WorldLocal<ThreadOwner> threadOwner;
}  // namespace

// The lock guards actions, timers and ending. handlers and afterWork have no lock, because they
// belong to the network thread while it runs.
struct NetworkThread::Parts {
    explicit Parts(World& world) : world(world) {}

    void Serve();
    void RunDue();
    int MillisecondsToNextTimer();

    World& world;
    int poll = -1;
    int wake = -1;
    std::mutex lock;
    std::vector<std::function<void()>> actions;
    std::multimap<SteadyClock::time_point, std::function<void()>> timers;
    bool ending = false;
    // The handlers are shared, so that one can remove itself while it runs.
    std::unordered_map<int, std::shared_ptr<std::function<void(uint32_t)>>> handlers;
    std::function<void()> afterWork;
    std::thread thread;
};

std::shared_ptr<NetworkThread> NetworkThread::Current() {
    return threadOwner->thread;
}

NetworkThread::NetworkThread(World& world) : parts(std::make_unique<Parts>(world)) {
    parts->poll = epoll_create1(EPOLL_CLOEXEC);
    parts->wake = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);
    if (parts->poll < 0 || parts->wake < 0)
        throw std::system_error(errno, std::generic_category(), "can't start the network thread");
    // Registered before the thread starts, since handlers has no lock. Reading sets the counter
    // back to zero; otherwise epoll would report it as readable again and again.
    Watch(parts->wake, EPOLLIN, [wake = parts->wake](uint32_t) {
        eventfd_t ignored;
        eventfd_read(wake, &ignored);
    });
    parts->thread = std::thread([parts = parts.get()] { parts->Serve(); });
}

NetworkThread::~NetworkThread() {
    End();
    ::close(parts->poll);
    ::close(parts->wake);
}

void NetworkThread::End() {
    if (!parts->thread.joinable()) return;
    {
        std::lock_guard guard(parts->lock);
        parts->ending = true;
    }
    eventfd_write(parts->wake, 1);
    parts->thread.join();
    // Destroying the actions may call Post or Unwatch, so they leave the containers first.
    auto actions = std::exchange(parts->actions, {});
    auto timers = std::exchange(parts->timers, {});
    auto handlers = std::exchange(parts->handlers, {});
}

void NetworkThread::Post(std::function<void()> action) {
    bool first;
    {
        std::lock_guard guard(parts->lock);
        if (parts->ending) return;
        // Only the first action in an empty queue has to wake the thread, because RunDue takes
        // them all at once.
        first = parts->actions.empty();
        parts->actions.push_back(std::move(action));
    }
    if (first) eventfd_write(parts->wake, 1);
}

void NetworkThread::PostAfter(TimeSpan delay, std::function<void()> action) {
    // A tick is 100 nanoseconds: 10,000 ticks make 1,000,000 nanoseconds, or 1 millisecond.
    auto due = SteadyClock::now() + std::chrono::nanoseconds(delay.Ticks() * 100);
    {
        std::lock_guard guard(parts->lock);
        if (parts->ending) return;
        parts->timers.emplace(due, std::move(action));
    }
    // On the network thread itself, Serve works out the waiting time anew before it waits again.
    if (!OnThread()) eventfd_write(parts->wake, 1);
}

bool NetworkThread::OnThread() const {
    return std::this_thread::get_id() == parts->thread.get_id();
}

void NetworkThread::Run(const std::function<void()>& action) {
    if (OnThread()) return action();
    std::promise<void> done;
    Post([&] {
        action();
        done.set_value();
    });
    done.get_future().wait();
}

void NetworkThread::Watch(int file, uint32_t events, std::function<void(uint32_t)> handler) {
    auto& place = parts->handlers[file];
    epoll_event event{.events = events, .data = {.fd = file}};
    // Changing fails if epoll doesn't know the file yet, and then it is added.
    if (epoll_ctl(parts->poll, EPOLL_CTL_MOD, file, &event) != 0) epoll_ctl(parts->poll, EPOLL_CTL_ADD, file, &event);
    place = std::make_shared<std::function<void(uint32_t)>>(std::move(handler));
}

void NetworkThread::Unwatch(int file) {
    if (parts->handlers.erase(file)) epoll_ctl(parts->poll, EPOLL_CTL_DEL, file, nullptr);
}

void NetworkThread::AfterWork(std::function<void()> handler) {
    parts->afterWork = std::move(handler);
}

void NetworkThread::Parts::Serve() {
    World::Use use(world);
    // Writing to a connection that the other side has closed must return an error, not end the program.
    sigset_t brokenPipe;
    sigemptyset(&brokenPipe);
    sigaddset(&brokenPipe, SIGPIPE);
    pthread_sigmask(SIG_BLOCK, &brokenPipe, nullptr);

    std::array<epoll_event, 64> events;
    for (;;) {
        // If a signal interrupts the wait, count is -1, and the round goes on without events.
        int count = epoll_wait(poll, events.data(), int(events.size()), MillisecondsToNextTimer());
        for (int i = 0; i < count; ++i) {
            auto found = handlers.find(events[size_t(i)].data.fd);
            // A handler earlier in this batch may have unwatched the file.
            if (found == handlers.end()) continue;
            auto handler = found->second;
            try {
                (*handler)(events[size_t(i)].events);
            } catch (...) {
                LogCurrentException("on the network thread");
            }
        }
        RunDue();
        if (afterWork) afterWork();
        std::lock_guard guard(lock);
        if (ending) return;
    }
}

void NetworkThread::Parts::RunDue() {
    std::vector<std::function<void()>> due;
    {
        std::lock_guard guard(lock);
        // Work that is posted from here on waits for the next round, so actions that post others
        // can't keep the thread from its files.
        due.swap(actions);
        auto end = timers.upper_bound(SteadyClock::now());
        for (auto timer = timers.begin(); timer != end; ++timer) due.push_back(std::move(timer->second));
        timers.erase(timers.begin(), end);
    }
    for (auto& action : due) {
        try {
            action();
        } catch (...) {
            LogCurrentException("on the network thread");
        }
        // Frees what the action has captured before the next one runs, not only at the end of the
        // list.
        action = nullptr;
    }
}

int NetworkThread::Parts::MillisecondsToNextTimer() {
    std::lock_guard guard(lock);
    if (!actions.empty()) return 0;
    if (timers.empty()) return -1;
    // Rounded up: with 0.4 ms left, a result of 0 would make the thread spin until the timer is
    // due. An overdue timer gives 0. One that is 90 seconds away gives 60,000; the loop then finds
    // nothing due and waits again.
    auto rest = std::chrono::ceil<std::chrono::milliseconds>(timers.begin()->first - SteadyClock::now()).count();
    return int(std::clamp<int64_t>(rest, 0, 60'000));
}

}  // namespace Engine
