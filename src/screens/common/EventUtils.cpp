#include "screens/common/EventUtils.h"

#include "core/utilities/TextUtils.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance::EventUtils {

static std::string EventText(std::string_view key) {
    return Dravo::LocalizationManager::GetLocalizedStringWithPreprocessing(key,
                                                                           Dravo::LocalizationPreprocess::AllUpperCase);
}

std::string GetJetRushTagText(const std::optional<JetRushConfig>& jetRush, bool hasLineBreak, bool hasOffText,
                              int offTextSize) {
    if (!jetRush || !jetRush->IsAvailable()) return EventText("expired");
    const std::string off = hasOffText ? TextUtils::SetSize("OFF", offTextSize) : "";
    std::string text;
    const auto add = [&](int percentage, const char* icon) {
        if (percentage <= 0) return;
        if (!text.empty()) text += hasLineBreak ? "\n" : " ";
        text += TextUtils::GetIconMesh(icon) + " " + std::to_string(percentage) + "% " + off;
    };
    add(jetRush->metadata.TimeReductionPercentage(), TextUtils::IconTimeBoost);
    add(jetRush->metadata.CostDiscountPercentage(), TextUtils::IconSoft);
    return text;
}

std::string GetCompactJetRushTagText(const std::optional<JetRushConfig>& jetRush) {
    if (!jetRush || !jetRush->IsAvailable()) return EventText("expired");
    std::string icons;
    if (jetRush->metadata.TimeReductionPercentage() > 0) icons += TextUtils::GetIconMesh(TextUtils::IconTimeBoost);
    if (jetRush->metadata.CostDiscountPercentage() > 0) icons += TextUtils::GetIconMesh(TextUtils::IconSoft);
    return icons + EventText("jetRushTitle");
}

}  // namespace Stratolance::EventUtils
