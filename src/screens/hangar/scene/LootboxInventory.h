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

/// One place of the shelf: a stand with a light, and the lootbox on it.
class LootboxSlot final : public Engine::Component {
public:
    enum class State { Empty, Locked, PendingDelivery, Unlocked };

    Engine::Ref<ClickableObject> clickable;

    /// Shows the state by the colour of the stand's light.
    void SetupVisor(State state);
    /// Loads and shows the lootbox's model, unless it is already there. Null removes the current one.
    void SetupModel(const Lootbox* lootbox);
    /// Brightens the slot while the player looks at the shelf.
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

/// The shelf in the hangar with the player's lootboxes, and the officer for military contracts beside it. Lootboxes
/// without a free place aren't shown. In the overview the shelf is clickable as a whole, in the close-up each slot is.
class LootboxInventory final : public Engine::Component {
public:
    int slotCount = 5;
    Engine::Ref<MilitaryContractsSlot> militaryContractsSlot;

    Engine::Event<> Clicked, MilitaryContractsSlotClicked;
    /// Raised in the close-up, with the slot's index.
    Engine::Event<size_t> SlotClicked;

    /// Shows the lootboxes and contracts from these caches, and updates the shelf when they change. Replaces the caches
    /// of an earlier call.
    void Inject(const MetagameCacheCollection& caches, const RemoteConfigCollection& configs,
                const GameCollections& collections);
    void SetupOverview() { Setup(false); }
    void SetupCloseUp() { Setup(true); }
    /// Switches the lights of the close-up. Also shows or hides the room around the shelf, which is only visible in the
    /// close-up.
    void SetSpotlights(bool on);
    /// Distributes this many places over the width of the shelf, so that each is above its text on the screen.
    void SetPlaces(int count);
    const std::vector<Engine::Ref<LootboxSlot>>& Slots() const { return slots; }
    /// Removes all lootboxes from the shelf.
    void ClearLootboxSlots();
    /// Stops following the caches and reacting to clicks, until the hangar is shown again.
    void UnsubscribeFromSlots();

    void Describe(Engine::Fields& fields) override {
        fields("slotCount", slotCount)("militaryContractsSlot", militaryContractsSlot);
    }
    void OnCreate() override;
    void OnStart() override;
    /// Stops observing, because the caches may change once more in the frame in which the hangar is destroyed.
    void OnDestroy() override { observers.End(); }

private:
    void AddSlot();
    void Setup(bool closeUp);
    void UpdateLootboxSlots(const MetagameCacheCollection& caches, const GameCollections& collections);
    /// Shows the figure for the contracts. Does nothing until its model is downloaded.
    Engine::Task<> ShowContracts(bool hasEnoughRank, bool isFull);

    Engine::Ref<ClickableObject> clickable;
    std::vector<Engine::Ref<LootboxSlot>> slots;
    Engine::Ref<Engine::Entity> room;
    bool nearby = false;
    Engine::Subscriptions observers, clicks;
};

}  // namespace Stratolance
