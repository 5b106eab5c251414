#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Dravo::Modules::CustomerSupportModule {

/// A text by its key, with the English one for tables that lack it.
struct Label {
    std::string DefaultValue, TranslationKey;

    /// In the player's language.
    std::string Localized() const;
    friend bool operator==(const Label&, const Label&) = default;
};

/// One that may lead to a page of the web.
struct HyperlinkedLabel {
    Label Text;
    std::string Url;
};

/// The help desk's kinds of fields, by its numbers. A choice is a list of which one entry has to be taken.
enum class FieldType { Choice = 0, Text = 1, MultiLineText = 2, WholeNumber = 3, DecimalNumber = 4, Checkbox = 5 };

/// What the help desk gets when the player chooses it.
struct Option {
    std::string Value;
    CustomerSupportModule::Label Label;
};

/// A question of a ticket form.
struct ZendeskField {
    int64_t Id = 0;
    CustomerSupportModule::Label Label, Description;
    FieldType Type = FieldType::Text;
    /// A choice always is.
    bool Required = false;
    std::vector<Option> Options;

    /// What a ticket says while nobody has answered.
    std::string DefaultValue() const;
};

/// A category of tickets with its questions.
struct ZendeskForm {
    int64_t Id = 0;
    CustomerSupportModule::Label Label;
    HyperlinkedLabel Message;
    std::vector<ZendeskField> Fields;
};

/// For tickets whose tags say what they are about.
ZendeskForm DefaultForm();
ZendeskForm AccountForm();
ZendeskForm AccountRestoreForm();
ZendeskForm PlayerReportForm();
ZendeskForm GameplayQuestionsForm();
ZendeskForm BillingAndPaymentForm();
ZendeskForm BugReportForm();
ZendeskForm TechnicalIssuesForm();
ZendeskForm MissingContentForm();

/// Those that players choose from.
std::vector<ZendeskForm> OfferedForms();

}  // namespace Dravo::Modules::CustomerSupportModule
