#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <string_view>

#include <enet/enet.h>

namespace Engine::Detail {

/// The header of an ENet datagram, before its commands.
struct DatagramHeader {
    explicit DatagramHeader(std::string_view datagram);

    /// False if the datagram was too short to have a header.
    bool whole = false;
    uint16_t slot = 0;  // index of the receiver's peer, or ENET_PROTOCOL_MAXIMUM_PEER_ID if the sender has none yet
    uint16_t sentTime = 0;
    uint32_t checksum = 0;
    std::string_view commands;
};

/// Protects a host from connection requests with forged sender addresses, each of which would occupy a peer until it
/// times out. If too many requests are pending, new clients must first prove that they receive datagrams at their
/// address: the host sends them a number that is derived from the address, and lets them connect after they have
/// returned it. Until then, they take no memory.
class AddressProof {
public:
    AddressProof();

    /// Handles a datagram from a sender without a peer. Returns true if the host may process it.
    bool LetsIn(const ENetHost& host, const DatagramHeader& header);

private:
    struct Proven {
        ENetAddress address;
        uint32_t when;
    };
    /// Returns the number that proves this address during a period of time.
    uint32_t NumberFor(const ENetAddress& address, uint32_t period) const;
    void Ask(const ENetHost& host, const DatagramHeader& header, const ENetProtocolConnect& request) const;
    void TakeAnswer(const ENetAddress& from, const ENetProtocolAcknowledge& answer);

    const std::string secret;
    std::deque<Proven> proven;  // addresses that returned their number, oldest first
};

}  // namespace Engine::Detail
