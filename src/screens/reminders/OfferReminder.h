#pragma once

#include "engine/base/OrderedMap.h"
#include "metagame/store/MetagamePurchasableItemsCache.h"
#include "screens/reminders/Reminder.h"

namespace Stratolance {

/// Shows offers as popups, the most important one first. An offer isn't shown again before its cooldown is over.
class OfferReminder final : public Reminder {
public:
    using Reminder::Reminder;

private:
    using StoreProduct = MetagamePurchasableItemsCache::StoreProduct;

    void Watch(const std::function<void()>& check, Engine::Subscriptions& whileOnScreen) override;
    bool CanBeShown(int timesShown) const override;
    int Turns() const override;
    std::unique_ptr<ViewController> CreatePopup(ViewController& screen) override;
    void ForceDisplay() override;

    /// Returns the offer to show next. Null if none is due.
    StoreProduct GetOfferToDisplay() const;
    void UpdateLastDisplayedAt(const std::string& offerId);
};

}  // namespace Stratolance
