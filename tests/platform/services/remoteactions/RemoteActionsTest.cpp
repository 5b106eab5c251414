/*
 * Runs the whole chain from an analytics event to a popup: the rules come from a local HTTP
 * server, the engine listens to the analytics as a logger, and a matching rule asks the popup tool
 * for its popup. Start builds the engine and waits for its rules; Enter sends one event and
 * returns the popups asked for meanwhile. The tool answers a request with an event of its own,
 * which leads back to the rules. The counters lie in the world's data folder and outlive the
 * engine.
 */
#include "platform/services/remoteactions/RemoteActions.h"

#include <gmock/gmock.h>

#include "engine/net/HttpListener.h"
#include "support/Await.h"

using namespace Harrowen::Platform;
namespace Actions = Harrowen::Platform::RemoteActions;
using testing::Contains;
using testing::ElementsAre;

namespace {

/// Notifies its loggers immediately, as the game's own analytics does.
struct LoudAnalytics final : IAnalytics {
    std::vector<IAnalyticsLogger*> loggers;
    std::vector<std::string> events;
    std::map<std::string, AnalyticsParameters> last;
    void SendEvent(const std::string& id, const AnalyticsParameters& parameters, bool oneTime) override {
        events.push_back(id);
        last[id] = parameters;
        // The loop runs over a copy, so a logger can add or remove loggers while it is called.
        // LogEvent can also send further events, which enter this method again before it returns.
        for (IAnalyticsLogger* logger : std::vector(loggers)) logger->LogEvent(id, parameters, oneTime);
    }
    void AddLogger(IAnalyticsLogger& logger) override { loggers.push_back(&logger); }
    void RemoveLogger(IAnalyticsLogger& logger) override { std::erase(loggers, &logger); }
};

struct FakePopupTool final : Popups::IPopupTool {
    explicit FakePopupTool(IAnalytics& analytics) : analytics(analytics) {}
    IAnalytics& analytics;
    std::vector<std::string> wanted, asked;
    bool IsNetworkEnabled() const override { return true; }
    void SetNetworkEnabled(bool) override {}
    void ShowPopup(const std::string& id, const std::string&) override {
        asked.push_back(id);
        // The second trigger waits for this event. Its rule asks for the popup "more", and that
        // request sends the event again, so an engine without a stop would never come back.
        analytics.SendEvent("impression-requested", {}, false);
    }
    void HidePopup() override {}
    bool PopupVisible() const override { return false; }
    bool HasPendingPopups() const override { return false; }
    void RetryPopups() override {}
    void UpdatePopupList(const std::vector<std::string>& ids) override { wanted = ids; }
    bool IsPopupDownloaded(const std::string&) const override { return false; }
    Popups::IResourcesManager* Resources() override { return nullptr; }
    void ReloadOffers() override {}
};

struct RemoteActionsTest : testing::Test {
    Engine::World world;
    // For HangarView the first rule holds until action 12 has been counted today, the second holds
    // each time, and the third has no criteria. Rule 4 names an action that isn't defined, the
    // last rule repeats the id 2, and the payload of action 16 isn't JSON; none of these may
    // disturb the others.
    std::string rules = R"({"triggers": [
        {"id": 1, "event_name": "ScreenDisplayed", "rules": [
            {"id": 1, "criteria": [{"id": 1}, {"id": 2}], "action": {"id": 12}},
            {"id": 2, "criteria": [{"id": 1}], "action": {"id": 13}},
            {"id": 3, "action": {"id": 14}}, {"id": 4, "action": {"id": 99}}, {"id": 2, "action": {"id": 14}}]},
        {"id": 2, "event_name": "impression-requested", "rules": [{"id": 5, "action": {"id": 15}}]}],
      "criteria": [{"id": 1, "operation": ["!event.ScreenName", "$EQ", "HangarView"]},
                   {"id": 2, "operation": ["!counter.days.0.actions.12", "$LT", "1"]}],
      "actions": [{"id": 12, "type": "liveops-popup", "payload": "{\"popupId\": \"summer\"}"},
                  {"id": 13, "type": "liveops-popup", "payload": "{\"popupId\": \"winter\"}"},
                  {"id": 14, "type": "liveops-feature-flag", "composable": true},
                  {"id": 15, "type": "liveops-popup", "payload": "{\"popupId\": \"more\"}", "composable": true},
                  {"id": 16, "type": "liveops-popup", "payload": "nonsense"}]})";
    Engine::HttpListener service{"127.0.0.1", 0,
                                 [this](const Engine::HttpCall&) { return Engine::HttpAnswer{.body = rules}; }};
    PlatformLogger logger{PlatformThreading(), {}, [] { return LogIdentity(); }};
    // Hosts asks service for its port, so service has to be declared above this.
    PlatformNetworking network{Hosts(), logger, {.ExponentialBackoffMaxAttempts = 1}};
    PlatformIdentification identification{{}, world.Options().data / "p", PlatformPlayer(world.Options().data / "p")};
    std::shared_ptr<LoudAnalytics> analytics = std::make_shared<LoudAnalytics>();
    FakePopupTool tool{*analytics};
    std::unique_ptr<Actions::RemoteActions> engine;

    PlatformServiceHosts Hosts() const {
        PlatformServiceHosts hosts;
        hosts.RemoteActionsHost = "http://127.0.0.1:" + std::to_string(service.Port());
        return hosts;
    }
    void Start() {
        // The old engine has to go first; otherwise make_unique would build the new one while the
        // old one still listens to the analytics. The list is cleared because a filled one marks
        // the arrival of the rules. Rules without a usable popup would make this wait in vain.
        engine.reset();
        tool.wanted.clear();
        engine = std::make_unique<Actions::RemoteActions>(
            Actions::RemoteActions::Services{identification,
                                             network,
                                             logger,
                                             PlatformThreading(),
                                             Popups::PopupOffersAnalyticsHandler(analytics),
                                             tool,
                                             {}});
        Support::RunUntil(world, [&] { return !tool.wanted.empty(); });
    }
    /// Displays a screen, and returns the popups that are then requested.
    std::vector<std::string> Enter(const char* screen) {
        tool.asked.clear();
        analytics->SendEvent("ScreenDisplayed", {{"ScreenName", screen}}, false);
        return tool.asked;
    }
};

}  // namespace

