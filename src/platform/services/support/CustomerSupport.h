#pragma once

#include <memory>

#include "platform/services/support/Reports.h"
#include "platform/services/support/SupportProvider.h"

namespace Dravo::Modules::CustomerSupportModule {

/// The way to those who help players. Each time it tells them anew who asks and on what device.
class CustomerSupport {
public:
    /// As this installation has it.
    CustomerSupport();
    explicit CustomerSupport(std::unique_ptr<ICustomerSupportProvider> provider);

    Engine::Event<> OnInitializedSuccess, OnInitializedFailed;
    void Initialize() { provider->Initialize(); }
    /// Whether there is any help.
    bool Initialized() const { return provider->Initialized(); }

    void ShowHelpCenter() { Provider().ShowHelpCenter(); }
    void ShowHelpCenterSection(int64_t sectionId) { Provider().ShowHelpCenterSection(sectionId); }
    void ShowHelpCenterArticle(int64_t articleId) { Provider().ShowHelpCenterArticle(articleId); }
    /// A new ticket, for which the player chooses a category.
    void ShowSupport() { Provider().ShowSupport(); }
    /// The tags say what it is about.
    void CreateAndShowTicket(const std::vector<std::string>& tags) { Provider().CreateAndShowTicket(tags); }
    void CreateAndShowTicket(const ZendeskForm& form, const std::vector<std::string>& tags) {
        Provider().CreateAndShowTicket(form, tags);
    }
    /// The player is needed below. What he has written to the support is there when he comes back.
    void Close() { provider->Close(); }

    /// The callback, which may be empty, hears whether it was accepted.
    static void SubmitReport(const IReport& report, std::function<void(bool accepted)> callback) {
        HelpdeskProxyAPI::SubmitReport(report, std::move(callback));
    }

private:
    /// That knows the latest facts.
    ICustomerSupportProvider& Provider();

    std::unique_ptr<ICustomerSupportProvider> provider;
    Engine::Subscriptions subscriptions;
};

}  // namespace Dravo::Modules::CustomerSupportModule
