/*
 * Maps ids to the objects that are online and applies received packets to them. A spawn packet
 * builds an entity from its template, registers it and then reads its state; later packets find
 * the object by id. The server first checks the template of a spawn and the sender of a state,
 * while clients apply what they receive. SyncObject uses the same map to register its own objects
 * and to remove them.
 */
#include "match/net/sync/SyncObjectManager.h"

#include <algorithm>

#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"
#include "match/net/sync/SyncManager.h"

namespace SyncKit {
namespace {

using SpawnType = SyncObject::SpawnType;

/// Returns the spawn type of the template's SyncObject, without creating any entity. Empty if it has no SyncObject.
std::optional<SpawnType> SpawnTypeOf(const Engine::Json& description) {
    // Has only the one field that is needed, so the spawn type can be read without building a
    // SyncObject.
    struct Settings {
        SpawnType spawnType;
        void Describe(Engine::Fields& fields) { fields("spawnType", spawnType); }
    };
    std::optional<SpawnType> found;
    if (auto base = description.find("template"); base != description.end()) {
        // The base is read first, so that the template's own entry can override it.
        found = SpawnTypeOf(Engine::ContentJson(base->get_ref<const std::string&>()));
    }
    const auto components = description.find("components");
    if (components == description.end()) return found;
    for (auto& component : *components) {
        const bool hasFields = component.is_object();
        if ((hasFields ? component.value("type", "") : component.get<std::string>()) != "SyncObject") continue;
        // Starts from the inherited value. If the base gives Both and this template lists just the
        // string "SyncObject", the result stays Both; without a base it is Server.
        Settings settings{found.value_or(SpawnType::Server)};
        if (hasFields) Engine::ReadJson(component, settings);
        found = settings.spawnType;
    }
    return found;
}

/// Throws if clients may not create objects from this template.
void RequireTemplateForClients(const std::string& path) {
    // Templates are cached by path. Accept only one spelling of each, so that clients can't fill the memory.
    const bool isPlain =
        path.find('\0') == std::string::npos && std::filesystem::path(path).lexically_normal().string() == path;
    // For example, "units/../a" is refused because its normal form is "a".
    if (!isPlain) throw std::runtime_error("not the path of a template");
    const auto type = SpawnTypeOf(Engine::ContentJson(path));
    if (!type || type == SpawnType::Server) throw std::runtime_error("no template for clients");
}

}  // namespace

Uid SyncObjectManager::GenerateUid() {
    // Each peer counts for itself, and the owner id keeps the results apart: the server creates
    // {0, 0} and {0, 1}, client 3 creates {3, 0}. A client needs its id from the server first, or
    // its objects would seem to be the server's.
    return {SyncManager::Current().LocalPeerId(), nextRegistry++};
}

void SyncObjectManager::Register(SyncObject& object, const Uid& uid) {
    // Replaces any entry with the same id. The entry exists before StartOnline, so components can
    // already look the object up.
    syncObjects[uid] = &object;
    object.StartOnline(uid);
}

void SyncObjectManager::Unregister(const SyncObject& object) {
    // The object must still be online, because its uid is dereferenced.
    auto found = syncObjects.find(*object.GetUid());
    if (found != syncObjects.end() && found->second == &object) syncObjects.erase(found);
}

SyncObject* SyncObjectManager::GetSyncObject(const Uid& uid) const {
    auto found = syncObjects.find(uid);
    return found == syncObjects.end() ? nullptr : found->second.Get();
}

std::vector<SyncObject*> SyncObjectManager::EnumerateSyncObjects() const {
    // A copy, so that callers can discard objects while looping, although Discard erases from the
    // map.
    std::vector<SyncObject*> all;
    for (auto& [uid, object] : syncObjects) {
        if (object) all.push_back(object.Get());
    }
    return all;
}

int SyncObjectManager::CountOwnedBy(uint64_t peerId) const {
    // Ids sort by owner first, so one peer's objects are neighbours. With {1, 4}, {2, 0}, {2, 7}
    // and {3, 1}, peer 2 has 2.
    return int(std::distance(syncObjects.lower_bound({peerId, 0}), syncObjects.upper_bound({peerId, UINT64_MAX})));
}

void SyncObjectManager::CheckSpawnPermissions() {
    for (SyncObject* object : Engine::World::Current().FindAll<SyncObject>()) object->CheckSpawnPermission();
}

void SyncObjectManager::Cleanup() {
    for (SyncObject* object : EnumerateSyncObjects()) {
        if (object->IsOwnedByLocalPeer()) {
            // Without a uid the object stays in the scene, and Join spawns it again under a new id
            // after the next connection.
            object->uid.reset();
        } else {
            object->Discard();
        }
    }
    nextRegistry = 0;
    syncObjects.clear();
}

SyncObject* SyncObjectManager::Receive(const SyncPacket_Spawn& packet, uint64_t syncerId) {
    // A repeated id replaces the old object instead of leaving two entities.
    if (SyncObject* old = GetSyncObject(packet.uid)) old->Discard();
    if (SyncManager::Current().IsServer()) RequireTemplateForClients(packet.templatePath);
    Engine::Entity& entity = Engine::MakeFromTemplate(packet.templatePath);
    SyncObject* object = entity.Get<SyncObject>();
    try {
        if (!object) throw std::runtime_error("template is no synchronised object");
        object->lastReceivedSyncTime = float(entity.GetWorld().Time().Now());
        entity.GetWorld().GetScenes().Keep(entity);
        // Gives the object its uid before its next fixed step, in which Join would otherwise spawn
        // it as this peer's own.
        Register(*object, packet.uid);
        SchemeReader reader(packet.data);
        object->SerializeAll(reader, syncerId);
    } catch (...) {
        // Discard removes the map entry and clears uid, so destroying the half-read entity sends
        // nothing to other peers.
        if (object && object->IsOnline()) object->Discard();
        entity.DestroyNow();
        throw;
    }
    return object;
}

SyncBehaviour* SyncObjectManager::Receive(SyncPacket_Sync& packet, uint64_t syncerId) {
    SyncObject* object = GetSyncObject(packet.uid);
    if (!object) return nullptr;
    const bool ownerOnly = object->GetAuthorityType() == SyncObject::AuthorityType::OwnerAndServer;
    // With OwnerAndServer, a state from client 3 for an object of client 2 is dropped. Clients
    // skip this check.
    if (SyncManager::Current().IsServer() && ownerOnly && object->OwnerPeerId() != syncerId) return nullptr;
    object->lastReceivedSyncTime = float(object->GetWorld().Time().Now());
    SchemeReader reader(packet.data);
    return &object->OnSerializeBehaviour(packet.index, reader, syncerId, packet.filter);
}

void SyncObjectManager::Receive(const SyncPacket_Destroy& packet) {
    if (SyncObject* object = GetSyncObject(packet.uid)) object->Discard();
}

void SyncObjectManager::Receive(const SyncPacket_DestroyPeer& packet) {
    for (SyncObject* object : EnumerateSyncObjects()) {
        if (object->OwnerPeerId() == packet.peerId) object->Discard();
    }
}

}  // namespace SyncKit
