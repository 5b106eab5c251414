/*
 * Logs in through the dummy provider without a screen. A fake set of debug widgets types into the
 * login popup and presses one button, and the awaited login shows what came of it. Providers made
 * later over the same file stand for later starts of the game, so they know the player until
 * someone logs out.
 */
#include "platform/services/metagameconnection/recovery/dummy/DummyProvider.h"

#include <gmock/gmock.h>

#include "support/Await.h"

using namespace Harrowen;
using namespace Harrowen::AccountRecovery;

namespace {

/// Simulates a tester who fills in every field and presses one button.
struct Tester : Engine::DebugWidgets {
    // Compared with the whole caption, so a button with a longer or differently spelled caption is
    // not pressed.
    std::string presses;
    int fieldsSeen = 0;
    void Label(Engine::Rect, std::string_view, const Engine::DebugLook&) override {}
    void Box(Engine::Rect, Engine::Color) override {}
    bool Button(Engine::Rect, std::string_view text, const Engine::DebugLook&) override { return text == presses; }
    bool TextField(Engine::Rect, std::string& text) override {
        text = "ace";
        ++fieldsSeen;
        return true;
    }
    bool Toggle(Engine::Rect, bool&, std::string_view) override { return false; }
    bool Slider(Engine::Rect, float&, float, float) override { return false; }
    void Begin(Engine::Vector2, float) override {}
    void End() override {}
    Engine::Vector2 ScreenSize() const override { return {1024, 768}; }
};

TEST(DummyProvider, KeepsTheTestersInputUntilTheLogout) {
    Engine::World world;
    FilePersistency file((world.Options().data / "dummy.json").string());
    struct : Engine::Object {
    } owner;
    auto loginBy = [&](LoginProvider& provider, const char* button) {
        auto login = LoginProvider::Login(owner, provider);
        Tester tester;
        tester.presses = button;
        // No frame runs between Login and this search, so the popup must exist as soon as Login
        // returns.
        world.FindFirst<DummyProviderLoginPopup>()->OnPanel(tester);
        return Support::Await(world, login);
    };
    LoginProvider first = DummyProvider(file);
    EXPECT_EQ(loginBy(first, "Cancel").problem, "Canceled");
    EXPECT_EQ(loginBy(first, "Log in").player->id, "ace");

    LoginProvider later = DummyProvider(file);
    EXPECT_TRUE(later.IsLogged());
    // Nobody serves a popup here, so this login can finish only from what the file holds.
    EXPECT_EQ(Support::Await(world, LoginProvider::Login(owner, later)).player->id, "ace");
    later.Logout();
    // Another new provider reads the file, which shows that Logout cleared more than the state of
    // `later`.
    EXPECT_FALSE(DummyProvider(file).IsLogged());
}

TEST(DummyProvider, RequestsOnlyAnEmailAddress) {
    Engine::World world;
    const auto asked = AskTesterForEmail();
    Tester tester;
    tester.presses = "Log in";
    world.FindFirst<DummyProviderLoginPopup>()->OnPanel(tester);
    EXPECT_EQ(tester.fieldsSeen, 1);
    const auto login = Support::Await(world, asked);
    EXPECT_EQ(login.player->id, "ace");
    EXPECT_FALSE(login.player->token.empty());
}

}  // namespace
