#pragma once

#include <functional>
#include <map>
#include <memory>

#include "platform/api/IAnalytics.h"
#include "platform/core/logging/PlatformLogger.h"
#include "platform/more/playerjourney/IActionExecutor.h"

namespace Harrowen::Platform::Journeys {

/// Passes each action from the journey service to the executor for its type.
class ActionExecutorManager : public Engine::Object {
public:
    /// Executors by type of action.
    using Executors = std::map<std::string, std::unique_ptr<IActionExecutor>>;
    using OnTriggered = std::function<void(const PlayerJourneyAction& action)>;

    ActionExecutorManager(Executors executors, const PlatformLogger& logger, std::shared_ptr<IAnalytics> analytics,
                          OnTriggered onTriggered)
        : executors(std::move(executors)),
          logger(logger.Extend("[ActionExecutorManager]")),
          analytics(std::move(analytics)),
          onTriggered(std::move(onTriggered)) {}

    /// Executes the actions whose Execute flag is set, in order. An executor or callback may destroy this object.
    void Execute(const std::vector<PlayerJourneyAction>& actions) const;

private:
    void Execute(const PlayerJourneyAction& action) const;

    const Executors executors;
    const PlatformLogger logger;
    const std::shared_ptr<IAnalytics> analytics;
    /// Called after each action that has an executor.
    const OnTriggered onTriggered;
};

}  // namespace Harrowen::Platform::Journeys
