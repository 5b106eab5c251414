#pragma once

#include <array>

#include "engine/render/Camera.h"
#include "engine/ui/TimelinePlayer.h"
#include "libs/assets/AddressableAssetHandle.h"

namespace Stratolance {

class Lootbox;

/// 3D model of a lootbox. Its lid and base are separate, so that the opening animation can move them.
class LootboxModel final : public Engine::Component {
public:
    Engine::Entity& Lid() const { return *boxLid; }
    Engine::Entity& Base() const { return *boxBase; }
    /// Colour of the light that shines out of the box.
    Engine::Color Light() const { return Engine::Lerp(panels, glow, 0.4f); }

    void Describe(Engine::Fields& fields) override { fields("panels", panels)("glow", glow); }
    void OnCreate() override;

private:
    Engine::Color panels, glow;
    Engine::Ref<Engine::Entity> boxLid, boxBase;
};

/// Animates a lootbox: it flies in, waits, and opens. Uses a stage and a camera of its own, far below the scene.
class LootboxOpeningCeremony final : public Engine::Component {
public:
    Engine::Event<> AfterBoxEnter, AfterBoxOpen;

    /// If lootbox is null, only the stage and its light are shown.
    void StartCeremony(const Lootbox* lootbox, bool speedUpAnimation);
    void OpenBox();
    /// Changes the light to the colour of the revealed reward. sparks is true for the best rewards, which get more
    /// effects.
    void Celebrate(Engine::Color color, bool sparks);
    /// Jumps to the end of the current animation.
    void SkipCeremony();
    bool CeremonyStarted() const { return stage.IsSet(); }

    void OnDestroy() override;

private:
    enum Step { Enter, IdleClosed, Open, IdleOpened, Steps };
    /// Objects that exist once the ceremony has started.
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
    /// Camera of the scene. Disabled while the ceremony hides the scene.
    Engine::Ref<Engine::Camera> sceneCamera;
    Engine::Subscriptions stopped;
    float lootboxPlaySpeed = 1;
};

}  // namespace Stratolance
