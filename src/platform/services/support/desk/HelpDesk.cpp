/*
 * Posts tickets to the help desk's web service and keeps what must outlast the run in one file:
 * waiting tickets, drafts, and the last name and e-mail address. Submit() stores a ticket before
 * Deliver() sends it, so that it is still there if the game ends in between; OnCreate() reads the
 * file and starts one Deliver() for each ticket left. Deliver() takes a ticket out of the state
 * when it has arrived or been refused, and a refused one becomes a draft. Methods that change the
 * state call Save() themselves.
 */
#include "platform/services/support/desk/HelpDesk.h"

#include <algorithm>
#include <utility>

#include "engine/world/World.h"
#include "libs/installation/PlayerProfile.h"
#include "libs/persistence/FilePersistency.h"
#include "platform/services/support/CustomerSupportConfiguration.h"
#include "platform/services/support/CustomerSupportLogger.h"

namespace Dravo::Modules::CustomerSupportModule {
namespace {

const Engine::RegisterComponents<HelpDesk> registered;

const Engine::TimeSpan RequestTime = Engine::TimeSpan::FromSeconds(15), FirstPause = Engine::TimeSpan::FromSeconds(10),
                       LongestPause = Engine::TimeSpan::FromSeconds(600);

Harrowen::FilePersistency TicketFile() {
    return Harrowen::FilePersistency((Engine::World::Current().Options().data / "help_desk.json").string());
}

/// Returns whether the service has refused the ticket because of its content, so that retrying is useless. Other errors
/// may be temporary.
bool RefusesTicket(int status) {
    constexpr int BadRequest = 400, TooLarge = 413, Unprocessable = 422;
    return status == BadRequest || status == TooLarge || status == Unprocessable;
}

/// Returns whether the current help desk may read the ticket.
bool IsForThisServer(const Ticket& ticket) {
    // Of two servers A and B, neither of them OwnServer, B gets a ticket written on A only if the
    // player id stored in the ticket equals that of the current account. A ticket that names a
    // server also waits while the current one is unknown.
    constexpr const char* Own = CustomerSupportConfiguration::OwnServer;
    const std::string current = CustomerSupportConfiguration::Data().GameServer();
    if (ticket.gameServer.empty() || ticket.gameServer == current) return true;
    // Until the login on the player's own server, PlayerId() is still that of the last account.
    if (current.empty() || current == Own || ticket.gameServer == Own) return false;
    // Somebody else may host the same accounts now, on a server that looks like another one.
    const std::string* writer = ticket.fields.Find(MetadataConfig::PLAYER_ID_CUSTOM_FIELD_KEY);
    return writer && !writer->empty() && *writer == PlayerProfile::PlayerId();
}

}  // namespace

void HelpDesk::OnCreate() {
    try {
        if (auto kept = TicketFile().Read<State>()) state = std::move(*kept);
    } catch (const std::exception& error) {
        CustomerSupportLogger::LogErrorToConsole(error.what());
    }
    if (!state.onlyDraft.text.empty()) KeepDraft(std::exchange(state.onlyDraft, {}));
    // Since isNew is false, each Deliver() pauses before it sends, so none of them erases from
    // state.tickets while this loop walks through it.
    for (const Ticket& ticket : state.tickets) Deliver(ticket, false);
}

void HelpDesk::Save() const {
    try {
        TicketFile().Write(state);
    } catch (const std::exception& error) {
        CustomerSupportLogger::LogErrorToConsole(error.what());
    }
}

void HelpDesk::ResetAnonymousIdentity() {
    for (std::string* kept : {&state.name, &state.email}) kept->clear();
    for (Ticket& draft : state.drafts) draft.name = draft.email = "";
    Save();
}

const Ticket* HelpDesk::Draft(const std::vector<std::string>& tags) const {
    // Tags are compared in order. The pointer leads into state.drafts, so it is valid only until
    // the drafts change.
    const auto found = std::ranges::find(state.drafts, tags, &Ticket::tags);
    return found == state.drafts.end() ? nullptr : &*found;
}

void HelpDesk::KeepDraft(Ticket draft) {
    std::erase_if(state.drafts, [&](const Ticket& kept) { return kept.tags == draft.tags; });
    state.drafts.push_back(std::move(draft));
    Save();
}

void HelpDesk::ForgetDraft(const std::vector<std::string>& tags) {
    if (std::erase_if(state.drafts, [&](const Ticket& kept) { return kept.tags == tags; }) > 0) Save();
}

std::string HelpDesk::Join(const std::string& first, const std::string& second) {
    return first + (first.empty() || second.empty() ? "" : "\n\n") + second;
}

void HelpDesk::ReturnToPlayer(Ticket ticket) {
    if (const Ticket* newer = Draft(ticket.tags)) ticket.text = Join(ticket.text, newer->text);
    KeepDraft(std::move(ticket));
}

void HelpDesk::Submit(Ticket ticket) {
    std::erase_if(state.drafts, [&](const Ticket& draft) { return draft.tags == ticket.tags; });
    // IsForThisServer() compares this with the server in use before each retry.
    ticket.gameServer = CustomerSupportConfiguration::Data().GameServer();
    state.name = ticket.name;
    state.email = ticket.email;
    state.tickets.push_back(ticket);
    Save();
    Deliver(std::move(ticket), true);
}

Engine::WebRequest HelpDesk::RequestFor(const Ticket& ticket) {
    // The configuration is read for each attempt, so a retry goes to the address in use at that
    // time.
    const auto& configuration = CustomerSupportConfiguration::Data();
    Engine::Json body = Engine::ToJson(ticket);
    body.erase("gameServer");
    body["appId"] = configuration.appId;
    body["clientId"] = configuration.clientId;
    Engine::WebRequest request;
    request.url = configuration.Url() + "/api/tickets";
    request.method = "POST";
    request.headers = {{"Content-Type", "application/json"}};
    request.body = Engine::JsonText(body);
    request.timeout = RequestTime;
    return request;
}

Engine::Task<> HelpDesk::Deliver(Ticket ticket, bool isNew) {
    // A new ticket is sent at once, and the pause has already doubled before its first retry: it
    // waits 20, 40, 80, 160, 320 and then 600 seconds. A stored ticket starts with 10. While the
    // server is the wrong one, the inner loop repeats the same pause without lengthening it.
    for (Engine::TimeSpan pause = FirstPause;; pause = std::min(pause + pause, LongestPause)) {
        const bool isFirstTry = std::exchange(isNew, false);
        if (!isFirstTry) {
            do {
                co_await Engine::Delay(pause);
            } while (!IsForThisServer(ticket));
        }
        const Engine::WebResponse response = co_await RequestFor(ticket).Send();
        const bool isRefused = RefusesTicket(response.status);
        if (response.Ok() || isRefused) {
            // Erased before ReturnToPlayer() saves, so that the file doesn't hold a refused ticket
            // both as waiting and as a draft.
            std::erase_if(state.tickets, [&](const Ticket& kept) { return kept.id == ticket.id; });
            if (isRefused) ReturnToPlayer(ticket);
            Save();
        }
        if (response.Ok()) {
            OnSent(ticket);
            co_return;
        }
        if (isFirstTry || isRefused) OnFailed(ticket, response.error, !isRefused);
        if (isRefused) co_return;
    }
}

}  // namespace Dravo::Modules::CustomerSupportModule
