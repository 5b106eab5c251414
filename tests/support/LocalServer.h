#pragma once

#include <string>
#include <vector>

#include <sys/types.h>

#include "support/TemporaryFolder.h"

namespace Support {

/// Runs a real server program for a test, on a free port and in a folder of its own. The server ends with this object,
/// and also if the test program crashes.
///     Support::LocalServer bus("nats-server", {"-a", "127.0.0.1", "-p", "{port}"});
class LocalServer {
public:
    /// Starts the server, and returns once it accepts connections. {port} and {folder} in the arguments are replaced.
    LocalServer(std::string program, std::vector<std::string> arguments);
    ~LocalServer();
    LocalServer(const LocalServer&) = delete;
    LocalServer& operator=(const LocalServer&) = delete;

    int Port() const { return port; }
    /// Kills the server, as a power failure would.
    void Stop();
    /// Starts the server again, on the same port and with the same files.
    void Start();
    /// Suspends the server: its connections stay open, but it doesn't answer.
    void FallSilent();
    void SpeakAgain();

private:
    bool TryStart();

    std::string program;
    std::vector<std::string> arguments;
    const TemporaryFolder folder;
    int port = 0;
    pid_t process = 0;
};

}  // namespace Support
