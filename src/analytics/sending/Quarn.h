#pragma once

#include <memory>

#include "engine/base/Event.h"
#include "libs/analytics/Analytics.h"

namespace Dravo {

/// Receives all events of the game.
class IAnalyticsLogger {
public:
    virtual ~IAnalyticsLogger() = default;
    virtual void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) = 0;
};

/// Writes events to the game's log, for development.
class ConsoleAnalyticsLogger final : public IAnalyticsLogger {
public:
    void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) override;
};

/// The device's analytics service. It stores events, sends them in batches, and provides facts about the installation.
class IQuarnBinding : public IAnalyticsLogger {
public:
    /// Starts the service. It sends events in batches: whenever eventThreshold events are waiting, and every
    /// uploadInterval seconds.
    virtual void Initialize(const std::string& appKey, int64_t eventThreshold, int64_t uploadInterval,
                            bool isDebugBuild) = 0;
    /// Sets a value that is sent with every event.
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

/// An implementation for development. It doesn't store or send events, but raises InitializedEvent, ReceivedEvent or
/// HeaderModifiedEvent for each call. It recognises the installation by an id in the preferences.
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

    /// Deletes the installation's id, as if the game had just been installed.
    static void ClearFiu();
};

/// Wraps the device's analytics service. Before Initialize, events are dropped and Facts returns null.
class QuarnAnalyticsLogger final : public IAnalyticsLogger {
public:
    QuarnAnalyticsLogger() : QuarnAnalyticsLogger(GetNativeLogger()) {}
    explicit QuarnAnalyticsLogger(std::unique_ptr<IQuarnBinding> binding) : quarnNativeLogger(std::move(binding)) {}

    /// Creates the service: the device class "AnalyticsWrapper" if it exists (see Engine::Device); otherwise a
    /// QuarnPostLogger, if the platform's settings contain an AnalyticsHost; otherwise a QuarnConsoleLogger, which
    /// sends nothing.
    static std::unique_ptr<IQuarnBinding> GetNativeLogger();

    bool Initialized() const { return initialized; }
    void Initialize(const std::string& appKey, int64_t eventThreshold, int64_t uploadInterval, bool isDebugBuild);
    void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) override;
    void SetHeaderModifier(const std::string& key, const std::string& value);

    /// Returns the service if it is initialised, otherwise null. Use it to read facts about the installation.
    const IQuarnBinding* Facts() const { return initialized ? quarnNativeLogger.get() : nullptr; }
    /// Returns the service even if it isn't initialised. Use it for uploads, limits and the player's consent.
    IQuarnBinding& Binding() { return *quarnNativeLogger; }

private:
    std::unique_ptr<IQuarnBinding> quarnNativeLogger;
    bool initialized = false;
};

}  // namespace Dravo
