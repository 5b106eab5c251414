#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <fstream>
#include <random>
#include <thread>

#include "analytics/EventFile.h"
#include "analytics/sending/AnalyticsImpl.h"
#include "apps/stratolance/Arguments.h"
#include "apps/stratolance/Reminders.h"
#include "apps/stratolance/SignIn.h"
#include "art/Pictures.h"
#include "core/environment/EnvironmentChooser.h"
#include "core/performance/ProfileReport.h"
#include "core/performance/TessalStreamers.h"
#include "core/utilities/SceneNames.h"
#include "data/ContentConfiguration.h"
#include "engine/assets/ShippedPictures.h"
#include "engine/audio/Audio.h"
#include "engine/base/Files.h"
#include "engine/base/HeapLimit.h"
#include "engine/base/LogFile.h"
#include "engine/base/LogOutput.h"
#include "engine/device/DesktopNotifications.h"
#include "engine/device/DeviceInfo.h"
#include "engine/generate/KeptPictures.h"
#include "engine/input/HardwareInput.h"
#include "engine/net/LinkSocket.h"
#include "engine/render/DesktopEnd.h"
#include "engine/render/DisplayWindow.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/PictureFile.h"
#include "engine/ui/MakeView.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/SampleTexts.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/text/ContentText.h"
#include "engine/ui/text/FlagPicture.h"
#include "engine/video/Film.h"
#include "engine/world/Desktop.h"
#include "engine/world/ProgramFolders.h"
#include "engine/world/World.h"
#include "game/AppDelegate.h"
#include "game/DebugConsoleKey.h"
#include "game/RunRecord.h"
#include "libs/clock/GameServerTime.h"
#include "libs/localization/LocalizationManager.h"
#include "libs/localization/ui/LocalizationWrapper.h"
#include "platform/core/telemetry/GameMetrics.h"
#include "screens/settings/FullScreen.h"
#include "ui/framework/popups/GenericPopupViewController.h"

using namespace Engine;

