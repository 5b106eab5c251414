#pragma once

#include <memory>
#include <typeindex>

#include "engine/base/TypeName.h"
#include "match/net/sync/SyncFilter.h"

namespace SyncKit {

/// A remote call. Derived classes decide on which peers it runs, and list its fields. Each class is registered in its
/// .cpp file:
///     static const SyncKit::RegisterRPCs<OpenDoorRPC> registered;
/// Packets identify a class by its position in the list sorted by name, so all peers must register the same classes.
class SyncRPC {
public:
    enum Options : uint8_t {
        None = 0,
        Unreliable = 1,
        LoopbackExecute = 2,  // a client runs its own call only when it comes back from the server
        DoNotExecuteLocally = 4,
    };

    virtual ~SyncRPC() = default;

    /// Runs the call on this peer, on the server and on the other clients, as far as ShouldServerExecute and
    /// ShouldClientExecute allow.
    void Execute(int options = None, std::optional<SyncFilter> filter = {});

    /// Writes or reads the fields. While writing, the call may change filter to choose who receives it.
    virtual void OnSerialize(Scheme& scheme, uint64_t senderId, std::optional<SyncFilter>& filter) = 0;
    /// delay is the number of seconds since another peer made the call; 0 if this peer made it.
    virtual void OnExecute(float delay) = 0;
    virtual bool ShouldServerExecute() const = 0;
    virtual bool ShouldClientExecute() const = 0;
    virtual bool ShouldServerAcceptClientRequests() const = 0;

    /// Calls that aren't valid are neither run nor forwarded.
    bool IsValid() const { return isValid; }
    void SetIsValid(bool value) { isValid = value; }

    struct Kind {
        std::string name;
        std::type_index type;
        std::unique_ptr<SyncRPC> (*make)();
    };
    /// Returns all registered classes. Packets contain the position in this list.
    static const std::vector<Kind>& GetSupportedRPCs();
    /// Throws if the index is too large.
    static std::unique_ptr<SyncRPC> Make(uint8_t index);
    static void Register(Kind kind);

private:
    bool isValid = true;
};

template <class... T>
struct RegisterRPCs {
    RegisterRPCs() {
        (SyncRPC::Register({Engine::FullTypeName(typeid(T)), typeid(T),
                            []() -> std::unique_ptr<SyncRPC> { return std::make_unique<T>(); }}),
         ...);
    }
};

/// Writes a text to the logs of all peers.
class RPC_SyncManager_Debug : public SyncRPC {
public:
    RPC_SyncManager_Debug() = default;
    explicit RPC_SyncManager_Debug(std::string text) : debug(std::move(text)) {}

    void OnSerialize(Scheme& scheme, uint64_t, std::optional<SyncFilter>&) override { scheme.Set(debug); }
    void OnExecute(float delay) override;
    bool ShouldServerExecute() const override { return true; }
    bool ShouldClientExecute() const override { return true; }
    bool ShouldServerAcceptClientRequests() const override { return true; }

private:
    std::string debug;
};

}  // namespace SyncKit
