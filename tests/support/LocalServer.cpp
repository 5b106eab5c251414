/*
 * Runs a server program as a child process and polls its loopback port until a connection
 * succeeds. The constructor picks a new port for each attempt, while Start keeps the port, folder
 * and arguments, so a restarted server finds its old files. TryStart and Stop set the process ID
 * back to 0 once the child has been waited for.
 */
#include "support/LocalServer.h"

#include <chrono>
#include <csignal>
#include <fstream>
#include <sstream>
#include <stdexcept>
#include <thread>

#include <fcntl.h>
#include <netinet/in.h>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include "support/FreePort.h"

namespace Support {
namespace {

bool TakesConnections(int port) {
    const int socket = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const sockaddr_in address{
        .sin_family = AF_INET, .sin_port = htons(uint16_t(port)), .sin_addr = {htonl(INADDR_LOOPBACK)}};
    const bool connected = ::connect(socket, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0;
    ::close(socket);
    return connected;
}

// Searching goes on behind the inserted text, so a replacement that contains the placeholder isn't
// replaced again. The text to find must not be empty, or the loop wouldn't end.
std::string Replaced(std::string text, const std::string& what, const std::string& with) {
    for (size_t at = 0; (at = text.find(what, at)) != text.npos; at += with.size()) text.replace(at, what.size(), with);
    return text;
}

}  // namespace

LocalServer::LocalServer(std::string program, std::vector<std::string> arguments)
    : program(std::move(program)), arguments(std::move(arguments)) {
    for (int attempt = 0; attempt < 5; ++attempt) {  // Another process may take the port before the server does.
        port = FreePort();
        if (TryStart()) return;
    }
    std::ostringstream log;
    log << std::ifstream(folder / "log").rdbuf();
    throw std::runtime_error(this->program + " does not start: " + log.str());
}

LocalServer::~LocalServer() {
    Stop();
}

void LocalServer::Start() {
    if (!TryStart()) throw std::runtime_error(program + " does not start again");
}

bool LocalServer::TryStart() {
    std::vector<std::string> texts{program};
    for (auto& argument : arguments) {
        texts.push_back(Replaced(Replaced(argument, "{port}", std::to_string(port)), "{folder}", folder.path.string()));
    }
    std::vector<char*> words;
    // These pointers lead into the strings of texts, which must not grow any more. The null
    // pointer marks the end for exec.
    for (auto& text : texts) words.push_back(text.data());
    words.push_back(nullptr);
    const std::string logFile = folder / "log", inSystemFolder = "/usr/sbin/" + program;

    process = ::fork();
    if (process == 0) {
        ::prctl(PR_SET_PDEATHSIG, SIGKILL);
        // Appending keeps the output of earlier attempts, so the constructor's error shows all of
        // them.
        int log = ::open(logFile.c_str(), O_WRONLY | O_CREAT | O_APPEND, 0600);
        ::dup2(log, STDOUT_FILENO);
        ::dup2(log, STDERR_FILENO);
        ::execvp(words[0], words.data());
        ::execv(inSystemFolder.c_str(), words.data());
        ::_exit(127);
    }
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (std::chrono::steady_clock::now() < end) {
        // Checked before the port, so that a stranger listening there isn't taken for a server
        // that has already exited.
        if (::waitpid(process, nullptr, WNOHANG) == process) {
            process = 0;
            return false;
        }
        if (TakesConnections(port)) return true;
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    Stop();
    return false;
}

void LocalServer::FallSilent() {
    ::kill(process, SIGSTOP);
}

void LocalServer::SpeakAgain() {
    ::kill(process, SIGCONT);
}

void LocalServer::Stop() {
    // Signalling process 0 would kill the test program's own process group.
    if (process <= 0) return;
    ::kill(process, SIGKILL);
    ::waitpid(process, nullptr, 0);
    process = 0;
}

}  // namespace Support
