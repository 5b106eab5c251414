#include "standins/platform/LocalSupport.h"

#include <algorithm>

namespace Stratolance {
namespace {

/// The file is written anew with each of them.
constexpr size_t LongestMessage = 64 << 10, MostMessages = 1000, LongestFile = 8 << 20;

bool IsTooLong(const Engine::Json& message) {
    return Engine::JsonText(message).size() > LongestMessage;
}

}  // namespace

bool LocalSupport::IsFull(const std::vector<Engine::Json>& messages) const {
    std::error_code none;
    const auto length = std::filesystem::file_size(file, none);
    return messages.size() >= MostMessages || (!none && length >= LongestFile);
}

/// Also from players who can't log in: they need help most.
std::optional<Engine::HttpAnswer> LocalSupport::Answer(const ServiceCall& call) {
    const auto& path = call.path;
    const bool isConnection = path.size() == 1 && path[0] == "client" && call.http.method == "POST";
    if (isConnection) return AddConnection(call.body);
    if (path.size() < 2 || path[0] != "api" || (path[1] != "tickets" && path[1] != "reports")) return std::nullopt;
    if (call.http.method != "POST") return Refuse(405, "only for sending");
    if (path.size() == 2 && path[1] == "tickets") return AddTicket(call.body);
    if (path.size() == 3 && path[1] == "reports") return AddReport(call);
    return Refuse(404, "no such route");
}

Engine::HttpAnswer LocalSupport::AddTicket(const Engine::Json& ticket) {
    const std::string id = TextOf(ticket, "id");
    for (const char* member : {"id", "appId", "clientId", "email", "text"}) {
        if (TextOf(ticket, member).empty()) return Refuse(400, "a ticket needs an id, a sender, an address and a text");
    }
    // The answer may have got lost, or the disk was full.
    const bool isKnown = std::ranges::any_of(state->tickets, [&](auto& kept) { return TextOf(kept, "id") == id; });
    if (!isKnown) {
        if (IsTooLong(ticket)) return Refuse(413, "no ticket is that long");
        // Players' games send it again, later.
        if (IsFull(state->tickets)) return Refuse(503, "too many tickets wait");
        state->tickets.push_back(ticket);
    }
    state.Save();
    return Reply({{"id", id}});
}

Engine::HttpAnswer LocalSupport::AddReport(const ServiceCall& call) {
    const std::string& type = call.path[2];
    if (type != "player" && type != "chat" && type != "clan") return Refuse(404, "no such kind of report");
    if (!call.http.Header("Authorization").starts_with("Basic ")) return Refuse(401, "no key");
    if (IsTooLong(call.body)) return Refuse(413, "no report is that long");
    if (IsFull(state->reports)) return Refuse(503, "too many reports wait");
    Engine::Json report = call.body;
    report["type"] = type;
    state->reports.push_back(std::move(report));
    state.Save();
    return Reply(Engine::Json::object());
}

Engine::HttpAnswer LocalSupport::AddConnection(const Engine::Json& report) {
    for (const char* member : {"Time", "GameID", "SessionID"}) {
        if (TextOf(report, member).empty()) return Refuse(400, "a report needs a time, a game and a session");
    }
    if (IsTooLong(report)) return Refuse(413, "no report is that long");
    auto& connections = state->connections;
    if (std::ranges::find(connections, report) == connections.end()) {
        // What matters is how they are now.
        connections.push_back(report);
        if (IsFull(connections)) {
            connections.erase(connections.begin(), connections.begin() + ptrdiff_t(connections.size() / 10 + 1));
        }
    }
    state.Save();
    return Reply(Engine::Json::object());
}

}  // namespace Stratolance
