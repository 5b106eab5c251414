/*
 * Turns the player's state into one number for each badge and keeps the registered views up to
 * date. A change in a source leads from OnChanged to Update, which recomputes the types that
 * BadgesOf lists for this source. Count computes a number, and UpdateDict stores it and tells the
 * views if it is new or different. A view gets the stored number when it registers, without a new
 * computation. Initialize must run before the views register, because it empties their list and
 * sets the facts that Register and Count need.
 */
#include "core/badges/BadgeSystem.h"

#include <algorithm>
#include <limits>

#include "core/preferences/EnvPlayerPrefs.h"
#include "data/PlayerState.h"
#include "data/RemoteConfigCollection.h"
#include "data/economy/StarTierData.h"
#include "data/game/UpdateData.h"
#include "data/progress/RankData.h"
#include "data/social/ClanData.h"
#include "libs/clock/AppDateTime.h"
#include "libs/logging/Logger.h"

namespace Stratolance {
namespace {
using Source = IBadgeFacts::Source;
using Topic = IBadgeFacts::ChatTopic;
using Lootbox = IBadgeFacts::Lootbox;

/// Too high to be written out: views show "99+" or "!".
constexpr int Many = std::numeric_limits<int>::max();

// Lists the badges to recompute when a source changes. A type whose number depends on several
// sources must appear under each of them: StarTierUpgradeAvailable, for example, is listed four
// times. A type that is missing under a source keeps its old number when that source changes, even
// if Count would now return another one.
std::vector<BadgeType> BadgesOf(Source source) {
    using enum BadgeType;
    switch (source) {
        case Source::Player:
            return {UpgradeAvailable, StarTierUpgradeAvailable, BetterAircraftAvailable, ClanAvailable,
                    AccountSettingsNotVisited};
        case Source::Aircrafts:
            return {UpgradeAvailable, BetterAircraftAvailable, StarTierUpgradeAvailable};
        case Source::PendingDeliveries:
            return {UpgradeAvailable, LootboxAvailable, LootboxClaimable, StarTierUpgradeAvailable};
        case Source::Store:
            return {StoreItems, StoreOffers};
        case Source::Lootboxes:
            return {LootboxAvailable, LootboxClaimable, StarTierUpgradeAvailable};
        case Source::Clan:
            return {ClanAvailable, ClanRequestsPending};
        case Source::Quests:
            return {QuestsClaimable, NewQuests};
        case Source::Inbox:
            return {NewInbox, CollectableInboxPending};
        case Source::DailyLoginRewards:
            return {DailyLoginRewardClaimable, MonthlyRewardClaimable, EventRewardClaimable, PremiumRewardClaimable};
        case Source::MilitaryContracts:
            return {MilitaryContractIsFull};
        case Source::BattlePass:
            return {BattlePassClaimAvailable};
        case Source::News:
            return {UnreadNews};
        case Source::Chat:
            return {TotalUnseenChatMessages, GlobalUnseenChatMessages, RegionalUnseenChatMessages,
                    ClanUnseenChatMessages, PartyUnseenChatMessages};
        case Source::Count:
            break;
    }
    return {};
}

template <class List, class Test>
int CountIf(const List& list, Test test) {
    return int(std::count_if(list.begin(), list.end(), test));
}
}  // namespace

void BadgeSystem::Initialize(IBadgeFacts& facts, const RemoteConfigCollection& configs) {
    BadgeSystem* system = Instance();
    if (!system) return;
    system->facts = &facts;
    system->configs = &configs;
    system->registeredBadges.clear();
    // Without this, a badge whose Count returns null would keep the number of the previous run.
    system->badgeValues.clear();
    system->changes = facts.OnChanged.Subscribe([system](Source source) { system->Update(source); });
    // No source has raised OnChanged for this subscription yet, so each one is computed once here
    // to get the first numbers.
    for (int source = 0; source < int(Source::Count); ++source) system->Update(Source(source));
    // This type belongs to no source in BadgesOf, so it is computed only here. Count returns a
    // value for it in every case, which makes the dereference valid.
    system->UpdateDict(BadgeType::AppUpdateAvailable, *system->Count(BadgeType::AppUpdateAvailable));
}

// Views

void BadgeSystem::Register(IBadgeView& badge) {
    if (!IsValid()) return;
    BadgeSystem& system = *Instance();
    if (badge.Type() == BadgeType::None) {
        // IBadgeView has no name of its own. The cast finds the component that the same object may
        // also be, and gives null if it is none.
        auto view = dynamic_cast<Engine::Component*>(&badge);
        Logger::LogError("Untyped Badge [{0}]", view ? view->Name() : "");
        return badge.SetBadgeNumber(0);
    }
    // The facts are null until Initialize has run. A view that comes earlier is treated like one
    // before the first battle: it gets 0 and is not added to the list, so later changes don't
    // reach it.
    bool shown = system.facts && system.facts->HasCompletedOnboardingStep("FirstBattleStep");
    if (shown) system.registeredBadges.push_back(&badge);
    badge.SetBadgeNumber(shown ? system.GetBadgeNumber(badge.Type()) : 0);
}

void BadgeSystem::Deregister(IBadgeView& badge) {
    if (!IsValid() || badge.Type() == BadgeType::None) return;
    badge.SetBadgeNumber(0);
    std::erase_if(Instance()->registeredBadges, [&](const auto& one) { return one == &badge; });
}

int BadgeSystem::GetBadgeNumber(BadgeType type) const {
    auto found = badgeValues.find(type);
    return found == badgeValues.end() ? 0 : found->second;
}

// Numbers

void BadgeSystem::Update(Source source) {
    for (BadgeType type : BadgesOf(source)) {
        // A null count leaves the stored number and the views as they are, whereas 0 would be
        // passed on and hide the badge.
        if (auto value = Count(type)) UpdateDict(type, *value);
    }
}

void BadgeSystem::UpdateDict(BadgeType type, int value) {
    auto [place, added] = badgeValues.try_emplace(type, value);
    // try_emplace leaves an existing entry alone, so exchange then writes the new value and
    // returns the old one. If 3 is stored and 3 arrives, nothing is sent; if 5 arrives, 5 is
    // stored and sent. The first value of a type is sent even if it is 0.
    if (!added && std::exchange(place->second, value) == value) return;
    // The loop uses an index because SetBadgeNumber runs code of the view. If that registers
    // another view, the vector may move its elements, which would invalidate an iterator.
    for (size_t i = 0; i < registeredBadges.size(); ++i) {
        auto badge = registeredBadges[i].Get();
        if (badge && badge->Type() == type) badge->SetBadgeNumber(value);
    }
}

// Computes a number from the current facts, configurations and preferences without storing
// anything. Cases that return a condition give 1 for true and 0 for false. Every type has its own
// case, so a new one needs a case here and, to follow changes, an entry in BadgesOf.
std::optional<int> BadgeSystem::Count(BadgeType type) const {
    switch (type) {
        case BadgeType::None:
            return std::nullopt;
        case BadgeType::StoreOffers: {
            auto seen = EnvPlayerPrefs::GetSeenOffers();
            // Counts the current offers whose id is not among the seen ones: with offers a, b and
            // c, of which b and an old offer x were seen, the result is 2.
            return CountIf(facts->Offers(), [&](const std::string& id) {
                return std::find(seen.begin(), seen.end(), id) == seen.end();
            });
        }
        case BadgeType::StoreItems:
            return facts->HasUnclaimedFreeItem();
        case BadgeType::BetterAircraftAvailable:
            return CountBetterAircrafts();
        case BadgeType::UpgradeAvailable:
            return CountUpgrades();
        case BadgeType::StarTierUpgradeAvailable:
            return CountStarTierUpgrades();
        case BadgeType::LootboxAvailable: {
            auto boxes = facts->Lootboxes();
            int closed = CountIf(boxes, [](Lootbox box) { return box == Lootbox::Closed; });
            // One box that is unlocking or claimable makes this 0. Four closed boxes give 4, but
            // three closed and one unlocking give 0.
            return closed == int(boxes.size()) ? closed : 0;
        }
        case BadgeType::LootboxClaimable:
            // The comparison reduces the count to 0 or 1, so three claimable boxes still show 1.
            return CountIf(facts->Lootboxes(), [](Lootbox box) { return box == Lootbox::Claimable; }) > 0;
        case BadgeType::TotalUnseenChatMessages:
            return facts->UnreadChatMessages();
        case BadgeType::GlobalUnseenChatMessages:
            return facts->UnreadChatMessages(Topic::Global);
        case BadgeType::RegionalUnseenChatMessages:
            return facts->UnreadChatMessages(Topic::Regional);
        case BadgeType::ClanUnseenChatMessages:
            // Without a clan the result is 0, whatever number of unread messages the topic has.
            return facts->Clan() ? facts->UnreadChatMessages(Topic::Clan) : 0;
        case BadgeType::PartyUnseenChatMessages:
            return facts->HasParty() ? facts->UnreadChatMessages(Topic::Party) : 0;
        case BadgeType::QuestsClaimable:
            return CountIf(facts->Quests(), [](auto& quest) { return quest.complete && !quest.claimed; });
        case BadgeType::NewQuests: {
            auto seen = Engine::DateTime::FromUnixSeconds(EnvPlayerPrefs::QuestLastDateSeen);
            // Only the dates are compared, in UTC. Quests seen at 23:59 count as new at 00:01,
            // while a visit earlier on the same date gives 0. The result changes at midnight, but
            // the badge follows only when the quests are next updated.
            return AppDateTime::UtcNow().Date() > seen.Date() ? Many : 0;
        }
        case BadgeType::ClanAvailable: {
            int rank = configs->Ranks().GetIndexByXP(facts->Player().XP());
            return !facts->Clan() && rank >= configs->Clans().JoinClanConfig().minRankIndex;
        }
        case BadgeType::ClanRequestsPending: {
            auto clan = facts->Clan();
            // Members whose role can't approve applicants get 0, even if applications are waiting.
            return clan && configs->Clans().CanRoleApproveNewMembers(clan->roleIndex) ? clan->applications : 0;
        }
        case BadgeType::NewInbox: {
            auto seen = Engine::DateTime::FromUnixSeconds(EnvPlayerPrefs::InboxLastDateSeen);
            return CountIf(facts->InboxMessages(), [&](auto& message) { return message.createdAt > seen; });
        }
        case BadgeType::CollectableInboxPending:
            return CountIf(facts->InboxMessages(), [](auto& message) { return message.claimable && !message.claimed; });
        case BadgeType::UnreadNews:
            return facts->UnreadNews();
        case BadgeType::DailyLoginRewardClaimable:
            return facts->ClaimableDailyRewards().all;
        case BadgeType::MonthlyRewardClaimable:
            return facts->ClaimableDailyRewards().monthly;
        case BadgeType::EventRewardClaimable:
            return facts->ClaimableDailyRewards().event;
        case BadgeType::PremiumRewardClaimable:
            return facts->ClaimableDailyRewards().premium;
        case BadgeType::AccountSettingsNotVisited:
            // The badge appears only after the player has dismissed the reminder to sync the
            // account, and goes once the settings have been visited.
            return !EnvPlayerPrefs::VisitedAccountSettings && EnvPlayerPrefs::DismissedAccountSyncReminder;
        case BadgeType::AppUpdateAvailable:
            return configs->AppUpdate().HasUpdateAvailable();
        case BadgeType::MilitaryContractIsFull:
            return facts->HasFullMilitaryContract();
        case BadgeType::BattlePassClaimAvailable:
            return facts->ClaimableBattlePassRewards();
    }
    return std::nullopt;
}

int BadgeSystem::CountBetterAircrafts() const {
    const IPlayerState& player = facts->Player();
    return CountIf(configs->Aircrafts().Aircrafts(), [&](const auto& entry) {
        const Aircraft& aircraft = entry.second;
        // In the old economy only a higher tier counts: a player of tier 3 is told about aircraft
        // from tier 4 on. The new economy drops this condition. In both, the aircraft must be
        // unlocked, affordable and not yet owned.
        return (configs->IsNewEconomyOn() || aircraft.tier > player.Tier()) && !player.IsOwned(aircraft.id) &&
               !aircraft.IsLocked(configs->Ranks(), player) && facts->CanPurchase(aircraft.purchaseInfo);
    });
}

std::optional<int> BadgeSystem::CountUpgrades() const {
    auto selected = facts->SelectedAircraft();
    const Aircraft* aircraft = selected ? configs->Aircrafts().GetAircraftById(selected->aircraftId) : nullptr;
    if (!aircraft) return std::nullopt;
    // An upgrade on its way replaces the count of affordable ones: 1 if it can be claimed, 0 while
    // it is still being delivered.
    if (selected->deliveryClaimable) return *selected->deliveryClaimable;
    return CountIf(selected->upgrades, [&](const auto& part) {
        // Looks up the level after the current one, so a part at level 2 asks for level 3. Null
        // means there is no such upgrade, and the part isn't counted.
        const AircraftPartUpgrade* next = aircraft->GetUpgrade(part.first, part.second + 1);
        return next && facts->CanPurchase(next->purchaseInfo);
    });
}

std::optional<int> BadgeSystem::CountStarTierUpgrades() const {
    auto economy = configs->NewEconomyConfiguration();
    auto selected = facts->SelectedAircraft();
    const Aircraft* aircraft = selected ? configs->Aircrafts().GetAircraftById(selected->aircraftId) : nullptr;
    // A missing economy configuration doesn't stop the computation; only one that is present and
    // disabled does.
    if ((economy && !economy->enabled) || !aircraft) return std::nullopt;
    auto price = aircraft->purchaseInfo.HasGenericCurrencyCost();
    if (!price) return 0;
    auto& tiers = configs->StarTier().StarTierConfig().tiers;
    // The number of star fragments serves as an index into the tiers, so it must lie within them.
    // The sign is checked first because a negative number would become a huge size_t.
    if (selected->starFragments < 0 || size_t(selected->starFragments) >= tiers.size()) return std::nullopt;
    int cost = tiers[size_t(selected->starFragments)].currencyCostToUnlockNextTier;
    // The balance is that of the currency in which the aircraft itself is priced. With 2 fragments
    // and a cost of 500 in tiers[2], a balance of 500 gives 1 and 499 gives 0. A negative cost
    // also gives 0.
    return cost >= 0 && facts->GetCurrencyBalance(price->currencyId) >= cost;
}

}  // namespace Stratolance