namespace {

WorldOptions OptionsOf(const Arguments& arguments) {
    WorldOptions options;
    options.content = arguments.content.empty() ? FindContentFolder() : arguments.content;
    options.data = arguments.data;
    // Screenshots and tests need the same frames in every run, no matter how long they take to draw or what was played
    // before.
    options.realTime = arguments.screenshot.empty() && !arguments.frames;
    options.waitsForAnswers = !options.realTime;
    if (options.realTime) {
        if (options.data.empty()) options.data = UserDataFolder("stratolance");
        options.seed = std::random_device()();
    }
    if (arguments.seed) options.seed = *arguments.seed;
    return options;
}

/// Loads a scene of the content folder, or one that consists of the component with this name.
Task<> LoadScene(World& world, const std::string& name) {
    if (name == Stratolance::Scenes::MatchScene || name == Stratolance::Scenes::TutorialScene) {
        throw std::invalid_argument(name + " needs a match, which only a player in the hangar can begin");
    }
    const ComponentType* type = ComponentType::Find(name);
    if (type && !world.GetScenes().Exists(name)) {
        world.GetScenes().Define(name, [type](Scene& scene) { Entity::Create(type->name, scene).AddComponent(*type); });
    }
    return world.GetScenes().Load(name);
}

/// Sent to the running game if the player starts it a second time. It then brings its window to the front.
constexpr const char* ShowYourself = "stratolance:";

void TakeLink(World& world, Stratolance::RunRecord& record, const std::string& link) {
    if (Desktop::Current()) Desktop::Current()->BringWindowToFront();
    if (link == ShowYourself) return;
    // While the game starts and during the flying lesson, nothing is subscribed to links yet. Store the link as if the
    // game had been launched with it, so that it opens in the hangar.
    if (!world.OnOpenedByLink.HasHandlers()) record.launchUrl = world.launchUrl = link;
    world.OnOpenedByLink(link);
}

/// State that survives a restart of the game within the same process.
struct Session {
    std::shared_ptr<NativeWindow> window;
    /// True once the current run has ended and stored its data.
    bool isSaved = false;
    /// The game's date if frames are counted. The next run continues from it, because the schedule of matches depends
    /// on it.
    DateTime date;
    /// Number of seconds that all earlier runs took together.
    double seconds = 0;
    int frames = 0;
};

/// Skips drawing until shortly before the last frame, the only one that is saved. The frames just before it are drawn
/// because some effects build up over time.
void DrawOnlyTheEnd(World& world, int frames) {
    constexpr int FramesThatEffectsNeed = 30;
    auto& update = FindSystem(world.Loop(), typeid(Phase::FinishRendering))->update;
    update = [&world, first = frames - FramesThatEffectsNeed, draw = update] {
        if (world.Time().FrameCount() >= first) return draw();
        GraphicsDevice::Of(world).BeginFrame();  // frees unused resources
    };
}

bool IsOver(const Arguments& arguments, const Session& session) {
    return arguments.frames && session.frames >= arguments.frames;
}

/// Returns options for a window with the game's name and icon.
WindowOptions GameWindow(const World& world, int width, int height) {
    const auto icon = ReadFile(world.Options().content / "icon.png");
    auto picture = icon ? DecodePicture(std::as_bytes(std::span(*icon))) : std::nullopt;
    return {"Stratolance", width, height, std::move(picture).value_or(Picture())};
}

/// Passes the window's events to the input of its world.
class WindowInput {
public:
    WindowInput(World& world, DisplayWindow& window)
        : hardware(world),
          events(window.OnEvent.Subscribe([this](const SDL_Event& event) { hardware.Handle(event); })) {}

private:
    HardwareInput hardware;
    Subscription events;
};

/// Creates an entity with these components that stays when the scene changes.
template <class... Components>
void AddForAllScenes(World& world, const char* name) {
    Entity& entity = Entity::Create(name);
    (entity.Add<Components>(), ...);
    world.GetScenes().Keep(entity);
}

/// Opens the game's window, or uses that of the previous run, and turns on the sound. The result has to live until the
/// end of the run.
std::unique_ptr<WindowInput> OpenWindow(World& world, const Arguments& arguments, Session& session) {
    WindowOptions options = GameWindow(world, arguments.width, arguments.height);
    options.vsync = true;
    options.unseen = arguments.frames > 0 || !arguments.map.empty();
    options.adaptsToScreen = !arguments.hasSize && !options.unseen;
    options.window = session.window;
    DisplayWindow& window = DisplayWindow::Open(world, options);
    auto input = std::make_unique<WindowInput>(world, window);
    session.window = window.Native();
    Audio::Of(world).OpenDevice(options.title);
    AddForAllScenes<Stratolance::FullScreen>(world, "Display");
    return input;
}

/// Sets where the interface gets its pictures, videos and texts from.
void SetPictureAndTextSources(const World& world) {
    SetSpriteSource([kept = KeptPictures(), folder = world.Options().content / "pictures"](std::string_view name,
                                                                                           int height) {
        if (auto flag = FlagPicture(name, height)) return DrawnSprite{std::move(*flag)};
        if (auto picture = Engine::ReadShippedPicture(folder, name, height)) return DrawnSprite{std::move(*picture)};
        return DrawnSprite{kept.Get(Format("{0} {1}", name, height), [&] { return Art::DrawPicture(name, height); })};
    });
    SetVideoOpener(OpenFilm);
    SetTextSource([](std::string_view key) { return Dravo::LocalizationManager::GetLocalizedString(key); });
    Dravo::LocalizationManager::OnTextsChanged().Add(ReadTextsAgain);
}

/// Shows a single view with sample texts.
void ShowView(World& world, const std::string& name) {
    AddForAllScenes<Dravo::LocalizationManager>(world, "Texts");
    Stratolance::LocalizationWrapper::Initialize({});
    ShowSampleTexts(world);
    Entity& view = MakeView(name).Owner();
    world.GetScenes().Keep(view);
    view.SetActive(true);
}

/// Set by signals: the player has pressed Ctrl+C or closed the terminal, or their desktop session ends.
volatile std::sig_atomic_t mustEnd = false;

/// Lets the game end as usual on the first signal, so that it saves everything and plans its reminders. A second one
/// ends it at once.
void EndOnSignals() {
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) {
        const auto before = std::signal(signal, [](int number) {
            mustEnd = true;
            std::signal(number, number == SIGHUP ? SIG_IGN : SIG_DFL);  // a closed terminal can send SIGHUP twice
        });
        if (before == SIG_IGN) std::signal(signal, SIG_IGN);  // the game was started with nohup, for example
    }
}

