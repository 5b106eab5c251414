/*
 * Feeds a badge system with made-up facts and checks the numbers it works out and passes to its
 * views. A test changes fields of Facts, which alone does nothing, and then calls OnChanged with a
 * source. That makes the system read the facts again and update the badges that depend on this
 * source. After does the last two steps together, while Badge records the numbers a view receives.
 * Numbers persist between steps, so many checks build on the ones before them.
 */
#include <gmock/gmock.h>

#include "core/badges/BadgeSystem.h"
#include "core/preferences/EnvPlayerPrefs.h"
#include "data/RemoteConfigCollection.h"
#include "data/Support.h"
#include "data/economy/StarTierData.h"
#include "data/progress/RankData.h"
#include "data/social/ClanData.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::IsEmpty;
using enum BadgeType;

namespace {
// Answers the system's questions from plain fields that a test may set at any time. The system
// holds on to this object, so a changed field takes effect at the next matching OnChanged.
struct Facts final : IBadgeFacts {
    TestPlayer player;
    int64_t soft = 0, shards = 0;
    bool foughtOnce = true, freeItem = false, party = false, contractFull = false;
    std::optional<OwnedAircraft> selected;
    std::vector<std::string> offers;
    std::vector<Lootbox> lootboxes;
    std::vector<Task> quests;
    std::vector<Message> inbox;
    DailyRewards daily;
    std::optional<ClanMembership> clan;
    int battlePass = 0, news = 0;
    std::map<ChatTopic, int> unread;

    const IPlayerState& Player() const override { return player; }
    // Looks at the soft price alone. Costs in other currencies are covered by GetCurrencyBalance.
    bool CanPurchase(const PurchaseInfo& price) const override { return price.soft <= soft; }
    // Ignores which currency is asked for, so shards is the balance of all of them.
    int64_t GetCurrencyBalance(std::string_view) const override { return shards; }
    bool HasCompletedOnboardingStep(std::string_view step) const override {
        // Steps other than this one count as not completed, whatever foughtOnce says.
        return foughtOnce && step == "FirstBattleStep";
    }
    std::optional<OwnedAircraft> SelectedAircraft() const override { return selected; }
    std::vector<std::string> Offers() const override { return offers; }
    bool HasUnclaimedFreeItem() const override { return freeItem; }
    std::vector<Lootbox> Lootboxes() const override { return lootboxes; }
    std::vector<Task> Quests() const override { return quests; }
    std::vector<Message> InboxMessages() const override { return inbox; }
    DailyRewards ClaimableDailyRewards() const override { return daily; }
    bool HasFullMilitaryContract() const override { return contractFull; }
    int ClaimableBattlePassRewards() const override { return battlePass; }
    std::optional<ClanMembership> Clan() const override { return clan; }
    bool HasParty() const override { return party; }
    int UnreadChatMessages() const override {
        int all = 0;
        for (auto& [topic, count] : unread) all += count;
        return all;
    }
    int UnreadChatMessages(ChatTopic topic) const override {
        auto found = unread.find(topic);
        // A topic without an entry has no unread messages. Using find also keeps this const method
        // from adding one.
        return found == unread.end() ? 0 : found->second;
    }
    int UnreadNews() const override { return news; }
};

// Keeps the whole history of numbers instead of the latest, so that tests can tell a missing
// notification from a repeated one.
struct Badge final : Engine::Component, IBadgeView {
    BadgeType type = None;
    std::vector<int> numbers;
    BadgeType Type() const override { return type; }
    void SetBadgeNumber(int amount) override { numbers.push_back(amount); }
};

// Sets up small tables whose limits the tests cross one at a time, such as rank b at 10 XP or the
// wings upgrade at 100 soft.
class BadgeSystemTest : public DataTest {
protected:
    using Source = IBadgeFacts::Source;
    using Lootbox = IBadgeFacts::Lootbox;
    using Topic = IBadgeFacts::ChatTopic;

