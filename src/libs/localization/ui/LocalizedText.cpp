/*
 * Passes the component's key and parameters to the Localizer whenever it is enabled or started,
 * gets parameters, or hears that texts were loaded or the language changed.
 */
#include "libs/localization/ui/LocalizedText.h"

#include "engine/base/Text.h"
#include "libs/localization/ui/Localizer.h"

namespace Dravo {

const Engine::RegisterComponents<LocalizedText> registered;

void LocalizedText::SetParameters(const std::vector<std::string>& more) {
    parameters.insert(parameters.end(), more.begin(), more.end());
    UpdateTextContent();
}

void LocalizedText::UpdateTextContent() {
    // Without a manager the widget keeps its text until a later call or message.
    if (Engine::Trim(key).empty() || !LocalizationManager::Instance()) return;
    // The arguments refer to the strings in `parameters`, which stay unchanged during this call.
    Localizer::ApplyLocalization(
        Owner(),
        LocalizationArguments{key, preprocess, std::vector<Engine::FormatValue>(parameters.begin(), parameters.end())});
}

void LocalizedText::OnMessage(std::string_view name, const Engine::Json&) {
    if (name == "OnLocalizationManagerStringsLoaded" || name == "OnLocalizationManagerLanguageChanged") {
        UpdateTextContent();
    }
}

}  // namespace Dravo
