#pragma once

#include "platform/services/support/desk/HelpDesk.h"
#include "platform/services/support/desk/ZendeskFormSelectionView.h"

namespace Dravo::Modules::CustomerSupportModule {

/// The page where a player writes a ticket.
class SupportView final : public Engine::Component {
public:
    void Initialize(HelpDesk& helpDesk, bool userCanResetIdentity);
    /// A page for a ticket with these tags, about one of these forms. Without any somebody else has said what it is
    /// about. What the player has written about the same, and not sent, is still there.
    void BeginTicket(std::vector<ZendeskForm> forms, std::vector<std::string> tags);
    /// Go with every ticket.
    void SetHiddenFields(const Metadata& fields) { hiddenFields = fields; }
    /// What covers the page after a ticket was sent. False when nothing does.
    bool CloseAnswer();

    Engine::Event<> OnBack;
    Engine::Event<const Ticket&> OnSubmissionRequested;

    void Describe(Engine::Fields& fields) override;
    void OnDisable() override { KeepDraft(); }

private:
    void ShowIdentity();
    /// As it is on the page, without an ID.
    Ticket ReadTicket() const;
    /// For a later run.
    void KeepDraft();
    void TakeUpDraft();
    void Submit();
    /// Covers the page and says what became of the ticket.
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
    /// Of the page as it is; none at first.
    std::optional<Subject> subject;
    Metadata hiddenFields;
    /// What the answer is about; empty while the player still writes.
    std::string ticketId;
    Engine::Subscriptions subscriptions;
};

}  // namespace Dravo::Modules::CustomerSupportModule
