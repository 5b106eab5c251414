#include "platform/services/popups/AnalyticsEvents.h"

#include "engine/base/Text.h"

namespace Harrowen::Platform::Popups {

void AnalyticsController::SendEvent(const std::string& name, AnalyticsParameters parameters) const {
    parameters[EventParamKey::Language] = CurrentLanguage;
    parameters[EventParamKey::SdkVersion] = SDKVersion;
    parameters[EventParamKey::Renderer] = CurrentChosenRenderer;
    for (auto& [key, value] : parameters) {
        if (Engine::Trim(value).empty()) value = "null-" + key;
    }
    handler.SendEvent(name, parameters);
}

}  // namespace Harrowen::Platform::Popups
