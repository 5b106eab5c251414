/*
 * Drives the manager of player journeys with a fake journey service, fake popups and a fake
 * connection that can push new states. States reach the manager as answers of the service or as
 * pushes, and their actions open popups, which are then confirmed to the service. Start() rebuilds
 * the manager over the same folder, so unconfirmed and executed actions carry over as in a
 * restarted game. The tests mostly wait for analytics events, because these mark the steps of the
 * manager's work.
 */
#include <gmock/gmock.h>

#include "platform/more/playerjourney/PlayerJourneyManager.h"
#include "platform/services/popups/PopupOffers.h"
#include "platform/services/popups/PopupServices.h"

using namespace Harrowen::Platform;
using namespace Harrowen::Platform::Journeys;
using Engine::Json;

namespace {

// Stands for the connection to the game's server. Calling pushes delivers a state to the
// subscribers within the call, so tests can check many effects without running frames.
struct FakeMetagame final : IPlayerJourneyMetagameAdapter {
    bool isConnected = true;
    Engine::Event<const PlayerJourneys&> pushes;
    bool IsConnected() const override { return isConnected; }
    Engine::Subscription Subscribe(const std::string& route,
                                   std::function<void(const PlayerJourneys&)> callback) override {
        // Checks the route on each subscription, since a manager listening elsewhere would get no
        // pushes from a real server.
        EXPECT_EQ(route, "dorizazezerezirur.playerjourney.clientpush");
        return pushes.Subscribe(std::move(callback));
    }
};

// The payload is JSON inside a string, not a nested object: for welcome it is the text {"id":
// "welcome"}, which the manager has to parse separately.
Json ActionOf(const std::string& id, const std::string& popup, bool execute = true) {
    return {
        {"actionId", id}, {"payload", R"({"id": ")" + popup + "\"}"}, {"actionType", "popup"}, {"execute", execute}};
}

/// A fake journey service, and popups that count as seen as soon as they are shown.
struct PlayerJourneyTest : testing::Test, PopupServices {
    // The first is the state returned for /journeys, the second the one returned after an event
    // was evaluated. Both are read anew for each request, so a test can change them while the
    // manager runs.
    Json journeys = Json::object(), evaluated = Json::object();
    int confirmation = 200;
    std::vector<Engine::HttpCall> asked;
    Engine::HttpListener journeyService{"127.0.0.1", 0, [this](const Engine::HttpCall& call) {
                                            asked.push_back(call);
                                            if (call.path.ends_with("/journeys")) {
                                                return Engine::HttpAnswer{.body = Engine::JsonText(journeys)};
                                            }
                                            if (call.path.ends_with("/sync")) {
                                                return Engine::HttpAnswer{.body = Engine::JsonText(evaluated)};
                                            }
                                            // Only confirmations get the status chosen by the
                                            // test. Other requests, such as those for configs, are
                                            // answered with 200 and no body.
                                            const bool confirms = call.path.find("/progress/") != call.path.npos;
                                            return Engine::HttpAnswer{.status = confirms ? confirmation : 200};
                                        }};
    PlatformNetworking services{AllHosts(), logger, {.ExponentialBackoffMaxAttempts = 1}};
    PlatformIdentification identification{{}, world.Options().data / "p", PlatformPlayer(world.Options().data / "p")};
    PlatformApplicationEvents application{logger};
    PlatformDeviceInfo device{application};
    TrackingTransparencyService tracking{PlatformThreading()};
    std::shared_ptr<FakeMetagame> metagame = std::make_shared<FakeMetagame>();
    // Points to the view owned by popupOffers. Each Start() replaces it, so its list of loaded
    // popups begins empty again.
    FakeView* view = nullptr;
    std::unique_ptr<PopupOffers> popupOffers;
    std::unique_ptr<PlayerJourneyManager> manager;

    PlatformServiceHosts AllHosts() const {
        PlatformServiceHosts hosts = Hosts();
        hosts.PlayerJourneyHost = "http://127.0.0.1:" + std::to_string(journeyService.Port());
        return hosts;
    }

