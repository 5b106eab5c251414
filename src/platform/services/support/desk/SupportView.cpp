/*
 * Lets the player fill in a ticket and tells them what became of it. BeginTicket() sets the
 * subject and has to come before anything that reads the ticket. Submit() checks the fields, gives
 * the ticket an id and hands it to the desk, whose events come back here and are matched by that
 * id. The two phases are told apart by ticketId: while it is empty, the input is a draft to be
 * kept, and once it is set, the desk looks after the ticket.
 */
#include "platform/services/support/desk/SupportView.h"

#include <algorithm>

#include "engine/base/Uuid.h"
#include "engine/world/World.h"
#include "platform/services/support/CustomerSupportConfiguration.h"

namespace Dravo::Modules::CustomerSupportModule {
namespace {

const Engine::RegisterComponents<SupportView> registered;

const Label NameLabel{"Name", "usdk_label_name"}, EmailLabel{"Email", "usdk_label_email"},
    MessageLabel{"How can we help?", "helpMessage"};

/// Detects typing errors only. The address may still not exist.
bool IsEmailAddress(std::string_view text) {
    const size_t at = text.find('@'), dot = text.rfind('.');
    return at != text.npos && at > 0 && text.find('@', at + 1) == text.npos && text.find(' ') == text.npos &&
           dot != text.npos && dot > at + 1 && dot + 1 < text.size();
}

void ShowPlayersText(Engine::Text& widget, const Label& title, const std::string& value) {
    widget.SetTags(false);
    widget.SetText(title.Localized() + ": " + value);
}

}  // namespace

void SupportView::Describe(Engine::Fields& fields) {
    fields("backButton", backButton)("formSelection", formSelection)("nameField", nameField);
    fields("emailField", emailField)("messageField", messageField)("identityPanel", identityPanel);
    fields("nameText", nameText)("emailText", emailText)("resetButton", resetButton)("sendButton", sendButton);
    fields("answerPanel", answerPanel)("answerText", answerText)("answerButton", answerButton);
}

void SupportView::Initialize(HelpDesk& helpDesk, bool userCanResetIdentity) {
    desk = &helpDesk;
    canResetIdentity = userCanResetIdentity;
    subscriptions += backButton->OnClick.Subscribe([this] { OnBack(); });
    subscriptions += sendButton->OnClick.Subscribe([this] { Submit(); });
    subscriptions += answerButton->OnClick.Subscribe([this] { CloseAnswer(); });
    subscriptions += resetButton->OnClick.Subscribe([this] {
        desk->ResetAnonymousIdentity();
        ShowIdentity();
    });
    // KeepDraft() does nothing once the page is ending, so OnDisable() alone might come too late
    // when the game quits.
    subscriptions += GetWorld().OnQuit.Subscribe([this] { KeepDraft(); });
    subscriptions += desk->OnSent.Subscribe([this](const Ticket& ticket) {
        if (ticket.id != ticketId) return;
        ShowAnswer(CustomerSupportConfiguration::Data().KeepsTickets() ? "helpTicketSentOwnServer" : "helpTicketSent");
    });
    subscriptions += desk->OnFailed.Subscribe([this](const Ticket& ticket, const std::string&, bool isKept) {
        if (ticket.id != ticketId) {
            if (!isKept) TakeBack(ticket);
            return;
        }
        if (!isKept) ticketId.clear();  // lets the player change the text and send it again
        ShowAnswer(isKept ? "helpTicketKept" : "helpTicketRefused");
    });
}

void SupportView::TakeBack(const Ticket& refused) {
    // The desk has already stored the refused text as a draft. It is added to the open page too,
    // because the next KeepDraft() replaces the stored draft with what the page holds. If the
    // page's own ticket has been sent, the draft waits for the next BeginTicket().
    if (!subject || subject->tags != refused.tags || !ticketId.empty()) return;
    messageField->SetValue(HelpDesk::Join(refused.text, messageField->Value()));
    ShowAnswer("helpTicketRefused");
}

void SupportView::BeginTicket(std::vector<ZendeskForm> forms, std::vector<std::string> tags) {
    Subject next{.tags = std::move(tags)};
    for (const ZendeskForm& form : forms) next.forms.push_back(form.Id);
    const bool wasSent = !ticketId.empty();
    // The page still holds the player's input about this subject, and setting it up again would
    // erase that.
    if (!wasSent && subject == next) return;
    subject = std::move(next);
    formSelection->ShowForms(std::move(forms));
    ticketId.clear();
    answerPanel->SetActive(false);
    messageField->Setup({.Label = MessageLabel, .Type = FieldType::MultiLineText, .Required = true});
    ShowIdentity();
    // Comes last, because Setup() and ShowIdentity() overwrite the fields, and TakeUpDraft() asks
    // whether the identity panel is shown.
    TakeUpDraft();
}

void SupportView::KeepDraft() {
    if (!subject || !ticketId.empty() || Owner().IsEnding()) return;
    const bool hasBegun = formSelection->HasAnswers() || !messageField->Value().empty() ||
                          nameField->Value() != desk->UserName() || emailField->Value() != desk->UserEmail();
    // A page without input deletes the stored draft, so that text which the player has cleared
    // doesn't come back. ReadTicket() sets no id, so a draft stored from here no longer counts as
    // refused.
    hasBegun ? desk->KeepDraft(ReadTicket()) : desk->ForgetDraft(subject->tags);
}

void SupportView::TakeUpDraft() {
    const Ticket* draft = desk->Draft(subject->tags);
    if (!draft) return;
    const bool isOffered = subject->forms.empty() || draft->formId == DefaultForm().Id ||
                           std::ranges::find(subject->forms, draft->formId) != subject->forms.end();
    if (!isOffered) return;
    formSelection->SetAnswers(draft->formId, draft->fields);
    messageField->SetValue(draft->text);
    if (!draft->id.empty()) ShowAnswer("helpTicketRefused");
    if (identityPanel->ActiveSelf()) return;  // the ticket is sent with the name and address that the page shows
    nameField->SetValue(draft->name);
    emailField->SetValue(draft->email);
}

void SupportView::ShowIdentity() {
    const bool isKnown = canResetIdentity && !desk->UserName().empty() && IsEmailAddress(desk->UserEmail());
    nameField->Setup({.Label = NameLabel, .Required = true});
    emailField->Setup({.Label = EmailLabel, .Required = true});
    // Filled in even when the fields are hidden, because Submit() and ReadTicket() use their
    // values.
    nameField->SetValue(desk->UserName());
    emailField->SetValue(desk->UserEmail());
    nameField->Owner().SetActive(!isKnown);
    emailField->Owner().SetActive(!isKnown);
    identityPanel->SetActive(isKnown);
    ShowPlayersText(*nameText, NameLabel, desk->UserName());
    ShowPlayersText(*emailText, EmailLabel, desk->UserEmail());
}

void SupportView::Submit() {
    // Call every Check(), because each one shows the player what is missing.
    bool isComplete = formSelection->Check();
    isComplete = nameField->Check() && isComplete;
    // The format is tested only when there is an address, so that the message about a missing one
    // isn't replaced.
    isComplete = emailField->Check() && emailField->Check(IsEmailAddress(emailField->Value()), "helpNoEmailAddress") &&
                 isComplete;
    isComplete = messageField->Check() && isComplete;
    if (!isComplete) return;

    Ticket ticket = ReadTicket();
    ticket.id = Engine::NewUuid();
    ticketId = ticket.id;
    ShowAnswer("helpTicketSending");
    OnSubmissionRequested(ticket);
    desk->Submit(std::move(ticket));
}

Ticket SupportView::ReadTicket() const {
    const ZendeskForm* form = formSelection->SelectedForm();
    Ticket ticket{.formId = form ? form->Id : DefaultForm().Id,
                  .tags = subject->tags,
                  .name = nameField->Value(),
                  .email = emailField->Value(),
                  .text = messageField->Value(),
                  .fields = hiddenFields};
    // An answer replaces a hidden field with the same id.
    for (auto& [id, answer] : formSelection->Answers()) ticket.fields[id] = answer;
    return ticket;
}

void SupportView::ShowAnswer(const char* key) {
    answerText->SetKey(key);
    answerPanel->SetActive(true);
}

bool SupportView::CloseAnswer() {
    if (!answerPanel->ActiveSelf()) return false;
    answerPanel->SetActive(false);
    // An id remains while the ticket is being sent, has arrived or will be retried, so the page is
    // left too. After a refusal it is empty, and the player stays to correct the text. The panel
    // is hidden first, because OnBack can lead to this method again.
    if (!ticketId.empty()) OnBack();
    return true;
}

}  // namespace Dravo::Modules::CustomerSupportModule
