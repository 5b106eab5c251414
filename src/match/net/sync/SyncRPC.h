#pragma once

#include <memory>
#include <typeindex>

#include "engine/base/TypeName.h"
#include "match/net/sync/SyncFilter.h"

namespace SyncKit {

/// A call that travels: it says where it runs and how its fields are written. Each kind is registered in its .cpp file:
///     static const SyncKit::RegisterRPCs<OpenDoorRPC> registered;
/// A kind is known by its place among all of them, sorted by name, so every peer's program has to hold the same ones.
class SyncRPC {
public:
    enum Options : uint8_t {
        None = 0,
        Unreliable = 1,
        LoopbackExecute = 2,  // a client runs it when it comes back from the server, like everyone else
        DoNotExecuteLocally = 4,
    };

    virtual ~SyncRPC() = default;

    /// Runs it here, on the server and on the clients, each if the call wants that.
    void Execute(int options = None, std::optional<SyncFilter> filter = {});

    /// While writing, the call may change whom it reaches.
    virtual void OnSerialize(Scheme& scheme, uint64_t senderId, std::optional<SyncFilter>& filter) = 0;
    /// delay: seconds since it was called elsewhere; 0 for a call from here.
    virtual void OnExecute(float delay) = 0;
    virtual bool ShouldServerExecute() const = 0;
    virtual bool ShouldClientExecute() const = 0;
    virtual bool ShouldServerAcceptClientRequests() const = 0;

    /// A call that is not valid is neither run nor passed on.
    bool IsValid() const { return isValid; }
    void SetIsValid(bool value) { isValid = value; }

    struct Kind {
        std::string name;
        std::type_index type;
        std::unique_ptr<SyncRPC> (*make)();
    };
    /// In the order of their numbers.
    static const std::vector<Kind>& GetSupportedRPCs();
    /// Throws when there is no such kind.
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

/// Shows a text in everybody's log.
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
