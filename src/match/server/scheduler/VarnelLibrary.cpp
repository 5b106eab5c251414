/*
 * Binds the functions of libvarnel.so at run time, so the program also starts on machines without
 * it. Open fills the function table, Start creates the one client of the process, and Ping and
 * Report call through the table with that client. A shutdown request arrives through a callback,
 * which sets a flag that Terminating reads.
 */
#include "match/server/scheduler/VarnelLibrary.h"

#include <atomic>

#include <dlfcn.h>

#include "libs/logging/Logger.h"

namespace Stratolance::Match {
namespace {

using Client = void*;

// The pointers are null until Open succeeds, so nothing may be called through them earlier.
struct Functions {
    void (*setDebug)(void (*callback)(const char* text)) = nullptr;
    void (*setOnTerminating)(void (*callback)()) = nullptr;
    Client (*createClient)(const char* endpoint, int pingInterval) = nullptr;
    bool (*initialize)(Client) = nullptr;
    bool (*initializeWithSchedulerAndId)(Client, const char* scheduler, const char* roomId) = nullptr;
    bool (*ping)(Client, const char* metadata) = nullptr;
    // Indexed by the value of Status, from Ready = 0 to Terminated = 3. A new status needs a
    // larger array and its own entry in FindFunctions.
    bool (*report[4])(Client) = {};  // by Status
};

Functions functions;
// Atomic, because the library's thread reads the client and sets the flag while other threads use
// them.
std::atomic<Client> client;
std::atomic<bool> terminating;

template <class Function>
void Find(void* library, const char* name, Function& function) {
    // dlsym returns an untyped address, so nothing checks that the field's signature matches the
    // library's function.
    function = reinterpret_cast<Function>(::dlsym(library, name));
    if (!function) throw std::runtime_error(std::string("there is no function ") + name);
}

// Collects the pointers in a local table. If one is missing, the exception leaves the global table
// as it was.
Functions FindFunctions(void* library) {
    Functions found;
    Find(library, "set_debug", found.setDebug);
    Find(library, "set_on_terminating", found.setOnTerminating);
    Find(library, "internal_create_client_with_ping_interval", found.createClient);
    Find(library, "internal_initialize", found.initialize);
    Find(library, "internal_initialize_with_scheduler_and_id", found.initializeWithSchedulerAndId);
    Find(library, "internal_ping_with_metadata", found.ping);
    Find(library, "internal_room_ready", found.report[int(VarnelLibrary::Status::Ready)]);
    Find(library, "internal_room_occupied", found.report[int(VarnelLibrary::Status::Occupied)]);
    Find(library, "internal_room_terminating", found.report[int(VarnelLibrary::Status::Terminating)]);
    Find(library, "internal_room_terminated", found.report[int(VarnelLibrary::Status::Terminated)]);
    return found;
}

/// The library calls this on a thread of its own.
void HandleTerminating() {
    VarnelLibrary::Report(VarnelLibrary::Status::Terminating);
    terminating = true;
}

}  // namespace

bool VarnelLibrary::Open() {
    // RTLD_NOW resolves the library's own undefined symbols now, so a missing one makes loading
    // fail here and not in a later call.
    void* library = ::dlopen("libvarnel.so", RTLD_NOW);
    if (!library) return false;
    try {
        functions = FindFunctions(library);
        return true;
    } catch (const std::exception& error) {
        Logger::LogError("Can't use libvarnel.so: {reason}", error.what());
        return false;
    }
}

bool VarnelLibrary::Start(const std::string& endpoint, const std::string& scheduler, const std::string& roomId) {
    functions.setDebug([](const char*) {});
    functions.setOnTerminating(HandleTerminating);
    client = functions.createClient(endpoint.c_str(), 0);
    // The names are passed only as a pair. If one of them is empty, the other isn't used either.
    if (scheduler.empty() || roomId.empty()) return functions.initialize(client);
    return functions.initializeWithSchedulerAndId(client, scheduler.c_str(), roomId.c_str());
}

void VarnelLibrary::Ping() {
    functions.ping(client, "{}");
}

void VarnelLibrary::Report(Status status) {
    functions.report[int(status)](client);
}

bool VarnelLibrary::Terminating() {
    return terminating;
}

}  // namespace Stratolance::Match
