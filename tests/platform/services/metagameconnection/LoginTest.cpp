/*
 * Checks how a device gets an account and logs in with it, how hook messages travel inside those
 * exchanges, how configurations are cached, and how an account is recovered through an external
 * identity. The fixture tests share a pattern: start a task on the fake client, look at the
 * argument it sent, answer or refuse it, then run the world until the task ends. The account file
 * and the cached configurations live in the world's data folder, so tests damage or block files
 * there to imitate bad copies and failed writes. Hooks record what they were told in a string,
 * which shows their order as well as their arguments.
 */
#include <filesystem>

#include <gmock/gmock.h>

#include "engine/base/Crypto.h"
#include "engine/base/Files.h"
#include "engine/device/Device.h"
#include "platform/services/metagameconnection/MetagameRequestHandler.h"
#include "platform/services/metagameconnection/TaskExtensions.h"
#include "platform/services/metagameconnection/authentication/MetagameAuthenticationClient.h"
#include "platform/services/metagameconnection/configuration/MetagameConfigurationClient.h"
#include "platform/services/metagameconnection/recovery/LoginController.h"
#include "protocol/account_match/authenticate.pb.h"
#include "protocol/account_match/create_account.pb.h"
#include "protocol/platform/account_recovery/get_player_by_provider_args.pb.h"
#include "protocol/platform/configuration/get_configs_args.pb.h"
#include "protocol/platform/configuration/get_configs_response.pb.h"
#include "protocol/platform/login/HookContainer.h"
#include "protocol/platform/login/authenticate_args.pb.h"
#include "protocol/platform/login/authenticate_response.pb.h"
#include "protocol/platform/login/create_account_args.pb.h"
#include "protocol/platform/login/create_account_response.pb.h"
#include "support/Await.h"
#include "support/FakeMetagameClient.h"
#include "support/LogLines.h"

using namespace Harrowen;
using MetagameBase::Hook;
using Support::Await;
using Support::RunUntil;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// The span borrows the array behind the initializer list, which exists until the end of the
// calling expression. The marshalled text is returned as a string of its own and can outlive it.
std::string Pack(std::initializer_list<const Protocol::Message*> messages) {
    return Protocol::Marshal(std::span(messages.begin(), messages.size()));
}

/// Takes part in logins as the game does.
struct Participant {
    // Collects one entry per notification, each closed by a semicolon, so a single comparison
    // shows which hooks ran, in what order and with what values.
    std::string heard;

    // The returned message is packed into the additional arguments of the creation request, where
    // the test unpacks it again.
    protos::CreateAccountArgs HookArgCreate() {
        protos::CreateAccountArgs args;
        args.set_platform("linux");
        return args;
    }
    // Puts the player's id into the version, so the request itself proves that the right player
    // reached the hook: player "p-1" gives "for p-1".
    protos::AuthenticateArgs HookArgAuthenticate(const Authentication::Player& player) {
        protos::AuthenticateArgs args;
        args.set_version("for " + player.id);
        return args;
    }
    // Combines the time of the login reply with a message from its payload: time 7 and the name
    // "Ace" are recorded as "player 7 Ace;".
    void HookPlayerData(int64_t time, const protos::AuthenticateResponse& state) {
        heard += "player " + std::to_string(time) + " " + state.player_name() + ";";
    }
    // The second parameter is not read, but its type tells which message the hook expects. The
    // tests therefore pack an empty one into the payload.
    void HookStore(const Authentication::Player& player, const protos::CreateAccountResponse&) {
        heard += "store of " + player.id + ";";
    }
};

// The log and the folder are both taken from the world, so the world must stay the first member.
struct LoginTest : testing::Test {
    Engine::World world;
    Support::LogLines& log = Support::LogLines::Of(world);
    Support::FakeMetagameClient client;
    std::filesystem::path folder = world.Options().data;
};

// The client and the file are handed to the authentication client, and the hooks write to the
// participant that the tests read. These members are declared first, so they are destroyed after
// the authentication client.
struct AuthenticationTest : LoginTest {
    Participant game;
    FilePersistency file{(folder / "auth.json").string()};
    Authentication::MetagameAuthenticationClient authentication{client, file};

    // Registers one hook for each stage: two build arguments before a request and two receive the
    // reply. HookStore starts out on account creation alone.
    AuthenticationTest() {
        authentication.createArgHooks.Add(Hook::To<&Participant::HookArgCreate>(game));
        authentication.authenticateArgHooks.Add(Hook::To<&Participant::HookArgAuthenticate>(game));
        authentication.authenticateHooks.Add(Hook::To<&Participant::HookPlayerData>(game));
        authentication.createHooks.Add(Hook::To<&Participant::HookStore>(game));
    }
};

