/*
 * Runs the form for reporting a player or a squadron. Setup builds one toggle for each reason that
 * fits the report, and Present connects the inputs so that every change leads to
 * UpdateReportButton. That method stores the chosen reason in reportInfo and allows sending only
 * when the form is complete. HandleReportClick sends the report and blocks further ones until the
 * answer arrives. Success shows a notice and then closes the form, while a failure leaves it open
 * for another try.
 */
#include "screens/reports/ReportViewController.h"

#include "core/audio/FeedbackManager.h"
#include "data/RemoteConfigCollection.h"
#include "data/game/PlayerReportData.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Text.h"
#include "libs/localization/CapitalText.h"
#include "metagame/reports/MetagameReportsRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"

namespace Stratolance {

using Dravo::LocalizationManager;

const Engine::RegisterComponents<ReportView> registered;

// The platform's module takes precedence over the type of report: its list is the same for players
// and squadrons, and has no Other. The toggles appear in the order of the returned list.
std::vector<ReportOption> GetReportOptions(ReportInfo::ReportType reportType, bool platformModule) {
    using enum ReportOption;
    if (platformModule) {
        return {InappropriateUserName, Harassment, HateSpeech, ThreatToLifeOrWellbeing, ThreatToAMinor, SexualContent,
                CheatsOrHacks,         Spam,       Doxxing};
    }
    if (reportType == ReportInfo::ReportType::Player) {
        return {InappropriateUserName,
                Harassment,
                HateSpeech,
                SuicideAndSelfInjury,
                ChildSexualExploitationOrGrooming,
                SexualContent,
                AccountSharing,
                Spam,
                Other};
    }
    // All remaining types share one list, in which only the kind of name differs.
    const bool clan = reportType == ReportInfo::ReportType::Squadron;
    return {clan ? InappropriateSquadronName : InappropriateUserName,
            Harassment,
            HateSpeech,
            ThreatToLifeOrWellbeing,
            ThreatToAMinor,
            SexualContent,
            CheatsOrHacks,
            Spam,
            Other};
}

void ReportView::Describe(Engine::Fields& fields) {
    fields("backButton", backButton)("reportButton", reportButton)("backdrop", backdrop);
    fields("disclaimerToggle", disclaimerToggle)("reportDescriptionInput", reportDescriptionInput);
    fields("reporterEmailInput", reporterEmailInput)("reporterEmailField", reporterEmailField);
    fields("reportSquadronTitle", reportSquadronTitle)("reportPlayerTitle", reportPlayerTitle);
    fields("groomingDisclaimer", groomingDisclaimer)("reportOptions", reportOptions);
    fields("reportToggleTemplate", reportToggleTemplate)("characterCountLabel", characterCountLabel);
    fields("sendingText", sendingText);
}

// Call it once per view, because each call adds another set of toggles. The email field depends on
// the platform's module alone, and the grooming disclaimer on the type of report alone.
void ReportView::Setup(const ReportInfo& reportInfo, bool platformModule, int minDescriptionLength,
                       int maxDescriptionLength) {
    const bool clan = reportInfo.reportType == ReportInfo::ReportType::Squadron;
    reporterEmailField->SetActive(platformModule);
    reportSquadronTitle->SetActive(clan);
    reportPlayerTitle->SetActive(!clan);
    groomingDisclaimer->SetActive(reportInfo.reportType == ReportInfo::ReportType::Player);
    for (const ReportOption option : GetReportOptions(reportInfo.reportType, platformModule)) {
        auto& toggle = AddRow(*reportToggleTemplate, reportOptions->Owner());
        // The text's key comes from the name of the enum value, so Spam gives reportOptionSpam.
        // Renaming a value needs a matching change to the localized texts.
        toggle.SetCaption(
            LocalizationManager::GetLocalizedString("reportOption" + std::string(Engine::EnumName(option))));
        toggle.SetGroup(reportOptions.Get());
        toggles.emplace_back(&toggle, option);
        // Ignores the toggle's new value, because ChosenOption reads the state of all toggles
        // anyway.
        choices += toggle.OnValueChanged.Subscribe([this](bool) {
            FeedbackManager::PlayGeneralToggleSwitch();
            OnOptionChange();
        });
    }
    reportDescriptionInput->SetCharacterLimit(maxDescriptionLength);
    reportDescriptionInput->SetMultiline(true);
    reportDescriptionInput->SetPlaceholder(
        LocalizationManager::GetLocalizedString("reportMandatoryDescription", minDescriptionLength));
    // Nothing has been typed yet, so no event would fill in the counter. With a limit of 500 it
    // starts as 0/500.
    ShowLength(0, maxDescriptionLength);
}

// Returns the first toggle that is on. None means that nothing is chosen, which keeps the report
// button disabled.
ReportOption ReportView::ChosenOption() const {
    for (auto& [toggle, option] : toggles) {
        if (toggle->IsOn()) return option;
    }
    return ReportOption::None;
}

void ReportView::ShowLength(int length, int limit) {
    characterCountLabel->SetText(std::to_string(length) + "/" + std::to_string(limit));
}

void ReportViewController::Present() {
    view->Setup(reportInfo, configs.PlayerReportData().ShouldUsePlatformReportModule(), MinDescriptionLength,
                MaxDescriptionLength);
    CloseOnClick({view->backButton});
    subscriptions += view->reportButton->OnClick.Subscribe([this] { HandleReportClick(); });
    subscriptions += view->OnOptionChange.Subscribe([this] { UpdateReportButton(); });
    subscriptions += view->disclaimerToggle->OnValueChanged.Subscribe([this](bool) {
        FeedbackManager::PlayGeneralToggleSwitch();
        UpdateReportButton();
    });
    subscriptions += view->reportDescriptionInput->OnValueChanged.Subscribe([this](const std::string& typed) {
        // Counts UTF-16 units, as UpdateReportButton does, so the counter and the minimum agree.
        // An emoji outside the basic plane counts as two.
        view->ShowLength(int(Engine::Utf16Length(typed)), MaxDescriptionLength);
        UpdateReportButton();
    });
    // Sets the button's first state, since none of the events above has been raised yet.
    UpdateReportButton();
}

// Must run after every change to the form, because it also writes the chosen option that
// CreateReport sends. The minimum length is inclusive: if it is 20, the button stays disabled at
// 19 and can be used at 20.
void ReportViewController::UpdateReportButton() {
    const int length = int(Engine::Utf16Length(view->reportDescriptionInput->GetText()));
    reportInfo.reportOption = view->ChosenOption();
    view->reportButton->SetInteractable(!processingRequest && reportInfo.reportOption != ReportOption::None &&
                                        view->disclaimerToggle->IsOn() && length >= MinDescriptionLength);
}

void ReportViewController::SetProcessing(bool processing) {
    // Set before UpdateReportButton, which reads it to disable the button during a request.
    processingRequest = processing;
    view->ShowSending(processing);
    UpdateReportButton();
}

void ReportViewController::HandleReportClick() {
    if (processingRequest) return;
    SetProcessing(true);
    // Both callbacks use this and the answer may come after the form was closed, which is why they
    // are wrapped in WhileAlive. Each ends the processing state first, so the form can be used
    // again after a failure.
    const OnSuccess<> success = WhileAlive([this] {
        SetProcessing(false);
        ShowSuccess();
    });
    const OnFailure failure = WhileAlive([this](const MetagameError&) {
        SetProcessing(false);
        ShowError();
    });
    requestors->reports->CreateReport(reportInfo, view->reportDescriptionInput->GetText(),
                                      view->reporterEmailInput->GetText(), success, failure);
}

void ReportViewController::ShowSuccess() {
    const bool clan = reportInfo.reportType == ReportInfo::ReportType::Squadron;
    // Tags are removed from the names, so that markup in them can't change how the notice looks.
    // The space before the squadron's tag is part of the argument, so a player's name isn't
    // followed by a stray one.
    const std::string text = LocalizationManager::GetLocalizedString(
        "reportReceived", Engine::WithoutTags(clan ? reportInfo.squadronName : reportInfo.playerName),
        clan ? " " + Engine::WithoutTags(reportInfo.squadronTag) : "");
    PresentViewController(factory.CreateNoticePopup({CapitalText("reportReported"), text}));
    // The notice must be presented first. Otherwise the wait would find no open view and the form
    // could close without it.
    view->StartRoutine(WaitUntilNoViewIsPresented([this] { Close(); }));
}

void ReportViewController::ShowError() {
    PresentViewController(factory.CreateNoticePopup({LocalizationManager::GetLocalizedString("serverErrorTitle"),
                                                     LocalizationManager::GetLocalizedString("serverErrorMessage")}));
}

}  // namespace Stratolance
