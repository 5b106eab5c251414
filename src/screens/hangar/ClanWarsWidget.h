#pragma once

#include "screens/clans/ScoreProgressBar.h"
#include "ui/framework/widgets/ClanBadgeView.h"

namespace Stratolance {

class RemoteConfigCollection;
class MetagameCacheCollection;
struct MetagameClanWar;

/// Shows the war of the player's clan: the time until it begins, the score, or that the result is available. Hidden if
/// there is none.
class ClanWarsWidget final : public Engine::Component {
public:
    /// Raised with the war's id.
    Engine::Event<const std::string&> OnClick;

    /// Keeps pointers to the arguments, which must outlive the widget. Updates itself when the caches change.
    void Setup(const MetagameCacheCollection& newCaches, const RemoteConfigCollection& newConfigs,
               const ClanBadgeCollection& newBadges);
    /// Updates the widget. Call it regularly, because time alone can make a war visible, and a hidden widget doesn't
    /// update itself.
    void Redraw();

    void Describe(Engine::Fields& fields) override;
    void OnFixedStep() override;
    void OnDestroy() override { subscriptions.End(); }

private:
    /// Returns the current war, or the next one if none is going on. Null if there is neither.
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
