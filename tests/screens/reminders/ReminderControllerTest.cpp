/*
 * Checks how the reminder controller chooses popups for a screen: in which order, how often and
 * when it has to wait. The view of a screen names its reminders, and the controller finds the
 * objects with these names, lets them watch for a reason and gives them turns, one popup after
 * another. Fake reminders write to Notes what they show and take their settings from there. The
 * last tests use the reminders of MakeReminders instead, with their cooldowns and stored times.
 */
#include <gmock/gmock.h>

#include <set>

#include "core/preferences/EnvPlayerPrefs.h"
#include "data/economy/OfferImpressionData.h"
#include "data/game/DivAduzData.h"
#include "engine/base/Event.h"
#include "engine/device/Device.h"
#include "libs/clock/AppDateTime.h"
#include "libs/installation/GDPRHelper.h"
#include "metagame/store/MetagamePurchasableItemsCache.h"
#include "screens/ScreenTest.h"
#include "screens/offers/OfferPopupViewController.h"
#include "screens/onboarding/DialogViewController.h"
#include "screens/reminders/ReminderController.h"
#include "store/catalogue/StoreContent.h"
#include "ui/framework/RegularView.h"

using namespace Stratolance;
using testing::ElementsAre;

namespace {

class RemindingView final : public RegularView {
public:
    // "Unknown" belongs to no reminder and has to be passed over. "Late" is named before "Second"
    // but has no reason until news arrives, so that the tests can tell the order of names from the
    // order in which reminders become ready.
    std::vector<std::string> Reminders() const override { return {"First", "Unknown", "Late", "Second"}; }
};
class PlainPopupView final : public RegularView {
public:
    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
};
const Engine::RegisterComponents<RemindingView, PlainPopupView> registered;

class RemindingScreen final : public ViewControllerImplementation<RemindingView> {};
class PlainPopup final : public ViewControllerImplementation<PlainPopupView> {};

/// Records the reminders that are shown, and contains settings for the fake ones.
struct Notes {
    std::vector<std::string> shown;
    Engine::Event<> news;
    /// Reminders without a reason, and reminders that find nothing to show when their turn comes.
    std::set<std::string> done, empty;
};

// A reminder that has a reason at once, except for "Late", and can be shown a single time. It
// keeps a reference to the notes, so these have to outlive it.
class FakeReminder final : public Reminder {
public:
    FakeReminder(std::string name, const ScreenServices& services, Notes& notes)
        : Reminder(std::move(name), services), notes(notes) {}

    void Watch(const std::function<void()>& check, Engine::Subscriptions& whileOnScreen) override {
        if (Name() != "Late") return check();
        // The subscription belongs to the screen, so news that arrives after the screen has ended
        // no longer reaches the reminder.
        whileOnScreen += notes.news.Subscribe(check);
    }
    bool CanBeShown(int timesShown) const override { return timesShown == 0 && !notes.done.contains(Name()); }
    std::unique_ptr<ViewController> CreatePopup(ViewController&) override {
        // Without a popup the turn is used up, but the name isn't noted as shown.
        if (notes.empty.contains(Name())) return nullptr;
        notes.shown.push_back(Name());
        return std::make_unique<PlainPopup>();
    }

private:
    Notes& notes;
};

struct ReminderControllerTest : ScreenTest {
    std::vector<std::unique_ptr<Reminder>> Fakes() {
        const ScreenServices services{wireframe, factory, caches, &requestors, configs, collections};
        std::vector<std::unique_ptr<Reminder>> all;
        // The order differs from the one on the screen.
        for (const char* name : {"Late", "Second", "First"}) {
            all.push_back(std::make_unique<FakeReminder>(name, services, notes));
        }
        return all;
    }
    // The reference is taken before the wireframe receives ownership, because the pointer is empty
    // after the move.
    ViewController& ShowScreen() {
        auto made = std::make_unique<RemindingScreen>();
        ViewController& screen = *made;
        wireframe.PresentViewController(std::move(made));
        reminders.PresentReminders(screen);
        return screen;
    }
    /// Fills the shop with a single offer.
    void SellJet(const char* metadata) {
        const auto offer = std::make_shared<Harrowen::Store::Models::Product>();
        offer->id = "jet";
        offer->metadata = metadata;
        offer->content.items = {{.id = "titan", .metadata = R"({"Amount": 1})"}};
        auto items = std::make_unique<StoreItems>();
        items->offers[offer->id] = offer;
        caches.purchasableItems->UpdateCache(std::move(items));
    }

