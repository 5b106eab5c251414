/*
 * Writes small HTML pages into a folder, loads them through one view and checks the resulting
 * entities, clicks, keys and errors in a simulated world. The view's signals are all turned into
 * strings in one shared list, so a test can compare what happened in order. Loading runs the world
 * until the first event arrives, while a click runs a single frame. Pages must be loaded before
 * they are shown; hiding keeps a page for another showing, and disposing of it frees the view for
 * the next load.
 */
#include "platform/services/popups/page/NativeViewController.h"

#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "engine/render/PictureFile.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/MovingImage.h"
#include "engine/ui/TakesPayment.h"
#include "engine/ui/VideoPlayer.h"
#include "platform/services/popups/PopupServices.h"

using namespace Harrowen::Platform;
using namespace Harrowen::Platform::Popups;

namespace {

struct NativeViewControllerTest : testing::Test, PopupServices {
    PopupOffersOptions options{.PopupFonts = {{"default", ""}}};
    std::unique_ptr<NativeViewController> view;
    Popup record{.Identifier = "news"};
    std::vector<std::string> events;
    Engine::Subscriptions subscriptions;

    // Expected sizes and click positions below depend on this screen of 1280 by 720 and on the
    // picture being twice as wide as high. The same PNG is offered under a web path and as a file
    // beside the page, so both ways of finding a picture can be tested.
    NativeViewControllerTest() {
        Engine::Screen::Of(world).SetSize({1280, 720});
        std::filesystem::create_directories(Folder() / "news");
        const std::vector<std::byte> png = Engine::EncodePng(Engine::Picture(4, 2, 0xFF0000FF));
        pictures["/art/far.png"] = std::string(reinterpret_cast<const char*>(png.data()), png.size());
        Engine::ReplaceFile(Folder() / "news/near.png", pictures["/art/far.png"]);
    }
    /// Loads a page with this body. Returns the resulting event: "loaded" or the error.
    std::string Load(const std::string& body) {
        // The view is created at the first load, so a test can still change the options before it.
        // Later loads reuse the view and its subscriptions; to apply other options, a test has to
        // reset the view first.
        if (!view) {
            view = std::make_unique<NativeViewController>(logger, options);
            subscriptions += view->OnPageLoaded.Subscribe([this] { events.push_back("loaded"); });
            subscriptions += view->OnPageFailedToLoad.Subscribe([this](auto& why) { events.push_back(why); });
            subscriptions += view->OnExternalCloseCalled.Subscribe([this] { events.push_back("back"); });
            subscriptions += view->OnMessageReceived.Subscribe([this](auto& message) {
                // The offer's index is appended to the message's path, so a click on the link for
                // offer 3 is recorded as "buyoffer3".
                const std::string* offer = message.Args.Find("offerIndex");
                events.push_back(message.Path + (offer ? *offer : ""));
            });
        }
        Engine::ReplaceFile(Folder() / "news/index.html", "<body>" + body + "</body>");
        // Cleared before the load starts, because a refusal can be reported during the call itself
        // and would otherwise be lost.
        events.clear();
        view->Load(Folder() / "news/index.html", SimplePopupData(record));
        Support::RunUntil(world, [&] { return !events.empty(); });
        return events.back();
    }
    Engine::Entity& Root() { return *world.FindEntity("Popup canvas"); }
    std::string Touch(Engine::Vector2 place) {
        // The placeholder keeps the list from being empty and is what remains if the click reaches
        // nothing. Clicks count from the bottom left corner, so a y of 710 is near the top of the
        // screen.
        events.assign(1, "nothing");
        Engine::InterfaceInput::Current().Click(place);
        world.RunFrame(0.01);
        return events.back();
    }
};

}  // namespace

