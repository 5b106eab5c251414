#pragma once

#include "data/economy/PurchasableData.h"
#include "libs/logging/EngineLogger.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/store/MetagamePurchasableItemsCache.h"
#include "metagame/store/MetagameStoreRequestor.h"
#include "screens/ScreenTest.h"
#include "standins/billing/LocalBilling.h"
#include "store/fakes/IAPPopup.h"
#include "support/HttpServer.h"
#include "support/LogLines.h"

namespace Stratolance {

/// Makes the phone's store accept payments whose reports don't reach the game's server yet.
struct LateBilling {
    LateBilling() { reports.Answer("/iap", {.body = "{}"}); }

    Support::HttpServer reports;
    LocalBilling billing{{reports.Url(""), "key"}};
};

/// A new player on a real server, whose device has a store.
class MoneyScreenTest : public ServedScreenTest {
protected:
    MoneyScreenTest() {
        Logger::SetLogger(std::make_shared<Harrowen::Logging::EngineLogger>());
        LogIn();
        Support::Await(world, requestors.store->GetStoreContent());
        Support::RunUntil(world, [&] { return requestors.store->PricesLoaded(); });
    }

    /// Answers the store's payment dialog and waits until the screen shows the result. If the player declines, there is
    /// no result to show.
    void Answer(ViewController& screen, bool pays) {
        using Harrowen::Store::Fakes::IAPPopup;
        Support::RunUntil(world, [&] { return world.FindFirst<IAPPopup>(); });
        world.FindFirst<IAPPopup>()->Answer(pays);
        if (pays) Support::RunUntil(world, [&] { return screen.IsPresentingViewController(); });
        Run(50);
        EXPECT_EQ(screen.IsPresentingViewController(), pays);
    }

    /// Returns the diamonds that a player gets for the first purchase.
    int64_t WelcomeGift() const { return configs.Purchasables().RewardOnFirstPurchase().reward.currency.hard; }
    std::string TextOnTop() const {
        std::string words;
        for (auto* text : wireframe.TopMostViewController()->View()->Owner().GetAllInChildren<Engine::Text>()) {
            words += text->GetText() + "|";
        }
        return words;
    }

    Support::LogLines& log = Support::LogLines::Of(world);
    LocalBilling billing{{server.PurchaseUrl(), server.PurchaseKey()}};
};

}  // namespace Stratolance
