#pragma once

#include <array>

#include "engine/render/Camera.h"
#include "engine/ui/TimelinePlayer.h"
#include "libs/assets/AddressableAssetHandle.h"

namespace Stratolance {

class Lootbox;

/// A box in space, in two parts that the opening moves.
class LootboxModel final : public Engine::Component {
public:
    Engine::Entity& Lid() const { return *boxLid; }
    Engine::Entity& Base() const { return *boxBase; }
    /// What shines out of it.
    Engine::Color Light() const { return Engine::Lerp(panels, glow, 0.4f); }

    void Describe(Engine::Fields& fields) override { fields("panels", panels)("glow", glow); }
    void OnCreate() override;

private:
    Engine::Color panels, glow;
    Engine::Ref<Engine::Entity> boxLid, boxBase;
};

/// Stages the box: it flies in, waits, and opens. It has a place and a camera of its own, far below the scene.
class LootboxOpeningCeremony final : public Engine::Component {
public:
    Engine::Event<> AfterBoxEnter, AfterBoxOpen;

    /// Without a box there is only the light.
    void StartCeremony(const Lootbox* lootbox, bool speedUpAnimation);
    void OpenBox();
    /// The light takes the colour of what came out. Sparks fly for the best.
    void Celebrate(Engine::Color color, bool sparks);
    /// To the end of what the box is doing.
    void SkipCeremony();
    bool CeremonyStarted() const { return stage.IsSet(); }

    void OnDestroy() override;

private:
    enum Step { Enter, IdleClosed, Open, IdleOpened, Steps };
    /// Refers to what it made once the ceremony has begun.
    struct Stage {
        Engine::Ref<Engine::Entity> root;
        std::array<Engine::Ref<Engine::TimelinePlayer>, Steps> timelines;
        bool IsSet() const { return bool(root); }
    };
    void MakeStage();
    void Light(Engine::Color color);
    void Emit(const char* particles);
    void Play(Step step);
    Engine::Routine LoadModel(const Lootbox& lootbox);

    Stage stage;
    AddressableAssetHandle<Engine::EntityTemplate> lootboxPrefabHandle;
    /// Rest while the box hides what they see.
    Engine::Ref<Engine::Camera> sceneCamera;
    Engine::Subscriptions stopped;
    float lootboxPlaySpeed = 1;
};

}  // namespace Stratolance
