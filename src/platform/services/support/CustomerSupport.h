#pragma once

#include <memory>

#include "platform/services/support/Reports.h"
#include "platform/services/support/SupportProvider.h"

namespace Dravo::Modules::CustomerSupportModule {

/// Gives players access to customer support. Sends current information about the player and the device with each
/// request.
class CustomerSupport {
public:
    /// Chooses the provider according to CustomerSupportConfiguration.
    CustomerSupport();
    explicit CustomerSupport(std::unique_ptr<ICustomerSupportProvider> provider);

    Engine::Event<> OnInitializedSuccess, OnInitializedFailed;
    void Initialize() { provider->Initialize(); }
    /// Whether support is available.
    bool Initialized() const { return provider->Initialized(); }

    void ShowHelpCenter() { Provider().ShowHelpCenter(); }
    void ShowHelpCenterSection(int64_t sectionId) { Provider().ShowHelpCenterSection(sectionId); }
    void ShowHelpCenterArticle(int64_t articleId) { Provider().ShowHelpCenterArticle(articleId); }
    /// Opens a new ticket, for which the player chooses a category.
    void ShowSupport() { Provider().ShowSupport(); }
    /// Opens a new ticket. The tags describe what it is about.
    void CreateAndShowTicket(const std::vector<std::string>& tags) { Provider().CreateAndShowTicket(tags); }
    void CreateAndShowTicket(const ZendeskForm& form, const std::vector<std::string>& tags) {
        Provider().CreateAndShowTicket(form, tags);
    }
    /// Closes the support window, for example when a match begins. The player's unsent message is kept for the next
    /// time.
    void Close() { provider->Close(); }

    /// Sends a report. The callback may be empty.
    static void SubmitReport(const IReport& report, std::function<void(bool accepted)> callback) {
        HelpdeskProxyAPI::SubmitReport(report, std::move(callback));
    }

private:
    /// Updates the provider's metadata before returning it.
    ICustomerSupportProvider& Provider();

    std::unique_ptr<ICustomerSupportProvider> provider;
    Engine::Subscriptions subscriptions;
};

}  // namespace Dravo::Modules::CustomerSupportModule
