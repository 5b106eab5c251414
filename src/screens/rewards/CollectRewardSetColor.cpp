/*
 * Gives a reward slot the colour of a rarity and replays its timeline: the overload that takes a
 * rarity name picks a colour and hands it to the one that takes a colour.
 */
#include "screens/rewards/CollectRewardSetColor.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<CollectRewardSetColor> registered;
}

void CollectRewardSetColor::Describe(Engine::Fields& fields) {
    fields("collectShine", collectShine)("rewardBorder", rewardBorder)("collectCheck", collectCheck);
    fields("redeemTimeline", redeemTimeline)("rewardColorCommon", rewardColorCommon);
    fields("rewardColorRare", rewardColorRare)("rewardColorEpic", rewardColorEpic);
    fields("rewardColorLegendary", rewardColorLegendary);
}

void CollectRewardSetColor::RollCollectFeedback(std::string_view rarity, bool displayCheckbox) {
    if (rarity == "Common") RollCollectFeedback(rewardColorCommon, displayCheckbox);
    if (rarity == "Rare") RollCollectFeedback(rewardColorRare, displayCheckbox);
    if (rarity == "Epic") RollCollectFeedback(rewardColorEpic, displayCheckbox);
    if (rarity == "Legendary") RollCollectFeedback(rewardColorLegendary, displayCheckbox);
}

void CollectRewardSetColor::RollCollectFeedback(Engine::Color color, bool displayCheckbox) {
    collectShine->SetColor(color);
    rewardBorder->SetColor(color);
    // Passing false leaves the check mark as it is; it doesn't hide it.
    if (displayCheckbox) collectCheck->SetActive(true);
    // Stop first, so that a run still going from an earlier call ends before the new one.
    redeemTimeline->Stop();
    redeemTimeline->Play();
}

}  // namespace Stratolance
