#pragma once

#include "platform/services/support/Metadata.h"
#include "platform/services/support/desk/TicketField.h"

namespace Dravo::Modules::CustomerSupportModule {

/// Lets the player choose what his ticket is about, and asks what the help desk wants to know of that.
class ZendeskFormSelectionView final : public Engine::Component {
public:
    /// Of several one can be chosen; none is yet. A single one is chosen already. Hidden when there is none.
    void ShowForms(std::vector<ZendeskForm> forms);

    /// Null while there is none.
    const ZendeskForm* SelectedForm() const;
    /// Of the questions that are shown.
    Metadata Answers() const;
    void SetAnswers(int64_t formId, const Metadata& answers);
    /// Whether all is answered that has to be; shows what isn't.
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
