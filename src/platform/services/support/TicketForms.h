#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Dravo::Modules::CustomerSupportModule {

/// A text that is translated by its key. DefaultValue is the English text, in case the key is missing.
struct Label {
    std::string DefaultValue, TranslationKey;

    /// Returns the text in the player's language.
    std::string Localized() const;
    friend bool operator==(const Label&, const Label&) = default;
};

/// A text that may link to a web page.
struct HyperlinkedLabel {
    Label Text;
    std::string Url;
};

/// Kinds of fields, with the numbers that the help desk uses. A Choice is a list from which one entry must be selected.
enum class FieldType { Choice = 0, Text = 1, MultiLineText = 2, WholeNumber = 3, DecimalNumber = 4, Checkbox = 5 };

/// An entry of a Choice. Value is what the help desk receives.
struct Option {
    std::string Value;
    CustomerSupportModule::Label Label;
};

/// A question of a ticket form.
struct ZendeskField {
    int64_t Id = 0;
    CustomerSupportModule::Label Label, Description;
    FieldType Type = FieldType::Text;
    /// Whether the player must answer. Always true for a Choice.
    bool Required = false;
    std::vector<Option> Options;

    /// Returns the value that the ticket contains if the player doesn't answer.
    std::string DefaultValue() const;
};

/// A category of tickets, with its questions.
struct ZendeskForm {
    int64_t Id = 0;
    CustomerSupportModule::Label Label;
    HyperlinkedLabel Message;
    std::vector<ZendeskField> Fields;
};

/// Returns the form for tickets whose tags already describe what they are about.
ZendeskForm DefaultForm();
ZendeskForm AccountForm();
ZendeskForm AccountRestoreForm();
ZendeskForm PlayerReportForm();
ZendeskForm GameplayQuestionsForm();
ZendeskForm BillingAndPaymentForm();
ZendeskForm BugReportForm();
ZendeskForm TechnicalIssuesForm();
ZendeskForm MissingContentForm();

/// Returns the forms that players can choose from.
std::vector<ZendeskForm> OfferedForms();

}  // namespace Dravo::Modules::CustomerSupportModule
