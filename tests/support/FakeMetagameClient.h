#pragma once

#include <map>
#include <string>
#include <vector>

#include "platform/services/metagameconnection/IMetagameClient.h"

namespace Support {

/// A fake connection to the metagame server. The test looks at the requests that were sent, and answers them.
///     requestor.PurchaseAircraft("falcon", …);
///     EXPECT_EQ(client.Last<protos::PurchaseAircraftArgs>().id(), "falcon");
///     client.Reply(protos::PurchaseAircraftResponse());
class FakeMetagameClient : public Harrowen::MetagameBase::IMetagameClient {
public:
    /// Requests that wait for an answer, oldest first.
    std::vector<Quenza::QuenzaRequest> sent;
    bool connected = true;

    std::vector<std::string> Routes() const {
        std::vector<std::string> routes;
        for (auto& request : sent) routes.push_back(request.route);
        return routes;
    }
    /// Returns the argument of the newest request. Throws if it has another type.
    template <class Argument>
    const Argument& Last() const {
        return sent.back().argument.Get<Argument>();
    }
    /// Answers the oldest request.
    void Reply(Quenza::Body reply) { TakeOldest().Reply(std::move(reply)); }
    void Fail(const std::string& code, const std::string& msg = {}) { TakeOldest().Fail({code, msg, {}}); }
    void Push(const std::string& route, const Quenza::Body& push) { pushes[route](push); }

    void Send(Quenza::QuenzaRequest request) override { sent.push_back(std::move(request)); }
    Engine::Subscription Listen(const std::string& route, std::function<void(Quenza::Body)> callback) override {
        return pushes[route].Subscribe(std::move(callback));
    }
    void Unsubscribe(const std::string& route) override { pushes.erase(route); }
    bool IsConnected() const override { return connected; }
    void Connect() override { connected = true; }
    void Reconnect() override { connected = true; }
    void Disconnect() override { connected = false; }
    void ForceDisconnect() override { connected = false; }
    void Destroy() override { connected = false; }

private:
    Quenza::QuenzaRequest TakeOldest() {
        Quenza::QuenzaRequest oldest = std::move(sent.at(0));
        sent.erase(sent.begin());
        return oldest;
    }

    std::map<std::string, Engine::Event<Quenza::Body>> pushes;
};

}  // namespace Support
