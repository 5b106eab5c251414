#pragma once

#include "platform/more/playerjourney/JourneyRecords.h"

namespace Harrowen::Platform::Journeys {

/// Types of actions.
namespace ActionsType {
constexpr const char* Popup = "popup";
constexpr const char* CrossPromoReward = "crossPromoReward";
}  // namespace ActionsType

/// Executes the actions of one type.
class IActionExecutor {
public:
    virtual ~IActionExecutor() = default;
    virtual void Execute(const PlayerJourneyAction& action) = 0;
};

}  // namespace Harrowen::Platform::Journeys
