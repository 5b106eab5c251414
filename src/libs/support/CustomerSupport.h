#pragma once

#include <memory>

#include "libs/support/Reports.h"
#include "libs/support/SupportProvider.h"

namespace Dravo::Modules::CustomerSupportModule {

/// The way to those who help players. Each time it tells them anew who asks and on what device.
class CustomerSupport {
public:
    /// As this installation has it.
    CustomerSupport();
    explicit CustomerSupport(std::unique_ptr<ICustomerSupportProvider> provider, HelpdeskProxyAPI reportApi = {{}, {}})
        : provider(std::move(provider)), reportApi(std::move(reportApi)) {}

    /// Whether there is any help.
    bool Initialized() const { return provider->Initialized(); }
    void ShowHelpCenter() { Provider().ShowHelpCenter(); }
    void ShowHelpCenterSection(int64_t sectionId) { Provider().ShowHelpCenterSection(sectionId); }
    void ShowHelpCenterArticle(int64_t articleId) { Provider().ShowHelpCenterArticle(articleId); }
    void ShowSupport() { Provider().ShowSupport(); }
    void CreateAndShowTicket(const std::vector<std::string>& tags) { Provider().CreateAndShowTicket(tags); }

    /// The callback, which may be empty, hears whether it was accepted.
    void SubmitReport(const IReport& report, std::function<void(bool accepted)> callback) {
        reportApi.SubmitReport(report, std::move(callback));
    }

    /// As of now.
    static Metadata GetMetadata();

private:
    /// That knows the latest facts.
    ICustomerSupportProvider& Provider();

    std::unique_ptr<ICustomerSupportProvider> provider;
    HelpdeskProxyAPI reportApi;
};

}  // namespace Dravo::Modules::CustomerSupportModule
