/*
 * Shows one war of the player's clan, from the countdown before it starts to its result and the
 * claiming of its boxes. The controller looks the war up in the clan wars cache, asks the server
 * for it when the cached state may be out of date, and hands it to the view again when the cache
 * reports a change. The view works on its own copy of the war, from which its helpers and the
 * timer read. A successful claim ends the cache subscription first, then plays the rewards and
 * leaves the screen.
 */
#include "screens/clans/ClanWarsViewController.h"

#include "analytics/AnalyticsManager.h"
#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "engine/base/Humanizer.h"
#include "engine/base/Text.h"
#include "engine/ui/Tween.h"
#include "libs/clock/AppDateTime.h"
#include "libs/localization/CapitalText.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/clanwars/MetagameClanWarsRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/clans/ClanWarTexts.h"
#include "ui/framework/ScreenHold.h"

namespace Stratolance {

using Dravo::LocalizationManager;

const Engine::RegisterComponents<ClanWarsRankingItem, ClanWarsView> registered;

// The constructor treats this id like an empty one, so a caller that passes it gets the current or
// next war.
static constexpr const char* NoWarId = "00000000-0000-0000-0000-000000000000";

static std::string HonorAndMembers(int honor, int members) {
    return FormatUtils::HonorScoreWithIcon(honor) + "     " + TextUtils::GetIconMesh(TextUtils::IconMembers) + " " +
           FormatUtils::FormatInteger(members);
}

// ClanWarsRankingItem

void ClanWarsRankingItem::Describe(Engine::Fields& fields) {
    fields("positionText", positionText)("clanPlayerText", clanPlayerText)("scoreText", scoreText);
    fields("clanBadgeView", clanBadgeView)("highlight", highlight);
}

// Rows come from a pool and may have shown another player before. That is why both outcomes of
// each condition are written here, including the highlight, the colors and the opacity.
void ClanWarsRankingItem::Setup(int position, const protos::ClanWarPlayerInfo& player, const Side& side,
                                const ClanBadgeCollection& badges, bool isLocalPlayer) {
    constexpr float LeftClanOpacity = 0.25f;
    const Engine::Color color = side.isLocalClan ? ClanWarTexts::Ours : ClanWarTexts::Theirs;
    highlight->Owner().SetActive(isLocalPlayer);
    positionText->SetText(Engine::DirectionMark(FormatUtils::LocalCultureInfo()) +
                          FormatUtils::FormatInteger(position) + ".");
    positionText->SetColor(color);
    clanBadgeView->Setup(side.clanId, side.badge, badges);
    clanPlayerText->SetText(ClanUtils::GetNameTagWithDefaultColor(player.name(), side.tag, false));
    // Players who left the clan stay in the ranking. Only their name fades, to a quarter of its
    // opacity.
    clanPlayerText->SetColor(color.WithAlpha(player.left_clan() ? LeftClanOpacity : 1));
    // Players who joined the clan too late for this war have a score below 0.
    const bool takesPart = player.score() >= 0;
    // A score of 0 still counts as taking part and is shown as a number, while -1 gives the faint
    // text about waiting for the next war.
    scoreText->SetText(takesPart ? FormatUtils::FormatInteger(player.score())
                                 : LocalizationManager::GetLocalizedString("clanWarsWaitingNext"));
    scoreText->SetColor(takesPart ? color : Engine::Color::White.WithAlpha(0.3f));
}

// ClanWarsView

void ClanWarsView::Describe(Engine::Fields& fields) {
    TopBarView::Describe(fields);
    fields("clanBadge1", clanBadge1)("clanBadge2", clanBadge2)("clanName1", clanName1)("clanName2", clanName2);
    fields("clanHonor1", clanHonor1)("clanHonor2", clanHonor2)("clanScore1", clanScore1)("clanScore2", clanScore2);
    fields("scoreProgressBar", scoreProgressBar)("chests", chests)("timerText", timerText);
    fields("waitingArea", waitingArea)("waitingText", waitingText);
    fields("warArea", warArea)("rankingItemPrefab", rankingItemPrefab)("ranking", ranking);
    fields("currentlyEarningLabel", currentlyEarningLabel)("finishTexts", finishTexts)("ongoingInfo", ongoingInfo);
    fields("finishTitle", finishTitle)("finishDescription", finishDescription)("honorDeltaText", honorDeltaText);
    fields("currentLootbox", currentLootbox)("nextLootbox", nextLootbox)("lootboxProgressBar", lootboxProgressBar);
    fields("unlockLootboxMessage", unlockLootboxMessage)("wonLootbox", wonLootbox);
    fields("claimRewardButton", claimRewardButton)("rewardInfoButton", rewardInfoButton);
}

// Runs for the first display and again on updates. The war can move from waiting to running to
// finished while the screen is open, so the areas are switched both on and off.
void ClanWarsView::Setup(const MetagameClanWar& newWar, const ScreenServices& services) {
    const MetagameClan& clan = services.caches.clan->PlayerClan();
    const GameCollections& collections = services.collections;
    const ClanWarsData& config = services.configs.ClanWars();
    // Has to come before the helpers below, because HasBegun, IsOver and Boxes read this copy and
    // would otherwise describe the previous war state.
    war = newWar;
    ShowSides(clan, collections.clanBadges);
    ShowScores();
    waitingArea->SetActive(!HasBegun());
    warArea->SetActive(HasBegun());
    // Fills in the timer at once instead of leaving an old text until the next step.
    OnFixedStep();
    if (!HasBegun()) return ShowWaiting(ClanWarTexts::WhyIneligible(services, war.startDate));
    ShowRanking(clan, services.caches.player->PlayerId(), collections.clanBadges);
    finishTexts->SetActive(IsOver());
    ongoingInfo->SetActive(!IsOver());
    // ShowWonBox returns without touching this picture when there is nothing to show, so it has to
    // be hidden beforehand.
    wonLootbox->Owner().SetActive(false);
    if (IsOver()) {
        ShowResult(war.HonorDelta(config.GetHonorCalibration()));
        ShowWonBox(collections.lootboxes);
    } else {
        ShowRewards({config, clan.league, war.score, war.rewardLevel}, collections.lootboxes);
    }
}

void ClanWarsView::ShowSides(const MetagameClan& clan, const ClanBadgeCollection& badges) {
    clanBadge1->Setup(clan.id, clan.badge, badges);
    clanName1->SetText(clan.NameAndTag());
    // A finished war shows the honor stored with it. The clan's own score is its present one and
    // may have changed since the war began.
    clanHonor1->SetText(HonorAndMembers(IsOver() ? war.startingHonor : clan.score, clan.membershipCount));
    // An opponent can be known before the war begins: the status Waiting already shows one, and
    // only None leaves that side with an unknown badge.
    const bool hasOpponent = war.status != ClanWarStatus::None;
    clanHonor2->Owner().SetActive(hasOpponent);
    if (!hasOpponent) {
        clanBadge2->SetUnknown();
        clanName2->SetText(CapitalText("waiting"));
        return;
    }
    clanBadge2->Setup(war.opponent.id, war.opponent.badge, badges);
    clanName2->SetText(ClanWarTexts::NameAndTag(war.opponent));
    clanHonor2->SetText(
        FormatUtils::FormatInteger(war.opponent.honor) + " " + TextUtils::GetIconMesh(TextUtils::IconHonor) + "     " +
        FormatUtils::FormatInteger(war.opponent.members) + " " + TextUtils::GetIconMesh(TextUtils::IconMembers));
}

void ClanWarsView::ShowWaiting(const std::string& obstacle) {
    waitingText->SetText(obstacle.empty() ? LocalizationManager::GetLocalizedString("clanWarsFightForPrizes")
                                          : obstacle);
}

// After the war this is the stored count. During it, and while the result is being processed, the
// number is worked out from both scores, so it can still change with them.
int ClanWarsView::Boxes() const {
    return IsOver() ? war.rewardCount : HasBegun() ? ClanWarBoxes(war.score, war.opponentScore) : 0;
}

void ClanWarsView::ShowScores() {
    const int boxes = Boxes();
    clanScore1->SetText(HasBegun() ? FormatUtils::FormatInteger(war.score) : "");
    clanScore2->SetText(HasBegun() ? FormatUtils::FormatInteger(war.opponentScore) : "");
    const float share = HasBegun() ? ClanWarTexts::OwnShare(war.score, war.opponentScore) : 0;
    // std::exchange stores the new status and returns the old one. On the first call the old one
    // is empty, so the bar runs, and a war opened after its end also gets the punch on its title.
    // Going from Ongoing to Ongoing with new scores only sets the ratio, while Ongoing to Victory
    // animates both.
    if (std::exchange(shownStatus, war.status) == war.status) {
        scoreProgressBar->SetProgressRatio(share);
    } else {
        scoreProgressBar->Run(share);
        if (IsOver()) Engine::PunchScale(finishTitle->Owner(), {0.25f, 0.25f, 0}, 0.7f, 4);
    }
    scoreProgressBar->Owner().SetActive(HasBegun());
    ScoreProgressBar::PlaceAtBoxes(chests);
    // With 2 boxes, the chests at index 0 and 1 get the prize color and the others turn faint, so
    // the list has to be in the order in which boxes are earned.
    for (int i = 0; i < int(chests.size()); ++i) {
        chests[size_t(i)]->SetColor(i < boxes ? ClanWarTexts::Prize : Engine::Color::White.WithAlpha(0.3f));
    }
    currentlyEarningLabel->SetText(ClanWarTexts::Earning(boxes, war.claimed));
    // Needs a finished war with unclaimed boxes. An update that marks the war as claimed hides the
    // button again.
    claimRewardButton->Owner().SetActive(IsOver() && boxes > 0 && !war.claimed);
}

// Shows the box of the level reached and, if there is one, the next. Level is an index into
// rewards. With a last level of 4 and both level and maxLevel at 2, the next box exists but is
// locked: the slider is hidden, and the message names the league that is needed. At level 4 there
// is no next box, so nothing is locked.
void ClanWarsView::ShowRewards(const ClanWarRewardProgress& progress, const LootboxCollection& lootboxes) {
    using State = ClanWarsLootboxRewardItem::State;
    const int last = progress.LastLevel(), level = progress.level;
    const bool hasNext = level < last, isLocked = hasNext && level >= progress.maxLevel;
    currentLootbox->Owner().SetActive(last >= 0);
    nextLootbox->Owner().SetActive(hasNext);
    lootboxProgressBar->Owner().SetActive(hasNext && !isLocked);
    unlockLootboxMessage->Owner().SetActive(isLocked && !progress.nextLeague.empty());
    if (last < 0) return;
    // The clan only gets boxes if it has won some.
    currentLootbox->Setup(Boxes() > 0 ? State::Active : State::NotReached, progress.rewards[size_t(level)], lootboxes);
    // Guards the access to level + 1 below, which would run past the last level.
    if (!hasNext) return;
    const ClanWarRewardConfig &current = progress.rewards[size_t(level)], &next = progress.rewards[size_t(level) + 1];
    nextLootbox->Setup(isLocked ? State::Locked : State::NotReached, next, lootboxes);
    // The slider covers only the stretch between the two levels. With minimum scores of 1000 and
    // 3000, a score of 1500 gives 500 / 2000 = 0.25. The lower limit of 1 avoids a division by
    // zero if both levels start at the same score.
    lootboxProgressBar->SetValue(float(progress.score - current.minScore) /
                                 float(std::max<int64_t>(next.minScore - current.minScore, 1)));
    unlockLootboxMessage->SetText(LocalizationManager::GetLocalizedString(
        "clanWarsLootboxRequiredLeague", LocalizationManager::GetLocalizedString(progress.nextLeague + "League")));
}

// Setup calls this for finished wars only, so a status other than Victory means a defeat here.
void ClanWarsView::ShowResult(int honorDelta) {
    const bool won = war.status == ClanWarStatus::Victory;
    finishTitle->SetText(CapitalText(won ? "congratulations" : "clanWarsFailed"));
    finishTitle->SetColor(won ? ClanWarTexts::Prize : ClanWarTexts::Theirs);
    std::string text = LocalizationManager::GetLocalizedString(won ? "clanWarsVictoryDesc" : "clanWarsFailedDesc");
    if (won && war.rewardCount > 0) text += " " + LocalizationManager::GetLocalizedString("clanWarsVictoryDesc2");
    finishDescription->SetText(text);
    // Only a win needs a plus sign written out, since a negative number brings its own minus.
    honorDeltaText->SetText(TextUtils::GetIconMesh(TextUtils::IconHonor) + (won ? " +" : " ") +
                            FormatUtils::FormatInteger(honorDelta));
    honorDeltaText->SetColor(won ? ClanWarTexts::Ours : ClanWarTexts::Theirs);
}

void ClanWarsView::ShowWonBox(const LootboxCollection& lootboxes) {
    // The box can be missing for three reasons: the war has no reward level, no boxes were won, or
    // the collection doesn't know the id. In each case the picture stays hidden.
    const Lootbox* box = war.rewardLevel && war.rewardCount > 0 ? lootboxes.GetById(war.rewardLevel->Id()) : nullptr;
    if (!box) return;
    wonLootbox->Owner().SetActive(true);
    wonLootbox->SetPicture(Engine::Sprite(box->Icon()));
}

// Positions follow the order of the contributions, which this method doesn't sort. A player whose
// clan id isn't that of the local clan is drawn as one of the opponent's.
void ClanWarsView::ShowRanking(const MetagameClan& clan, const std::string& localPlayerId,
                               const ClanBadgeCollection& badges) {
    const ClanWarsRankingItem::Side own{clan.id, clan.tag, clan.badge, true},
        other{war.opponent.id, ClanUtils::FormatTag(war.opponent.tag), war.opponent.badge, false};
    // The pool is created on first use, when the prefab and its parent are available, and later
    // updates reuse its rows.
    if (!rows) rows.emplace(rankingItemPrefab->Owner(), ranking->Owner());
    // Must run before the loop, which expects an active row for each index of the contributions.
    rows->SetNumberOfActiveComponents(int(war.contributions.size()));
    for (size_t i = 0; i < war.contributions.size(); ++i) {
        const protos::ClanWarPlayerInfo& player = war.contributions[i];
        rows->GetComponents()[i]->Setup(int(i) + 1, player, player.clan_id() == clan.id ? own : other, badges,
                                        player.id() == localPlayerId);
    }
}

// Keeps the countdown moving between cache updates by reading the stored war.
void ClanWarsView::OnFixedStep() {
    switch (war.status) {
        case ClanWarStatus::Ongoing:
            return timerText->SetText(ClanWarTexts::Countdown("clanWarsEndsIn", war.TimeLeft()));
        case ClanWarStatus::Processing:
            return timerText->SetText(LocalizationManager::GetLocalizedString("processing"));
        case ClanWarStatus::Victory:
        case ClanWarStatus::Defeat:
            return timerText->SetText(ClanWarTexts::Dates(war.startDate, war.endDate));
        // Covers None and Waiting. Once the start time has passed, the countdown stays at zero
        // instead of going negative until an update brings the new status.
        default:
            timerText->SetText(ClanWarTexts::Countdown(
                "clanWarsStartsIn", std::max(Engine::TimeSpan(), war.startDate - AppDateTime::UtcNow())));
    }
}

// ClanWarsViewController

ClanWarsViewController::ClanWarsViewController(const ScreenServices& services, const std::string& warId)
    : TopBarViewControllerImplementation(services, "clanWars"), warId(warId == NoWarId ? "" : warId) {
    // Inside this constructor the plain name warId means the parameter. War() reads the member,
    // which already has its final value here.
    const MetagameClanWarsCache& wars = *caches.clanWars;
    const MetagameClanWar* war = War();
    // When the next war is announced, the server sends unclaimed boxes of the last one to the inbox.
    const MetagameClanWar* latest = wars.CurrentWar() ? wars.CurrentWar() : wars.NextWar();
    // For example, if this war ended with 3 unclaimed boxes and the next one has since been
    // announced, the cached war may still offer boxes that have moved to the inbox, so it is
    // requested again.
    const bool mayBeInInbox = war && war != latest && war->rewardCount > 0 && !war->claimed;
    // The answer updates the cache, which refreshes this screen.
    if (!war || mayBeInInbox || wars.ShouldBeUpdated(*war)) requestors->clanWars->UpdateInfoById(this->warId);
}

// May return null. Callers look the war up each time they need it, because with an empty warId the
// answer changes from the next war to the current one when that begins.
const MetagameClanWar* ClanWarsViewController::War() const {
    const MetagameClanWarsCache& wars = *caches.clanWars;
    if (!warId.empty()) return wars.GetWar(warId);
    return wars.CurrentWar() ? wars.CurrentWar() : wars.NextWar();
}

void ClanWarsViewController::Present() {
    TopBarViewControllerImplementation::Present();
    subscriptions += view->claimRewardButton->OnClick.Subscribe([this] { HandleClaimReward(); });
    subscriptions += view->rewardInfoButton->OnClick.Subscribe([this] {
        const MetagameClanWar* war = War();
        PresentViewController(factory.CreateClanWarsRewardProgressionViewController(war ? *war : MetagameClanWar()));
    });
    // Kept apart from the other subscriptions so that a claim can end this one alone. Nothing else
    // calls ShowWar, so the first filling of the view depends on this callback too.
    warChanges = caches.clanWars->AddCacheObserverCallback([this](const auto&) { ShowWar(); });
}

// Without a war or a clan the view keeps what it last showed, as Setup needs both.
void ClanWarsViewController::ShowWar() {
    const MetagameClanWar* war = War();
    if (war && caches.clan->HasClan()) view->Setup(*war, *this);
}

void ClanWarsViewController::HandleClaimReward() {
    const MetagameClanWar* war = War();
    if (!war) return;
    // Prevents a second claim while the first is on its way. Only a failure enables the button
    // again, because success ends by leaving the screen.
    view->claimRewardButton->SetInteractable(false);
    const OnSuccess<protos::ClanWarRewards> claimed =
        WhileAlive([this, hold = ScreenHold(*this)](const protos::ClanWarRewards& rewards) {
            std::vector<std::pair<std::string, Reward>> boxes;
            for (auto& box : rewards.lootboxes()) boxes.emplace_back(box.quality(), Reward::BuildReward(box.rewards()));
            AnalyticsManager::OpenLootboxFromClanWars(boxes);
            // Stops updating the screen until the player has seen all rewards.
            warChanges = {};
            view->StartRoutine(delivery.ShowItemsDelivered(rewards, [this] { HandleBackClick(); }));
        });
    // Sends the id of the war that was found, since the member warId may be empty.
    requestors->clanWars->ClaimRewards(war->warId, claimed, WhileAlive([this](const MetagameError&) {
                                           view->claimRewardButton->SetInteractable(true);
                                       }));
}

}  // namespace Stratolance
