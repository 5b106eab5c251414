#include <atomic>
#include <cstdlib>
#include <deque>
#include <thread>

#include <gmock/gmock.h>

#include "core/preferences/EnvPlayerPrefs.h"
#include "core/utilities/ClanUtils.h"
#include "core/utilities/SceneNames.h"
#include "data/economy/CurrenciesData.h"
#include "data/game/IAPPiggyBankData.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/input/Input.h"
#include "engine/net/HttpListener.h"
#include "engine/world/ProgramFolders.h"
#include "game/AppDelegate.h"
#include "game/RunRecord.h"
#include "libs/logging/Logger.h"
#include "match/control/client/MatchControllerClient.h"
#include "match/hud/results/MatchEndView.h"
#include "metagame/AccountPicture.h"
#include "metagame/PlayedGame.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/clans/MetagameClanRequestor.h"
#include "metagame/matchmaking/MetagameMatchmakingRequestor.h"
#include "metagame/party/MetagamePartyCache.h"
#include "metagame/party/MetagamePartyRequestor.h"
#include "metagame/player/MetagamePlayerRequestor.h"
#include "protocol/account_match/end_local_match.pb.h"
#include "protocol/account_match/end_match.pb.h"
#include "screens/ViewControllerFactory.h"
#include "screens/account/InboxViewController.h"
#include "screens/arena/ArenaViewController.h"
#include "screens/battlepass/BattlePassViewController.h"
#include "screens/clans/ClanViewController.h"
#include "screens/conquest/StratoConquestTowerSelectionViewController.h"
#include "screens/contracts/MilitaryContractsViewController.h"
#include "screens/events/StratoCupViewController.h"
#include "screens/hangar/HangarViewController.h"
#include "screens/inventory/InventoryViewController.h"
#include "screens/leaderboard/LeaderboardViewController.h"
#include "screens/lobby/LobbyViewController.h"
#include "screens/lobby/MatchmakingViewController.h"
#include "screens/lootbox/LootboxInventoryViewController.h"
#include "screens/quests/QuestsViewController.h"
#include "screens/store/DailyLoginRewardViewController.h"
#include "screens/store/IAPPiggyBankViewController.h"
#include "screens/store/StoreViewController.h"
#include "screens/workshop/WorkshopViewController.h"
#include "standins/metagame/LocalServer.h"
#include "standins/metagame/NeighbourClans.h"
#include "store/fakes/IAPPopup.h"
#include "support/LogLines.h"
#include "support/TemporaryFolder.h"
#include "ui/framework/SceneWireframe.h"
#include "ui/framework/overlays/CrosshairView.h"
#include "ui/framework/overlays/KeyNavigation.h"

using namespace Stratolance;
using Engine::TimeSpan;

namespace {

/// Gives the test the services that screens receive.
struct Inside : ScreenServices {
    explicit Inside(const ScreenServices& services) : ScreenServices(services) {}
};

/// Another player on the server. Their game has no screens.
class Neighbour {
public:
    Neighbour(const LocalServer& server, const std::function<Engine::DateTime()>& clock)
        : world(clock), game(world, server) {
        game.requestors.player->ChangeXP(1'000'000);
        game.requestors.player->ChangeSoftCurrency(1'000'000);
        world.RunFor(1);
    }
    template <class Action>
    void Do(Action action) {
        const Engine::World::Use use(world);
        action(game);
        for (int i = 0; i < 5; ++i) world.RunFrame(0.02);
    }
    std::string Id() const { return game.caches.player->PlayerId(); }
    const MetagameClanCache& Clan() const { return *game.caches.clan; }

private:
    struct ClockedWorld : Engine::World {
        explicit ClockedWorld(const std::function<Engine::DateTime()>& clock)
            : World({.content = Engine::FindContentFolder(), .waitsForAnswers = true}) {
            Time().SetWallClock(clock);
        }
    } world;
    PlayedGame game;
};

/// A player who leaves pages and questions open for hours, clicks twice, and doesn't wait for a slow server. They use
/// the whole game, while neighbours change their clan and their party.
class Loiterer {
public:
    Loiterer(const std::string& economy, int seed) : random(uint64_t(seed)), seed(seed) {
        std::filesystem::create_directories(device / "settings");
        const auto noHelp = [](const Engine::HttpCall&) { return Engine::HttpAnswer{.status = 404}; };
        server.emplace(LocalServerOptions{.content = Engine::FindContentFolder(),
                                          .help = noHelp,
                                          .takesNoMoney = true,
                                          .profile = economy,
                                          .limits = Patient(),
                                          .seed = uint64_t(seed),
                                          .forTesters = true,
                                          .clock = [this] { return AnswerTime(); }});
        Engine::ReplaceFile(device / "settings/MetagameServers.json",
                            "{\"production\": \"localhost:" + std::to_string(server->Port()) + "\"}");
        for (int i = 0; i < 3; ++i) neighbours.push_back(std::make_unique<Neighbour>(*server, Clock()));
        BeginAccount();
        BeginGame();
    }
    ~Loiterer() {
        isSlow = false;
        world.reset();
        while (!neighbours.empty()) neighbours.pop_back();
    }