    BadgeSystemTest() {
        // Loads a section from JSON text, so that the tests don't depend on the game's real
        // tables.
        auto set = [](auto& section, const char* json) { section.SetDefault(Engine::ParseJson(json)); };
        set(configs.Aircrafts(), R"({
            "dart": {"Id": "dart", "Tier": 1, "Upgrades": {
                "wings": [{"Level": 1}, {"Level": 2, "PurchaseInfo": {"Soft": 100}}],
                "turbo": [{"Level": 1}, {"Level": 2, "PurchaseInfo": {"Soft": 500}}]}},
            "kite": {"Id": "kite", "Tier": 2, "PurchaseInfo": {"Soft": 300}},
            "owl": {"Id": "owl", "Tier": 3, "PurchaseInfo": {"GenericCurrencyCost": {"CurrencyId": "owl", "Cost": 9}}}})");
        set(configs.Ranks(),
            R"([{"Id": "a", "XpNeeded": 0, "TierUnlock": 1}, {"Id": "b", "XpNeeded": 10, "TierUnlock": 2}])");
        set(configs.Clans(), R"({"JoinClan": {"MinRankIndex": 1}})");
        set(configs.StarTier(),
            R"({"Tiers": [{"CurrencyCostToUnlockNextTier": 20}, {"CurrencyCostToUnlockNextTier": -1}]})");
        // Comes after the tables are filled, because Initialize already works out badge numbers
        // from them.
        BadgeSystem::Initialize(facts, configs);
    }
    // The source must be one that the badge depends on. With another source, the result is the
    // number from an earlier update.
    int After(Source source, BadgeType type) {
        facts.OnChanged(source);
        return BadgeSystem::Instance()->GetBadgeNumber(type);
    }
    Badge& AddBadge(BadgeType type) {
        auto& badge = Engine::Entity::Create("New").Add<Badge>();
        badge.type = type;
        // The type must be set before this call, because registering looks it up to choose the
        // number that the view gets.
        BadgeSystem::Register(badge);
        return badge;
    }

    // Both members exist before the constructor's body hands them to Initialize.
    RemoteConfigCollection configs;
    Facts facts;
};

TEST_F(BadgeSystemTest, ViewsAreNotifiedOfChangesOfTheirType) {
    facts.offers = {"a", "b"};
    Badge& early = AddBadge(StoreOffers);
    // Registering gave early a 0, as no change had been announced yet. This call brings 2 for the
    // two unseen offers, and the next one sends nothing, because the number is the same.
    facts.OnChanged(Source::Store);
    facts.OnChanged(Source::Store);
    // A view that registers later gets the current number at once, here 2.
    Badge& late = AddBadge(StoreOffers);
    // With "a" seen, one of the two offers still counts, so both views get 1.
    EnvPlayerPrefs::SetSeenOffers({"a"});
    facts.OnChanged(Source::Store);
    EXPECT_THAT(early.numbers, ElementsAre(0, 2, 1));
    EXPECT_THAT(late.numbers, ElementsAre(2, 1));
    // Deregistering comes before the offers are cleared. The view gets a single further number, 0,
    // which leaves it empty.
    BadgeSystem::Deregister(early);
    facts.offers.clear();
    facts.OnChanged(Source::Store);
    EXPECT_THAT(early.numbers, ElementsAre(0, 2, 1, 0));

    EXPECT_THAT(Errors(), IsEmpty());
    EXPECT_THAT(AddBadge(None).numbers, ElementsAre(0));
    // The name in brackets is that of the entity which carries the badge. The badge still gets a
    // 0.
    EXPECT_THAT(Errors(), ElementsAre("Untyped Badge [New]"));

    // The first battle is asked about when a view registers. The offer "b" is unseen and would
    // count as 1, yet this view gets 0 and is not told of later changes.
    facts.foughtOnce = false;
    facts.offers = {"b"};
    Badge& beginner = AddBadge(StoreOffers);
    facts.foughtOnce = true;
    facts.OnChanged(Source::Store);
    EXPECT_THAT(beginner.numbers, ElementsAre(0)) << "stays empty until its screen is built again";
}

