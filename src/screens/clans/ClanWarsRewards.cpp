/*
 * Fills two popups about the boxes of a clan war. For the first, ClanWarRewardProgress turns the
 * score, the league and an announced prize into box levels, from which the view draws one row per
 * box and a bar. For the second, the view compares both clans' scores, shows what the announced
 * box contains and refreshes its countdown on every fixed step. Levels are indexes into the
 * configured rewards, which the code expects in order of rising minScore.
 */
#include "screens/clans/ClanWarsRewards.h"

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/GameCollections.h"
#include "data/PerTier.h"
#include "data/RemoteConfigCollection.h"
#include "data/items/LootboxData.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/clans/MetagameClanCache.h"
#include "screens/clans/ClanWarTexts.h"

namespace Stratolance {

const Engine::RegisterComponents<ClanWarsLootboxRewardItem, ClanWarsRewardProgressionView, ClanWarsRewardsView>
    registered;

void ClanWarsLootboxRewardItem::Describe(Engine::Fields& fields) {
    fields("lootboxGlow", lootboxGlow)("lootboxImage", lootboxImage)("lootboxLock", lootboxLock);
    fields("lootboxNameLabel", lootboxNameLabel)("scoreLabel", scoreLabel)("markEnabled", markEnabled);
}

void ClanWarsLootboxRewardItem::Setup(State state, const ClanWarRewardConfig& reward,
                                      const LootboxCollection& lootboxes) {
    const Lootbox* box = lootboxes.GetById(reward.type);
    const bool isActive = state == State::Active;
    lootboxGlow->Owner().SetActive(isActive);
    lootboxLock->Owner().SetActive(state == State::Locked);
    markEnabled->Owner().SetActive(isActive || state == State::Surpassed);
    lootboxImage->SetPicture(box ? Engine::Sprite(box->Icon()) : Engine::Sprite());
    lootboxImage->SetAlpha(isActive ? 1 : 0.4f);
    lootboxNameLabel->SetText(
        box ? box->GetBoxLocalizedNameWithPreprocessing(Dravo::LocalizationPreprocess::AllUpperCase) : "");
    lootboxNameLabel->SetAlpha(isActive ? 1 : 0.6f);
    scoreLabel->SetText(FormatUtils::FormatInteger(reward.minScore));
    scoreLabel->SetAlpha(isActive ? 1 : 0.6f);
}

// Order matters here: maxLevel starts from the league, the prize may correct it, and only then are
// level and nextLeague derived from it. rewards is a reference to the config's list, so that list
// must outlive this object.
ClanWarRewardProgress::ClanWarRewardProgress(const ClanWarsData& config, const std::string& league, int64_t score,
                                             const std::optional<LootboxQuality>& prize)
    : rewards(config.RemoteConfig().rewards), score(score), maxLevel(config.GetClanLeagueLevel(league)) {
    // Is false past the last box, so the loops below can ask about the next index without a bounds
    // check of their own.
    const auto isReached = [&](int one) { return one <= LastLevel() && score >= rewards[size_t(one)].minScore; };
    // If the prize is known, it also tells which boxes the clan's league allowed at that time. The clan may be in
    // another league by now.
    for (int won = 0; prize && won <= LastLevel(); ++won) {
        if (!Engine::EqualIgnoringCase(rewards[size_t(won)].type, prize->Id())) continue;
        // If the score also reaches the box after the prize, the league must have held the clan
        // back. With boxes at 0, 100 and 200 points, a prize at index 1 and a score of 250,
        // maxLevel becomes 1. With a score of 150, the score was the limit, so the prize proves
        // only that index 1 was allowed, and a higher maxLevel stays.
        maxLevel = isReached(won + 1) ? won : std::max(maxLevel, won);
    }
    while (level < maxLevel && isReached(level + 1)) ++level;
    nextLeague = config.GetClanLeague(maxLevel + 1);
}

ClanWarRewardProgress::State ClanWarRewardProgress::StateOf(int one) const {
    // Comes before the score checks, since a box above the league's limit stays locked however
    // many points the clan has.
    if (one > maxLevel) return State::Locked;
    if (score < rewards[size_t(one)].minScore) return State::NotReached;
    const bool isNextReached = one < LastLevel() && score >= rewards[size_t(one) + 1].minScore;
    return isNextReached ? State::Surpassed : State::Active;
}

// Each step between boxes takes an equal part of the bar, however far apart the scores are. With
// boxes at 0, 100, 200 and 400 points, none locked, 150 points give level 1 plus half a step, so
// 1.5 / 3 = 0.5.
float ClanWarRewardProgress::Completion() const {
    if (maxLevel < 1 || LastLevel() < 1) return 0;
    float share = float(level);
    if (level < std::min(maxLevel, LastLevel())) {
        const int64_t from = rewards[size_t(level)].minScore, to = rewards[size_t(level) + 1].minScore;
        // Equal thresholds would divide by zero. The clamp keeps a score below the first threshold
        // from pulling the bar under its start.
        if (to > from) share += std::clamp(float(score - from) / float(to - from), 0.0f, 1.0f);
    }
    return share / float(LastLevel());
}

float ClanWarRewardProgress::LockedShare() const {
    // With five boxes and maxLevel 3, the share is 1 / 4. The bounds cover a maxLevel past the
    // last box and lists of fewer than two boxes.
    return float(std::max(LastLevel() - maxLevel, 0)) / float(std::max(LastLevel(), 1));
}

void ClanWarsRewardProgressionView::Describe(Engine::Fields& fields) {
    RegularView::Describe(fields);
    fields("closeButton", closeButton)("backdrop", backdrop)("lootboxRewardItemPrefab", lootboxRewardItemPrefab);
    fields("lootboxPanel", lootboxPanel)("barArea", barArea)("barFill", barFill)("barLockedFill", barLockedFill);
    fields("totalScoreLabel", totalScoreLabel)("advanceToUnlockLabel", advanceToUnlockLabel);
}

void ClanWarsRewardProgressionView::Setup(const ClanWarRewardProgress& progress, const LootboxCollection& lootboxes) {
    for (int i = 0; i <= progress.LastLevel(); ++i) {
        AddRow(*lootboxRewardItemPrefab, lootboxPanel->Owner())
            .Setup(progress.StateOf(i), progress.rewards[size_t(i)], lootboxes);
    }
    // The bar runs from the centre of the first box to that of the last.
    const float margin = 0.5f / float(std::max(progress.LastLevel() + 1, 1));
    // Five boxes give a margin of 0.1, so the bar spans 0.1 to 0.9 of the width. With a zero size
    // delta in x, the anchors alone set the width; the vertical layout is kept.
    barArea->SetAnchors({margin, barArea->AnchorMin().y}, {1 - margin, barArea->AnchorMax().y});
    barArea->SetSizeDelta({0, barArea->SizeDelta().y});
    barArea->SetAnchoredPosition({0, barArea->AnchoredPosition().y});
    const float completion = progress.Completion();
    Engine::Slide(*barFill, completion, 0.9f).SetEase(Engine::Ease::OutCubic);
    auto& locked = Engine::RectTransform::Of(barLockedFill->Owner());
    // Covers the right end: a locked share of 0.25 spans 0.75 to 1. Zero offsets make the image
    // fill exactly that stretch.
    locked.SetAnchors({1 - progress.LockedShare(), 0}, {1, 1});
    locked.SetOffsetMin({});
    locked.SetOffsetMax({});
    auto& score = Engine::RectTransform::Of(totalScoreLabel->Owner());
    score.SetAnchors({completion, score.AnchorMin().y}, {completion, score.AnchorMax().y});
    score.SetAnchoredPosition({0, score.AnchoredPosition().y});
    totalScoreLabel->SetText(FormatUtils::FormatInteger(progress.score));
    advanceToUnlockLabel->Owner().SetActive(progress.maxLevel < progress.LastLevel());
}

void ClanWarsRewardProgressionViewController::Present() {
    view->Setup({configs.ClanWars(), caches.clan->PlayerClan().league, war.score, war.rewardLevel},
                collections.lootboxes);
    CloseOnClick({view->closeButton, view->backdrop});
}

void ClanWarsRewardsView::Describe(Engine::Fields& fields) {
    RegularView::Describe(fields);
    fields("closeButton", closeButton)("backdrop", backdrop)("description", description);
    fields("currentRewardsText", currentRewardsText)("clanBadge1", clanBadge1)("clanBadge2", clanBadge2);
    fields("progressBar", progressBar)("chestIcon", chestIcon)("chestItems", chestItems);
    fields("chestSoft", chestSoft)("chestHard", chestHard);
}

static std::string RewardRange(const char* icon, int64_t least, int64_t most) {
    return TextUtils::GetIconMesh(icon) + " " +
           FormatUtils::FormatRange(FormatUtils::FormatPowerOfThousandIntegerShort(least, 1, true, true),
                                    FormatUtils::FormatPowerOfThousandIntegerShort(most, 1, true));
}

void ClanWarsRewardsView::Setup(const MetagameClanWar& war, const ScreenServices& services) {
    const MetagameClan& clan = services.caches.clan->PlayerClan();
    const ClanBadgeCollection& badges = services.collections.clanBadges;
    // Has to be set before OnFixedStep, which derives the countdown from it. The direct call fills
    // in the text at once instead of at the next step.
    warEnd = war.endDate;
    OnFixedStep();
    clanBadge1->Setup(clan.id, clan.badge, badges);
    clanBadge2->Setup(war.opponent.id, war.opponent.badge, badges);
    progressBar->Run(ClanWarTexts::OwnShare(war.score, war.opponentScore));
    const int boxes = ClanWarBoxes(war.score, war.opponentScore);
    currentRewardsText->SetText(ClanWarTexts::Earning(boxes, false));
    // Until a prize is announced, the chest's picture and contents stay untouched; the scores and
    // the number of boxes are already shown.
    if (!war.rewardLevel) return;
    const Lootbox* box = services.collections.lootboxes.GetById(war.rewardLevel->Id());
    chestIcon->SetPicture(box ? Engine::Sprite(box->Icon()) : Engine::Sprite());
    const LootboxQualityConfig* config = services.configs.Lootbox().TryGetQualityConfig(*war.rewardLevel);
    // The contents depend on the player's tier. Without a config for the box or an entry for the
    // tier, only the chest's picture is updated.
    const LootboxRewardsConfig* rewards =
        config ? OfTier(config->tierRewards, services.caches.player->Tier()) : nullptr;
    if (!rewards) return;
    chestItems->SetText("x" + FormatUtils::FormatPowerOfThousandIntegerShort(rewards->consumablesAmount));
    chestSoft->SetText(RewardRange(TextUtils::IconSoft, rewards->minSoftCurrency, rewards->maxSoftCurrency));
    chestHard->SetText(RewardRange(TextUtils::IconHard, rewards->minHardCurrency, rewards->maxHardCurrency));
}

void ClanWarsRewardsView::OnFixedStep() {
    description->SetText(
        ClanWarTexts::Countdown("clanWarsEndsIn", std::max(Engine::TimeSpan(), warEnd - AppDateTime::UtcNow())));
}

void ClanWarsRewardsViewController::Present() {
    // The buttons are connected even if there is no current war, so the popup can still be closed.
    if (const MetagameClanWar* war = caches.clanWars->CurrentWar()) view->Setup(*war, *this);
    CloseOnClick({view->closeButton, view->backdrop});
}

}  // namespace Stratolance
