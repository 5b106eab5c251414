/*
 * Holds the parts of the kill feed: a line, the view that manages the lines, and the controller
 * through which the match reports to it. A report enters as IDeathLog::AppendLog with a pointer
 * and references, is copied into values by the controller, and waits in the view's queue until a
 * line is free. The view colours names by comparing teams with the local one, which the controller
 * passes on when it is constructed.
 */
#pragma once

#include <deque>
#include <optional>
#include <string>

#include "data/match/Team.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/text/Text.h"
#include "libs/pools/ObjectPool.h"
#include "match/control/MatchViews.h"
#include "match/jets/state/Damage.h"
#include "match/jets/state/Identity.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"

namespace Stratolance {
// A forward declaration is enough, because this header only keeps a pointer to the type.
class DeathLogData;
}

namespace Stratolance::Match {

/// A line of the kill feed: who destroyed whom, and with what.
class DeathLogElement final : public Engine::Component {
public:
    void SetAgent(const std::string& name, Engine::Color color);
    void SetTarget(const std::string& name, Engine::Color color);
    void ShowAgent() { agentText->Owner().SetActive(true); }
    void HideAgent() { agentText->Owner().SetActive(false); }
    void SetImage(const Engine::Sprite& sprite);
    void Show();
    /// Fades out, then calls the callback.
    void Hide(std::function<void()> then);

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> agentText, targetText;
    Engine::Ref<Engine::Image> image;
    Engine::Ref<Engine::CanvasGroup> lineGroup;
};

/// The kill feed: the last jets and ships that were destroyed, the newest on top.
class DeathLogView final : public RegularView {
public:
    using Player = IDeathLog::Player;

    DeathLogView() { fadesIn = touchable = false; }
    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }

    // Keeps a pointer to the component instead of copying the team, so later lines follow a change
    // of team. Lines already shown keep their colours.
    void Setup(TeamComponent& localTeam) { teamComponent = &localTeam; }
    /// Adds a line. Pass no cause if the target destroyed itself.
    void AppendLog(std::optional<Player> cause, Player target, DamageType damageType);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    // Size handed to the pool. The number of lines shown at once is limited separately, by
    // MaxElementCount in DeathLogData.
    static constexpr int PoolSize = 3;
    // Holds the players by value, because an entry can stay in the queue after the caller's
    // objects are gone.
    struct Element {
        std::optional<Player> cause;
        Player target;
        DamageType damageType;
    };
    void Show(const Element& element);
    Engine::Color GetColor(Team team) const;
    const Engine::Sprite& GetImage(DamageType damageType) const;

    Engine::Ref<Engine::Entity> deathLogElementsContainer;
    Engine::Ref<DeathLogElement> elementPrefab;
    Engine::Color allyColor, enemyColor;
    Engine::Sprite missileImage, machineGunImage, jetCollisionImage, leftBattleZoneImage, genericImage;
    // Null until OnCreate.
    const DeathLogData* data = nullptr;
    std::deque<Element> queue;
    // An empty placeholder until OnCreate assigns the real pool, which needs the prefab and the
    // container.
    Framework::Pool::ObjectPool<Engine::Ref<DeathLogElement>> elementPool{{}, 0, 0};
    Engine::Ref<TeamComponent> teamComponent;
    // Lines taken from the pool and not yet released, including those that are fading out.
    int elementCount = 0;
};

class DeathLogViewController final : public ViewControllerImplementation<DeathLogView>, public IDeathLog {
public:
    explicit DeathLogViewController(TeamComponent& localTeam) { view->Setup(localTeam); }
    void AppendLog(const Player* cause, const Player& target, DamageType damageType) override {
        // A null cause becomes an empty optional, which makes the view hide the agent's text.
        // Otherwise the player is copied, so the pointer only has to be valid during this call.
        view->AppendLog(cause ? std::optional(*cause) : std::nullopt, target, damageType);
    }
};

}  // namespace Stratolance::Match
