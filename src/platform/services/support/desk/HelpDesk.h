#pragma once

#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/net/WebRequest.h"
#include "engine/world/Component.h"
#include "engine/world/Task.h"
#include "platform/services/support/Metadata.h"

namespace Dravo::Modules::CustomerSupportModule {

/// A player's message to customer support.
struct Ticket {
    /// Stays the same when the ticket is sent again.
    std::string id;
    int64_t formId = 0;
    std::vector<std::string> tags;
    std::string name, email, text;
    /// Answers to the form's questions, and information that the game adds.
    Metadata fields;
    /// CustomerSupportConfiguration::GameServer() when the player wrote the ticket. Stored, but not sent. If it is
    /// empty, as in tickets of earlier versions, any help desk may get the ticket.
    std::string gameServer;

    void Describe(Engine::Fields& f) {
        f("id", id)("formId", formId)("tags", tags)("name", name)("email", email)("text", text)("fields", fields);
        f("gameServer", gameServer);
    }
};

/// Sends tickets to the help desk. Tickets that can't be sent are stored on the disk and retried until the help desk
/// answers, perhaps in a later run. They wait while the player uses another game server, because its help desk belongs
/// to somebody else, unless the account that wrote them plays there. Also remembers the player's name and e-mail
/// address.
class HelpDesk final : public Engine::Component {
public:
    /// Name that the player entered in their last ticket. Empty if there was none.
    const std::string& UserName() const { return state.name; }
    const std::string& UserEmail() const { return state.email; }
    void ResetAnonymousIdentity();

    /// Returns what the player has written about the subject with these tags but not sent, perhaps in an earlier run.
    /// Null if there is nothing. If it has an id, the help desk has refused it.
    const Ticket* Draft(const std::vector<std::string>& tags) const;
    /// Replaces the draft about the same subject.
    void KeepDraft(Ticket draft);
    void ForgetDraft(const std::vector<std::string>& tags);
    /// Returns both texts, one below the other.
    static std::string Join(const std::string& first, const std::string& second);

    void Submit(Ticket ticket);
    Engine::Event<const Ticket&> OnSent;
    /// Raised if the first attempt fails, or if the help desk refuses the ticket. The arguments are the ticket, the
    /// error, and whether the ticket will be sent again.
    Engine::Event<const Ticket&, const std::string&, bool> OnFailed;

    void OnCreate() override;

private:
    struct State {
        std::string name, email;
        std::vector<Ticket> tickets;
        /// At most one for each subject.
        std::vector<Ticket> drafts;
        /// Earlier versions stored a single draft. It is moved to the others at the start.
        Ticket onlyDraft;
        void Describe(Engine::Fields& fields) {
            fields("name", name)("email", email)("tickets", tickets)("drafts", drafts)("draft", onlyDraft);
        }
    };

    /// Sends the ticket until it has arrived or is refused. If isNew is false, waits a little before the first attempt.
    Engine::Task<> Deliver(Ticket ticket, bool isNew);
    static Engine::WebRequest RequestFor(const Ticket& ticket);
    /// Turns a ticket that the help desk has refused into a draft, so that the player can correct it.
    void ReturnToPlayer(Ticket ticket);
    void Save() const;

    State state;
};

}  // namespace Dravo::Modules::CustomerSupportModule