    void Start() {
        // The manager refers to popupOffers and must be destroyed before it.
        manager.reset();
        popupOffers.reset();
        auto page = std::make_unique<FakeView>();
        // The pointer has to be taken before the ownership moves into the services below.
        view = page.get();
        popupOffers = std::make_unique<PopupOffers>(
            PopupOffers::Services{identification, device, services, logger, PlatformThreading(), analytics,
                                  std::move(page), nullptr},
            LiveOpsOptions{.GameId = 42}, PopupOffersOptions{.PopupGameHandler = std::make_shared<FakeGame>()});
        manager = std::make_unique<PlayerJourneyManager>(
            PlayerJourneyManager::Services{
                {services, logger, analytics, identification, device, tracking}, *popupOffers, application, metagame},
            LiveOpsOptions{42, "secret"}, PlayerJourneyOptions{.PopupRetryTimeoutInSeconds = 1},
            world.Options().data / "journey");
    }
    int Asked(const std::string& end) const {
        return int(std::ranges::count_if(asked, [&](auto& call) { return call.path.ends_with(end); }));
    }
    // Searches from the newest request back to the oldest. At least one request must contain the
    // part, and the reference is valid only until the next request is recorded.
    const Engine::HttpCall& LastCall(const std::string& part) const {
        return *std::find_if(asked.rbegin(), asked.rend(),
                             [&](auto& call) { return call.path.find(part) != call.path.npos; });
    }
    // Counts since the beginning of the test. The analytics outlive Start(), so events sent before
    // a restart are included.
    int Heard(const std::string& event) const {
        return int(
            std::ranges::count(analytics->events, "player-journey:" + event, [](auto& sent) { return sent.first; }));
    }
    // The number is a total, not an addition: after one event was heard, waiting for the next one
    // takes 2.
    void Wait(const std::string& event, int times = 1, Support::Place place = Support::Place::current()) {
        Support::RunUntil(world, [&] { return Heard(event) >= times; }, place);
    }
    bool Keeps(const char* file) const { return std::filesystem::exists(world.Options().data / "journey" / file); }
};

}  // namespace

TEST(JourneyRecords, ReadTheServicesNamesAndNumbers) {
    const auto read = [](const char* state) {
        return Engine::FromJson<PlayerJourneyInstanceState>(std::string(R"({"state": )") + state + "}").State;
    };
    EXPECT_EQ(read(R"("STATE_PART_OF")"), JourneyState::PartOf);
    // Names are compared with their case, and a name that isn't known becomes Unknown.
    EXPECT_EQ(read(R"("state_part_of")"), JourneyState::Unknown);
    EXPECT_EQ(read("3"), JourneyState::Finished);
    // Unlike unknown names, these are errors. 4294967299 is 2 to the power of 32 plus 3, so
    // cutting it to 32 bits would give 3 and be read as Finished.
    for (const char* unknown : {R"("7")", "-1", "4294967299"}) EXPECT_THROW(read(unknown), Engine::JsonError);

    const auto configs = Engine::FromJson<JourneyConfigs>(R"({"journeyConfigs": [{"journeyId": "j", "startDate": 60,
        "steps": [{"triggerEventName": "won", "rewards": "{\"coins\": {\"amount\": 5}}",
                   "triggerConditions": [{"variable": "kills", "targetValue": "3", "comparisonType": "GREATER_THAN"}],
                   "counters": [{"counterType": "OF_THE_FUTURE"}], "popup": {"actionId": "a", "popupId": "p"}}]}]})");
    const JourneyConfig& journey = configs.List.at(0);
    const JourneyStepConfig& step = journey.Steps.at(0);
    EXPECT_EQ(step.TriggerConditions.at(0).ToString(), "Variable=kills, TargetValue=3, ComparisonType=GreaterThan");
    // A type that this client doesn't know must not make the whole list unreadable.
    EXPECT_EQ(step.Counters.at(0).CounterType, JourneyStepCounterType::Unknown);
    // The rewards are JSON text inside a string and are parsed only on request. A step without
    // rewards gives no value.
    EXPECT_EQ(step.ParseRewards()->at("coins").at("amount"), 5);
    EXPECT_FALSE(JourneyStepConfig().ParseRewards());
    // The number counts seconds, so 60 is one minute after the start of Unix time. An absent end
    // date gives no value.
    EXPECT_EQ(journey.ParseStartDateToUtcDateTime(), Engine::DateTime::FromUnixSeconds(60));
    EXPECT_FALSE(journey.ParseEndDateToUtcDateTime());
}

