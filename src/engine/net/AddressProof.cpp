/*
 * Makes newcomers show that they receive what is sent to their address, once 16 peers haven't
 * confirmed their connection. DatagramHeader takes a datagram apart, and LetsIn looks at its first
 * command. A connection request passes, or Ask replies with a number derived from the address.
 * TakeAnswer checks the number that comes back and notes the address in `proven`, so a repeated
 * request passes. Until then, nothing is stored for the newcomer.
 */
#include "engine/net/AddressProof.h"

#include <algorithm>
#include <cstring>

#include <arpa/inet.h>

#include "engine/base/Crypto.h"

namespace Engine::Detail {
namespace {

constexpr int MostUnanswered = 16;       // peers that may be unanswered before newcomers must prove their address
constexpr uint32_t NumberPeriod = 4000;  // milliseconds; a number stays valid for one to two periods
constexpr uint32_t ProofTime = 5000;     // milliseconds during which a proven address may connect
constexpr size_t MostProven = 4096;

bool SameAddress(const ENetAddress& a, const ENetAddress& b) {
    return a.host == b.host && a.port == b.port;
}

/// Counts the peers that were sent an answer to their connection request and haven't confirmed it.
int Unanswered(const ENetHost& host) {
    return int(std::count_if(host.peers, host.peers + host.peerCount,
                             [](const ENetPeer& peer) { return peer.state == ENET_PEER_STATE_ACKNOWLEDGING_CONNECT; }));
}

}  // namespace

DatagramHeader::DatagramHeader(std::string_view datagram) {
    uint16_t peer = 0;
    if (datagram.size() < sizeof peer) return;
    std::memcpy(&peer, datagram.data(), sizeof peer);
    peer = ntohs(peer);
    const bool timed = peer & ENET_PROTOCOL_HEADER_FLAG_SENT_TIME;
    // The time is optional: with it, the checksum starts at byte 4, without it at byte 2.
    const size_t place = timed ? sizeof(ENetProtocolHeader) : sizeof peer;
    if (datagram.size() < place + sizeof checksum) return;
    // Stays in network byte order, since Ask sends it back unchanged.
    if (timed) std::memcpy(&sentTime, datagram.data() + sizeof peer, sizeof sentTime);
    std::memcpy(&checksum, datagram.data() + place, sizeof checksum);
    slot = uint16_t(peer & ~(ENET_PROTOCOL_HEADER_FLAG_MASK | ENET_PROTOCOL_HEADER_SESSION_MASK));
    commands = datagram.substr(place + sizeof checksum);
    whole = true;
}

AddressProof::AddressProof() : secret(RandomBytes(32)) {}

bool AddressProof::LetsIn(const ENetHost& host, const DatagramHeader& header) {
    ENetProtocol command;
    if (header.commands.empty()) return false;
    const size_t size = enet_protocol_command_size(uint8_t(header.commands[0]));
    // ENet gives size 0 for unknown commands. The second test keeps the copy below within the
    // datagram.
    if (size == 0 || size > header.commands.size()) return false;
    std::memcpy(&command, header.commands.data(), size);

    const ENetAddress& from = host.receivedAddress;
    switch (command.header.command & ENET_PROTOCOL_COMMAND_MASK) {
        case ENET_PROTOCOL_COMMAND_CONNECT:
            if (Unanswered(host) < MostUnanswered) return true;
            if (std::ranges::any_of(proven, [&](auto& one) { return SameAddress(one.address, from); })) return true;
            Ask(host, header, command.connect);
            // ENet repeats a connection request that isn't answered, so the newcomer gets another
            // chance after its proof.
            return false;
        case ENET_PROTOCOL_COMMAND_ACKNOWLEDGE:
            TakeAnswer(from, command.acknowledge);
            return false;
        default:
            return false;
    }
}

uint32_t AddressProof::NumberFor(const ENetAddress& address, uint32_t period) const {
    // The secret keeps others from working out the number without receiving it.
    std::string text = secret;
    for (uint32_t part : {uint32_t(address.host), uint32_t(address.port), period})
        text.append(reinterpret_cast<const char*>(&part), sizeof part);
    uint32_t number;
    std::memcpy(&number, Sha256(text).data(), sizeof number);
    return number;
}

/// Sends the number as an acknowledgement that itself requires an acknowledgement. The other side's answer repeats the
/// sequence number and the time, which together hold the number. Acknowledging something that was never sent does no
/// harm.
void AddressProof::Ask(const ENetHost& host, const DatagramHeader& header, const ENetProtocolConnect& request) const {
    const uint32_t number = NumberFor(host.receivedAddress, enet_time_get() / NumberPeriod);
    struct [[gnu::packed]] {
        ENetProtocolHeader header;
        uint32_t checksum;
        ENetProtocolAcknowledge question;
    } datagram{};
    // This is the newcomer's own number for the connection, by which its ENet finds the peer.
    const uint16_t slot = ntohs(request.outgoingPeerID) & ENET_PROTOCOL_MAXIMUM_PEER_ID;
    // The number is split: 0x12345678 sends 0x5678 as the time and 0x1234 as the sequence number.
    // TakeAnswer joins them again.
    datagram.header = {htons(uint16_t(slot | ENET_PROTOCOL_HEADER_FLAG_SENT_TIME)), htons(uint16_t(number))};
    // ENet computes the checksum with the connection's ID in this field, and the receiver does the
    // same. The result replaces the ID afterwards.
    datagram.checksum = request.connectID;
    datagram.question.header = {uint8_t(ENET_PROTOCOL_COMMAND_ACKNOWLEDGE) | ENET_PROTOCOL_COMMAND_FLAG_ACKNOWLEDGE,
                                0xFF, htons(uint16_t(number >> 16))};
    datagram.question.receivedSentTime = header.sentTime;
    ENetBuffer buffer{&datagram, sizeof datagram};
    datagram.checksum = host.checksum(&buffer, 1);
    enet_socket_send(host.socket, &host.receivedAddress, &buffer, 1);
}

void AddressProof::TakeAnswer(const ENetAddress& from, const ENetProtocolAcknowledge& answer) {
    const uint32_t now = enet_time_get(), period = now / NumberPeriod;
    const uint32_t number =
        uint32_t(ntohs(answer.receivedReliableSequenceNumber)) << 16 | ntohs(answer.receivedSentTime);
    // A number sent at 7900 ms belongs to period 1 and is accepted through period 2, which ends at
    // 11999 ms. Without the second test, it would expire after 100 ms.
    if (number != NumberFor(from, period) && number != NumberFor(from, period - 1)) return;
    // Entries are in order of time, so the oldest go first. The unsigned difference stays right
    // when the clock wraps around. Removing at 4096 leaves room for the new entry.
    while (!proven.empty() && (now - proven.front().when > ProofTime || proven.size() >= MostProven))
        proven.pop_front();
    proven.push_back({from, now});
}

}  // namespace Engine::Detail
