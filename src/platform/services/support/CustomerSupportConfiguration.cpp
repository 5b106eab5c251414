#include "platform/services/support/CustomerSupportConfiguration.h"

namespace Dravo::Modules::CustomerSupportModule {
namespace {
const Engine::WorldLocal<std::string> ownService;
}

std::string CustomerSupportConfiguration::Url() const {
    return address == OwnAddress && !ownService->empty() ? *ownService : address;
}

void CustomerSupportConfiguration::SetService(std::string url) {
    *ownService = std::move(url);
}

}  // namespace Dravo::Modules::CustomerSupportModule
