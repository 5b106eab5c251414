#pragma once

#include <optional>

#include "data/GameCollections.h"
#include "match/control/records/MatchResult.h"
#include "match/hud/results/ScorePlayerInfo.h"
#include "ui/framework/widgets/ConsumableSlotView.h"

namespace Stratolance::Match {

/// What score tables after a match look things up in. Belong to the application.
struct ResultSources {
    const GameCollections& collections;
    RemoteConfigCollection& configs;
};

/// A player's line in the final score table: also what he flew.
class EndMatchScorePlayerInfo final : public ScorePlayerInfo {
public:
    /// Without a background the line keeps its own.
    void FillValues(const ResultSources& sources, const MatchResult& matchResult,
                    const PlayerEndMatchResult& playerResult, std::string_view localPlayerId,
                    const Engine::Sprite& background);
    void SetPosition(int position, bool mustShowMedal);

    void Describe(Engine::Fields& fields) override;

private:
    /// Of a line that didn't win where everybody fights alone.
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
    /// Of the first three places.
    std::vector<Engine::Sprite> medalSprites;
};

}  // namespace Stratolance::Match
