#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <string_view>

#include <enet/enet.h>

namespace Engine::Detail {

/// What stands before the commands of an ENet datagram.
struct DatagramHeader {
    explicit DatagramHeader(std::string_view datagram);

    bool whole = false;
    uint16_t slot = 0;  // the receiver's peer that it is for, or ENET_PROTOCOL_MAXIMUM_PEER_ID
    uint16_t sentTime = 0;
    uint32_t checksum = 0;
    std::string_view commands;
};

/// Anybody can ask to connect in the name of others, and whoever asks takes a place until it turns out that he doesn't
/// answer. Once several don't, newcomers have to prove their address before they get one: they are sent a number that
/// depends on it, which takes no memory here, and those who have sent it back are let in when they ask again.
class AddressProof {
public:
    AddressProof();

    /// Looks at what a host has received from someone without a place.
    bool LetsIn(const ENetHost& host, const DatagramHeader& header);

private:
    struct Proven {
        ENetAddress address;
        uint32_t when;
    };
    uint32_t NumberFor(const ENetAddress& address, uint32_t period) const;
    void Ask(const ENetHost& host, const DatagramHeader& header, const ENetProtocolConnect& request) const;
    void TakeAnswer(const ENetAddress& from, const ENetProtocolAcknowledge& answer);

    const std::string secret;
    std::deque<Proven> proven;  // the oldest first
};

}  // namespace Engine::Detail