// Goes through the whole life of an account: no account, creation, storage, login, and two failed
// creations that must leave the stored account as it was.
TEST_F(AuthenticationTest, CreatesAnAccountAndLogsItIn) {
    EXPECT_TRUE(Await(world, authentication.Authenticate()).error);  // Fails, because the device has no account yet.
    auto created = authentication.Create();
    // The argument is inspected while the request is still waiting for its answer.
    EXPECT_EQ(Protocol::Unmarshal<protos::CreateAccountArgs>(
                  client.Last<protos::login::CreateAccountArgs>().additional_args())
                  ->platform(),
              "linux");
    protos::login::CreateAccountResponse account;
    account.set_id("p-1");
    account.set_security_token("secret");
    protos::CreateAccountResponse state;
    // HookStore asks for this message type, so it is packed although it has no content.
    account.set_additional_payload(Pack({&state}));
    client.Answer(account);
    EXPECT_EQ(Await(world, created)->id, "p-1");
    EXPECT_EQ(game.heard, "store of p-1;");
    // Compares the exact text, because the key names are the format in which an account is found
    // again on the device.
    EXPECT_EQ(Engine::ReadFile(folder / "auth.json"), R"({"Id":"p-1","SecurityToken":"secret"})");

    // Drops the entry from the creation, so that the comparison below covers the login alone.
    game.heard.clear();
    // The same method now serves logins too. Both login hooks must find their own message in one
    // payload.
    authentication.authenticateHooks.Add(Hook::To<&Participant::HookStore>(game));
    auto login = authentication.Authenticate();
    const auto& args = client.Last<protos::login::AuthenticateArgs>();
    // The token that came with the creation reply must be the one sent with the login.
    EXPECT_EQ(args.security_token(), "secret");
    EXPECT_EQ(Protocol::Unmarshal<protos::AuthenticateArgs>(args.additional_args())->version(), "for p-1");
    protos::login::AuthenticateResponse response;
    protos::AuthenticateResponse player;
    player.set_player_name("Ace");
    response.set_time(7);
    response.set_additional_payload(Pack({&player, &state}));
    client.Answer(response);
    EXPECT_TRUE(Await(world, login));
    EXPECT_EQ(game.heard, "player 7 Ace;store of p-1;");

    // Neither a refusal nor an incomplete reply may delete the player's account.
    auto refused = authentication.Create();
    client.Refuse("QV-503");
    EXPECT_EQ(Await(world, refused).error->code, "QV-503");
    // This reply succeeds formally but has neither an id nor a token, so it must end as an error
    // instead of replacing "p-1".
    auto empty = authentication.Create();
    client.Answer(protos::login::CreateAccountResponse());
    EXPECT_TRUE(Await(world, empty).error);
    EXPECT_EQ(file.Read<Authentication::Player>()->id, "p-1");
    // The log may tell about logins, but no line of it may contain the security token.
    EXPECT_THAT(log.Take(), testing::Not(testing::Contains(HasSubstr("secret"))));
}

// An account that the server has created must not be lost when the device can't write it. It is
// kept in memory, and a later Create tries to store it again instead of asking for another one.
TEST_F(AuthenticationTest, KeepsANewAccountThatCouldNotBeStored) {
    // A directory with the name of the account file makes writing that file fail.
    std::filesystem::create_directory(folder / "auth.json");
    auto created = authentication.Create();
    protos::login::CreateAccountResponse account;
    account.set_id("p-1");
    account.set_security_token("secret");
    client.Answer(account);
    EXPECT_EQ(Await(world, created).error->metadata.at("problem"), "notStored");
    // No answer is given here, so this call can end only if it fails on storing the kept account,
    // without waiting for a new reply.
    EXPECT_EQ(Await(world, authentication.Create()).error->metadata.at("problem"), "notStored");
    // With the directory gone the write succeeds, and Create goes on to log in with the kept
    // account.
    std::filesystem::remove(folder / "auth.json");
    auto again = authentication.Create();
    EXPECT_EQ(client.Last<protos::login::AuthenticateArgs>().id(), "p-1") << "no second account";
    EXPECT_EQ(file.Read<Authentication::Player>()->id, "p-1");
}

