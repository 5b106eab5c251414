#pragma once

#include "metagame/battlepass/MetagameBattlePass.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {

/// A task that earns points for the battle pass. Premium tasks are locked until the player buys the premium lane.
class BattlePassMissionItem final : public Engine::Component {
public:
    /// aircraftName is the localized name of the required aircraft. Empty if any aircraft will do.
    void SetupItem(const BattlePassMission& mission, const std::string& aircraftName, bool hasPremiumPass);
    static std::string BuildLocalizedName(const BattlePassMission& mission, const std::string& aircraftName);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Entity> questPanel, premiumPanel;
    Engine::Ref<Engine::Text> questNameText, questProgressText, questRewardsText;
    Engine::Ref<Engine::Slider> questProgressBar;
};

class BattlePassMissionsView final : public RegularView {
public:
    using AircraftNames = std::function<std::string(const std::string& aircraftId)>;

    Engine::Ref<Engine::Button> closeButton, backdrop;

    void Setup(const std::vector<BattlePassMission>& missions, Engine::DateTime refreshTime,
               const AircraftNames& getLocalizedAircraftName, bool hasPremiumPass);

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;
    void OnFixedStep() override;

private:
    Engine::Ref<Engine::Text> refreshesInText, missionsCompleted;
    Engine::Ref<Engine::RectTransform> itemsContainer;
    Engine::Ref<BattlePassMissionItem> battlePassMissionItemPrefab;

    /// Time when new missions replace the current ones. The smallest DateTime until Setup is called.
    Engine::DateTime refreshAt;
    std::vector<Engine::Ref<BattlePassMissionItem>> items;
};

/// Lists the current missions of a battle pass, and those of the next season once it has begun.
class BattlePassMissionsViewController final : public ViewControllerImplementation<BattlePassMissionsView>,
                                               private ScreenServices {
public:
    BattlePassMissionsViewController(const ScreenServices& services, int64_t battlePassId)
        : ScreenServices(services), battlePassId(battlePassId) {}

private:
    void Present() override;
    void HandleBattlePassMissionsChanged();
    std::string GetAircraftLocalizedName(const std::string& aircraftId) const;

    int64_t battlePassId;
    std::string battlePassType;
};

}  // namespace Stratolance