    // Has to stand before the controller, because Fakes() already hands out references to it while
    // the controller is created.
    Notes notes;
    // Lies outside the controller, so that a second controller can go on with the same counts.
    ReminderController::Counts counts;
    ReminderController reminders{Fakes(), counts};
};

TEST_F(ReminderControllerTest, RemindersAreShownInOrderAndOnlyOnce) {
    ViewController* screen = &ShowScreen();
    screen->PresentViewController(std::make_unique<PlainPopup>());
    Run(10);
    EXPECT_THAT(notes.shown, ElementsAre()) << "another popup is open";

    screen->DismissPresentedViewController();
    Run(10);
    EXPECT_THAT(notes.shown, ElementsAre("First"));
    EXPECT_GT(EnvPlayerPrefs::GetReminderLastSeenEpoch("First"), 0);
    // The news comes while "First" is open. "Second" has been waiting since the screen appeared,
    // so "Late" gets its turn after it, although the view names it earlier.
    notes.news();
    screen->DismissPresentedViewController();
    Run(10);
    screen->DismissPresentedViewController();
    Run(10);
    EXPECT_THAT(notes.shown, ElementsAre("First", "Second", "Late"));

    screen->DismissPresentedViewController();
    // Sets the count of this reminder back. The others keep theirs, so only "Second" appears again
    // on the next screen.
    reminders.RecycleReminder("Second");
    ShowScreen();
    Run(10);
    EXPECT_THAT(notes.shown, ElementsAre("First", "Second", "Late", "Second"));
}

/// The game restarts itself if the player chooses another language, for example, or if the connection is lost.
TEST_F(ReminderControllerTest, ARestartOfTheGameRepeatsNoReminder) {
    ViewController& screen = ShowScreen();
    Run(10);
    screen.DismissPresentedViewController();
    // Ends the first controller's work before the next frame, in which it would show "Second"
    // itself.
    reminders.DismissReminders(screen);

    ReminderController next(Fakes(), counts);
    // "First" has been counted already, so the new controller goes on with "Second".
    next.PresentReminders(screen);
    Run(10);
    EXPECT_THAT(notes.shown, ElementsAre("First", "Second"));
}

TEST_F(ReminderControllerTest, SkipsAReminderThatIsNoLongerNeeded) {
    ViewController& screen = ShowScreen();
    notes.news();
    Run(10);
    // The reason disappears while "Second" waits behind "First". The controller has to ask again
    // when the turn comes, not only when the reminder is queued.
    notes.done = {"Second"};
    screen.DismissPresentedViewController();
    Run(10);
    EXPECT_THAT(notes.shown, ElementsAre("First", "Late"));
    // A skipped reminder isn't counted, so it can still be shown later.
    EXPECT_EQ(reminders.GetTimesDisplayedThisCycle("Second"), 0);
}

TEST_F(ReminderControllerTest, ATurnWithNothingToShowCounts) {
    notes.empty = {"First"};
    ShowScreen();
    Run(10);
    EXPECT_THAT(notes.shown, ElementsAre("Second"));
    // Counts although nothing was shown, unlike a reminder that was skipped. Otherwise it would
    // get the turn again and again, and "Second" would never come.
    EXPECT_EQ(reminders.GetTimesDisplayedThisCycle("First"), 1);
}

TEST_F(ReminderControllerTest, WaitsWhilePausedAndEndsWithItsScreen) {
    reminders.PauseReminders();
    ViewController& screen = ShowScreen();
    Run(10);
    EXPECT_THAT(notes.shown, ElementsAre());
    // The screen's reminders end while the controller is still paused. Neither the end of the
    // pause nor the news may bring them back.
    reminders.DismissReminders(screen);
    reminders.UnPauseReminders();
    notes.news();
    Run(10);
    EXPECT_THAT(notes.shown, ElementsAre());
}

TEST_F(ReminderControllerTest, APauseDoesNotHoldBackTheQuestionForConsent) {
    Engine::Device::Current().SetClass("DeviceInfo", [](std::string_view method, auto&, auto&) {
        // In Germany the player has to be asked for consent, and as long as that is open the pause
        // has no effect. Once consent is granted the same pause holds, so "Second" doesn't follow
        // below.
        return method == "getRegionCode" ? Engine::Json("DE") : Engine::Json();
    });
    reminders.PauseReminders();
    ViewController& screen = ShowScreen();
    Run(10);
    EXPECT_THAT(notes.shown, ElementsAre("First"));
    Dravo::GDPRHelper::GrantConsent();
    screen.DismissPresentedViewController();
    Run(10);
    EXPECT_THAT(notes.shown, ElementsAre("First"));
}

TEST_F(ReminderControllerTest, WaitsForASpeechThatBeganBehindAPopup) {
    ViewController& screen = ShowScreen();
    screen.PresentViewController(std::make_unique<PlainPopup>());
    Run(10);
    auto speech = factory.CreateDialogViewController(DialogCharacterType::AdmiralX, {"message"});
    ViewController& speaking = *speech;
    // The speech begins while the popup is open. When the popup closes, the controller has to
    // notice the attached dialog as well and wait until it is detached.
    screen.AttachViewController(std::move(speech));
    screen.DismissPresentedViewController();
    Run(10);
    EXPECT_THAT(notes.shown, ElementsAre());
    screen.DettachViewController(speaking);
    Run(10);
    EXPECT_THAT(notes.shown, ElementsAre("First"));
}

TEST_F(ReminderControllerTest, DevelopersCanShowTheOfferAtOnce) {
    SellJet(R"({"prefabKey": "TierOffer"})");
    // The fakes contain no reminder for offers, so the real ones are created too.
    const ReminderController real(MakeReminders({wireframe, factory, caches, &requestors, configs, collections}),
                                  counts);
    ShowScreen();
    ReminderController::ExecuteOfferReminder();
    EXPECT_TRUE(world.FindFirst<OfferPopupView>());
    // A popup opened by command takes no turn and stores no time, so it doesn't change what
    // players would see afterwards.
    EXPECT_EQ(real.GetTimesDisplayedThisCycle("OfferReminder"), 0);
    EXPECT_EQ(EnvPlayerPrefs::GetOfferReminderLastSeenEpoch(), "");
}

TEST_F(ReminderControllerTest, TheAceClubIsAdvertisedAgainAfterItsCooldown) {
    const auto all = MakeReminders({wireframe, factory, caches, &requestors, configs, collections});
    // Finds the reminder by its name. The first star leads from the iterator to the owning
    // pointer, the second to the reminder.
    const auto& club = **std::ranges::find(all, "DivAduzReminder", &Reminder::Name);
    constexpr int64_t Never = std::numeric_limits<int64_t>::max();
    constexpr int NotYet = -1;
    // The cooldown is in hours: with 24, 23 hours are too short and 25 are enough. 999'999 hours
    // are about 3.6 billion seconds, more than the time since 1970, so a missing time must not be
    // treated as a showing in 1970. The largest values would overflow when converted to seconds,
    // but must still mean shown once and then no more.
    const struct {
        int64_t cooldown;
        int hoursSince;
        bool shown;
    } cases[] = {{24, NotYet, true},      {24, 23, false},        {24, 25, true},
                 {999'999, NotYet, true}, {999'999, 9999, false}, {2147483647, NotYet, true},
                 {Never, NotYet, true},   {Never, 9999, false}};
    for (const auto& [cooldown, hoursSince, shown] : cases) {
        configs.DivAduz().Load(DivAduzConfig{.enabled = true, .reminder = {.enabled = true, .cooldown = cooldown}});
        const int64_t seen = AppDateTime::UtcNow().ToUnixSeconds() - int64_t{3600} * hoursSince;
        // 0 is stored for a reminder that was never shown.
        EnvPlayerPrefs::SetReminderLastSeenTimestamp(club.Name(), hoursSince == NotYet ? 0 : seen);
        EXPECT_EQ(club.CanBeShown(0), shown) << cooldown << " " << hoursSince;
    }
}

/// Operators write a huge number if they don't want a limit.
TEST_F(ReminderControllerTest, OffersDoNotHoldUpTheOtherRemindersForLong) {
    configs.OfferImpression().Load(OfferImpressionConfig{.offersPerCycle = std::numeric_limits<int>::max()});
    const auto all = MakeReminders({wireframe, factory, caches, &requestors, configs, collections});
    // The configured number can't be used for the turns directly, because other reminders would
    // wait behind more than two billion of them.
    EXPECT_LT((*std::ranges::find(all, "OfferReminder", &Reminder::Name))->Turns(), 100);
}

TEST_F(ReminderControllerTest, AnOfferCanBeShownOnlyOnce) {
    SellJet(R"({"prefabKey": "TierOffer", "offerPopupCooldown": 2147483647})");
    const ReminderController real(MakeReminders({wireframe, factory, caches, &requestors, configs, collections}),
                                  counts);
    ViewController& screen = ShowScreen();
    ReminderController::ExecuteOfferReminder();
    EXPECT_TRUE(screen.IsPresentingViewController());
    screen.DismissPresentedViewController();
    // The times are stored as JSON, with the id of the offer as the key and the time as a string.
    // The command stores none itself, so the test writes one.
    EnvPlayerPrefs::SetOfferReminderLastSeenTimestamp(R"({"jet": "1000000000"})");
    ReminderController::ExecuteOfferReminder();
    // The time is long ago, but the cooldown of 2147483647 is greater than what has passed since.
    // It also applies to the command.
    EXPECT_FALSE(screen.IsPresentingViewController());
}

}  // namespace