// A login can fail on either side: first the reply has no payload for a hook, then the stored
// account itself can't be read.
TEST_F(AuthenticationTest, ReportsWhatTheReplyLacks) {
    file.Write(Authentication::Player{"p-1", "secret"});
    auto login = authentication.Authenticate();
    client.Answer(protos::login::AuthenticateResponse());
    // The text names the message type, the method and its class, so a missing message can be
    // traced to the hook that wanted it.
    EXPECT_EQ(Await(world, login).error->msg,
              "Hook message missing arguments (AuthenticateResponse) for method HookPlayerData of Participant");

    // The JSON stops in the middle of a string, as after an interrupted write. The login must fail
    // before it sends a request.
    Engine::ReplaceFile(folder / "auth.json", "{\"Id\": \"p-");
    EXPECT_TRUE(Await(world, authentication.Authenticate()).error);
    // The first login's request has been answered and has left the list, so an empty list means
    // that the second one sent nothing.
    EXPECT_TRUE(client.requests.empty());
}

// Runs the same checks on the binary and the JSON container, since hooks must find their messages
// in both.
TEST(Hooks, FindMessagesInBothContainers) {
    protos::AuthenticateArgs first, second;
    first.set_version("1");
    second.set_version("2");
    // This type has the same short name as the one searched for, but another package. Matching on
    // the short name alone would pick the wrong message.
    protos::login::AuthenticateArgs other;
    other.set_id("x");
    // The list holds bare pointers, so each pass owns its serializer and deletes it at the end.
    for (const MetagameBase::IHookSerializer* serializer : std::initializer_list<const MetagameBase::IHookSerializer*>{
             new MetagameBase::HookProtobufSerializer, new MetagameBase::HookJSONSerializer}) {
        std::vector<std::unique_ptr<Protocol::Message>> messages;
        // A container without messages is still valid: looking for a message in it gives false and
        // no exception.
        const std::string empty = serializer->Marshal(messages);
        messages.push_back(Protocol::Clone(other));
        messages.push_back(Protocol::Clone(first));
        messages.push_back(Protocol::Clone(second));
        const std::string container = serializer->Marshal(messages);
        protos::AuthenticateArgs found;
        EXPECT_FALSE(serializer->Unmarshal(empty, found));
        EXPECT_TRUE(serializer->Unmarshal(container, found));
        // When two messages of the type are present, the first one wins.
        EXPECT_EQ(found.version(), "1");
        // Unreadable text throws, which keeps it apart from a readable container that lacks the
        // message.
        EXPECT_THROW(serializer->Unmarshal("\x01 broken", found), std::invalid_argument);
        delete serializer;
    }
}

// Describe ties the member to its JSON key, so {"version":1} is read as version 1.
struct Table {
    int version = 0;
    void Describe(Engine::Fields& fields) { fields("version", version); }
};

