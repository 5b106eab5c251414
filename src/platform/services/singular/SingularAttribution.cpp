/*
 * Turns attribution reports into source, campaign and creative and keeps the latest report in the
 * preferences. LoadFromPrefs and OnDataReceived both go through Parse, so a stored report is read
 * by the same rules as a fresh one. Parse builds a new value before the current one is touched, so
 * a report that isn't an object is passed to Fail without changing the attribution.
 */
#include "platform/services/singular/SingularAttribution.h"

#include "engine/base/Preferences.h"
#include "engine/world/World.h"

namespace Harrowen::Platform {
namespace {

constexpr const char* RawDataKey = "Singular_Attribution_RawData";

/// Returns the first of the members that is a text. Empty if none is.
std::string FirstText(const Engine::Json& report, std::initializer_list<const char*> keys) {
    // The order of the keys is their priority. A null or a number is passed over, but an empty
    // text counts as found.
    for (const char* key : keys) {
        const auto member = report.find(key);
        if (member != report.end() && member->is_string()) return member->get<std::string>();
    }
    return {};
}

}  // namespace

SingularAttribution::Attribution SingularAttribution::Parse(const Engine::Json& report) {
    if (!report.is_object()) throw Engine::JsonError("the attribution isn't an object");
    Attribution attribution{FirstText(report, {"network"}),
                            FirstText(report, {"campaign_name", "campaign", "campaign_id"}),
                            FirstText(report, {"creative", "creative_id"}), Engine::JsonText(report)};
    const std::string passthrough = FirstText(report, {"passthrough"});
    // The passthrough overrules what was read above: "campaign_spring" sets the campaign to
    // "spring". At most one of the three values is replaced, and a text without a known prefix
    // changes nothing.
    for (const auto& [prefix, value] : {std::pair<std::string_view, std::string*>("creative_", &attribution.creative),
                                        {"campaign_", &attribution.campaign},
                                        {"source_", &attribution.source}}) {
        if (!passthrough.starts_with(prefix)) continue;
        *value = passthrough.substr(prefix.size());
        break;
    }
    return attribution;
}

void SingularAttribution::LoadFromPrefs() {
    const std::string stored = Engine::World::Current().GetPreferences().GetString(RawDataKey);
    if (stored.empty()) return;
    try {
        attribution = Parse(Engine::ParseJson(stored));
        // Keeps the stored text exactly, as OnDataReceived compares the raw text too.
        attribution.raw = stored;
        logger.LogInfo(Engine::Format("Loaded stored attribution data - Campaign: {0}, Source: {1}, Creative: {2}",
                                      attribution.campaign, attribution.source, attribution.creative));
    } catch (const Engine::JsonError& error) {
        Fail("Error parsing stored attribution data: ", "parsing_stored_data", error);
    }
}

void SingularAttribution::OnDataReceived(const Engine::Json& report) {
    Attribution next;
    try {
        next = Parse(report);
    } catch (const Engine::JsonError& error) {
        return Fail("Error processing attribution data: ", "processing_received_data", error);
    }
    std::string lines;
    for (const auto& [key, value] : report.items())
        lines += Engine::Format("  {0}: {1}\n", key, Engine::JsonText(value));
    logger.LogInfo("Attribution data received:\n" + lines);
    // Must come before the move below. The raw text is part of the comparison, so a change in a
    // member that Parse doesn't pick out counts as new too.
    const bool isNew = next != attribution;
    attribution = std::move(next);
    Engine::Preferences& store = Engine::World::Current().GetPreferences();
    store.SetString(RawDataKey, attribution.raw);
    store.Save();
    // Raised after storing, so that listeners find the new attribution in the getters and the
    // preferences.
    if (isNew) AttributionChanged.Raise();
    analytics.SendAttributionReceivedEvent(attribution.campaign, attribution.source, attribution.creative,
                                           attribution.raw);
}

void SingularAttribution::Fail(const char* what, const char* type, const std::exception& error) const {
    logger.LogError(what + Engine::ExceptionText(error));
    analytics.SendAttributionFailedEvent(error, type);
}

}  // namespace Harrowen::Platform
