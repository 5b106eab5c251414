/*
 * Looks through a tower for territories that aren't common and announces one of them at a time.
 * Setup collects them in ascending order from the current territory on, UpdateBriefingRow steps
 * through that list as the run advances, and ShowRow passes the chosen entry to the row widget.
 */
#include "screens/conquest/StratoConquestBriefingView.h"

#include "libs/localization/CapitalText.h"
#include "libs/localization/LocalizationManager.h"
#include "metagame/conquest/MetagameStratoConquestCache.h"
#include "protocol/social/strato_conquest.pb.h"

namespace Stratolance {

const Engine::RegisterComponents<StratoConquestBriefingRow, StratoConquestBriefingView> registered;

void StratoConquestBriefingRow::Describe(Engine::Fields& fields) {
    fields("iconImage", iconImage)("territoryIndex", territoryIndex)("territoryType", territoryType);
    fields("iconJackpot", iconJackpot)("iconSuperJackpot", iconSuperJackpot);
}

void StratoConquestBriefingRow::Setup(int index, const std::string& type, Engine::Color color) {
    // Territories count from 0 in the code but from 1 on the screen: index 4 is shown as 5.
    territoryIndex->SetText(std::to_string(index + 1));
    iconImage->SetPicture(type == StratoConquestTowerCache::TerritoryTypeSuperJackpot ? iconSuperJackpot : iconJackpot);
    iconImage->SetColor(color);
    // The type is part of the text key, so a new type needs a text of its own.
    territoryType->SetText(CapitalText("stratoConquest_territoryType_" + type));
}

void StratoConquestBriefingView::Setup(const protos::StratoConquestTowerConfig& tower, int currentTerritory,
                                       const TerritoryColors& newColors) {
    colors = newColors;
    briefingRowsInfo.clear();
    for (int i = currentTerritory; i < tower.territories_size(); ++i) {
        const std::string type = tower.territories(i).type();
        if (type != StratoConquestTowerCache::TerritoryTypeCommon) briefingRowsInfo.push_back({i, type});
    }
    ShowRow();
}

void StratoConquestBriefingView::UpdateBriefingRow(int nextTerritory) {
    if (briefingRowIndex + 1 >= briefingRowsInfo.size()) return;
    // With special territories 4 and 9, entering 4 keeps 4 on display, and entering 5 moves on to
    // 9. Each call advances by one entry at most.
    if (briefingRowsInfo[briefingRowIndex].territory >= nextTerritory) return;
    ++briefingRowIndex;
    ShowRow();
}

void StratoConquestBriefingView::ShowRow() {
    // Hidden if no special territory lies ahead.
    Owner().SetActive(!briefingRowsInfo.empty());
    if (briefingRowIndex >= briefingRowsInfo.size()) return;
    const Special& next = briefingRowsInfo[briefingRowIndex];
    activeBriefingRow->Setup(next.territory, next.type, colors.Of(next.type));
}

}  // namespace Stratolance
