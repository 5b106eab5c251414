#pragma once

#include "engine/ui/Control.h"
#include "metagame/player/MetagameProfile.h"
#include "screens/common/PlayerLeagueView.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/widgets/ClanBadgeView.h"

namespace Stratolance {

/// Who a player is: his name and standing, what he flies, and his clan.
class PlayerProfileMainTab final : public Engine::Component {
public:
    Engine::Ref<Engine::Button> editNameButton, playerRankButton, playerLeagueButton, joinClanButton, clanProfileButton,
        selectedAircraftPaintJobButton, selectedAircraftDecal1Button, selectedAircraftDecal2Button, reportButton;

    /// The local player sees on his own profile what he could add to it.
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
    /// The smallest date for whoever isn't a member.
    Engine::DateTime divAduzUntil;
};

}  // namespace Stratolance
