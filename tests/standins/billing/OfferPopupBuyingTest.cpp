/*
 * Buys a product through a popup of the platform and checks that the player gets what was paid
 * for, and gets it once. A LiveOps object serves the popup and its offer from a thread of its own,
 * and Configure points a data folder at it, which the tests do before they start an OfferGame on
 * that folder. ShowOffer brings up the popup, then a click in it opens the payment dialog that the
 * test answers. The gold before and after tells what was delivered. Cancelling, restarting, a
 * rebuilt platform and a product that the player owns already are the cases that could break this.
 */
#include <gtest/gtest.h>

#include <future>

#include "core/utilities/SceneNames.h"
#include "engine/base/Files.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Screen.h"
#include "engine/ui/text/Text.h"
#include "metagame/platform/PlatformSetup.h"
#include "platform/HarrowenPlatform.h"
#include "platform/services/popups/PopupOffers.h"
#include "standins/billing/BuyingGame.h"
#include "standins/platform/more/LocalServices.h"

using namespace Stratolance;

namespace {

/// The platform's live-ops services. They keep running while the game is restarted, and have a popup that sells a
/// product.
class LiveOps {
public:
    // The files are written before the thread starts, so the services find them from the outset.
    // The link covers the whole page, so a click anywhere in the popup hits it. The ids "diamonds"
    // and "pack" occur in both JSON files and tie the popup to the offer, so change them together.
    explicit LiveOps(const std::string& sku = "hardpack1") {
        const std::filesystem::path liveOps = folder.path / "liveops", popup = liveOps / "popups/summer";
        std::filesystem::create_directories(popup);
        Engine::ReplaceFile(popup / "page.html", R"(<body>
            <p style="position:absolute;width:50%;height:50%">{{offer-price-1}}</p>
            <a id="trigger-offer-1" style="left:0%;top:0%;width:100%;height:100%"></a></body>)");
        Engine::ReplaceFile(popup / "popup.json", R"({"category": "CATEGORY_PERSONAL_OFFER", "offerId": "diamonds",
            "offers": [{"id": "pack", "price": {"sku": ")" +
                                                      sku + R"("}}]})");
        Engine::ReplaceFile(liveOps / "offers.json", R"([{"id": "diamonds", "products": [{"id": "pack"}]}])");
        // The url is known once the services run on their thread. The first url.get() waits for
        // that, and a shared future can be read repeatedly, which Configure needs because it asks
        // twice.
        std::promise<std::string> started;
        url = started.get_future();
        // The world and the services are created, run and destroyed on this thread. The lambda is
        // mutable because set_value changes the promise it has captured.
        thread = std::jthread([this, started = std::move(started)](const std::stop_token& stop) mutable {
            Engine::World world;
            const LocalServices services(folder.path / "services.json");
            started.set_value(services.Url());
            while (!stop.stop_requested()) {
                world.RunFrame(0.001);
                std::this_thread::sleep_for(std::chrono::milliseconds(1));
            }
        });
    }
    /// Makes a game with this data folder use the services.
    void Configure(const std::filesystem::path& data) const {
        std::filesystem::create_directories(data / "settings");
        Engine::ReplaceFile(data / "settings/PlatformServices.json",
                            Engine::JsonText({{"PopupsHost", url.get()}, {"OffersManagerHost", url.get()}}));
    }

private:
    // The order matters: the thread is destroyed first, and its destructor requests the stop and
    // joins. The folder with the files of the services is removed after that.
    TemporaryFolder folder;
    std::shared_future<std::string> url;
    std::jthread thread;
};

struct OfferGame : BuyingGame {
    using BuyingGame::BuyingGame;

