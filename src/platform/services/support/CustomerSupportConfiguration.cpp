#include "platform/services/support/CustomerSupportConfiguration.h"

#include "platform/core/networking/PlatformServiceHosts.h"

namespace Dravo::Modules::CustomerSupportModule {
namespace {
const Engine::WorldLocal<std::string> ownService;
}

std::string CustomerSupportConfiguration::Url() const {
    return Harrowen::Platform::ServiceUrl(address == OwnAddress && !ownService->empty() ? *ownService : address, {});
}

std::string CustomerSupportConfiguration::ReportsUrl() const {
    return reportsAddress.empty() ? Url() : Harrowen::Platform::ServiceUrl(reportsAddress, {});
}

void CustomerSupportConfiguration::SetService(std::string url) {
    *ownService = std::move(url);
}

}  // namespace Dravo::Modules::CustomerSupportModule
