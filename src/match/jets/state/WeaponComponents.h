#pragma once

#include <string>
#include <vector>

#include "match/jets/scene/GameComponent.h"
#include "match/jets/state/TargetableComponent.h"

namespace Stratolance::Match {

/// What a jet's gun is told to do; from the input, or from the match server.
class MachineGunComponent : public GameComponent<MachineGunComponent> {
public:
    /// The point to shoot at.
    Engine::Vector3 targetPosition;
    bool shooting = false;
    /// Its bullets hit where the shooter saw the others: for jets of connected players, on the match server.
    bool echo = false;
};

/// A jet's missiles and the launchers that have to be reloaded after each shot.
class MissileReloadComponent : public Engine::Component {
public:
    /// Ticks of the last use and of the next possible one.
    struct Charge {
        int32_t readyTick = 0, startTick = 0;
        void Describe(Engine::Fields&) {}
    };
    struct Slot {
        /// In the missile table.
        std::string missileId;
        int32_t ammo = 0;
        bool infinite = false;

        bool Empty() const { return !infinite && ammo < 1; }
        void Describe(Engine::Fields& fields) { fields("missileId", missileId)("ammo", ammo)("infinite", infinite); }
    };

    /// As many as can be fired back to back.
    std::vector<Charge> charges;

    Engine::Event<> OnSlotsChanged;
    Engine::Event<const Slot&, TargetableComponent*> OnShot;
    /// Also when the same slot is chosen again.
    Engine::Event<int32_t> OnCurrentSlotChanged;

    const std::vector<Slot>& Slots() const { return slots; }
    void SetSlots(std::vector<Slot> value);
    int32_t CurrentSlotIndex() const { return currentSlotIndex; }
    void SetCurrentSlotIndex(int32_t value);

    /// The first one that may fire at that tick; null when none may.
    Charge* GetReadyCharge(int32_t tick);
    /// Takes one missile from a slot of this component.
    void Shoot(int32_t slotIndex, TargetableComponent* target);
    void ResetCharges();

    void Describe(Engine::Fields& fields) override;

private:
    std::vector<Slot> slots;
    int32_t currentSlotIndex = 0;
};

/// The countermeasures that a jet carries, and the protection that the last one gives.
class CountermeasureComponent : public Engine::Component {
public:
    /// In the countermeasure table.
    std::string countermeasureId;
    int32_t amount = 0;
    int32_t cooldownTimeInTicks = 0, immunityTimeInTicks = 0;
    bool startImmunity = false;

    // With the countermeasure's id
    Engine::Event<const std::string&> OnShot, OnFinished;

    void Shoot() { OnShot(countermeasureId); }
    void Finish() { OnFinished(countermeasureId); }

    void Describe(Engine::Fields& fields) override { fields("countermeasureId", countermeasureId)("amount", amount); }
};

}  // namespace Stratolance::Match
