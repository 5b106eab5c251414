#pragma once

#include "engine/ui/Control.h"
#include "metagame/reports/ReportInfo.h"
#include "screens/common/TopBarViewController.h"

namespace Stratolance {

/// Returns the reasons that the player can choose from. platformModule is true if reports go to the platform instead of
/// the metagame server; the platform has its own list of reasons.
std::vector<ReportOption> GetReportOptions(ReportInfo::ReportType reportType, bool platformModule);

class ReportView final : public RegularView {
public:
    Engine::Ref<Engine::Button> backButton, reportButton, backdrop;
    Engine::Ref<Engine::Toggle> disclaimerToggle;
    Engine::Ref<Engine::InputField> reportDescriptionInput, reporterEmailInput;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Setup(const ReportInfo& reportInfo, bool platformModule, int minDescriptionLength, int maxDescriptionLength);
    /// Returns None if the player hasn't chosen an option yet.
    ReportOption ChosenOption() const;
    void ShowLength(int length, int limit);
    void ShowSending(bool sending) { sendingText->Owner().SetActive(sending); }

    /// Raised when the player chooses another option.
    Engine::Event<> OnOptionChange;

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Entity> reportSquadronTitle, reportPlayerTitle, reporterEmailField, groomingDisclaimer;
    Engine::Ref<Engine::ToggleGroup> reportOptions;
    Engine::Ref<Engine::Toggle> reportToggleTemplate;
    Engine::Ref<Engine::Text> characterCountLabel, sendingText;
    std::vector<std::pair<Engine::Toggle*, ReportOption>> toggles;
    Engine::Subscriptions choices;
};

/// Popup in which the player says why they report a player or a clan, and sends the report.
class ReportViewController final : public ViewControllerImplementation<ReportView>, ScreenServices {
public:
    static constexpr int MinDescriptionLength = 15, MaxDescriptionLength = 250;

    ReportViewController(const ScreenServices& services, ReportInfo reportInfo)
        : ScreenServices(services), reportInfo(std::move(reportInfo)) {}

private:
    void Present() override;
    void UpdateReportButton();
    void HandleReportClick();
    void SetProcessing(bool processing);
    void ShowSuccess();
    void ShowError();

    ReportInfo reportInfo;
    bool processingRequest = false;
};

}  // namespace Stratolance
