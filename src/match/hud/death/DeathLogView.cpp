/*
 * Turns reported destructions into lines of text that fade in, stay for a while and fade out.
 * AppendLog only queues an entry; OnFrame moves entries from the queue to lines taken from a pool,
 * as long as fewer lines are in use than the configuration allows. Show fills a line and schedules
 * its end, and the end of the fade-out returns the line to the pool and frees its place. OnCreate
 * has to run before the first OnFrame, since it sets both the configuration and the pool.
 */
#include "match/hud/death/DeathLogView.h"

#include "data/RemoteConfigCollection.h"
#include "data/match/DeathLogData.h"
#include "engine/ui/Tween.h"
#include "engine/ui/text/ContentText.h"
#include "libs/pools/PoolFactory.h"
#include "match/jets/scene/MatchContext.h"

namespace Stratolance::Match {
namespace {
const Engine::RegisterComponents<DeathLogElement, DeathLogView> registered;
constexpr float LogFadeSeconds = 0.5f;
}  // namespace

// DeathLogElement

void DeathLogElement::Describe(Engine::Fields& fields) {
    fields("canvasGroup", lineGroup)("agentText", agentText)("image", image)("targetText", targetText);
}

void DeathLogElement::SetAgent(const std::string& name, Engine::Color color) {
    agentText->SetText(name);
    agentText->SetColor(color);
}

void DeathLogElement::SetTarget(const std::string& name, Engine::Color color) {
    targetText->SetText(name);
    targetText->SetColor(color);
}

void DeathLogElement::SetImage(const Engine::Sprite& sprite) {
    image->SetPicture(sprite);
    Engine::MirrorForReading(image->Owner());  // the missile flies towards the target
}

void DeathLogElement::Show() {
    // Pooled lines are reused, so the alpha is set outright rather than taken from whatever state
    // the line was left in.
    lineGroup->SetAlpha(0);
    Engine::Fade(*lineGroup, 1, LogFadeSeconds);
}

void DeathLogElement::Hide(std::function<void()> then) {
    // If a line lives for less than LogFadeSeconds, its fade-in is still running here, and two
    // tweens would pull the alpha in opposite directions.
    Engine::KillTweens(*lineGroup);
    Engine::Fade(*lineGroup, 0, LogFadeSeconds).OnComplete(std::move(then));
}

// DeathLogView

void DeathLogView::Describe(Engine::Fields& fields) {
    fields("deathLogElementsContainer", deathLogElementsContainer)("elementPrefab", elementPrefab);
    fields("allyColor", allyColor)("enemyColor", enemyColor)("missileImage", missileImage);
    fields("machineGunImage", machineGunImage)("jetCollisionImage", jetCollisionImage);
    fields("leftBattleZoneImage", leftBattleZoneImage)("genericImage", genericImage);
}

void DeathLogView::OnCreate() {
    data = &MatchConfigs().DeathLog();
    elementPool = Framework::Pool::PoolFactory::TemplatePool(*elementPrefab, PoolSize, deathLogElementsContainer.Get());
}

void DeathLogView::OnDestroy() {
    elementPool.Clear();
    queue.clear();
}

// Nothing becomes visible here. The entry waits for OnFrame, for longer if all places are taken,
// and entries appear in the order in which they were added.
void DeathLogView::AppendLog(std::optional<Player> cause, Player target, DamageType damageType) {
    queue.push_back({std::move(cause), std::move(target), damageType});
}

Engine::Color DeathLogView::GetColor(Team team) const {
    // Until Setup has supplied a team, everyone gets enemyColor.
    return teamComponent && team == teamComponent->team ? allyColor : enemyColor;
}

// Returns a reference to one of the view's own sprites. Damage types without a case of their own
// share genericImage.
const Engine::Sprite& DeathLogView::GetImage(DamageType damageType) const {
    switch (damageType) {
        case DamageType::Missile:
            return missileImage;
        case DamageType::MachineGun:
            return machineGunImage;
        case DamageType::JetCollision:
            return jetCollisionImage;
        case DamageType::LeftBattleZone:
            return leftBattleZoneImage;
        default:
            return genericImage;
    }
}

void DeathLogView::OnFrame() {
    // With a maximum of 4, 3 lines in use and 2 entries waiting, one entry is shown now and the
    // other waits until a line has faded out.
    while (elementCount < data->MaxElementCount() && !queue.empty()) {
        // Show reads the entry by reference, so it may be popped only afterwards.
        Show(queue.front());
        queue.pop_front();
    }
}

void DeathLogView::Show(const Element& element) {
    Engine::Ref<DeathLogElement> line = elementPool.Get();
    ++elementCount;
    // A reused line still has its earlier place among its siblings, so it is moved to the front
    // each time.
    line->Owner().SetAsFirstSibling();
    if (element.cause) {
        line->SetAgent(element.cause->name, GetColor(element.cause->team));
        line->ShowAgent();
    } else {
        // Needed although nothing is written to the text: the line may have shown an agent in its
        // previous use.
        line->HideAgent();
    }
    line->SetTarget(element.target.name, GetColor(element.target.team));
    line->SetImage(GetImage(element.damageType));
    line->Show();
    // Runs on the view, so lines expire even while the HUD is hidden.
    Engine::CallLater(*this, data->Duration(), [this, line] {
        // The line can be gone by the time the delay is over.
        if (!line) return;
        line->Hide([this, line] {
            elementPool.Release(line);
            // Counted down after the fade, not when it starts, so lines that are fading out still
            // take up a place.
            --elementCount;
        });
    });
}

}  // namespace Stratolance::Match
