/*
 * Chooses a support provider, passes its start events on to the game and refreshes its metadata
 * before support pages or tickets are shown.
 */
#include "platform/services/support/CustomerSupport.h"

#include "engine/device/Device.h"
#include "platform/services/support/CustomerSupportConfiguration.h"
#include "platform/services/support/CustomerSupportLogger.h"
#include "platform/services/support/ZendeskSupportProvider.h"

namespace Dravo::Modules::CustomerSupportModule {

// A configured help site alone decides for the web page, whatever the platform is.
static std::unique_ptr<ICustomerSupportProvider> CreateCustomerSupportProvider() {
    const std::string& helpSite = CustomerSupportConfiguration::Data().helpSite;
    if (!helpSite.empty()) {
        CustomerSupportLogger::LogToConsole(
            "Customer support module initialized via url only (non supported platform)");
        return std::make_unique<UrlSupportProvider>(helpSite);
    }
    CustomerSupportLogger::LogToConsole("Customer support module initialized successfully");
    return std::make_unique<ZendeskSupportProvider>();
}

void UrlSupportProvider::OpenUrl() const {
    Engine::Device::Current().OpenUrl(url);
}

CustomerSupport::CustomerSupport() : CustomerSupport(CreateCustomerSupportProvider()) {}

CustomerSupport::CustomerSupport(std::unique_ptr<ICustomerSupportProvider> newProvider)
    : provider(std::move(newProvider)) {
    // The handlers hold this, so the object must stay at its address. The subscriptions are
    // declared after the provider and are therefore destroyed before it.
    subscriptions += provider->OnInitializedSuccess.Subscribe([this] { OnInitializedSuccess(); });
    subscriptions += provider->OnInitializedFailed.Subscribe([this] { OnInitializedFailed(); });
}

ICustomerSupportProvider& CustomerSupport::Provider() {
    // Current values replace those set by an earlier call, while fields that only the provider has
    // are kept.
    provider->SetMetadata(GetMetadata(provider->GetMetadata()));
    return *provider;
}

}  // namespace Dravo::Modules::CustomerSupportModule
