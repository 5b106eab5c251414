/*
 * Shows what a match earned the player and animates it: first the experience bar and rank, then
 * the counts of experience and soft currency. The Setup functions fill the texts and store the
 * numbers. Play starts the animation at once if the player's progress is known; otherwise OnFrame
 * starts it when the progress arrives. A filled whenReady marks a start that is still pending, and
 * Begin empties it. The soft and xp fields hold the amounts before and after bonuses for CountUp.
 */
#include "match/hud/results/MatchRewardsPanel.h"

#include "core/audio/AudioManager.h"
#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/progress/RankData.h"
#include "libs/clock/AppDateTime.h"
#include "libs/localization/LocalizationManager.h"
#include "ui/framework/widgets/NumericText.h"

namespace Stratolance::Match {
namespace {
const Engine::RegisterComponents<LeagueBadgeView, MatchRewardsPanel> registered;

// A rank-up fills the bar twice, 2 seconds each, so the counting at 4.5 seconds starts after both
// fills. Keep UntilCounting above twice XpBarSeconds to preserve that order.
constexpr float XpBarSeconds = 2, UntilCounting = 4.5f, CountingSeconds = 1;

/// Returns the combined factor of two bonuses, which add up instead of multiplying.
float CombinedFactor(float rewards, float battleRush) {
    // Factors of 2 and 1.5 give 2.5, not 3. Without bonuses both are 1, and so is the result.
    return rewards + battleRush - 1;
}

std::string FactorLabel(float factor) {
    return factor > 1 ? " x" + FormatUtils::FormatDecimal(factor, 2) : "";
}

std::string BonusIcons(float rewards, float battleRush, int spacing) {
    std::string icons;
    if (rewards > 1) icons += TextUtils::GetIconMesh(TextUtils::IconBonusRewards);
    if (battleRush > 1) icons += TextUtils::GetIconMesh(TextUtils::IconHourglass);
    // The leading space belongs to the result, so callers can append it directly and get no stray
    // space without a bonus.
    return icons.empty() ? "" : " " + TextUtils::SetCharSpacing(icons, spacing);
}

void ShowAmount(Engine::Entity& container, Engine::Text& text, int64_t amount) {
    container.SetActive(amount > 0);
    text.SetText("+" + FormatUtils::FormatInteger(amount));
}
}  // namespace

void MatchRewardsPanel::Describe(Engine::Fields& fields) {
    fields("rankIcon", rankIcon)("rankText", rankText)("xpProgressBar", xpProgressBar)("xpRewardText", xpRewardText);
    fields("leagueBadges", leagueBadges)("softMatchBonusText", softMatchBonusText);
    fields("softLeagueBonusText", softLeagueBonusText)("divAduzBonusPanel", divAduzBonusPanel);
    fields("divAduzBonus", divAduzBonus)("softDivAduzBonusText", softDivAduzBonusText);
    fields("squadronBonus", squadronBonus)("clanBadgeGroup", clanBadgeGroup)("clanBadge", clanBadge);
    fields("clanRewardLocked", clanRewardLocked);
    fields("softClanBonusText", softClanBonusText)("softTotalRewardText", softTotalRewardText);
    fields("matchSoftCurrencyCapContainer", matchSoftCurrencyCapContainer);
    fields("matchSoftCurrencyCapBonusText", matchSoftCurrencyCapBonusText)("lootboxReward", lootboxReward);
    fields("lootboxSlotsFull", lootboxSlotsFull)("lootboxReceived", lootboxReceived);
    fields("lootboxRewardImage", lootboxRewardImage)("secondLootboxImage", secondLootboxImage);
    fields("lootboxRewardText", lootboxRewardText);
    fields("dogTagsRewardContainer", dogTagsRewardContainer)("dogTagsRewardText", dogTagsRewardText);
    fields("hardRewardContainer", hardRewardContainer)("hardRewardText", hardRewardText);
    fields("stratoCupRewardContainer", stratoCupRewardContainer)("stratoCupRewardText", stratoCupRewardText);
    fields("battlePassRewardContainer", battlePassRewardContainer)("battlePassRewardText", battlePassRewardText);
    fields("combatTrialRewardsContainer", combatTrialRewardsContainer)("shardRareObj", shardRareObj);
    fields("shardRareAmountText", shardRareAmountText)("shardEpicObj", shardEpicObj);
    fields("shardEpicAmountText", shardEpicAmountText)("shardLegendaryObj", shardLegendaryObj);
    fields("shardLegendaryAmountText", shardLegendaryAmountText)("content", content)("waiting", waiting);
    fields("counting", counting)("disconnected", disconnected);
}

// Experience and rank

void MatchRewardsPanel::SetupRewardsView(const Progress& value) {
    // Stored first, because FillXpBar reads the ranks from progress. From here on, a non-null
    // rankData also tells Play and OnFrame that the data has arrived.
    progress = value;
    ShowAmount(*hardRewardContainer, *hardRewardText, value.hard);
    ShowAmount(*dogTagsRewardContainer, *dogTagsRewardText, value.dogTags);
    divAduzBonus->SetAlpha(value.hasDivAduz ? 1 : 0.6f);
    divAduzBonusPanel->SetActive(value.divAduzEnabled);
    clanRewardLocked->SetActive(value.clanId.empty());
    clanBadge->Owner().SetActive(!value.clanId.empty());
    if (value.clanBadges) clanBadge->Setup(value.clanId, value.clanBadge, *value.clanBadges);
    // Shows the rank and bar from before the match; ChangeXp moves them to the new values later.
    // The rank data is dereferenced here, so it must be set.
    if (const Rank* rank = value.rankData->GetByXp(value.oldXp)) {
        ShowRank(*rank);
        FillXpBar(*rank, value.oldXp, 0);
    }

    const float factor = CombinedFactor(value.rewardMultiplierFactor, value.battleRushXpMultiplier);
    xp.after = value.newXp - value.oldXp;
    // The gain already includes the bonuses, so the amount without them is calculated back. A gain
    // of 300 with factors 2 and 1.5 is divided by 2.5 and starts at 120; fractions are cut off. If
    // the factor is 0 or less, the full gain is used instead of dividing.
    xp.before = factor > 0 ? int64_t(float(xp.after) / factor) : xp.after;
    xp.icons = xp.before > 0 ? BonusIcons(value.rewardMultiplierFactor, value.battleRushXpMultiplier, 7) : "";
    xpRewardText->SetText("+" + FormatUtils::FormatInteger(xp.before) + (xp.before > 0 ? FactorLabel(factor) : "") +
                          xp.icons);
    for (size_t i = 0; i < leagueBadges.size(); ++i) {
        // An index outside the list leaves all badges hidden.
        const bool own = int(i) == value.leagueIndex;
        leagueBadges[i]->Owner().SetActive(own);
        if (own) leagueBadges[i]->SetDivisionIcon(value.divisionIcon);
    }
    // A win with a free slot changes nothing here; SetupReceivedLootbox fills the area in that
    // case.
    if (!value.hasWon) {
        SetupNoLootbox();
    } else if (value.lootboxSlotsFull) {
        SetupLootboxSlotsFull();
    }
}

void MatchRewardsPanel::ShowRank(const Rank& rank) {
    rankText->SetText(rank.AbbreviationDisplay());
    rankIcon->SetPicture(rank.Sprite());
}

void MatchRewardsPanel::FillXpBar(const Rank& rank, int64_t points, float seconds) {
    const Rank* next = progress.rankData->GetNext(rank);
    // With this rank at 1000 points and the next at 1500, 1200 points fill 200 / 500 = 0.4 of the
    // bar. The minimum of 1 avoids a division by zero if both need the same points. A rank without
    // a next one gets a full bar.
    const float share = next ? Engine::Clamp01(float(points - rank.xpNeeded) /
                                               float(std::max<int64_t>(next->xpNeeded - rank.xpNeeded, 1)))
                             : 1;
    if (seconds <= 0) return xpProgressBar->SetFillAmount(share);
    Engine::Fill(*xpProgressBar, share, seconds);
}

void MatchRewardsPanel::Play(std::function<void(bool)> ready) {
    // Must not be empty: OnFrame takes it as the sign of a pending start, and ChangeXp calls it on
    // a rank-up.
    whenReady = std::move(ready);
    const bool known = progress.rankData;
    content->SetActive(known);
    waiting->SetActive(!known);
    if (known) Begin();
}

void MatchRewardsPanel::OnFrame() {
    if (whenReady) progress.rankData ? Begin() : ShowWaiting();
    if (softCurrencyCap.isInCap) ShowSoftCurrencyCap();
}

void MatchRewardsPanel::ShowWaiting() {
    // Without an IsConnected function, the connection counts as present. OnFrame repeats this
    // while waiting, so the message follows a lost or restored connection.
    const bool canArrive = !IsConnected || IsConnected();
    counting->SetActive(canArrive);
    disconnected->SetActive(!canArrive);
}

void MatchRewardsPanel::Begin() {
    content->SetActive(true);
    waiting->SetActive(false);
    // The squadron bonus comes from SetupSoftCurrencyRewards, which has to run before this for the
    // sound to match.
    AudioManager::SendAudioEvent(clanBonus > 0 ? AudioEvents::SfxMatchRewards : AudioEvents::SfxMatchRewardsNoSquadron);
    // Takes the callback out of whenReady, so that OnFrame doesn't begin again.
    ChangeXp(std::exchange(whenReady, {}));
    StartRoutine(CountUp());
    ShowSquadronBonus();
}

/// Fades in the squadron bonus, part by part. Without a squadron, the parts are then dimmed.
void MatchRewardsPanel::ShowSquadronBonus() {
    constexpr float Step = 0.25f, Dimmed = 0.6f, DimSeconds = 0.5f;
    const bool isLocked = clanRewardLocked->ActiveSelf();
    float delay = 0;
    const auto appear = [&](auto& part) {
        part.SetAlpha(0);
        // The parts start at 0, 0.25 and 0.5 seconds, as each call adds one step to the shared
        // delay.
        auto appearing = Engine::Fade(part, 1, Step).SetDelay(delay);
        delay += Step;
        if (!isLocked) return;
        // Dimming waits for the end of the first fade, because both change the alpha of the same
        // part.
        appearing.OnComplete([&part] { Engine::Fade(part, Dimmed, DimSeconds).SetEase(Engine::Ease::OutFlash, 5); });
    };
    appear(*squadronBonus);
    appear(*clanBadgeGroup);
    appear(*softClanBonusText);
}

void MatchRewardsPanel::ChangeXp(std::function<void(bool)> ready) {
    const Rank* before = progress.rankData->GetByXp(progress.oldXp);
    const Rank* after = progress.rankData->GetByXp(progress.newXp);
    if (!before || !after) return;
    if (before == after) return FillXpBar(*before, progress.newXp, XpBarSeconds);
    // Only the old and the new rank are shown, even if the gain spans several. The callback gets
    // false first, so the owner can block leaving until the new rank is shown.
    ready(false);
    Engine::Fill(*xpProgressBar, 1, XpBarSeconds).OnComplete([this, before, after, ready = std::move(ready)] {
        ShowRank(*after);
        // The last rank has nothing to fill towards, so its bar stays full.
        if (progress.rankData->GetNext(*after)) {
            xpProgressBar->SetFillAmount(0);
            FillXpBar(*after, progress.newXp, XpBarSeconds);
        }
        ready(true);
        OnRankUp(*before, *after);
    });
}

Engine::Routine MatchRewardsPanel::CountUp() {
    co_await Engine::Seconds(UntilCounting);
    // If the bonuses add nothing, the text stays as it was set. The two counts run side by side,
    // since neither is awaited.
    if (soft.before < soft.after) {
        StartRoutine(TextUtils::AnimateNumericText(softTotalRewardText, soft.before, soft.after, "", soft.icons,
                                                   CountingSeconds));
    }
    if (xp.before < xp.after) {
        StartRoutine(TextUtils::AnimateNumericText(xpRewardText, xp.before, xp.after, "+", xp.icons, CountingSeconds));
    }
}

// Currencies

void MatchRewardsPanel::SetupSoftCurrencyRewards(const MatchSoftCurrencyEarnings& earnings) {
    clanBonus = earnings.clanBonus;
    softMatchBonusText->SetText(FormatUtils::FormatInteger(earnings.base));
    softLeagueBonusText->SetText(FormatUtils::FormatInteger(earnings.leagueBonus));
    softDivAduzBonusText->SetText(FormatUtils::FormatInteger(earnings.divAduzBonus));
    softClanBonusText->SetText(FormatUtils::FormatInteger(earnings.clanBonus));
    // The text starts at the total before bonuses with the factor beside it. CountUp later
    // replaces it with the higher total and passes on only the icons.
    soft.before = earnings.totalSoftCurrencyBeforeMultipliers;
    soft.after = earnings.totalSoftCurrencyAfterMultipliers;
    std::string label;
    soft.icons.clear();
    if (soft.before > 0) {
        soft.icons = BonusIcons(earnings.rewardsMultiplier, earnings.battleRushSoftCurrencyMultiplier, 10);
        label = FactorLabel(CombinedFactor(earnings.rewardsMultiplier, earnings.battleRushSoftCurrencyMultiplier));
    }
    softTotalRewardText->SetText(FormatUtils::FormatInteger(soft.before) +
                                 (label.empty() ? "" : TextUtils::SetSize(label, 42)) + soft.icons);

    softCurrencyCap = earnings.capData;
    matchSoftCurrencyCapContainer->SetActive(softCurrencyCap.enabled);
    ShowSoftCurrencyCap();
}

void MatchRewardsPanel::ShowSoftCurrencyCap() {
    const MatchSoftCurrencyCapData& cap = softCurrencyCap;
    // The text shows the inverse of the multiplier, so 0.25 appears as 4. A multiplier of 0 or
    // less is never divided by and leaves the text as it is.
    if (!cap.enabled || cap.multiplier <= 0) return;
    std::string text = LocalizationManager::GetLocalizedString(
        cap.isInCap ? "match_soft_currency_limit_enabled" : "match_soft_currency_limit_disabled",
        FormatUtils::FormatDecimal(1 / cap.multiplier, 2));
    if (cap.isInCap) {
        const Engine::TimeSpan left = FormatUtils::UnixToDateTime(cap.periodEndUTC) - AppDateTime::UtcNow();
        // Once the period is over, the time is left out, while isInCap stays set until
        // SetupSoftCurrencyRewards stores new data.
        if (left > Engine::TimeSpan()) text += " " + FormatUtils::TimeSpanShort(left);
    }
    matchSoftCurrencyCapBonusText->SetText(text);
}

void MatchRewardsPanel::SetupStratoCupScore(int64_t score) {
    ShowAmount(*stratoCupRewardContainer, *stratoCupRewardText, score);
}

void MatchRewardsPanel::SetupBattlePassPoints(int64_t score) {
    ShowAmount(*battlePassRewardContainer, *battlePassRewardText, score);
}

void MatchRewardsPanel::SetupRewardList(const std::vector<SimpleReward>& rewards) {
    struct Shown {
        std::string_view category;
        Engine::Entity& object;
        Engine::Text& amount;
    };
    const Shown shards[] = {{"rare_shard", *shardRareObj, *shardRareAmountText},
                            {"epic_shard", *shardEpicObj, *shardEpicAmountText},
                            {"legendary_shard", *shardLegendaryObj, *shardLegendaryAmountText}};
    bool any = false;
    for (const Shown& shard : shards) {
        // Takes the first reward of a category; the amounts of later ones in the same category are
        // not added.
        auto reward = std::find_if(rewards.begin(), rewards.end(),
                                   [&](const SimpleReward& one) { return one.category == shard.category; });
        shard.object.SetActive(reward != rewards.end());
        if (reward == rewards.end()) continue;
        shard.amount.SetText(FormatUtils::FormatInteger(reward->amount));
        any = true;
    }
    combatTrialRewardsContainer->SetActive(any);
}

// Lootboxes

/// Hides the whole area without a lootbox, so that other rewards can use its space.
void MatchRewardsPanel::ShowLootboxArea(bool visible) {
    lootboxReward->SetAlpha(visible ? 1 : 0);
    lootboxReward->Owner().SetActive(visible);
}

void MatchRewardsPanel::SetupNoLootbox() {
    ShowLootboxArea(false);
    lootboxSlotsFull->SetActive(false);
    lootboxReceived->SetActive(false);
    // Lets the counting in SetupReceivedLootbox start over.
    receivedLootboxes.clear();
}

void MatchRewardsPanel::SetupLootboxSlotsFull() {
    ShowLootboxArea(true);
    lootboxSlotsFull->SetActive(true);
    lootboxReceived->SetActive(false);
}

void MatchRewardsPanel::SetupReceivedLootbox(const Lootbox& lootbox) {
    ShowLootboxArea(true);
    lootboxSlotsFull->SetActive(false);
    lootboxReceived->SetActive(true);
    // Call this once for each lootbox. Equal kinds are recognised by address and counted together,
    // so two of one kind and one of another give two lines, +2 and +1. The pointer is kept, so the
    // lootbox must outlive its entry.
    auto received = std::ranges::find(receivedLootboxes, &lootbox, &ReceivedLootbox::kind);
    if (received == receivedLootboxes.end()) received = receivedLootboxes.insert(received, {&lootbox, 0});
    ++received->count;

    lootboxRewardImage->SetPicture(receivedLootboxes[0].kind->Icon());
    secondLootboxImage->Owner().SetActive(receivedLootboxes.size() > 1);
    // There are two images, so a third kind appears only in the text.
    if (receivedLootboxes.size() > 1) secondLootboxImage->SetPicture(receivedLootboxes[1].kind->Icon());
    std::string lines;
    for (const auto& [kind, count] : receivedLootboxes) {
        lines += (lines.empty() ? "+" : "\n+") + std::to_string(count) + " " + kind->GetBoxLocalizedName();
    }
    lootboxRewardText->SetText(lines);
}

}  // namespace Stratolance::Match
