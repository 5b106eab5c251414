#pragma once

#include "screens/clans/ScoreProgressBar.h"
#include "ui/framework/widgets/ClanBadgeView.h"

namespace Stratolance {

class RemoteConfigCollection;
class MetagameCacheCollection;
struct MetagameClanWar;

/// The war of the player's clan: how long until it begins, how it goes, or that its result is there. Hidden without
/// one.
class ClanWarsWidget final : public Engine::Component {
public:
    /// With the war's id.
    Engine::Event<const std::string&> OnClick;

    /// What it is given must outlive it. It follows every change of it.
    void Setup(const MetagameCacheCollection& newCaches, const RemoteConfigCollection& newConfigs,
               const ClanBadgeCollection& newBadges);
    /// Time alone can bring it up, and it doesn't run while it is hidden.
    void Redraw();

    void Describe(Engine::Fields& fields) override;
    void OnFixedStep() override;
    void OnDestroy() override { subscriptions.End(); }

private:
    /// The one that goes on, else the next one. Null without one.
    const MetagameClanWar* War() const;
    bool IsShown(const MetagameClanWar& war) const;
    std::string StateOf(const MetagameClanWar& war) const;

    const MetagameCacheCollection* caches = nullptr;
    const RemoteConfigCollection* configs = nullptr;
    const ClanBadgeCollection* badges = nullptr;
    Engine::Ref<ClanBadgeView> clanBadge1, clanBadge2;
    Engine::Ref<Engine::Button> button;
    Engine::Ref<Engine::Text> clanTag1, clanTag2, bottomText;
    Engine::Ref<ScoreProgressBar> scoreProgressBar;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance
