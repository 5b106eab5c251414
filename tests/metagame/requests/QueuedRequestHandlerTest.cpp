/*
 * Checks the order in which requests leave for the server and what a refusal does to those behind
 * it. Queued requests go out one at a time, each after the answer to the one before, while
 * requests off the queue go out at once. Answers reach the client first and the callbacks only in
 * the next frame, so the tests call RunFrame before they look at callbacks or restarts.
 */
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
    // Returns the handler's number for the request, which CancelRequest takes. With
    // shouldHandleError off, a refusal only calls the failure callback and doesn't restart the
    // game.
    int Queue(const std::string& route, bool shouldHandleError = true) {
        return requestHandler.Request<protos::Response>(
            route, [] { return protos::Response(); }, [=, this](auto&) { answered.push_back(route); }, failure,
            {.shouldHandleError = shouldHandleError});
    }
    void SendBeside(const std::string& route) {
        requestHandler.RequestOffQueue<protos::Response>(
            route, [] { return protos::Response(); }, [=, this](auto&) { answered.push_back(route); }, failure);
    }
    // Routes in the order in which their success callbacks ran, which can be later than the answer
    // itself.
    std::vector<std::string> answered;
};

TEST_F(QueuedRequestHandlerTest, SendsOneRequestAfterAnother) {
    Queue("a");
    Queue("b");
    SendBeside("beside");
    EXPECT_THAT(client.Routes(), ElementsAre("a", "beside"));
    client.Answer(protos::Response());
    // The next request is sent before the game has processed the answer.
    EXPECT_THAT(client.Routes(), ElementsAre("beside", "b"));
    EXPECT_THAT(answered, IsEmpty());
    RunFrame();
    EXPECT_THAT(answered, ElementsAre("a"));
}

TEST_F(QueuedRequestHandlerTest, SendsRemainingRequestsWhenTheGameEnds) {
    for (const char* route : {"a", "b", "c"}) Queue(route);
    EXPECT_THAT(client.Routes(), ElementsAre("a"));
    // There is no time left to wait for answers, so "b" and "c" go out although "a" is still
    // unanswered.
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

    // Forgets what went out over the old connection, so that the routes below show only what is
    // sent after resuming.
    client.requests.clear();
    client.connected = false;
    requestHandler.ResumeRequests();
    EXPECT_THAT(client.Routes(), IsEmpty());
    client.connected = true;
    requestHandler.ResumeRequests();
    // "a" and "beside" had no answer and are sent again, and "late" goes out for the first time.
    // "b" still waits for the answer to "a".
    EXPECT_THAT(client.Routes(), ElementsAre("a", "beside", "late"));
}

TEST_F(QueuedRequestHandlerTest, RestartsTheGameIfAnImportantRequestIsRefused) {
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
    EXPECT_THAT(client.Routes(), IsEmpty());  // Request "b" is dropped, because it depends on the failed one.
}

TEST_F(QueuedRequestHandlerTest, RestartsTheGameWithoutQueuingAsWell) {
    Configure(configs.Constants(), R"({"DisableRequestQueuing": true})");
    MetagameAircraft dart;
    dart.aircraftId = "dart";
    caches.aircrafts->AddOwnedAircraft(dart);
    // Goes through a real requestor, because the setting changes how requests are sent. The
    // refusal must still call the failure callback and restart the game.
    requestors.aircraft->SelectAircraft("dart", success, failure);
    client.Refuse("QV-CURR-000");
    RunFrame();
    EXPECT_EQ(app.restarts, 1);
    EXPECT_THAT(failures, ElementsAre("QV-CURR-000"));
}

TEST_F(QueuedRequestHandlerTest, DropsLaterRequestsAfterARefusal) {
    Queue("a");
    Queue("b");
    client.Refuse("QV-CURR-000");
    RunFrame();
    EXPECT_EQ(app.restarts, 1);
    // An answer would have sent "b" right away. A refusal must not, since "b" may build on a
    // change that the server didn't accept.
    EXPECT_THAT(client.Routes(), IsEmpty());
}

TEST_F(QueuedRequestHandlerTest, ACancelledRequestCallsNobodyBack) {
    Queue("a");
    // Cancelling doesn't take "b" out of the queue: it is still sent, but its refusal neither
    // calls the failure callback nor restarts the game.
    requestHandler.CancelRequest(Queue("b"));
    client.Answer(protos::Response());
    EXPECT_THAT(client.Routes(), ElementsAre("b"));
    client.Refuse("QV-503");
    RunFrame();
    EXPECT_THAT(answered, ElementsAre("a"));
    EXPECT_THAT(failures, IsEmpty());
    EXPECT_EQ(app.restarts, 0);
}

TEST_F(QueuedRequestHandlerTest, DoesNotRestartIfTheClientIsClosing) {
    Queue("a");
    // This code is an exception: other refusals of a queued request that handles errors restart
    // the game.
    client.Refuse("QNZ-LIB-INT");
    RunFrame();
    EXPECT_EQ(app.restarts, 0);
}

}  // namespace
