/*
 * Starts the complete game without a screen and checks that players reach the hangar with the
 * right account, whatever happens to files, servers and connections. In StartUpTest, one call of
 * Run is one start of the program, and the data folder carries everything from one start to the
 * next. ConnectionLossTest brings a single game to the hangar and keeps it open, so that its tests
 * can break the connection or refuse a login there. When the game wants to restart, it sets a flag
 * in its RunRecord. Nothing here restarts it by itself: the tests check the flag or call Run
 * again.
 */
#include <gmock/gmock.h>

#include <thread>

#include "core/audio/AudioEvents.h"
#include "core/preferences/EnvPlayerPrefs.h"
#include "core/preferences/Settings.h"
#include "core/utilities/ShareSheetUtils.h"
#include "data/social/ChatData.h"
#include "data/social/ChatPassword.h"
#include "engine/audio/Audio.h"
#include "engine/base/Crypto.h"
#include "engine/base/Files.h"
#include "engine/device/Device.h"
#include "engine/net/Listen.h"
#include "engine/ui/Control.h"
#include "engine/ui/text/Text.h"
#include "engine/world/ProgramFolders.h"
#include "game/AppDelegate.h"
#include "game/ConnectionLoss.h"
#include "game/OwnServer.h"
#include "game/RunRecord.h"
#include "game/StorePage.h"
#include "libs/analytics/SentEvents.h"
#include "libs/clock/AppDateTime.h"
#include "libs/installation/PlayerProfile.h"
#include "libs/mqtt/Mqtt.h"
#include "libs/quenza/QuenzaClient.h"
#include "metagame/PlayedGame.h"
#include "metagame/requests/AuthFile.h"
#include "platform/services/metagameconnection/MetagameClient.h"
#include "platform/services/metagameconnection/authentication/MetagameAuthenticationClient.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/account_match/change_soft_currency.pb.h"
#include "protocol/platform/login/create_account_args.pb.h"
#include "protocol/platform/login/create_account_response.pb.h"
#include "screens/account/AccountBannedViewController.h"
#include "screens/hangar/HangarViewController.h"
#include "screens/inventory/InventoryView.h"
#include "screens/quests/QuestsViewController.h"
#include "screens/quests/QuestsWidgetView.h"
#include "screens/workshop/WorkshopViewController.h"
#include "standins/metagame/Account.h"
#include "standins/metagame/LocalServer.h"
#include "standins/metagame/Metagame.h"
#include "standins/metagame/Request.h"
#include "support/Await.h"
#include "support/FreePort.h"
#include "support/TemporaryFolder.h"
#include "ui/framework/overlays/LoadingView.h"
#include "ui/framework/popups/GenericPopupViewController.h"

using namespace Stratolance;

namespace {

/// Runs the whole game without a screen on its own server, with a data folder for one player's device.
class StartUpTest : public testing::Test {
protected:
    /// Plays one run of at most the given number of frames. Returns true if it reached the hangar. Breaks the
    /// connection after `cutAt` frames. If the game offers to try again, the player accepts, which may request a
    /// restart.
    bool Run(int frames, int cutAt = -1) {
        // Tells two kinds of failure apart, since Run returns false both when the game asks for a
        // restart and when the frames run out. Callers use it to decide whether a second run makes
        // sense.
        restartAsked = false;
        Engine::WorldOptions options;
        options.content = Engine::FindContentFolder();
        options.data = device;
        options.waitsForAnswers = true;
        Engine::World world(options);
        RunRecord record;
        RunRecord::Lend(world, record);
        world.GetScenes().Load("StartScene");
        for (int frame = 0; frame < frames; ++frame) {
            world.RunFrame(1.0 / 60);
            AppDelegate* app = world.FindFirst<AppDelegate>();
            // The default of -1 matches no frame. A cut that comes before the game exists has no
            // effect.
            if (frame == cutAt && app && app->Game()) app->Game()->ForceDisconnect();
            // The texts are read before the click, which may close the popup. Each popup replaces
            // the message of the one before.
            if (auto* popup = world.FindFirst<GenericPopupView>()) {
                message.clear();
                for (auto* text : popup->Owner().GetAllInChildren<Engine::Text>()) message += text->GetText() + "\n";
                for (auto* button : popup->Owner().GetAllInChildren<Engine::Button>()) {
                    const std::string& name = button->Owner().Name();
                    // Without an answer, beginsAnew decides: true skips all buttons but
                    // "rightButtonComponent", and false skips just that one, so the first other
                    // button gets the click. With an answer, only the button of that name is
                    // clicked.
                    if (answer.empty() ? beginsAnew != (name == "rightButtonComponent") : name != answer) continue;
                    button->OnClick();
                    break;
                }
            }
            // Comes before the search for the hangar, so a run that asks for a restart doesn't
            // count as a success even if the hangar is open.
            restartAsked = record.restart;
            if (restartAsked) return false;
            if (!world.FindFirst<HangarView>()) continue;
            // Copied while the game still runs, because tests read the values after the world is
            // gone.
            playerId = EnvPlayerPrefs::PlayerId;
            sessions = EnvPlayerPrefs::SessionCount;
            framesToHangar = frame;
            return true;
        }
        return false;
    }

    const Support::TemporaryFolder device;
    std::string playerId;
    std::string message;  // texts of the last popup
    int sessions = 0;
    int framesToHangar = 0;
    bool restartAsked = false;
    /// The player's answer if their account is lost: true starts a new one.
    bool beginsAnew = false;
    /// Name of the button that the player clicks in every popup. If it is empty, beginsAnew decides.
    std::string answer;
};

TEST_F(StartUpTest, ReachesTheHangarAndRecognisesThePlayerNextTime) {
    ASSERT_TRUE(Run(2000));
    const std::string first = playerId;
    EXPECT_FALSE(first.empty());
    ASSERT_TRUE(Run(2000));
    EXPECT_EQ(playerId, first);
    // The count is stored on the device, so the second start continues it.
    EXPECT_EQ(sessions, 2);
}

/// A game that the test stops at certain moments.
struct StartedGame {
    explicit StartedGame(const std::filesystem::path& device)
        : world({.content = Engine::FindContentFolder(), .data = device, .waitsForAnswers = true}) {
        RunRecord::Lend(world, record);
        world.GetScenes().Load("StartScene");
    }
    // Plays up to 2000 frames, which are 33 seconds of the game's time. Stops without a frame if
    // the condition holds already.
    bool RunUntil(const std::function<bool()>& reached) {
        for (int frame = 0; frame < 2000 && !reached(); ++frame) world.RunFrame(1.0 / 60);
        return reached();
    }

