#pragma once

#include <memory>

#include "engine/base/Event.h"
#include "libs/analytics/Analytics.h"

namespace Dravo {

/// Receives every event that the game reports.
class IAnalyticsLogger {
public:
    virtual ~IAnalyticsLogger() = default;
    virtual void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) = 0;
};

/// Shows them in the game's log, for those who develop it.
class ConsoleAnalyticsLogger final : public IAnalyticsLogger {
public:
    void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) override;
};

/// The analytics back-end of a device: keeps events, sends them in bundles and knows the facts of the installation.
class IQuarnBinding : public IAnalyticsLogger {
public:
    /// The limits after which events are sent are the back-end's own units.
    virtual void Initialize(const std::string& appKey, int64_t eventThreshold, int64_t uploadInterval,
                            bool isDebugBuild) = 0;
    /// A text that goes with every event.
    virtual void SetHeaderModifier(const std::string& key, const std::string& value) = 0;
    virtual void TriggerAllEventsUpload() = 0;
    virtual void AddTrackingConsentListener(const std::function<void(bool granted)>& listener) = 0;
    virtual std::string AdId() const = 0;
    virtual bool IsFirstSession() const = 0;
    virtual std::string ActivationDate() const = 0;
    virtual bool IsReinstall() const = 0;
    virtual int SessionCount() const = 0;
    virtual std::string FirstInstallId() const = 0;
    virtual std::string FirstInstallAppVersion() const = 0;
    virtual void QuarnEventThreshold(int64_t threshold) = 0;
    virtual void QuarnPeriodicUploadInterval(int64_t interval) = 0;
};

/// For those who develop the game: keeps nothing, but tells what it gets. Knows this installation again.
class QuarnConsoleLogger : public IQuarnBinding {
public:
    int64_t EventCountThreshold = 0, PeriodicUploadInterval = 0;
    Engine::Event<> InitializedEvent;
    Engine::Event<const std::string&, const AnalyticsParameters&, bool> ReceivedEvent;
    Engine::Event<const std::string&, const std::string&> HeaderModifiedEvent;

    void Initialize(const std::string& appKey, int64_t eventThreshold, int64_t uploadInterval,
                    bool isDebugBuild) override;
    void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) override;
    void SetHeaderModifier(const std::string& key, const std::string& value) override;
    void TriggerAllEventsUpload() override {}
    void AddTrackingConsentListener(const std::function<void(bool granted)>& listener) override;
    std::string AdId() const override { return {}; }
    bool IsFirstSession() const override;
    std::string ActivationDate() const override;
    bool IsReinstall() const override { return false; }
    int SessionCount() const override { return 0; }
    std::string FirstInstallId() const override;
    std::string FirstInstallAppVersion() const override { return {}; }
    void QuarnEventThreshold(int64_t threshold) override { EventCountThreshold = threshold; }
    void QuarnPeriodicUploadInterval(int64_t interval) override { PeriodicUploadInterval = interval; }

    /// As if the game had just been installed.
    static void ClearFiu();
};

/// Guards the device's back-end: before it is initialised, events are dropped and facts are empty.
class QuarnAnalyticsLogger final : public IAnalyticsLogger {
public:
    QuarnAnalyticsLogger() : QuarnAnalyticsLogger(GetNativeLogger()) {}
    explicit QuarnAnalyticsLogger(std::unique_ptr<IQuarnBinding> binding) : quarnNativeLogger(std::move(binding)) {}

    /// The device's class "AnalyticsWrapper"; where there is none, one that posts events to the AnalyticsHost of the
    /// platform's services. Without that it is QuarnConsoleLogger, to which nobody listens.
    static std::unique_ptr<IQuarnBinding> GetNativeLogger();

    bool Initialized() const { return initialized; }
    void Initialize(const std::string& appKey, int64_t eventThreshold, int64_t uploadInterval, bool isDebugBuild);
    void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) override;
    void SetHeaderModifier(const std::string& key, const std::string& value);

    /// What the back-end knows of the installation; null until it is initialised.
    const IQuarnBinding* Facts() const { return initialized ? quarnNativeLogger.get() : nullptr; }
    /// For what may be asked of it at any time: uploads, limits and the player's consent.
    IQuarnBinding& Binding() { return *quarnNativeLogger; }

private:
    std::unique_ptr<IQuarnBinding> quarnNativeLogger;
    bool initialized = false;
};

}  // namespace Dravo
