#include "engine/audio/Audio.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/audio/AudioRecording.h"
#include "engine/world/World.h"

using namespace Engine;
using testing::ElementsAre;

namespace {

class AudioTest : public testing::Test {
protected:
    World world{{.content = "content"}};
    Audio& audio = Audio::Of(world);
};

}  // namespace

TEST_F(AudioTest, RecordsWhatWasAskedOfIt) {
    AudioRecording recording(world);
    Entity& jet = Entity::Create("Jet");
    uint64_t id = jet.Add<SoundObject>().Id();
    audio.SetSwitch("item", "gold", id);
    audio.SetState("music_state", "hangar");
    audio.SetParameter("jet_engine_power", 0.5f, id);
    audio.Post(42, id);
    audio.Post(0, id);
    audio.Post(43, 0);
    EXPECT_THAT(recording.TakeEvents(), ElementsAre(42, 43));
    EXPECT_THAT(recording.TakeCalls(),
                ElementsAre("switch item gold on Jet", "state music_state hangar",
                            "parameter jet_engine_power 0.5 on Jet", "event 42 on Jet", "event 43"));
    EXPECT_THAT(recording.TakeCalls(), ElementsAre());
}
