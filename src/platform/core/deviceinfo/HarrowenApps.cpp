#include "platform/core/deviceinfo/HarrowenApps.h"

#include <algorithm>

namespace Harrowen::Platform {
namespace {

template <class Matches>
const HarrowenApp* FirstApp(const std::vector<HarrowenApp>& apps, Matches matches) {
    const auto found = std::ranges::find_if(apps, matches);
    return found == apps.end() ? nullptr : &*found;
}

}  // namespace

const HarrowenApp* ZorvAppsInfo::AppByProjectId(std::string_view id) const {
    return FirstApp(Apps, [id](const HarrowenApp& app) { return app.ProjectId == id; });
}
const HarrowenApp* ZorvAppsInfo::AppByBundleId(std::string_view id) const {
    return FirstApp(Apps, [id](const HarrowenApp& app) { return app.BundleId == id; });
}
const HarrowenApp* ZorvAppsInfo::AppByPackageName(std::string_view name) const {
    return FirstApp(Apps, [name](const HarrowenApp& app) { return app.PackageName == name; });
}
const HarrowenApp* ZorvAppsInfo::AppByScheme(std::string_view scheme) const {
    return FirstApp(Apps, [scheme](const HarrowenApp& app) { return std::ranges::count(app.UrlSchemes, scheme) > 0; });
}

void HarrowenApp::Describe(Engine::Fields& fields) {
    fields("BundleId", BundleId)("PackageName", PackageName)("ProjectId", ProjectId)("UrlSchemes", UrlSchemes);
}
void ZorvAppsInfo::Describe(Engine::Fields& fields) {
    fields.As<Dravo::WholeList<HarrowenApp>>("Apps", Apps);
}

}  // namespace Harrowen::Platform
