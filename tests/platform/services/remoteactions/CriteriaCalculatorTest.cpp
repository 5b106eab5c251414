/*
 * Evaluates criteria written as words with spaces between them, and checks the result or the
 * message of the exception. Holds splits a criterion and calculates it for one fixed LevelUp
 * event; Problem turns the outcome into text, so that tables can list it. The values come from
 * that event, the counters, the system or the Player module, which answers for the game.
 */
#include "platform/services/remoteactions/CriteriaCalculator.h"

#include <gtest/gtest.h>

#include "engine/base/Text.h"

using namespace Harrowen::Platform;
using namespace Harrowen::Platform::RemoteActions;

namespace {

struct NoAnalytics final : IAnalytics {
    std::vector<std::string> events;
    void SendEvent(const std::string& id, const AnalyticsParameters&, bool) override { events.push_back(id); }
};

struct Player final : ILiveOpsCriteriaFieldFetcherModule {
    bool CanFetchField(const std::string& name) const override { return name != "weather"; }
    std::optional<CriteriaField> Fetch(const std::string& name) const override {
        return name == "gold" ? std::optional(CriteriaField{150.0}) : std::nullopt;
    }
    std::optional<CriteriaFields> FetchArray(const std::string& name) const override {
        if (name == "nothing") return CriteriaFields();
        // The list mixes numbers and text: $LENGTH counts all 3, $MAX gives 7 in spite of the
        // text, and $CONTAINS finds ace.
        return CriteriaFields{{3.0}, {7.0}, {std::string("ace")}};
    }
    Engine::Json AutoFetch(const std::string& name) const override {
        // Problem catches just MalformedCriteriaException, so this error has to be turned into one
        // on its way out of the calculator.
        if (name == "broken") throw std::runtime_error("The game fails");
        return {{"rank", {{"level", 9}}}};
    }
};

struct CriteriaCalculatorTest : testing::Test {
    Engine::World world;
    PlatformLogger logger{PlatformThreading(), {}, [] { return LogIdentity(); }};
    std::shared_ptr<NoAnalytics> sent = std::make_shared<NoAnalytics>();
    EngineAnalytics analytics{Popups::PopupOffersAnalyticsHandler(sent)};
    CounterManager counters{world.Options().data, logger};
    CriteriaFieldFetcher fetcher{counters, analytics, logger, "com.game", {std::make_shared<Player>()}};
    CriteriaCalculator calculator{fetcher, analytics};

    bool Holds(const std::string& criterion) {
        // The parameters are text, so 12 has to be read as a number before it is compared with 10,
        // and True has to equal true.
        const AnalyticsParameters parameters{{"level", "12"}, {"name", "Ace"}, {"isNew", "True"}};
        return calculator.Calculate({"LevelUp", parameters}, Engine::Split(criterion, " ", false));
    }
    std::string Problem(const std::string& criterion) {
        try {
            return Holds(criterion) ? "true" : "false";
        } catch (const MalformedCriteriaException& error) {
            return error.what();
        }
    }
};

}  // namespace

TEST_F(CriteriaCalculatorTest, ComparesValues) {
    counters.Actions.Store("12");
    // The comma in 1,000 separates thousands: 12 is below 1000, but wouldn't be below 1. The
    // action stored as 12 is also found as 012.
    for (const char* criterion :
         {"!event.level $GEQ 10", "!event.level $LT 1,000", "!event.name $EQ Ace", "!event.isNew $EQ true",
          "!event.missing $NEQ 1", "1 $GT !event.missing", "!counter.days.0.actions.012 $EQ 1",
          "!counter.sessions.1.actions.12 $EQ 1", "!counter.days.7.triggers.LevelUp $EQ 0",
          "!system.platform $EQ linux", "!random.percentage $LEQ 98", "~gold $GT 100", "~player.rank.level $EQ 9",
          "*items $LENGTH $EQ 3", "$MAX *items $EQ 7", "*items $CONTAINS ace", "*nothing $NCONTAINS ace"}) {
        EXPECT_EQ(Problem(criterion), "true") << criterion;
    }
    // A missing value isn't less than 1, although 1 $GT the same value holds above, so swapping
    // the operands can change the result. It doesn't equal itself either, and the maximum of an
    // empty list isn't 0.
    for (const char* criterion :
         {"!event.missing $LT 1", "!event.missing $EQ !event.missing", "!event.name $GT 5", "*nothing $CONTAINS ace",
          "$MAX *nothing $EQ 0", "!counter.days.-1.actions.12 $EQ 1"}) {
        EXPECT_EQ(Problem(criterion), "false") << criterion;
    }
    // The criteria above may have sent events, too. One $GEQ between text and a number is expected
    // to send exactly two.
    sent->events.clear();
    EXPECT_FALSE(Holds("!event.name $GEQ 5"));
    EXPECT_EQ(sent->events, std::vector<std::string>(2, "ra:operation-type-mismatch"));
}

TEST_F(CriteriaCalculatorTest, ReportsInvalidCriteria) {
    // Operators in small letters are unknown, and comparisons can't be chained. CanFetchField
    // declines weather and AutoFetch throws for broken, yet both give the same message.
    const std::pair<const char*, const char*> cases[] = {
        {"", "should have just one result operand"},
        {"true", "should have bool result"},
        {"$GT 1", "binary operator requires at least two operands"},
        {"1 $gt 2", "unknown operator: $gt"},
        {"3 $GT 2 $GT 1", "right operand should be a field"},
        {"!system $EQ 1", "left operand should be a field"},
        {"~weather.wind $EQ 1", "left operand should be a field"},
        {"~broken.part $EQ 1", "left operand should be a field"},
        {"!counter.weeks.1.actions.12 $EQ 1", "left operand should be a field"},
        {"1 $LENGTH $EQ 1", "Lengthoperator requires an list operand"},
    };
    for (const auto& [criterion, problem] : cases) EXPECT_EQ(Problem(criterion), problem) << criterion;
}