    void LiveUntil(Engine::DateTime end) {
        FlyWell();
        timesClicked.clear();  // Clicks of the day before don't count.
        while (Now() < end) Act();
        CompareWithNewStart();
    }
    Engine::DateTime Now() const { return Engine::DateTime(now); }
    /// Plays with only a gamepad. On the given number of pages it moves the cursor a few steps, then only repeats the
    /// same button.
    void PressOn(int pages);

private:
    static constexpr float FrameSeconds = 1.0f / 30;

    /// Returns limits that never stop the player: hours pass within seconds here, so the hourly limits would be too
    /// low.
    static ServerLimits Patient() {
        ServerLimits limits;
        const Allowance plenty{1e9, 1e9};
        limits.news = limits.looks = limits.storage = limits.storageOfAddress = limits.purchases = plenty;
        limits.experience = limits.newAccounts = plenty;
        return limits;
    }
    std::function<Engine::DateTime()> Clock() const {
        return [this] { return Now(); };
    }
    /// The server's clock. The server asks it on its own thread before it does anything, so waiting here makes the
    /// server slow.
    Engine::DateTime AnswerTime() const {
        while (isSlow) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return Now();
    }
    void SetSlow(bool value) {
        isSlow = value;
        // With waitsForAnswers, no frame passes until the server has answered, so a slow server needs it off.
        if (world) const_cast<Engine::WorldOptions&>(world->Options()).waitsForAnswers = !value;
    }

    Engine::WorldOptions Options() const {
        return {
            .content = Engine::FindContentFolder(), .data = device, .seed = uint64_t(seed), .waitsForAnswers = true};
    }
    void BeginAccount();
    void BeginGame();
    void Run(int frames);
    template <class View>
    View* Shown() {
        return world->FindFirst<View>();
    }
    /// Returns the services of the running game. Null while the game starts.
    std::unique_ptr<Inside> LookInside();

    void Act();
    void Visit();
    void LookForMatch(LobbyView& lobby);
    void Click();
    float Appeal(const Engine::Control& control);
    void Press(Engine::Key key);
    void LeaveBeforeTheAnswer();
    void LetTimePass();
    void Meddle();
    void Fly();
    void Tap(Engine::GamepadButton button, int frames);
    void WatchPurse();
    void CompareWithNewStart();
    void FlyWell();

    void Note(const std::string& what) {
        constexpr size_t Remembered = 25;
        journal.push_back(Now().ToString("ddd HH:mm:ss") + " " + what);
        if (journal.size() > Remembered) journal.pop_front();
        if (std::getenv("JOURNAL")) std::fprintf(stderr, "%s\n", journal.back().c_str());
    }
    void Report(const std::string& what) {
        std::string before;
        for (const std::string& one : journal) before += "    " + one + "\n";
        ADD_FAILURE() << what << "\nbefore that:\n" << before;
    }
    /// Reports errors in the log, and requests that the server refused.
    void ReadLog();