TEST_F(NativeViewControllerTest, ShowsAPage) {
    // The timer in the page has no end date of its own, so it counts down from this value and
    // shows "3" below.
    record.CloseBlockTimeInSeconds = 3;
    ASSERT_EQ(Load(R"(<div style="width: 50%; left: 25%; max-height: 50vh">
            <img src=near.png style="width: 100%; height: auto"><img src=")" +
                   Url() + R"(/art/far.png"><p>Hello</p><span class=timer timerFormat=seconds></span></div>
            <a href="popuptool://close" style="left: 90%; top: 0%; width: 10%; height: 10%">X</a>
            <a id=trigger-offer-3 style="left: 0%; top: 0%; width: 10%; height: 10%"></a>
            <a id=dead href="popuptool://close" style="left: 0%; top: 90%; width: 10%; height: 10%"></a>)"),
              "loaded");
    EXPECT_TRUE(view->IsInitialized());
    EXPECT_FALSE(view->IsVisible());
    // The screen stops turning as soon as the page is loaded, even before it is shown. Disposing
    // of the page has to undo this, which the last check of this test covers.
    EXPECT_EQ(Engine::Screen::Of(world).turns, Engine::Screen::Turns::None());
    view->Show();
    world.RunFor(0.6);
    world.RunFrame(0.01);
    EXPECT_TRUE(view->IsVisible());

    const Engine::Entity& box = *Root().Find("page/div");
    EXPECT_EQ(Engine::RectTransform::Find(box)->Size(), (Engine::Vector2{480, 540}));
    const auto& picture = *Engine::RectTransform::Find(*box.Find("img"));
    // The picture is as wide as its box, 480, and its automatic height follows from the 4 by 2
    // pixels: 480 * 2 / 4 = 240.
    EXPECT_EQ(picture.Size(), (Engine::Vector2{480, 240})) << "the picture keeps its proportions";
    EXPECT_EQ(box.Find("p/object/label")->Get<Engine::Text>()->GetText(), "Hello");
    EXPECT_EQ(box.Find("span/timer")->Get<Engine::Text>()->GetText(), "3");
    // The downloaded picture is kept beside the page, under its web path with the inner slash
    // replaced by a dash.
    EXPECT_TRUE(std::filesystem::exists(Folder() / "news/art-far.png"));

    // Only the offer's link may be marked as taking a payment. The dead link is at the left edge
    // too, so the position alone doesn't tell them apart, and the loop also asks whether the
    // control can be used.
    for (const Engine::Control* link : Root().GetAllInChildren<Engine::Control>(true)) {
        const bool isPrice = link->GetRect().AnchoredPosition().x < 100 && link->CanInteract();
        EXPECT_EQ(Engine::TakesPayment::Is(*link), isPrice);
    }

    EXPECT_EQ(Touch({1270, 710}), "close");
    EXPECT_EQ(Touch({10, 710}), "buyoffer3");
    // This is the dead link at the bottom left. It has the same address as the working close link
    // but must not send a message.
    EXPECT_EQ(Touch({10, 10}), "nothing");

    view->Dispose();
    EXPECT_FALSE(view->IsInitialized());
    EXPECT_TRUE(Engine::Screen::Of(world).turns.portrait);
}

TEST_F(NativeViewControllerTest, BlocksTouchesAndTheBackKeyForTheScreenBehindIt) {
    auto& behind = Engine::Entity::Create("hangar").Add<Engine::Canvas>();
    auto& button = Engine::Entity::Create("button", &behind.Owner()).Add<Engine::Button>();
    button.GetRect().Fill();
    Engine::Subscription click = button.OnClick.Subscribe([this] { events.push_back("hangar"); });
    int backKeys = 0;
    Engine::InterfaceInput& input = Engine::InterfaceInput::Current();
    Engine::Subscription unused = input.OnUnusedKey.Subscribe([&](auto&) { ++backKeys; });
    world.RunFrame(0.01);
    EXPECT_EQ(Touch({640, 360}), "hangar");

    // The paragraph covers only a tenth of each side, and the click in the middle misses it. The
    // page still has to keep that click from the button behind.
    Load("<p style='width: 10%; height: 10%'>news</p>");
    view->Show();
    world.RunFrame(0.01);
    EXPECT_EQ(Touch({640, 360}), "nothing");
    input.Push(Engine::KeyEvent{Engine::KeyEvent::Key::Back, {}});
    world.RunFrame(0.01);
    EXPECT_EQ(events.back(), "back");
    // The page has used the key, so it must not also be reported as unused, or the game would
    // react to it a second time.
    EXPECT_EQ(backKeys, 0);

    // The page blocks only what is sorted below it. A canvas one step above gets its clicks again,
    // and the back key counts as unused instead of closing the page.
    behind.SetSortingOrder(NativePopupRenderer::SortingOrder + 1);
    world.RunFrame(0.01);
    EXPECT_EQ(Touch({640, 360}), "hangar") << "a message about the page may be answered";
    input.Push(Engine::KeyEvent{Engine::KeyEvent::Key::Back, {}});
    world.RunFrame(0.01);
    // The counter is set back to zero here, so the check at the end sees only the key pressed
    // after the page is disposed of.
    EXPECT_EQ(std::exchange(backKeys, 0), 1);
    // Puts the canvas below the page again. Without this the last click would succeed because of
    // the order and would say nothing about Dispose.
    behind.SetSortingOrder(0);

    view->Dispose();
    EXPECT_EQ(Touch({640, 360}), "hangar");
    input.Push(Engine::KeyEvent{Engine::KeyEvent::Key::Back, {}});
    world.RunFrame(0.01);
    EXPECT_EQ(backKeys, 1);
}

