#include "match/server/room/GameRoomLogger.h"

#include <algorithm>
#include <climits>
#include <cstdio>
#include <mutex>

#include <poll.h>
#include <unistd.h>

namespace Stratolance::Match {
namespace {
/// Escapes control characters: text from players must not start new lines or control the terminal.
std::string AsOneLine(std::string_view text) {
    std::string line;
    for (char c : text) {
        if (c == '\n') {
            line += "\\n";
        } else if (c == '\r') {
            line += "\\r";
        } else if ((c >= 0 && c < ' ' && c != '\t') || c == 127) {
            line += fmt::format("\\x{:02x}", c);
        } else {
            line += c;
        }
    }
    return line;
}

/// Standard output that never blocks for long. If nobody reads it, lines are dropped, so that matches can go on.
class Output {
public:
    void Write(const std::string& line) {
        std::lock_guard guard(lock);
        if (dropped > 0 && !Put(fmt::format("\n{} lines are missing here: nobody read them\n", dropped))) {
            ++dropped;
            return;
        }
        dropped = 0;
        if (!Put(line)) dropped = 1;
    }

private:
    bool Put(std::string_view text) {
        std::fflush(stdout);
        while (!text.empty()) {
            // A pipe that is ready for writing takes at least PIPE_BUF bytes.
            pollfd file{STDOUT_FILENO, POLLOUT, 0};
            const int patience = dropped > 0 ? 0 : 20;  // milliseconds
            if (::poll(&file, 1, patience) != 1 || !(file.revents & POLLOUT)) return false;
            const ssize_t written = ::write(STDOUT_FILENO, text.data(), std::min<size_t>(text.size(), PIPE_BUF));
            if (written <= 0) return false;
            text.remove_prefix(size_t(written));
        }
        return true;
    }

    std::mutex lock;
    int dropped = 0;
};
}  // namespace

std::shared_ptr<Harrowen::Logging::ILogger> GameRoomLogger::WithFields(const Engine::Json&) {
    return std::make_shared<GameRoomLogger>();
}

void GameRoomLogger::Write(Harrowen::Logging::LogLevel, const std::string& message, const std::string& exception) {
    static Output output;  // shared by the whole process
    output.Write(AsOneLine(exception.empty() ? message : message + ". Exception: " + exception) + "\n");
}

}  // namespace Stratolance::Match