TEST_F(BadgeSystemTest, ARestartReleasesTheOldFacts) {
    Badge& old = AddBadge(UnreadNews);
    Facts next;
    next.news = 4;
    BadgeSystem::Initialize(next, configs);
    // No change was announced, so Initialize itself must have read the new facts.
    EXPECT_EQ(BadgeSystem::Instance()->GetBadgeNumber(UnreadNews), 4);
    // After announces a change of the old facts, whose news is 0. If the system still listened to
    // them and read them, the number would fall to 0.
    EXPECT_EQ(After(Source::News, UnreadNews), 4) << "changes of the old facts are ignored";
    // The view registered before the restart does not get the 4: views have to register again.
    EXPECT_THAT(old.numbers, ElementsAre(0));
}

TEST_F(BadgeSystemTest, AircraftBadgesCountWhatThePlayerCanAfford) {
    EXPECT_EQ(After(Source::Aircrafts, UpgradeAvailable), 0);
    facts.selected = {{.aircraftId = "dart", .upgrades = {{"wings", 1}, {"turbo", 1}}}};
    facts.soft = 400;
    // With 400 soft, the wings at 100 are affordable and the turbo at 500 is not, so one upgrade
    // counts.
    EXPECT_EQ(After(Source::Player, UpgradeAvailable), 1);
    // A false deliveryClaimable takes the badge away, although the money would still suffice.
    facts.selected->deliveryClaimable = false;
    EXPECT_EQ(After(Source::PendingDeliveries, UpgradeAvailable), 0);
    facts.selected->deliveryClaimable = true;
    EXPECT_EQ(After(Source::PendingDeliveries, UpgradeAvailable), 1);
    facts.selected.reset();
    EXPECT_EQ(After(Source::Aircrafts, UpgradeAvailable), 1) << "nothing is selected, so the number stays";

    EXPECT_EQ(After(Source::Player, BetterAircraftAvailable), 0);
    // Soft is still 400 and the kite costs 300, so it is the rank that turns 0 into 1: rank b
    // unlocks tier 2.
    facts.player.rank = configs.Ranks().GetByIndex(1);
    EXPECT_EQ(After(Source::Player, BetterAircraftAvailable), 1);
    // An aircraft that the player owns is no longer counted.
    facts.player.aircrafts = {"kite"};
    EXPECT_EQ(After(Source::Aircrafts, BetterAircraftAvailable), 0);

    // The first star tier costs 20 to leave, so a balance of exactly 20 is enough.
    facts.shards = 20;
    facts.selected = {{.aircraftId = "owl"}};
    EXPECT_EQ(After(Source::Player, StarTierUpgradeAvailable), 1);
    auto economy = std::make_shared<NewEconomyConfiguration>();
    configs.SetNewEconomyConfiguration(economy);
    facts.shards = 0;
    EXPECT_EQ(After(Source::Player, StarTierUpgradeAvailable), 1) << "without the new economy, the number stays";
    economy->enabled = true;
    EXPECT_EQ(After(Source::Player, StarTierUpgradeAvailable), 0);
    // The last tier has the cost -1. A plain comparison of 100 with -1 would call it affordable,
    // so the rule has to leave it out, and an index past the table must give 0 as well.
    for (int stars : {1, 2}) {  // The last tier, and one beyond the end of the table.
        facts.shards = 100;
        facts.selected->starFragments = stars;
        EXPECT_EQ(After(Source::Player, StarTierUpgradeAvailable), 0);
    }
    // The kite is owned, but the balance is now 100 and the owl costs 9 of its currency. Its tier
    // 3 lies above the 2 that rank b unlocks, which does not keep it from counting.
    EXPECT_EQ(After(Source::Player, BetterAircraftAvailable), 1) << "every aircraft that the player can build counts";
}

