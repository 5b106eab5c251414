/*
 * Builds the shelf of lootboxes and keeps it in step with the player's data. LootboxInventory
 * creates a row of LootboxSlots, and after Inject a change in the lootbox or delivery cache runs
 * UpdateLootboxSlots, which gives the slots a state and a model by index. A slot turns the state
 * into the colour of its rim in OnFrame, and loads the model in a routine that a later change can
 * stop. Clicks reach either the shelf as a whole or its slots, depending on the last call of
 * Setup.
 */
#include "screens/hangar/scene/LootboxInventory.h"

#include "data/AssetHandles.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/progress/MilitaryContractsData.h"
#include "engine/generate/MeshBuilder.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Tween.h"
#include "engine/ui/text/ContentText.h"
#include "engine/world/World.h"
#include "libs/assets/AddressablesUtils.h"
#include "libs/assets/BundlesController.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/contracts/MetagameMilitaryContractsCache.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/lootboxes/MetagameLootboxCache.h"
#include "screens/hangar/scene/BoxRoom.h"
#include "screens/lootbox/StageLight.h"

namespace Stratolance {
namespace {

const Engine::RegisterComponents<LootboxSlot, LootboxInventory> registered;

/// Bright, because the hall's lights hardly reach the shelf.
constexpr Engine::Color FaintSpotlight{1.7f, 1.7f, 1.7f, 1}, BrightSpotlight{2.3f, 2.3f, 2.3f, 1};
// In metres
constexpr float SlotDistance = 2.7f, StandHeight = 0.9f, StandWidth = 1.6f, BoxScale = 0.66f;

// Returns the renderer so that the caller can still change it, as the glowing rim does to cast no
// shadow.
Engine::Renderer& ShowStandPart(Engine::Entity& parent, const Engine::MeshBuilder& shape,
                                std::shared_ptr<Engine::Material> material) {
    auto& renderer = Engine::Entity::Create("Stand", &parent).Add<Engine::MeshRenderer>();
    renderer.mesh = shape.Finish();
    renderer.SetSharedMaterial(std::move(material));
    return renderer;
}

}  // namespace

// LootboxSlot

void LootboxSlot::OnCreate() {
    Engine::MeshBuilder block, rim;
    block.SetColor(Engine::Color::Rgb(0x2B3646));
    block.Box({0, StandHeight / 2, 0}, {StandWidth, StandHeight, StandWidth});
    block.SetColor(Engine::Color::Rgb(0x48566A));
    // The plate covers the heights from 0.9 to 0.98, and its top is where boxPosition puts the
    // lootbox.
    block.Box({0, StandHeight + 0.04f, 0}, {StandWidth + 0.16f, 0.08f, StandWidth + 0.16f});
    stand = Engine::Material::Create("Lit");
    stand->Set("_Smoothness", 0.6f);
    stand->Set("_Metallic", 0.3f);
    ShowStandPart(Owner(), block, stand);

    // The rim is a mesh of its own with its own material, because OnFrame changes its emission
    // while the stand keeps its look. Being black, it shows little but its glow.
    rim.SetColor(Engine::Color::Black);
    rim.Box({0, StandHeight - 0.12f, 0}, {StandWidth + 0.05f, 0.07f, StandWidth + 0.05f});
    light = Engine::Material::Create("Lit");
    light->SetKeyword("_EMISSION", true);
    ShowStandPart(Owner(), rim, light).castShadows = false;

    clickable = &Owner().Add<ClickableObject>();
    // As wide as the distance between slots, so the clickable areas of neighbours meet without a
    // gap.
    clickable->SetBounds({0, 1.1f, 0}, {SlotDistance, 2.2f, StandWidth});

    boxPosition = &Engine::Entity::Create("Box", &Owner());
    boxPosition->SetLocalPosition({0, StandHeight + 0.08f, 0});
    boxPosition->SetLocalScale({BoxScale, BoxScale, BoxScale});
    // Light beam from the lamp above
    beam = &Engine::Entity::Create("Beam", &Owner()).Add<StageLight>();
    beam->Owner().SetLocalPosition({0, 3.1f, -0.3f});
    beam->Owner().SetLocalScale({1.1f, 2.7f, 1});
    beam->SetColor(Engine::Color::Rgb(0x9CC8FF).WithAlpha(0.35f));
    // Must come last, as it uses the stand's material, the box's place and the beam.
    ShowSpotlight();
}

void LootboxSlot::SetSpotlight(bool on) {
    lit = on;
    ShowSpotlight();
}

// Applies lit and current to the stand, the box and the beam. It reaches only renderers that exist
// at this moment, so LoadModel calls it again for a new model. An empty slot has no beam, even
// when lit.
void LootboxSlot::ShowSpotlight() {
    const Engine::Color color = lit ? BrightSpotlight : FaintSpotlight;
    stand->Set("_BaseColor", color);
    for (auto* part : boxPosition->GetAllInChildren<Engine::Renderer>()) part->OwnMaterial().Set("_BaseColor", color);
    beam->Owner().SetActive(lit && current);
}

void LootboxSlot::SetupVisor(State newState) {
    // The colour follows in the next OnFrame.
    state = newState;
}

void LootboxSlot::OnFrame() {
    // Indexed by State, so the order must match the enum: Empty, Locked, PendingDelivery,
    // Unlocked.
    constexpr uint32_t Colors[] = {0x1A2A40, 0x3C9CFF, 0xFFB52E, 0x37C871};
    constexpr float Breaths = 1.2f;  // per second
    const bool breathes = state == State::PendingDelivery || state == State::Unlocked;
    const float wave = float(std::sin(GetWorld().Time().Now() * Breaths * 2 * Engine::Pi));
    // A breathing light swings between 1.3 and 3.1, a steady one stays at 1.6. The wave depends on
    // the world's time alone, so the slots breathe in step.
    light->Set("_EmissionColor", Engine::Color::Rgb(Colors[int(state)]) * (breathes ? 2.2f + 0.9f * wave : 1.6f));
}

void LootboxSlot::SetupModel(const Lootbox* lootbox) {
    // Cache updates often repeat the same lootbox, and this keeps its model from being loaded
    // again. Lootboxes are compared by address.
    if (lootbox == current) return;
    current = lootbox;
    ShowSpotlight();
    StopRoutine(loading);  // it may be loading a lootbox that is no longer wanted
    while (boxPosition->ChildCount()) boxPosition->Child(0).DestroyNow();
    // Comes after the routine is stopped, because the routine waits for a task of this handle.
    handle.Dispose();
    if (!lootbox) return;
    handle = NewLootboxModelHandle(*lootbox);
    loading = StartRoutine(LoadModel());
}

Engine::Routine LootboxSlot::LoadModel() {
    auto model = handle.Task();
    // The lambda refers to a local variable, which stays alive in the coroutine's frame while it
    // waits.
    const auto isThere = [&model] { return model.Done(); };
    co_await Engine::Until{isThere};
    const auto& made = model.Result();
    // If loading gave no model, the stand stays empty.
    if (!made) co_return;
    made.Make(boxPosition.Get());
    ShowSpotlight();
}

// LootboxInventory

void LootboxInventory::OnCreate() {
    // Creates the slots, so it must run before SetupOverview, which switches their clickables.
    SetPlaces(slotCount);
    clickable = &Owner().Add<ClickableObject>();
    clickable->SetBounds({0, 1.1f, 0}, {SlotDistance * float(slotCount), 2.2f, StandWidth});
    clicks += clickable->Clicked.Subscribe([this] { Clicked(); });
    SetupOverview();
}

void LootboxInventory::SetSpotlights(bool on) {
    for (auto& slot : slots) slot->SetSpotlight(on);
    nearby = on;
    if (on) {
        // The room is built at the first close-up and afterwards only shown or hidden.
        if (!room) room = &MakeBoxRoom(Owner(), slotCount, SlotDistance);
        return room->SetActive(true);
    }
    // Hides the room later, because the camera still sees it while it moves away.
    constexpr float UntilOutOfSight = 0.5f;
    Engine::CallLater(*this, UntilOutOfSight, [this] {
        // If the player has come back within the half second, nearby is true again and the room
        // stays.
        if (room && !nearby) room->SetActive(false);
    });
}

void LootboxInventory::AddSlot() {
    const size_t number = slots.size();
    slots.emplace_back(&Engine::Entity::Create("Slot", &Owner()).Add<LootboxSlot>());
    // The index is captured by value and stays right, because slots are added at the end and never
    // removed.
    clicks += slots.back()->clickable->Clicked.Subscribe([this, number] { SlotClicked(number); });
}

// Creates missing slots and deactivates surplus ones, so a later call can bring them back. Three
// places on a shelf for five are 4.5 apart at full size. Six are 2.25 apart and shrink to 0.83, so
// that they don't overlap. The row is centred: with six, the first is 5.625 from the middle.
void LootboxInventory::SetPlaces(int count) {
    while (slots.size() < size_t(count)) AddSlot();
    // The lower limit of 1 prevents a division by zero when there are no places.
    const float distance = SlotDistance * float(slotCount) / float(std::max(count, 1));
    const float scale = std::min(distance / SlotDistance, 1.0f);
    // The first place is on the left as seen from the front, or on the right in languages that are read from right to
    // left.
    const float side = Engine::ReadsFromRight(GetWorld()) ? -1 : 1;
    for (size_t i = 0; i < slots.size(); ++i) {
        Engine::Entity& place = slots[i]->Owner();
        place.SetActive(i < size_t(count));
        place.SetLocalPosition({side * distance * (float(count - 1) / 2 - float(i)), 0, 0});
        place.SetLocalScale({scale, scale, scale});
    }
}

void LootboxInventory::OnStart() {
    if (!militaryContractsSlot) return;
    clicks += militaryContractsSlot->clickable->Clicked.Subscribe([this] { MilitaryContractsSlotClicked(); });
}

// Enables either the shelf or the slots, so a click raises Clicked or SlotClicked but not both.
void LootboxInventory::Setup(bool closeUp) {
    clickable->SetEnabled(!closeUp);
    for (auto& slot : slots) slot->clickable->SetEnabled(closeUp);
}

// The callbacks hold references to the caches, configs and collections, which must therefore live
// until the observers are cleared or ended.
void LootboxInventory::Inject(const MetagameCacheCollection& caches, const RemoteConfigCollection& configs,
                              const GameCollections& collections) {
    observers.Clear();
    // One update serves both caches, since a slot's state depends on the lootbox and on its
    // delivery.
    const auto update = [this, &caches, &collections](const auto&) { UpdateLootboxSlots(caches, collections); };
    observers += caches.lootboxes->AddCacheObserverCallback(update, true);
    observers += caches.pendingDeliveries->AddCacheObserverCallback(update);
    if (!militaryContractsSlot) return;
    observers += caches.militaryContracts->AddCacheObserverCallback(
        [this, &configs](const MetagameMilitaryContractsCache& contracts) {
            if (!configs.MilitaryContractsData().Enabled() || contracts.Contracts().empty()) {
                return militaryContractsSlot->Hide();
            }
            ShowContracts(contracts.HasEnoughRank(), contracts.HasFullContract());
        });
}

// The flags are passed by value, so they are still valid when the coroutine resumes after the
// wait.
Engine::Task<> LootboxInventory::ShowContracts(bool hasEnoughRank, bool isFull) {
    std::vector<std::string> labels(1, AddressablesUtils::HangarTemplatesLabel);
    auto question = GetWorld().FindFirst<BundlesController>()->AreBundlesCached(std::move(labels));
    const bool cached = co_await std::move(question);
    if (cached) militaryContractsSlot->Show(hasEnoughRank, isFull);
}

void LootboxInventory::ClearLootboxSlots() {
    for (auto& slot : slots) {
        slot->SetupVisor(LootboxSlot::State::Empty);
        slot->SetupModel(nullptr);
    }
}

// The click subscriptions remain and only the clickables are off, so a call of Setup brings clicks
// back. Following the caches again takes a new Inject.
void LootboxInventory::UnsubscribeFromSlots() {
    observers.Clear();
    clickable->SetEnabled(false);
    for (auto& slot : slots) slot->clickable->SetEnabled(false);
}

void LootboxInventory::UpdateLootboxSlots(const MetagameCacheCollection& caches, const GameCollections& collections) {
    const auto& boxes = caches.lootboxes->Lootboxes();
    // With three lootboxes and five slots, slots 3 and 4 are emptied. With seven lootboxes, the
    // last two are left out.
    for (size_t i = 0; i < slots.size(); ++i) {
        LootboxSlot& slot = *slots[i];
        if (i >= boxes.size()) {
            slot.SetupVisor(LootboxSlot::State::Empty);
            slot.SetupModel(nullptr);
            continue;
        }
        const MetagamePendingDelivery* delivery = caches.pendingDeliveries->GetById(boxes[i].id);
        // Without a delivery the box is locked. A delivery that can't be claimed yet is pending.
        slot.SetupVisor(!delivery               ? LootboxSlot::State::Locked
                        : delivery->isClaimable ? LootboxSlot::State::Unlocked
                                                : LootboxSlot::State::PendingDelivery);
        // The model depends on the quality alone, so a box that is replaced by one of the same
        // quality keeps its model.
        slot.SetupModel(collections.lootboxes.GetById(boxes[i].quality.Id()));
    }
}

}  // namespace Stratolance
