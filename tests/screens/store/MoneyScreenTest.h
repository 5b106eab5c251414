#pragma once

#include "libs/logging/EngineLogger.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/store/MetagamePurchasableItemsCache.h"
#include "metagame/store/MetagameStoreRequestor.h"
#include "screens/ScreenTest.h"
#include "standins/billing/LocalBilling.h"
#include "store/fakes/IAPPopup.h"
#include "support/LogLines.h"

namespace Stratolance {

/// A new player on a real server whose device has a store.
class MoneyScreenTest : public ServedScreenTest {
protected:
    MoneyScreenTest() {
        Logger::SetLogger(std::make_shared<Harrowen::Logging::EngineLogger>());
        LogIn();
        Support::Await(world, requestors.store->GetStoreContent());
        Support::RunUntil(world, [&] { return requestors.store->PricesLoaded(); });
    }

    /// Answers the store's question, and waits until the screen shows how it ended.
    void Answer(ViewController& screen, bool pays) {
        using Harrowen::Store::Fakes::IAPPopup;
        Support::RunUntil(world, [&] { return world.FindFirst<IAPPopup>(); });
        world.FindFirst<IAPPopup>()->Answer(pays);
        Support::RunUntil(world, [&] { return screen.IsPresentingViewController(); });
        Run(50);
    }

    Support::LogLines& log = Support::LogLines::Of(world);
    LocalBilling billing{{server.PurchaseUrl(), server.PurchaseKey()}};
};

}  // namespace Stratolance
