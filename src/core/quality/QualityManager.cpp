/*
 * Keeps one quality manager per world and passes level changes on to the controllers. The manager
 * loads its levels from a content file on creation and raises OnQualityChanged from
 * SetCurrentLevel; each controller sets the player's level when it starts, then applies it again
 * after every event.
 */
#include "core/quality/QualityManager.h"

#include "core/preferences/Settings.h"
#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"

namespace HarroQualityManager {

const Engine::RegisterComponents<QualityManager> registered;
static const Engine::WorldLocal<Engine::Ref<QualityManager>> activeQualityManager;

QualityManager* QualityManager::Instance() {
    return activeQualityManager->Get();
}

void QualityManager::OnCreate() {
    if (*activeQualityManager) {
        Engine::Entity::Destroy(*this);
        return;
    }
    *activeQualityManager = this;
    settings = Engine::FromJson<QualitySettings>(Engine::ContentJson(settingsFile));
}

void QualityManager::SetCurrentLevel(int level) {
    const int before = settings.currentLevel;
    // A negative level, which the player's setting has before a choice is made, becomes 0. The
    // inner max keeps the upper bound at 0 for an empty list.
    settings.currentLevel = Engine::Clamp(level, 0, std::max(int(settings.qualityLevels.size()) - 1, 0));
    if (level != before) OnQualityChanged.Raise();
}

void QualityManager::SetCurrentLevelName(const std::string& name) {
    const auto& levels = settings.qualityLevels;
    auto found = std::find_if(levels.begin(), levels.end(), [&](auto& level) { return level.name == name; });
    if (found != levels.end()) SetCurrentLevel(int(found - levels.begin()));
}

void QualityController::OnStart() {
    QualityManager* manager = QualityManager::Instance();
    if (!manager) return;
    // Set before subscribing, so this change doesn't call Apply in addition to the call below.
    manager->SetCurrentLevel(Stratolance::Settings::GraphicsLevel);
    subscription = manager->OnQualityChanged.Subscribe([this] {
        if (QualityManager* current = QualityManager::Instance()) Apply(*current);
    });
    Apply(*manager);
}

}  // namespace HarroQualityManager
