/*
 * Defines when each self-opening popup has a reason to appear, and which view controller it shows.
 * CanBeShown weighs remote configuration, cached player data and stored preferences, and
 * CreatePopup asks the factory for the popup. Reminders whose reason can arise while the screen is
 * open override Watch to check again when a cache changes. Those with a lifetime limit raise their
 * own stored counter in Completed. MakeReminders creates one of each, under the name by which
 * screens refer to it.
 */
#include <algorithm>

#include "core/preferences/EnvPlayerPrefs.h"
#include "core/preferences/Settings.h"
#include "data/RemoteConfigCollection.h"
#include "data/economy/PurchasableData.h"
#include "data/events/EventsData.h"
#include "data/game/AccountSyncData.h"
#include "data/game/DivAduzData.h"
#include "data/progress/RatingData.h"
#include "libs/clock/AppDateTime.h"
#include "libs/installation/DeviceInfo.h"
#include "libs/installation/GDPRHelper.h"
#include "metagame/dailyrewards/MetagameDailyLoginRewardsCache.h"
#include "metagame/news/MailboxWrapper.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "screens/account/AccountSyncViewController.h"
#include "screens/account/GdprViewController.h"
#include "screens/account/InboxViewController.h"
#include "screens/common/PurchaseUtils.h"
#include "screens/events/RushPopups.h"
#include "screens/offers/FirstPurchaseBonusPopupViewController.h"
#include "screens/ranks/LeagueChangeViewController.h"
#include "screens/reminders/OfferReminder.h"
#include "screens/reminders/RatingViewController.h"
#include "screens/store/DailyLoginRewardViewController.h"
#include "screens/store/DivAduzPopupViewController.h"

namespace Stratolance {
namespace {

// Ignores how often it was shown, so it returns with each screen that lists it for as long as
// consent has to be asked for.
class GdprReminder final : public Reminder {
    using Reminder::Reminder;

    bool CanBeShown(int) const override { return Dravo::GDPRHelper::ShouldAskForConsent(); }
    std::unique_ptr<ViewController> CreatePopup(ViewController&) override { return factory.CreateGdprViewController(); }
};

class LeagueChangeReminder final : public Reminder {
    using Reminder::Reminder;

    /// The league's period can end while the screen is open.
    void Watch(const std::function<void()>& check, Engine::Subscriptions& whileOnScreen) override {
        // Captures check by value, because the controller passes a temporary std::function that is
        // gone when Watch returns. The subscription ends when the controller clears whileOnScreen.
        whileOnScreen += caches.player->AddCacheObserverCallback([check](const auto&) { check(); });
    }
    // Doesn't look at the number of times shown, so a second league change can be announced before
    // the program ends.
    bool CanBeShown(int) const override { return caches.player->LeagueChanged() && caches.player->TotalBattles() > 0; }
    std::unique_ptr<ViewController> CreatePopup(ViewController&) override {
        return factory.CreateLeagueChangeViewController();
    }
};

/// Shown after a victory, if the player has played enough battles since the last time.
class RatingReminder final : public Reminder {
    using Reminder::Reminder;

    // The number of battles needed grows with each display. With a first amount of 10 and an
    // increment of 20, the popup is due at 10 battles, then at 30, then at 50, until the maximum
    // number of displays is reached.
    bool CanBeShown(int timesShown) const override {
        const RatingData& rating = configs.Rating();
        const int shown = EnvPlayerPrefs::TimesDisplayedRatingView;
        return timesShown == 0 && RatingViewController::CanRate() &&
               Dravo::DeviceInfo::HasSdk(rating.MinAndroidApiLevel()) && shown < rating.MaxDisplayAmount() &&
               EnvPlayerPrefs::WonLastBattle &&
               caches.player->TotalBattles() >=
                   rating.FirstDisplayBattleAmount() + shown * rating.BattleAmountIncrement();
    }
    std::unique_ptr<ViewController> CreatePopup(ViewController&) override {
        return factory.CreateRatingViewController();
    }
    // Runs however the popup was closed, so declining also uses up one display and raises the
    // number of battles needed for the next.
    void Completed() override {
        EnvPlayerPrefs::TimesDisplayedRatingView = EnvPlayerPrefs::TimesDisplayedRatingView + 1;
    }
};

/// Shown while the player's account isn't linked to any service, so that only this device can use it.
class AccountSyncReminder final : public Reminder {
    using Reminder::Reminder;

    // One linked service is enough to keep this away. Unlike for the rating, the number of wins
    // needed stays the same after each display, so only the limit per program run and the maximum
    // number of displays hold it back.
    bool CanBeShown(int timesShown) const override {
        const AccountSyncData& sync = configs.AccountSync();
        const bool isLinked =
            Settings::AppleIsConnected || Settings::GoogleIsConnected || Settings::FacebookIsConnected;
        return timesShown == 0 && !isLinked && AccountSyncViewController::CanLink(*requestors) &&
               EnvPlayerPrefs::TimesDisplayedAccountSyncView < sync.MaxDisplayAmount() &&
               EnvPlayerPrefs::WonLastBattle && caches.player->Wins() >= sync.NumberOfWinsToDisplayReminder();
    }
    std::unique_ptr<ViewController> CreatePopup(ViewController&) override {
        return factory.CreateAccountSyncViewController();
    }
    void Completed() override {
        EnvPlayerPrefs::TimesDisplayedAccountSyncView = EnvPlayerPrefs::TimesDisplayedAccountSyncView + 1;
    }
};

class FirstPurchaseBonusReminder final : public Reminder {
    using Reminder::Reminder;

