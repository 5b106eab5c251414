#pragma once

#include <vector>

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/text/Text.h"

namespace Stratolance::Match {

/// A player among those of his side, with the seconds until his next jet.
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
    /// On the world's clock.
    double countdownUntil = 0;
    int shownSeconds = -1;
};

/// The players of one side.
class UiTeamContainer final : public Engine::Component {
public:
    void SetNumberOfPlayers(int count);
    /// Of the next one.
    void SetPlayerFlag(const Engine::Sprite& sprite);
    /// Puts icons in this order, by index.
    void SortPlayers(const std::vector<int>& order);
    /// Null for an index beyond the last one.
    PlayerJetIcon* Icon(int index) const;

    void Describe(Engine::Fields& fields) override { fields("PlayerJetIcons", playerJetIcons); }

private:
    std::vector<Engine::Sprite> flagSprites;
    std::vector<Engine::Ref<PlayerJetIcon>> playerJetIcons;
};

}  // namespace Stratolance::Match
