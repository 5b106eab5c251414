#pragma once

#include <string>

#include "engine/world/Task.h"
#include "metagame/store/MetagameStoreRequestor.h"

namespace Stratolance {

class ViewController;
class ViewControllerFactory;

/// For a screen. The player gets what he pays for also when the screen is gone by then; the hangar shows it to him.
Engine::Task<StorePurchase> BuyForMoney(MetagameStoreRequestor& store, Engine::Ref<ViewController> screen,
                                        std::string productId, std::string placement);

/// On top of the screen, once nothing else stands there.
void TellPurchaseResult(ViewController& screen, ViewControllerFactory& factory, const char* messageKey);
/// The same for the platform's popups, which say nothing themselves. The popup is back by then, for another try; the
/// player reads this above it.
Engine::Subscription TellPopupPurchaseResults(ViewController& screen, ViewControllerFactory& factory);

}  // namespace Stratolance
