#pragma once

#include <string>

#include "engine/world/Task.h"
#include "metagame/store/MetagameStoreRequestor.h"

namespace Stratolance {

class ViewController;
class ViewControllerFactory;

/// Buys a product for real money. If the player has left the screen when the purchase succeeds, the hangar shows them
/// what they got.
Engine::Task<StorePurchase> BuyForMoney(MetagameStoreRequestor& store, Engine::Ref<ViewController> screen,
                                        std::string productId, std::string placement);

/// Shows a message about a purchase on the screen, once nothing else is open there.
void TellPurchaseResult(ViewController& screen, ViewControllerFactory& factory, const char* messageKey);
/// Shows the player why a purchase in one of the platform's popups failed, because the popups themselves don't. The
/// message appears above the popup, which stays open for another try. Keep the returned subscription while the screen
/// is open.
Engine::Subscription TellPopupPurchaseResults(ViewController& screen, ViewControllerFactory& factory);

}  // namespace Stratolance
