/*
 * Makes its start-up calls one after another before returning, while the returned task waits only
 * for the callback from localization.
 */
#include "apps/stratolance/Services.h"

#include "core/device/CrashReportingManager.h"
#include "core/preferences/Settings.h"
#include "libs/clock/AppDateTime.h"
#include "libs/emergency/PanicSystem.h"
#include "libs/localization/ui/LocalizationWrapper.h"
#include "libs/logging/EngineLogger.h"
#include "libs/notifications/Notifications.h"
#include "libs/remoteconfig/RemoteConfig.h"

using namespace Stratolance;

Engine::Task<> StartServices() {
    CrashReportingManager::Initialize();
    Logger::SetLogger(std::make_shared<Harrowen::Logging::EngineLogger>());
    Logger::SetLogLevel(Harrowen::Logging::LogLevel::Error);
    Settings::Load();

    Engine::TaskSource<> localized;
    // The callback holds a copy because it may run after this function has returned, when a
    // reference to the local variable would dangle.
    LocalizationWrapper::Initialize([localized] { localized.Complete(); });
    Dravo::AppDateTime::Initialize();
    Dravo::RemoteConfig::Initialize();
    Dravo::PanicSystem::Initialize();
    Dravo::Notifications::Initialize();
    return localized.GetTask();
}
