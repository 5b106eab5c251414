#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/Image.h"
#include "engine/ui/text/Text.h"
#include "match/jets/input/InputComponent.h"

namespace Stratolance::Match {

/// Says what to do now.
class MissionObjectiveView final : public Engine::Component {
public:
    void Show() { Owner().SetActive(true); }
    void Hide() { Owner().SetActive(false); }
    void SetText(const std::string& value) { text->SetText(value); }
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> text;
};

/// The rank that unlocks something.
class UnlockAtOverlay final : public Engine::Component {
public:
    void SetRank(const Engine::Sprite& picture, const std::string& name);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Image> rankImage;
    Engine::Ref<Engine::Text> rankLabel;
};

/// Numbers about the player's jet, while the debug options ask for them.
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

/// Switches an object on and off when the button beside it is pressed.
class ToggleActiveButton final : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { click.Reset(); }

private:
    Engine::Ref<Engine::Entity> gameObject;
    Engine::Subscription click;
};

/// Begins the active scene anew when the button beside it is pressed.
class RestartSceneButton final : public Engine::Component {
public:
    void OnEnable() override;
    void OnDisable() override { click.Reset(); }

private:
    Engine::Subscription click;
};

/// Plays the explosions below its object once, so that none has to be loaded during the match.
class PrewarmParticles final : public Engine::Component {
public:
    void OnStart() override;
};

}  // namespace Stratolance::Match