// The page takes the keyboard from a text field and has to give it back. The field's text grows by
// one letter whenever typing should work, while each "x" is typed when the field must not receive
// it.
TEST_F(NativeViewControllerTest, ThePlayerGoesOnWritingAfterwards) {
    auto& chat = Engine::Entity::Create("chat").Add<Engine::Canvas>();
    auto& field = Engine::Entity::Create("field", &chat.Owner()).Add<Engine::InputField>();
    field.GetRect().Fill();
    Engine::InterfaceInput& input = Engine::InterfaceInput::Current();
    const auto type = [&](const char* letter) {
        input.Push(Engine::KeyEvent{Engine::KeyEvent::Key::Text, letter});
        world.RunFrame(0.01);
        return field.GetText();
    };
    const auto showPage = [&] {
        view->Show();
        world.RunFor(0.6);
        // The click also makes sure that touching the page doesn't make it forget which field to
        // return to.
        EXPECT_EQ(Touch({640, 360}), "nothing");
    };
    field.Focus();
    EXPECT_EQ(type("a"), "a");
    Load("<p>news</p>");
    showPage();
    EXPECT_EQ(type("x"), "a");
    // No click follows, so the "b" can reach the field only if hiding the page selects the field
    // again.
    view->Hide();
    EXPECT_EQ(type("b"), "ab");

    // Something else is selected when the page is shown for the second time. The field from before
    // the first showing still has to be the one that gets the "c".
    input.Select(&Engine::Entity::Create("payment dialog"));  // the offer's page comes back if the player doesn't pay
    showPage();
    view->Dispose();
    EXPECT_EQ(type("c"), "abc");

    Load("<p>news</p>");
    showPage();
    // The field is switched off while the page covers it, so disposing of the page must not let it
    // take letters. Once it is switched on again, a click is needed.
    field.SetInteractable(false);
    view->Dispose();
    EXPECT_EQ(type("x"), "abc");
    field.SetInteractable(true);
    Touch({640, 360});
    EXPECT_EQ(type("d"), "abcd") << "a click still selects the field";
}

namespace {
/// A film from the web whose download fails.
struct MissingFilm final : Engine::IVideoDecoder {
    // Opening succeeds, and the failure comes only when a frame is requested. That is why a page
    // with this film is still reported as loaded.
    double Duration() const override { return std::numeric_limits<double>::infinity(); }
    std::shared_ptr<Engine::Texture> FrameAt(double) override { throw std::runtime_error("NotFound"); }
};
struct ShortFilm final : Engine::IVideoDecoder {
    double Duration() const override { return 2; }
    std::shared_ptr<Engine::Texture> FrameAt(double) override { return picture; }
    std::shared_ptr<Engine::Texture> picture = Engine::Texture::Create({.width = 16, .height = 9});
};
}  // namespace

