#pragma once

#include <functional>
#include <map>
#include <memory>

#include "platform/api/IAnalytics.h"
#include "platform/core/logging/PlatformLogger.h"
#include "platform/more/playerjourney/IActionExecutor.h"

namespace Harrowen::Platform::Journeys {

/// Hands the service's actions to those who carry them out.
class ActionExecutorManager : public Engine::Object {
public:
    /// By type of action.
    using Executors = std::map<std::string, std::unique_ptr<IActionExecutor>>;
    using OnTriggered = std::function<void(const PlayerJourneyAction& action)>;

    ActionExecutorManager(Executors executors, const PlatformLogger& logger, std::shared_ptr<IAnalytics> analytics,
                          OnTriggered onTriggered)
        : executors(std::move(executors)),
          logger(logger.Extend("[ActionExecutorManager]")),
          analytics(std::move(analytics)),
          onTriggered(std::move(onTriggered)) {}

    /// Those whose flag is set, in their order. Whoever hears of one may end this.
    void Execute(const std::vector<PlayerJourneyAction>& actions) const;

private:
    void Execute(const PlayerJourneyAction& action) const;

    const Executors executors;
    const PlatformLogger logger;
    const std::shared_ptr<IAnalytics> analytics;
    /// Hears of every action that somebody could carry out.
    const OnTriggered onTriggered;
};

}  // namespace Harrowen::Platform::Journeys
