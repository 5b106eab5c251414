#pragma once

#include "engine/ui/Control.h"
#include "platform/services/support/TicketForms.h"

namespace Dravo::Modules::CustomerSupportModule {

/// A question of a ticket, with the control that suits its kind. It says when an answer is missing.
class TicketField final : public Engine::Component {
public:
    /// Empties it.
    void Setup(ZendeskField newField);
    int64_t Id() const { return field.Id; }
    /// As the help desk wants it; empty for a choice that nobody has made.
    std::string Value() const;
    /// As Value tells it. A choice that isn't offered leaves the present one.
    void SetValue(const std::string& value);
    void SetLocked(bool locked);

    /// Whether it is answered as far as it has to be.
    bool Check();
    /// Shows the player what is wrong, if anything is, by the text's key.
    bool Check(bool isGood, const char* problem = "usdk_required_field_label");

    /// The player has chosen an entry of the list.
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
