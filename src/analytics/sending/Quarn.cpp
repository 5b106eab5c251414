/*
 * Carries events to the analytics service that suits the device, and answers questions about the
 * installation. QuarnAnalyticsLogger picks a binding with GetNativeLogger and holds back events
 * and header values until that binding is initialised. QuarnAndroidLogger translates each call
 * into one to a class on the device. QuarnConsoleLogger raises events within the program instead,
 * and takes its facts from preferences that Installation fills on first use.
 */
#include "analytics/sending/Quarn.h"

#include "analytics/sending/QuarnPostLogger.h"
#include "engine/base/Format.h"
#include "engine/base/Uuid.h"
#include "engine/device/Device.h"
#include "engine/world/World.h"
#include "libs/installation/GDPRHelper.h"
#include "platform/core/networking/PlatformServices.h"
#include "platform/services/remoteactions/CounterManager.h"

namespace Dravo {
namespace {

constexpr const char* debugFiuKey = "Dravo.Analytics.DebugFIU";
constexpr const char* ActivationDateKey = "Dravo.Analytics.ActivationDate";
constexpr const char* FirstRunKey = "Dravo.Analytics.FirstRun";

/// Returns the preferences that identify this installation. Creates the values when they are first needed.
const Engine::Preferences& Installation() {
    Engine::World& world = Engine::World::Current();
    Engine::Preferences& store = world.GetPreferences();
    // The id doubles as the mark that all three values exist. After ClearFiu has deleted only this
    // key, the next call therefore writes a new id, date and run together.
    if (store.Has(debugFiuKey)) return store;
    store.SetString(debugFiuKey, Engine::NewUuid());
    store.SetString(ActivationDateKey, world.Time().UtcNow().ToString("yyyy-MM-dd"));
    // IsFirstSession compares this with the current run, so it has to be stored along with the id.
    store.SetString(FirstRunKey, Harrowen::Platform::RemoteActions::CounterManager::ThisRun());
    store.Save();
    return store;
}

class QuarnAndroidLogger final : public IQuarnBinding {
public:
    void Initialize(const std::string& appKey, int64_t eventThreshold, int64_t uploadInterval,
                    bool isDebugBuild) override {
        // The debug flag goes first here, unlike in this method's own parameters. The arguments
        // are passed without names, so their order has to match what the device class expects.
        Call("Init", {isDebugBuild, appKey, eventThreshold, uploadInterval});
    }
    void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) override {
        // The parameters travel as two parallel arrays and a count: map=desert, mode=duel becomes
        // [map, mode], [desert, duel] and 2. Both arrays have to be filled in the same loop, so
        // that each value keeps the position of its key.
        Engine::Json keys = Engine::Json::array(), values = Engine::Json::array();
        for (auto& [key, value] : parameters) {
            keys.push_back(key);
            values.push_back(value);
        }
        Call("LogEvent", {eventId, keys, values, int(parameters.size()), oneTime});
    }
    void SetHeaderModifier(const std::string& key, const std::string& value) override {
        Call("AddHeaderModifier", {key, value});
    }
    void TriggerAllEventsUpload() override { Call("TriggerAllEventsUpload"); }
    void AddTrackingConsentListener(const std::function<void(bool)>& listener) override { listener(true); }
    std::string AdId() const override {
        // This id comes from a different device class than the other facts, so the Get helper
        // below can't be used.
        return Engine::Device::Current().Get<std::string>("AnalyticsInfoRetriever", "getAdvertisingId");
    }
    bool IsFirstSession() const override { return Get<bool>("IsFirstRun"); }
    std::string ActivationDate() const override { return Get<std::string>("GetActivationDate"); }
    bool IsReinstall() const override { return Get<bool>("IsReinstall"); }
    int SessionCount() const override { return Get<int>("GetSessionCount"); }
    std::string FirstInstallId() const override { return Get<std::string>("GetFirstInstallId"); }
    std::string FirstInstallAppVersion() const override { return Get<std::string>("GetFirstInstallAppVersion"); }
    void QuarnEventThreshold(int64_t threshold) override { Call("EventCountThreshold", {threshold}); }
    void QuarnPeriodicUploadInterval(int64_t interval) override { Call("PeriodicUploadInterval", {interval}); }

private:
    static void Call(std::string_view method, const std::vector<Engine::Json>& arguments = {}) {
        Engine::Device::Current().Call("AnalyticsWrapper", method, arguments);
    }
    template <class T>
    static T Get(std::string_view method) {
        return Engine::Device::Current().Get<T>("AnalyticsWrapper", method);
    }
};

}  // namespace