    bool CanBeShown(int timesShown) const override {
        const RewardOnFirstPurchase& bonus = configs.Purchasables().RewardOnFirstPurchase();
        // The session count must exceed the configured number: with a value of 2, the popup can
        // first appear in the third session. Whether the bonus is still valid depends on when the
        // account was created.
        return timesShown == 0 && bonus.enabled && bonus.IsValid(caches.player->CreatedAt()) &&
               !caches.player->IsPayingUser() &&
               EnvPlayerPrefs::TimesDisplayedFirstPurchaseBonusView < bonus.reminderDisplayTimes &&
               EnvPlayerPrefs::SessionCount > bonus.reminderDisplayAfterSessions;
    }
    std::unique_ptr<ViewController> CreatePopup(ViewController&) override {
        return factory.CreateFirstPurchaseBonusPopupViewController();
    }
    void Completed() override {
        EnvPlayerPrefs::TimesDisplayedFirstPurchaseBonusView = EnvPlayerPrefs::TimesDisplayedFirstPurchaseBonusView + 1;
    }
};

class DailyLoginRewardReminder final : public Reminder {
    using Reminder::Reminder;

    void Watch(const std::function<void()>& check, Engine::Subscriptions& whileOnScreen) override {
        // The claimable rewards can change while the screen is open, so each update of the cache
        // checks again.
        whileOnScreen += caches.dailyLoginRewards->AddCacheObserverCallback([check](const auto&) { check(); });
    }
    bool CanBeShown(int timesShown) const override {
        // Stays away during the first session and before the first battle, even if a reward can
        // already be claimed.
        return timesShown == 0 && EnvPlayerPrefs::SessionCount > 1 && caches.player->TotalBattles() > 0 &&
               caches.dailyLoginRewards->GetClaimableMonthlyRewardsCount() > 0;
    }
    std::unique_ptr<ViewController> CreatePopup(ViewController&) override {
        return factory.CreateDailyLoginRewardViewController();
    }
};

/// Shown once each time that the event takes place.
class EventReminder : public Reminder {
    using Reminder::Reminder;

protected:
    // Works with any event configuration that has IsAvailable and liveOpsInfo. The start time
    // identifies one run of the event: if 1000 is stored, a run that starts at 1000 isn't new, but
    // one that starts at 2000 is. The order of the conditions matters, because rush may be empty
    // and liveOpsInfo is read only after IsAvailable has returned true.
    template <class Rush>
    bool IsNew(const std::optional<Rush>& rush, int64_t lastStartShown) const {
        return EnvPlayerPrefs::SessionCount > 1 && caches.player->TotalBattles() > 0 && rush && rush->IsAvailable() &&
               rush->liveOpsInfo->GetStartsAt().ToUnixSeconds() != lastStartShown;
    }
};

class EventJetRushReminder final : public EventReminder {
    using EventReminder::EventReminder;

    bool CanBeShown(int timesShown) const override {
        // This event's configuration depends on the player's server, unlike those of the other two
        // rushes.
        return timesShown == 0 && IsNew(configs.Events().JetRushConfig(caches.player->Server()),
                                        EnvPlayerPrefs::JetRushPopupLastEventStartTimeDisplayed);
    }
    std::unique_ptr<ViewController> CreatePopup(ViewController&) override {
        return factory.CreateJetRushViewController();
    }
};

class EventBattleRushReminder final : public EventReminder {
    using EventReminder::EventReminder;

    // Each rush compares with a start time stored under its own preference, so one event's popup
    // doesn't suppress another's.
    bool CanBeShown(int timesShown) const override {
        return timesShown == 0 &&
               IsNew(configs.Events().BattleRushConfig(), EnvPlayerPrefs::BattleRushPopupLastEventStartTimeDisplayed);
    }
    std::unique_ptr<ViewController> CreatePopup(ViewController&) override {
        return factory.CreateBattleRushPopupViewController();
    }
};

class EventSupplyRushReminder final : public EventReminder {
    using EventReminder::EventReminder;

    bool CanBeShown(int timesShown) const override {
        return timesShown == 0 &&
               IsNew(configs.Events().SupplyRushConfig(), EnvPlayerPrefs::SupplyRushPopupLastEventStartTimeDisplayed);
    }
    std::unique_ptr<ViewController> CreatePopup(ViewController&) override {
        return factory.CreateSupplyRushPopupViewController();
    }
};

/// Shown if letters or news have arrived that the player hasn't seen.
class NewNewsContentReminder final : public Reminder {
    using Reminder::Reminder;

