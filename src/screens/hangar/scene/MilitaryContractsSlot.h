#pragma once

#include "engine/world/Entity.h"
#include "libs/assets/AddressableAssetHandle.h"
#include "screens/hangar/scene/ClickableObject.h"

namespace Engine {
class Animator;
}

namespace Stratolance {

/// The officer who manages the player's military contracts. The lamps on his desk show whether a contract is full.
class MilitaryContractsCharacter final : public Engine::Component {
public:
    void Setup(bool hasEnoughRank, bool hasContractsFull);

    void OnCreate() override;

private:
    void SetupCharacterSfx();

    Engine::Ref<Engine::Entity> lightsOn, lightsOff, character;
    Engine::Ref<Engine::Animator> characterAnimator;
    /// Whether the lamps were on when their sound was last played.
    bool sfxPlaying = false;
};

/// The officer's place beside the lootboxes. He is loaded once the player has contracts to see.
class MilitaryContractsSlot final : public Engine::Component {
public:
    Engine::Ref<ClickableObject> clickable;

    void Hide();
    void Show(bool hasEnoughRank, bool hasContractsFull);

    void OnCreate() override;
    void OnDestroy() override { handle.Dispose(); }

private:
    Engine::Routine LoadModel();
    void SetCharacterState();

    Engine::Ref<MilitaryContractsCharacter> character;
    AddressableAssetHandle<Engine::EntityTemplate> handle;
    bool visible = false, hasEnoughRank = false, hasContractsFull = false;
};

}  // namespace Stratolance
