#pragma once

#include "match/net/sync/SyncBehaviour.h"
#include "match/net/sync/SyncPackets.h"

namespace SyncKit {

class SyncObjectManager;

/// Shares its entity with all peers. The entity joins the network as soon as this peer is connected, and leaves it when
/// it is destroyed. The peer that created it owns it.
class SyncObject : public Engine::Component {
public:
    /// The peers that may create such objects.
    enum class SpawnType { Server, Client, Both };
    /// The peers whose changes to the object the server accepts.
    enum class AuthorityType { OwnerAndServer, Everyone };

    /// Returns the object with this id. Null if this peer doesn't have it.
    static SyncObject* GetByUid(const Uid& uid);

    /// Engine time in seconds at which state was last received.
    float LastReceivedSyncTime() const { return lastReceivedSyncTime; }
    /// Empty if the object is offline.
    const std::optional<Uid>& GetUid() const { return uid; }
    bool IsOnline() const { return uid.has_value(); }
    uint64_t OwnerPeerId() const { return uid ? uid->ownerPeerId : 0; }
    bool IsOwnedByLocalPeer() const;
    AuthorityType GetAuthorityType() const { return authorityType; }

    /// True if the object may join the network now. Destroys the object if this peer isn't allowed to create it.
    bool CheckSpawnPermission();
    void TrySpawn();
    /// Sends the state of all components. Each component can adapt its own copy of the filter.
    void SyncAllBehaviours(int options = SyncBehaviour::None, std::optional<SyncFilter> filter = {}) {
        Sync(options, filter, nullptr, 0);
    }
    /// Sends to everyone except skipConnection. addDelayMs is the age of the state in milliseconds.
    void Sync(int options, const std::optional<SyncFilter>& filter, const Connection* skipConnection, int addDelayMs);
    void Sync(SyncBehaviour& component, int options, std::optional<SyncFilter> filter, const Connection* skipConnection,
              int addDelayMs);

    /// Empty if the object is offline.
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
    /// Destroys the entity without notifying other peers. Used if another peer has destroyed the object.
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

    /// Null if the reference is empty or this peer doesn't have the object.
    T* Value() const {
        if (uid && !value) {
            if (SyncObject* object = SyncObject::GetByUid(*uid)) value = object->template Get<T>();
        }
        return value.Get();
    }
    bool HasValue() const { return Value() != nullptr; }
    /// The reference stays empty if the component's object is offline.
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
