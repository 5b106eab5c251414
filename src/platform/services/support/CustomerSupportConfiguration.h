#pragma once

#include "libs/settings/ModuleData.h"

namespace Dravo::Modules::CustomerSupportModule {

/// Settings for customer support. appId and clientId identify the game at the help desk.
struct CustomerSupportConfiguration : ModuleData<CustomerSupportConfiguration> {
    std::string appId, clientId;
    /// Address of the help desk. By default, this is a help desk on this machine: the one built into the game or, if
    /// there is none, the program platform_services.
    std::string address = OwnAddress;
    /// Address and key of the service that receives reports about players. If the address is empty, the help desk
    /// receives them. Never log the key.
    std::string reportsAddress, reportsApiKey;
    /// Web page that is opened instead of the help desk. Empty to use the help desk.
    std::string helpSite;
    bool userCanResetAnonymousIdentity = true;

    /// Returns the address of the help desk, without a slash at the end. ReportsUrl() returns the address of the
    /// service for reports.
    std::string Url() const;
    std::string ReportsUrl() const;
    /// Sets the address of the help desk that comes with the game server, for the current world. Pass true if that
    /// server belongs to the player alone, so that nobody else will read their tickets. For any other server, pass a
    /// text that identifies it even if its address changes. Without it, tickets for one of them may go to another.
    static void SetService(std::string url, bool isPlayersOwn = false, std::string gameServer = {});
    /// Identifies the game server to which the help desk belongs: OwnServer, or another text for any other server.
    /// Empty if it belongs to none.
    std::string GameServer() const;
    static constexpr const char* OwnServer = "own";
    /// True if tickets stay on the player's machine.
    bool KeepsTickets() const;

    void Describe(Engine::Fields& fields) {
        fields("appId", appId)("clientId", clientId)("address", address)("reportsAddress", reportsAddress);
        fields("reportsApiKey", reportsApiKey)("helpSite", helpSite);
        fields("userCanResetAnonymousIdentity", userCanResetAnonymousIdentity);
    }

private:
    bool UsesService() const;

    static constexpr const char* OwnAddress = "http://support.localhost:9100";
};

}  // namespace Dravo::Modules::CustomerSupportModule
