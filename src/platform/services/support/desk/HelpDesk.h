#pragma once

#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/net/WebRequest.h"
#include "engine/world/Component.h"
#include "engine/world/Task.h"
#include "platform/services/support/Metadata.h"

namespace Dravo::Modules::CustomerSupportModule {

/// What a player writes to those who help.
struct Ticket {
    /// Its own, however often it is sent.
    std::string id;
    int64_t formId = 0;
    std::vector<std::string> tags;
    std::string name, email, text;
    /// Answers to the form's questions, and what the game knows itself.
    Metadata fields;

    void Describe(Engine::Fields& f) {
        f("id", id)("formId", formId)("tags", tags)("name", name)("email", email)("text", text)("fields", fields);
    }
};

/// Brings tickets to the help desk and remembers who writes them. What can't be sent now is kept on the disk and goes
/// out as soon as the help desk answers, perhaps in a later run.
class HelpDesk final : public Engine::Component {
public:
    /// As the player called himself in his last ticket; empty at first.
    const std::string& UserName() const { return state.name; }
    const std::string& UserEmail() const { return state.email; }
    void ResetAnonymousIdentity();

    /// What the player has written and not sent, also in an earlier run. Without a text there is nothing.
    const Ticket& Draft() const { return state.draft; }
    void KeepDraft(Ticket draft);

    void Submit(Ticket ticket);
    Engine::Event<const Ticket&> OnSent;
    /// At the first try. The error, and whether the ticket is kept; otherwise the help desk doesn't want it as it is.
    Engine::Event<const Ticket&, const std::string&, bool> OnFailed;

    void OnCreate() override;

private:
    struct State {
        std::string name, email;
        std::vector<Ticket> tickets;
        Ticket draft;
        void Describe(Engine::Fields& fields) {
            fields("name", name)("email", email)("tickets", tickets)("draft", draft);
        }
    };

    /// Tries until it is there; one of an earlier run can wait a little.
    Engine::Task<> Deliver(Ticket ticket, bool isNew);
    static Engine::WebRequest RequestFor(const Ticket& ticket);
    void Save() const;

    State state;
};

}  // namespace Dravo::Modules::CustomerSupportModule