TEST_F(RemoteActionsTest, ShowsAPopupOnceADay) {
    Start();
    // The list comes from the actions: 14 isn't a popup and the payload of 16 can't be read, which
    // leaves three.
    EXPECT_THAT(tool.wanted, ElementsAre("summer", "winter", "more"));
    EXPECT_THAT(Enter("ShopView"), ElementsAre());
    // The events of a popup can trigger rules, too, but this must not repeat endlessly.
    EXPECT_THAT(Enter("HangarView"), ElementsAre("summer", "more"));
    // The criterion of rule 2 holds as well, but the rule is missing: once 12, which isn't
    // composable, has been chosen, 13 is left out, while the composable 14 still runs.
    EXPECT_EQ(analytics->last["popupoffers:ra:eligible-rules"].at("rules"),
              R"({"1" : {"CriteriaMatch":true,"RuleEnabled":true},"3" : {"CriteriaMatch":true,"RuleEnabled":true}})");
    EXPECT_EQ(analytics->last["popupoffers:ra:actions-executed"].at("actions"),
              R"({"1" : {"ActionId":12,"ActionType":"liveops-popup"},)"
              R"("3" : {"ActionId":14,"ActionType":"liveops-feature-flag"}})");
    EXPECT_THAT(analytics->events, Contains("popupoffers:ra:rule-action-executed-1"));

    Enter("HangarView");  // The popup is still waiting.
    tool.OnShowSuccess({"summer", {}});
    // Being shown is what counts, not being asked for: the counter of action 12 now stands at 1,
    // so criterion 2 fails and rule 2 gets its turn.
    EXPECT_THAT(Enter("HangarView"), ElementsAre("winter", "more"));
    Start();
    EXPECT_THAT(Enter("HangarView"), ElementsAre("winter", "more")) << "also applies after a restart";
    EXPECT_EQ(analytics->loggers.size(), 1u) << "the previous logger was removed";
}

TEST_F(RemoteActionsTest, HandlesATriggerWithAnEmptyListOfRules) {
    // No rule uses the summer popup, but Start waits for a popup list that isn't empty. The first
    // trigger has no list of rules at all and sends no event about them, unlike the second with
    // its empty list.
    rules = R"({"triggers": [{"id": 1, "event_name": "Unlisted"}, {"id": 2, "event_name": "Empty", "rules": []}],
                "actions": [{"id": 12, "type": "liveops-popup", "payload": "{\"popupId\": \"summer\"}"}]})";
    Start();
    analytics->SendEvent("Unlisted", {}, false);
    EXPECT_FALSE(analytics->last.contains("popupoffers:ra:eligible-rules"));
    analytics->SendEvent("Empty", {}, false);
    EXPECT_EQ(analytics->last["popupoffers:ra:eligible-rules"].at("rules"), "{}");
}

TEST_F(RemoteActionsTest, RemembersShownPopupsAfterACrash) {
    Start();
    Enter("HangarView");
    tool.OnShowSuccess({"summer", {}});
    // The engine is still running, so the count must have been written when the popup was shown.
    // The window is 2 because the new manager's own session is the first.
    const Actions::CounterManager next(world.Options().data, logger, "next run");
    EXPECT_EQ(next.Actions.CountOverSessions("12", 2), 1);
}

TEST_F(RemoteActionsTest, KeepsTheRulesIfTheServiceFails) {
    Start();
    rules = "nonsense";
    // The test doesn't ask for the rules again; the engine does so by itself while this time
    // passes.
    world.RunFor(601);
    Support::RunUntil(world, [&] { return analytics->last.contains("popupoffers:ra:get-rules-failed"); });
    const AnalyticsParameters& failure = analytics->last["popupoffers:ra:get-rules-failed"];
    EXPECT_EQ(failure.at("error"), "exception occurred when parsing and processing response data");
    EXPECT_NE(failure.at("exception"), "");
    EXPECT_THAT(Enter("HangarView"), ElementsAre("summer", "more"));
}
