#pragma once

#include "metagame/dailyrewards/MetagameDailyLoginRewardsCache.h"
#include "screens/common/TopBarViewController.h"
#include "screens/store/DailyLoginRewardView.h"

namespace Stratolance {

/// Popup with the rewards for coming back each day. The player collects the available ones here.
class DailyLoginRewardViewController final : public ViewControllerImplementation<DailyLoginRewardView>,
                                             private ScreenServices {
public:
    using Track = MetagameDailyLoginRewardsCache::Track;

    explicit DailyLoginRewardViewController(const ScreenServices& services);

    /// Selects the calendar that is shown first. Does nothing if track is null. Call it before presenting the popup.
    void SetTrack(const Track& track);

private:
    void Present() override;
    void Back() override;
    /// Returns the calendarTypeKey of the calendar that is shown first. Empty if there is none.
    std::string FirstCalendar() const;
    void HandleTracks();
    void HandleClaim();
    void HandleTab(const std::string& tabId);
    void SetupTabs();
    void SetupView();
    /// Returns the data of the selected calendar. Null if it has ended.
    Track ShownTrack() const;

    /// The selected calendar: "monthly", "event" or the id of a premium calendar. Empty if there is none.
    std::string calendarTypeKey;
};

}  // namespace Stratolance
