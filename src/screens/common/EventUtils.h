#pragma once

#include <string>

#include "data/events/EventsData.h"

/// How running events are announced on buttons and tabs. Their texts hold pictures.
namespace Stratolance::EventUtils {

/// What the jet rush takes off times and prices: "30% OFF"…
std::string GetJetRushTagText(const std::optional<JetRushConfig>& jetRush, bool hasLineBreak, bool hasOffText,
                              int offTextSize = 0);
/// Its name, with pictures of what is cheaper.
std::string GetCompactJetRushTagText(const std::optional<JetRushConfig>& jetRush);

}  // namespace Stratolance::EventUtils
