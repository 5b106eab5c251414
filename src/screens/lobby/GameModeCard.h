#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/Sprite.h"
#include "metagame/matchmaking/GameMode.h"

namespace Stratolance {

struct ScreenServices;

/// Of the text that says what the mode is about, for the side that the player takes.
const char* GetObjectiveKey(const GameMode& mode);
/// "PAYLOAD"; "-" for no mode.
std::string GetModeName(const GameMode& mode);
/// Of the map that stands for it; ships are UFOs while that event runs.
Engine::Sprite GetModePicture(const GameMode& mode, const ScreenServices& services);

/// The server offers it, and the player's rank is high enough.
bool CanFly(const GameMode& mode, const ScreenServices& services);

/// A mode that the player can choose, or what keeps him from it.
class GameModeCard final : public Engine::Component {
public:
    Engine::Ref<Engine::Button> button;
    /// Shown while the mode counts for the cup.
    Engine::Ref<Engine::Button> eventLiveTag;

    /// Hidden for a mode that isn't played now.
    void Setup(const GameMode& mode, const ScreenServices& services);
    const GameMode& Mode() const { return mode; }
    void SetFocused(bool focused);
    /// Whatever the player's rank is.
    void Unlock();

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { press = {}; }

private:
    GameMode mode;
    Engine::Subscription press;
    Engine::Ref<Engine::Text> nameText, objectiveText, unlockText;
    Engine::Ref<Engine::Entity> unlockAtOverlay, exitPartyToUnlockOverlay, selectedFrame;
    Engine::Ref<Engine::Image> render, unlockImage;
};

}  // namespace Stratolance
