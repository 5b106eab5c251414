/*
 * Presents one question as a text input, a dropdown or a checkbox, and exchanges its value as a
 * string whatever the widget. Setup() picks the widget and resets its value, so it has to come
 * before the value is set. Value() and SetValue() then go by the type of the stored field, and the
 * two Check() methods show or hide the problem text. Code sets values without notice, so that
 * OnChosen stands for a choice by the player.
 */
#include "platform/services/support/desk/TicketField.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "engine/ui/Layout.h"

namespace Dravo::Modules::CustomerSupportModule {
namespace {

const Engine::RegisterComponents<TicketField> registered;

constexpr int LongestLine = 120, LongestText = 1500;
/// Minimum height of a field for several lines, and the smallest font size in it.
constexpr float HeightOfLines = 190, SmallestLetters = 18;

Engine::InputField::Content ContentOf(FieldType type) {
    using enum Engine::InputField::Content;
    return type == FieldType::WholeNumber ? WholeNumber : type == FieldType::DecimalNumber ? DecimalNumber : Standard;
}

void ShowText(Engine::Text& widget, const std::string& text) {
    widget.SetText(text);
    widget.Owner().SetActive(!text.empty());
}

}  // namespace

void TicketField::Describe(Engine::Fields& fields) {
    fields("labelText", labelText)("descriptionText", descriptionText)("problemText", problemText);
    fields("dropdown", dropdown)("input", input)("toggle", toggle);
}

void TicketField::Setup(ZendeskField newField) {
    field = std::move(newField);
    const bool isChoice = field.Type == FieldType::Choice, isCheckbox = field.Type == FieldType::Checkbox;
    const bool isLong = field.Type == FieldType::MultiLineText;
    const std::string label = field.Label.Localized();
    // The dropdown's prompt or the checkbox's caption shows the label in these cases.
    ShowText(*labelText, isChoice || isCheckbox ? std::string() : label);
    ShowText(*descriptionText, field.Description.Localized());
    Check(true);
    dropdown->Owner().SetActive(isChoice);
    toggle->Owner().SetActive(isCheckbox);
    input->Owner().SetActive(!isChoice && !isCheckbox);

    // Otherwise a second Setup() would leave two handlers on each widget, and OnChosen would be
    // raised twice for one choice.
    changes.Clear();
    std::vector<std::string> entries{label};  // serves as a prompt until the player has chosen
    for (const Option& option : field.Options) entries.push_back(option.Label.Localized());
    // Goes back to the prompt before the entries change, so that the old index can't lie beyond a
    // shorter list.
    dropdown->SetValueWithoutNotice(0);
    dropdown->SetOptions(entries);
    changes += input->OnValueChanged.Subscribe([this](const std::string&) { Check(true); });
    changes += dropdown->OnValueChanged.Subscribe([this](int) {
        Check(true);
        OnChosen();
    });
    toggle->SetCaption(label);
    toggle->SetIsOnWithoutNotice(false);
    input->SetContent(ContentOf(field.Type));
    input->SetMultiline(isLong);
    input->SetCharacterLimit(isLong ? LongestText : LongestLine);
    input->SetTextWithoutNotice(field.DefaultValue());
    input->SetPlaceholder({});
    for (Engine::Text* text : input->Owner().GetAllInChildren<Engine::Text>(true)) {
        text->SetAlign(isLong ? Engine::Side::TopLeft : Engine::Side::Left);
        // Long texts may use a smaller font.
        text->SetSmallestSize(isLong ? SmallestLetters : 0);
    }
    if (isLong) {
        auto& size = input->Owner().GetOrAdd<Engine::LayoutElement>();
        size.minHeight = size.preferredHeight = HeightOfLines;
        size.flexibleHeight = 1;
        size.Changed();
    }
}

std::string TicketField::Value() const {
    if (field.Type == FieldType::Checkbox) return toggle->IsOn() ? "true" : "false";
    if (field.Type != FieldType::Choice) return std::string(Engine::Trim(input->GetText()));
    // The prompt takes index 0, so the options are shifted by one: of the values bug and idea,
    // index 2 gives Options[1], which is idea, and SetValue() turns idea back into 1 + 1 = 2.
    return dropdown->Value() == 0 ? std::string() : field.Options[size_t(dropdown->Value() - 1)].Value;
}

void TicketField::SetValue(const std::string& value) {
    if (field.Type == FieldType::Checkbox) return toggle->SetIsOnWithoutNotice(value == "true");
    if (field.Type != FieldType::Choice) return input->SetTextWithoutNotice(value);
    const auto option = std::ranges::find(field.Options, value, &Option::Value);
    // A value that isn't among the options leaves the selection unchanged, which is the prompt
    // after Setup().
    if (option != field.Options.end()) dropdown->SetValueWithoutNotice(int(option - field.Options.begin()) + 1);
}

void TicketField::SetLocked(bool locked) {
    dropdown->SetInteractable(!locked);
    input->SetReadOnly(locked);
}

bool TicketField::Check() {
    // Typed text is trimmed by Value(), so spaces alone don't satisfy a required field. A checkbox
    // passes even when it is off, because its value is then the word false, not an empty string.
    return Check(!field.Required || !Value().empty());
}

bool TicketField::Check(bool isGood, const char* problem) {
    problemText->SetKey(problem);
    problemText->Owner().SetActive(!isGood);
    return isGood;
}

}  // namespace Dravo::Modules::CustomerSupportModule