    Engine::World world;
    RunRecord record;
};

/// Other users of the computer can see the port and connect to it.
TEST_F(StartUpTest, TheGamesOwnServerKeepsOutOtherGames) {
    Engine::World world({.content = Engine::FindContentFolder(), .data = device});
    RunRecord record;
    RunRecord::Lend(world, record);
    const OwnServer server;
    // Connects as another program could and asks for an account. A connection that was refused
    // still sends the request, which must then fail through the second callback.
    const auto canPlay = [&](const std::string& password) {
        Quenza::QuenzaClient game;
        game.Connect(server.Address(), server.Port(), {{"password", password}});
        Support::RunUntil(world, [&] { return game.State() != Quenza::QuenzaClientState::Connecting; });
        // Empty until one of the two callbacks has run, so the wait below ends with a refusal as
        // well as with an account.
        std::optional<bool> hasAccount;
        game.Request(Quenza::QuenzaRequest::For<protos::login::CreateAccountResponse>(
            "metagame.authenticationHandler.createAccount", protos::login::CreateAccountArgs(),
            [&](const auto&) { hasAccount = true; }, [&](const auto&) { hasAccount = false; }));
        Support::RunUntil(world, [&] { return hasAccount.has_value(); });
        return *hasAccount;
    };
    EXPECT_FALSE(canPlay(""));
    EXPECT_FALSE(canPlay("wrong"));
    // The right password has to work, or the two refusals above could have another cause.
    EXPECT_TRUE(canPlay(server.Password()));
}

// Closes the game after 0 frames, then after 1, 2 and so on, each time with a new world on the
// same data folder. This covers each frame of the start until the game object exists, and the
// limit of 100 keeps the loop finite if it never does.
TEST_F(StartUpTest, EndsInGoodOrderIfThePlayerClosesTheWindowAtOnce) {
    bool begun = false;
    for (int frames = 0; !begun; ++frames) {
        ASSERT_LT(frames, 100);
        StartedGame started(device);
        for (int i = 0; i < frames; ++i) started.world.RunFrame(1.0 / 60);
        started.world.Quit();
        started.world.RunFrame(1.0 / 60);
        begun = started.world.FindFirst<AppDelegate>()->Game();
    }
}

TEST_F(StartUpTest, TheHangarHasSoundsButNoMusicIfThePlayerHasSwitchedItOff) {
    StartedGame started(device);
    Settings::Load();
    Settings::MusicOn = false;
    // Saved before the first frame, so the game already finds the music switched off when it
    // starts.
    Settings::Save();
    std::vector<uint32_t> sounds;
    const auto heard = Engine::Audio::Of(started.world).OnCall.Subscribe([&](const Engine::AudioCall& call) {
        if (call.kind == Engine::AudioCall::Event) sounds.push_back(call.event);
    });
    ASSERT_TRUE(started.RunUntil([&] { return started.world.FindFirst<HangarView>(); }));
    EXPECT_THAT(sounds, testing::Contains(AudioEvents::MusicOff));
    // Forgets the sounds of the start, so that those found below come from the click.
    sounds.clear();
    started.world.FindFirst<HangarView>()->inventoryButton->Click();
    EXPECT_THAT(sounds, testing::Not(testing::IsEmpty()));
}

/// The addresses of the rules come with the configuration, which a refused login doesn't bring.
TEST_F(StartUpTest, BannedPlayersCanReadTheRules) {
    StartedGame started(device);
    Engine::World& world = started.world;
    // Stops in the first frame with a connection, to refuse the login as early as possible.
    ASSERT_TRUE(started.RunUntil([&world] {
        AppDelegate* app = world.FindFirst<AppDelegate>();
        return app && app->Game() && app->Game()->IsConnected();
    }));
    world.FindFirst<AppDelegate>()->Game()->Connection().OnLoginRefused({"403", "", {}});
    ASSERT_TRUE(started.RunUntil([&world] { return world.FindFirst<AccountBannedView>(); }));
    const auto& view = *world.FindFirst<AccountBannedView>();
    for (const auto& button : {view.fairPlayButton, view.privacyPolicyButton}) {
        EXPECT_TRUE(button->Owner().ActiveInHierarchy());
    }
}

TEST_F(StartUpTest, OffersToTryAgainIfAccountsCannotBeStored) {
    // A folder in the place of the database can't be opened as a file.
    std::filesystem::create_directories(device / "metagame_server.sqlite");
    EXPECT_FALSE(Run(2000));
    EXPECT_TRUE(restartAsked);
    // Works only on an empty folder, so it also fails if the game has put something into it.
    std::filesystem::remove(device / "metagame_server.sqlite");
    EXPECT_TRUE(Run(2000));
}

TEST_F(StartUpTest, TellsNewPlayersIfTheirListOfServersIsInTheWrongFolder) {
    const std::filesystem::path misplaced = device / "MetagameServers.json";
    Engine::ReplaceFile(misplaced, R"({"production": "192.168.1.5"})");
    EXPECT_FALSE(Run(2000));
    // The message has to name both the place where the file is and the place where it belongs.
    EXPECT_THAT(message,
                testing::HasSubstr(misplaced.string() + " → " + (device / "settings/MetagameServers.json").string()));
    std::filesystem::remove(misplaced);
    // Without the misplaced file the player gets an account. From then on the same file must not
    // stop the game.
    ASSERT_TRUE(Run(2000));
    Engine::ReplaceFile(misplaced, R"({"production": "192.168.1.5"})");
    EXPECT_TRUE(Run(2000)) << "somebody with an account may keep the file for friends";
}

TEST_F(StartUpTest, TellsThePlayerIfTheCertificateCannotBeRead) {
    std::filesystem::create_directories(device / "settings");
    // With this address the game encrypts the connection, although it leads to this machine, so it
    // has to read the certificate.
    Engine::ReplaceFile(device / "settings/MetagameServers.json", R"({"production": "0.0.0.0"})");
    // Permissions don't stop root, who may run the tests, but nobody can read a folder as a file.
    std::filesystem::create_directory(device / "zorv-cert.crt");
    EXPECT_FALSE(Run(2000));
    EXPECT_THAT(message, testing::HasSubstr((device / "zorv-cert.crt").string()));
}

TEST_F(StartUpTest, InvitationsToPartiesOnThePlayersOwnServerExplainHowToPlayTogether) {
    StartedGame started(device);
    Engine::World& world = started.world;
    ASSERT_TRUE(started.RunUntil([&] { return world.FindFirst<HangarView>(); }));
    const auto answer = [&] {
        // Runs 30 frames, half a second, so that a popup has time to open. The lambda counts its
        // own calls and first returns true in the 31st, before another frame.
        started.RunUntil([frames = 0]() mutable { return ++frames > 30; });
        std::string texts;
        for (auto* popup : world.FindAll<GenericPopupView>()) {
            for (auto* text : popup->Owner().GetAllInChildren<Engine::Text>()) texts += text->GetText();
        }
        return texts;
    };
    // An ordinary invitation needs no explanation. Only the code of a party does, because the
    // party is on the player's own server.
    ShareSheetUtils::InviteFriends("https://example.org");
    EXPECT_EQ(answer(), "");
    ShareSheetUtils::ShareParty("ABC123");
    EXPECT_THAT(answer(), testing::HasSubstr("docs/playing-with-friends.md"));
}

TEST_F(StartUpTest, TellsThePlayerIfTheAccountCannotBeRead) {
    ASSERT_TRUE(Run(2000));
    {
        // Opens the accounts directly, without the game. The block closes the database before the
        // next run opens it.
        Engine::World world({.content = Engine::FindContentFolder()});
        Local::Metagame metagame(device / "metagame_server.sqlite");
        metagame.Change([&](Local::Request& request) {
            protos::AuthenticateResponse& player = request.Find(playerId)->player;
            player.set_created_at_unix(player.created_at_unix() * 1000);  // some servers count milliseconds
        });
    }
    EXPECT_FALSE(Run(2000));
    EXPECT_TRUE(restartAsked);
    // The popup has to pass on the actual cause, not just say that something went wrong.
    EXPECT_THAT(message, testing::HasSubstr("out of range"));
}

TEST_F(StartUpTest, RecognisesThePlayerIfAFileIsLostOrDamaged) {
    ASSERT_TRUE(Run(2000));
    const std::string first = playerId;
    // Only the login is lost. The game's own server still has the account and has to lead the
    // player back to it.
    std::filesystem::remove(device / "auth.json");
    ASSERT_TRUE(Run(2000));
    EXPECT_EQ(playerId, first);
    // These are a file that ends too early, valid JSON without a login in it, and a complete login
    // that the server doesn't know. All three have to lead back to the same account.
    for (const char* damaged : {"{\"Id\": \"", "null", R"({"Id": "of another server", "SecurityToken": "x"})"}) {
        Engine::ReplaceFile(device / "auth.json", damaged);
        ASSERT_TRUE(Run(2000)) << damaged;
        EXPECT_EQ(playerId, first) << damaged;
    }
    // Now the accounts themselves are damaged, and there is nothing to go back to. The first run
    // declines a new account and must not get one. With beginsAnew the game asks for a restart,
    // and the run after it has a new player.
    Engine::ReplaceFile(device / "metagame_server.sqlite", std::string(10'000, 'x'));
    EXPECT_FALSE(Run(2000)) << "an account must not be replaced without asking";
    beginsAnew = true;
    EXPECT_FALSE(Run(2000));
    ASSERT_TRUE(restartAsked);
    ASSERT_TRUE(Run(2000));
    EXPECT_NE(playerId, first);
    // The damaged file is kept under another name, so nothing is lost for good.
    EXPECT_TRUE(std::filesystem::exists(device / "metagame_server.sqlite.damaged-1"));
}

TEST_F(StartUpTest, RecognisesThePlayerOnEachOfTheirServers) {
    // Names no database, so the accounts end with the server. The last part of the test relies on
    // this.
    const auto start = [](uint16_t port = Support::FreePort()) {
        return std::make_unique<LocalServer>(LocalServerOptions{.content = Engine::FindContentFolder(), .port = port});
    };
    std::unique_ptr<LocalServer> anns = start();
    const std::unique_ptr<LocalServer> bens = start();
    std::filesystem::create_directories(device / "settings");
    int restarts = 0;
    // Returns the player's id. Empty if they don't reach the hangar.
    const auto playOn = [&](const LocalServer& server) {
        Engine::ReplaceFile(device / "settings/MetagameServers.json",
                            "{\"production\": \"localhost:" + std::to_string(server.Port()) + "\"}");
        // Allows for two restarts. The counter tells afterwards how many were needed, with 0 for a
        // player who gets in at once.
        for (restarts = 0; restarts < 3; ++restarts) {
            if (Run(1000)) return playerId;
            if (!restartAsked) break;
        }
        return std::string();
    };
    const std::string onAnns = playOn(*anns);
    // Kept to put an old login back later, as a player with a backup might.
    const std::string login = Engine::ReadFile(device / "auth.json").value();
    // Ben's server doesn't know the login from Ann's, so the player has to agree to a new account
    // there.
    beginsAnew = true;
    const std::string onBens = playOn(*bens);
    EXPECT_NE(onBens, onAnns);
    // From here on the player declines new accounts, so both servers must find the earlier logins
    // by themselves, from the copies that the game keeps for each server.
    beginsAnew = false;
    EXPECT_EQ(playOn(*anns), onAnns);
    EXPECT_EQ(playOn(*bens), onBens);

    // The player asks for an account on a third server, but ends the game before they get it.
    std::filesystem::rename(device / "auth.json", device / "auth.json.other-9");
    // The login in use is missing now, so both ids have to come from the copies.
    EXPECT_EQ(playOn(*anns), onAnns);
    EXPECT_EQ(playOn(*bens), onBens);

    // Removes both the login in use and the copy for Ann's server, so that nothing leads back to
    // the first account there.
    std::filesystem::remove(device / "auth.json");
    std::filesystem::remove(device / ("auth.json.server-localhost-" + std::to_string(anns->Port())));
    const std::string newOnAnns = playOn(*anns);
    EXPECT_NE(newOnAnns, onAnns) << "a new account must stay";
    EXPECT_EQ(playOn(*bens), onBens);
    // The visit to Ben's server in between must not bring back the older account.
    EXPECT_EQ(playOn(*anns), newOnAnns);
    // A login that the player puts into place by hand takes precedence over the copy for this
    // server.
    Engine::ReplaceFile(device / "auth.json", login, Engine::PrivateFile);
    EXPECT_EQ(playOn(*anns), onAnns) << "players can go back to an old login";
    EXPECT_EQ(playOn(*bens), onBens);

    const uint16_t port = anns->Port();
    // The new server has the same port and so the same address, but no accounts. The old server
    // has to end first to free the port.
    anns.reset();
    anns = start(port);
    beginsAnew = true;
    EXPECT_NE(playOn(*anns), "") << "the player's old accounts are gone";
    EXPECT_EQ(restarts, 2) << "one for the earlier login, and one for the new account";
    // Covers the login in use, the copies for each server and those set aside, as all of them let
    // somebody play as this player.
    for (auto& file : std::filesystem::directory_iterator(device)) {
        if (!file.path().filename().string().starts_with("auth.json")) continue;
        EXPECT_EQ(file.status().permissions(), std::filesystem::perms(Engine::PrivateFile)) << file.path();
    }
}

/// Friends' servers that have the same address in different homes, so only one of them runs at a time. Each accepts the
/// logins for all others, like the server of a host who wants to use them.
class FriendsServersTest : public StartUpTest {
protected:
    FriendsServersTest() { std::filesystem::create_directories(device / "settings"); }

    std::filesystem::path CertificateOf(const std::string& host) const { return device / (host + ".crt"); }
    /// Returns the copy of the login for a friend's server.
    std::filesystem::path CopyFor(const std::string& host) const {
        // The name comes from a hash of the certificate, so servers with the same address but
        // different keys have separate copies.
        const std::string certificate = Engine::ReadFile(CertificateOf(host)).value();
        return device / ("auth.json.server-" + Engine::Hex(Engine::Sha256(certificate)));
    }
    /// Starts a friend's server and gives the player its certificate.
    void Visit(const std::string& host) {
        const std::filesystem::path certificate = CertificateOf(host), key = device / (host + ".key");
        // A host keeps the key from the first visit. A name that wasn't used before, such as "cid,
        // with a new key", therefore means a new certificate.
        if (!std::filesystem::exists(certificate)) Engine::MakeServerCertificate({Address}, certificate, key);
        std::filesystem::copy_file(certificate, device / "zorv-cert.crt",
                                   std::filesystem::copy_options::overwrite_existing);
        Engine::ReplaceFile(device / "settings/MetagameServers.json",
                            "{\"production\": \"" + Address + ":" + std::to_string(port) + "\"}");
        // The old server has to free the port for the next one. All of them use the same database,
        // which is why each accepts the logins of the others.
        server.reset();
        server.emplace(LocalServerOptions{.content = Engine::FindContentFolder(),
                                          .database = device / "accounts.db",
                                          .identity = std::make_shared<Engine::ServerIdentity>(certificate, key),
                                          .hosts = {Address},
                                          .port = port});
    }
    /// Returns the player's id on the current server. Empty if they don't reach the hangar.
    std::string Play() {
        // Cleared, so that an empty message afterwards proves that the game didn't ask anything.
        message.clear();
        // Tries a second time only if the first run ended with a request for a restart.
        return Run(1000) || (restartAsked && Run(1000)) ? playerId : "";
    }
    std::string PlayOn(const std::string& host) {
        Visit(host);
        return Play();
    }
    std::string PlayAlone() {
        // Without a list of servers the game starts its own.
        std::filesystem::remove(device / "settings/MetagameServers.json");
        return Play();
    }

    /// Leads to this machine, but the game encrypts the connection, as to any other machine.
    const std::string Address = "0.0.0.0";
    /// Tests change it for a home with another address.
    uint16_t port = Support::FreePort();
    std::optional<LocalServer> server;
};

TEST_F(FriendsServersTest, OnlySeeLoginsThatThePlayerWantsToUseThere) {
    const std::string onCids = PlayOn("cid");
    ASSERT_NE(onCids, "");
    const std::string login = Engine::ReadFile(device / "auth.json").value();
    // Earlier versions named the copy of the login after the address. Cid's server had this one, too.
    const std::filesystem::path byAddress = device / ("auth.json.server-" + Address + "-" + std::to_string(port));
    std::filesystem::copy_file(device / "auth.json", byAddress);
    // No answer is set yet, so Run clicks the first button that isn't the right one, which merely
    // closes the question. The login must not go to Ben's server after that.
    EXPECT_EQ(PlayOn("ben"), "") << "closing the question asks again";
    EXPECT_THAT(message, testing::HasSubstr("a server with another key"));
    // The left button begins a new account on this server. The right one, used further below,
    // takes the existing login there.
    answer = "leftButtonComponent";
    const std::string onBens = PlayOn("ben");
    EXPECT_NE(onBens, "");
    EXPECT_NE(onBens, onCids);
    EXPECT_EQ(PlayOn("cid"), onCids);
    // Leaves Ben's login only under the older kind of name, which the game still has to find.
    std::filesystem::rename(CopyFor("ben"), byAddress);
    EXPECT_EQ(PlayOn("ben"), onBens);
    EXPECT_EQ(PlayOn("cid"), onCids);
    // Servers that the player has used before must not lead to a question.
    EXPECT_EQ(message, "");

    EXPECT_NE(PlayOn("cid, with a new key"), onCids);
    Engine::ReplaceFile(device / "auth.json", login, Engine::PrivateFile);
    EXPECT_EQ(PlayOn("cid, with a new key"), onCids) << "players can go back to an old login";
    answer = "rightButtonComponent";
    // The key is unknown, so the game asks, and this time the player agrees to use the login. The
    // account is the old one, because this server accepts it.
    EXPECT_EQ(PlayOn("cid, with a newer key"), onCids);
    EXPECT_NE(message, "");
    for (const char* known : {"cid", "cid, with a newer key"}) {
        EXPECT_EQ(PlayOn(known), onCids);
        EXPECT_EQ(message, "") << "both accept the login";
    }
}

TEST_F(FriendsServersTest, RecogniseThePlayerWithANewKeyThoughTheyPlayedElsewhereSince) {
    const std::string onCids = PlayOn("cid");
    // Ben's home gets another address, while Cid's is kept for the return.
    const uint16_t cidsPort = std::exchange(port, Support::FreePort());
    answer = "leftButtonComponent";
    ASSERT_NE(PlayOn("ben"), "");
    ASSERT_NE(playerId, onCids);
    port = cidsPort;
    answer = "rightButtonComponent";
    // The login in use is Ben's by now, so the game has to offer the earlier one that belongs to
    // this address.
    EXPECT_EQ(PlayOn("cid, with a new key"), onCids);
    ASSERT_NE(PlayAlone(), "");
    ASSERT_NE(playerId, onCids);
    port = Support::FreePort();
    // Neither key nor address is known now, and the player has been alone in between. The game
    // still has to find the login that was last used with friends.
    EXPECT_EQ(PlayOn("cid, with a new key and address"), onCids);
    // The player says "Yes", but closes the game before it has logged in, and plays alone once more.
    Visit("cid, with a newer key");
    message.clear();
    // Runs of 10, 20, 30 and more frames find the first one that gets as far as the question. It
    // ends within about ten frames after the answer, before the login is complete.
    for (int frames = 10; message.empty() && frames < 1000; frames += 10) Run(frames);
    ASSERT_NE(PlayAlone(), onCids);
    // The interrupted "Yes" must not have lost the login that it was about.
    EXPECT_EQ(PlayOn("cid, with a newer key"), onCids);
    answer = "leftButtonComponent";
    // The address alone must not decide: the player declines, and Dora's server gets a new
    // account.
    EXPECT_NE(PlayOn("dora, with the same address as cid"), "");
    EXPECT_NE(playerId, onCids);
}

TEST_F(FriendsServersTest, DoNotSeeTheLoginAfterALostConnectionEither) {
    Visit("cid");
    StartedGame started(device);
    Engine::World& world = started.world;
    ASSERT_TRUE(started.RunUntil([&] { return world.FindFirst<HangarView>(); }));
    GameInitializer& game = *world.FindFirst<AppDelegate>()->Game();
    // The same as if the player exchanges the certificate, for example because they are in another friend's home.
    EnvPlayerPrefs::ServerOfLogin = EnvPlayerPrefs::PlayerId.Get() + " another";
    // Without this copy, the game has no login that belongs to the current server, so it has to
    // ask before it logs in again.
    std::filesystem::remove(CopyFor("cid"));
    game.ForceDisconnect();
    ASSERT_TRUE(started.RunUntil([&] { return world.FindFirst<GenericPopupView>(); }));
    // While the question is open, nothing may be sent to the server.
    EXPECT_FALSE(game.IsConnected());
    for (auto* button : world.FindFirst<GenericPopupView>()->Owner().GetAllInChildren<Engine::Button>()) {
        if (button->Owner().Name() == "rightButtonComponent") button->OnClick();
    }
    EXPECT_TRUE(started.RunUntil([&] { return game.IsConnected() && !world.FindFirst<LoadingView>(); }));
    // The answer is enough to continue in the running game.
    EXPECT_FALSE(started.record.restart);
}

TEST_F(StartUpTest, TellsWhyTheLoginOnAFriendsServerCannotBeRestored) {
    const LocalServer server({.content = Engine::FindContentFolder()});
    std::filesystem::create_directories(device / "settings");
    Engine::ReplaceFile(device / "settings/MetagameServers.json",
                        "{\"production\": \"localhost:" + std::to_string(server.Port()) + "\"}");
    ASSERT_TRUE(Run(2000));
    const std::string first = playerId;
    // The copy for this server remains, so the game tries to restore the login from it.
    std::filesystem::remove(device / "auth.json");
    std::filesystem::create_directory(device / "auth.json.new");  // in the way of the new file
    // It must report the failure. A new account in place of the old one would be worse than no
    // game.
    EXPECT_FALSE(Run(1000));
    EXPECT_THAT(message, testing::HasSubstr("can't write"));
    std::filesystem::remove(device / "auth.json.new");
    ASSERT_TRUE(Run(2000));
    EXPECT_EQ(playerId, first);
}

TEST_F(StartUpTest, CanBeClosedAtAnyMomentAndStartedAgain) {
    // The runs last 1 to 14 frames and then begin again at 1, so each meets what an interrupted
    // start has left in the folder.
    for (int restart = 0; restart < 20; ++restart) Run(1 + restart % 14);
    ASSERT_TRUE(Run(2000));
    const std::string first = playerId;
    ASSERT_TRUE(Run(2000));
    EXPECT_EQ(playerId, first);
}

TEST_F(StartUpTest, ReachesTheHangarThoughTheConnectionBreaksOnTheWay) {
    ASSERT_TRUE(Run(2000));
    const std::string first = playerId;
    // Measured in a run without a cut. If it took 200 frames, the loop would break the connection
    // after 20, 40 and so on up to 180.
    const int usual = framesToHangar;
    for (int step = 1; step < 10; ++step) {
        const int cutAt = usual * step / 10;
        // The game may either reconnect within the run or ask for a restart. Both have to end with
        // the same player in the hangar.
        ASSERT_TRUE(Run(4000, cutAt) || (restartAsked && Run(2000)))
            << "cut after " << cutAt << " of " << usual << " frames";
        EXPECT_EQ(playerId, first);
    }
}

TEST_F(StartUpTest, OpensTheHangarOnlyWithAConnection) {
    ASSERT_TRUE(Run(2000));
    const int usual = framesToHangar;
    // Breaks the connection in the last frame before the hangar would open. The hangar then has to
    // wait for the new connection, so it opens later than usual.
    ASSERT_TRUE(Run(2000, usual - 1)) << "the game must not restart";
    EXPECT_GT(framesToHangar, usual);
}

TEST_F(StartUpTest, ReportsANewPlayerThoughTheConnectionBreaksWithTheirFirstLogin) {
    StartedGame started(device);
    Engine::World& world = started.world;
    const Support::SentEvents events;
    // Posts itself again until the login is stored, and then breaks the connection. It refers to
    // itself, so it has to stay in scope while the world runs.
    const std::function<void()> breakAfterLogin = [&] {
        if (!AuthFile::HasLocalAuthData()) return world.Post(breakAfterLogin);
        world.FindFirst<AppDelegate>()->Game()->ForceDisconnect();
    };
    world.Post(breakAfterLogin);
    ASSERT_TRUE(started.RunUntil([&] { return world.FindFirst<HangarView>(); }));
    std::vector<std::string> firstLogins, connections;
    for (auto& event : events.all) {
        if (event.id == "PlayerAuthenticated") firstLogins.push_back(event.parameters.at("IsFirstAuth"));
        if (event.id == "QuenzaConnected" || event.id == "QuenzaReconnected") connections.push_back(event.id);
    }
    // One event in all: the login after the break must neither repeat the report nor replace it by
    // one of a known player.
    EXPECT_EQ(firstLogins, std::vector<std::string>{"True"});
    EXPECT_THAT(connections, testing::ElementsAre("QuenzaConnected", "QuenzaReconnected"));
}

/// A game in the hangar whose connection the test can break.
class ConnectionLossTest : public testing::Test {
protected:
    /// Uses the game's own server, or one on this machine if a port is given. Breaks the connection on the way to the
    /// hangar, as soon as `breaksWhen` returns true.
    explicit ConnectionLossTest(uint16_t port = 0, const std::function<bool()>& breaksWhen = {}) {
        std::filesystem::create_directories(device / "settings");
        // With port 0 no list of servers is written, so the game uses its own.
        if (port != 0) {
            Engine::ReplaceFile(device / "settings/MetagameServers.json",
                                "{\"production\": \"localhost:" + std::to_string(port) + "\"}");
        }
        Engine::WorldOptions options;
        options.content = Engine::FindContentFolder();
        options.data = device;
        options.waitsForAnswers = true;
        world.emplace(options);
        RunRecord::Lend(*world, record);
        world->GetScenes().Load("StartScene");
        if (breaksWhen) {
            // Breaks the connection between two answers of the server: the way from login to hangar takes one frame.
            bool isBroken = false;
            std::function<void()> breakAfterLogin = [&] {
                if (!breaksWhen()) return world->Post(breakAfterLogin);
                // The loss has to come before the hangar. A later one would be the case of other
                // tests.
                EXPECT_FALSE(world->FindFirst<HangarView>());
                Game().ForceDisconnect();
                isBroken = true;
            };
            world->Post(breakAfterLogin);
            StartUntil([&] { return isBroken; });
        }
        StartUntil([this] { return world->FindFirst<HangarView>() != nullptr; });
    }

    // Doesn't sleep, unlike RunUntil, so it suits what depends only on frames and on answers that
    // the world waits for.
    void StartUntil(const std::function<bool()>& reached) {
        for (int frame = 0; frame < 2000 && !reached(); ++frame) RunFrame();
    }
    // Works only once the AppDelegate has created its game, since neither step is checked.
    GameInitializer& Game() { return *world->FindFirst<AppDelegate>()->Game(); }
    bool RunUntil(const std::function<bool()>& reached) {
        for (int frame = 0; frame < 2000 && !reached(); ++frame) {
            RunFrame();
            // The server sends some messages by itself, which takes real time.
            std::this_thread::sleep_for(std::chrono::milliseconds(3));
        }
        return reached();
    }
    bool Connects() {
        return RunUntil([this] { return Game().IsConnected(); });
    }
    /// Runs long enough for all attempts to reconnect.
    void Wait() {
        // These are ten seconds of the game's time.
        for (int frame = 0; frame < 600; ++frame) RunFrame();
    }
    /// Runs one frame, after all answers that are due have arrived.
    void RunFrame() { world->RunFrame(1.0 / 60); }

    const Support::TemporaryFolder device;
    RunRecord record;
    std::optional<Engine::World> world;
};

TEST_F(ConnectionLossTest, TheHangarReconnectsSilently) {
    ASSERT_TRUE(Connects());
    Game().ForceDisconnect();
    // One frame lets the game notice the loss, so that the check below sees it before the game has
    // reconnected.
    world->RunFrame(1.0 / 60);
    ASSERT_FALSE(Game().IsConnected());
    EXPECT_TRUE(Connects());
    Wait();
    EXPECT_FALSE(world->FindFirst<GenericPopupView>());
    EXPECT_FALSE(world->FindFirst<LoadingView>());
}

TEST_F(ConnectionLossTest, OpenScreensStayAsTheyAreHoweverOftenItHappens) {
    world->FindFirst<HangarView>()->inventoryButton->OnClick();
    ASSERT_TRUE(RunUntil([this] { return world->FindFirst<InventoryView>(); }));
    // Five losses are more than the three attempts after which the game gives up. Each successful
    // connection therefore has to reset the count.
    for (int loss = 0; loss < 5; ++loss) {
        world->OnPause(true);
        Game().ForceDisconnect();
        world->OnPause(false);
        ASSERT_TRUE(Connects());
        for (int frame = 0; frame < 30; ++frame) RunFrame();
    }
    // Uses the screen once more, because a view that merely exists could still have lost its data.
    world->FindFirst<InventoryView>()->OnTabChanged(ConsumableType::Countermeasure);
    Wait();
    EXPECT_TRUE(world->FindFirst<InventoryView>());
    EXPECT_FALSE(world->FindFirst<GenericPopupView>());
}

TEST_F(ConnectionLossTest, AMatchGoesOnWithoutTheConnection) {
    world->FindFirst<HangarView>()->workshopButton->OnClick();
    ASSERT_TRUE(RunUntil([this] { return world->FindFirst<WorkshopView>(); }));
    // An empty scene takes the place of the match. What counts for the connection is that the
    // hangar isn't the active scene.
    world->GetScenes().Create("SomeMatch");
    Game().SetActiveScene("SomeMatch");
    Game().ForceDisconnect();
    Wait();
    EXPECT_FALSE(Game().IsConnected());
    EXPECT_FALSE(world->FindFirst<GenericPopupView>());
    Game().SetActiveScene("HangarScene");
    // Coming back from the match doesn't restart the game at once. It waits until the player
    // leaves the workshop.
    EXPECT_FALSE(record.restart);
    world->FindFirst<WorkshopView>()->topBar->BackButton().OnClick();
    EXPECT_TRUE(RunUntil([this] { return record.restart; }));
}

/// Messages from the operators to all players are shown this way.
TEST_F(ConnectionLossTest, DialogsOfTheDeviceWaitUntilTheMatchIsOver) {
    std::vector<int> answers;
    const auto answered = [&](int button) { answers.push_back(button); };
    const auto find = [this] { return world->FindFirst<GenericPopupView>(); };
    Engine::Device& device = Engine::Device::Of(*world);
    // Both dialogs are requested together, so the second has to wait for the first.
    device.ShowDialog({"Sorry", "The servers rest tonight.", {"More", "Close"}}, answered);
    device.ShowDialog({"Sorry", "And tomorrow.", {"Close"}}, answered);
    ASSERT_TRUE(RunUntil(find));
    world->GetScenes().Create("SomeMatch");
    Game().SetActiveScene("SomeMatch");
    Wait();
    // The match hides the open dialog without an answer, and afterwards it has to come back.
    EXPECT_FALSE(find());
    EXPECT_TRUE(answers.empty());
    Game().SetActiveScene("HangarScene");
    // With two buttons the player takes the left one, which is "Close" with number 1. The second
    // dialog has a single button with number 0, so the answers are 1 and 0.
    for (const char* button : {"leftButtonComponent", "oneButtonComponent"}) {
        ASSERT_TRUE(RunUntil(find));
        for (auto* one : find()->Owner().GetAllInChildren<Engine::Button>()) {
            if (one->Owner().Name() == button) one->Click();
        }
        // Remembers the number of answers, to wait for exactly one more before the next dialog.
        ASSERT_TRUE(RunUntil([&, before = answers.size()] { return answers.size() > before; }));
    }
    Wait();
    EXPECT_FALSE(find());
    EXPECT_EQ(answers, (std::vector{1, 0}));
}

/// Players may let a program keep the data folder the same on two computers.
TEST_F(ConnectionLossTest, TheGameRestartsIfAnotherProgramHasReplacedTheAccounts) {
    Wait();  // until the requests of the start are answered
    const std::filesystem::path accounts = device / "metagame_server.sqlite", arrived = device / "arrived";
    std::filesystem::copy_file(accounts, arrived);
    // The new file has the same content but is another file, while the running server still has
    // the old one open.
    std::filesystem::rename(arrived, accounts);
    std::this_thread::sleep_for(std::chrono::seconds(1));  // a login in the same second changes nothing in the account
    Game().ForceDisconnect();
    EXPECT_TRUE(RunUntil([this] { return record.restart; }));
    EXPECT_FALSE(world->FindFirst<GenericPopupView>());
    EXPECT_EQ(record.refusalsAtStart, 1) << "the game would restart forever if the file is replaced each time";
}

TEST_F(ConnectionLossTest, ShowsAnErrorIfRestartsDoNotHelp) {
    for (int run = 0; run < 2; ++run) {
        Game().Connection().OnRequestRefused();
        // Clears the flag as a restart would, while the record keeps the number of refusals. The
        // third refusal therefore has to show an error instead.
        EXPECT_TRUE(std::exchange(record.restart, false));
    }
    Game().Connection().OnRequestRefused();
    EXPECT_FALSE(record.restart);
    EXPECT_TRUE(world->FindFirst<GenericPopupView>());
}

/// Has a suite name of its own, so that another process can run these tests in parallel.
using RefusedLoginTest = ConnectionLossTest;

TEST_F(RefusedLoginTest, ShowsMaintenanceUntilThePlayerTriesAgain) {
    Game().Connection().OnLoginRefused({"QV-503", "", {}});
    // Gives the game time for its usual attempts to reconnect, which it must not make here.
    Wait();
    auto* popup = world->FindFirst<GenericPopupView>();
    ASSERT_TRUE(popup);
    EXPECT_FALSE(Game().IsConnected());
    // The click alone brings the connection back. The loading screen has to go as well.
    popup->Owner().GetInChildren<Engine::Button>()->OnClick();
    EXPECT_TRUE(Connects());
    EXPECT_TRUE(RunUntil([this] { return !world->FindFirst<LoadingView>(); }));
}

TEST_F(RefusedLoginTest, SendsPlayersWithAnOldVersionToTheStore) {
    std::string opened;
    // The comma keeps the address and then returns true, which tells the game that the browser has
    // opened.
    Engine::Device::Of(*world).SetBrowser([&](const std::string& url) { return opened = url, true; });
    Game().Connection().OnLoginRefused({"QV-426", "", {}});
    Wait();
    auto* popup = world->FindFirst<GenericPopupView>();
    ASSERT_TRUE(popup);
    EXPECT_FALSE(Game().IsConnected());
    // Clicks all buttons, so the test doesn't depend on which one leads to the store.
    for (auto* button : popup->Owner().GetAllInChildren<Engine::Button>()) button->OnClick();
    EXPECT_EQ(opened, StorePage::Data().address);
}

TEST_F(RefusedLoginTest, StartsANewAccountAfterTheOldOneWasDeleted) {
    const auto identity = device / "auth.json";
    Settings::FacebookIsConnected = true;
    ASSERT_TRUE(std::filesystem::exists(identity));
    Game().Connection().OnLoginRefused({"QV-403", "", {}});
    Wait();
    auto* popup = world->FindFirst<GenericPopupView>();
    ASSERT_TRUE(popup);
    EXPECT_TRUE(std::filesystem::exists(identity)) << "nothing is deleted before the player agrees";
    // The first button is the one that agrees. The login and the settings of the old account go at
    // once, and the restart then creates the new one.
    popup->Owner().GetInChildren<Engine::Button>()->OnClick();
    EXPECT_FALSE(std::filesystem::exists(identity));
    EXPECT_FALSE(Settings::FacebookIsConnected) << "the new account isn't connected";
    EXPECT_TRUE(record.restart);
}

TEST_F(RefusedLoginTest, TellsBannedPlayersTheReasonAndTheEnd) {
    // Begins with a wrong id, to see further below that the ban screen puts in the one from this
    // server.
    Dravo::PlayerProfile::SetPlayerId("account on another server");
    // 84 hours are three and a half days, which are shown as 3 days. The half day leaves room for
    // a slow run.
    const std::string later = AppDateTime::UtcNow().AddHours(84).ToString("yyyy-MM-ddTHH:mm:ssZ");
    // The first ban ends soon and shows the time left. The second ends so late that it is shown as
    // one for good.
    const std::pair<std::string, const char*> bans[] = {{later, "Time left:\n3 days"},
                                                        {"2099-01-01T00:00:00Z", "suspended for good.\nReason"}};
    std::string shown;
    for (auto& [end, message] : bans) {
        Game().Connection().OnLoginRefused({"403", "", {{"bannedUntilDate", end}, {"banReason", "spam,insult"}}});
        Wait();
        EXPECT_FALSE(Game().IsConnected());
        const auto views = world->FindAll<AccountBannedView>();
        ASSERT_FALSE(views.empty());
        shown = "";
        // Each refusal opens another view, and the last one belongs to the current ban.
        for (auto* text : views.back()->Owner().GetAllInChildren<Engine::Text>()) shown += text->GetText() + "\n";
        EXPECT_THAT(shown, testing::HasSubstr(message));
        // Of the two reasons, the line shows the first, with a capital letter.
        EXPECT_THAT(shown, testing::HasSubstr("Reason: Spam\n"));
    }
    EXPECT_THAT(shown, testing::HasSubstr("Player ID: " + EnvPlayerPrefs::PlayerId.Get().substr(0, 8) + "\n"));
    EXPECT_EQ(Dravo::PlayerProfile::PlayerId(), EnvPlayerPrefs::PlayerId.Get()) << "for a message to the support";
    std::filesystem::remove(device / "auth.json");
    Game().Connection().OnLoginRefused({"403", "", {}});
    EXPECT_EQ(Dravo::PlayerProfile::PlayerId(), "") << "the address was banned before there was an account";
}

TEST_F(RefusedLoginTest, LetsPlayersInAfterTheirBan) {
    Game().Connection().OnLoginRefused({"403", "", {{"bannedUntilDate", "2001-01-01T00:00:00Z"}}});
    Wait();
    // The ban is already over by this computer's clock, and still the server has refused the
    // login. Only a click may lead to another attempt.
    EXPECT_FALSE(record.restart) << "if the server's clock is behind, restarting would never end";
    const std::string soon = AppDateTime::UtcNow().AddSeconds(2).ToString("yyyy-MM-ddTHH:mm:ssZ");
    Game().Connection().OnLoginRefused({"403", "", {{"bannedUntilDate", soon}}});
    // Here the end comes while the screen is open, so the game restarts by itself.
    EXPECT_TRUE(RunUntil([this] { return record.restart; }));
}

struct EarlyLossTest : ConnectionLossTest {
    // Breaks the connection as soon as the session has been counted, before the hangar opens.
    EarlyLossTest() : ConnectionLossTest(0, [] { return EnvPlayerPrefs::SessionCount > 0; }) {}
};
struct LossBeforeConfigurationTest : ConnectionLossTest {
    // Breaks it as soon as the player's id is known, which may be before the session is counted.
    LossBeforeConfigurationTest() : ConnectionLossTest(0, [] { return !EnvPlayerPrefs::PlayerId.Get().empty(); }) {}
};

TEST_F(EarlyLossTest, TheGameStillReachesTheServer) {
    ASSERT_TRUE(Connects());
    world->FindFirst<QuestsWidgetView>()->OnWidgetClicked();
    // Quests have to arrive over the second connection, which shows that requests work again and
    // not just the login.
    EXPECT_TRUE(RunUntil([this] {
        auto* quests = world->FindFirst<QuestsView>();
        return quests && !quests->QuestItems().empty();
    }));
}

TEST_F(LossBeforeConfigurationTest, TheSecondAttemptCountsAsTheSession) {
    EXPECT_EQ(EnvPlayerPrefs::SessionCount, 1);
}

struct ServerThatEnds {
    ServerThatEnds() { Begin(); }
    // With the port of an earlier server, the new one has the same address. The accounts come from
    // the same database file.
    void Begin(uint16_t port = Support::FreePort()) {
        server.emplace(LocalServerOptions{
            .content = Engine::FindContentFolder(), .database = folder / "accounts.sqlite", .port = port});
    }

    const Support::TemporaryFolder folder;
    std::optional<LocalServer> server;
};
// The order of the bases matters. The server has to run before ConnectionLossTest's constructor
// reads its port and takes a game to the hangar.
struct LostServerTest : ServerThatEnds, ConnectionLossTest {
    LostServerTest() : ConnectionLossTest(server->Port()) {}
};

TEST_F(LostServerTest, DoesNotInterruptAMatchThatBeganMeanwhile) {
    server.reset();
    ASSERT_TRUE(RunUntil([this] { return !Game().IsConnected(); }));
    // The match begins after the loss was noticed, while the game still tries to reconnect. Those
    // attempts must not open anything over the match.
    world->GetScenes().Create("SomeMatch");
    Game().SetActiveScene("SomeMatch");
    Wait();
    EXPECT_FALSE(world->FindFirst<GenericPopupView>());
    EXPECT_FALSE(world->FindFirst<LoadingView>());
}

TEST_F(LostServerTest, WaitsForThePlayerAfterThreeAttempts) {
    const uint16_t port = server->Port();
    server.reset();
    ASSERT_TRUE(RunUntil([this] { return world->FindFirst<GenericPopupView>(); }));
    std::string message;
    for (auto* text : world->FindFirst<GenericPopupView>()->Owner().GetAllInChildren<Engine::Text>()) {
        message += text->GetText() + "\n";
    }
    // The address helps players to see which server doesn't answer.
    EXPECT_THAT(message, testing::HasSubstr("localhost:" + std::to_string(port) + "\n"));
    Begin(port);
    // The server is back, but the game has given up. For a minute of its time it must neither
    // connect nor restart, until the player clicks.
    for (int i = 0; i < 6; ++i) Wait();
    EXPECT_FALSE(Game().IsConnected());
    EXPECT_FALSE(record.restart);
    world->FindFirst<GenericPopupView>()->Owner().GetInChildren<Engine::Button>()->OnClick();
    EXPECT_TRUE(RunUntil([this] { return record.restart; }));
}

TEST_F(LostServerTest, OffersANewAccountIfTheOldOneIsDamaged) {
    // Without its copy, the damaged login can't be restored. The assertion also makes sure that
    // the copy had this name.
    ASSERT_TRUE(std::filesystem::remove(device / ("auth.json.server-localhost-" + std::to_string(server->Port()))));
    Engine::ReplaceFile(device / "auth.json", "{\"Id\": \"");
    Game().ForceDisconnect();
    ASSERT_TRUE(RunUntil([this] { return world->FindFirst<GenericPopupView>(); }));
    EXPECT_TRUE(std::filesystem::exists(device / "auth.json")) << "nothing is deleted before the player agrees";
    for (auto* button : world->FindFirst<GenericPopupView>()->Owner().GetAllInChildren<Engine::Button>()) {
        if (button->Owner().Name() == "rightButtonComponent") button->OnClick();
    }
    EXPECT_FALSE(std::filesystem::exists(device / "auth.json"));
    EXPECT_TRUE(record.restart);
}

struct ServerOfTwoDevices {
    // The server for testers accepts the request that changes the player's coins.
    LocalServer server{{.content = Engine::FindContentFolder(), .forTesters = true}};
};
// The server is the first base, because the constructor of the second one needs its port.
class TwoDevicesTest : protected ServerOfTwoDevices, public ConnectionLossTest {
protected:
    TwoDevicesTest() : ConnectionLossTest(server.Port()) {}
    // Ends the second client while the game's world and the server still exist, since members and
    // bases are destroyed after this.
    ~TwoDevicesTest() override { other.Destroy(); }

    // Logs in as the same player from a second client. The server then disconnects the game, and
    // the wait ends once the game has noticed.
    void LogInElsewhere() {
        other.Connect();
        ASSERT_TRUE(RunUntil([this] { return other.IsConnected(); }));
        ASSERT_TRUE(Support::Await(*world, login.Authenticate()));
        ASSERT_TRUE(RunUntil([this] { return !Game().IsConnected(); }));
    }

    Harrowen::MetagameBase::MetagameClient other{
        {"localhost", server.Port(), 0, {}}, {}, std::make_unique<Quenza::QuenzaClient>()};
    // Reads the login file of the running game, which makes both clients the same player. It uses
    // the client above and is therefore declared after it.
    Harrowen::Authentication::MetagameAuthenticationClient login{other, AuthFile::GetAuthFilePersistency()};
};

TEST_F(TwoDevicesTest, TwoGamesDoNotDisconnectEachOtherForever) {
    LogInElsewhere();
    // After the first loss the game comes back, which pushes the other client out. After the
    // second it gives way, or the two would take turns forever.
    EXPECT_TRUE(Connects());
    EXPECT_TRUE(RunUntil([this] { return !other.IsConnected(); }));
    EXPECT_FALSE(world->FindFirst<GenericPopupView>());
    LogInElsewhere();
    Wait();
    EXPECT_TRUE(world->FindFirst<GenericPopupView>());
    EXPECT_FALSE(Game().IsConnected());
    EXPECT_TRUE(other.IsConnected());
    EXPECT_FALSE(record.restart);
}

TEST_F(TwoDevicesTest, AGameThatGivesWayDuringAMatchLeavesTheChat) {
    MqttLib::MqttLogin chatLogin;
    int port = 0;
    {
        const auto player = AuthFile::GetAuthFilePersistency().Read<Harrowen::Authentication::Player>().value();
        Engine::World stranger({.content = Engine::FindContentFolder()});
        PlayedGame game(stranger, server);
        const ChatData& chat = game.configs.ChatData();
        // Builds the login that the game itself uses for the chat, from the player's id and token
        // and the prefix in the configuration.
        chatLogin = {player.id, chat.Prefix() + ":" + player.id, ChatPassword(player.securityToken)};
        port = chat.ServerPort();
    }
    world->GetScenes().Create("SomeMatch");
    Game().SetActiveScene("SomeMatch");
    // The game is pushed out twice during the match. It comes back the first time and gives way
    // the second time, as in the hangar.
    LogInElsewhere();
    ASSERT_TRUE(Connects());
    ASSERT_TRUE(RunUntil([this] { return !other.IsConnected(); }));
    LogInElsewhere();

    // Enters the chat in the player's name. If the game tried to come back there, the broker would
    // drop one of the two connections, because MQTT allows one for each client id.
    MqttLib::Mqtt chat(chatLogin);
    bool isIn = false, isOut = false;
    const Engine::Subscription entered = chat.Connected.Subscribe([&] { isIn = true; });
    const Engine::Subscription lost = chat.ConnectionLost.Subscribe([&](auto*) { isOut = true; });
    chat.InitClient("127.0.0.1", port, false);
    ASSERT_TRUE(RunUntil([&] { return isIn; }));
    // Hiding and showing the game normally makes it reconnect. After it has given way, this must
    // not take it back into the chat.
    for (const bool isHidden : {true, false}) Game().OnPause(isHidden);
    Wait();
    EXPECT_FALSE(isOut);
}

TEST_F(TwoDevicesTest, ReportsHowLongAMatchWasWithoutTheServer) {
    const Support::SentEvents events;
    world->GetScenes().Create("SomeMatch");
    Game().SetActiveScene("SomeMatch");
    LogInElsewhere();
    ASSERT_TRUE(Connects());
    const auto restored = std::ranges::find(events.all, "QuenzaReconnected", &Support::SentEvents::Event::id);
    ASSERT_NE(restored, events.all.end());
    // The time has to start at the loss. Counted from an unset clock, it would be far above a
    // minute.
    EXPECT_LT(std::stod(restored->parameters.at("TimeToReconnectInMs")), 60'000);
}

TEST_F(TwoDevicesTest, AGameShowsWhatThePlayerHasEarnedOnTheOther) {
    Wait();  // until the requests of the start are answered
    LogInElsewhere();
    protos::ChangeSoftCurrencyArgs coins;
    coins.set_soft_currency(12'345);
    bool isDone = false;
    other.Send(Quenza::QuenzaRequest::For<protos::Response>(
        "metagame.playerCheatsHandler.changeSoftCurrency", coins, [&](const auto&) { isDone = true; }, [](auto&) {}));
    ASSERT_TRUE(RunUntil([&] { return isDone; }));
    EXPECT_TRUE(Connects());
    // The game compares the account after it has reconnected. Its screens still show the old
    // coins, so it asks for a restart to load everything anew.
    EXPECT_TRUE(RunUntil([this] { return record.restart; }));
}

}  // namespace