TEST_F(PlayerJourneyTest, ShowsAPopupOnceAndConfirmsItUntilTheServiceAnswers) {
    AddPopup("welcome");
    // The second action isn't to be executed, so it must be neither shown nor confirmed.
    journeys = {{"actions", {ActionOf("a1", "welcome"), ActionOf("a2", "welcome", false)}}};
    confirmation = 503;
    Start();
    Wait("action-executed");
    EXPECT_EQ(view->loaded, std::vector<std::string>{"welcome"});
    // Two failures show that the manager repeats the confirmation itself, since the network is
    // limited to one attempt per request. Until it succeeds, the action stays in the file.
    Wait("action-confirmed-request-failed", 2);
    EXPECT_TRUE(Keeps("pj_ConfirmActionFile.bin"));

    // The service didn't receive the confirmation before the game was restarted.
    confirmation = 200;
    Start();
    Wait("action-confirmed-request-success");
    EXPECT_FALSE(Keeps("pj_ConfirmActionFile.bin"));
    // The service sends the same action again. It is confirmed a second time, but the new view
    // loads no popup because the execution is remembered.
    metagame->pushes(Engine::FromJson<PlayerJourneys>(journeys));
    Wait("action-confirmed-request-success", 2);
    EXPECT_TRUE(view->loaded.empty());
    EXPECT_GE(Heard("popup-action-already-executed"), 1);
    EXPECT_EQ(Asked("/progress/a2"), 0);

    // After some days, the same popup may be shown again.
    world.Time().SetWallClock([] { return Engine::DateTime::SystemNow() + Engine::TimeSpan::FromDays(8); });
    Start();
    // The first execution happened before the restarts, so a total of 2 means that the popup was
    // shown once more.
    Wait("action-executed", 2);
}

TEST_F(PlayerJourneyTest, ContinuesAfterPopupsThatCannotBeShown) {
    AddPopup("welcome");
    // No popup named unknown was added. The first action therefore fails and stays unconfirmed,
    // and the second must still get its turn.
    journeys = {{"actions", {ActionOf("a1", "unknown"), ActionOf("a2", "welcome")}}};
    Start();
    Wait("action-confirmed-request-success");
    EXPECT_GE(Heard("action-execution-failed"), 1);  // The action fails again with each state that the service sends.
    EXPECT_EQ(Asked("/progress/a1"), 0);
    EXPECT_EQ(Asked("/progress/a2"), 1);
}

TEST_F(PlayerJourneyTest, ReportsOnlyEventsThatTheServiceRequested) {
    journeys = {{"events", {"won"}}};
    evaluated = {{"events", {"lost"}}};
    Start();
    // Sent before a state has arrived. The event isn't kept for later, so no request follows even
    // when the list of events becomes known.
    analytics->SendEvent("won", {}, false);
    Wait("sync-state-success", 2);  // the second state follows the player's data
    EXPECT_EQ(Asked("/sync"), 0);

    // Event names are compared with their case, so of these two only the second is requested.
    analytics->SendEvent("WON", {}, false);
    analytics->SendEvent("won", {{"kills", "3"}}, false);
    Wait("evaluate-request-success");
    EXPECT_EQ(Asked("/sync"), 1);
    EXPECT_EQ(Engine::ParseJson(LastCall("/evaluate/won/sync").body)["event_parameters"]["kills"], "3");
    // The answer to the evaluation replaced the list with lost, so won is no longer reported.
    analytics->SendEvent("won", {}, false);
    metagame->pushes({});  // This state doesn't mention events, so their list stays unchanged.
    analytics->SendEvent("lost", {}, false);
    Wait("evaluate-request-success", 2);
    EXPECT_EQ(Asked("/won/sync"), 1);
    // An empty list is different from an absent one: it replaces the old list, and no further
    // event is reported.
    metagame->pushes({.Events = std::vector<std::string>()});
    analytics->SendEvent("lost", {}, false);
    Wait("evaluate-request-success", 2);
    EXPECT_EQ(Asked("/sync"), 2);
}

TEST_F(PlayerJourneyTest, ReceivesPushesAfterEachReconnection) {
    Start();
    Wait("sync-state-success");
    int heard = 0;
    const auto synced = manager->OnSyncComplete.Subscribe([&](auto&) { ++heard; });
    // The push that follows still fires the event, but the manager must have dropped its
    // subscription and hear nothing.
    metagame->OnDisconnected();
    metagame->pushes({});
    EXPECT_EQ(heard, 0);
    // Reconnecting must subscribe exactly once. A leftover subscription would make the next push
    // count twice.
    metagame->OnConnected();
    metagame->pushes({});
    EXPECT_EQ(heard, 1);
}