    // Letters and news come from separate sources, and either can give the reason. The mailbox for
    // news may be null, in which case only letters count.
    void Watch(const std::function<void()>& check, Engine::Subscriptions& whileOnScreen) override {
        whileOnScreen += caches.inbox->AddCacheObserverCallback([check](const auto&) { check(); });
        if (newsMailbox) whileOnScreen += newsMailbox->OnMailboxUpdated.Subscribe(check);
    }
    bool CanBeShown(int timesShown) const override {
        constexpr int FewestBattles = 3, FewestSessions = 2;
        // Both minimums must be met. Three battles in the first session aren't enough, and neither
        // are two battles in the second.
        return timesShown == 0 && caches.player->TotalBattles() >= FewestBattles &&
               EnvPlayerPrefs::SessionCount >= FewestSessions && (HasNewLetters() || HasUnreadNews());
    }
    std::unique_ptr<ViewController> CreatePopup(ViewController&) override {
        auto inbox = factory.CreateInboxViewController();
        // News wins if there are both news and letters. Since CanBeShown was true just before, the
        // inbox tab is chosen only when new letters are the reason.
        inbox->SetInitialTab(HasUnreadNews() ? InboxView::NewsTab : InboxView::InboxTab);
        return inbox;
    }

private:
    // Goes by the date of the last visit, not by whether a letter was read. A letter from before
    // that visit, or from exactly that second, doesn't count as new.
    bool HasNewLetters() const {
        const auto seen = Engine::DateTime::FromUnixSeconds(EnvPlayerPrefs::InboxLastDateSeen);
        return std::ranges::any_of(caches.inbox->InboxMessages(),
                                   [&](auto& message) { return message.createdAt > seen; });
    }
    bool HasUnreadNews() const { return newsMailbox && newsMailbox->UnreadCount() > 0; }
};

/// Advertises the ace club to players who aren't members.
class DivAduzReminder final : public Reminder {
    using Reminder::Reminder;

    // A last display of 0 means that there was none, so the cooldown doesn't apply. Otherwise more
    // hours than the cooldown must have passed: with 24, a display 90000 seconds ago is 25 hours
    // old and passes, while one exactly 24 hours ago doesn't.
    bool CanBeShown(int timesShown) const override {
        const DivAduzReminderConfig& when = configs.DivAduz().Reminder();
        const MetagamePlayerCache& player = *caches.player;
        const int64_t lastSeen = EnvPlayerPrefs::GetReminderLastSeenEpoch(Name());
        // In double, because operators write huge numbers of hours for "never again".
        const double hoursSince = double(AppDateTime::UtcNow().ToUnixSeconds() - lastSeen) / 3600;
        return timesShown == 0 && when.enabled && !player.HasDivAduzPass() &&
               configs.DivAduz().Enabled(false, player.Tier()) && player.Wins() >= when.numberOfWinsToDisplay &&
               (lastSeen == 0 || hoursSince > double(when.cooldown));
    }
    std::unique_ptr<ViewController> CreatePopup(ViewController& screen) override {
        auto popup = factory.CreateDivAduzPopupViewController();
        // Handles the click on the screen below rather than on the popup. Both the screen and this
        // reminder are captured without ownership, so they must live as long as the popup can
        // raise the event.
        popup->OnJoinClicked = [this, &screen] { HandleStoreCellClick(screen, *this, StoreCellType::DivAduzPass); };
        return popup;
    }
};

// The classes inherit the constructor in their private part, but make_unique can still call it,
// because an inherited constructor keeps the access that it has in the base class.
template <class Kind>
std::unique_ptr<Reminder> Make(const char* name, const ScreenServices& services) {
    return std::make_unique<Kind>(name, services);
}

}  // namespace

// The order here doesn't decide the order of the popups, which follows the list in the screen's
// view. The names must be unique, because the lookup stops at the first match, and must equal
// those that the views list, or the controller logs an error and skips the reminder.
std::vector<std::unique_ptr<Reminder>> MakeReminders(const ScreenServices& services) {
    std::vector<std::unique_ptr<Reminder>> all;
    all.push_back(Make<GdprReminder>("GdprReminder", services));
    all.push_back(Make<LeagueChangeReminder>("LeagueChangeReminder", services));
    all.push_back(Make<RatingReminder>("RatingReminder", services));
    all.push_back(Make<AccountSyncReminder>("AccountSyncReminder", services));
    all.push_back(Make<FirstPurchaseBonusReminder>("FirstPurchaseBonusReminder", services));
    // ReminderController::ExecuteOfferReminder looks for this exact name.
    all.push_back(Make<OfferReminder>("OfferReminder", services));
    all.push_back(Make<DailyLoginRewardReminder>("DailyLoginRewardReminder", services));
    all.push_back(Make<EventJetRushReminder>("EventJetRushReminder", services));
    all.push_back(Make<EventBattleRushReminder>("EventBattleRushReminder", services));
    all.push_back(Make<EventSupplyRushReminder>("EventSupplyRushReminder", services));
    all.push_back(Make<DivAduzReminder>("DivAduzReminder", services));
    all.push_back(Make<NewNewsContentReminder>("NewNewsContentReminder", services));
    return all;
}

}  // namespace Stratolance
