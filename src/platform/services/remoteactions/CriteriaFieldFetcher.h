#pragma once

#include "platform/services/remoteactions/CounterManager.h"
#include "platform/services/remoteactions/CriteriaField.h"
#include "platform/services/remoteactions/EngineAnalytics.h"

namespace Harrowen::Platform::RemoteActions {

/// The analytics event upon which criteria are tried.
struct TriggerEvent {
    const std::string& EventName;
    const AnalyticsParameters& Parameters;
};

/// Lets criteria ask for values of the game, by descriptions without their mark.
class ILiveOpsCriteriaFieldFetcherModule {
public:
    virtual ~ILiveOpsCriteriaFieldFetcherModule() = default;
    virtual bool CanFetchField(const std::string& description) const = 0;
    virtual std::optional<CriteriaField> Fetch(const std::string& description) const = 0;
    virtual std::optional<CriteriaFields> FetchArray(const std::string& description) const = 0;
    /// The object of that name, of which criteria then name a member ("player.level"); null when there is none.
    virtual Engine::Json AutoFetch(const std::string& name) const = 0;
};
using CriteriaFieldFetcherModules = std::vector<std::shared_ptr<ILiveOpsCriteriaFieldFetcherModule>>;

/// A field, several, or nothing when there is none.
using CriteriaOperand = std::variant<std::monostate, CriteriaField, CriteriaFields, bool>;

/// Finds the values that criteria name: "!event.ScreenName", "!counter.days.0.actions.12", "!system.platform",
/// "!random.percentage", "~" or "*" and something of the game; anything else is a constant.
class CriteriaFieldFetcher {
public:
    CriteriaFieldFetcher(const CounterManager& counters, const EngineAnalytics& analytics, PlatformLogger logger,
                         std::string bundleId, CriteriaFieldFetcherModules modules)
        : counters(counters),
          analytics(analytics),
          logger(std::move(logger)),
          bundleId(std::move(bundleId)),
          modules(std::move(modules)) {}

    CriteriaOperand Fetch(const std::string& token, const TriggerEvent& event) const;

private:
    CriteriaOperand FetchInternal(const std::string& description, const TriggerEvent& event) const;
    CriteriaOperand FetchParameter(const std::string& name, const TriggerEvent& event) const;
    CriteriaOperand FetchRandom(const std::string& name) const;
    CriteriaOperand FetchCounter(const std::string& name) const;
    CriteriaOperand FetchSystem(const std::string& name) const;
    CriteriaOperand FetchFromGame(const std::string& token, const TriggerEvent& event) const;
    /// The member of an object of the game.
    std::optional<CriteriaField> FetchMember(const std::string& description) const;
    /// The first that knows the field; null when none does.
    const ILiveOpsCriteriaFieldFetcherModule* GetFetcherForField(const std::string& description) const;

    const CounterManager& counters;
    const EngineAnalytics& analytics;
    const PlatformLogger logger;
    const std::string bundleId;
    const CriteriaFieldFetcherModules modules;
};

}  // namespace Harrowen::Platform::RemoteActions