/// Ends the game and stores everything at once.
void QuitAndSave(World& world) {
    world.Quit();
    DesktopNotifications::Of(world).Save();
    world.GetPreferences().Save();
}

/// Runs the game once in a new world, reusing the window of the previous run.
void PlayOnce(Arguments& arguments, Stratolance::RunRecord& record, Session& session, LinkSocket* links) {
    std::unique_ptr<Stratolance::EventFile> events;
    if (!arguments.events.empty()) events = std::make_unique<Stratolance::EventFile>(arguments.events);
    WorldOptions worldOptions = OptionsOf(arguments);
    worldOptions.secondsBefore = session.seconds;
    World world(std::move(worldOptions));
    session.isSaved = false;
    Stratolance::RunRecord::Lend(world, record);
    world.launchUrl = record.launchUrl;
    if (!arguments.identity.empty()) SignInAs(world, arguments.identity);
    if (!world.Options().realTime) {
        world.Time().SetWallClock(
            [&world, start = session.date] { return start.AddSeconds(world.Time().UnscaledNow()); });
    }
    if (Stratolance::EnvironmentChooser::CurrentEnvironment().IsBuiltIn()) {
        Dravo::GameServerTime::UseDeviceClock();
    }
    const bool startsGame = arguments.scene.empty() && arguments.view.empty();
    if (startsGame && !arguments.headless) Stratolance::AppDelegate::MakeStartAhead();
    Dravo::AnalyticsImpl::InitializeOnLoad();
    if (events) Dravo::AnalyticsImpl::Instance()->AddLogger(*events);
    std::unique_ptr<WindowInput> input;
    if (!arguments.screenshot.empty()) {
        GraphicsDevice::OpenOffscreen(world, arguments.width, arguments.height);
        DrawOnlyTheEnd(world, arguments.frames - session.frames);
    } else if (!arguments.headless) {
        input = OpenWindow(world, arguments, session);
    }
    SetPictureAndTextSources(world);
    if (arguments.profile) {
        AddForAllScenes<Stratolance::TessalDebugStreamer, Stratolance::TessalProfilingStreamer>(world, "Profiler");
    }
    if (arguments.profile || arguments.testers) AddForAllScenes<Stratolance::DebugConsoleKey>(world, "DebugKey");
    if (record.isFirstRun) Harrowen::Platform::GameMetrics::TrackFirstScene();
    if (!arguments.view.empty()) ShowView(world, arguments.view);
    Task<> loading;
    if (!arguments.scene.empty()) {
        loading = LoadScene(world, arguments.scene);
    } else if (arguments.view.empty()) {
        loading = world.GetScenes().Load("StartScene");
    }
    while (!world.Quitting() && !record.restart && !IsOver(arguments, session)) {
        arguments.script.Play(world, ++session.frames);
        if (auto link = links ? links->Receive() : std::nullopt) TakeLink(world, record, *link);
        world.RunFrame();
        if (mustEnd) world.Quit();
        if (loading.Failed()) loading.Result();
    }
    session.date = world.Time().UtcNow();
    session.seconds += world.Time().RealSinceStart();
    if (record.restart || world.Quitting()) QuitAndSave(world);
    session.isSaved = true;
    if (!arguments.screenshot.empty() && !SavePicture(TakeScreenshot(), arguments.screenshot)) {
        throw std::runtime_error("Can't write " + arguments.screenshot.string());
    }
}