/// A handler may build the platform again, which destroys the manager.
TEST_F(PlayerJourneyTest, CanBeDestroyedByItsHandlers) {
    // This type needs no popup, so its handlers run within the push.
    const PlayerJourneyAction action{"6", R"({"popupId": "p", "clickLinkId": "c"})", "crossPromoReward", true};
    for (const bool byAction : {true, false}) {
        Start();
        // In the first round the manager vanishes while it handles the first of two actions, in
        // the second when the synchronisation is announced. Neither may touch the destroyed
        // manager afterwards.
        manager->OnActionTriggered.Add([&, byAction](auto&) {
            if (byAction) manager.reset();
        });
        manager->OnSyncComplete.Add([&](auto&) { manager.reset(); });
        metagame->pushes({.Actions = std::vector{action, action}});
        EXPECT_FALSE(manager);
    }
    // One event for each of the two managers, so destruction from inside a handler still does the
    // full farewell.
    EXPECT_EQ(Heard("dispose-sdk"), 2);
}

TEST_F(PlayerJourneyTest, SendsThePlayersProperties) {
    Start();
    Wait("sync-state-success", 2);  // The second synchronisation contains the platform's own properties.
    // The platform's own value wins over a property of the same name, and the empty name is left
    // out. With league, the data has four entries, the other three from the platform.
    const auto sent = manager->UpdatePlayerData({{"league", "gold"}, {"platform_environment", "mine"}, {"", "x"}});
    // An empty result means that there was no error.
    EXPECT_FALSE(Support::Await(world, sent));
    // Copied because later requests are added to the same vector, which may move its elements.
    const Engine::HttpCall call = LastCall("/data");
    EXPECT_EQ(call.method, "PATCH");
    EXPECT_EQ(call.Header("Authorization"), "Basic secret");
    const Json data = Engine::ParseJson(call.body)["data"];
    EXPECT_EQ(data["league"], "gold");
    EXPECT_EQ(data["platform_environment"], "production");
    EXPECT_EQ(data.size(), 4u) << data;

    const auto configs = manager->GetJourneyConfigs({});
    EXPECT_EQ(Support::Await(world, configs).error->ErrorCode, 400);
    // The fake service answers this request without a body, which can't be read as JSON. The error
    // reaches the caller as a message and the analytics as an exception.
    const auto unreadable = manager->GetJourneyConfigs({"one", "two"});
    EXPECT_THAT(Support::Await(world, unreadable).error->ErrorMessage, testing::StartsWith("Exception occurred when"));
    const auto failed = std::ranges::find(analytics->events, "player-journey:journey-configs-failed",
                                          [](auto& event) { return event.first; });
    ASSERT_NE(failed, analytics->events.end());
    EXPECT_THAT(failed->second.at("exception"), testing::StartsWith("Engine::JsonError: "));
    EXPECT_EQ(LastCall("/configs").Query("journey_ids"), "one, two");
    confirmation = 404;
    const auto refused = manager->ConfirmActionById("a");
    EXPECT_EQ(Support::Await(world, refused)->ErrorCode, 404);
}

TEST_F(PlayerJourneyTest, ReportsUnsupportedActions) {
    Start();
    std::vector<std::string> triggered;
    const auto heard =
        manager->OnActionTriggered.Subscribe([&](auto& action) { triggered.push_back(action.ActionId); });
    // A state with a single action, so that each event below can be traced to one push.
    const auto push = [&](const PlayerJourneyAction& action) { metagame->pushes({.Actions = std::vector{action}}); };
    // In this order: no type, an unknown type, no payload, a payload that isn't JSON, one without
    // the needed fields, and a complete one.
    push({"1", "{}", "", true});
    push({"2", "{}", "dance", true});
    push({"3", "", "popup", true});
    push({"4", "no JSON", "popup", true});
    push({"5", "{}", "crossPromoReward", true});
    push({"6", R"({"popupId": "p", "clickLinkId": "c"})", "crossPromoReward", true});
    for (const char* event : {"action-type-null", "action-type-not-available", "action-payload-null",
                              "action-conversion-error", "action-executed"}) {
        EXPECT_EQ(Heard(event), 1) << event;
    }
    // Handlers hear of an action once its type is known and its payload isn't empty, even if the
    // payload then turns out to be unusable. The first three are stopped before that.
    EXPECT_EQ(triggered, (std::vector<std::string>{"4", "5", "6"}));
}
