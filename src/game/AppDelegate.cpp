/*
 * Starts the game and lives on through scene changes. OnCreate subscribes to events of the
 * application; OnStart then sets up logging, settings and quality and launches StartGame, which
 * doesn't block the frame. StartGame waits for the localized texts, builds the objects that depend
 * on each other and leaves the choice between first lesson and hangar to InitializeGameMode. Until
 * that creates gameInitializer, pause and focus events have no receiver.
 */
#include "game/AppDelegate.h"

#include "core/device/CrashReportingManager.h"
#include "core/input/ControllerInputManager.h"
#include "core/preferences/Settings.h"
#include "core/quality/PerformanceEvents.h"
#include "core/quality/QualitySystem.h"
#include "core/ticks/TickSystem.h"
#include "core/utilities/SceneNames.h"
#include "engine/render/SceneCover.h"
#include "engine/world/ComponentType.h"
#include "game/GameReports.h"
#include "game/RunRecord.h"
#include "libs/clock/AppDateTime.h"
#include "libs/emergency/PanicSystem.h"
#include "libs/localization/ui/LocalizationWrapper.h"
#include "libs/logging/EngineLogger.h"
#include "libs/notifications/Notifications.h"
#include "libs/remoteconfig/RemoteConfig.h"
#include "libs/remotelog/HarroLoggerWrapper.h"
#include "metagame/requests/AuthFile.h"
#include "ui/framework/FontAssetFallbackInitializer.h"
#include "ui/framework/Framework.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<AppDelegate> registered;

/// Reports a step of the start. Restarts of the game don't count.
void ReportStep(const char* id) {
    if (RunRecord::Current().isFirstRun) GameReports::ReportMilestone(id);
}

}  // namespace

void AppDelegate::OnCreate() {
    // InitializeGameMode goes on using this object after it has loaded another scene, so the owner
    // must survive the change.
    GetWorld().GetScenes().Keep(Owner());
    ReportStep("AppDelegateAwake");
    subscriptions += GetWorld().OnLowMemory.Subscribe([] { GameReports::ReportLowMemory(); });
    subscriptions += GetWorld().OnPause.Subscribe([this](bool paused) {
        // Null until InitializeGameMode creates it, so earlier events are dropped, not stored.
        if (gameInitializer) gameInitializer->OnPause(paused);
    });
    subscriptions += GetWorld().OnFocus.Subscribe([this](bool focus) {
        if (gameInitializer) gameInitializer->OnFocus(focus);
    });
}

void AppDelegate::OnStart() {
    // Comes first, so that crash reporting is set up before the steps below can fail.
    CrashReportingManager::Initialize();
    ReportStep("AppDelegateStart");
    if (Dravo::HarroLogger::HasSenders()) {  // the developers want to read the whole session
        Logger::SetLogger(
            std::make_shared<Dravo::HarroLoggerWrapper>(Dravo::HarroLogger::GetLoggerWithTags("Stratolance")));
        Logger::SetLogLevel(Harrowen::Logging::LogLevel::Information);
    } else {
        Logger::SetLogger(std::make_shared<Harrowen::Logging::EngineLogger>());
        Logger::SetLogLevel(Harrowen::Logging::LogLevel::Error);
    }
    StartRoutine(Performance::Events::InitPlatformMonitor());
    subscriptions += Framework::Current().OnLoadingBegun.Subscribe([] { Performance::Events::PushLoadState(); });
    subscriptions += Framework::Current().OnLoadingEnded.Subscribe([] { Performance::Events::PopLoadState(); });
    Settings::Load();
    ControllerInputManager::Create();  // couldn't be created later if the player closes the window during the start
    // Needs the settings loaded above. The milestone is reported only if a level is returned.
    if (const auto level = QualitySystem::ApplySettings())
        GameReports::ReportMilestone("AutoQuality", {{"QualityLevel", std::string(Engine::EnumName(*level))}});
    FontAssetFallbackInitializer::GenerateAndApplyGenericFontFallbacks();
    ReportStep("AppDelegateStartDependencies");
    ReportStep("AppDelegateAddressablesDownload");
    // The task isn't awaited, so OnStart returns while the start goes on in later frames.
    StartGame();
}

Engine::Task<> AppDelegate::StartGame() {
    // Lives in the coroutine until it ends, so the load state also covers the waiting and all of
    // InitializeGameMode.
    const auto loading = Performance::Events::PushScopedLoadState();
    Engine::TaskSource<> localized;
    // The callback gets a copy of the source, which must complete the same task as the one awaited
    // below. The services in between are set up without waiting for the texts.
    LocalizationWrapper::Initialize([localized] { localized.Complete(); });
    ReportStep("AppDelegateStartGame");
    Dravo::AppDateTime::Initialize();
    Dravo::RemoteConfig::Initialize();
    Dravo::Notifications::Initialize();
    collections = std::make_unique<GameCollections>(remoteConfigCollection);
    co_await localized.GetTask();
    // The order is fixed: the factory needs the collections, and the gameplay initializer needs
    // both.
    viewControllerFactory =
        std::make_unique<Stratolance::ViewControllerFactory>(remoteConfigCollection, *collections, *this);
    gameplayInitializer = std::make_unique<Stratolance::GameplayInitializer>(*viewControllerFactory,
                                                                             remoteConfigCollection, *collections);
    co_await InitializeGameMode();
}

bool AppDelegate::BeginsWithLesson() {
    // Players who have an account have played before.
    const bool isNew = !EnvPlayerPrefs::FinishedOfflineTutorial && !AuthFile::HasLocalAuthData();
    return isNew && RunRecord::Current().teachesNewPlayers;
}

void AppDelegate::MakeStartAhead() {
    // Asks the same question as InitializeGameMode, so the tutorial is made ahead only if the
    // start will use it, provided that the answer doesn't change in between.
    if (BeginsWithLesson()) GameplayInitializer::MakeTutorialAhead();
}

Engine::Task<> AppDelegate::InitializeGameMode() {
    // Dereferences the factory and the collections, so StartGame must have created them, and a
    // TickSystem must be found here.
    const GameInitializer::Collaborators game{*this,        *viewControllerFactory, remoteConfigCollection,
                                              *collections, *Get<TickSystem>(),     keyInputHandler};
    if (BeginsWithLesson()) {
        // Created before the wait, so pause and focus events reach it during the lesson. On the
        // other path it is created only after the scene has loaded.
        gameInitializer = std::make_unique<GameInitializer>(game);
        co_await gameInitializer->InitializeOfflineOnboarding();
        co_return;
    }
    Engine::CoverScene(true);  // the loading screen appears one frame after the scene
    co_await GetWorld().GetScenes().Load(Scenes::HangarScene);
    gameInitializer = std::make_unique<GameInitializer>(game);
    gameInitializer->Initialize();
    // Its message is shown on the loading screen.
    Dravo::PanicSystem::Initialize(RunRecord::Current().emergencySeen);
}

void AppDelegate::RestartGame() {
    // Only the first request is logged. This method just sets the flag and stops nothing itself,
    // so callers go on running after it returns.
    if (!RunRecord::Current().restart) Engine::Log(Engine::LogLevel::Info, "[AppDelegate] The game restarts");
    RunRecord::Current().restart = true;
}

}  // namespace Stratolance
