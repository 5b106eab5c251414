#pragma once

#include "libs/settings/ModuleData.h"

namespace Harrowen::Platform {

/// Identifiers of one of the studio's games, to find out whether it is installed on the device.
struct HarrowenApp {
    std::string BundleId, PackageName, ProjectId;
    /// Schemes of the URLs that open the game.
    std::vector<std::string> UrlSchemes;

    void Describe(Engine::Fields& fields);
};

/// All of the studio's games. The lookups return the first match, or null.
struct ZorvAppsInfo : Dravo::ModuleData<ZorvAppsInfo> {
    std::vector<HarrowenApp> Apps;

    const HarrowenApp* AppByProjectId(std::string_view id) const;
    const HarrowenApp* AppByBundleId(std::string_view id) const;
    const HarrowenApp* AppByPackageName(std::string_view name) const;
    const HarrowenApp* AppByScheme(std::string_view scheme) const;

    void Describe(Engine::Fields& fields);
};

}  // namespace Harrowen::Platform
