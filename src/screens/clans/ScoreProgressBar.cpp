/*
 * Draws the own clan's share of a war's points as a slider, with marks at the shares that earn
 * another box. Setting a share stops a running animation, places the marks again and colors them
 * by whether the share reaches them.
 */
#include "screens/clans/ScoreProgressBar.h"

#include "engine/ui/Tween.h"
#include "engine/ui/text/ContentText.h"
#include "screens/clans/ClanWarTexts.h"

namespace Stratolance {

const Engine::RegisterComponents<ScoreProgressBar> registered;

// In the order of the images: the first image belongs to a third. Images beyond the third are left
// alone.
static constexpr float BoxShares[] = {1 / 3.0f, 1 / 2.0f, 2 / 3.0f};

void ScoreProgressBar::PlaceAtBoxes(const std::vector<Engine::Ref<Engine::Image>>& images) {
    for (size_t i = 0; i < images.size() && i < std::size(BoxShares); ++i) {
        auto& rect = Engine::RectTransform::Of(images[i]->Owner());
        // The player's clan is on the side where reading begins.
        const float place = Engine::ReadsFromRight(rect.GetWorld()) ? 1 - BoxShares[i] : BoxShares[i];
        rect.SetAnchors({place, rect.AnchorMin().y}, {place, rect.AnchorMax().y});
        // Centers the image on its anchor whatever its pivot. With pivot 0 and width 40 the offset
        // is -20.
        rect.SetAnchoredPosition({(rect.Pivot().x - 0.5f) * rect.Width(), rect.AnchoredPosition().y});
    }
}

void ScoreProgressBar::SetProgressRatio(float ownShare) {
    // A slide that is still running would overwrite the new value.
    Engine::KillTweens(*progressBar);
    progressBar->SetValue(ownShare);
    PlaceAtBoxes(markImages);
    for (size_t i = 0; i < markImages.size() && i < std::size(BoxShares); ++i) {
        // Reaching a mark exactly counts: a share of 0.5 colors the first two marks as won.
        markImages[i]->SetColor(BoxShares[i] <= ownShare ? ClanWarTexts::Prize : ClanWarTexts::Theirs);
    }
}

void ScoreProgressBar::Run(float ownShare) {
    // Comes first, because it stops an earlier slide and colors the marks for the final share.
    // Only then does the bar go back to 0.
    SetProgressRatio(ownShare);
    progressBar->SetValue(0);
    Engine::Slide(*progressBar, ownShare, 0.9f).SetEase(Engine::Ease::OutCubic);
}

void ScoreProgressBar::Describe(Engine::Fields& fields) {
    fields("progressBar", progressBar)("markImages", markImages);
}

}  // namespace Stratolance
