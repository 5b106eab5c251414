#pragma once

#include <gmock/gmock.h>

#include "core/IAppDelegate.h"
#include "core/ticks/TickSystem.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/Support.h"
#include "data/cosmetics/PaintJobData.h"
#include "engine/world/Entity.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "metagame/requests/QueuedRequestHandler.h"
#include "store/daily-login-rewards/get_all_reward_tracks_response.pb.h"

namespace Stratolance {

/// A server that answers only when the test says so.
class FakeMetagameClient final : public IMetagameClient {
public:
    /// Requests that wait for an answer, oldest first.
    std::deque<Quenza::QuenzaRequest> requests;
    bool connected = true;

    std::vector<std::string> Routes() const {
        std::vector<std::string> routes;
        for (auto& request : requests) routes.push_back(request.route);
        return routes;
    }
    /// Returns the argument of the oldest request.
    template <class Args>
    const Args& Argument() const {
        return requests.at(0).argument.Get<Args>();
    }
    void Answer(const Protocol::Message& reply) {
        TakeRequest().Reply(Quenza::Body(Protocol::Encode(reply), Quenza::SerializationFormat::Protobuf));
    }
    void Refuse(const std::string& code) { TakeRequest().Fail({.code = code}); }
    void Push(const std::string& route, const Protocol::Message& message) {
        pushes[route](Quenza::Body(Protocol::Encode(message), Quenza::SerializationFormat::Protobuf));
    }

    /// Sent immediately, because every test requests the daily rewards.
    protos::v1::daily::GetAllRewardTracksResponse dailyRewards;

    void Send(Quenza::QuenzaRequest request) override {
        const bool daily = request.route == "metagame.dailyLoginRewardsHandler.getAllPlayerRewardTracks";
        requests.push_back(std::move(request));
        if (!daily) return;
        Quenza::QuenzaRequest asked = std::move(requests.back());
        requests.pop_back();
        asked.Reply(Quenza::Body(Protocol::Encode(dailyRewards), Quenza::SerializationFormat::Protobuf));
    }
    Engine::Subscription Listen(const std::string& route, std::function<void(Quenza::Body)> callback) override {
        return pushes[route].Subscribe(std::move(callback));
    }
    void Unsubscribe(const std::string& route) override { pushes.erase(route); }
    bool IsConnected() const override { return connected; }
    void Connect() override {}
    void Reconnect() override {}
    void Disconnect() override {}
    void ForceDisconnect() override {}
    void Destroy() override {}

private:
    Quenza::QuenzaRequest TakeRequest() {
        Quenza::QuenzaRequest request = std::move(requests.at(0));
        requests.pop_front();
        return request;
    }

    std::map<std::string, Engine::Event<Quenza::Body>> pushes;
};

/// Caches and requestors with a fake server, and the configuration that ships with the game.
class MetagameTest : public DataTest {
protected:
    MetagameTest();

    /// Runs a frame, so that callbacks, observers and ticks are called.
    void RunFrame() { world.RunFrame(0.02); }
    /// Answers the only pending request, and fails if there are several.
    void Answer(const Protocol::Message& reply) {
        ASSERT_EQ(client.requests.size(), 1u);
        client.Answer(reply);
        RunFrame();
    }
    template <class Section>
    void Configure(Section& section, const char* json) {
        section.SetDefault(Engine::ParseJson(json));
    }

    struct App : NullAppDelegate {
        int restarts = 0;
        void RestartGame() override { ++restarts; }
    } app;
    RemoteConfigCollection configs;
    GameCollections collections{configs};
    TickSystem& ticks = Engine::Entity::Create("Ticks").Add<TickSystem>();
    MetagameCacheCollection caches{configs, collections, ticks};
    FakeMetagameClient client;
    QueuedRequestHandler requestHandler{app, client};
    MetagameRequestorCollection requestors{client, requestHandler, caches, configs, collections, ticks};

    // Results that the last operation reported to its caller.
    int successes = 0;
    std::vector<std::string> failures;
    OnSuccess<> success = [this] { ++successes; };
    OnFailure failure = [this](const MetagameError& error) { failures.push_back(error.code); };
};

}  // namespace Stratolance
