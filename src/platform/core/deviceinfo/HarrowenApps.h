#pragma once

#include "libs/settings/ModuleData.h"

namespace Harrowen::Platform {

/// One of the maker's games.
struct HarrowenApp {
    std::string BundleId, PackageName, ProjectId;
    /// The game opens addresses that begin with one of these.
    std::vector<std::string> UrlSchemes;

    void Describe(Engine::Fields& fields);
};

/// All of them. The lookups give the first that matches, or null.
struct ZorvAppsInfo : Dravo::ModuleData<ZorvAppsInfo> {
    std::vector<HarrowenApp> Apps;

    const HarrowenApp* AppByProjectId(std::string_view id) const;
    const HarrowenApp* AppByBundleId(std::string_view id) const;
    const HarrowenApp* AppByPackageName(std::string_view name) const;
    const HarrowenApp* AppByScheme(std::string_view scheme) const;

    void Describe(Engine::Fields& fields);
};

}  // namespace Harrowen::Platform
