#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/text/Text.h"
#include "match/hud/display/PlayerHudSubView.h"
#include "match/jets/state/HealthComponent.h"

namespace Stratolance::Match {

/// Shows the jet's health and remaining lives.
class HpView final : public PlayerHudSubView {
public:
    void Setup(HealthComponent& component) { healthComponent = &component; }
    void SetLivesCountBarVisible(bool visible);
    void SetCurrentLives(int lives);

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnFrame() override;

private:
    Engine::Ref<Engine::Image> progressBar, livesCountBar, livesCountBarBg;
    Engine::Ref<Engine::Text> healthText;
    Engine::Ref<HealthComponent> healthComponent;
    Engine::Color goodColor = Engine::Color::Rgb(0x54E08A), poorColor = Engine::Color::Rgb(0xFF5A45);
    bool liveCountBarVisible = true;
    /// True if the HUD was just shown again. The bar then jumps to its length instead of moving there.
    bool isOutdated = false;
    int shownPercent = -1;
};

/// Shows the quality of the connection to the match server as a colour.
class ConnectionQualityView final : public PlayerHudSubView {
public:
    /// Updates colour and text. rtt is in milliseconds.
    void UpdateWithNetworkingData(int rtt, int rollbacks, int recentRollbacks);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Image> wifiImage;
    Engine::Ref<Engine::Text> dataText;
    Engine::Color goodQualityColor = Engine::Color::Rgb(0x54E08A), midQualityColor = Engine::Color::Rgb(0xFFC23D),
                  poorQualityColor = Engine::Color::Rgb(0xFF5A45);
};

}  // namespace Stratolance::Match
