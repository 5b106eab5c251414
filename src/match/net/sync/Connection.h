#pragma once

#include <any>
#include <map>
#include <string>

#include "engine/net/ReliableHost.h"

namespace SyncKit {

/// A remote peer, with named attributes that its owner can attach to it.
class Connection {
public:
    explicit Connection(Engine::ReliablePeerPtr peer) : peer(std::move(peer)) {}

    bool IsConnected() const { return peer->Connected(); }
    /// Half the round trip, in milliseconds.
    int Ping() const { return peer->RoundTrip() / 2; }
    int PackageLoss() const { return int(peer->PacketLoss()); }
    /// Reliable messages arrive in order. Others may get lost, and are dropped if a newer one arrived first.
    void Send(std::string_view bytes, bool reliable) {
        peer->Send(bytes, reliable ? Engine::Delivery::ReliableOrdered : Engine::Delivery::Sequenced);
    }
    void Disconnect() { peer->Disconnect(); }

    template <class T>
    void Assign(std::string_view name, T value) {
        attributes.insert_or_assign(std::string(name), std::any(std::move(value)));
    }
    bool IsDefined(std::string_view name) const { return attributes.contains(name); }
    /// Returns the attribute, or failValue if it isn't defined. Throws std::bad_any_cast if it has another type.
    template <class T>
    T Get(std::string_view name, T failValue) const {
        auto found = attributes.find(name);
        return found == attributes.end() ? failValue : std::any_cast<T>(found->second);
    }
    /// Returns false if the attribute wasn't defined.
    bool Delete(std::string_view name) {
        auto found = attributes.find(name);
        if (found == attributes.end()) return false;
        attributes.erase(found);
        return true;
    }
    void DeleteAll() { attributes.clear(); }

private:
    std::map<std::string, std::any, std::less<>> attributes;
    Engine::ReliablePeerPtr peer;
};

}  // namespace SyncKit
