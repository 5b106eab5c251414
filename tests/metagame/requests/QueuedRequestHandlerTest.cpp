#include "data/game/ConstantsData.h"
#include "metagame/Support.h"
#include "metagame/aircraft/MetagameAircraftRequestor.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/requests/QueuedRequestHandler.h"
#include "protocol/account_match/base.pb.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class QueuedRequestHandlerTest : public MetagameTest {
protected:
    int Queue(const std::string& route, bool shouldHandleError = true) {
        return requestHandler.Request<protos::Response>(
            route, [] { return protos::Response(); }, [=, this](auto&) { answered.push_back(route); }, failure,
            {.shouldHandleError = shouldHandleError});
    }
    void SendBeside(const std::string& route) {
        requestHandler.RequestOffQueue<protos::Response>(
            route, [] { return protos::Response(); }, [=, this](auto&) { answered.push_back(route); }, failure);
    }
    std::vector<std::string> answered;
};

TEST_F(QueuedRequestHandlerTest, SendsOneAfterTheOther) {
    Queue("a");
    Queue("b");
    SendBeside("beside");
    EXPECT_THAT(client.Routes(), ElementsAre("a", "beside"));
    client.Answer(protos::Response());
    // The next one doesn't wait for what the game does with the answer
    EXPECT_THAT(client.Routes(), ElementsAre("beside", "b"));
    EXPECT_THAT(answered, IsEmpty());
    RunFrame();
    EXPECT_THAT(answered, ElementsAre("a"));
}

TEST_F(QueuedRequestHandlerTest, SendsWhatIsLeftWhenTheGameEnds) {
    for (const char* route : {"a", "b", "c"}) Queue(route);
    EXPECT_THAT(client.Routes(), ElementsAre("a"));
    requestHandler.SendRest();
    EXPECT_THAT(client.Routes(), ElementsAre("a", "b", "c"));
}

TEST_F(QueuedRequestHandlerTest, WaitsForTheConnection) {
    Queue("a");
    SendBeside("beside");
    requestHandler.StopRequests();
    Queue("b");
    SendBeside("late");
    EXPECT_THAT(client.Routes(), ElementsAre("a", "beside"));

    client.requests.clear();
    client.connected = false;
    requestHandler.ResumeRequests();
    EXPECT_THAT(client.Routes(), IsEmpty());
    client.connected = true;
    requestHandler.ResumeRequests();
    EXPECT_THAT(client.Routes(), ElementsAre("a", "beside", "late"));
}

TEST_F(QueuedRequestHandlerTest, RestartsTheGameWhenTheServerDisagrees) {
    Queue("harmless", false);
    Queue("a");
    Queue("b");
    client.Refuse("QV-503");
    RunFrame();
    EXPECT_EQ(app.restarts, 0);
    EXPECT_THAT(failures, ElementsAre("QV-503"));

    client.Refuse("QV-503");
    RunFrame();
    EXPECT_EQ(app.restarts, 1);
    EXPECT_THAT(client.Routes(), IsEmpty());  // "b" built on what failed
}

TEST_F(QueuedRequestHandlerTest, RestartsTheGameWithoutTheQueueToo) {
    Configure(configs.Constants(), R"({"DisableRequestQueuing": true})");
    MetagameAircraft dart;
    dart.aircraftId = "dart";
    caches.aircrafts->AddOwnedAircraft(dart);
    requestors.aircraft->SelectAircraft("dart", success, failure);
    client.Refuse("QV-CURR-000");
    RunFrame();
    EXPECT_EQ(app.restarts, 1);
    EXPECT_THAT(failures, ElementsAre("QV-CURR-000"));
}

TEST_F(QueuedRequestHandlerTest, StaysWhereItIsAfterARefusal) {
    Queue("a");
    Queue("b");
    client.Refuse("QV-CURR-000");
    RunFrame();
    EXPECT_EQ(app.restarts, 1);
    EXPECT_THAT(client.Routes(), IsEmpty());
}

TEST_F(QueuedRequestHandlerTest, ForgetsWhoAskedForACancelledRequest) {
    Queue("a");
    requestHandler.CancelRequest(Queue("b"));
    client.Answer(protos::Response());
    EXPECT_THAT(client.Routes(), ElementsAre("b"));
    client.Refuse("QV-503");
    RunFrame();
    EXPECT_THAT(answered, ElementsAre("a"));
    EXPECT_THAT(failures, IsEmpty());
    EXPECT_EQ(app.restarts, 0);
}

TEST_F(QueuedRequestHandlerTest, EndsQuietlyWithTheClient) {
    Queue("a");
    client.Refuse("QNZ-LIB-INT");
    RunFrame();
    EXPECT_EQ(app.restarts, 0);
}

}  // namespace
