#include "platform/services/support/CustomerSupportConfiguration.h"

#include "libs/installation/PlayerProfile.h"
#include "platform/core/networking/PlatformServiceHosts.h"

namespace Dravo::Modules::CustomerSupportModule {
namespace {
struct Service {
    std::string url;
    bool isPlayersOwn = false;
};
const Engine::WorldLocal<Service> service;
}  // namespace

std::string CustomerSupportConfiguration::Url() const {
    return Harrowen::Platform::ServiceUrl(UsesService() ? service->url : address, {});
}

std::string CustomerSupportConfiguration::ReportsUrl() const {
    return reportsAddress.empty() ? Url() : Harrowen::Platform::ServiceUrl(reportsAddress, {});
}

void CustomerSupportConfiguration::SetService(std::string url, bool isPlayersOwn) {
    *service = {std::move(url), isPlayersOwn};
}

std::string CustomerSupportConfiguration::GameServer() const {
    if (!UsesService()) return {};
    // The address of a server can change, and servers in two homes can have the same one, but each has its own
    // accounts. On the player's own server, the id is still that of the last account until the login.
    return service->isPlayersOwn ? "own" : PlayerProfile::PlayerId();
}

bool CustomerSupportConfiguration::UsesService() const {
    return address == OwnAddress && !service->url.empty();
}

bool CustomerSupportConfiguration::KeepsTickets() const {
    return UsesService() && service->isPlayersOwn;
}

}  // namespace Dravo::Modules::CustomerSupportModule