    // Asks for the current platform at each call. A reference kept by a test could belong to a
    // platform that InitializePlatform has replaced since.
    Harrowen::Platform::Popups::PopupTool& Popups() {
        return PlatformSetup::Instance()->Services().PopupOffers->Tool();
    }
    void ShowOffer() {
        Engine::Screen::Of(world).SetSize({1280, 720});
        world.GetScenes().SetActive(world.GetScenes().Create(Scenes::HangarScene));
        Popups().UpdatePopupList({"summer"});
        // The wait is for the price of hardpack1, whichever sku the popup sells.
        Support::RunUntil(world, [&] {
            return Popups().IsPopupDownloaded("summer") && !Popups().GetLocalizedPriceFromSku("hardpack1").empty();
        });
        Popups().ShowPopup("summer");
        Support::RunUntil(world, [&] { return Popups().PopupVisible(); });
    }
    // Needs a visible popup. The click goes to the middle of the 1280 by 720 screen that ShowOffer
    // has set. The popup has to be gone while the payment dialog is open.
    void TouchAndAnswer(bool pays) {
        world.RunFor(0.6);
        Engine::InterfaceInput::Of(world).Click({640, 360});
        Support::RunUntil(world, [&] { return world.FindFirst<IAPPopup>(); });
        EXPECT_FALSE(Popups().PopupVisible());
        world.FindFirst<IAPPopup>()->Answer(pays);
    }
    // Takes at least 200 ms of real time, because the services and the server answer independently
    // of the world's clock. A second delivery would show up meanwhile.
    void RunForAWhile() {
        for (int i = 0; i < 200; ++i) {
            world.RunFrame(0.001);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
};

}  // namespace

TEST(OfferPopupBuying, DeliversAPurchaseOnce) {
    const LiveOps liveOps;
    LocalServer server({.content = "content"});
    int64_t expected = 0;
    // The round with -1 must stay the first, as it measures the gold that the other rounds expect.
    // It cancels once, then pays and waits for the delivery. The others end the game that many
    // frames after the payment, so that the restarted game has to finish what is left.
    for (int frames : {-1, 0, 1, 2, 3, 5, 8, 12, 20}) {
        TemporaryFolder folder;
        liveOps.Configure(folder.path);
        int64_t before = 0;
        {
            OfferGame game(folder.path, server);
            before = game.Gold();
            game.ShowOffer();
            if (frames < 0) {
                std::vector<Harrowen::Platform::PurchaseErrorType> errors;
                const auto failures =
                    PlatformSetup::PopupPurchaseFailed().Subscribe([&](auto error) { errors.push_back(error); });
                game.TouchAndAnswer(false);
                // The popup returns after a cancelled payment, so the same offer can be touched
                // again below.
                Support::RunUntil(game.world, [&] { return game.Popups().PopupVisible(); });
                EXPECT_EQ(errors, std::vector{Harrowen::Platform::PurchaseErrorType::UserCanceled});
                EXPECT_EQ(game.Gold(), before);
            }
            game.TouchAndAnswer(true);
            if (frames < 0) {
                Support::RunUntil(game.world, [&] { return game.Gold() > before; });
                game.RunForAWhile();
                EXPECT_FALSE(game.Popups().PopupVisible());
                expected = game.Gold() - before;
            } else {
                Support::RunUntil(game.world, [&] { return game.HasPaid(); });
                for (int i = 0; i < frames; ++i) game.world.RunFrame(0.001);
            }
        }
        OfferGame again(folder.path, server);
        // Any change ends the wait, even a wrong one, and the comparison below judges the amount.
        // In the round with -1 the gold was there before the restart, so this shows that
        // restarting adds nothing.
        Support::RunUntil(again.world, [&] { return again.Gold() != before; });
        again.RunForAWhile();
        EXPECT_EQ(again.Gold() - before, expected) << "after " << frames << " frames";
    }
    EXPECT_GE(expected, 100);
}

/// The platform is built anew if another account logs in, for example.
TEST(OfferPopupBuying, SurvivesANewPlatformWhileThePlayerDecides) {
    const LiveOps liveOps;
    TemporaryFolder folder;
    liveOps.Configure(folder.path);
    LocalServer server({.content = "content"});
    OfferGame game(folder.path, server);
    const int64_t before = game.Gold();
    game.ShowOffer();
    game.world.RunFor(0.6);
    Engine::InterfaceInput::Of(game.world).Click({640, 360});
    Support::RunUntil(game.world, [&] { return game.world.FindFirst<IAPPopup>(); });
    // The payment dialog stays open meanwhile, so the answer below belongs to a purchase that
    // began on the previous platform. TouchAndAnswer can't be used here, as the change has to fall
    // between the click and the answer.
    PlatformSetup::InitializePlatform();
    game.world.RunFor(0.1);
    game.world.FindFirst<IAPPopup>()->Answer(true);
    Support::RunUntil(game.world, [&] { return game.Gold() > before; });
    const int64_t after = game.Gold();
    game.RunForAWhile();
    EXPECT_EQ(game.Gold(), after);
}

/// The popup may have interrupted a message in the chat.
TEST(OfferPopupBuying, ThePlayerGoesOnWritingAfterwards) {
    const LiveOps liveOps;
    TemporaryFolder folder;
    liveOps.Configure(folder.path);
    LocalServer server({.content = "content"});
    OfferGame game(folder.path, server);
    auto& chat = Engine::Entity::Create("chat").Add<Engine::Canvas>();
    auto& field = Engine::Entity::Create("field", &chat.Owner()).Add<Engine::InputField>();
    // The field has the focus before the popup appears, and the test doesn't focus it again. The
    // letter pushed at the end arrives only if the field has the focus by then.
    field.Focus();
    game.ShowOffer();
    game.TouchAndAnswer(true);
    game.RunForAWhile();
    Engine::InterfaceInput::Of(game.world).Push(Engine::KeyEvent{Engine::KeyEvent::Key::Text, "a"});
    game.world.RunFrame(0.01);
    EXPECT_EQ(field.GetText(), "a");
}

TEST(OfferPopupBuying, TakesNoMoneyForWhatThePlayerHas) {
    // The first name is the sku in the popup, the second is the product bought beforehand. They
    // differ for the titan: owning offer.titan must also prevent paying for offer.titan.10.
    for (const auto& [sku, product] :
         {std::pair("battlepass.premium", "battlepass.premium"), std::pair("offer.titan.10", "offer.titan")}) {
        const LiveOps liveOps(sku);
        TemporaryFolder folder;
        liveOps.Configure(folder.path);
        LocalServer server({.content = "content"});
        OfferGame game(folder.path, server);
        ASSERT_FALSE(game.Buy(product).error);
        game.ShowOffer();
        std::vector<Harrowen::Platform::PurchaseErrorType> errors;
        const auto failures =
            PlatformSetup::PopupPurchaseFailed().Subscribe([&](auto error) { errors.push_back(error); });
        game.world.RunFor(0.6);
        Engine::InterfaceInput::Of(game.world).Click({640, 360});
        // Either outcome ends the wait. If the payment dialog opens instead, the list of errors is
        // still empty and the comparison fails.
        Support::RunUntil(game.world, [&] { return !errors.empty() || game.world.FindFirst<IAPPopup>(); });
        EXPECT_EQ(errors, std::vector{Harrowen::Platform::PurchaseErrorType::ProductNotLoaded}) << sku;
    }
}
