/*
 * Lets testers type in an identity instead of logging in at a real service. AskTester opens a
 * popup and returns a task that the popup's buttons complete. DummyProvider also writes the
 * identity to a file and reads it back when the provider is created, so the tester stays logged
 * in.
 */
#include "platform/services/metagameconnection/recovery/dummy/DummyProvider.h"

namespace Harrowen::AccountRecovery {

const Engine::RegisterComponents<DummyProviderLoginPopup> registered;

Engine::Task<ProviderLogin> AskTester(TesterForm form) {
    const Engine::TaskSource<ProviderLogin> answered;
    auto& popup = Engine::Entity::Create("DummyProviderLoginPopup").Add<DummyProviderLoginPopup>();
    popup.Setup(
        std::move(form),
        [answered](const std::string& id, const std::string& token) {
            answered.Complete(ProviderLogin{{{id, token, {}}}, {}});
        },
        [answered] { answered.Complete(ProviderLogin{{}, "Canceled"}); });
    return answered.GetTask();
}

// Without a tokenLabel the popup draws no token field, so the answer carries "dummy" as the token
// and the typed address as the id.
Engine::Task<ProviderLogin> AskTesterForEmail() {
    return AskTester({.providerName = "Dummy Email",
                      .idLabel = "Email:",
                      .hint = "Add an email address to be associated with the current Player Account",
                      .token = "dummy"});
}

static Engine::Task<ProviderLogin> AskAndKeep(FilePersistency file) {
    ProviderLogin login = co_await AskTester(
        {.providerName = "dummy",
         .idLabel = "ID:",
         .hint = "You can create any dummy ID that you can remember afterwards. The token isn't currently used.",
         .tokenLabel = "Token:"});
    // A cancelled form leaves the file as it is.
    if (login.player) file.Write(*login.player);
    co_return login;
}

LoginProvider DummyProvider(FilePersistency file) {
    // With a stored identity, LoginProvider::Login returns it without showing the form, until
    // Logout deletes the file.
    return {"dummy", [file] { return AskAndKeep(file); }, file.Read<PlayerInfoFromProvider>(),
            [file] { file.Delete(); }};
}

void DummyProviderLoginPopup::Setup(TesterForm value,
                                    std::function<void(const std::string&, const std::string&)> confirm,
                                    std::function<void()> cancel) {
    form = std::move(value);
    confirmAction = std::move(confirm);
    cancelAction = std::move(cancel);
}

void DummyProviderLoginPopup::OnPanel(Engine::DebugWidgets& gui) {
    const Engine::DebugLook centered{.fontSize = 36, .align = Engine::Side::Center, .bold = true, .wraps = true};
    const Engine::DebugLook label{.fontSize = 32, .wraps = true};
    const Engine::DebugLook note{.fontSize = 24, .align = Engine::Side::Center, .wraps = true};
    const Engine::DebugLook button{.fontSize = 36, .align = Engine::Side::Center};

    const Engine::Vector2 screen = gui.ScreenSize();
    gui.Box({0, 0, screen.x, screen.y}, {0, 0, 0, 0.3f});
    gui.BeginFitted({1024, 768});
    // Form and buttons are centred in the area of 1024 x 768: (1024 - 600) / 2 = 212 and (768 -
    // 300 - 100) / 2 = 184. The two buttons share the width of 600 with a gap of 4.
    gui.Box({212, 184, 600, 300});
    gui.Label({222, 194, 580, 50}, "Login into " + form.providerName, centered);
    gui.Label({222, 260, 120, 50}, form.idLabel, label);
    gui.TextField({342, 260, 460, 50}, id);
    if (!form.tokenLabel.empty()) {
        gui.Label({222, 320, 120, 50}, form.tokenLabel, label);
        gui.TextField({342, 320, 460, 50}, form.token);
    }
    gui.Label({222, 380, 580, 94}, form.hint, note);
    const bool cancelled = gui.Button({212, 484, 298, 100}, "Cancel", button);
    const bool confirmed = gui.Button({514, 484, 298, 100}, "Log in", button);
    gui.End();
    // Comes after End, so that BeginFitted is closed in each pass, with or without a press.
    if (!cancelled && !confirmed) return;
    Owner().Destroy();
    // If both were pressed in one pass, logging in wins.
    confirmed ? confirmAction(id, form.token) : cancelAction();
}

}  // namespace Harrowen::AccountRecovery
