#include "screens/clans/ClanWarsTab.h"

#include "core/utilities/ClanUtils.h"
#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/social/ClanWarsData.h"
#include "engine/base/Humanizer.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/clans/MetagameClanCache.h"

namespace Stratolance {

using Dravo::LocalizationManager;

static const Engine::RegisterComponents<ClanWarBanner, WarHistoryItem, ClanWarsTab> clanWarsTabRegistered;

static constexpr Engine::Color WarClockColor{1, 0.965f, 0.655f};

/// One text, so that it reads well in every direction.
static std::string ClanWarCountdown(const char* label, Engine::TimeSpan left) {
    return LocalizationManager::GetLocalizedString(label) + " " +
           TextUtils::GetIconMeshWithColor(TextUtils::IconClock, WarClockColor) + " " + FormatUtils::TimeSpanShort(left);
}

/// The player's clan's part of all points; half without any.
static float WarProgress(int64_t score, int64_t opponentScore) {
    return score + opponentScore > 0 ? float(score) / float(score + opponentScore) : 0.5f;
}

static std::string OpponentNameAndTag(const ClanWarOpponent& opponent) {
    return ClanUtils::GetNameTagWithDefaultColor(opponent.name, ClanUtils::FormatTag(opponent.tag), false);
}

/// Why a clan can't fight, if its members were away for too long by then. Empty otherwise.
static std::string WhyIneligible(const ScreenServices& services, Engine::DateTime start) {
    if (services.caches.clan->PlayerClan().eligibleUntil >= start) return "";
    const ClanWarsConfig& config = services.configs.ClanWars().RemoteConfig();
    return LocalizationManager::GetLocalizedString("clanWarsIneligible", config.eligibility.minActiveMembers,
                                                   config.eligibility.membersLastLoginDays, config.penalty);
}

void ClanWarBanner::Describe(Engine::Fields& fields) {
    fields("bannerInfoButton", bannerInfoButton)("bannerWarTimeText", bannerWarTimeText);
    fields("bannerDescriptionText", bannerDescriptionText)("bannerCharacter", bannerCharacter);
}

void ClanWarBanner::OnFixedStep() {
    if (!services) return;
    const MetagameClanWarsCache& wars = *services->caches.clanWars;
    if (wars.IsClanWarOngoing()) return ShowOngoing(*wars.CurrentWar());
    const MetagameClanWar* next = wars.NextWar();
    ShowNext(next && next->startDate > AppDateTime::UtcNow() ? next->startDate : wars.NextEventDate());
}

void ClanWarBanner::ShowOngoing(const MetagameClanWar& war) {
    const std::string playerId = services->caches.player->PlayerId();
    const auto own = std::ranges::find(war.contributions, playerId, [](auto& one) { return std::string(one.id()); });
    const bool cameLate = own != war.contributions.end() && own->score() < 0;
    Show("clanWarsEndsIn", war.TimeLeft(),
         LocalizationManager::GetLocalizedString(cameLate ? "clanWarsAlreadyInProgress" : "clanWarsKeepFighting"),
         cameLate ? nullptr : "pilot-admiral");
}

void ClanWarBanner::ShowNext(Engine::DateTime start) {
    const std::string obstacle = WhyIneligible(*services, start);
    const Engine::TimeSpan left = std::max(Engine::TimeSpan(), start - AppDateTime::UtcNow());
    if (!obstacle.empty()) return Show("clanWarsStartsIn", left, obstacle, nullptr);
    Show("clanWarsStartsIn", left, LocalizationManager::GetLocalizedString("clanWarsFightForPrizes"), "pilot-visor");
}

void ClanWarBanner::Show(const char* label, Engine::TimeSpan left, const std::string& message, const char* character) {
    bannerWarTimeText->SetText(ClanWarCountdown(label, left));
    bannerDescriptionText->SetText(message);
    bannerCharacter->Owner().SetActive(character != nullptr);
    if (character) bannerCharacter->SetPicture(Engine::Sprite(character));
}

void WarHistoryItem::Describe(Engine::Fields& fields) {
    fields("opponentClanBadgeView", opponentClanBadgeView)("intervalDateText", intervalDateText);
    fields("victoryText", victoryText)("defeatText", defeatText)("opponentClanName", opponentClanName);
    fields("opponentClanMembersAndHonor", opponentClanMembersAndHonor)("playerClanScore", playerClanScore);
    fields("opponentClanScore", opponentClanScore)("scoreProgressBar", scoreProgressBar);
}

void WarHistoryItem::Setup(const MetagameClanWarsHistoryEntry& war, const ClanBadgeCollection& badges) {
    const std::string culture = FormatUtils::LocalCultureInfo();
    const bool won = war.result == ClanWarStatus::Victory;
    opponentClanBadgeView->Setup(war.opponent.id, war.opponent.badge, badges);
    intervalDateText->SetText(Engine::ShortDate(war.startDate, culture) + " - " +
                              Engine::ShortDate(war.endDate, culture));
    victoryText->Owner().SetActive(won);
    defeatText->Owner().SetActive(!won);
    opponentClanName->SetText(OpponentNameAndTag(war.opponent));
    opponentClanMembersAndHonor->SetText(FormatUtils::FormatInteger(war.opponent.members) + " " +
                                         TextUtils::GetIconMesh(TextUtils::IconMembers) + "    " +
                                         FormatUtils::FormatInteger(war.opponent.honor) + " " +
                                         TextUtils::GetIconMesh(TextUtils::IconHonor));
    playerClanScore->SetText(FormatUtils::FormatInteger(war.score));
    opponentClanScore->SetText(FormatUtils::FormatInteger(war.opponentScore));
    scoreProgressBar->SetValue(WarProgress(war.score, war.opponentScore));
}

void ClanWarsTab::Describe(Engine::Fields& fields) {
    fields("currentEventArea", currentEventArea)("clanBadge1", clanBadge1)("clanBadge2", clanBadge2);
    fields("clanName1", clanName1)("clanName2", clanName2)("clanScore1", clanScore1)("clanScore2", clanScore2);
    fields("ineligibleText", ineligibleText)("eligibleTimerText", eligibleTimerText);
    fields("progressActive", progressActive)("noWarsText", noWarsText);
    fields("warHistoryItemPrefab", warHistoryItemPrefab)("historyContainer", historyContainer);
}

void ClanWarsTab::Setup(const ScreenServices& newServices) {
    services.emplace(newServices);
    rows.emplace(warHistoryItemPrefab->Owner(), historyContainer->Owner(), [](WarHistoryItem&) {});
    subscriptions += services->caches.clanWars->AddCacheObserverCallback([this](const auto&) { Show(); });
}

const MetagameClanWar* ClanWarsTab::War() const {
    const MetagameClanWarsCache& wars = *services->caches.clanWars;
    return wars.CurrentWar() ? wars.CurrentWar() : wars.NextWar();
}

void ClanWarsTab::Show() {
    const MetagameClan& clan = services->caches.clan->PlayerClan();
    const MetagameClanWar* war = War();
    const bool isOver = war && (war->status == ClanWarStatus::Victory || war->status == ClanWarStatus::Defeat);
    currentEventArea->SetActive(!isOver);
    clanBadge1->Setup(clan.id, clan.badge, services->collections.clanBadges);
    clanName1->SetText(clan.NameAndTag());
    ShowOpponent(war && war->status != ClanWarStatus::None ? war : nullptr);

    const auto& past = services->caches.clanWars->HistoryEntries();
    const int count = past ? int(past->size()) : 0;
    noWarsText->Owner().SetActive(count == 0);
    rows->SetNumberOfActiveComponents(count);
    for (int i = 0; i < count; ++i) {
        rows->GetComponents()[size_t(i)]->Setup((*past)[size_t(i)], services->collections.clanBadges);
    }
}

void ClanWarsTab::ShowOpponent(const MetagameClanWar* war) {
    for (Engine::Component* part :
         std::initializer_list<Engine::Component*>{progressActive.Get(), clanScore1.Get(), clanScore2.Get()}) {
        part->Owner().SetActive(war != nullptr);
    }
    if (!war) {
        clanBadge2->SetUnknown();
        clanName2->SetText(LocalizationManager::GetLocalizedString("waiting"));
        return;
    }
    clanBadge2->Setup(war->opponent.id, war->opponent.badge, services->collections.clanBadges);
    clanName2->SetText(OpponentNameAndTag(war->opponent));
    clanScore1->SetText(FormatUtils::FormatInteger(war->score));
    clanScore2->SetText(FormatUtils::FormatInteger(war->opponentScore));
    progressActive->SetValue(WarProgress(war->score, war->opponentScore));
}

void ClanWarsTab::OnFixedStep() {
    if (!services) return;
    const MetagameClanWar* war = War();
    const MetagameClanWarsCache& wars = *services->caches.clanWars;
    const ClanWarStatus status = war ? war->status : ClanWarStatus::None;
    if (status == ClanWarStatus::Processing) {
        ineligibleText->Owner().SetActive(false);
        return eligibleTimerText->SetText(LocalizationManager::GetLocalizedString("processing"));
    }
    const bool isOngoing = status == ClanWarStatus::Ongoing;
    const std::string obstacle = isOngoing ? "" : WhyIneligible(*services, wars.NextEventDate());
    ineligibleText->Owner().SetActive(!obstacle.empty());
    ineligibleText->SetText(obstacle);
    eligibleTimerText->SetText(isOngoing ? ClanWarCountdown("clanWarsEndsIn", war->TimeLeft())
                                         : ClanWarCountdown("clanWarsStartsIn", wars.NextEventTimeLeft()));
}

}  // namespace Stratolance
