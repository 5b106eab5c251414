#pragma once

#include <optional>

#include "data/GameCollections.h"
#include "match/control/records/MatchResult.h"
#include "match/hud/results/ScorePlayerInfo.h"
#include "ui/framework/widgets/ConsumableSlotView.h"

namespace Stratolance::Match {

/// Data that score tables look up, such as icons. Owned by the application.
struct ResultSources {
    const GameCollections& collections;
    RemoteConfigCollection& configs;
};

/// A player's row in the final score table, with their aircraft and its equipment.
class EndMatchScorePlayerInfo final : public ScorePlayerInfo {
public:
    /// Fills the row. If background is empty, the row keeps its current background.
    void FillValues(const ResultSources& sources, const MatchResult& matchResult,
                    const PlayerEndMatchResult& playerResult, std::string_view localPlayerId,
                    const Engine::Sprite& background);
    void SetPosition(int position, bool mustShowMedal);

    void Describe(Engine::Fields& fields) override;

private:
    /// Background alpha of players who didn't win, in game modes without teams.
    static constexpr float OpponentBackgroundAlpha = 18.0f / 255;

    void SetupPlace(const MatchResult& matchResult, const PlayerEndMatchResult& playerResult);
    void SetupCustomizations(const GameCollections& collections, const PlayerLoadOut& loadOut);
    void SetupMissilesSlots(const GameCollections& collections, const PlayerLoadOut& loadOut);
    void SetupColors(const MatchResult& matchResult, Team team, Team localTeam, bool isLocalPlayer);

    Engine::Ref<Engine::Entity> mvpBg, customizationsArea, missilesArea;
    Engine::Ref<Engine::Text> rankName, aircraftName;
    std::vector<Engine::Ref<ConsumableSlotView>> missilesSlots;
    Engine::Ref<ConsumableSlotView> paintJobSlot, decal1Slot, decal2Slot;
    Engine::Ref<Engine::Image> medal;
    /// Medals for the first three places.
    std::vector<Engine::Sprite> medalSprites;
};

}  // namespace Stratolance::Match
