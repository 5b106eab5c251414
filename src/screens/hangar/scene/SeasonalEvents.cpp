/*
 * Matches each child entity with the event of the same name and switches it on or off to suit; a
 * child without a config counts as not running.
 */
#include "screens/hangar/scene/SeasonalEvents.h"

#include "core/audio/AudioManager.h"
#include "data/events/SeasonalEventsData.h"

namespace Stratolance {

const Engine::RegisterComponents<SeasonalEvents> registered;

void SeasonalEvents::Follow(const SeasonalEventsData& events) {
    for (int i = 0; i < Owner().ChildCount(); ++i) {
        Engine::Entity& event = Owner().Child(i);
        const SeasonalEventConfig* config = events.SeasonalEventsConfig().Find(event.Name());
        const bool runs = config && config->IsAvailable();
        // Children that already match are skipped, so repeated calls don't restart the hangar's
        // music.
        if (runs == event.ActiveSelf()) continue;
        event.SetActive(runs);
        if (runs) continue;
        AudioManager::SendAudioEvent(AudioEvents::MusicHangar);
        AudioManager::SendAudioEvent(AudioEvents::AmbPlayHangar);
    }
}

}  // namespace Stratolance
