#pragma once

#include "screens/conquest/StratoConquestMapView.h"

namespace Stratolance {

/// Shows the number and kind of a special territory.
class StratoConquestBriefingRow final : public Engine::Component {
public:
    void Setup(int index, const std::string& type, Engine::Color color);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Image> iconImage;
    Engine::Ref<Engine::Text> territoryIndex, territoryType;
    Engine::Sprite iconJackpot{"symbol-1"}, iconSuperJackpot{"symbol-5"};
};

/// Shows which special territory, such as a jackpot, comes next in the run. Hidden if there is none.
class StratoConquestBriefingView final : public Engine::Component {
public:
    void Setup(const protos::StratoConquestTowerConfig& tower, int currentTerritory, const TerritoryColors& newColors);
    /// Call this when the run enters a territory. Shows the next special territory once the current one has been
    /// passed.
    void UpdateBriefingRow(int nextTerritory);
    void Describe(Engine::Fields& fields) override { fields("activeBriefingRow", activeBriefingRow); }

private:
    struct Special {
        int territory;
        std::string type;
    };

    void ShowRow();

    Engine::Ref<StratoConquestBriefingRow> activeBriefingRow;
    std::vector<Special> briefingRowsInfo;
    size_t briefingRowIndex = 0;
    TerritoryColors colors;
};

}  // namespace Stratolance
