#pragma once

#include <string>
#include <vector>

#include "match/jets/scene/GameComponent.h"
#include "match/jets/state/TargetableComponent.h"

namespace Stratolance::Match {

/// Where a jet's gun aims and whether it fires. Set by the jet's input or by the match server.
class MachineGunComponent : public GameComponent<MachineGunComponent> {
public:
    /// The point to shoot at.
    Engine::Vector3 targetPosition;
    bool shooting = false;
    /// If true, bullets hit other jets where the shooter saw them (see EchoSystem). Used on the match server for jets
    /// of connected players.
    bool echo = false;
};

/// A jet's missiles, and the launchers that must be reloaded after each shot.
class MissileReloadComponent : public Engine::Component {
public:
    /// A launcher: the tick at which it can fire again, and the tick of its last shot.
    struct Charge {
        int32_t readyTick = 0, startTick = 0;
        void Describe(Engine::Fields&) {}
    };
    struct Slot {
        /// Id in the missile table.
        std::string missileId;
        int32_t ammo = 0;
        bool infinite = false;

        bool Empty() const { return !infinite && ammo < 1; }
        void Describe(Engine::Fields& fields) { fields("missileId", missileId)("ammo", ammo)("infinite", infinite); }
    };

    /// The launchers. Their number is how many missiles can be fired in a row before the jet has to reload.
    std::vector<Charge> charges;

    Engine::Event<> OnSlotsChanged;
    Engine::Event<const Slot&, TargetableComponent*> OnShot;
    /// Raised even if the same slot is selected again.
    Engine::Event<int32_t> OnCurrentSlotChanged;

    const std::vector<Slot>& Slots() const { return slots; }
    void SetSlots(std::vector<Slot> value);
    int32_t CurrentSlotIndex() const { return currentSlotIndex; }
    void SetCurrentSlotIndex(int32_t value);

    /// Returns the first launcher that can fire at this tick. Null if none can.
    Charge* GetReadyCharge(int32_t tick);
    /// Takes one missile out of a slot and raises OnShot.
    void Shoot(int32_t slotIndex, TargetableComponent* target);
    void ResetCharges();

    void Describe(Engine::Fields& fields) override;

private:
    std::vector<Slot> slots;
    int32_t currentSlotIndex = 0;
};

/// The countermeasures that a jet carries, and the duration of their protection.
class CountermeasureComponent : public Engine::Component {
public:
    /// Id in the countermeasure table.
    std::string countermeasureId;
    int32_t amount = 0;
    int32_t cooldownTimeInTicks = 0, immunityTimeInTicks = 0;
    bool startImmunity = false;

    // These pass the countermeasure's id
    Engine::Event<const std::string&> OnShot, OnFinished;

    void Shoot() { OnShot(countermeasureId); }
    void Finish() { OnFinished(countermeasureId); }

    void Describe(Engine::Fields& fields) override { fields("countermeasureId", countermeasureId)("amount", amount); }
};

}  // namespace Stratolance::Match