TEST_F(NativeViewControllerTest, AVideoPlaysWheneverThePageIsShown) {
    Engine::SetVideoOpener([](const std::string&) { return std::make_unique<ShortFilm>(); });
    ASSERT_EQ(Load("<source type='video/mp4' src='" + Url() + "/film.mp4'></source>"), "loaded");
    // The film lasts two seconds and each showing runs for one. A time near 1 in the second round
    // too means that the film starts from the beginning; had it gone on, it would have reached its
    // end.
    for (int i = 0; i < 2; ++i) {
        view->Show();
        world.RunFor(1);
        const auto* film = world.FindFirst<Engine::VideoPlayer>();
        ASSERT_TRUE(film);
        EXPECT_NEAR(film->Time(), 1, 0.1);
        view->Hide();
    }
}

TEST_F(NativeViewControllerTest, FailsIfItsOnlyVideoCannotBePlayed) {
    Engine::SetVideoOpener([](const std::string&) { return std::make_unique<MissingFilm>(); });
    const std::string film = "<source type='video/mp4' src='" + Url() + "/gone.mp4'></source>",
                      notFromTheWeb = "<source type='video/mp4' src=near.mp4></source>";
    // The count includes "loaded", so 2 means that an error followed once the page was shown. With
    // a paragraph beside the broken film there is still something to see, and no error may be
    // sent.
    for (const auto& [page, count] : {std::pair{film, 2u}, {notFromTheWeb, 2u}, {film + "<p>news</p>", 1u}}) {
        ASSERT_EQ(Load(page), "loaded");
        view->Show();
        world.RunFor(1);
        EXPECT_EQ(events.size(), count) << page;
    }
}

TEST_F(NativeViewControllerTest, ReportsWhyAPageCannotBeShown) {
    // This file exists but is outside the page's folder, so the error for it below comes from its
    // place and not from a missing file.
    Engine::ReplaceFile(Folder() / "secret.png", pictures["/art/far.png"]);
    EXPECT_EQ(Load("<img src=missing.png>"), "Unable to load local resource: missing.png");
    EXPECT_EQ(Load("<img src='../secret.png'>"), "Unable to load local resource: ../secret.png");
    // Downloads are stored under a name made from their web path, and this one would get the name
    // of the page itself. It has to be refused as a local resource.
    EXPECT_EQ(Load("<img src='" + Url() + "/index.html'>"), "Unable to load local resource: " + Url() + "/index.html")
        << "the page's own file isn't deleted";
    EXPECT_EQ(Load("<img src='" + Url() + "/gone.png'>"), "NotFound");
    Engine::ReplaceFile(Folder() / "news/page.webp", "not for us");
    // Only the start of the message is compared, as the rest is the reason why the picture
    // couldn't be read.
    EXPECT_THAT(Load("<img src=page.webp>"), testing::StartsWith("Unable to show page.webp"));
    EXPECT_FALSE(std::filesystem::exists(Folder() / "news/page.webp"))
        << "the picture is deleted, so that it can be downloaded again";
    EXPECT_EQ(Load(""), "the page is empty");
    EXPECT_EQ(Load("<p>news</p>"), "loaded");
    // The options are handed over when the view is created, so a new view is needed for the other
    // fonts. Text without a font family needs "default"; text that names an available font loads
    // without it.
    view.reset();
    options.PopupFonts = {{"pricefont", ""}};
    EXPECT_EQ(Load("<p>news</p>"), "missing-font-default");
    EXPECT_EQ(Load("<p style='font-family: pricefont'>news</p>"), "loaded");
}

TEST_F(NativeViewControllerTest, ClosingAPageStopsLoadingIt) {
    // The first load creates the view and its subscriptions. The test then calls the view
    // directly, because the helper would wait for the page to finish.
    Load("<p>news</p>");
    view->Dispose();
    events.clear();
    view->Load(Folder() / "news/index.html", SimplePopupData(record));
    EXPECT_TRUE(view->IsLoading());
    view->Load(Folder() / "news/index.html", SimplePopupData(record));
    // The second call is refused at once, before any frame has run, and leaves the first load
    // going.
    EXPECT_EQ(events, std::vector<std::string>{"webview is loading"});
    view->Dispose();
    EXPECT_FALSE(view->IsLoading());
    world.RunFor(1);
    // A second is enough time for a load that wasn't stopped to report something. The only event
    // is still the refusal from before.
    EXPECT_EQ(events.size(), 1u);
    EXPECT_FALSE(view->IsInitialized());
}