    const Support::TemporaryFolder device;
    Engine::Random random;
    const int seed;
    std::atomic<int64_t> now{Engine::DateTime(2026, 3, 3, 17, 0, 0).Ticks()};
    std::atomic<bool> isSlow = false;
    std::optional<LocalServer> server;
    std::vector<std::unique_ptr<Neighbour>> neighbours;
    RunRecord record;
    std::optional<Engine::World> world;
    Support::LogLines* log = nullptr;
    std::deque<std::string> journal;
    std::map<std::string, int> timesClicked;
    /// Diamonds and coins when they were last read. Empty if they haven't been read yet.
    std::optional<std::array<int64_t, 2>> purse;
    int64_t spent = 0;
    bool hasGamepad = false;
};

/// Gives the player plenty of everything, and a clan in which they are a member, an officer or the leader.
void Loiterer::BeginAccount() {
    Engine::World beginning(Options());
    beginning.Time().SetWallClock(Clock());
    PlayedGame game(beginning, *server);
    auto& player = *game.requestors.player;
    player.ChangeXP(3'000'000);
    player.ChangeSoftCurrency(3'000'000);
    player.ChangeHardCurrency(20'000);
    for (const std::string& shard : game.configs.Currencies().GetCurrencyIds()) player.GiveGenericCurrency(shard, 500);
    beginning.RunFor(1);
    const auto found = [](PlayedGame& founder) {
        founder.requestors.clan->CreateClan(
            {.name = "Night Watch",
             .language = "en",
             .autoJoin = true,
             .allowApplication = true,
             .badge = ClanUtils::RandomizeBadge(founder.collections.clanBadges)},
            "NWT", [] {}, founder.failure);
        founder.world.RunFor(1);
    };
    Neighbour& anna = *neighbours[0];
    const int role = seed % 3;
    if (role == 2) {
        found(game);
        anna.Do([&](PlayedGame& her) { her.requestors.clan->JoinClan(game.caches.clan->ClanId(), ""); });
    } else {
        anna.Do(found);
        game.requestors.clan->JoinClan(anna.Clan().ClanId(), "");
        beginning.RunFor(1);
        const std::string id = game.caches.player->PlayerId();
        if (role == 1) anna.Do([&](PlayedGame& her) { her.requestors.clan->PromoteMember(id); });
    }
    EnvPlayerPrefs::FinishedOfflineTutorial = true;
}

void Loiterer::BeginGame() {
    SetSlow(false);
    world.reset();
    world.emplace(Options());
    log = &Support::LogLines::Of(*world);
    world->Time().SetWallClock(Clock());
    record.restart = false;
    record.teachesNewPlayers = true;
    RunRecord::Lend(*world, record);
    world->GetScenes().Load("StartScene");
    for (int frames = 0; frames < 3000 && !Shown<HangarView>(); ++frames) {
        now += TimeSpan::FromSeconds(FrameSeconds).Ticks();
        world->RunFrame(FrameSeconds);
        if (frames == 1) Logger::SetLogLevel(Harrowen::Logging::LogLevel::Warning);
    }
    if (!Shown<HangarView>()) throw std::runtime_error("The game doesn't start");
    Note("the hangar");
}

void Loiterer::Run(int frames) {
    for (; frames > 0; --frames) {
        now += TimeSpan::FromSeconds(FrameSeconds).Ticks();
        world->RunFrame(FrameSeconds);
        if (hasGamepad) WatchPurse();
        if (!record.restart) continue;
        ReadLog();
        // With a gamepad, the player may have chosen another language, which restarts the game.
        if (!hasGamepad) Report("The game restarted");
        BeginGame();
    }
}

std::unique_ptr<Inside> Loiterer::LookInside() {
    auto* app = Shown<AppDelegate>();
    return app && app->GetViewControllerFactory() ? app->GetViewControllerFactory()->Make<Inside>() : nullptr;
}

void Loiterer::ReadLog() {
    for (const std::string& line : log->Take()) {
        const bool isWarning = line.starts_with("warning: <MetagameRequestHandler>");
        // Hours pass without a frame. They end the chat's connection and use up its attempts to reconnect.
        const bool isExpected =
            line.find("Code: Cancel") != line.npos || line.find("Exceeded max amount of retries") != line.npos ||
            line.find("Failed to get chat history") != line.npos ||
            // The player sees this message, too.
            line.find("An IAP is already processing") != line.npos || line.find("There is no party") != line.npos;
        if (isExpected) continue;
        if (line.starts_with("error") || line.starts_with("fatal") || isWarning) Report(line);
    }
}

void Loiterer::Act() {
    if (!Scenes::IsHangarActive()) return Fly();
    constexpr int PatienceWithAPage = 12;
    if (random.Range(0, PatienceWithAPage) == 0) Visit();
    const int choice = random.Range(0, 100);
    if (choice < 84) {
        Click();
    } else if (choice < 88) {
        Press(Engine::Key::Escape);
    } else if (choice < 94) {
        LetTimePass();
    } else if (choice < 96) {
        SetSlow(true);
        Note("the server is slow");
    } else if (choice < 97) {
        Note("away and back");
        for (bool away : {true, false}) {
            world->OnFocus(!away);
            world->OnPause(away);
            if (away) LetTimePass();
        }
    } else {
        Meddle();
    }
    Run(random.Range(1, random.Range(0, 2) ? 10 : 60));
    if (isSlow && random.Range(0, 4) == 0) {
        Note("the server answers");
        SetSlow(false);
    }
    ReadLog();
}

void Loiterer::Press(Engine::Key key) {
    Note(std::string(Engine::EnumName(key)));
    for (bool down : {true, false}) Engine::Input::Of(*world).Queue().Push(Engine::KeyChange{key, down});
}

using Factory = ViewControllerFactory;
using Page = std::unique_ptr<ViewController>;

template <class Screen>
Page Make(Factory& factory) {
    return factory.Make<Screen>();
}
Page MakeWorkshop(Factory& factory, const char* tab) {
    auto workshop = factory.CreateWorkshopViewController();
    workshop->SetInitialTab(tab);
    return workshop;
}

Page MakeLobby(Factory& factory) {
    return factory.CreateLobbyViewController();
}

/// Screens that replace the hangar. The lobby is listed several times, so that the player flies often.
constexpr Page (*Rooms[])(Factory&) = {
    [](Factory& factory) { return MakeWorkshop(factory, WorkshopView::TabAircrafts); },
    [](Factory& factory) { return MakeWorkshop(factory, WorkshopView::TabUpgrades); },
    [](Factory& factory) { return MakeWorkshop(factory, WorkshopView::TabCustomization); },
    &Make<LootboxInventoryViewController>,
    &Make<QuestsViewController>,
    &MakeLobby,
    &MakeLobby,
    &MakeLobby,
};
/// Screens that open on top of the hangar.
constexpr Page (*Pages[])(Factory&) = {
    &Make<StoreViewController>,
    &Make<InventoryViewController>,
    &Make<BattlePassViewController>,
    &Make<MilitaryContractsViewController>,
    &Make<StratoConquestTowerSelectionViewController>,
    &Make<ArenaViewController>,
    &Make<StratoCupViewController>,
    &Make<InboxViewController>,
    &Make<DailyLoginRewardViewController>,
    &Make<IAPPiggyBankViewController>,
    [](Factory& factory) { return factory.CreateArmsRaceViewController(); },
    [](Factory& factory) -> Page { return factory.CreateLeaderboardViewController(LeaderboardType::Global); },
};

void Loiterer::Visit() {
    const auto inside = LookInside();
    if (!inside || inside->wireframe.IsLoading() || Shown<Harrowen::Store::Fakes::IAPPopup>()) return;
    const auto open = [&](const auto& pages) { return pages[random.Range(0, int(std::size(pages)))](inside->factory); };
    ViewController* below = inside->wireframe.CurrentViewController();
    const int choice = random.Range(0, 20);
    if (choice < 7) {
        inside->wireframe.PresentViewController(open(Rooms));
    } else if (!dynamic_cast<HangarViewController*>(below)) {
        inside->wireframe.PresentViewController(inside->factory.CreateHangarViewController());
    } else {
        below->DismissPresentedViewController();
        Run(2);
        if (below->IsPresentingViewController()) return;
        if (choice < 9) {
            OpenClan(*below, *inside);
        } else {
            below->PresentViewController(open(Pages));
        }
    }
    Run(20);
    Note("to " + inside->wireframe.TopMostViewController()->View()->Owner().Name());
    if (auto* lobby = Shown<LobbyView>(); lobby && random.Range(0, 2) == 0) LookForMatch(*lobby);
}

void Loiterer::LookForMatch(LobbyView& lobby) {
    SetSlow(false);
    Note("looks for a match");
    lobby.startButton->button->Click();
    for (int tries = 1; tries < 150 && Scenes::IsHangarActive(); ++tries) {
        Run(10);
        if (Shown<MatchmakingView>()) {
            std::this_thread::sleep_for(std::chrono::milliseconds(100));  // Other players join in real time.
        } else if (tries % 5 == 0) {
            Click();  // The game may show a question first.
        }
    }
}

/// Returns the widget's path within its view, which is the same wherever the view is.
std::string NameInItsView(const std::string& path) {
    const size_t end = path.rfind("View/");
    return path.substr(end == path.npos ? 0 : path.rfind('/', end) + 1);
}

/// Returns true if the control buys, claims, gives or changes something, judging by its name.
bool IsDeed(const std::string& path) {
    const size_t parent = path.rfind('/', path.rfind('/') - 1);
    const std::string name = Engine::ToLower(path.substr(parent + 1));
    constexpr const char* Deeds[] = {
        "buy",     "purchase", "claim",  "action", "open",   "unlock", "upgrade",  "use",     "start",  "right",
        "collect", "add",      "remove", "join",   "accept", "reject", "kick",     "promote", "create", "challenge",
        "battle",  "play",     "soft",   "hard",   "refill", "ready",  "activate", "confirm", "wars"};
    return std::ranges::any_of(Deeds, [&](const char* deed) { return name.find(deed) != name.npos; });
}

/// Returns how likely the player is to press the control. Prefers controls that were clicked less often, and actions
/// over links to other pages.
float Loiterer::Appeal(const Engine::Control& control) {
    const Engine::Entity& widget = control.Owner();
    const std::string path = widget.Path();
    if (!control.IsActiveAndEnabled() || !control.CanInteract()) return 0;
    if (widget.Name() == "reconnectButton") return 0;  // This button restarts the game.
    const bool isAside = path.find("/topBar/") != path.npos || path.find("ChatView") != path.npos;
    const float wish = isAside ? 0.2f : IsDeed(path) ? 6 : 1;
    return wish / float(1 + timesClicked[NameInItsView(path)]);
}

void Loiterer::Click() {
    const auto inside = LookInside();
    ViewController* screen = inside ? inside->wireframe.TopMostViewController() : nullptr;
    if (!screen || !screen->View()) return;
    const std::string name = screen->View()->Owner().Name();
    if (name == "MatchmakingView" && random.Range(0, 5) > 0) return Run(60);  // A match starts soon.
    // The player doesn't change the language, delete the account or report others.
    if (name == "SettingsView" || name == "ReportView") return Press(Engine::Key::Escape);
    auto* payment = Shown<Harrowen::Store::Fakes::IAPPopup>();
    Engine::Entity& top = payment ? payment->Owner() : screen->View()->Owner();
    auto controls = top.GetAllInChildren<Engine::Control>();
    float all = 0;
    for (auto* one : controls) all += Appeal(*one);
    constexpr float Boring = 0.2f;
    if (all < Boring) return Press(random.Range(0, 2) ? Engine::Key::Escape : Engine::Key::Space);
    float left = random.Range(0.0f, all);
    const auto found = std::ranges::find_if(controls, [&](auto* one) { return (left -= Appeal(*one)) <= 0; });
    const Engine::Ref<Engine::Control> chosen(found == controls.end() ? controls.front() : *found);
    const std::string path = chosen->Owner().Path();
    ++timesClicked[NameInItsView(path)];
    KeyNavigation::ScrollIntoView(*chosen);
    Run(2);
    if (!chosen || !KeyNavigation::CanBePressed(*chosen)) return;
    const bool isField = dynamic_cast<Engine::InputField*>(chosen.Get());
    const Engine::Vector2 place = KeyNavigation::CenterOf(*chosen);
    const int clicks = random.Range(0, 3) == 0 ? 2 : 1;
    const bool isImpatient = IsDeed(path) && random.Range(0, 5) == 0;
    if (isImpatient) SetSlow(true);
    Note((clicks == 2 ? "two clicks on " : "a click on ") + path);
    for (int i = 0; i < clicks; ++i) {
        Engine::InterfaceInput::Of(*world).Click(place);
        if (i + 1 < clicks) Run(random.Range(2, 12));
    }
    if (isImpatient) return LeaveBeforeTheAnswer();
    // Sometimes time passes while the result is still open.
    if (IsDeed(path) && random.Range(0, 8) == 0) Run(random.Range(1, 40)), LetTimePass();
    if (!isField) return;
    Run(2);
    const std::string word = "Wolf" + std::to_string(random.Range(10, 1000));
    Engine::Input::Of(*world).Queue().Push(Engine::TypedText{word});
}

/// The player has requested something and closes one page after another while the server is slow.
void Loiterer::LeaveBeforeTheAnswer() {
    Note("leaves without waiting for the answer");
    for (int pages = random.Range(1, 4); pages > 0; --pages) {
        Run(random.Range(1, 25));
        Press(Engine::Key::Escape);
    }
    Run(random.Range(1, 40));
    SetSlow(false);
    Run(15);
}

/// Moves the clock while everything stays open. Prefers moments around full hours, when most events begin and end.
void Loiterer::LetTimePass() {
    constexpr int64_t Minute = TimeSpan::TicksPerSecond * 60, Hour = 60 * Minute;
    const int64_t untilHour = Hour - now % Hour;
    const int64_t spans[] = {Minute, 10 * Minute, untilHour - Minute, untilHour + 1, untilHour + Hour, 3 * Hour};
    const int64_t span = std::max(Minute / 6, spans[random.Range(0, int(std::size(spans)))]);
    now += span;
    Note("time passes: " + std::to_string(span / Minute) + " min");
}

/// Lets another player act on the player's party or clan.
void Loiterer::Meddle() {
    SetSlow(false);
    const auto inside = LookInside();
    if (!inside) return;
    const std::string player = inside->caches.player->PlayerId(), party = inside->caches.party->PartyId();
    const std::string clan = inside->caches.clan->ClanId();
    Neighbour& one = *neighbours[size_t(random.Range(0, int(neighbours.size())))];
    const std::string other = neighbours[size_t(random.Range(0, int(neighbours.size())))]->Id();
    const std::string target = random.Range(0, 2) ? player : other;
    const int choice = random.Range(0, 10);
    one.Do([&](PlayedGame& game) {
        auto& clans = *game.requestors.clan;
        const bool hasClan = game.caches.clan->HasClan();
        if (!party.empty() && choice < 4 && !game.caches.party->HasParty()) {
            Note("somebody joins the player's party");
            game.requestors.party->JoinParty(party);
        } else if (game.caches.party->HasParty() && choice < 4) {
            Note("somebody leaves the party");
            game.requestors.party->LeaveParty();
        } else if (!hasClan && !clan.empty()) {
            Note("somebody wants to join the player's clan");
            clans.JoinClan(clan, "");
        } else if (hasClan && choice < 6) {
            Note("somebody promotes " + std::string(target == player ? "the player" : "another"));
            clans.PromoteMember(target);
        } else if (hasClan && choice < 8) {
            Note("somebody demotes " + std::string(target == player ? "the player" : "another"));
            clans.DemoteMember(target);
        } else if (hasClan && choice == 8) {
            Note("somebody kicks " + std::string(target == player ? "the player" : "another"));
            clans.KickMember(target);
        } else if (hasClan) {
            Note("somebody leaves the clan");
            clans.LeaveClan();
        }
    });
}

/// Plays a short match. The clock is moved, so that it counts as long enough for a reward.
void Loiterer::Fly() {
    Note("a match");
    SetSlow(false);
    const auto fights = [this] {
        auto* match = Shown<Match::MatchControllerClient>();
        return match && match->Status() == Match::MatchStatus::Ongoing ? match : nullptr;
    };
    for (int tries = 0; tries < 300 && !Scenes::IsHangarActive(); ++tries) {
        Run(10);
        if (auto* match = fights(); match && match->TimeLeft() > 0 && tries > 20) {
            now += TimeSpan::FromMinutes(4).Ticks();
            for (Match::JetSystemsController* jet : match->ActiveJets()) jet->healthComponent->lives = 0;
            SetSlow(random.Range(0, 2) == 0);  // The rewards may arrive after the player has left the match.
        }
        // A match server creates its map in real time.
        if (!fights()) std::this_thread::sleep_for(std::chrono::milliseconds(50));
        if (random.Range(0, 20) == 0) SetSlow(false);
        if (auto* end = Shown<Match::MatchEndView>()) end->OnContinueClick();
    }
    SetSlow(false);
    if (!Scenes::IsHangarActive()) {
        auto* match = Shown<Match::MatchControllerClient>();
        throw std::runtime_error("The match doesn't end: " +
                                 (match ? std::string(Engine::EnumName(match->Status())) : "there is none"));
    }
    Note("back in the hangar");
}

/// Reports some good matches to the server without showing them, so that there is something to claim.
void Loiterer::FlyWell() {
    world.reset();
    {
        Engine::World other(Options());
        other.Time().SetWallClock(Clock());
        PlayedGame game(other, *server);
        const auto wait = [&](const bool& isThere) {
            const auto step = [&] {
                now += TimeSpan::FromSeconds(FrameSeconds).Ticks();
                other.RunFrame(FrameSeconds);
            };
            if (!Support::StepUntil(step, [&] { return isThere; })) throw std::runtime_error("There is no match");
        };
        for (int i = 0; i < 4; ++i) {
            bool found = false, paid = false;
            const auto local = game.requestors.matchmaking->OnMatchLocal.Subscribe([&](const auto&) { found = true; });
            game.requestors.matchmaking->FindMatch("", "deathmatch");
            wait(found);
            protos::EndMatchArgs result;
            result.set_game_mode("deathmatch");
            auto& own = *result.add_teams()->add_players();
            own.set_player_id(game.caches.player->PlayerId());
            own.set_score(900);
            own.set_kills(8);
            now += TimeSpan::FromMinutes(4).Ticks();
            game.requestors.localMatch->EndLocalMatch(result, [&](const auto&) { paid = true; });
            wait(paid);
        }
    }
    BeginGame();
}

void Loiterer::Tap(Engine::GamepadButton button, int frames) {
    for (float value : {1.0f, 0.0f}) {
        Engine::Input::Of(*world).Queue().Push(Engine::GamepadButtonChange{1, button, value});
        Run(2);
    }
    Run(frames);
}

void Loiterer::WatchPurse() {
    const auto inside = LookInside();
    if (!inside) return purse.reset();
    const std::array now{inside->caches.player->HardCurrency(), inside->caches.player->SoftCurrency()};
    for (size_t i = 0; purse && i < now.size(); ++i) {
        if (now[i] >= (*purse)[i]) continue;
        spent += (*purse)[i] - now[i];
        Note("pays " + std::to_string((*purse)[i] - now[i]) + (i == 0 ? " diamonds" : " coins"));
    }
    purse = now;
}

void Loiterer::PressOn(int pages) {
    using enum Engine::GamepadButton;
    hasGamepad = true;
    for (; pages > 0; --pages) {
        if (!Scenes::IsHangarActive()) Fly();
        if (Engine::Input::Of(*world).Gamepads().empty()) {
            Engine::Input::Of(*world).Queue().Push(Engine::GamepadAdded{{.id = 1}});
            Run(80);  // The game looks for new gamepads every two seconds.
        }
        if (random.Range(0, 4) > 0) Visit();
        const auto look = [this] {
            const auto* cursor = Shown<CrosshairView>();
            const Engine::Entity* under = cursor ? Engine::InterfaceRaycaster::Top(cursor->Place()) : nullptr;
            return under ? under->Path() : "nothing";
        };
        const int steps = random.Range(0, 6);
        for (int i = 0; i < steps; ++i) {
            constexpr Engine::GamepadButton Directions[] = {Left, Right, Up, Down};
            const Engine::GamepadButton direction = Directions[random.Range(0, 4)];
            Tap(direction, random.Range(0, 12));
            Note(std::string(Engine::EnumName(direction)) + " to " + look());
        }
        if (steps > 0) {  // The cursor was moved deliberately, so this press may cost something.
            Note("A on " + look());
            Tap(South, 60);
        }
        const int64_t before = spent;
        for (int presses = random.Range(4, 16); presses > 0 && Scenes::IsHangarActive(); --presses) {
            Note("once more on " + look());
            Tap(South, random.Range(0, 25));
        }
        Run(45);
        if (spent > before) Report("Repeating one button has cost " + std::to_string(spent - before));
        if (Shown<Harrowen::Store::Fakes::IAPPopup>()) Press(Engine::Key::Escape), Run(5);
        ReadLog();
    }
}

void Loiterer::CompareWithNewStart() {
    if (!Scenes::IsHangarActive()) Fly();
    SetSlow(false);
    const auto look = [this] {
        const auto inside = LookInside();
        inside->wireframe.PresentViewController(inside->factory.CreateHangarViewController());
        Run(30);
        AskForAll(*inside->requestors, inside->caches);
        Run(12 * 30);
        // The game now knows whether there are messages. It would fetch them when the hangar opens again.
        if (inside->caches.inbox->Dirty()) inside->requestors->inbox->GetAll();
        Run(30);
        Picture seen = LookAt(inside->caches);
        // A full piggy bank that nobody opened stays visible until the next start.
        const int patience = inside->configs.IAPPiggyBanks().TimeToExpireWhenFullInSeconds();
        if (inside->caches.iapPiggyBank->IsBankExpired(patience)) seen["bank points"] = 0;
        return seen;
    };
    Picture shown = look();
    Note("a new start");
    BeginGame();
    Picture anew = look();
    // Clans of bots answer an application when the player logs in, so these values may differ.
    const std::string clan = LookInside()->caches.clan->ClanId();
    const bool isTheirs = std::ranges::any_of(Local::NeighbourClans, [&](auto& one) { return clan == one.id; });
    if (shown["clan"] == 0 && isTheirs) {
        for (const char* news : {"clan", "~war", "war claimed"}) shown.erase(news), anew.erase(news);
    }
    const std::string differences = Differences(shown, anew);
    if (!differences.empty()) Report("The open game showed other values than a new start:\n" + differences);
}

struct OpenPages : testing::TestWithParam<std::tuple<std::string, int>> {};

int Wished(const char* name, int otherwise) {
    const char* wished = std::getenv(name);
    return wished ? std::atoi(wished) : otherwise;
}

}  // namespace

// The server never refuses what the player does while pages are open, and the game shows true values. To play a week
// with other random choices, which takes some minutes, set DAYS=7 and SEED=3 in the environment. JOURNAL=1 prints each
// step.

TEST_P(OpenPages, ShowTrueValuesWhileTimePasses) {
    const auto& [economy, seed] = GetParam();
    Loiterer player(economy, seed + Wished("SEED", 0));
    const Engine::DateTime begin = player.Now();
    const int days = Wished("DAYS", 0);
    if (days == 0) player.LiveUntil(begin.AddHours(4));
    for (int day = 1; day <= days; ++day) player.LiveUntil(begin.AddDays(day));
}

INSTANTIATE_TEST_SUITE_P(Economies, OpenPages, testing::Values(std::tuple("", 1), std::tuple("new-economy", 2)));

// Set PAGES=500 in the environment to test more pages.
TEST(OpenPagesByGamepad, RepeatingOneButtonNeverBuysAnything) {
    constexpr int Pages = 40;
    for (const auto& [economy, seed] : {std::tuple("", 5), std::tuple("new-economy", 6)}) {
        Loiterer(economy, seed + Wished("SEED", 0)).PressOn(Wished("PAGES", Pages));
    }
}
