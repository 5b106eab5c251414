#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include <sys/types.h>

namespace Support {

/// A real server program that serves a test, on a free port of this machine and in a folder of its own. It ends with
/// this object, and with the test program however that ends.
///     Support::LocalServer bus("nats-server", {"-a", "127.0.0.1", "-p", "{port}"});
class LocalServer {
public:
    /// Returns when the server takes connections. In the arguments {port} and {folder} are filled in.
    LocalServer(std::string program, std::vector<std::string> arguments);
    ~LocalServer();
    LocalServer(const LocalServer&) = delete;
    LocalServer& operator=(const LocalServer&) = delete;

    int Port() const { return port; }
    /// As if the machine had lost power.
    void Stop();
    /// Again, on the same port and with the same files.
    void Start();
    /// As if its machine had vanished: it keeps its connections and says nothing.
    void FallSilent();
    void SpeakAgain();

private:
    bool TryStart();

    std::string program;
    std::vector<std::string> arguments;
    std::filesystem::path folder;
    int port = 0;
    pid_t process = 0;
};

}  // namespace Support
