/*
 * Hands each event to a list of loggers and keeps the device's service supplied with the player's
 * id. InitializeOnLoad installs the instance behind Analytics, OnCreate fills the list, and
 * OnStart subscribes to changes of the player and to pauses. The list holds plain pointers: quarn
 * and configured own the loggers created here, and callers own the others. Until Initialize has
 * run, quarn drops events while the other loggers already receive them.
 */
#include "analytics/sending/AnalyticsImpl.h"

#include "libs/analytics/Delivery.h"
#include "libs/analytics/Monitor.h"
#include "libs/analytics/ProtobufQuarnParser.h"
#include "libs/clock/AppDateTime.h"
#include "libs/installation/BuildInfo.h"
#include "libs/installation/GDPRHelper.h"
#include "libs/installation/PlayerProfile.h"
#include "platform/core/networking/PlatformServices.h"

namespace Dravo {
namespace {
constexpr const char* keyInstallVersion = "AnalyticsInstallVersion";
constexpr const char* keyLastSessionTime = "analytics-lastsessiontime";
constexpr const char* playerIdAnalyticsKey = "DravoPlayerId";
}  // namespace

void AnalyticsImpl::InitializeOnLoad() {
    // If the file has a mistake, this throws. In OnCreate, the error would only be logged, and the game would crash.
    Harrowen::Platform::Settings::PlatformServices::Data();
    if (!Analytics::IsInstalled()) {
        AnalyticsImpl* instance = Instance();
        if (!instance) return;
        Analytics::Install(instance);
        // OnDestroy uninstalls only if this is set, so an implementation that was installed by
        // other code stays in place.
        instance->serves = true;
    }
    Analytics::Initialize();
}

void AnalyticsImpl::OnCreate() {
    AutoCreateManager::OnCreate();
    // Comes first because other methods, such as UpdatePlayerId in OnStart, dereference quarn
    // without a check.
    AddLogger(quarn.emplace());
    SetupAvailableLoggers();
}

void AnalyticsImpl::SetupAvailableLoggers() {
    for (const AnalyticsData::AnalyticsLogger& entry : AnalyticsData::Data().AvailableAnalyticsLoggers) {
        if (!entry.Enable) continue;
        if (entry.Logger == "ConsoleAnalyticsLogger") {
            // The unique_ptr keeps the logger at a fixed address, so the pointer in the list stays
            // valid when configured grows.
            AddLogger(*configured.emplace_back(std::make_unique<ConsoleAnalyticsLogger>()));
        } else {
            Monitor("Analytics").LogEvent("faildToInstantiate", {{"logger", entry.Logger}});
        }
    }
}

void AnalyticsImpl::Initialize() {
    if (initialized) return;
    // Has to precede the start of the service: a QuarnPostLogger's poster asks GDPRHelper for the
    // player's consent.
    GDPRHelper::Initialize();
    const AnalyticsData& data = AnalyticsData::Data();
    quarn->Initialize(data.androidQuarnAppKey, data.quarnEventThreshold, data.quarnUploadInterval, false);
    // Set last, so that a call that throws can be repeated.
    initialized = true;
}

void AnalyticsImpl::OnStart() {
    UpdatePlayerId();
    // The call above covers an id that is already known, this subscription the later ones.
    playerIdChanged = PlayerProfile::PlayerIdChanged().Subscribe([this] { UpdatePlayerId(); });
    paused = GetWorld().OnPause.Subscribe([this](bool isPaused) {
        Engine::Preferences& store = GetWorld().GetPreferences();
        // Resuming leaves the stored time alone, so LastSession still returns the moment of the
        // pause.
        if (isPaused) store.SetString(keyLastSessionTime, AppDateTime::UtcNow().ToString());
        store.Save();
    });

    Engine::Preferences& store = GetWorld().GetPreferences();
    // Must be read before the new number replaces it. An update from 41 to 42 sends OldVersion 41
    // once; the next start finds 42 twice and sends nothing.
    const std::string oldVersion = store.GetString(keyInstallVersion);
    if (oldVersion != BuildInfo::BuildNumber()) SendEvent("AppUpdate", {{"OldVersion", oldVersion}}, false);
    store.SetString(keyInstallVersion, BuildInfo::BuildNumber());
    store.Save();
}

void AnalyticsImpl::OnDestroy() {
    if (serves) Analytics::Install(nullptr);
}

void AnalyticsImpl::UpdatePlayerId() {
    const std::string id = PlayerProfile::PlayerId();
    if (!id.empty()) SetHeaderModifier(playerIdAnalyticsKey, id);
}

void AnalyticsImpl::AddTrackingConsentListener(std::function<void(bool granted)> listener) {
    quarn->Binding().AddTrackingConsentListener(listener);
}

void AnalyticsImpl::SendEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) {
    DeliverEvent(loggers, eventId, parameters, oneTime);
}

void AnalyticsImpl::SendEvent(const google::protobuf::Message& message, bool oneTime) {
    SendEvent(ProtobufQuarnParser::GetProtoName(message), ProtobufQuarnParser::ToStringMap(message), oneTime);
}

void AnalyticsImpl::SetHeaderModifier(const std::string& key, const std::string& value) {
    quarn->SetHeaderModifier(key, value);
}

void AnalyticsImpl::TriggerAllEventsUpload() {
    quarn->Binding().TriggerAllEventsUpload();
}

void AnalyticsImpl::AddLogger(IAnalyticsLogger& logger) {
    // typeid looks at the object's actual class, so different loggers passed as IAnalyticsLogger&
    // are still told apart.
    if (loggersTypes.insert(typeid(logger)).second) loggers.push_back(&logger);
}

void AnalyticsImpl::RemoveLogger(IAnalyticsLogger& logger) {
    // Another logger of the same class can be added only if this one was in the list.
    if (std::erase(loggers, &logger)) loggersTypes.erase(typeid(logger));
}

Engine::DateTime AnalyticsImpl::LastSession() {
    const std::string stored = Engine::World::Current().GetPreferences().GetString(keyLastSessionTime);
    // The current time also stands in for stored text that can't be parsed.
    return Engine::DateTime::Parse(stored).value_or(AppDateTime::UtcNow());
}

}  // namespace Dravo
