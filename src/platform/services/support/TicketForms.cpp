/*
 * Builds the ticket forms of the help desk in code, as plain values with ids, English texts and
 * translation keys. Small helpers assemble the questions and derive the keys from short words, and
 * one function per form combines them. Translation happens later, when Label::Localized is called,
 * so building a form needs no loaded language. The ids and option values identify entries to the
 * help desk, while the words only affect translation.
 */
#include "platform/services/support/TicketForms.h"

#include "libs/localization/LocalizationManager.h"

namespace Dravo::Modules::CustomerSupportModule {
namespace {

// Every key built here starts with one of these, for example "usdk_form_account" for a form and
// "usdk_field_frequency" for a question.
constexpr const char *FormPrefix = "usdk_form_", *FieldPrefix = "usdk_field_";

// Holds only pointers, which suits the string literals below. ChoiceQuestion copies the texts into
// strings, so a Choice isn't needed after that call.
struct Choice {
    const char *value, *text;
    /// End of the translation key, if it differs from the value.
    const char* word = nullptr;
};

// The word is the end of the form's translation key. The message of the form stays empty. The
// conversion to std::string is needed because two character pointers can't be added.
ZendeskForm Form(int64_t id, const char* text, const char* word, std::vector<ZendeskField> fields) {
    return {id, {text, std::string(FormPrefix) + word}, {}, std::move(fields)};
}

// Makes an optional single-line text question unless told otherwise. Description and options stay
// empty; Described, DateQuestion and ChoiceQuestion fill them in afterwards.
ZendeskField Question(int64_t id, const std::string& word, const char* text, FieldType type = FieldType::Text,
                      bool required = false) {
    return {id, {text, std::string(FieldPrefix) + word}, {}, type, required, {}};
}

/// Adds a description. Its translation key is that of the label, followed by "_description".
ZendeskField Described(ZendeskField field, const char* description) {
    // Needs the label's key, so the question must be built first.
    // "usdk_field_missing_content_feature" gives "usdk_field_missing_content_feature_description".
    field.Description = {description, field.Label.TranslationKey + "_description"};
    return field;
}

ZendeskField DateQuestion(int64_t id, const char* word, const char* text) {
    ZendeskField field = Question(id, word, text);
    // The empty key makes Localized return this hint unchanged in every language. The question
    // remains a text field, so the hint is all that asks for this format; nothing here checks the
    // answer.
    field.Description = {"(DD/MM/YY)", {}};
    return field;
}

ZendeskField ChoiceQuestion(int64_t id, const std::string& word, const char* text, const std::string& optionPrefix,
                            std::initializer_list<Choice> choices) {
    // Always required, which keeps the rule stated for ZendeskField::Required.
    ZendeskField field = Question(id, word, text, FieldType::Choice, true);
    for (const Choice& choice : choices) {
        // The key is the field prefix, the option prefix and then the word, or the value if there
        // is no word. "acc_yes" with the prefix "option_" and the word "yes" gives
        // "usdk_field_option_yes", whereas "acc_save" in the account form gives
        // "usdk_field_account_subcategory_option_acc_save". Changing a value without a word
        // therefore also changes its translation key.
        field.Options.push_back(
            {choice.value, {choice.text, FieldPrefix + optionPrefix + (choice.word ? choice.word : choice.value)}});
    }
    return field;
}

/// Returns the question that narrows down the subject of a ticket.
ZendeskField Subcategory(int64_t id, const std::string& form, const char* text, std::initializer_list<Choice> choices) {
    // The form's word appears in both keys: "account" gives the label
    // "usdk_field_account_subcategory" and options that start with
    // "usdk_field_account_subcategory_option_". Pass the same word as to Form, so that the keys of
    // a form stay together.
    return ChoiceQuestion(id, form + "_subcategory", text, form + "_subcategory_option_", choices);
}

// Shared by several forms under one id, so the answer has the same meaning in each of them. Forms
// that ask for another date, such as the one for missing content, use a question with its own id.
ZendeskField IncidentDate() {
    return DateQuestion(13331346209041, "incident_date", "Approximately when did this occur?");
}

// The words keep "frequency" from appearing twice in the keys: "frequency_once" is looked up as
// "usdk_field_frequency_option_once". As a choice, this question must be answered wherever it is
// added.
ZendeskField Frequency() {
    return ChoiceQuestion(13279795529745, "frequency", "How frequently does this occur?", "frequency_option_",
                          {{"frequency_once", "Only Once", "once"},
                           {"frequency_some", "Sometimes", "some"},
                           {"frequency_freq", "Frequently", "freq"},
                           {"frequency_always", "Always", "always"}});
}

}  // namespace

std::string Label::Localized() const {
    // An empty key is never looked up, and an unknown one falls back to the English text. The
    // lookup is repeated at each call, so a label doesn't store its translation.
    return !TranslationKey.empty() && LocalizationManager::ContainsKey(TranslationKey)
               ? LocalizationManager::GetLocalizedString(TranslationKey)
               : DefaultValue;
}

std::string ZendeskField::DefaultValue() const {
    switch (Type) {
        case FieldType::WholeNumber:
        case FieldType::DecimalNumber:
            return "0";
        case FieldType::Checkbox:
            return "false";
        // Covers both kinds of text and also Choice. For a choice the empty string stands for no
        // selection, as none of the options built here has an empty value.
        default:
            return {};
    }
}

// Has no questions and isn't among OfferedForms. ZendeskSupportProvider compares ticket ids with
// this one and reports an empty form name on a match, even for tickets from earlier runs, so a new
// id would change how those are reported.
ZendeskForm DefaultForm() {
    return Form(11963841715473, "Default Ticket Form", "default", {});
}

ZendeskForm AccountForm() {
    return Form(13381098076817, "Account", "account",
                {Subcategory(13263883739921, "account", "Please select the account issue you are experiencing",
                             {{"acc_save", "Account Save"},
                              {"acc_change", "Change Profile Details"},
                              {"acc_ban", "Ban/Suspension Appeal"}})});
}

// Six of the twelve questions are required: the subcategory, the old user name and id, and the
// choices about purchases, platform and linked service. The amounts and the level are text rather
// than numbers, so that players can give estimates such as "about 500", and an unanswered one
// stays empty instead of becoming "0". The options with the plain prefix "option_" have keys that
// don't depend on the question, such as "usdk_field_option_other".
ZendeskForm AccountRestoreForm() {
    return Form(
        13381270238353, "Account Restore", "account_restore",
        {Subcategory(
             13255283816337, "account_restore", "Please select the account restore issue you are experiencing",
             {{"acc_res", "I want to restore my account"}, {"acc_hack", "My account has been compromised/hacked"}}),
         Question(13255054697233, "account_restore_old_username", "Username of lost account", FieldType::Text, true),
         Question(13258445205905, "account_restore_old_id", "User/Player ID of lost account", FieldType::Text, true),
         Question(13331094727313, "account_restore_incident_date",
                  "Approximately when did you lose access to your account?"),
         Described(ChoiceQuestion(13330731295633, "account_restore_old_purchases",
                                  "Were any cash purchases made on the old account?", "option_",
                                  {{"acc_no", "No", "no"}, {"acc_yes", "Yes", "yes"}}),
                   "If yes, please attach 3 recent receipts of purchases. (Purchases made in Euro/Dollar/Pound/etc.)"),
         ChoiceQuestion(
             13280706001425, "account_restore_old_operating_system", "What platform(s) did you play on?", "option_",
             {{"acc_android", "Android", "android"}, {"acc_ios", "iOS", "ios"}, {"acc_other", "Other", "other"}}),
         ChoiceQuestion(13280701439633, "account_restore_old_recovery_method",
                        "Was your account linked to any of the following services?", "option_",
                        {{"acc_gplay", "Google Play", "google_play"},
                         {"acc_gcenter", "Game Center", "game_center"},
                         {"acc_facebook", "Facebook", "facebook"},
                         {"acc_none", "None", "none"}}),
         DateQuestion(13330185148433, "account_restore_old_last_login",
                      "Approximately when did you last log in to your account?"),
         Question(13281615076753, "account_restore_old_hard_currency",
                  "Approximately how many Diamonds/Gems did you have?"),
         Question(13281817831697, "account_restore_old_soft_currency",
                  "Approximately how many Coins/Gold did you have?"),
         Question(13281842687249, "account_restore_old_level", "What level was your account?"),
         Described(Question(13281893439889, "account_restore_additional_info",
                            "Are there any other details you can provide us with that would help us to locate your "
                            "lost account?",
                            FieldType::MultiLineText),
                   "Example: Characters, Items, Squad/Clan/Club names?")});
}

// Both name questions are optional, as this form serves complaints about players and about clans,
// and one of the names may not apply. It creates a ticket; the class PlayerReport is separate and
// goes through HelpdeskProxyAPI.
ZendeskForm PlayerReportForm() {
    return Form(13383515197969, "Player Report", "player_report",
                {Subcategory(13279428023953, "player_report", "Please select the issue you wish to report",
                             {{"report_cheat", "Cheats, Hacks, Exploits"},
                              {"report_lang", "Inappropriate Language/Harassment"},
                              {"report_name", "Inappropriate Player Name/Details"},
                              {"report_clan", "Inappropriate Clan/Squad/Club Name/Details"}}),
                 Question(13282380021393, "player_report_username", "Username(s) of Player(s) you are reporting"),
                 Question(13282407200145, "player_report_squad", "Name(s) of Squad/Clan/Club(s) you are reporting"),
                 IncidentDate()});
}

// Only the subcategory is required. The date can stay empty, which suits feedback that isn't about
// a particular event.
ZendeskForm GameplayQuestionsForm() {
    return Form(13383858568849, "Gameplay Questions", "gameplay_questions",
                {Subcategory(13279704051089, "gameplay_questions",
                             "Please select the part of gameplay that you have questions about",
                             {{"gp_feedback", "Feedback or Suggestion"},
                              {"gp_gamep", "General Gameplay Question"},
                              {"gp_clan", "Squads/Clans/Clubs"},
                              {"gp_mmaking", "Matchmaking"},
                              {"gp_rewards", "Rewards"}}),
                 IncidentDate()});
}

ZendeskForm BillingAndPaymentForm() {
    return Form(13384053095185, "Billing and Payment", "billing_and_payment",
                {Subcategory(13264922939409, "billing_and_payment",
                             "Please select the billing/payment issue you are experiencing",
                             {{"bill_gems_coins", "Gems/Coins Purchase"},
                              {"bill_real", "Real Money Purchase"},
                              {"bill_refund", "Refund"},
                              {"bill_sub", "Subscription Issues"}}),
                 IncidentDate()});
}

// The subcategory and the frequency are required, the date isn't.
ZendeskForm BugReportForm() {
    return Form(13384396719633, "Bug Report", "bug_report",
                {Subcategory(13265149769745, "bug_report", "What feature you experiencing an issue with?",
                             {{"bug_ads", "Ads"},
                              {"bug_events", "Events"},
                              {"bug_char", "Characters"},
                              {"bug_chat", "Chat"},
                              {"bug_item", "Items/Weapons/Upgrades"},
                              {"bug_clan", "Squads/Clans/Clubs"},
                              {"bug_mode", "Gamemode/Minigame"}}),
                 IncidentDate(), Frequency()});
}

// Has the same two shared questions as the bug report, but with the frequency before the date.
ZendeskForm TechnicalIssuesForm() {
    return Form(
        13384316988945, "Technical Issues", "technical_issues",
        {Subcategory(13279773425169, "technical_issues", "Please select the technical issue you are experiencing",
                     {{"tech_crash", "Crash or Freeze"}, {"tech_lag", "Lag or Disconnection"}}),
         Frequency(), IncidentDate()});
}

// Uses its own date question because it asks when the content should have arrived, not when
// something happened. The feature is free text over several lines, so the description gives
// examples to guide the answer.
ZendeskForm MissingContentForm() {
    return Form(41943899207441, "Missing Content", "missing_content",
                {Subcategory(41944070409105, "missing_content", "Please select the type of missing content issue",
                             {{"mc_purchases", "Missing content from purchases"},
                              {"mc_rewards", "Missing content from rewards"},
                              {"mc_general", "General content not received"}}),
                 DateQuestion(41942674299153, "missing_content_date", "Approximately when should you have received?"),
                 Described(Question(41943073038993, "missing_content_feature",
                                    "Which in-game feature you're missing content from?", FieldType::MultiLineText),
                           "Type the feature name (for example: Store, Battle Pass, Event rewards, Daily missions).")});
}

// Builds new copies at each call, so a caller may change them freely. A new form must be added
// here before players can choose it.
std::vector<ZendeskForm> OfferedForms() {
    return {AccountForm(),           AccountRestoreForm(), PlayerReportForm(),    GameplayQuestionsForm(),
            BillingAndPaymentForm(), BugReportForm(),      TechnicalIssuesForm(), MissingContentForm()};
}

}  // namespace Dravo::Modules::CustomerSupportModule
