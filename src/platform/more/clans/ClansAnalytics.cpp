#include "platform/more/clans/ClansAnalytics.h"

#include "platform/more/clans/ClanError.h"

namespace Harrowen::Platform::Clans {

void ClansAnalytics::Report(const char* action, AnalyticsParameters parameters, const Result<>& outcome) const {
    if (!analytics) return;
    if (!outcome.IsSuccessful()) parameters["error"] = std::string("Error ") + ErrorOf(outcome.Exception()).what();
    // The service requires it, but the place in the game is unknown.
    if (!parameters.contains("placement")) parameters["placement"] = "";
    const char* end = outcome.IsSuccessful() ? "Succeeded" : "Failed";
    analytics->SendEvent(std::string("Clans:") + action + end, parameters, false);
}

}  // namespace Harrowen::Platform::Clans
