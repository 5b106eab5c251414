#pragma once

#include <string>

namespace Stratolance::Match {

/// The room scheduler's own client library, libvarnel.so. Everything is static, because the library belongs to the
/// whole process and its callbacks have no arguments.
class VarnelLibrary {
public:
    enum class Status { Ready, Occupied, Terminating, Terminated };

    /// Loads the library. Returns false if this machine doesn't have it. Call it before the other functions.
    static bool Open();
    /// Connects to the scheduler. Returns false if that fails. scheduler and roomId may be empty.
    static bool Start(const std::string& endpoint, const std::string& scheduler, const std::string& roomId);
    static void Ping();
    static void Report(Status status);
    /// True if the scheduler wants the room to shut down.
    static bool Terminating();
};

}  // namespace Stratolance::Match
