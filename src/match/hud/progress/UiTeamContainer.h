#pragma once

#include <vector>

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/text/Text.h"

namespace Stratolance::Match {

/// Icon of a player in the progress view, with the seconds until their next jet.
class PlayerJetIcon final : public Engine::Component {
public:
    void SetCountdown(float seconds);
    void StopCountdown();
    void SetFlagSprite(const Engine::Sprite& sprite) { flagImage->SetPicture(sprite); }
    void SetTimer(float seconds);

    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;

private:
    Engine::Ref<Engine::CanvasGroup> iconGroup;
    Engine::Ref<Engine::Text> timerLabel;
    Engine::Ref<Engine::Image> flagImage;
    bool waiting = false;
    /// Time at which the countdown ends, on the world's clock.
    double countdownUntil = 0;
    int shownSeconds = -1;
};

/// Icons of one side's players.
class UiTeamContainer final : public Engine::Component {
public:
    void SetNumberOfPlayers(int count);
    /// Sets the flag of the next player: the first call is for the first icon, and so on.
    void SetPlayerFlag(const Engine::Sprite& sprite);
    /// Rearranges the icons. order contains their current indices in the new order.
    void SortPlayers(const std::vector<int>& order);
    /// Null if there is no such icon.
    PlayerJetIcon* Icon(int index) const;

    void Describe(Engine::Fields& fields) override { fields("PlayerJetIcons", playerJetIcons); }

private:
    std::vector<Engine::Sprite> flagSprites;
    std::vector<Engine::Ref<PlayerJetIcon>> playerJetIcons;
};

}  // namespace Stratolance::Match
