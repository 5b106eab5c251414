#pragma once

#include "platform/services/support/Metadata.h"
#include "platform/services/support/desk/TicketField.h"

namespace Dravo::Modules::CustomerSupportModule {

/// Lets the player choose what their ticket is about, and asks the questions of that form.
class ZendeskFormSelectionView final : public Engine::Component {
public:
    /// Lets the player choose one of the forms. If there is only one, it is already selected. If there are none, the
    /// view is hidden.
    void ShowForms(std::vector<ZendeskForm> forms);

    /// Null if no form is selected yet.
    const ZendeskForm* SelectedForm() const;
    /// Returns the answers to the questions that are shown.
    Metadata Answers() const;
    /// Returns whether the player has chosen a form or answered a question.
    bool HasAnswers() const;
    void SetAnswers(int64_t formId, const Metadata& answers);
    /// Returns whether all required questions are answered. Shows which ones aren't.
    bool Check();

    void Describe(Engine::Fields& fields) override;

private:
    void AskForForm();
    void ShowQuestions();

    Engine::Ref<TicketField> formField, questionTemplate;
    Engine::Ref<Engine::Button> messageButton;
    Engine::Ref<Engine::Entity> questionHolder;
    std::vector<Engine::Ref<TicketField>> questions;
    std::vector<ZendeskForm> forms;
    Engine::Subscription choice, link;
};

}  // namespace Dravo::Modules::CustomerSupportModule
