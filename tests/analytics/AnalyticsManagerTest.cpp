/*
 * Checks what AnalyticsManager hands to the analytics service: which parameters it adds, which
 * events it holds back and how it sums up rewards and currency changes. The fixture installs a
 * fake service that records plain events and protocol messages in separate lists, and the tests
 * read those lists afterwards. Setup connects the manager to the player's facts and the remote
 * configuration; some tests log events without it on purpose.
 */
#include "analytics/AnalyticsManager.h"

#include <gmock/gmock.h>

#include "analytics/AnalyticsFacts.h"
#include "data/RemoteConfigCollection.h"
#include "data/Support.h"
#include "data/economy/Reward.h"
#include "data/game/AnalyticsEventsData.h"
#include "protocol/Message.h"
#include "protocol/platform/analytics/currency_variation.pb.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::IsSupersetOf;
using testing::Pair;

namespace {

// Keeps everything that is sent, in order. A message arrives only as a reference to its base
// class, so it is cloned to outlive the call.
struct FakeAnalytics final : Dravo::IAnalytics {
    bool enabled = true;
    std::vector<std::pair<std::string, Dravo::AnalyticsParameters>> events;
    std::vector<std::unique_ptr<Protocol::Message>> messages;

    bool Initialized() const override { return true; }
    bool IsEnabled() const override { return enabled; }
    std::string AdId() const override { return {}; }
    std::string ActivationDate() const override { return {}; }
    bool IsFirstSession() const override { return false; }
    std::string FirstInstallId() const override { return {}; }
    void AddTrackingConsentListener(std::function<void(bool)>) override {}
    void Initialize() override {}
    void SendEvent(const std::string& id, const Dravo::AnalyticsParameters& parameters, bool) override {
        events.emplace_back(id, parameters);
    }
    void SendEvent(const Protocol::Message& message, bool) override { messages.push_back(Protocol::Clone(message)); }
};

// Fixed answers with distinct numbers, so that a test can tell from a value which fact it came
// from.
struct Facts final : IAnalyticsFacts {
    TestPlayer player;
    const IPlayerState& Player() const override { return player; }
    std::string PlayerId() const override { return "p1"; }
    std::string ClanId() const override { return "c1"; }
    int LeagueIndex() const override { return 4; }
    int TotalBattles() const override { return 12; }
    std::string PartyId() const override { return "ABCDEF"; }
    int PartySize() const override { return 2; }
    int64_t HardCurrency() const override { return 30; }
    int64_t SoftCurrency() const override { return 200; }
    int64_t GetCurrencyBalance(std::string_view) const override { return 7; }
};

class AnalyticsManagerTest : public DataTest {
protected:
    AnalyticsManagerTest() { Dravo::Analytics::Install(&analytics); }

    FakeAnalytics analytics;
    RemoteConfigCollection configs;
    Facts facts;
};

TEST_F(AnalyticsManagerTest, AddsThePlayersFactsAndTheTimeToEachEvent) {
    AnalyticsManager::FreeItemClaimed("soft", 5);
    AnalyticsManager::Setup(facts, configs);
    AnalyticsManager::LogEvent("Own", {{"PlayerId", "other"}});
    ASSERT_EQ(analytics.events.size(), 2u);
    // This event was logged before Setup, so it has the time but nothing about the player. The
    // timestamp is midnight UTC on 1 March 2024 in milliseconds.
    EXPECT_THAT(analytics.events[0].second,
                ElementsAre(Pair("ItemType", "soft"), Pair("Amount", "5"), Pair("UTCTimestampMs", "1709251200000")));
    // A parameter given by the caller wins over the fact of the same name: PlayerId stays "other"
    // and doesn't become "p1". ElementsAre also fixes the order and the number of parameters.
    EXPECT_THAT(analytics.events[1].second, ElementsAre(Pair("PlayerId", "other"), Pair("ServerId", "0"), testing::_));
}

TEST_F(AnalyticsManagerTest, SendsNoEventThatIsSwitchedOff) {
    AnalyticsManager::Setup(facts, configs);
    // The switches are set after Setup, so they have to be looked up when an event is sent. A
    // plain event is found by its name, a protocol message by its full type name.
    configs.AnalyticsEvents().SetDefault(Engine::ParseJson(
        R"({"EventStatus": {"FreeItemClaimed": false, "catalog.currency.CurrencyVariation": false}})"));
    AnalyticsManager::FreeItemClaimed("soft", 5);
    AnalyticsManager::HardCurrencyChange(5, "test");
    // "Other" has no switch of its own, so only the disabled service can hold it back.
    analytics.enabled = false;
    AnalyticsManager::LogEvent("Other");
    EXPECT_THAT(analytics.events, IsEmpty());
    EXPECT_THAT(analytics.messages, IsEmpty());
}

TEST_F(AnalyticsManagerTest, ReportsChangesOfCurrencies) {
    AnalyticsManager::Setup(facts, configs);
    // Both currencies travel in one message, and a change of 0 is reported too. The balance of 7
    // and the 12 matches come from Facts, not from the call.
    AnalyticsManager::CurrencyChange({{"a", 5}, {"b", 0}}, "test");
    ASSERT_EQ(analytics.messages.size(), 1u);
    auto& event = dynamic_cast<catalog::currency::CurrencyVariation&>(*analytics.messages[0]);
    EXPECT_EQ(event.additional_currency_variation_size(), 2);
    EXPECT_EQ(Protocol::ValueOf(event.additional_currency_variation(), "a").balance(), 7);
    EXPECT_EQ(Protocol::ValueOf(event.user_information(), "NumberOfMatches"), "12");
}

TEST_F(AnalyticsManagerTest, CountsLootboxesOfAnOffer) {
    Reward reward{.currency = {.soft = 10}, .consumables = {{"flare_1", 2}}};
    // An offer without lootboxes must send nothing, so the one event counted below belongs to the
    // second call.
    AnalyticsManager::OpenLootboxFromOffer({});
    AnalyticsManager::OpenLootboxFromOffer({{"Gold", reward}, {"Silver", reward}, {"Gold", reward}});
    ASSERT_EQ(analytics.events.size(), 1u);
    // Boxes are counted by quality, while their contents are added up over all three: 3 x 10 soft
    // currency and 3 x 2 flares.
    EXPECT_THAT(analytics.events[0].second,
                IsSupersetOf({Pair("Qualities", "Gold:2|Silver:1"), Pair("Soft", "30"), Pair("flare_1", "6")}));
}

TEST_F(AnalyticsManagerTest, ASessionContinuesWhenTheGameRestartsItself) {
    std::string kept;
    // An empty string is filled with the current session's ID; one that already holds an ID makes
    // the session take that ID over.
    AnalyticsManager::ContinueSession(kept);
    EXPECT_EQ(kept, AnalyticsManager::SessionId());
    kept = "from before";
    AnalyticsManager::ContinueSession(kept);
    EXPECT_EQ(AnalyticsManager::SessionId(), "from before");
}

}  // namespace
