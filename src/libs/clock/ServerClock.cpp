/*
 * Asks servers for the time, over UDP or through a web service, and keeps the last valid answer.
 * Sync starts a request through the virtual Ask, and Await stores its result and reports it to
 * Finished. Bad replies and timeouts become exceptions on the way, so Await handles them all in
 * one place.
 */
#include "libs/clock/ServerClock.h"

#include "engine/base/Format.h"
#include "engine/net/UdpSocket.h"
#include "engine/net/WebRequest.h"
#include "engine/world/World.h"

namespace Dravo::Core::Ntp {
namespace {

using Engine::DateTime;
using Engine::Task;
using Engine::TimeSpan;

const TimeSpan AnswerTime = TimeSpan::FromSeconds(5);

/// Returns the time at which the server sent the reply.
DateTime TransmitTime(std::string_view reply) {
    constexpr size_t Length = 48, TransmitOffset = 40;
    constexpr int ServerMode = 4;
    // The low three bits of the first byte are the mode: 0x24 & 7 is 4, a server's reply. The
    // length is checked first because the code below reads up to byte 47.
    if (reply.size() < Length || (reply[0] & 7) != ServerMode)
        throw std::runtime_error("not the answer of a time server");
    auto number = [&](size_t at) {
        uint64_t value = 0;
        // The highest byte comes first: 0, 0, 1, 2 gives 258. Without the cast, bytes from 128 up
        // could be negative and spoil the higher bits.
        for (size_t i = at; i < at + 4; ++i) value = value << 8 | uint8_t(reply[i]);
        return value;
    };
    uint64_t seconds = number(TransmitOffset), fraction = number(TransmitOffset + 4);
    // Must come before the next step, which would turn 0 into a date in 2036.
    if (seconds == 0) throw std::runtime_error("the time server doesn't know the time");
    if (seconds >> 31 == 0) seconds += uint64_t(1) << 32;  // the 32-bit counter starts again at 0 in 2036
    // The fraction counts units of 1/2^32 second: 0x80000000 * 1000 >> 32 is 500. The product fits
    // easily into 64 bits.
    int64_t milliseconds = int64_t(fraction * 1000 >> 32);
    return DateTime(1900, 1, 1) + TimeSpan(int64_t(seconds) * TimeSpan::TicksPerSecond) +
           TimeSpan(milliseconds * TimeSpan::TicksPerMillisecond);
}

Task<DateTime> AskNtpServer(std::string address, int port) {
    std::string request(48, '\0');
    request[0] = 0x23;  // protocol version 4, client mode
    Engine::UdpSocket socket;
    socket.Send(address, port, request);
    // Skips datagrams from other senders, but at most ten, so that they can't prolong the wait
    // without end. Each Receive gets the full five seconds again.
    for (int strangers = 0; strangers < 10; ++strangers) {
        auto datagram = co_await socket.Receive(AnswerTime);
        if (!datagram) break;
        if (datagram->address == address && datagram->port == port) co_return TransmitTime(datagram->bytes);
    }
    throw std::runtime_error("no answer in time");
}

Task<DateTime> AskTimeService(std::string url) {
    Engine::WebRequest request;
    request.url = url;
    request.timeout = AnswerTime;
    Engine::WebResponse response = co_await request.Send();
    if (!response.Ok()) throw std::runtime_error(response.error);
    auto seconds = Engine::ParseInteger<int64_t>(response.body);
    // Checks the range before the conversion, so that an absurd number is reported as a failure
    // and not turned into a date.
    if (!seconds || *seconds < 0 || *seconds > DateTime(3000, 1, 1).ToUnixSeconds()) {
        throw std::runtime_error("failed to parse text to date " + response.body);
    }
    co_return DateTime::FromUnixSeconds(*seconds);
}

}  // namespace

void ServerClock::Sync() {
    ready = false;
    // Must rise before Await copies it. It also rises if there is no server, which invalidates
    // requests that are still open.
    ++questions;
    if (HasServer()) Await(Ask());
}

Task<> ServerClock::Await(Task<DateTime> answer) {
    const int question = questions;
    DateTime time;
    std::string error;
    try {
        time = co_await answer;
    } catch (const std::exception& failure) {
        error = failure.what();
    }
    // If Sync was called during the wait, a newer request counts. The answer to request 1 then
    // finds questions at 2 and is dropped, without a call of Finished or an event.
    if (question != questions) co_return;
    if (error.empty()) {
        serverTime = time;
        ready = true;
    }
    // Also called on success, with an empty text. The time and the ready flag are set before, so
    // Finished and the subscribers of OnReady can use them.
    Finished(error);
    if (error.empty()) OnReady.Raise();
}

void ServerClock::LogFailure(const std::string& message) {
    // Reads and clears the flag in one step, so only one message gets through until LogNextFailure
    // sets it again.
    if (std::exchange(logsFailure, false)) Engine::Log(Engine::LogLevel::Warning, message);
}

Task<DateTime> NtpClock::Ask() {
    // Moves on before asking, so a retry after a failure goes to another server if there are
    // several. With three servers the indexes are 1, 2, 0, 1. The list can't be empty here,
    // because Sync checks HasServer first.
    lastServer = (lastServer + 1) % servers.size();
    // AskNtpServer compares the sender of each datagram with this address, so it needs the
    // resolved address and not the host name.
    const std::string address = co_await AcquireServer(servers[lastServer]);
    co_return co_await AskNtpServer(address, port);
}

Task<std::string> NtpClock::AcquireServer(std::string host) {
    std::vector<std::string> addresses;
    try {
        addresses = co_await Engine::Resolve(host);
    } catch (const Engine::TaskCancelled&) {
        // Cancelling isn't a failed lookup, so it must not use up the one warning that LogFailure
        // lets through.
        throw;
    } catch (const std::exception& error) {
        LogFailure("Exception occurred acquiring NTP server: " + std::string(error.what()));
        throw;
    }
    if (addresses.empty()) {
        LogFailure("No NTP server found!");
        throw std::runtime_error(host + " has no address");
    }
    co_return addresses.front();
}

Task<DateTime> HTTPClock::Ask() {
    return AskTimeService(serverUrl);
}

void HTTPClock::Finished(const std::string& error) {
    if (!error.empty()) LogFailure(Engine::Format("Core: error while getting remote clock: {0}", error));
}

}  // namespace Dravo::Core::Ntp