void ConsoleAnalyticsLogger::LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) {
    std::string lines;
    // Collects one line per parameter, such as "map: desert", so that the whole event becomes a
    // single log message.
    for (const auto& [key, value] : parameters) lines += key + ": " + value + "\n";
    Engine::Log(Engine::LogLevel::Info,
                Engine::Format("[ConsoleAnalyticsLogger] LogEvent eventId:{0} oneTime:{1}\nparameters: {2}", eventId,
                               oneTime, lines));
}

void QuarnConsoleLogger::Initialize(const std::string&, int64_t eventThreshold, int64_t uploadInterval, bool) {
    InitializedEvent();
    // Written directly, not through the virtual setters: in a QuarnPostLogger those change the
    // poster, and these fields would stay 0.
    EventCountThreshold = eventThreshold;
    PeriodicUploadInterval = uploadInterval;
}
void QuarnConsoleLogger::LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) {
    ReceivedEvent(eventId, parameters, oneTime);
}
void QuarnConsoleLogger::SetHeaderModifier(const std::string& key, const std::string& value) {
    HeaderModifiedEvent(key, value);
}
void QuarnConsoleLogger::AddTrackingConsentListener(const std::function<void(bool)>& listener) {
    // Captures a copy, because the caller's function may be gone by the time the posted call runs.
    Engine::World::Current().Post([listener] { listener(true); });
}

bool QuarnConsoleLogger::IsFirstSession() const {
    // On a new installation, Installation has just stored the current run, so both sides are
    // equal. Once ThisRun returns another value, the result is false.
    return Installation().GetString(FirstRunKey) == Harrowen::Platform::RemoteActions::CounterManager::ThisRun();
}
std::string QuarnConsoleLogger::ActivationDate() const {
    return Installation().GetString(ActivationDateKey);
}
std::string QuarnConsoleLogger::FirstInstallId() const {
    return Installation().GetString(debugFiuKey);
}
void QuarnConsoleLogger::ClearFiu() {
    Engine::World::Current().GetPreferences().Delete(debugFiuKey);
}

std::unique_ptr<IQuarnBinding> QuarnAnalyticsLogger::GetNativeLogger() {
    if (Engine::Device::Current().HasClass("AnalyticsWrapper")) return std::make_unique<QuarnAndroidLogger>();
    using namespace Harrowen::Platform;
    // Both types list the same states in the same order.
    const auto consent = [] { return DataCollectionConsentStatus(GDPRHelper::GetCurrentConsentStatus()); };
    // The poster receives the function, not its result, so it can ask for the consent again after
    // the player has changed it.
    auto poster = EventPoster::To(Settings::PlatformServices::Data().hosts.AnalyticsHost, consent);
    if (poster) return std::make_unique<QuarnPostLogger>(std::move(poster));
    return std::make_unique<QuarnConsoleLogger>();
}

void QuarnAnalyticsLogger::Initialize(const std::string& appKey, int64_t eventThreshold, int64_t uploadInterval,
                                      bool isDebugBuild) {
    quarnNativeLogger->Initialize(appKey, eventThreshold, uploadInterval, isDebugBuild);
    // Set only after the binding has started. If starting throws, events are still dropped and
    // Facts still returns null.
    initialized = true;
}

void QuarnAnalyticsLogger::LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) {
    // Events that come too early aren't queued, so they are lost to this service even if it starts
    // later.
    if (initialized) quarnNativeLogger->LogEvent(eventId, parameters, oneTime);
}

void QuarnAnalyticsLogger::SetHeaderModifier(const std::string& key, const std::string& value) {
    // A value set too early isn't remembered either; it has to be set again after Initialize.
    if (initialized) quarnNativeLogger->SetHeaderModifier(key, value);
}

}  // namespace Dravo
