#pragma once

#include <functional>

#include "libs/analytics/Analytics.h"
#include "platform/services/support/SupportProvider.h"
#include "platform/services/support/desk/HelpDeskWindow.h"

namespace Dravo::Modules::CustomerSupportModule {

/// Shows the help desk inside the game, and sends an analytics event about each step. Also works without a network:
/// tickets are then sent later.
class ZendeskSupportProvider final : public ICustomerSupportProvider {
public:
    ~ZendeskSupportProvider() override;

    bool Initialized() const override { return status == InitialisationStatus::Initialised; }
    /// Call this only once. Also sends the tickets that are left from earlier runs.
    void Initialize() override;
    Metadata GetMetadata() const override;
    void SetMetadata(const Metadata& metadata) override;
    void ShowHelpCenter() override { OpenHelpCenter(0); }
    void ShowHelpCenterSection(int64_t sectionId) override { OpenHelpCenter(sectionId); }
    void ShowHelpCenterArticle(int64_t articleId) override { OpenHelpCenter(articleId); }
    void ShowSupport() override;
    void CreateAndShowTicket(const std::vector<std::string>& tags) override;
    void CreateAndShowTicket(const ZendeskForm& form, const std::vector<std::string>& tags) override;
    void Close() override;

private:
    enum class InitialisationStatus : uint8_t { NotInitialised, Initialised, Failed };
    /// Log lines and analytics events for one kind of request.
    struct Operation {
        const char *request, *requestEvent, *failure, *failureEvent;
    };
    static const Operation OpenHelpCenterWindow, OpenSupportWindow, PassMetadata;

    void OpenHelpCenter(int64_t sectionOrArticle);
    void Run(const Operation& operation, const std::function<void(HelpDeskWindow&)>& action);
    /// Returns the window, and creates it at the first call.
    HelpDeskWindow& Window();
    void OnPageShown(HelpDeskWindow::Page page, bool visible) const;

    static void Report(const std::string& line, const char* eventId, AnalyticsParameters parameters = {});
    static void ReportFailure(const std::string& line, const char* eventId, const std::string& error = {},
                              AnalyticsParameters parameters = {});
    static void ReportEnd();

    InitialisationStatus status = InitialisationStatus::NotInitialised;
    /// Kept when the scene changes.
    Engine::Ref<HelpDesk> desk;
    Engine::Ref<HelpDeskWindow> window;
    Engine::Subscriptions subscriptions;
};

}  // namespace Dravo::Modules::CustomerSupportModule