/// Shows a text in a window and returns when the player closes it. It is drawn like the game because the desktop's own
/// dialogs lack the letters of most languages.
void TellPlayer(World& world, const std::string& text) {
    DisplayWindow& window = DisplayWindow::Open(world, GameWindow(world, 960, 540));
    WindowInput input(world, window);
    SetSpriteSource([](std::string_view name, int height) { return DrawnSprite{Art::DrawPicture(name, height)}; });
    world.Time().SetTargetFrameRate(30);
    const auto close = [&world] { world.Quit(); };
    auto& popup = MakeView<Stratolance::GenericPopupView>();
    popup.SetupWithSingleButton(
        {"STRATOLANCE", text},
        {Stratolance::GenericPopupButtonColor::Yellow, Dravo::LocalizationManager::GetLocalizedString("ok"), close},
        close, false);
    popup.Owner().SetActive(true);
    const Subscription keys = InterfaceInput::Current().OnUnusedKey.Subscribe([&](const KeyEvent& key) {
        if (key.key == KeyEvent::Key::Back || key.key == KeyEvent::Key::Enter) close();
    });
    world.Run();
}

/// Reports that the game can't write to its data folder, and throws. Shows a window in the player's language, because
/// players who start the game from their desktop see no terminal.
[[noreturn]] void RefuseFolder(const Arguments& arguments, const std::filesystem::path& folder) {
    World world({.content = OptionsOf(arguments).content, .data = NoFolder, .realTime = true});
    Entity::Create("Texts").Add<Dravo::LocalizationManager>();
    Stratolance::LocalizationWrapper::Initialize({});
    constexpr int FramesToReadTexts = 10;
    for (int i = 0; i < FramesToReadTexts; ++i) world.RunFrame();
    const auto text = Dravo::LocalizationManager::GetLocalizedString("folderNotWritable", folder.string());
    try {
        if (!arguments.headless) TellPlayer(world, text);
    } catch (...) {
        LogCurrentException("opening a window");
    }
    throw std::runtime_error(text);
}

/// Claims the data folder. Returns false if another game is using it, after bringing that game's window to the front if
/// asksForWindow is set. Waits up to ten seconds for a game that is just closing or a reminder that is just being
/// shown: both hold the folder but no longer listen on the socket.
bool WaitForFolder(const std::filesystem::path& folder, const std::filesystem::path& socket, bool asksForWindow) {
    constexpr int MostTries = 100;
    constexpr std::chrono::milliseconds Pause{100};
    for (int i = 0; i < MostTries; ++i) {
        if (ClaimFolder(folder)) return true;
        if (LinkSocket::Send(socket, asksForWindow ? ShowYourself : "")) return false;
        std::this_thread::sleep_for(Pause);
    }
    return false;
}

constexpr const char* RunsAlready = "The game is running already. Another one needs a folder of its own: --data FOLDER";

/// Writes the log to a file and only warnings and errors to the terminal. Runs with --frames or --headless are for
/// developers and log everything to the terminal.
void KeepLog(const std::filesystem::path& folder) {
    const std::filesystem::path file = std::filesystem::absolute(folder) / "log.txt";
    LogOutput::KeepStderrFromBlocking();
    if (KeepLogIn(file))
        std::fprintf(stderr, "Warnings and errors are shown here, the whole log is in %s\n", file.c_str());
}

