#pragma once

#include "libs/settings/ModuleData.h"

namespace Dravo::Modules::CustomerSupportModule {

/// Where the help desk is and how the game is known there.
struct CustomerSupportConfiguration : ModuleData<CustomerSupportConfiguration> {
    std::string appId, clientId;
    /// By default the one on this machine: the game's own where it serves one, else that of platform_services.
    std::string address = OwnAddress;
    /// Of those who check reports of players; empty: the help desk's. The key opens it and is never logged.
    std::string reportsAddress, reportsApiKey;
    /// A page of the web that takes the place of all this.
    std::string helpSite;
    bool userCanResetAnonymousIdentity = true;

    /// Without a slash at its end, as the next one.
    std::string Url() const;
    std::string ReportsUrl() const;
    /// The game's own in the current world.
    static void SetService(std::string url);

    void Describe(Engine::Fields& fields) {
        fields("appId", appId)("clientId", clientId)("address", address)("reportsAddress", reportsAddress);
        fields("reportsApiKey", reportsApiKey)("helpSite", helpSite);
        fields("userCanResetAnonymousIdentity", userCanResetAnonymousIdentity);
    }

private:
    static constexpr const char* OwnAddress = "http://support.localhost:9100";
};

}  // namespace Dravo::Modules::CustomerSupportModule
