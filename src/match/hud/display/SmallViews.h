#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/Image.h"
#include "engine/ui/text/Text.h"
#include "match/jets/input/InputComponent.h"

namespace Stratolance::Match {

/// Text that tells the player what to do now.
class MissionObjectiveView final : public Engine::Component {
public:
    void Show() { Owner().SetActive(true); }
    void Hide() { Owner().SetActive(false); }
    void SetText(const std::string& value) { text->SetText(value); }
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> text;
};

/// Shows the rank that unlocks something.
class UnlockAtOverlay final : public Engine::Component {
public:
    void SetRank(const Engine::Sprite& picture, const std::string& name);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Image> rankImage;
    Engine::Ref<Engine::Text> rankLabel;
};

/// Shows sensor data and ping while the debug options enable it.
class DebugText final : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override;
    void OnStart() override;
    void OnFrame() override;

private:
    Engine::Ref<Engine::Entity> labelsContainer;
    Engine::Ref<Engine::Text> accelerometerLabel, gyroDataLabel, pingLabel;
    Engine::Ref<InputComponent> inputComponent;
};

/// Switches an entity on and off when the button on the same entity is pressed.
class ToggleActiveButton final : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    Engine::Ref<Engine::Entity> gameObject;
};

/// Reloads the active scene when the button on the same entity is pressed.
class RestartSceneButton final : public Engine::Component {
public:
    void OnCreate() override;
};

/// Plays the explosions below its entity once, so that none has to be loaded during the match.
class PrewarmParticles final : public Engine::Component {
public:
    void OnStart() override;
};

}  // namespace Stratolance::Match
