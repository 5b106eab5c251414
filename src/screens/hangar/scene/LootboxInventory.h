#pragma once

#include <vector>

#include "data/items/LootboxQuality.h"
#include "engine/render/Material.h"
#include "engine/world/Entity.h"
#include "libs/assets/AddressableAssetHandle.h"
#include "screens/hangar/scene/MilitaryContractsSlot.h"

namespace Stratolance {

class GameCollections;
class Lootbox;
class MetagameCacheCollection;
class RemoteConfigCollection;
class StageLight;

/// One place of the shelf: a lit stand, and the box on it.
class LootboxSlot final : public Engine::Component {
public:
    enum class State { Empty, Locked, PendingDelivery, Unlocked };

    Engine::Ref<ClickableObject> clickable;

    /// The stand's light tells it.
    void SetupVisor(State state);
    /// Loads the box unless it stands there. Null takes it away.
    void SetupModel(const Lootbox* lootbox);
    /// Brighter, while the player looks at the shelf.
    void SetSpotlight(bool on);

    void OnCreate() override;
    void OnFrame() override;
    void OnDestroy() override { handle.Dispose(); }

private:
    Engine::Routine LoadModel();
    void ShowSpotlight();

    State state = State::Empty;
    const Lootbox* current = nullptr;
    AddressableAssetHandle<Engine::EntityTemplate> handle;
    Engine::Ref<Engine::Entity> boxPosition;
    Engine::Ref<StageLight> beam;
    std::shared_ptr<Engine::Material> light, stand;
    bool lit = false;
    Engine::RoutineHandle loading;
};

/// The shelf in the hangar on which the player's lootboxes stand. Boxes for which it has no place aren't shown. Beside
/// it is the officer for military contracts. From afar it is clicked as a whole, from near each slot by itself.
class LootboxInventory final : public Engine::Component {
public:
    int slotCount = 5;
    Engine::Ref<MilitaryContractsSlot> militaryContractsSlot;

    Engine::Event<> Clicked, MilitaryContractsSlotClicked;
    /// From near; with the slot's number.
    Engine::Event<size_t> SlotClicked;

    /// Follows the caches from now on. Again after a new login.
    void Inject(const MetagameCacheCollection& caches, const RemoteConfigCollection& configs,
                const GameCollections& collections);
    void SetupOverview() { Setup(false); }
    void SetupCloseUp() { Setup(true); }
    /// Also the room around it, which is there only for who stands before it.
    void SetSpotlights(bool on);
    /// As many places as the player has, over the same width, so that each stands above its text on the screen.
    void SetPlaces(int count);
    const std::vector<Engine::Ref<LootboxSlot>>& Slots() const { return slots; }
    /// Nothing stands on it, and nothing reacts to clicks, until the hangar is shown again.
    void ClearLootboxSlots();
    void UnsubscribeFromSlots();

    void Describe(Engine::Fields& fields) override {
        fields("slotCount", slotCount)("militaryContractsSlot", militaryContractsSlot);
    }
    void OnCreate() override;
    void OnStart() override;
    /// The caches may change once more in the frame in which the hangar goes.
    void OnDestroy() override { observers.End(); }

private:
    void AddSlot();
    void Setup(bool closeUp);
    void UpdateLootboxSlots(const MetagameCacheCollection& caches, const GameCollections& collections);

    Engine::Ref<ClickableObject> clickable;
    std::vector<Engine::Ref<LootboxSlot>> slots;
    Engine::Ref<Engine::Entity> room;
    bool nearby = false;
    Engine::Subscriptions observers, clicks;
};

}  // namespace Stratolance
