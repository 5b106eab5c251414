/*
 * Turns health, lives and network figures into bars, colours and text. Health is polled in each
 * frame from the component given to Setup, and the bar glides towards it, while lives and network
 * data change only when a caller passes them in.
 */
#include "match/hud/display/StatusViews.h"

#include "engine/base/Format.h"
#include "match/jets/scene/Easing.h"

namespace Stratolance::Match {
namespace {
const Engine::RegisterComponents<HpView, ConnectionQualityView> registered;
}

// HpView

void HpView::Describe(Engine::Fields& fields) {
    fields("progressBar", progressBar)("livesCountBar", livesCountBar)("livesCountBarBg", livesCountBarBg);
    fields("healthText", healthText)("goodColor", goodColor)("poorColor", poorColor);
}

void HpView::SetLivesCountBarVisible(bool visible) {
    liveCountBarVisible = visible;
    livesCountBar->SetEnabled(visible);
    livesCountBarBg->SetEnabled(visible);
}

void HpView::SetCurrentLives(int lives) {
    // Fill amounts that match the marks for up to four lives, which aren't evenly spaced.
    constexpr float Fills[] = {0, 0.25f, 0.5f, 0.73f, 1};
    // Clamping keeps the index inside the table: 6 lives fill the bar like 4, and -1 empties it
    // like 0. A count that arrives while the bar is hidden is dropped, so pass it again after
    // showing the bar.
    if (liveCountBarVisible) livesCountBar->SetFillAmount(Fills[Engine::Clamp(lives, 0, 4)]);
}

void HpView::OnEnable() {
    isOutdated = true;
}

void HpView::OnFrame() {
    if (!healthComponent || healthComponent->maxHealth <= 0) return;
    const float share = Engine::Clamp01(healthComponent->health / healthComponent->maxHealth);
    float fill = Engine::Lerp(progressBar->FillAmount(), share, HudShare(GetWorld().Time().Delta(), 0.1f));
    // The exchange stands first so that the flag is cleared whatever the distance. Within 0.001
    // the bar snaps to its target, which ends the gliding.
    if (std::exchange(isOutdated, false) || std::abs(fill - share) < 0.001f) fill = share;
    progressBar->SetFillAmount(fill);
    // Rounds up so that a jet with a little health left never shows 0: 1 of 300 gives 0.33 and
    // shows as 1.
    const int percent = int(std::ceil(share * 100));
    if (percent == shownPercent) return;
    shownPercent = percent;
    healthText->SetText(Engine::Format("{0}", percent));
    // A share of 0.4 lies halfway between the limits and gives an even mix of both colours.
    progressBar->SetColor(Engine::Lerp(poorColor, goodColor, Engine::InverseLerp(0.2f, 0.6f, share)));
}

// ConnectionQualityView

void ConnectionQualityView::Describe(Engine::Fields& fields) {
    fields("wifiImage", wifiImage)("dataText", dataText)("goodQualityColor", goodQualityColor);
    fields("midQualityColor", midQualityColor)("poorQualityColor", poorQualityColor);
}

void ConnectionQualityView::UpdateWithNetworkingData(int rtt, int, int recentRollbacks) {
    // The worse of the two figures decides, as the poor limits are tested first: 50 ms with 3
    // recent rollbacks is poor, 250 ms with none is middling.
    const Engine::Color color = rtt > 350 || recentRollbacks >= 3   ? poorQualityColor
                                : rtt > 200 || recentRollbacks >= 1 ? midQualityColor
                                                                    : goodQualityColor;
    wifiImage->SetColor(color);
    dataText->SetColor(color);
    dataText->SetText(Engine::Format("{0} ms", rtt));
}

}  // namespace Stratolance::Match
