#pragma once

#include "match/net/sync/SyncBehaviour.h"
#include "match/net/sync/SyncPackets.h"

namespace SyncKit {

class SyncObjectManager;

/// Makes its entity one that all peers see: it joins the network as soon as there is one, and leaves it when it is
/// destroyed. The peer that made it owns it.
class SyncObject : public Engine::Component {
public:
    /// Who may bring such objects into the network.
    enum class SpawnType { Server, Client, Both };
    /// Whose state the server takes.
    enum class AuthorityType { OwnerAndServer, Everyone };

    /// The one that is registered; null when there is none.
    static SyncObject* GetByUid(const Uid& uid);

    /// Engine time at which state last came.
    float LastReceivedSyncTime() const { return lastReceivedSyncTime; }
    /// None while it is offline.
    const std::optional<Uid>& GetUid() const { return uid; }
    bool IsOnline() const { return uid.has_value(); }
    uint64_t OwnerPeerId() const { return uid ? uid->ownerPeerId : 0; }
    bool IsOwnedByLocalPeer() const;
    SpawnType GetSpawnType() const { return spawnType; }
    AuthorityType GetAuthorityType() const { return authorityType; }

    /// Destroys an object that must not come from this side; false when it may not join now.
    bool CheckSpawnPermission();
    void TrySpawn();
    /// Sends the state of all components, each with a filter of its own.
    void SyncAllBehaviours(int options = SyncBehaviour::None, std::optional<SyncFilter> filter = {}) {
        Sync(options, filter, nullptr, 0);
    }
    /// skipConnection gets nothing; addDelayMs is how old the state is already.
    void Sync(int options, const std::optional<SyncFilter>& filter, const Connection* skipConnection, int addDelayMs);
    void Sync(SyncBehaviour& component, int options, std::optional<SyncFilter> filter, const Connection* skipConnection,
              int addDelayMs);

    /// None while it is offline.
    std::optional<SyncPacket_Spawn> GetCreateObjectPacket(uint64_t syncerId);
    std::optional<SyncPacket_Sync> GetSyncBehaviourPacket(SyncBehaviour& component, bool reliable, bool bypass,
                                                          uint64_t syncerId, std::optional<SyncFilter> filter);
    void OnAfterReceiveSync(float delay);

    void Describe(Engine::Fields& fields) override;
    void OnStart() override { Join(); }
    void OnFixedStep() override { Join(); }
    void OnDestroy() override;

private:
    friend class SyncObjectManager;

    void Join() {
        if (!IsOnline()) TrySpawn();
    }
    void StartOnline(const Uid& newUid);
    void SerializeAll(Scheme& scheme, uint64_t syncerId);
    SyncBehaviour& OnSerializeBehaviour(uint8_t index, Scheme& scheme, uint64_t syncerId,
                                        std::optional<SyncFilter>& filter);
    /// Destroys the entity on the network's behalf, so without telling anyone.
    void Discard();

    float lastReceivedSyncTime = 0;
    std::optional<Uid> uid;
    SpawnType spawnType = SpawnType::Server;
    AuthorityType authorityType = AuthorityType::OwnerAndServer;
    std::string templatePath;
    std::vector<Engine::Ref<SyncBehaviour>> syncBehaviours;
    bool discarted = false;
};

template <class T>
class Uid::Reference {
public:
    Reference() = default;
    Reference(T* component) { SetValue(component); }

    /// Null when nothing is referred to, or it isn't here.
    T* Value() const {
        if (uid && !value) {
            if (SyncObject* object = SyncObject::GetByUid(*uid)) value = object->template Get<T>();
        }
        return value.Get();
    }
    bool HasValue() const { return Value() != nullptr; }
    /// Stays empty when the component's object is offline.
    void SetValue(T* component) {
        SyncObject* object = component ? component->template Get<SyncObject>() : nullptr;
        uid = object ? object->GetUid() : std::nullopt;
        value = uid ? component : nullptr;
    }

    void OnSerialize(Scheme& scheme) {
        bool there = scheme.IsWriting() && HasValue();
        scheme.Set(there);
        if (scheme.IsReading()) *this = {};
        if (!there) return;
        if (!uid) uid.emplace();
        scheme.Set(*uid);
    }

private:
    std::optional<Uid> uid;
    mutable Engine::Ref<T> value;
};

}  // namespace SyncKit
