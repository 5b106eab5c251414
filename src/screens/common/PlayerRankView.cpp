/*
 * Puts a rank's picture, abbreviation and progress on screen. Setup passes fill on unchanged, so
 * the caller must calculate it and keep it in range.
 */
#include "screens/common/PlayerRankView.h"

#include "data/progress/RankData.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<PlayerRankView> registered;
}

void PlayerRankView::Setup(const Rank& rank, float fill) {
    icon->SetPicture(Engine::Sprite(rank.Sprite()));
    text->SetText(rank.AbbreviationDisplay());
    xpFill->SetFillAmount(fill);
}

void PlayerRankView::Describe(Engine::Fields& fields) {
    fields("icon", icon)("text", text)("xpFill", xpFill);
}

}  // namespace Stratolance