int Play(Arguments& arguments) {
    Stratolance::RunRecord record;
    record.launchUrl = arguments.link;
    record.serverProfile = arguments.newEconomy ? "new-economy" : "";
    record.serverForTesters = arguments.testers;
    record.teachesNewPlayers = arguments.tutorial || (OptionsOf(arguments).realTime && !arguments.headless);
    std::unique_ptr<LinkSocket> links;
    if (const WorldOptions options = OptionsOf(arguments); options.realTime) {
        const std::filesystem::path socket = options.data / "links.socket";
        const std::filesystem::path games = UserDataFolder("stratolance") / "running";
        if (!arguments.link.empty()) {
            // The desktop opens links without --data, whatever folder the player's game uses.
            if (arguments.data.empty() && LinkSocket::SendToNewest(games, arguments.link)) return 0;
            if (LinkSocket::Send(socket, arguments.link)) return 0;
        }
        if (!CanWriteTo(options.data)) RefuseFolder(arguments, options.data);
        if (!WaitForFolder(options.data, socket, !arguments.headless)) throw std::runtime_error(RunsAlready);
        links = std::make_unique<LinkSocket>(socket, games);
        if (!arguments.headless) KeepLog(options.data);
    } else if (!options.data.empty() && !ClaimFolder(options.data)) {
        throw std::runtime_error(RunsAlready);
    }
    // Without --data, each run starts as a new player on the same date. A player stored in a data folder has a history
    // up to the present, so the current date is used.
    const DateTime usual = arguments.data.empty() ? DateTime(2026, 6, 1, 10, 0, 0) : DateTime::SystemNow();
    Session session{.date = arguments.time.value_or(usual)};
    const auto planReminders = [&arguments, hasPlayer = links && !arguments.headless] {
        if (hasPlayer) PlanReminders(OptionsOf(arguments).data, arguments.data.empty());
    };
    if (!arguments.headless && arguments.screenshot.empty()) {
        EndWithDesktop([&] {
            World* world = World::CurrentOrNull();  // null if the main thread hangs while it uses the world
            if (world && !session.isSaved) QuitAndSave(*world);
            planReminders();
        });
    }
    EndOnSignals();
    do {
        record.restart = false;
        PlayOnce(arguments, record, session, links.get());
        record.isFirstRun = false;
    } while (record.restart && !IsOver(arguments, session));
    links.reset();
    session.window.reset();  // closes the window now, because planning the reminders takes a moment
    planReminders();
    return 0;
}

int PrintConfiguration(const Arguments& arguments) {
    World world(OptionsOf(arguments));
    std::puts(Stratolance::PrintSection(arguments.configuration).c_str());
    return 0;
}

/// Throws if the game doesn't have the map of a benchmark.
void CheckMap(const Arguments& arguments) {
    World world(OptionsOf(arguments));
    const Json maps = Stratolance::ContentConfiguration().Metagame().at("Environments").at("Maps");
    if (maps.contains(arguments.map)) return;
    std::string known;
    for (auto& [key, map] : maps.items()) known += " " + key;
    throw std::runtime_error("There is no map " + arguments.map + ". There are:" + known);
}

int PrintProfile(const Arguments& arguments) {
    std::ifstream readings(arguments.profileToReport, std::ios::binary);
    if (!readings) throw std::runtime_error(arguments.profileToReport.string() + " can't be read");
    std::fputs(Stratolance::ReportProfile(readings).c_str(), stdout);
    return 0;
}

}  // namespace

int main(int argc, char** argv) {
    Engine::ReturnLargeBlocks();
    // The game goes on if the program that reads its messages is closed. Unlike SIG_IGN, programs that the game starts
    // don't inherit this.
    std::signal(SIGPIPE, [](int) {});
    RestoreLocaleAfterSteam();
    try {
        Arguments arguments = Arguments::Parse(argc, argv);
        if (arguments.help) return std::fputs(Arguments::Usage(), stdout) < 0;
        if (!arguments.profileToReport.empty()) return PrintProfile(arguments);
        if (arguments.remind) {
            ShowReminders(OptionsOf(arguments), arguments.data.empty());
            return 0;
        }
        if (!arguments.map.empty()) {
            CheckMap(arguments);
            setenv("STRATOLANCE_MAP", arguments.map.c_str(), true);
        }
        return arguments.configuration.empty() ? Play(arguments) : PrintConfiguration(arguments);
    } catch (const std::invalid_argument& error) {
        std::fprintf(stderr, "%s\n%s\n", Arguments::Usage(), error.what());
        return 2;
    } catch (const NoDisplay& error) {
        std::fprintf(stderr,
                     "The game can't be seen here (%s): start it in a desktop session, or save a picture of it with "
                     "./play --frames 900 --screenshot hangar.png\n",
                     error.what());
        return 1;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
