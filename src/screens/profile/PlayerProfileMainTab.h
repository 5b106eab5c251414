#pragma once

#include "engine/ui/Control.h"
#include "metagame/player/MetagameProfile.h"
#include "screens/common/PlayerLeagueView.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/widgets/ClanBadgeView.h"

namespace Stratolance {

/// Profile tab with the player's name, rank, league, aircraft and clan.
class PlayerProfileMainTab final : public Engine::Component {
public:
    Engine::Ref<Engine::Button> editNameButton, playerRankButton, playerLeagueButton, joinClanButton, clanProfileButton,
        selectedAircraftPaintJobButton, selectedAircraftDecal1Button, selectedAircraftDecal2Button, reportButton;

    /// If isMe is true, shows buttons to add what the profile lacks, such as a paint job or a clan.
    void Setup(const ScreenServices& services, const MetagameProfile& profile, bool isMe);
    void SetupLeaderboardRank(int64_t position);

    void Describe(Engine::Fields& fields) override;
    void OnFixedStep() override;

private:
    void ShowStanding(const ScreenServices& services, const MetagameProfile& profile, const Rank* rank);
    void ShowAircraft(const ScreenServices& services, const MetagameProfile& profile, bool isMe);
    void ShowClan(const ScreenServices& services, const MetagameProfile& profile, bool isMe, int64_t xp);

    Engine::Ref<PlayerNameView> playerNameView;
    Engine::Ref<Engine::Text> playerRankText, playerWinsText, playerBattlesText, playerStartedText,
        playerGlobalRankText;
    Engine::Ref<PlayerLeagueView> playerLeagueView;
    Engine::Ref<Engine::Entity> playerGlobalRankHolder;

    Engine::Ref<Engine::Entity> selectedAircraftGroup, selectedAircraftCosmetics;
    Engine::Ref<Engine::Image> selectedAircraftImage, selectedAircraftPaintJobImage, selectedAircraftDecal1Image,
        selectedAircraftDecal2Image;
    Engine::Ref<Engine::Text> selectedAircraftName, selectedAircraftTier;

    Engine::Ref<Engine::Entity> joinClanGroup, joinClanLockedButton, notInClanGroup, clanInfoGroup,
        differentServerGroup, reportGroup;
    Engine::Ref<Engine::Text> joinLockedMinRankText, clanNameText;
    Engine::Ref<ClanBadgeView> clanBadgeView;

    Engine::Ref<Engine::Entity> divAduzPanel;
    Engine::Ref<Engine::Text> divAduzTimeText;
    /// End of the player's membership in the ace club (the DivAduz pass). DateTime() if they aren't a member.
    Engine::DateTime divAduzUntil;
};

}  // namespace Stratolance
