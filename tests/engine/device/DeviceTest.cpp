/*
 * Checks the bridge between a game and its device: calls to classes by name, messages to entities,
 * links, dialogs, sharing and facts about the machine. Handlers set by a test stand in for the
 * browser, the dialogs and the clipboard, which shows what would reach them. Messages and answers
 * to dialogs wait for the next frame of the world, so tests check the state before and after
 * RunFrame. The locale tests change variables of the whole process and hold a guard that puts them
 * back.
 */
#include "engine/device/Device.h"

#include <thread>

#include <gmock/gmock.h>

#include "engine/device/DeviceInfo.h"
#include "engine/device/MachineInfo.h"
#include "engine/world/World.h"
#include "support/LogLines.h"

using namespace Engine;

namespace {
class Receiver : public Component {
public:
    std::string heard;
    void OnMessage(std::string_view name, const Json& argument) override {
        heard += std::string(name) + " " + argument.get<std::string>() + ";";
    }
};

/// Restores the environment variables that tests of the locale change.
class Variables {
public:
    using Values = std::map<std::string, const char*>;
    // A null value removes the variable, which differs from setting it to an empty text. Changes
    // aren't recorded here: the destructor restores just the names listed in the constructor, so a
    // test that sets another name has to add it there.
    static void Set(const Values& values) {
        for (auto& [name, value] : values) value ? setenv(name.c_str(), value, true) : unsetenv(name.c_str());
    }

    // Clears the variables after saving them, so that the locale of the computer running the tests
    // has no influence.
    Variables() {
        for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANGUAGE", "LANG", "SteamGameId", "HOST_LC_ALL"}) {
            const char* value = std::getenv(name);
            // The value is copied, because the pointer from getenv may become invalid once the
            // environment changes.
            before[name] = value ? std::optional<std::string>(value) : std::nullopt;
            unsetenv(name);
        }
    }
    ~Variables() {
        for (auto& [name, value] : before) Set({{name, value ? value->c_str() : nullptr}});
    }

private:
    std::map<std::string, std::optional<std::string>> before;
};

struct DeviceTest : testing::Test {
    World world;
    // Needs the world above it, so the order of these members matters.
    Support::LogLines& lines = Support::LogLines::Of(world);
    Device& device = Device::Current();
};
}  // namespace

TEST_F(DeviceTest, CallsClassesByNameAndReceivesCallbacks) {
    device.SetClass("com.sample.SignIn", [](std::string_view method, auto& arguments, auto& listener) -> Json {
        // The listener is called from another thread, but join lets signIn return only after that.
        // This is why the test can read what was heard right after Call.
        if (method == "signIn") std::thread([=] { listener("onSuccess", {arguments.at(0), 7}); }).join();
        return method == "isAvailable";
    });
    std::string heard;
    auto listener = [&](std::string_view method, auto& arguments) -> Json {
        heard = std::string(method) + Json(arguments).dump();
        return {};
    };
    EXPECT_TRUE(device.Get<bool>("com.sample.SignIn", "isAvailable"));
    device.Call("com.sample.SignIn", "signIn", {"ann"}, listener);
    EXPECT_EQ(heard, R"(onSuccess["ann",7])");
}

TEST_F(DeviceTest, ReturnsDefaultsForMissingClasses) {
    EXPECT_FALSE(device.HasClass("com.sample.Billing"));
    EXPECT_FALSE(device.Get<bool>("com.sample.Billing", "isAvailable"));
    // Here the class exists but doesn't know the method. The result is the default value of the
    // requested type, as with a missing class.
    EXPECT_EQ(device.Get<std::string>("com.sample.DeviceInfo", "getPhoneNumber"), "");
}

TEST_F(DeviceTest, DeliversMessagesToEntities) {
    Receiver& receiver = Entity::Create("Binding").Add<Receiver>();
    // A message may be sent from another thread. It is queued and reaches the component when the
    // world runs its next frame, so nothing is heard before RunFrame. The message to a name
    // without an entity leaves one line in the log.
    std::thread([&] { device.SendMessage("Binding", "OnPaid", "1"); }).join();
    device.SendMessage("Nobody", "OnPaid");
    EXPECT_EQ(receiver.heard, "");
    world.RunFrame();
    EXPECT_EQ(receiver.heard, "OnPaid 1;");
    EXPECT_EQ(lines.Take().size(), 1u);
}

TEST_F(DeviceTest, OpensOnlyWebAndMailAddresses) {
    std::vector<std::string> opened;
    EXPECT_FALSE(device.OpenUrl("https://example.com"));  // Fails, because there is no display.
    device.SetBrowser([&](const std::string& url) {
        opened.push_back(url);
        return true;
    });
    // The scheme is compared without regard to case, and the address is passed on as written.
    EXPECT_TRUE(device.OpenUrl("HTTPS://example.com/terms?fl=de"));
    // Refused are other schemes, texts with spaces or line breaks, a text that a command would
    // read as an option, and a mail address without a recipient.
    for (const char* url : {"", "file:///etc/passwd", "javascript:alert(1)", "-h", "https://a b", "https://a\n--x",
                            "mailto:?attach=/etc/passwd", "mailto:a b@c.de"}) {
        EXPECT_FALSE(device.OpenUrl(url)) << url;
    }
    // The part after the question mark is cut off, because it could attach a local file to the
    // mail. The list below also proves that no refused address reached the browser.
    EXPECT_TRUE(device.OpenUrl("mailto:help@example.com?attach=/etc/passwd"));
    EXPECT_EQ(opened, (std::vector<std::string>{"HTTPS://example.com/terms?fl=de", "mailto:help@example.com"}));
}

