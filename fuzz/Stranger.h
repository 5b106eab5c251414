#pragma once

#include <string_view>

/// Feeds untrusted bytes to a part of the game or of a server. Each .cpp file of this folder implements it in a program
/// of its own. It must return for every input: a memory error, an unexpected exception or a minute of work counts as a
/// fault.
void Read(std::string_view bytes);

/// A TCP client of a server in this process that sends arbitrary bytes.
class Stranger {
public:
    explicit Stranger(int port);
    /// Resets the connection, so that thousands of them each second don't use up all ports.
    ~Stranger();
    Stranger(const Stranger&) = delete;
    Stranger& operator=(const Stranger&) = delete;

    /// Sends as many of the bytes as fit into the server's buffers.
    void Send(std::string_view bytes) const;
    void SayNoMore() const;
    /// Reads and ignores what the server has answered. False if it has closed the connection.
    bool IsConnected() const;

private:
    const int file;
};
