#pragma once

#include <functional>
#include <vector>

namespace Stratolance {

struct ScreenServices;
struct StoreDeliveredItem;
class RewardDeliveryPresenter;
class ViewController;

/// Shows what a purchase has delivered: first the ceremony for the items, then the premium calendar if there is one.
/// The calendar replaces the current root screen. If none was bought, or the server doesn't send it in time, runs
/// whenShown at the end.
void ShowDeliveries(ViewController& screen, const ScreenServices& services, RewardDeliveryPresenter& delivery,
                    std::vector<StoreDeliveredItem> items, std::function<void()> whenShown = {});

/// Does the same for what was bought earlier and has arrived now. Waits until nothing else is open on the screen. If
/// another screen has shown the items by then, does nothing.
void ShowLateDeliveries(ViewController& screen, const ScreenServices& services, RewardDeliveryPresenter& delivery);

}  // namespace Stratolance
