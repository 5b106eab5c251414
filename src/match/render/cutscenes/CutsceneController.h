#pragma once

#include "engine/render/Camera.h"
#include "engine/ui/TimelinePlayer.h"
#include "match/control/client/Cutscene.h"
#include "match/jets/scene/Companion.h"
#include "match/render/cutscenes/CutsceneView.h"

namespace Stratolance::Match {

/// Plays a cutscene from a template: a timeline moves the camera around flying jets. Needs a TimelinePlayer on its
/// entity.
class CutsceneController : public Engine::Component, public ICutscene {
public:
    void SetupCinematic(const Cast& cast) override;
    void SetupAudioEvent(bool playWinVo) override;
    Engine::Task<> Perform() override;
    void FinishCinematic() override;
    void SkipCinematic();

    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;
    void OnLateFrame() override;
    void OnDestroy() override;

private:
    struct SoundEvents {
        uint32_t start = 0, stop = 0;
    };
    void PlaceJets(const std::array<const JetSystemsController*, 3>& jets,
                   const std::vector<Engine::Ref<Engine::Entity>>& placements, size_t count);
    std::string TitleOf(const Cast& cast) const;
    void SwitchCameras(bool toCinematic);
    void HandleOver();

    Companion<Engine::TimelinePlayer> mainTimeline{this};
    Engine::Ref<Engine::Camera> cinematicCamera;
    /// The camera always looks at this entity.
    Engine::Ref<Engine::Entity> focus;
    /// Parent of all jets in the cutscene. Moves forward at `speed`, in metres per second.
    Engine::Ref<Engine::Entity> flight;
    float speed = 160;
    /// Radius in metres of the circle that the jets fly; 0 for a straight line. Circling keeps them from reaching the
    /// end of the map if the cutscene lasts long.
    float circle = 0;
    std::vector<Engine::Ref<Engine::Entity>> aircraftPlacements, opponentPlacements;
    uint32_t audioEventStart = 0, audioEventStop = 0, defeatAudioEventStart = 0, defeatAudioEventStop = 0;

    SoundEvents currentEvents;
    bool isIntro = true;
    Engine::Ref<CutsceneView> view;
    std::optional<Engine::TaskSource<>> over;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance::Match
