#pragma once

#include "metagame/arena/ArenaBattleHistory.h"
#include "screens/arena/ArenaPlayerRows.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {

/// What one aircraft did in a fight.
struct SummaryEntry {
    std::string AircraftId, AircraftName;
    int64_t DamageInflicted = 0, DamageTaken = 0, DamageEvaded = 0;
};

/// One player's side of a fight.
struct SummaryInfo {
    ArenaPlayerEntry PlayerEntry;
    std::vector<SummaryEntry> SummaryEntries;

    /// Returns the winner's side, then the loser's.
    static std::pair<SummaryInfo, SummaryInfo> CreateArenaMatchSummary(const ArenaBattleHistory& battle,
                                                                       const FlagCollection& flags,
                                                                       const RankData& ranks);
};

/// Shows what one aircraft did in the fight.
class ArenaSummaryEntryView final : public Engine::Component {
public:
    void Setup(const SummaryEntry& entry, const RemoteConfigCollection& configs, Engine::Color textColor,
               const std::string& background, float alpha);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Image> background, aircraftImage;
    Engine::Ref<Engine::Text> aircraftNameText, damageInflictedText, damageTakenText, damageEvadedText;
};

class ArenaSummaryView final : public RegularView {
public:
    Engine::Ref<Engine::Button> backToArenaButton;
    Engine::Ref<Engine::Text> resultText;

    /// Appears without a fade, because the hangar would show through between the fight and its summary.
    ArenaSummaryView() { fadesIn = false; }
    void Setup(const SummaryInfo& winner, const SummaryInfo& loser, const RemoteConfigCollection& configs);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<ArenaPresentationProfile> winnerProfile, loserProfile;
    Engine::Ref<ArenaSummaryEntryView> entryTemplate;
    Engine::Ref<Engine::Entity> winnerContainer, loserContainer;
    Engine::Color winnerColor, loserColor;
    std::string winnerBgSprite, loserBgSprite;
};

/// Shows the result of a fight: both players, and what each of their aircraft did.
class ArenaSummaryViewController final : public ViewControllerImplementation<ArenaSummaryView>, ScreenServices {
public:
    ArenaSummaryViewController(const ScreenServices& services, SummaryInfo winner, SummaryInfo loser)
        : ScreenServices(services), winnerSummaryInfo(std::move(winner)), loserSummaryInfo(std::move(loser)) {}

private:
    void Present() override;
    void Back() override { HandleBackToArenaButtonClicked(); }
    void HandleBackToArenaButtonClicked();

    SummaryInfo winnerSummaryInfo, loserSummaryInfo;
};

}  // namespace Stratolance
