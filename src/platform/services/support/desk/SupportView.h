#pragma once

#include "platform/services/support/desk/HelpDesk.h"
#include "platform/services/support/desk/ZendeskFormSelectionView.h"

namespace Dravo::Modules::CustomerSupportModule {

/// The page where a player writes a ticket.
class SupportView final : public Engine::Component {
public:
    void Initialize(HelpDesk& helpDesk, bool userCanResetIdentity);
    /// Prepares the page for a ticket with these tags. The player chooses one of the forms. Pass an empty list if the
    /// tags already say what the ticket is about. Restores an unsent message about the same subject.
    void BeginTicket(std::vector<ZendeskForm> forms, std::vector<std::string> tags);
    /// Sets fields that are sent with every ticket, but not shown to the player.
    void SetHiddenFields(const Metadata& fields) { hiddenFields = fields; }
    /// Closes the message that covers the page after a ticket was sent. Returns false if there is none.
    bool CloseAnswer();

    Engine::Event<> OnBack;
    Engine::Event<const Ticket&> OnSubmissionRequested;

    void Describe(Engine::Fields& fields) override;
    void OnDisable() override { KeepDraft(); }

private:
    void ShowIdentity();
    /// Returns the ticket as the player has filled it in, without an id.
    Ticket ReadTicket() const;
    /// Stores what the player has written or chosen for a later run.
    void KeepDraft();
    void TakeUpDraft();
    /// Gives the player back an earlier ticket about the same subject that the help desk has just refused.
    void TakeBack(const Ticket& refused);
    void Submit();
    /// Covers the page with a message that says what happened to the ticket.
    void ShowAnswer(const char* key);

    Engine::Ref<Engine::Button> backButton, sendButton, resetButton, answerButton;
    Engine::Ref<ZendeskFormSelectionView> formSelection;
    Engine::Ref<TicketField> nameField, emailField, messageField;
    Engine::Ref<Engine::Entity> identityPanel, answerPanel;
    Engine::Ref<Engine::Text> nameText, emailText, answerText;

    Engine::Ref<HelpDesk> desk;
    bool canResetIdentity = true;
    struct Subject {
        std::vector<int64_t> forms;
        std::vector<std::string> tags;
        bool operator==(const Subject&) const = default;
    };
    /// What the current ticket is about. Unset until BeginTicket() is called.
    std::optional<Subject> subject;
    Metadata hiddenFields;
    /// Id of the ticket that was sent. Empty while the player is still writing.
    std::string ticketId;
    Engine::Subscriptions subscriptions;
};

}  // namespace Dravo::Modules::CustomerSupportModule