TEST_F(DeviceTest, AnswersDialogsThatCannotBeShown) {
    // The value 5 is no possible answer, so it shows that the callback doesn't run inside
    // ShowDialog. It comes with the next frame and gets -1, which stands for no button.
    int pressed = 5;
    device.ShowDialog({"Rate us", "Do you like it?", {"Yes", "No"}}, [&](int button) { pressed = button; });
    EXPECT_EQ(pressed, 5);
    world.RunFrame();
    EXPECT_EQ(pressed, -1);
}

TEST_F(DeviceTest, ShowsSharedTextInADialog) {
    std::string shown;
    device.SetDialogs([&](const Device::Dialog& dialog, const Device::Answer&) { shown = dialog.message; });
    // Without a clipboard the shared text goes to a dialog, with the link on a line of its own.
    // With one, as in the next test, it is copied instead.
    device.Share({"Invite", "Fly with me!", "game://play?team=1"});
    world.RunFrame();
    EXPECT_EQ(shown, "Fly with me!\ngame://play?team=1");
}

TEST_F(DeviceTest, CopiesTextToTheClipboard) {
    std::string copied;
    device.SetClipboard([&](const std::string& text) { copied = text; });
    device.CopyText("Hello");
    EXPECT_EQ(copied, "Hello");
    device.Share({"Invite", "Fly with me!", "game://play"});
    EXPECT_EQ(copied, "Fly with me!\ngame://play");
}

TEST_F(DeviceTest, ReportsTheMachineAndThePlayersLocale) {
    EXPECT_GT(MachineInfo::Get().memoryMegabytes, 0);
    EXPECT_GT(MachineInfo::Get().processorCount, 0);
    EXPECT_FALSE(MachineInfo::Get().operatingSystem.empty());
    auto fact = [&](const char* method) { return device.Get<std::string>("com.sample.DeviceInfo", method); };
    EXPECT_THAT(fact("getRegionCode"), testing::MatchesRegex("[A-Z][A-Z]"));
    EXPECT_THAT(fact("getLanguageCode"), testing::MatchesRegex("[a-z][a-z]+"));
    EXPECT_THAT(fact("getRegionTimezone"), testing::MatchesRegex("[+-][0-9][0-9]:[0-9][0-9]"));

    DateTime now(2024, 5, 1);
    world.Time().SetWallClock([&] { return now; });
    auto boot = [&] { return device.Get<int64_t>("DeviceInfo", "getSystemBootTime"); };
    int64_t before = boot();
    // The boot time is the wall clock minus the time the world has run. Ten seconds pass on both,
    // so the result stays the same. When the wall clock alone then moves by an hour, the boot time
    // moves with it, by 3,600,000 milliseconds.
    world.RunFrame(10);
    now = now.AddSeconds(10);
    EXPECT_EQ(boot(), before);
    now = now.AddHours(1);
    EXPECT_EQ(boot(), before + 3'600'000);
}

TEST_F(DeviceTest, UsesTheLanguageOfTheDesktop) {
    const Variables variables;
    // An empty LC_ALL counts as unset, and a filled one overrides LANG. The first entry of
    // LANGUAGE goes before both, except in the C locale, where it is ignored and the answer is
    // "en".
    const auto language = [&](const char* all, const char* wishes, const char* lang) {
        Variables::Set({{"LC_ALL", all}, {"LANGUAGE", wishes}, {"LANG", lang}});
        return device.Get<std::string>("DeviceInfo", "getLanguageCode");
    };
    EXPECT_EQ(language(nullptr, nullptr, "de_DE.UTF-8"), "de");
    EXPECT_EQ(language("", nullptr, "de_DE.UTF-8"), "de");
    EXPECT_EQ(language("fr_FR.UTF-8", "", "de_DE.UTF-8"), "fr");
    EXPECT_EQ(language("", "pt_BR:en", "de_DE.UTF-8"), "pt");
    EXPECT_EQ(language("", "pt_BR:en", "C.UTF-8"), "en");
    // Called just to set the variables. The wishes come first in their order, then the locale
    // itself, and regions are joined with a hyphen.
    language("", "ca:es_MX", "ca_ES.UTF-8");
    EXPECT_EQ(device.Get<std::vector<std::string>>("DeviceInfo", "getLanguageCodes"),
              (std::vector<std::string>{"ca", "es-MX", "ca-ES"}));
}

TEST_F(DeviceTest, KnowsThePlayersCountryIfSteamStartsTheGame) {
    const Variables variables;
    // Sets the four variables anew for each case, so that nothing RestoreLocaleAfterSteam changed
    // is carried over. Under Steam, an LC_ALL of "C" gives way to HOST_LC_ALL, or to LANG if that
    // is empty or unset. A different LC_ALL is kept. Without SteamGameId, "C" stays in force and
    // yields "US".
    const auto country = [&](const char* steam, const char* all, const char* own) {
        Variables::Set({{"SteamGameId", steam}, {"LC_ALL", all}, {"HOST_LC_ALL", own}, {"LANG", "de_DE.UTF-8"}});
        RestoreLocaleAfterSteam();
        return device.Get<std::string>("DeviceInfo", "getRegionCode");
    };
    EXPECT_EQ(country("480", "C", "fr_FR.UTF-8"), "FR");
    EXPECT_EQ(country("480", "C", ""), "DE");
    EXPECT_EQ(country("480", "C", nullptr), "DE");
    EXPECT_EQ(country("480", "pl_PL.UTF-8", "fr_FR.UTF-8"), "PL");  // chosen in the game's launch options
    EXPECT_EQ(country(nullptr, "C", "fr_FR.UTF-8"), "US");
}
