#pragma once

#include "metagame/dailyrewards/MetagameDailyLoginRewardsCache.h"
#include "screens/common/TopBarViewController.h"
#include "screens/store/DailyLoginRewardView.h"

namespace Stratolance {

/// Shows what the player earns by coming back each day, and hands out what is ready.
class DailyLoginRewardViewController final : public ViewControllerImplementation<DailyLoginRewardView>,
                                             private ScreenServices {
public:
    using Track = MetagameDailyLoginRewardsCache::Track;

    explicit DailyLoginRewardViewController(const ScreenServices& services);

    /// Before it is presented. Null changes nothing.
    void SetTrack(const Track& track);

private:
    void Present() override;
    void Back() override;
    /// Empty for none.
    std::string FirstCalendar() const;
    void HandleTracks();
    void HandleClaim();
    void HandleTab(const std::string& tabId);
    void SetupTabs();
    void SetupView();
    /// Null when the calendar is over.
    Track ShownTrack() const;

    /// "monthly", "event", a premium calendar's id, or empty for none.
    std::string calendarTypeKey;
};

}  // namespace Stratolance
