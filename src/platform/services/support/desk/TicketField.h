#pragma once

#include "engine/ui/Control.h"
#include "platform/services/support/TicketForms.h"

namespace Dravo::Modules::CustomerSupportModule {

/// A question of a ticket, with the control that suits its type. Shows a message if a required answer is missing.
class TicketField final : public Engine::Component {
public:
    /// Shows another question and clears the answer.
    void Setup(ZendeskField newField);
    int64_t Id() const { return field.Id; }
    /// Returns the answer in the format of the help desk. Empty if the player hasn't chosen an entry yet.
    std::string Value() const;
    /// Takes a value in the format of Value(). A Choice ignores values that it doesn't offer.
    void SetValue(const std::string& value);
    bool IsAnswered() const { return Value() != field.DefaultValue(); }
    void SetLocked(bool locked);

    /// Returns false and shows a message if a required answer is missing.
    bool Check();
    /// Shows the text with the key `problem` if isGood is false, else hides it. Returns isGood.
    bool Check(bool isGood, const char* problem = "usdk_required_field_label");

    /// Raised when the player has chosen an entry of the list.
    Engine::Event<> OnChosen;

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> labelText, descriptionText, problemText;
    Engine::Ref<Engine::Dropdown> dropdown;
    Engine::Ref<Engine::InputField> input;
    Engine::Ref<Engine::Toggle> toggle;
    ZendeskField field;
    Engine::Subscriptions changes;
};

}  // namespace Dravo::Modules::CustomerSupportModule
