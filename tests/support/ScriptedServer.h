#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "libs/quenza/QuenzaServer.h"

namespace Support {

/// A game server on this machine with scripted answers.
///     server.Answer("metagame.freeItemHandler.get", [](auto& request) { return request.Encode(protos::FreeItem()); });
class ScriptedServer : public Quenza::IQuenzaServerHandler {
public:
    explicit ScriptedServer(uint16_t port = 0, Quenza::QuenzaServer::Options options = {})
        : server("127.0.0.1", port, *this, options) {}

    /// Handshakes that clients have sent.
    std::vector<Engine::Json> handshakes;
    /// All requests so far.
    std::vector<Quenza::QuenzaServerRequest> requests;
    std::vector<Quenza::QuenzaSession*> sessions;

    int Port() const { return server.Port(); }
    /// Answers a route with the function's result. A QuenzaError that it throws is sent as an error.
    void Answer(const std::string& route, std::function<std::string(const Quenza::QuenzaServerRequest&)> answer) {
        answers[route] = std::move(answer);
    }

    void OnConnected(Quenza::QuenzaSession& session, const Engine::Json& handshake) override {
        handshakes.push_back(handshake);
        sessions.push_back(&session);
    }
    Quenza::QuenzaServerReply OnRequest(Quenza::QuenzaSession&, const Quenza::QuenzaServerRequest& request) override {
        requests.push_back(request);
        try {
            return {answers.at(request.route)(request), {}};
        } catch (const Quenza::QuenzaError& error) {
            return {{}, error};
        }
    }
    void OnDisconnected(Quenza::QuenzaSession& session) override { std::erase(sessions, &session); }

private:
    std::map<std::string, std::function<std::string(const Quenza::QuenzaServerRequest&)>> answers;
    Quenza::QuenzaServer server;
};

}  // namespace Support
