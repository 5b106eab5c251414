#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/Sprite.h"
#include "metagame/matchmaking/GameMode.h"

namespace Stratolance {

struct ScreenServices;

/// Returns the localization key of the mode's objective. In the payload mode, it depends on the player's team.
const char* GetObjectiveKey(const GameMode& mode);
/// Returns the mode's name in capitals, such as "PAYLOAD", or "-" if the mode isn't valid.
std::string GetModeName(const GameMode& mode);
/// Returns a picture of a typical map of the mode. During the UFO event, the skirmish mode has a picture with UFOs.
Engine::Sprite GetModePicture(const GameMode& mode, const ScreenServices& services);

/// True if the server offers the mode and the player's rank is high enough for it.
bool CanFly(const GameMode& mode, const ScreenServices& services);

/// Card of a game mode. If the player can't choose the mode, the card shows why.
class GameModeCard final : public Engine::Component {
public:
    Engine::Ref<Engine::Button> button;
    /// Visible while matches in this mode score for a running Strato Cup.
    Engine::Ref<Engine::Button> eventLiveTag;

    /// Fills the card. Hides it if the server doesn't offer the mode.
    void Setup(const GameMode& mode, const ScreenServices& services);
    const GameMode& Mode() const { return mode; }
    void SetFocused(bool focused);
    /// Lets the player choose the mode regardless of their rank.
    void Unlock();

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    GameMode mode;
    Engine::Ref<Engine::Text> nameText, objectiveText, unlockText;
    Engine::Ref<Engine::Entity> unlockAtOverlay, exitPartyToUnlockOverlay, selectedFrame;
    Engine::Ref<Engine::Image> render, unlockImage;
};

}  // namespace Stratolance