TEST_F(BadgeSystemTest, EachBadgeFollowsItsRule) {
    // Being this close to midnight lets the quest cases below reach yesterday by going back 120
    // seconds, while 30 seconds back is still today.
    int64_t today = Now + 60;  // a minute past midnight
    SetTime(today);
    auto since = [](int64_t seconds) { return Engine::DateTime::FromUnixSeconds(seconds); };
    // One step: make the change, announce the source, then expect the number of one badge. The
    // text in what identifies the step if it fails.
    struct Case {
        const char* what;
        std::function<void()> change;
        Source source;
        BadgeType type;
        int expected;
    };
    // The order matters, because a step starts from the facts that the earlier ones left. The 3
    // unread clan messages count as 0 until a later step adds the clan, and then show as 3. In the
    // same way, 10 XP reaches rank b, whose index 1 is the least for joining a clan, but being in
    // a clan brings that badge back to 0.
    const Case cases[] = {
        {"closed", [&] { facts.lootboxes = {Lootbox::Closed, Lootbox::Closed}; }, Source::Lootboxes, LootboxAvailable,
         2},
        {"one unlocks", [&] { facts.lootboxes[0] = Lootbox::Unlocking; }, Source::Lootboxes, LootboxAvailable, 0},
        {"not ready", [] {}, Source::PendingDeliveries, LootboxClaimable, 0},
        {"ready", [&] { facts.lootboxes[0] = Lootbox::Claimable; }, Source::PendingDeliveries, LootboxClaimable, 1},
        {"low rank", [] {}, Source::Player, ClanAvailable, 0},
        {"may join", [&] { facts.player.xp = 10; }, Source::Player, ClanAvailable, 1},
        {"no clan", [&] { facts.unread = {{Topic::Clan, 3}, {Topic::Party, 2}}; }, Source::Chat, ClanUnseenChatMessages,
         0},
        {"no party", [] {}, Source::Chat, PartyUnseenChatMessages, 0},
        {"all", [] {}, Source::Chat, TotalUnseenChatMessages, 5},
        {"member", [&] { facts.clan = {{.roleIndex = 0, .applications = 4}}; }, Source::Clan, ClanRequestsPending, 0},
        {"officer", [&] { facts.clan->roleIndex = 1; }, Source::Clan, ClanRequestsPending, 4},
        {"in a clan", [] {}, Source::Chat, ClanUnseenChatMessages, 3},
        {"joined", [] {}, Source::Clan, ClanAvailable, 0},
        {"quests", [&] { facts.quests = {{true, false}, {true, true}, {false, false}}; }, Source::Quests,
         QuestsClaimable, 1},
        {"yesterday", [&] { EnvPlayerPrefs::QuestLastDateSeen = today - 120; }, Source::Quests, NewQuests, INT_MAX},
        {"today", [&] { EnvPlayerPrefs::QuestLastDateSeen = today - 30; }, Source::Quests, NewQuests, 0},
        {"mail",
         [&] {
             // A message counts as new if it came after this moment. The three messages are 0, 1
             // and 2 seconds later, so two are new.
             EnvPlayerPrefs::InboxLastDateSeen = today;
             facts.inbox = {
                 {since(today), true, false}, {since(today + 1), true, true}, {since(today + 2), false, false}};
         },
         Source::Inbox, NewInbox, 2},
        {"rewards in it", [] {}, Source::Inbox, CollectableInboxPending, 1},
        {"not synced", [&] { EnvPlayerPrefs::DismissedAccountSyncReminder = true; }, Source::Player,
         AccountSettingsNotVisited, 1},
        {"visited", [&] { EnvPlayerPrefs::VisitedAccountSettings = true; }, Source::Player, AccountSettingsNotVisited,
         0},
        {"premium", [&] { facts.daily = {4, 3, 2, 1}; }, Source::DailyLoginRewards, PremiumRewardClaimable, 1},
        {"monthly", [] {}, Source::DailyLoginRewards, MonthlyRewardClaimable, 3},
        {"contract", [&] { facts.contractFull = true; }, Source::MilitaryContracts, MilitaryContractIsFull, 1},
        {"pass", [&] { facts.battlePass = 7; }, Source::BattlePass, BattlePassClaimAvailable, 7},
    };
    for (const Case& one : cases) {
        // Some steps change nothing and just look at another badge under the same facts.
        one.change();
        EXPECT_EQ(After(one.source, one.type), one.expected) << one.what;
    }
}
}  // namespace
