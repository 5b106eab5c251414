#pragma once

#include "platform/services/remoteactions/CounterManager.h"
#include "platform/services/remoteactions/CriteriaField.h"
#include "platform/services/remoteactions/EngineAnalytics.h"

namespace Harrowen::Platform::RemoteActions {

/// The analytics event for which rules are checked.
struct TriggerEvent {
    const std::string& EventName;
    const AnalyticsParameters& Parameters;
};

/// Provides values of the game to criteria. A description is what a criterion contains after "~" (one value) or "*" (a
/// list).
class ILiveOpsCriteriaFieldFetcherModule {
public:
    virtual ~ILiveOpsCriteriaFieldFetcherModule() = default;
    virtual bool CanFetchField(const std::string& description) const = 0;
    virtual std::optional<CriteriaField> Fetch(const std::string& description) const = 0;
    virtual std::optional<CriteriaFields> FetchArray(const std::string& description) const = 0;
    /// Returns an object of the game, from which the criterion selects a member, as in "player.level". Null if there is
    /// no object with this name.
    virtual Engine::Json AutoFetch(const std::string& name) const = 0;
};
using CriteriaFieldFetcherModules = std::vector<std::shared_ptr<ILiveOpsCriteriaFieldFetcherModule>>;

/// A value, a list of values, or nothing. A boolean is the result of an operator.
using CriteriaOperand = std::variant<std::monostate, CriteriaField, CriteriaFields, bool>;

/// Returns the values that criteria refer to: "!event.ScreenName", "!counter.days.0.actions.12", "!system.platform" or
/// "!random.percentage". "~" and "*" are followed by the name of a value or a list that the game provides. Anything
/// else is a constant.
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
    /// Returns the member of one of the game's objects.
    std::optional<CriteriaField> FetchMember(const std::string& description) const;
    /// Returns the first module that knows the field. Null if there is none.
    const ILiveOpsCriteriaFieldFetcherModule* GetFetcherForField(const std::string& description) const;

    const CounterManager& counters;
    const EngineAnalytics& analytics;
    const PlatformLogger logger;
    const std::string bundleId;
    const CriteriaFieldFetcherModules modules;
};

}  // namespace Harrowen::Platform::RemoteActions
