/*
 * Works out which help desk and report service to use, from the settings and the current world's
 * game server.
 */
#include "platform/services/support/CustomerSupportConfiguration.h"

#include "platform/core/networking/PlatformServiceHosts.h"

namespace Dravo::Modules::CustomerSupportModule {
namespace {
struct Service {
    std::string url;
    bool isPlayersOwn = false;
    std::string gameServer;
};
const Engine::WorldLocal<Service> service;
}  // namespace

std::string CustomerSupportConfiguration::Url() const {
    return Harrowen::Platform::ServiceUrl(UsesService() ? service->url : address, {});
}

std::string CustomerSupportConfiguration::ReportsUrl() const {
    // Without an address of its own, the report service follows the help desk, including one set
    // by SetService().
    return reportsAddress.empty() ? Url() : Harrowen::Platform::ServiceUrl(reportsAddress, {});
}

void CustomerSupportConfiguration::SetService(std::string url, bool isPlayersOwn, std::string gameServer) {
    *service = {std::move(url), isPlayersOwn, std::move(gameServer)};
}

std::string CustomerSupportConfiguration::GameServer() const {
    if (!UsesService()) return {};
    // The prefix keeps other servers apart from OwnServer: a server named "own" gives "other own".
    return service->isPlayersOwn ? OwnServer : "other " + service->gameServer;
}

bool CustomerSupportConfiguration::UsesService() const {
    // A configured address wins over the game server's; the latter counts only while the default
    // is unchanged.
    return address == OwnAddress && !service->url.empty();
}

bool CustomerSupportConfiguration::KeepsTickets() const {
    return UsesService() && service->isPlayersOwn;
}

}  // namespace Dravo::Modules::CustomerSupportModule
