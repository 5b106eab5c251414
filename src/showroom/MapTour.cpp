#include <cstdlib>
#include <sstream>

#include "core/quality/QualityManager.h"
#include "engine/base/Format.h"
#include "engine/render/GraphicsDevice.h"
#include "match/render/map/MapScenery.h"
#include "match/render/shadows/MovingShadow.h"
#include "showroom/Island.h"

using namespace Engine;

namespace {

/// Takes screenshots of a map without a match, to check its land, sky and clouds. Run it with --headless --scene
/// MapTour and
///     STRATOLANCE_TOUR="/tmp/desert-{0}.png Desert 1 2; 0 900 0 90 -5 0; …"
/// The first part contains the file name, the map's scene, the seed of its sky and the quality level. Each further part
/// describes a screenshot: the camera's position (x, y, z), its heading and pitch in degrees, and the metres that it
/// flies before the screenshot is taken.
class MapTour : public Component {
public:
    void OnCreate() override {
        GetWorld().GetScenes().Keep(Owner());
        const char* wish = std::getenv("STRATOLANCE_TOUR");
        std::istringstream words(wish ? wish : "/tmp/tour-{0}.png Archipelago 0 2; 0 500 -3000 0 -4 0");
        std::string map, part;
        std::getline(words, part, ';');
        std::istringstream(part) >> file >> map >> sky >> level;
        while (std::getline(words, part, ';')) {
            Stop stop;
            std::istringstream(part) >> stop.place.x >> stop.place.y >> stop.place.z >> stop.heading >> stop.pitch >>
                stop.way;
            stops.push_back(stop);
        }
        GraphicsDevice::OpenOffscreen(GetWorld(), 1280, 720);
        *Stratolance::Match::MapScenery::LightingSeed = sky;
        loading = GetWorld().GetScenes().Load("environments/" + map);
    }

    void OnFrame() override {
        if (!loading.Done()) return;
        if (!camera) {
            Quality::Current().SetLevel(level);
            HarroQualityManager::QualityManager::Instance()->SetCurrentLevel(level);
            camera = &Entity::Create("Camera").Add<Camera>();
            camera->nearPlane = 0.5f;
            camera->farPlane = 40000;
            camera->fieldOfView = 55;
            jet = IslandScene::AddJet("titan", true);
            // The largest mesh is the coarsest level of detail, which contains the whole jet.
            const auto length = [](MeshRenderer& one) { return one.mesh ? one.mesh->bounds.extents.z : 0; };
            for (int i = 0; i < jet.root->ChildCount(); ++i) {
                auto* part = jet.root->Child(i).Get<MeshRenderer>();
                if (part && (!whole || length(*part) >= length(*whole))) whole = part;
            }
            jet.root->Add<Stratolance::Match::MovingShadow>().shape = whole;
        }
        const size_t now = size_t(frame / FramesEach);
        if (now >= stops.size()) return GetWorld().Quit();
        const Stop& stop = stops[now];
        const Quaternion look =
            Quaternion::AngleAxis(stop.heading, Vector3::Up) * Quaternion::AngleAxis(-stop.pitch, Vector3::Right);
        const float share = float(frame % FramesEach) / float(FramesEach - 1);
        camera->Owner().SetPlace(stop.place + look * Vector3::Forward * (stop.way * share), look);
        jet.root->SetPlace(camera->Owner().Position() + look * Vector3{3, -5, 32},
                           look * Quaternion::AngleAxis(-20, Vector3::Forward));
    }

    void OnLateFrame() override {
        if (!camera) return;
        // Saves the previous frame.
        if (frame % FramesEach == 0 && frame > 0) SavePicture(TakeScreenshot(), Format(file, frame / FramesEach - 1));
        ++frame;
    }

private:
    struct Stop {
        Vector3 place;
        float heading = 0, pitch = 0, way = 0;
    };
    /// Frames for each screenshot. Props need several, because they appear one square per frame.
    static constexpr int FramesEach = 12;

    std::string file;
    uint32_t sky = 0;
    int level = 2, frame = 0;
    std::vector<Stop> stops;
    Camera* camera = nullptr;
    IslandScene::Jet jet;
    MeshRenderer* whole = nullptr;
    Task<> loading;
};
const RegisterComponents<MapTour> registeredTour;

}  // namespace
