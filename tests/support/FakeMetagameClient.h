#pragma once

#include <deque>
#include <map>
#include <string>
#include <vector>

#include "platform/services/metagameconnection/IMetagameClient.h"

namespace Support {

/// A fake connection to the metagame server. The test looks at the requests that were sent, and answers them.
///     requestor.PurchaseAircraft("falcon", …);
///     EXPECT_EQ(client.Last<protos::PurchaseAircraftArgs>().id(), "falcon");
///     client.Answer(protos::PurchaseAircraftResponse());
class FakeMetagameClient : public Harrowen::MetagameBase::IMetagameClient {
public:
    /// Requests that wait for an answer, oldest first.
    std::deque<Quenza::QuenzaRequest> requests;
    bool connected = true;

    std::vector<std::string> Routes() const {
        std::vector<std::string> routes;
        for (auto& request : requests) routes.push_back(request.route);
        return routes;
    }
    /// Returns the argument of the newest request. Throws if it has another type.
    template <class Args>
    const Args& Last() const {
        return requests.back().argument.Get<Args>();
    }
    /// Returns the argument of the oldest request.
    template <class Args>
    const Args& Argument() const {
        return requests.at(0).argument.Get<Args>();
    }
    /// Answers the oldest request.
    void Answer(const Protocol::Message& reply) { TakeOldest().Reply(AsReceived(reply)); }
    void Refuse(const std::string& code, const std::string& msg = {}) { TakeOldest().Fail({code, msg, {}}); }
    void Push(const std::string& route, const Protocol::Message& message) { pushes[route](AsReceived(message)); }

    void Send(Quenza::QuenzaRequest request) override { requests.push_back(std::move(request)); }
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

protected:
    static Quenza::Body AsReceived(const Protocol::Message& message) {
        return {Protocol::Encode(message), Quenza::SerializationFormat::Protobuf};
    }

private:
    Quenza::QuenzaRequest TakeOldest() {
        Quenza::QuenzaRequest oldest = std::move(requests.at(0));
        requests.pop_front();
        return oldest;
    }

    std::map<std::string, Engine::Event<Quenza::Body>> pushes;
};

}  // namespace Support
