/*
 * Shows the forms of a ticket, the questions of the chosen one and a message button that can open
 * a link. ShowForms comes first: it stores the forms, sets up formField and ends in ShowQuestions,
 * which runs again when the player chooses another entry. The selection isn't stored, as
 * SelectedForm derives it from formField on each call. Answers, SetAnswers and Check work on the
 * question fields that ShowQuestions created last.
 */
#include "platform/services/support/desk/ZendeskFormSelectionView.h"

#include <algorithm>

#include "engine/device/Device.h"
#include "engine/ui/ScrollArea.h"

namespace Dravo::Modules::CustomerSupportModule {
namespace {
const Engine::RegisterComponents<ZendeskFormSelectionView> registered;
}

void ZendeskFormSelectionView::Describe(Engine::Fields& fields) {
    fields("formField", formField)("messageButton", messageButton)("questionHolder", questionHolder);
    fields("questionTemplate", questionTemplate);
}

void ZendeskFormSelectionView::ShowForms(std::vector<ZendeskForm> newForms) {
    forms = std::move(newForms);
    Owner().SetActive(!forms.empty());
    if (forms.size() > 1) {
        AskForForm();
    } else if (!forms.empty()) {
        // This field gets no options, so SelectedForm takes the id of a single form directly from
        // forms.
        formField->Setup({.Label = forms[0].Label, .Type = FieldType::Choice});
        formField->SetLocked(true);
    }
    ShowQuestions();
}

void ZendeskFormSelectionView::AskForForm() {
    ZendeskField field{.Label = {"Please select the Category of the issue you want to talk about", "usdk_form_label"},
                       .Type = FieldType::Choice,
                       .Required = true};
    for (const ZendeskForm& form : forms) field.Options.push_back({std::to_string(form.Id), form.Label});
    formField->Setup(std::move(field));
    formField->SetLocked(false);
    choice = formField->OnChosen.Subscribe([this] { ShowQuestions(); });
}

// Compares ids as text, because the field's options hold them that way. An empty value matches no
// form. The pointer leads into forms, so it is valid only until ShowForms replaces them.
const ZendeskForm* ZendeskFormSelectionView::SelectedForm() const {
    const std::string id = forms.size() == 1 ? std::to_string(forms[0].Id) : formField->Value();
    const auto found = std::ranges::find(forms, id, [](const ZendeskForm& form) { return std::to_string(form.Id); });
    return found == forms.end() ? nullptr : &*found;
}

void ZendeskFormSelectionView::ShowQuestions() {
    formField->Check();
    // Empties questions before destroying the fields, so no references to them remain if the
    // method returns early below.
    for (auto& question : std::exchange(questions, {})) question->Owner().DestroyNow();
    const ZendeskForm* form = SelectedForm();
    messageButton->Owner().SetActive(false);
    if (!form) return;
    for (const ZendeskField& field : form->Fields) {
        TicketField& question = *questionTemplate->Owner().Clone(questionHolder.Get()).Get<TicketField>();
        question.Owner().SetActive(true);
        question.Setup(field);
        questions.emplace_back(&question);
    }
    const HyperlinkedLabel& message = form->Message;
    messageButton->SetCaption(message.Text.Localized());
    messageButton->SetInteractable(!message.Url.empty());
    messageButton->Owner().SetActive(!messageButton->Caption().empty());
    link = messageButton->OnClick.Subscribe([url = message.Url] { Engine::Device::Current().OpenUrl(url); });
}

Metadata ZendeskFormSelectionView::Answers() const {
    Metadata answers;
    for (auto& question : questions) answers[question->Id()] = question->Value();
    return answers;
}

bool ZendeskFormSelectionView::HasAnswers() const {
    return (forms.size() > 1 && SelectedForm()) ||
           std::ranges::any_of(questions, [](const auto& question) { return question->IsAnswered(); });
}

void ZendeskFormSelectionView::SetAnswers(int64_t formId, const Metadata& answers) {
    if (forms.size() > 1) {
        formField->SetValue(std::to_string(formId));
        // Must come before the loop: it replaces the question fields, and values set earlier would
        // be lost with the old ones.
        ShowQuestions();
    }
    for (auto& question : questions) {
        if (const std::string* answer = answers.Find(question->Id())) question->SetValue(*answer);
    }
}

bool ZendeskFormSelectionView::Check() {
    if (forms.empty()) return true;
    if (!formField->Check()) return false;
    int firstMissing = -1;
    // Doesn't stop at the first missing answer, so that each one shows its message. Running
    // backwards leaves the lowest index in firstMissing.
    for (int i = int(questions.size()) - 1; i >= 0; --i) {
        if (!questions[size_t(i)]->Check()) firstMissing = i;
    }
    if (firstMissing < 0) return true;
    if (auto* area = Owner().GetInParents<Engine::ScrollArea>()) {
        // Estimates the position from the index, not from the heights of the questions. The third
        // of eight has index 2 and gives 1 - 2/8 = 0.75.
        area->SetVerticalPosition(1 - float(firstMissing) / float(questions.size()));
    }
    return false;
}

}  // namespace Dravo::Modules::CustomerSupportModule
