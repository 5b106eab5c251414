/*
 * Runs remote calls on this peer and packs them for the others. Classes enter a sorted list while
 * libraries load; Execute sends a class's position in it, and Make turns a position back into an
 * object.
 */
#include "match/net/sync/SyncRPC.h"

#include <algorithm>

#include "match/net/sync/SyncManager.h"

namespace SyncKit {

const RegisterRPCs<RPC_SyncManager_Debug> registered;

namespace {
/// All registered classes, sorted by name. The list changes only while the program's libraries are being loaded.
std::vector<SyncRPC::Kind>& AllKinds() {
    // Created on first use, so it exists whichever file's static registration runs first.
    static std::vector<SyncRPC::Kind> kinds;
    return kinds;
}
}  // namespace

void SyncRPC::Register(Kind kind) {
    auto& kinds = AllKinds();
    // Inserting in name order makes positions independent of the order in which files are loaded.
    auto place = std::ranges::upper_bound(kinds, kind.name, {}, &Kind::name);
    kinds.insert(place, std::move(kind));
}

const std::vector<SyncRPC::Kind>& SyncRPC::GetSupportedRPCs() {
    return AllKinds();
}

std::unique_ptr<SyncRPC> SyncRPC::Make(uint8_t index) {
    if (index >= AllKinds().size()) throw std::out_of_range("no such kind of call");
    return AllKinds()[index].make();
}

void SyncRPC::Execute(int options, std::optional<SyncFilter> filter) {
    SyncManager& manager = SyncManager::Current();
    const bool executesLocally = !(options & DoNotExecuteLocally);
    const bool loopback = (options & LoopbackExecute) && executesLocally && ShouldClientExecute();
    // A client with loopback skips the call here and waits for the server to return it. The server
    // runs its own calls at once.
    if (executesLocally && (manager.IsServer() || !loopback)) {
        const bool wanted = manager.IsServer()   ? ShouldServerExecute()
                            : manager.IsClient() ? ShouldClientExecute()
                                                 : true;
        if (wanted) OnExecute(0);
    }
    // No client would run the call, so the server has nobody to send it to.
    if (manager.IsServer() && !ShouldClientExecute()) return;

    SyncPacket_RPC packet;
    packet.peerId = manager.LocalPeerId();
    packet.reliable = !(options & Unreliable);
    packet.loopback = loopback;
    packet.filter = std::move(filter);
    auto kind = std::ranges::find(AllKinds(), std::type_index(typeid(*this)), &Kind::type);
    if (kind == AllKinds().end()) throw std::logic_error("call is of no registered kind");
    packet.index = uint8_t(kind - AllKinds().begin());
    SchemeWriter writer;
    // Must come after the filter is stored and before Transmit, because the call may change
    // packet.filter.
    OnSerialize(writer, packet.peerId, packet.filter);
    packet.data = writer.ToBinary();
    manager.Transmit(packet, packet.reliable);
}

void RPC_SyncManager_Debug::OnExecute(float) {
    SyncManager::Current().OnDebug(debug);
}

}  // namespace SyncKit
