/*
 * Shows a fixed series of popups in an endless loop, above a background picture. The list holds
 * functions that create popups, and most of them go through the small helpers before it. PopupTour
 * first prepares sound, input and texts, then presents the background's controller, which serves
 * as the root that presents one popup after another. The buttons and close actions do nothing, so
 * the tour goes on by time alone.
 */
#include "core/audio/AudioManager.h"
#include "data/match/ControllerInputData.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Tween.h"
#include "libs/localization/LocalizationManager.h"
#include "ui/framework/popups/ButtonOptionPopupViewController.h"
#include "ui/framework/popups/CheckboxPopupViewController.h"
#include "ui/framework/popups/GenericPopupViewController.h"
#include "ui/framework/popups/ToggleOptionPopupViewController.h"

using namespace Stratolance;

namespace {
using PopupColor = Stratolance::GenericPopupButtonColor;

// The number of buttons selects the setup function. Pass two at most, because a longer list
// matches none of them and leaves the popup without contents. The gamepad flag has no effect
// without buttons.
std::unique_ptr<ViewController> Generic(const GenericPopupStyle& style, std::vector<GenericPopupButtonData> buttons,
                                        bool closeable = true, bool gamepad = false) {
    auto popup = std::make_unique<GenericPopupViewController>();
    std::function<void()> close;
    // A lambda that does nothing still makes the function non-empty. For a popup that isn't
    // closeable, close stays empty.
    if (closeable) close = [] {};
    if (buttons.empty()) popup->SetupNoButton(style, close);
    if (buttons.size() == 1) popup->SetupSingleButton(style, buttons[0], close, gamepad);
    if (buttons.size() == 2) popup->SetupTwoButtons(style, buttons[0], buttons[1], close, gamepad);
    return popup;
}

std::unique_ptr<ViewController> Options(ButtonOptionPopupData data) {
    auto popup = std::make_unique<ButtonOptionPopupViewController>();
    popup->SetupView(std::move(data));
    return popup;
}

std::unique_ptr<ViewController> Toggles() {
    auto popup = std::make_unique<ToggleOptionPopupViewController>();
    popup->SetupView({"DISTANCES", {"Kilometres", "Miles", "Nautical miles"}, 1, {}});
    return popup;
}

std::unique_ptr<ViewController> Checkboxes() {
    auto popup = std::make_unique<CheckboxPopupViewController>();
    // The lines differ in length and language, and the third is long enough to need wrapping in a
    // narrow popup. The first two set the flag after the text, the others keep its default.
    popup->Setup({{{"I will lose all my aircraft, upgrades and paint jobs.", true},
                   {"I will lose my diamonds and everything that I have bought.", true},
                   {"Ich verstehe, dass meine Staffelmitgliedschaft endet und mein Name für andere frei wird."},
                   {"My account can't be restored."}},
                  "DELETE ACCOUNT",
                  ButtonConfig{"CONFIRM", {}, PopupColor::Red},
                  {}});
    return popup;
}

// Holds functions instead of finished popups for two reasons: presenting a popup gives away its
// ownership, so each round needs new ones, and this list is initialized before main, when no view
// should be created yet.
const std::vector<std::function<std::unique_ptr<ViewController>()>> popups{
    [] {
        // Mixes coloured text and an inline icon in one sentence, so the text has to be read as
        // markup.
        return Generic({"CONFIRM PURCHASE",
                        "Do you want to buy <color=#FFC23D>Falcon</color> for <sprite "
                        "name=\"icon-hard\"> <color=#67D3FF>1,250</color>?"},
                       {{PopupColor::White, "CANCEL", {}}, {PopupColor::Green, "CONFIRM", {}}});
    },
    [] {
        return Generic({"CONNECTION LOST",
                        "The connection to the server was lost. Check your internet connection and "
                        "try again."},
                       {{PopupColor::Yellow, "TRY AGAIN", {}}});
    },
    [] {
        // The only generic popup here that can't be closed without its button.
        return Generic({"UPDATE REQUIRED", "A new version is available."}, {{PopupColor::Green, "UPDATE", {}}}, false);
    },
    [] {
        // Long German words in the title, the message and both buttons show whether texts wrap or
        // shrink as they should.
        return Generic({"STAFFELMITGLIED AUSSCHLIESSEN",
                        "Möchtest du „Wolkenkratzerbezwinger“ wirklich aus deiner "
                        "Staffel ausschließen? Alle noch nicht abgeholten Belohnungen "
                        "der laufenden Staffelkriege gehen dabei verloren."},
                       {{PopupColor::White, "VORGANG ABBRECHEN", {}}, {PopupColor::Red, "MITGLIED AUSSCHLIESSEN", {}}});
    },
    [] {
        // Arabic runs from right to left, which affects the text's order and alignment. This is
        // also the one entry that turns on the gamepad flag.
        return Generic({"مغادرة المباراة",
                        "هل أنت متأكد من أنك تريد مغادرة المباراة؟ ستفقد جميع المكافآت التي حصلت "
                        "عليها حتى الآن."},
                       {{PopupColor::White, "إلغاء", {}}, {PopupColor::Red, "مغادرة", {}}}, true, true);
    },
    [] { return Generic({"", "The league's results are being worked out. Come back in a few minutes."}, {}); },
    [] {
        // Passes a view of another type to the generic controller. It skips the setup functions
        // that Generic calls and sets just the close action.
        auto popup = std::make_unique<GenericPopupViewController>(Engine::MakeView<ShardInfoPopupView>());
        popup->SetCloseAction([] {});
        return popup;
    },
    Checkboxes,
    Toggles,
    [] {
        // Fifteen names in Latin, Chinese, Japanese, Korean, Cyrillic and Arabic script need
        // glyphs from many fonts, and make the list long.
        return Options({"LANGUAGE",
                        {"English", "Português", "简体中文", "繁體中文", "日本語", "Español", "한국어", "Italiano",
                         "Türkçe", "Français", "Deutsch", "Русский", "العربية", "Română", "Українська"},
                        {},
                        10,
                        {}});
    },
    [] {
        // The second list repeats an option word for word, so change both together.
        return Options({"SKYHUNTER",
                        {"View profile", "Promote to officer", "Mute", "Kick from clan"},
                        {"Kick from clan"},
                        -1,
                        {}});
    },
};

struct BackgroundView final : RegularView {
    // The background is there at once, without fading in behind the first popup.
    BackgroundView() { fadesIn = false; }
    Engine::Ref<Engine::Image> background;
    void Describe(Engine::Fields& fields) override { fields("background", background); }
};
struct Background final : ViewControllerImplementation<BackgroundView> {
    void Present() override {
        auto& rect = view->background->GetRect();
        // Moves the picture from its view to the canvas, so that Fill below stretches it over the
        // whole canvas. The order matters, because Fill refers to the parent at that time.
        rect.Owner().SetParent(&Canvas()->Owner(), false);
        // Keeps a layout on the canvas from placing the picture among its other children.
        rect.Owner().GetOrAdd<Engine::LayoutElement>().ignoreLayout = true;
        rect.Fill();
        view->background->SetPicture("background-archipelago");
        // Covers the whole area and keeps the picture's proportions, so its edges are cropped
        // where the screen has another shape.
        view->background->SetFit(Engine::Image::Fit::Cover);
    }
};

/// Shows every kind of popup for one second each.
class PopupTour final : public Engine::Component {
public:
    void OnCreate() override {
        AudioManager::Initialize();
        Settings::ControllerSupportOn = true;
        Settings::DisplayButtonsDuringGameplay = true;
        configuration.Load({.enabled = true});
        ControllerInputManager::Initialize(configuration);
        // Announces a gamepad that doesn't exist, so that popups can show its buttons on a machine
        // without one.
        Engine::Input::Current().Queue().Push(Engine::GamepadAdded{{.id = 1, .family = Engine::GamepadFamily::Xbox}});
        auto& texts = Engine::Entity::Create("Texts").Add<LocalizationManager>();
        texts.Initialize();
        // The empty callback means that the tour doesn't wait for the texts.
        texts.StartLoadLanguageStrings({});
        root = std::make_unique<Background>();
        // Has to happen before Show starts, because the routine presents the popups through root.
        root->PresentImplementation(false);
        StartRoutine(Show());
    }
    void OnDestroy() override { root.reset(); }

private:
    Engine::Routine Show() {
        for (;;) {
            for (auto& make : popups) {
                // Removes the popup of the previous step before the next one is presented. In the
                // very first step there is none.
                root->DismissPresentedViewController();
                root->PresentViewController(make());
                // Gives control back to the engine. Without a wait, the endless loop would never
                // let a frame be drawn. One round of the eleven popups takes about eleven seconds.
                co_await Engine::Seconds{1};
            }
        }
    }
    ControllerInputData configuration;
    std::unique_ptr<ViewController> root;
};

// Background itself isn't listed, because it is a controller created with make_unique and not a
// component.
const Engine::RegisterComponents<BackgroundView, PopupTour> registered;
}  // namespace
