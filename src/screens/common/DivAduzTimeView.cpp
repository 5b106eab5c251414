/*
 * Fills in both durations and dims the one that doesn't apply to the player. Show also makes the
 * view visible again after Hide.
 */
#include "screens/common/DivAduzTimeView.h"

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"

namespace Stratolance {

const Engine::RegisterComponents<DivAduzTimeView> registered;

void DivAduzTimeView::Show(Engine::TimeSpan time, Engine::TimeSpan withDivAduz, bool hasDivAduz, bool divAduzEnabled,
                           const std::string& label) {
    constexpr float Dimmed = 0.7f;
    const auto show = [](Engine::Text& text, Engine::TimeSpan duration, bool counts) {
        text.SetText(TextUtils::GetIconMesh(TextUtils::IconClock) + " " + FormatUtils::TimeSpanShort(duration));
        text.SetAlpha(counts ? 1 : Dimmed);
    };
    Owner().SetActive(true);
    // The normal time is bright if the pass is disabled, even for a player who has it.
    show(*timeText, time, !divAduzEnabled || !hasDivAduz);
    // Replaces the text after the call above, so the label keeps the brightness chosen there.
    if (!label.empty()) timeText->SetText(label);
    show(*divAduzTimeText, withDivAduz, hasDivAduz);
    divAduzButton->Owner().SetActive(divAduzEnabled);
}

}  // namespace Stratolance
