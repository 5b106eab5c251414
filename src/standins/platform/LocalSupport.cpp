#include "standins/platform/LocalSupport.h"

#include <algorithm>
#include <map>
#include <numeric>

#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "platform/services/support/Metadata.h"
#include "platform/services/support/TicketForms.h"

namespace Stratolance {
namespace {

using Engine::Json;

constexpr const char* Sender = "senderAddress";
/// Limits for each of the three lists: tickets, reports and connections. They are tight because the whole file is
/// written for each message while the server waits.
constexpr size_t LongestMessage = 64 << 10, MostMessages = 1000, MostBytes = (1 << 20) / 3;

size_t LengthOf(const Json& message) {
    return Engine::JsonText(message).size();
}
bool IsTooLong(const Json& message) {
    return LengthOf(message) > LongestMessage;
}
std::vector<size_t> LengthsOf(const std::vector<Json>& messages) {
    std::vector<size_t> lengths;
    for (const Json& message : messages) lengths.push_back(LengthOf(message));
    return lengths;
}
bool AreTooMany(const std::vector<size_t>& lengths) {
    return lengths.size() > MostMessages || std::accumulate(lengths.begin(), lengths.end(), size_t(0)) > MostBytes;
}

/// Returns the index of the message to delete: the longest one of the sender who wrote most. If every sender has only
/// one message, it is the longest of all, so that a few long ones don't keep others out. If all are equal, it is the
/// newest.
size_t IndexToDelete(const std::vector<Json>& messages, const std::vector<size_t>& lengths) {
    struct Written {
        int messages = 0;
        size_t bytes = 0;
    };
    std::map<std::string, Written> written;
    for (size_t i = 0; i < messages.size(); ++i) {
        Written& bySender = written[TextOf(messages[i], Sender)];
        ++bySender.messages;
        bySender.bytes += lengths[i];
    }
    const auto rank = [&](size_t i) {
        const Written& bySender = written[TextOf(messages[i], Sender)];
        return std::pair(bySender.messages > 1 ? bySender.bytes : 0, lengths[i]);
    };
    size_t chosen = messages.size() - 1;
    for (size_t i = 0; i < messages.size(); ++i) {
        if (rank(i) > rank(chosen)) chosen = i;
    }
    return chosen;
}

namespace Desk = Dravo::Modules::CustomerSupportModule;

/// Names of the fields that the game adds to each ticket.
constexpr std::pair<int64_t, const char*> AddedFields[] = {
    {Desk::MetadataConfig::PLAYER_ID_CUSTOM_FIELD_KEY, "Player ID"},
    {Desk::MetadataConfig::APP_NAME_CUSTOM_FIELD_KEY, "Game"},
    {Desk::MetadataConfig::APP_VERSION_CUSTOM_FIELD_KEY, "Version"},
    {Desk::MetadataConfig::ENGINE_VERSION_CUSTOM_FIELD_KEY, "Engine version"},
    {Desk::MetadataConfig::PLATFORM_CUSTOM_FIELD_KEY, "Platform"},
    {Desk::MetadataConfig::OS_VERSION_CUSTOM_FIELD_KEY, "System version"},
    {Desk::MetadataConfig::REGION_CUSTOM_FIELD_KEY, "Region"},
    {Desk::MetadataConfig::LANGUAGE_CUSTOM_FIELD_KEY, "Language"},
    {Desk::MetadataConfig::DEVICE_MODEL_CUSTOM_FIELD_KEY, "Device"},
    {Desk::MetadataConfig::DEVICE_SYSTEM_MEMORY_CUSTOM_FIELD_KEY, "Memory (MB)"},
    {Desk::MetadataConfig::DEVICE_GRAPHIC_MEMORY_CUSTOM_FIELD_KEY, "Graphics memory (MB)"},
    {Desk::MetadataConfig::DEVICE_BATTERY_LEVEL_CUSTOM_FIELD_KEY, "Battery"},
    {Desk::MetadataConfig::NETWORK_TYPE_CUSTOM_FIELD_KEY, "Network"},
    {Desk::MetadataConfig::SDK_VERSION_CUSTOM_FIELD_KEY, "Help desk version"},
};

/// Returns the question and the answer as the player has read them. Unknown ones stay as the game has sent them.
std::pair<std::string, Json> InWords(const std::string& fieldId, const Json& answer) {
    const int64_t id = Engine::ParseInteger<int64_t>(fieldId).value_or(0);
    for (const auto& [known, name] : AddedFields) {
        if (known == id) return {name, answer};
    }
    for (const Desk::ZendeskForm& form : Desk::OfferedForms()) {
        const auto field = std::ranges::find(form.Fields, id, &Desk::ZendeskField::Id);
        if (field == form.Fields.end()) continue;
        const auto option =
            std::ranges::find_if(field->Options, [&](const Desk::Option& one) { return answer == one.Value; });
        return {field->Label.DefaultValue, option == field->Options.end() ? answer : Json(option->Label.DefaultValue)};
    }
    return {fieldId, answer};
}

/// Returns the ticket as the operator reads it: with the time, and with words instead of the help desk's numbers.
Json ForOperator(const Json& sent) {
    Json ticket{{"time", ""}};
    ticket.update(sent);
    ticket["time"] = Engine::DateTime::FromUnixSeconds(SecondsNow()).ToString("yyyy-MM-ddTHH:mm:ssZ");
    const std::vector<Desk::ZendeskForm> forms = Desk::OfferedForms();
    const auto form = std::ranges::find_if(
        forms, [&](const Desk::ZendeskForm& one) { return sent.contains("formId") && sent["formId"] == one.Id; });
    if (form != forms.end()) ticket["form"] = form->Label.DefaultValue;
    const auto fields = sent.find("fields");
    if (fields == sent.end() || !fields->is_object()) return ticket;
    ticket["fields"] = Json::object();
    for (const auto& [id, answer] : fields->items()) {
        const auto [question, words] = InWords(id, answer);
        ticket["fields"][question] = words;
    }
    return ticket;
}

/// True if the game had no connection to its battle, or lost it before the first measurement. That is 30 seconds after
/// the start.
bool HasNeverMeasured(const Json& report) {
    const auto number = [&](const char* member) {
        const auto found = report.find(member);
        return found != report.end() && found->is_number() ? found->get<double>() : 0;
    };
    return number("PingMin") == -1 && number("DisconnectionTime") > 0;
}

/// Adds a message and deletes others if there are too many. Returns false if the new one itself had to go.
bool Add(std::vector<Json>& messages, Json message, const std::string& sender) {
    if (!sender.empty()) message[Sender] = sender;
    messages.push_back(std::move(message));
    for (std::vector<size_t> lengths = LengthsOf(messages); AreTooMany(lengths);) {
        const size_t leaving = IndexToDelete(messages, lengths);
        const bool isNew = leaving + 1 == messages.size();
        messages.erase(messages.begin() + ptrdiff_t(leaving));
        lengths.erase(lengths.begin() + ptrdiff_t(leaving));
        if (isNew) return false;
    }
    return true;
}

}  // namespace

LocalSupport::LocalSupport(const std::filesystem::path& folder)
    : state(folder, "support.json", KeptState<State>::Unread()) {
    ReadChanges();
}

bool LocalSupport::ReadChanges() {
    try {
        state.Refresh();
        mistake.clear();
        return true;
    } catch (const Engine::JsonError& error) {
        if (std::exchange(mistake, error.what()) != mistake) {
            Engine::Log(
                Engine::LogLevel::Error,
                mistake + ". Until it is corrected, the players' games keep their tickets and send them later.");
        }
        return false;
    }
}

/// Doesn't require a login: players who can't log in need help most.
std::optional<Engine::HttpAnswer> LocalSupport::Answer(const ServiceCall& call) {
    const bool isConnection = call.Is("POST client");
    if (!isConnection && !call.Is("api/tickets/**") && !call.Is("api/reports/**")) return std::nullopt;
    if (call.http.method != "POST") return Refuse(405, "only POST is allowed");
    // The operator deletes finished tickets from the file while the server runs.
    if (!ReadChanges()) return Refuse(500, "support.json has a mistake");
    if (isConnection) return AddConnection(call);
    if (call.Is("api/tickets")) return AddTicket(call);
    if (call.Is("api/reports/*")) return AddReport(call);
    return Refuse(404, "no such route");
}

Engine::HttpAnswer LocalSupport::AddTicket(const ServiceCall& call) {
    const Json& ticket = call.body;
    const std::string id = TextOf(ticket, "id");
    for (const char* member : {"id", "appId", "clientId", "email", "text"}) {
        if (TextOf(ticket, member).empty()) return Refuse(400, "a ticket needs an id, a sender, an address and a text");
    }
    // The game sends a ticket again if it missed the answer, or if the disk was full.
    const bool isKnown = std::ranges::any_of(state->tickets, [&](auto& kept) { return TextOf(kept, "id") == id; });
    if (!isKnown) {
        if (IsTooLong(ticket)) return Refuse(413, "the ticket is too long");
        // After this answer, the player's game retries later.
        if (!Add(state->tickets, ForOperator(ticket), call.http.sender)) return Refuse(503, "too many open tickets");
    }
    state.Save();
    if (!isKnown) Engine::Log(Engine::LogLevel::Info, "A player asks for help: support.json has a new ticket");
    return Reply({{"id", id}});
}

Engine::HttpAnswer LocalSupport::AddReport(const ServiceCall& call) {
    const std::string& type = call.path[2];
    if (type != "player" && type != "chat" && type != "clan") return Refuse(404, "no such kind of report");
    if (!call.http.Header("Authorization").starts_with("Basic ")) return Refuse(401, "no key");
    if (IsTooLong(call.body)) return Refuse(413, "the report is too long");
    Json report = call.body;
    report["type"] = type;
    if (!Add(state->reports, std::move(report), call.http.sender)) return Refuse(503, "too many open reports");
    state.Save();
    return Reply(Json::object());
}

Engine::HttpAnswer LocalSupport::AddConnection(const ServiceCall& call) {
    const Json& report = call.body;
    for (const char* member : {"Time", "GameID", "SessionID"}) {
        if (TextOf(report, member).empty()) return Refuse(400, "a report needs a time, a game and a session");
    }
    if (IsTooLong(report)) return Refuse(413, "the report is too long");
    auto& connections = state->connections;
    if (std::ranges::find(connections, report) == connections.end()) {
        if (HasNeverMeasured(report)) {
            Engine::Log(
                Engine::LogLevel::Warning,
                "A game from " + call.http.sender +
                    " couldn't reach its battle, or lost it within 30 seconds. If this happens often, do the firewall "
                    "and the router let UDP through on all ports for matches?");
        }
        // Drops the oldest: only recent measurements matter.
        connections.push_back(report);
        while (AreTooMany(LengthsOf(connections))) {
            connections.erase(connections.begin(), connections.begin() + ptrdiff_t(connections.size() / 10 + 1));
        }
    }
    state.Save();
    return Reply(Json::object());
}

}  // namespace Stratolance
