#pragma once

#include <mutex>
#include <string_view>

namespace Engine {

/// Standard output or standard error, for messages that mustn't stop the program. If nobody reads them, for example
/// because somebody has pressed Ctrl+S in the terminal, they are dropped, and the next one that gets through says how
/// many are missing. A closed pipe sends SIGPIPE, which the program has to catch or ignore. Any thread can write.
class LogOutput {
public:
    static LogOutput& StandardOutput();
    static LogOutput& StandardError();
    /// Makes writing to standard error fail instead of blocking if nobody reads it. Libraries write their own messages
    /// there, and if one of their threads blocked, the program couldn't exit.
    static void KeepStderrFromBlocking();

    /// Waits up to 20 ms if the reader is slow. After a message was dropped, it doesn't wait again until one gets
    /// through.
    void Write(std::string_view text);

private:
    constexpr explicit LogOutput(int file) : file(file) {}
    bool Put(std::string_view text);

    static inline std::mutex lock;  // for both outputs, because they may lead to the same terminal
    const int file;
    int dropped = 0;
};

}  // namespace Engine