// Follows two configurations through several rounds. The client sends the hash of its copy of
// each, the answer holds the changed ones, and the handlers then get the new or the cached data.
TEST_F(LoginTest, UpdatesConfigurationsThatHaveChanged) {
    Configuration::MetagameConfigurationClient configuration(client, FilePersistency(folder.string()));
    std::string loaded;
    // Handlers leave a short trace: version 1 gives "m1", and an empty list of rewards gives "d0".
    configuration.AddConfig<Table>("metagame", [&](Table t) { loaded += "m" + std::to_string(t.version); });
    configuration.AddConfig<std::vector<Table>>("dailyLoginRewards",
                                                [&](auto list) { loaded += "d" + std::to_string(list.size()); });
    // A name can be registered once. The second attempt throws instead of replacing the first
    // handler.
    EXPECT_THROW(configuration.AddConfig<Table>("metagame", nullptr), std::invalid_argument);

    using Configs = std::vector<std::pair<std::string, std::string>>;
    std::vector<std::string> hashes;
    // Plays one round: waits for the request, notes the hashes it carries, answers with the given
    // pairs and returns the trace of the handlers, or "failed".
    auto get = [&](const Configs& answer) -> std::string {
        auto task = configuration.GetConfigs("p-1", "secret");
        // Answering needs a request that has been sent, so the world runs until there is one.
        RunUntil(world, [&] { return !client.requests.empty(); });
        hashes.clear();
        for (auto& spec : client.Last<protos::v1::GetConfigsArgs>().configs()) hashes.push_back(spec.hash());
        protos::v1::GetConfigsResponse response;
        for (auto& [name, data] : answer) {
            auto& config = *response.add_updated_configs();
            config.set_name(name);
            config.set_data(data);
        }
        client.Answer(response);
        // Clears the trace of earlier rounds just before the task is awaited, so the result
        // belongs to this round.
        loaded.clear();
        // The task yields an optional error, so a value here means that the round failed.
        return Await(world, task) ? "failed" : loaded;
    };

    EXPECT_EQ(get({{"metagame", R"({"version":1})"}}), "failed");  // The second configuration is missing.
    // Two of the four names were never registered. They must be ignored: one would lead out of the
    // folder, and the other would create the account file.
    EXPECT_EQ(
        get({{"metagame", R"({"version":1})"}, {"dailyLoginRewards", "[]"}, {"../stray", "1"}, {"auth.json", "1"}}),
        "m1d0");
    EXPECT_FALSE(std::filesystem::exists(folder / "auth.json"));
    // An empty answer means that nothing has changed, and the handlers still run with the cached
    // copies.
    EXPECT_EQ(get({}), "m1d0");
    // The hash is taken from the exact text received, and configurations are requested in the
    // order of their registration, so index 0 is "metagame".
    EXPECT_EQ(hashes[0], Engine::Hex(Engine::Sha1(R"({"version":1})")));
    // Data that can't be parsed fails the round, but the next round with proper data works again.
    EXPECT_EQ(get({{"metagame", "{broken"}}), "failed");
    EXPECT_EQ(get({{"metagame", R"({"version":2})"}}), "m2d0");
    EXPECT_EQ(configuration.GetCachedConfig<Table>("metagame")->version, 2);

    // A damaged copy is requested again.
    Engine::ReplaceFile(folder / "metagame", "\"!!!");
    EXPECT_EQ(get({{"metagame", R"({"version":3})"}}), "m3d0");
    // The damaged copy counts as absent and sends an empty hash. The intact one sends its SHA-1,
    // whose 20 bytes make 40 hex digits.
    EXPECT_THAT(hashes, ElementsAre("", testing::SizeIs(40)));

    // A copy that can't be stored is still used, and isn't requested again.
    std::filesystem::remove(folder / "metagame");
    // The directory blocks the file, so version 4 can be kept in memory but not on disk. The hash
    // sent in the next round must come from that copy.
    std::filesystem::create_directory(folder / "metagame");
    EXPECT_EQ(get({{"metagame", R"({"version":4})"}}), "m4d0");
    EXPECT_EQ(get({}), "m4d0");
    EXPECT_EQ(hashes[0], Engine::Hex(Engine::Sha1(R"({"version":4})")));
}

/// Sends every request immediately.
struct DirectHandler : MetagameBase::IMetagameRequestHandler {
    explicit DirectHandler(MetagameBase::IMetagameClient& client) : client(client) {}
    // Runs the request before it returns and ignores its completion, so one that fails holds up
    // nothing after it.
    int Enqueue(std::shared_ptr<MetagameBase::MetagameRequest> request) override {
        request->Execute(client, [](auto*) {});
        return request->Identifier();
    }
    int Start(std::shared_ptr<MetagameBase::MetagameRequest> request) override { return Enqueue(std::move(request)); }
    // Nothing is ever queued here, so the queue operations have no work to do.
    void CancelRequest(int) override {}
    void ResumeRequests() override {}
    void AbortAfter(const MetagameBase::MetagameError&) override {}
    MetagameBase::IMetagameClient& client;
};

