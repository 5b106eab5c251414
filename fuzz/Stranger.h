#pragma once

#include <string_view>

/// What a stranger sends. Each .cpp file of this folder is a program that does with it what the game or a server does.
/// Whatever the bytes are, it returns: a bad access, an exception that nobody expects and a minute of work are faults.
void Read(std::string_view bytes);

/// Somebody who connects to a server of this process over TCP.
class Stranger {
public:
    explicit Stranger(int port);
    /// Leaves no port behind that waits for late packets: thousands come each second.
    ~Stranger();
    Stranger(const Stranger&) = delete;
    Stranger& operator=(const Stranger&) = delete;

    /// As much as the server's buffers take.
    void Send(std::string_view bytes) const;
    void SayNoMore() const;
    /// What the server answers counts for nothing.
    bool IsConnected() const;

private:
    const int file;
};
