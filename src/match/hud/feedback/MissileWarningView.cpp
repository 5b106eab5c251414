/*
 * Follows the closest missile in each frame and turns its distance into a text, a look and a
 * looping choice of sound. Setup has to supply the jet's components first; until then OnFrame does
 * nothing. The text uses the drawn position, while the look and sound use the predicted one.
 * PlaySound remembers what is playing, so OnFrame can call it each time without repeating audio
 * events.
 */
#include "match/hud/feedback/MissileWarningView.h"

#include "core/audio/AudioManager.h"
#include "core/preferences/Settings.h"
#include "data/RemoteConfigCollection.h"
#include "data/match/CountermeasureData.h"
#include "match/hud/units/UnitUtils.h"
#include "match/jets/scene/MatchContext.h"
#include "match/jets/state/MissileComponent.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<MissileWarningView> registered;

void MissileWarningView::Describe(Engine::Fields& fields) {
    fields("warning", warning)("bg", bg)("missileIcon", missileIcon)("missileDistanceText", missileDistanceText);
    fields("missileAlertMaxDistance", missileAlertMaxDistance)("missileAlertCloseDistance", missileAlertCloseDistance);
    fields("colorFar", colorFar)("colorClose", colorClose)("bgFar", bgFar)("bgClose", bgClose);
}

void MissileWarningView::Setup(TargetableComponent& targetable, const CountermeasureComponent& component) {
    targetableComponent = &targetable;
    countermeasure = &component;
    warning->SetAlpha(0);
}

/// Returns the distance in metres at which the countermeasure works.
float MissileWarningView::CloseDistance() const {
    // The lookup is by id in each call. missileAlertCloseDistance steps in if Setup has not run or
    // the id has no entry.
    auto known = countermeasure ? MatchConfigs().PlayerCountermeasure().Get(countermeasure->countermeasureId) : nullptr;
    return known ? known->maxDistance : missileAlertCloseDistance;
}

void MissileWarningView::OnFrame() {
    if (!targetableComponent) return;
    const MissileComponent* missile = targetableComponent->ClosestMissile();
    if (warning->Alpha() != (missile ? 1 : 0)) warning->SetAlpha(missile ? 1 : 0);
    if (!missile) {
        // The next missile then writes its text afresh, unless its distance rounds to 0.
        lastDistance = 0;
        return PlaySound(nullptr);
    }
    const Engine::Vector3 own = targetableComponent->Position();
    const int distance = int(std::nearbyint(Distance(missile->Owner().Position(), own)));
    // Stores the new distance and compares the old one, so the text is formatted only when the
    // whole number changes.
    if (std::exchange(lastDistance, distance) != distance) {
        missileDistanceText->SetText(UnitUtils::FormatDistance(Settings::DistanceUnit, float(distance)));
    }
    // Where the missile is now; its entity is drawn slightly in the past.
    const float now = Distance(missile->PredictedPosition(), own);
    const bool close = now <= CloseDistance();
    ShowLook(close);
    if (close) {
        // Beyond missileAlertMaxDistance the warning is visible, but no sound is started.
        PlaySound(&Close);
    } else if (now <= missileAlertMaxDistance) {
        PlaySound(&Far);
    }
}

void MissileWarningView::ShowLook(bool close) {
    const Engine::Color color = close ? colorClose : colorFar;
    missileIcon->SetColor(color);
    missileDistanceText->SetColor(color);
    const Engine::Sprite& background = close ? bgClose : bgFar;
    if (bg->GetPicture() != background) bg->SetPicture(background);
}

void MissileWarningView::PlaySound(const Sound* sound) {
    // Sounds are compared by address. The old one gets its stop event before the new one starts.
    if (sound == playing) return;
    if (playing) AudioManager::SendAudioEvent(playing->stop);
    playing = sound;
    if (playing) AudioManager::SendAudioEvent(playing->start);
}

}  // namespace Stratolance::Match