// Logs in with a scripted Facebook SDK, then uses that identity to find and to link an account.
// Failures must reach the caller as messages and must not restart the game.
TEST_F(LoginTest, RecoversAccountsByAnExternalIdentity) {
    using AccountRecovery::ProviderType;
    Engine::Json result;
    // Captures the result by reference, so the loop below changes what the next login reports.
    // Calls without a listener get an empty value.
    Engine::Device::Current().SetClass("FacebookSdk", [&](auto, auto&, auto& listener) {
        if (listener) listener("onResult", {result});
        return Engine::Json();
    });
    int restarts = 0;
    MetagameBase::MetagameRequestHandler handler(client, [&restarts] { ++restarts; });
    AccountRecovery::LoginController login(handler, AccountRecovery::LoginController::DefaultProviders());
    auto problem = [](const auto& reply) { return reply.error ? reply.error->msg : "none"; };

    EXPECT_FALSE(login.IsEnabled(ProviderType::Dummy));
    EXPECT_EQ(problem(Await(world, login.RecoverAccount(ProviderType::GooglePlay))),
              "GooglePlay not available for current platform. ");
    EXPECT_EQ(problem(Await(world, login.RecoverAccount(ProviderType::Facebook))), "Facebook: User not logged in. ");
    // The first three cases fail, and a user id of blanks counts as missing. The last one succeeds
    // and must stay last, because the rest of the test needs the identity "u".
    for (auto& [answer, expected] : std::vector<std::pair<const char*, std::string>>{
             {"null", "Facebook: Failed to log in. ILoginResult was null"},
             {R"({"cancelled": true})", "Facebook: Failed to log in. Cancelled"},
             {R"({"accessToken": {"tokenString": "t", "userId": " "}})", "Facebook: Failed to log in. UserID was null"},
             {R"({"accessToken": {"tokenString": "t", "userId": "u"}})", "none"},
         }) {
        result = Engine::ParseJson(answer);
        EXPECT_EQ(problem(Await(world, login.Login(ProviderType::Facebook))), expected);
        // The waiting mark has to go after a failed login as well, not just after a successful
        // one.
        EXPECT_FALSE(login.IsWaitingLoginResponse(ProviderType::Facebook));
    }
    // Problems with a provider are found on the device, so nothing has been sent to the server
    // yet.
    EXPECT_TRUE(client.requests.empty());

    std::string found;
    // The failure callback may be null. The success callback runs while the world runs, which is
    // why the test waits for the id.
    MetagameBase::ToCallbacks<protos::PlayerInfoResponse>(
        login.RecoverAccount(ProviderType::Facebook), [&](auto& player) { found = player.player_id(); }, nullptr);
    EXPECT_EQ(client.Last<protos::GetPlayerByProviderArgs>().provider_user_id(), "u");
    protos::PlayerInfoResponse player;
    player.set_player_id("p-9");
    client.Answer(player);
    RunUntil(world, [&] { return !found.empty(); });
    EXPECT_EQ(found, "p-9");

    auto associated = login.AssociateAccountToPlayer(ProviderType::Facebook);
    client.Refuse("QV-500", "taken");
    EXPECT_EQ(Await(world, associated)->code, "QV-500");
    auto recovered = login.RecoverAccount(ProviderType::Facebook);
    client.Refuse("QV-500");
    EXPECT_TRUE(Await(world, recovered).error);
    // Leaves time for a restart that might be scheduled for a later frame.
    world.RunFor(0.1);
    EXPECT_EQ(restarts, 0) << "a restart would take away the message that tells the player why";
    login.Logout(ProviderType::Facebook);
    EXPECT_FALSE(login.IsLogged(ProviderType::Facebook));
}

// The provider hands out a new code each time it is asked. A recovery must send the code of the
// latest login, even if the previous one was refused.
TEST_F(LoginTest, SendsEachTokenOfTheGamesServiceOnce) {
    using AccountRecovery::ProviderType;
    DirectHandler handler(client);
    int asked = 0;
    AccountRecovery::LoginController login(
        handler,
        AccountRecovery::LoginController::DefaultProviders(
            AccountRecovery::GooglePlayGamesProvider([&]() -> Engine::Task<AccountRecovery::ProviderLogin> {
                Engine::TaskSource<AccountRecovery::ProviderLogin> answer;
                // The counter makes the codes "code1" and "code2". If the recovery asked the
                // provider again, the first pass would already send "code2".
                answer.Complete(AccountRecovery::ProviderLogin{{{"u", "t", "code" + std::to_string(++asked)}}, {}});
                return answer.GetTask();
            })));
    for (const char* code : {"code1", "code2"}) {
        EXPECT_FALSE(Await(world, login.Login(ProviderType::GooglePlay)).error);
        auto recovery = login.RecoverAccount(ProviderType::GooglePlay);
        EXPECT_EQ(client.Last<protos::GetPlayerByProviderArgs>().provider_user_access_token(), code);
        client.Refuse("QV-500", "used");
        EXPECT_TRUE(Await(world, recovery).error);
    }
}

// The provider answers after the controller is gone. The waiting task must then end as cancelled,
// and the late answer must do no harm.
TEST_F(LoginTest, CanBeDestroyedDuringAnExternalLogin) {
    using AccountRecovery::ProviderType;
    DirectHandler handler(client);
    // The source stays outside the controller, so the test can still complete the login after
    // destroying it.
    const Engine::TaskSource<AccountRecovery::ProviderLogin> answer;
    auto login = std::make_unique<AccountRecovery::LoginController>(
        handler, AccountRecovery::LoginController::DefaultProviders(
                     AccountRecovery::GooglePlayGamesProvider([&] { return answer.GetTask(); })));
    const auto asked = login->Login(ProviderType::GooglePlay);
    login.reset();
    answer.Complete(AccountRecovery::ProviderLogin{{{"u", "t", "code"}}, {}});
    // The cancellation may take a few frames to arrive, and the result is read when the task is
    // done.
    RunUntil(world, [&] { return asked.Done(); });
    EXPECT_THROW(asked.Result(), Engine::TaskCancelled);
}

}  // namespace
